/*
 * Draws one line of heap figures near the lower left corner each time the overlay runs, from
 * OnCreate until OnDestroy takes it away.
 */
#include "client/base/app/CViewMemory.h"

#include <imgui.h>
#include <malloc.h>

#include "client/base/types/CDrawFunc.h"
#include "client/base/types/Format.h"
#include "engine/app/App.h"

void CViewMemory::OnCreate() {
    App::AddOverlay(this, [] {
        constexpr double C_MemDivBase = 1 << 20;
        const auto heap = mallinfo2();
        // Blocks big enough to be mapped on their own are missing from uordblks, so hblkhd is
        // added.
        const double used = (heap.uordblks + heap.hblkhd) / C_MemDivBase;
        const double unused = heap.fordblks / C_MemDivBase;
        CDrawFunc::DrawText_withBG(
            Format("Heap Total:{0:F2}, Used:{1:F2} / UnusedHeap:{2:F2}", used + unused, used, unused),
            {5, ImGui::GetIO().DisplaySize.y - 40}, CDrawFunc::White, 20);
    });
}

void CViewMemory::OnDestroy() { App::RemoveOverlay(this); }

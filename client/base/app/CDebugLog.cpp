/*
 * Collects log lines from whichever thread writes them and draws the newest over the game.
 * OnCreate makes Lines::Add the log's listener and keeps the former one, which still gets the
 * lines; Show, called as an overlay, picks those of the current page. The mutex in Lines guards
 * the list between the writers and Show, and OnDestroy hands the log back to the former listener.
 */
#include "client/base/app/CDebugLog.h"

#include <imgui.h>

#include <deque>
#include <mutex>
#include <ranges>

#include "client/base/types/CDrawFunc.h"
#include "engine/app/App.h"

namespace {

constexpr float kLeft = 5, kTop = 30, kLineHeight = 18, kButtonsWidth = 50;  // pixels
constexpr size_t kMostLines = 1000;

struct rOneDebugLogInfo {
    std::string speaker, Msg;
    Log::Level Type;
};

CDrawFunc::TextColor ColorOf(Log::Level level) {
    return level == Log::Level::Error     ? CDrawFunc::Red
           : level == Log::Level::Warning ? CDrawFunc::Yellow
                                          : CDrawFunc::White;
}

}  // namespace

struct CDebugLog::Lines {
    std::mutex lock;
    std::deque<rOneDebugLogInfo> list;  // the newest first
    Log::Listener former;

    void Add(Log::Level level, std::string_view where, std::string_view text) {
        const std::lock_guard guard(lock);
        if (former) former(level, where, text);
        list.push_front({std::string(where), fmt::format("{}: {}", where, text), level});
        if (list.size() > kMostLines) list.pop_back();
    }
};

void CDebugLog::OnCreate() {
    CreateOneDebugLog("QZ_DebugLogObj", [this](std::string_view speaker) {
        // Asked anew for each line, so pages that are added later also take their speakers away
        // from this first one.
        return std::none_of(m_pages.begin() + 1, m_pages.end(),
                            [&](const Page& page) { return page.takes(speaker); });
    });
    m_lines = std::make_shared<Lines>();
    App::AddOverlay(this, [this] { Show(); });
    const std::lock_guard guard(m_lines->lock);  // somebody may log before the former one is known
    m_lines->former =
        Log::Listen([lines = m_lines](auto level, auto where, auto text) { lines->Add(level, where, text); });
}

void CDebugLog::OnDestroy() {
    App::RemoveOverlay(this);
    Log::Listen(m_lines->former);
}

void CDebugLog::CreateOneDebugLog(std::string name, std::function<bool(std::string_view)> takes) {
    m_pages.push_back({std::move(name), std::move(takes)});
}

// Turns past one end to the other: with three pages, page 2 plus 1 gives 0, and page 0 minus 1
// gives 2.
void CDebugLog::DoChangePageNum(int delta) {
    const int last = static_cast<int>(m_pages.size()) - 1, next = m_iCurrentPage + delta;
    m_iCurrentPage = next > last ? 0 : next < 0 ? last : next;
}

void CDebugLog::Show() {
    if (m_pages.size() > 1) {
        ImGui::SetNextWindowPos({0, -4});
        ImGui::Begin("Pages of the log", nullptr,
                     ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoBackground |
                         ImGuiWindowFlags_AlwaysAutoResize);
        if (ImGui::Button("<")) DoChangePageNum(-1);
        ImGui::SameLine();
        if (ImGui::Button(">")) DoChangePageNum(1);
        ImGui::End();
    }
    const Page& page = m_pages[m_iCurrentPage];
    CDrawFunc::DrawText_withBG(fmt::format("[{}] Debug Msgs:", page.name),
                               {kLeft + kButtonsWidth, kTop - kLineHeight - 4}, CDrawFunc::White);

    // At a height of 768, (768 - 30) / 18 leaves room for 41 lines. The maximum with 0 keeps a
    // negative height out of the cast to size_t.
    const auto room = static_cast<size_t>(std::max(ImGui::GetIO().DisplaySize.y - kTop, 0.0f) / kLineHeight);
    // Held to the end because `shown` points into the list, from which Add may drop lines. A
    // page's `takes` must not log, as Add would lock the same mutex again.
    const std::lock_guard guard(m_lines->lock);
    std::vector<const rOneDebugLogInfo*> shown;
    for (const rOneDebugLogInfo& line : m_lines->list)
        if (shown.size() < room && page.takes(line.speaker)) shown.push_back(&line);
    float y = kTop;
    // The list begins with the newest line, so reversing puts that one at the bottom.
    for (const rOneDebugLogInfo* line : shown | std::views::reverse)
        CDrawFunc::DrawText_withBG(line->Msg, {kLeft, std::exchange(y, y + kLineHeight)},
                                   ColorOf(line->Type));
}

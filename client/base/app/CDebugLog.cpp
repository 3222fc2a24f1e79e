#include "client/base/app/CDebugLog.h"

#include <imgui.h>

#include <deque>
#include <mutex>

#include "client/base/types/CDrawFunc.h"
#include "engine/app/App.h"

namespace {

constexpr float kLeft = 5, kTop = 10, kLineHeight = 18;  // pixels
constexpr size_t kMostLines = 200;

struct rOneDebugLogInfo {
    std::string Msg;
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
    std::deque<rOneDebugLogInfo> list;  // the oldest first
    Log::Listener former;

    void Add(Log::Level level, std::string_view where, std::string_view text) {
        if (former) former(level, where, text);
        const std::lock_guard guard(lock);
        list.push_back({fmt::format("{}: {}", where, text), level});
        if (list.size() > kMostLines) list.pop_front();
    }

    void Show() {
        const std::lock_guard guard(lock);
        const float room = std::max(ImGui::GetIO().DisplaySize.y - kTop, 0.0f);
        const size_t count = std::min(list.size(), static_cast<size_t>(room / kLineHeight));
        float y = kTop;
        for (size_t i = list.size() - count; i < list.size(); ++i, y += kLineHeight)
            CDrawFunc::DrawText_withBG(list[i].Msg, {kLeft, y}, ColorOf(list[i].Type));
    }
};

void CDebugLog::OnCreate() {
    m_lines = std::make_shared<Lines>();
    m_lines->former =
        Log::Listen([lines = m_lines](auto level, auto where, auto text) { lines->Add(level, where, text); });
    App::AddOverlay(this, [lines = m_lines] { lines->Show(); });
}

void CDebugLog::OnDestroy() {
    App::RemoveOverlay(this);
    Log::Listen(m_lines->former);
}

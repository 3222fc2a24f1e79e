#include "client/boot/COneDownloadRec.h"

#include <algorithm>

#include "client/types/GTransWordsFunc.h"

namespace {

// Servers also say it in a page that they call a success.
bool SaysNotFound(std::string_view text) {
    return text.find("404 Not Found") != text.npos || text.find("Generic/unknown HTTP error") != text.npos;
}

}  // namespace

COneDownloadRec::COneDownloadRec(rOneDownloadInfo info) : m_info(std::move(info)), m_uses{m_info.iUseKind} {}

void COneDownloadRec::Start(WebRequestPtr request) {
    m_request = std::move(request);
    m_status = E_DownloadStatus::NotFinish;
}

void COneDownloadRec::DoUpdateDownloadStatus() {
    if (m_status != E_DownloadStatus::NotFinish || !m_request->Done()) return;
    bool good = m_request->Error().empty();
    if (good && IsText()) m_text = GTransWordsFunc::GetFileText(m_request->Text());
    if (SaysNotFound(good ? m_text : m_request->Error())) {
        ++m_notFound;
        good = false;
    }
    // A page that tells of an error, or half a file, is no bundle.
    if (good && !IsText()) good = static_cast<bool>(m_bundle = m_request->TakeBundle());
    m_status = good ? E_DownloadStatus::Complete : E_DownloadStatus::Error;
}

void COneDownloadRec::AlsoFor(int useKind) {
    // Who fetches ahead of time drops the file at once, and must not do so while others wait for it.
    constexpr int kAhead = static_cast<int>(E_TemplateUseType::DownloadAll);
    if (m_info.eType == E_DownloadType::SingleTemplate) {
        if (useKind == kAhead) return;
        std::erase(m_uses, kAhead);
    }
    if (std::find(m_uses.begin(), m_uses.end(), useKind) == m_uses.end()) m_uses.push_back(useKind);
}

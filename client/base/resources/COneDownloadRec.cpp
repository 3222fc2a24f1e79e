/*
 * Takes one download from its request to a text, a bundle or an error. Start hands over a request,
 * DoUpdateDownloadStatus is then called until the request is done, and the error string it settles
 * on decides between Complete and Error. Further callers for the same file are merged in by
 * AlsoFor, which can move the record forward in the queue but not back.
 */
#include "client/base/resources/COneDownloadRec.h"

#include <algorithm>

#include "client/base/app/QZ.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/IsOneOf.h"
#include "engine/core/Log.h"

namespace {

constexpr const char* kNotFound = "404 Not Found";
constexpr int kAhead = static_cast<int>(E_TemplateUseType::DownloadAll);

// Servers also say it in a page that they call a success.
bool SaysNotFound(std::string_view text) {
    return text.find(kNotFound) != text.npos || text.find("Generic/unknown HTTP error") != text.npos;
}

// Derives the place in the queue from type and use. Sounds are Bulk, and whatever else is no
// template is Awaited, so a text is too. The use number is read as a template use only after the
// type has been checked.
COneDownloadRec::Turn TurnOf(E_DownloadType type, int useKind) {
    using enum COneDownloadRec::Turn;
    using enum E_TemplateUseType;
    if (IsOneOf(type, {E_DownloadType::SingleAudioClip, E_DownloadType::MultiSound})) return Bulk;
    if (type != E_DownloadType::SingleTemplate) return Awaited;
    const auto use = static_cast<E_TemplateUseType>(useKind);
    if (IsOneOf(use, {UI, LoginForms, PreloadUI, ItemAtlas, OneMapData, MovieSty, MovieCG})) return Awaited;
    return use == DownloadAll ? Unseen : IsOneOf(use, {RoleAtlas, MapAtlas}) ? Bulk : Usual;
}

}  // namespace

// The later members are worked out from m_info, as the argument has been moved from by then. This
// relies on m_info being declared first.
COneDownloadRec::COneDownloadRec(rOneDownloadInfo info)
    : m_info(std::move(info)),
      m_uses{m_info.iUseKind},
      m_turn(TurnOf(m_info.eType, m_info.iUseKind)),
      m_isOfAllFiles(m_turn == Turn::Unseen) {}

// Serves for another try as well: the next answer overwrites the old error, while m_notFound goes
// on counting.
void COneDownloadRec::Start(WebRequestPtr request) {
    m_request = std::move(request);
    m_status = E_DownloadStatus::NotFinish;
}

void COneDownloadRec::DoUpdateDownloadStatus() {
    // The status is tested first because a record that hasn't started has no request. It also
    // keeps an answer from being handled twice.
    if (m_status != E_DownloadStatus::NotFinish || !m_request->Done()) return;
    m_error = m_request->Error();
    if (m_error.empty() && IsText()) {
        m_text = GTransWordsFunc::GetFileText(m_request->Text());
        // Must come before the test for a web page: a "not found" page would otherwise be noted as
        // any other page, and not be counted as missing.
        if (SaysNotFound(m_text)) {
            m_text.clear();
            m_error = kNotFound;
        } else if (Web::IsPage(m_text)) {
            m_text.clear();
            m_error = "a web page came instead";
        }
    } else if (m_error.empty()) {
        // A page that tells of an error, or half a file, is no bundle.
        m_bundle = m_request->TakeBundle();
        if (!m_bundle) m_error = "can't be read";
    }
    // Looks at the error, not at the answer, so it covers both the request's own error and the
    // page recognised above.
    m_isNotFound = SaysNotFound(m_error);
    m_notFound += m_isNotFound;
    m_status = m_error.empty() ? E_DownloadStatus::Complete : E_DownloadStatus::Error;
    if (QZ::IsDeveLogDownload()) LogAnswer();
}

void COneDownloadRec::LogAnswer() const {
    if (m_isNotFound)
        Log::Info("download", "{} 遠端檔案不存在.", CDownloadManager::GetFileFullUrlName(m_info));
    else if (!m_error.empty())
        Log::Info("download", "{} 下載失敗 錯誤內容1:{}", DownloadFileName(), m_error);
    else if (IsText())
        Log::Info("download", "{} Get.text", DownloadFileName());
}

bool COneDownloadRec::IsPreloaded() const {
    using enum E_TemplateUseType;
    // A single other use is enough for false: PreloadUI together with UI is no mere preload. The
    // list of uses isn't empty, since AlsoFor puts one in whenever it takes the last one out.
    return m_info.eType == E_DownloadType::SingleTemplate && std::ranges::all_of(m_uses, [](int use) {
               return IsOneOf(static_cast<E_TemplateUseType>(use), {PreloadUI, Preload_MapAtlas});
           });
}

void COneDownloadRec::AlsoFor(E_DownloadType type, int useKind) {
    const Turn turn = TurnOf(type, useKind);
    ComeBy(turn);
    if (turn == Turn::Unseen) return void(m_isOfAllFiles = true);
    // Who fetches ahead of time takes everything for a template, also music, and drops it at once. He mustn't
    // do so while others wait for it.
    if (type != E_DownloadType::PureTextFile && m_isOfAllFiles && std::erase(m_uses, kAhead))
        m_info.eType = type;
    // Use numbers mean something only together with their type, so one of another type isn't
    // noted. A record with only the DownloadAll use that is now wanted as MultiSound for use 3
    // ends as MultiSound with the one use 3, and its turn goes from Unseen to Bulk.
    if (type == m_info.eType && std::ranges::count(m_uses, useKind) == 0) m_uses.push_back(useKind);
}

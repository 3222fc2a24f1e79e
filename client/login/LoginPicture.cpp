/*
 * Replaces the picture behind the login by one chosen at random from a list on the download
 * server. The routine waits for the list, then for the picture, and hands the texture to the child
 * "LogPic" at the very end, so each early return leaves the scene as it was.
 */
#include "client/login/LoginPicture.h"

#include <vector>

#include "client/base/resources/CDownloadManager.h"
#include "client/base/types/Random.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/TextParts.h"
#include "engine/draw/TextureWidget.h"
#include "engine/web/WebRequest.h"

namespace {

constexpr uint64_t kLargestList = 1 << 20, kLargestPicture = 32 << 20;  // bytes

std::vector<std::string> Addresses(std::string_view text) {
    std::vector<std::string> addresses;
    while (!text.empty())
        if (const auto line = Trim(NextLine(text)); line.starts_with("http")) addresses.emplace_back(line);
    return addresses;
}

}  // namespace

// Without a list or a picture nothing changes.
Routine LoginPicture::DownLoadTxtFile() {
    const auto list = WebRequest::Get(CDownloadManager::DownloadUrlPath() + "Data/LoginPicList.txt",
                                      {.limit = kLargestList});
    co_await Until([&] { return list->Done(); });
    const auto addresses = Addresses(list->Text());
    if (!list->Error().empty() || addresses.empty()) co_return;

    // The return above has ruled out an empty list, so the upper bound is at least 0; with three
    // addresses the bounds are 0 and 2.
    const auto request = WebRequest::Get(addresses[RandomInt(0, static_cast<int>(addresses.size()) - 1)],
                                         {.limit = kLargestPicture});
    co_await Until([&] { return request->Done(); });
    const auto picture = request->GetTexture();
    const auto widget = g_Func::GetChildComponent<TextureWidget>(&Object(), "LogPic");
    if (!picture || !widget) co_return;
    widget->SetTexture(picture);
    widget->MakeNatural();
}

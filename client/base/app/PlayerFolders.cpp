#include "client/base/app/PlayerFolders.h"

#include <algorithm>
#include <filesystem>

#include "client/base/resources/CDownloadUrlPathData.h"
#include "client/base/types/TMD5.h"
#include "engine/resource/Config.h"
#include "engine/resource/Files.h"

namespace fs = std::filesystem;

namespace {

// Who names none has one by what is his own anyway.
std::string OwnFolder() {
    const std::string name = Config::Text("player.folder");
    // Of older clients, which lie beside the folders of the operators.
    constexpr std::string_view kTaken[] = {"SaveData", "settings.json", "key"};
    const bool isTaken = std::ranges::count(kTaken, name.substr(0, name.find('/')));
    if (Files::IsSafeName(name) && !name.starts_with('.') && !isTaken) return name;
    if (!name.empty()) Config::Refuse("player.folder", "is no name for a folder");
    std::string address = Config::Text("download.address");
    if (address.empty()) address = CDownloadUrlPathData::ShippedPath(E_UrlPathAreaType::HK);
    return TMD5::ToMD5(Config::Text("window.title") + "\n" + address);
}

// Older clients had one folder for all operators, and nobody can tell whose logins are in it. So the key to
// the passwords stays there, for older clients, too, and they have to be typed once more.
bool TakeOver(const fs::path& common, const fs::path& own) {
    const std::string settings = own / "settings.json";
    const Files::Turn turn(settings);
    const auto former = Files::ReadText(common / "settings.json");
    if (!former || Files::Exists(settings)) return false;
    std::error_code error;
    fs::copy(common / "SaveData", own / "SaveData",
             fs::copy_options::recursive | fs::copy_options::skip_existing, error);
    return Files::Write(settings, *former);
}

}  // namespace

void PlayerFolders::Choose(const std::string& forAll) {
    if (!forAll.empty()) return Files::SetFolders(forAll, forAll + "/cache");
    const fs::path data = Files::DataFolder(), cache = Files::CacheFolder(), own = OwnFolder();
    Files::SetFolders(data / own, cache / own);
    if (TakeOver(data, data / own))
        for (const char* downloads : {"bundles", "unpacked"}) Files::Remove(cache / downloads);
}

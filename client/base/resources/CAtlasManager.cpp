/*
 * Looks up atlases by kind and key, keeps those it finds in one store per kind, and gives their
 * memory back. A getter turns its number or name into a key, two folders and a file name; Get
 * tries the store and then CommLoadAtlas, and GetOrFetch also asks for a download when both fail.
 * The caller then gets an empty atlas and has to ask again, but an icon's sprite stays in
 * m_waiting until its file arrives or fails. ReleaseAtlas drops only entries whose sheet no sprite
 * in the world uses.
 */
#include "client/base/resources/CAtlasManager.h"

#include <fmt/format.h>

#include <array>
#include <set>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/CStreamManager.h"
#include "client/base/rules/PictureRules.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/types/gRoleConst.h"
#include "engine/app/App.h"
#include "engine/core/Text.h"
#include "engine/core/World.h"
#include "engine/draw/Sprite.h"

namespace {

// Rounds towards zero to the folder of a number: 1234 gives 1000, so RoleFile(1234) is
// "1000/Atlas_Role_1234".
int Thousands(int number) { return number - number % 1000; }
std::string RoleFile(int number) { return fmt::format("{}/Atlas_Role_{}", Thousands(number), number); }

// The second place is always the flat role folder, whatever the kind: "Role/" with
// "1000/Atlas_Role_1234" gives "Atlas/Role/1000/Atlas_Role_1234", then
// "Atlas/Role/Atlas_Role_1234".
std::array<std::string, 2> ShippedPlaces(const std::string& folder, const std::string& name) {
    return {"Atlas/" + folder + name, "Atlas/Role/" + std::string(LastPart(name))};
}

// False for an empty atlas or without a stream manager, so ReleaseAtlas can add the result to its
// count.
bool FreeStream(const Ref<Atlas>& atlas) {
    const auto streams = Manager<CStreamManager>();
    return atlas && streams && streams->FreeDownloadedStream(atlas->Name());
}

const Atlas::Sheet* SheetOf(const Ref<Atlas>& atlas) { return atlas ? atlas->GetSheet().get() : nullptr; }

// Copies in other colours share the sheet of the atlas, which others will ask for. Hidden sprites count, too:
// nobody gives them their atlas again when they come back.
std::set<const Atlas::Sheet*> SheetsOfSprites() {
    std::set<const Atlas::Sheet*> used;
    for (const SceneObject* root : World::Roots())
        for (const auto& sprite : root->GetAllBelow<Sprite>()) used.insert(SheetOf(sprite->GetAtlas()));
    // Sprites without an atlas have put a null in. Left there, it would make entries whose atlas
    // is gone look used, and they would never be released.
    used.erase(nullptr);
    return used;
}

}  // namespace

// The manager is made at the first call in a world, so each new world starts with empty stores.
Ref<CAtlasManager> CAtlasManager::Current() {
    const auto world = QZ::GameRootObj();
    return world && !QZ::GameClosed() ? world->GetOrAdd<CAtlasManager>() : nullptr;
}

// --- Finding

CAtlasManager::Found CAtlasManager::CommLoadAtlas(const std::string& remote, const std::string& shipped,
                                                  const std::string& name) {
    // The first place that has the atlas wins: unpacked copies, under the full name and then the
    // bare file name, then what ships, then the stream manager. Preload maps skip the unpacked
    // copies.
    const std::string file(LastPart(name));
    // What was unpacked is newer than what ships.
    if (remote.find("PreloadMap") == remote.npos)
        for (const std::string& place : {name, file})
            if (const auto copy = CDownloadManager::UnpackedCopy(remote, place))
                if (const auto bundle = copy->TakeBundle())
                    if (const auto atlas = bundle->GetAtlas(file)) return {atlas, bundle};
    for (const std::string& place : ShippedPlaces(shipped, name))
        if (const auto atlas = Resources::GetAtlas(place)) return {atlas, nullptr};
    const auto streams = Manager<CStreamManager>();
    return {streams ? streams->GetAtlas(file) : nullptr, nullptr};
}

Ref<Atlas> CAtlasManager::Get(Kind kind, const std::string& key, const std::string& remote,
                              const std::string& shipped, const std::string& name) {
    // An entry whose atlas has become empty counts as unknown and is overwritten by the next find.
    const auto known = m_atlases[kind].find(key);
    if (known != m_atlases[kind].end() && known->second.atlas) return known->second.atlas;
    Found found = CommLoadAtlas(remote, shipped, name);
    // A miss isn't stored, so every later call searches again; that is how a file that has arrived
    // since is found.
    if (!found.atlas) return nullptr;
    return (m_atlases[kind][key] = std::move(found)).atlas;
}

Ref<Atlas> CAtlasManager::GetOrFetch(Kind kind, const std::string& key, const std::string& remote,
                                     const std::string& shipped, const std::string& name,
                                     E_TemplateUseType use) {
    const auto atlas = Get(kind, key, remote, shipped, name);
    // The download takes the bare file name, as the subfolder of thousands is no part of it. This
    // call still returns empty.
    if (!atlas) QZ::CallDownload(LastPart(name), remote, use);
    return atlas;
}

Ref<Atlas> CAtlasManager::GetAtlas_Role(int number) {
    // The key has to stay the plain number, since ReleaseFigures turns it back into one.
    return Get(kRole, std::to_string(number), "Role/", "Role/", RoleFile(number));
}

Ref<Atlas> CAtlasManager::GetAtlas_Npc(int number, std::string_view colors) {
    const auto [name, colored] = gGameRuleFunc::CombineNumAndColorToFileName(number, colors);
    const char* folder = colored ? "Jma/" : "Role/";
    const auto atlas =
        Get(kNpc, name, folder, folder, fmt::format("1000{}/Atlas_Role_{}", colored ? "_Color" : "", name));
    // Without its own picture an NPC shows the plain figure of that number, which is stored under
    // kRole.
    return atlas ? atlas : GetAtlas_Role(number);
}

Ref<Atlas> CAtlasManager::GetAtlas_Equip(int number, std::string_view colors) {
    if (number < gRoleConst::C_EquipPicNum_Min) return nullptr;
    const auto [name, colored] = gGameRuleFunc::CombineNumAndColorToFileName(number, colors);
    const char* folder = colored ? "Jma/" : "Role/";
    const auto atlas =
        Get(kEquip, name, folder, folder,
            fmt::format("{}{}/Atlas_Role_{}", Thousands(number), colored ? "_Color" : "", name));
    // A missing picture in colours of its own stays empty, so that the caller can tell and fetch
    // it. Only uncoloured equipment, or the default palette, falls back to the plain figure.
    return atlas || (colored && colors != gGameSysConst::C_DefaultFullPallet) ? atlas : GetAtlas_Role(number);
}

Ref<Atlas> CAtlasManager::GetAtlas_NpcFace(int number, std::string_view colors) {
    // Both ends of the range are valid faces.
    if (number < gRoleConst::C_NpcFacePicNum_Min || number > gRoleConst::C_etcPicNum_Max) return nullptr;
    const auto [name, colored] = gGameRuleFunc::CombineNumAndColorToFileName(number, colors);
    const auto atlas =
        Get(kNpcFace, name, "Role/", "Role/",
            fmt::format("{}{}/Atlas_Role_{}", Thousands(number), colored ? "_Color" : "", name));
    // Unlike equipment, a face falls back to the plain figure even when it has colours of its own.
    return atlas ? atlas : GetAtlas_Role(number);
}

Ref<Atlas> CAtlasManager::GetAtlas_PreloadMap(const std::string& name) {
    return Get(kPreloadMap, name, "Map/PreloadMap/", "Map/PreloadMap/", name);
}
Ref<Atlas> CAtlasManager::GetAtlas_FightLight(const std::string& name) {
    return Get(kFightLight, name, "Light/", "Light/", "Atlas_Light_" + name);
}
Ref<Atlas> CAtlasManager::GetAtlas_Star(const std::string& name) {
    return Get(kStar, name, "Light/", "Light/", "Atlas_Star_" + name);
}
Ref<Atlas> CAtlasManager::GetAtlas_Element(const std::string& name) {
    return Get(kElement, name, "Wem/", "Wem/", "Atlas_Elm_" + name);
}
Ref<Atlas> CAtlasManager::GetAtlas_MazeElm(const std::string& name) {
    return Get(kMazeElm, name, "Maze/", "Maze/", "Atlas_Maze_" + name);
}
Ref<Atlas> CAtlasManager::GetAtlas_MiniMap(const std::string& name) {
    return Get(kMiniMap, name, "MiniMap/", "MiniMap/", "Atlas_MiniMap_" + name);
}
Ref<Atlas> CAtlasManager::GetFightBackground(int map, int layer) {
    // Only layer 3 has a picture of its own: map 12 gives "Atlas_Scene_Layer3_12" there and
    // "Atlas_Scene_12" for any other layer.
    const std::string name = fmt::format("Atlas_Scene_{}{}", layer == 3 ? "Layer3_" : "", map);
    return Get(kFightBG, name, "Fight/Background/", "Fight/Background/", name);
}

Ref<Atlas> CAtlasManager::GetAtlas_Map(int number, const std::string& piece) {
    const std::string key = fmt::format("{}_{}", number, piece);
    return GetOrFetch(kMap, key, "Map/", "Map/", "Atlas_Map" + key, E_TemplateUseType::MapAtlas);
}
Ref<Atlas> CAtlasManager::GetAtlas_MapForMovie(int number, const std::string& piece) {
    const std::string key = fmt::format("{}_{}", number, piece);
    // Store and key are those of GetAtlas_Map, so a piece found by one serves the other; only the
    // use given to the download differs.
    return GetOrFetch(kMap, key, "Map/", "Map/", "Atlas_Map" + key, E_TemplateUseType::MovieMap);
}
Ref<Atlas> CAtlasManager::GetAtlas_Light(const std::string& name) {
    return GetOrFetch(kLight, name, "Lights/", "Light/", "Atlas_" + name, E_TemplateUseType::SceneLight);
}
Ref<Atlas> CAtlasManager::GetAtlas_PlayerTitle(const std::string& name) {
    return GetOrFetch(kMap, name, "Lights/", "Light/", "Atlas_" + name, E_TemplateUseType::PlayerTitle);
}
Ref<Atlas> CAtlasManager::GetAtlas_FootPrint(const std::string& name) {
    // An empty name means no footprint; without this check a file called "Atlas_Footprint_" would
    // be asked for.
    if (name.empty()) return nullptr;
    return GetOrFetch(kFootPrint, name, "Lights/", "Light/", "Atlas_Footprint_" + name,
                      E_TemplateUseType::FootPrint);
}
Ref<Atlas> CAtlasManager::GetAtlas_MovieCG(const std::string& name) {
    return GetOrFetch(kMovieCG, name, "CG/", "CG/", "Atlas_CG_" + name, E_TemplateUseType::MovieCG);
}
Ref<Atlas> CAtlasManager::GetAtlas_MovieBath(int number) {
    // Shares store and key with GetAtlas_Role, so whichever finds the figure first serves both.
    return GetOrFetch(kRole, std::to_string(number), "Role/", "Role/", fmt::format("Atlas_Role_{}", number),
                      E_TemplateUseType::MovieBathPic);
}
Ref<Atlas> CAtlasManager::GetAtlas_TrafficSkin(int number, int color, int pattern) {
    // No colour and no pattern is the plain mount, stored as a figure. GetAtlas_Role fetches
    // nothing, so the download is asked for here.
    if (color == 0 && pattern == 0) {
        const auto atlas = GetAtlas_Role(number);
        if (!atlas)
            QZ::CallDownload(fmt::format("Atlas_Role_{}", number), "Role/", E_TemplateUseType::TrafficAtlas);
        return atlas;
    }
    // Two digits each: number 1234, colour 1 and pattern 2 give "1234_01_02" in folder 1000.
    const std::string key = fmt::format("{}_{:02}_{:02}", number, color, pattern);
    return GetOrFetch(kTrafficSkin, key, "Role/", "Role/",
                      fmt::format("{}/Atlas_Role_{}", Thousands(number), key),
                      E_TemplateUseType::TrafficSkinAtlas);
}

Ref<Atlas> CAtlasManager::GetAtlas_Skills() { return Resources::GetAtlas("Atlas/Skills/Atlas_Skills"); }
Ref<Atlas> CAtlasManager::GetAtlas_Emotions() { return Resources::GetAtlas("Atlas/Emotions/Atlas_Emotion"); }
Ref<Atlas> CAtlasManager::GetAtlas_IconSign() { return Resources::GetAtlas("Atlas/IconSign/Atlas_IconSign"); }

// --- Icons

Ref<Atlas> CAtlasManager::GetAtlas_Item(Ref<Sprite> sprite, int picture, ProcOfVoidWihtSprite done) {
    return GetAtlas_Item2(sprite, std::to_string(picture), std::move(done));
}

Ref<Atlas> CAtlasManager::GetAtlas_Item2(Ref<Sprite> sprite, const std::string& picture,
                                         ProcOfVoidWihtSprite done) {
    const std::string file = "Atlas_Item_" + picture;
    StopWaiting(sprite);  // it may show something else by now
    const auto atlas = Get(kItem, file, "Item/", "Item/", file);
    // The sprite is remembered only if the download was accepted, as otherwise nothing would take
    // it off the list. When the atlas is already there, the caller sets it and `done` isn't
    // called.
    if (!atlas && QZ::CallDownload(file, "Item/", E_TemplateUseType::ItemAtlas))
        m_waiting.push_back({file, sprite, std::move(done)});
    return atlas;
}

void CAtlasManager::StopWaiting(Ref<Sprite> sprite) {
    // The entry goes without its `done` being called; the download itself runs on.
    std::erase_if(m_waiting, [&](const Waiting& waiting) { return waiting.sprite == sprite; });
}

void CAtlasManager::AfterItemAtlasDownload(const std::string& file) {
    const auto atlas = Get(kItem, file, "Item/", "Item/", file);
    // The entries leave m_waiting before any `done` runs, because a callback may ask for another
    // icon and so change that list in the middle of the loop.
    std::vector<Waiting> served;
    std::erase_if(m_waiting, [&](Waiting& waiting) {
        if (waiting.file != file) return false;
        served.push_back(std::move(waiting));
        return true;
    });
    for (const auto& [name, sprite, done] : served) {
        // The sprite may have been destroyed while the file was on its way.
        if (!sprite) continue;
        sprite->SetAtlas(atlas);
        sprite->MakeNatural();
        done(sprite);
    }
}

void CAtlasManager::FailDonwloadItemAtlas(const std::string& file) {
    // The sprites stay as they are and no `done` is called; another GetAtlas_Item2 starts afresh.
    std::erase_if(m_waiting, [&](const Waiting& waiting) { return waiting.file == file; });
}

// --- Releasing

void CAtlasManager::ReleaseAtlas(std::initializer_list<Kind> kinds) {
    const int before = QZ::LogMemoryMsg() ? App::UsedMemoryMB() : 0;
    // Collected once for all kinds, as it walks through every object of the world.
    const auto used = SheetsOfSprites();
    int freed = 0;
    for (const Kind kind : kinds)
        std::erase_if(m_atlases[kind], [&](const auto& entry) {
            if (used.contains(SheetOf(entry.second.atlas))) return false;
            // Needs the atlas for its name, so it comes before the entry goes. It adds 1 only
            // where a stream was freed, so the logged number can be smaller than the number of
            // entries dropped.
            freed += FreeStream(entry.second.atlas);
            return true;
        });
    if (QZ::LogMemoryMsg())
        Log::Info("atlases", "Atlas管理總共釋放了{}個Atlas釋放前={}MB釋放後={}MB", freed, before,
                  App::UsedMemoryMB());
}

void CAtlasManager::ReleaseEquip() { ReleaseAtlas({kRole, kNpc, kEquip, kTrafficSkin}); }

void CAtlasManager::ReleaseFigures() {
    const auto used = SheetsOfSprites();
    // The keys of this store are the only record of which figures were loaded, so the shipped
    // files are unloaded before ReleaseAtlas erases them.
    for (const auto& [number, found] : m_atlases[kRole])  // most of them ship with the client
        if (!used.contains(SheetOf(found.atlas)))
            for (const std::string& place : ShippedPlaces("Role/", RoleFile(std::stoi(number))))
                Resources::Unload(place);
    ReleaseAtlas({kRole, kEquip});
}

void CAtlasManager::ReleaseAllItemAtlas() { ReleaseAtlas({kItem}); }

void CAtlasManager::ReleaseAtlasBeforeOpenForm(bool bIsInFight) {
    ReleaseAtlas({kLight, kNpcFace, kMovieCG});
    // In a fight, lights that no sprite shows at the moment are kept as well, since the next blow
    // may need them.
    if (!bIsInFight) ReleaseAtlas({kFightLight});
}

void CAtlasManager::FreeAtlas_Map(int number, const std::string& piece) {
    // The key must be built as in GetAtlas_Map. Sprites aren't looked at, and an unknown piece
    // changes nothing.
    m_atlases[kMap].erase(fmt::format("{}_{}", number, piece));
}

void CAtlasManager::OnDestroy() {
    for (int kind = 0; kind < kKinds; ++kind) {
        if (kind == kPreloadMap || kind == kFootPrint || kind == kStar)
            continue;  // fetched once for all scenes
        // Sprites aren't asked here, since their world ends too. The streams of the kinds skipped
        // above stay with the stream manager, where CommLoadAtlas of the next scene looks last.
        for (auto& [key, found] : m_atlases[kind]) FreeStream(found.atlas);
    }
}

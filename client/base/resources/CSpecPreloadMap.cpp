/*
 * Reads a list of map pictures, asks for the atlas of each one and later puts the fitting ones
 * into a scene. LoadData fills both FDataList and m_awaited; OnReturnOneDownload then takes names
 * off m_awaited, and IsComplete holds once a list was read and nothing is awaited.
 * OnPlayerChangeGameScene works from FDataList alone.
 */
#include "client/base/resources/CSpecPreloadMap.h"

#include "client/base/app/QZ.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/TPoint.h"
#include "client/base/types/TextParts.h"
#include "engine/draw/Sprite.h"

namespace {

constexpr int kMostLines = 1000;
constexpr float C_HalfPicW = 400, C_HalfPicH = 300;
const std::string C_AtlasNameHead = "Atlas_Preload_MapPreload_", C_SpriteNameHead = "MapPreload_";

}  // namespace

bool CSpecPreloadMap::StartAllDownload() {
    // An empty text still sets m_bLoadOK, so that without a download IsComplete holds and the
    // start goes on.
    if (QZ::IsDeveUseEditorData() || !DoCallDownload()) LoadData({});
    return true;
}

bool CSpecPreloadMap::DoLoadFromDownload(const COneDownloadRec& record) {
    LoadData(record.PureText());
    return true;
}

void CSpecPreloadMap::LoadData(std::string_view text) {
    FDataList.clear();
    m_bLoadOK = true;
    text = FirstLines(text, kMostLines);
    while (!text.empty()) {
        std::string_view line = NextLine(text);
        line = g_Func::CutStrBeforeKey(line, "//");
        const auto field = [&] { return Trim(g_Func::CutStrBeforeKey(line, ",")); };
        const std::string tail(field());
        // Each call of `field` takes the next column off `line`, so these must stay in order:
        // "Town,3,7,1200,900" gives the tail Town, from 3, to 7 and the middle from 1200 and 900.
        const auto from = ParseNumber<uint16_t>(field()), to = ParseNumber<uint16_t>(field());
        const auto x = ParseNumber<int32_t>(field()), y = ParseNumber<int32_t>(field());
        if (tail.empty() || !from || !to || !x || !y) continue;
        FDataList.push_back({tail, *from, *to, TPoint{*x, *y}.ToV2()});
        // Only a download that was really asked for is awaited; any other would never return and
        // keep IsComplete false.
        if (QZ::CallDownload(C_AtlasNameHead + tail, "Map/PreloadMap/", E_TemplateUseType::Preload_MapAtlas))
            m_awaited.push_back(C_AtlasNameHead + tail);
    }
}

void CSpecPreloadMap::OnReturnOneDownload(const COneDownloadRec& record) {
    std::erase(m_awaited, record.DownloadFileName());
}

void CSpecPreloadMap::OnPlayerChangeGameScene(Ref<SceneObject> ground, int from, int scene,
                                              Vec2 place) const {
    if (!ground) return;
    for (const auto& [tail, before, target, middle] : FDataList) {
        const Vec2 off = place - middle;
        // A `from` of 0 fits any former scene. The window is half open: with a middle at x 1000,
        // 600 is inside and 1400 is not.
        if ((from != 0 && from != before) || scene != target || off.x < -C_HalfPicW || off.x >= C_HalfPicW ||
            off.y < -C_HalfPicH || off.y >= C_HalfPicH)
            continue;
        // The tail in the name lets a second arrival find the object again instead of adding
        // another.
        auto object = ground->Child("PreloadGround" + tail);
        if (!object) object = QZ::InstanceGameObject("PreloadGround", ground);
        if (!object) continue;
        object->SetName("PreloadGround" + tail);
        object->SetPosition(middle);
        const auto atlas = CAtlasManager::Current()->GetAtlas_PreloadMap(C_AtlasNameHead + tail);
        if (const auto sprite = object->Get<Sprite>(); sprite && atlas) {
            sprite->SetAtlas(atlas);
            sprite->SetPicture(C_SpriteNameHead + tail);
        }
    }
}

/*
 * Places the scenery of a ground and loads it piece by piece as the view comes near. SetElement
 * only works out where the elements stand; CheckElmInScreenDownload then makes their objects,
 * switches them on and off and asks for their atlases. An atlas at hand is used at once, otherwise
 * its file waits in `strDownloadElmPath` until AfterElmAtlasDownloadDo gives it to the elements
 * that need it. Elements with several pictures join `m_animations`, which OnFrame plays.
 */
#include "client/map/SceneElements.h"

#include "client/base/app/QZ.h"
#include "client/base/data/CWemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/types/SceneHelpers.h"
#include "client/map/CMap.h"
#include "client/map/COneGroundData.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Sprite.h"

namespace {

constexpr float kNear = 100;  // around what is in sight
enum Level { kAmongFigures = 3, kAboveFigures = 5 };

// Pictures that don't meet their neighbours as they are.
struct Correction {
    int32_t element;
    float higher;
    int wider;
};
constexpr Correction kCorrections[] = {{10001005, 2, 0}, {11016001, 0, 2}, {11016002, 0, 1}};

Correction CorrectionOf(const ROneWemData& wem) {
    const auto found = std::ranges::find(kCorrections, wem.Number, &Correction::element);
    return found == std::end(kCorrections) ? Correction{} : *found;
}

// The request, the set of awaited files and the comparison on arrival share this name, so they
// must go on building it alike.
std::string FileOf(const ROneWemData& wem) { return "Atlas_Elm_" + wem.ElmName(); }

// The depth of a figure is how far down the map it stands.
int DepthOf(const ROneWemData& wem, const Rect& place, int usual) {
    if (wem.Level <= 1) return 1;
    // With an indexY of 40 and a top of -300 the depth is 340. Levels above 1 without a case here
    // keep the depth of the copied panel.
    if (wem.Level == kAmongFigures) return wem.indexY - static_cast<int>(place.top);
    if (wem.Level == kAboveFigures) return Screen::Height() - static_cast<int>(place.bottom);
    return usual;
}

}  // namespace

void SceneElements::SetElement(const COneGroundData* ground) {
    for (const auto& element : std::exchange(m_aryElmData, {})) Destroy(element.m_cShowObj);
    // These hold sprites of the objects just destroyed, and OnFrame uses them without asking
    // whether they still exist.
    m_animations.clear();
    if (!ground) return;
    const size_t count = std::min<size_t>(ground->aryElmInfo.size(), gDataConst::C_MaxElms);
    for (const rElmInfo& info : std::span(ground->aryElmInfo).first(count)) {
        const auto wem = DataMgrs::WemData->Find(std::to_string(info.uiName));
        if (!wem) {
            Log::Warning("map", "there is no element {}", info.uiName);
            continue;
        }
        // The map counts y upwards: a shTop of 300 and a height of 120 give a top of -300 and a
        // bottom of -420.
        const float left = info.shLeft, top = -static_cast<float>(info.shTop);
        m_aryElmData.push_back({*wem, {left, top - wem->OneFrameHeight(), left + wem->Width, top}});
    }
}

void SceneElements::CheckElmInScreenDownload(const Rect& view) {
    const Rect around{view.left - kNear, view.bottom - kNear, view.right + kNear, view.top + kNear};
    for (auto& element : m_aryElmData) {
        const bool isNear = around.Overlaps(element.m_rcShow);
        if (isNear && !element.m_cShowObj) DoCreateShowObj(element);
        // As long as a near element has no atlas, each check tries again.
        if (isNear && element.m_Elm && !element.m_Elm->GetAtlas()) Fetch(element);
        // Acts only when the element crosses the border. An object left behind is switched off,
        // not destroyed, so coming back needs no new copy.
        if (std::exchange(element.isNear, isNear) != isNear)
            g_Func::SetGOActive(element.m_cShowObj, isNear && m_shown);
    }
}

void SceneElements::SetShown(bool shown) {
    // It is kept for elements that come near later, which must stay hidden too during a cut-scene.
    m_shown = shown;
    for (const auto& element : m_aryElmData) g_Func::SetGOActive(element.m_cShowObj, element.isNear && shown);
}

void SceneElements::DoCreateShowObj(CElmDataCtrl& element) {
    const ROneWemData& wem = element.cOneWem;
    const Correction correction = CorrectionOf(wem);
    const auto object = element.m_cShowObj = CDupFunc::CloneGameObject(
        Object().Child("Element"), {element.m_rcShow.left, element.m_rcShow.bottom + correction.higher});
    if (!object) return;
    object->SetName("Elm_" + wem.ElmName());
    if (const auto panel = object->Get<Panel>())
        panel->SetDepth(DepthOf(wem, element.m_rcShow, panel->Depth()));
    element.m_Elm = object->GetBelow<Sprite>();
    if (!element.m_Elm) return;
    // The object stands at the lower left corner of `m_rcShow`, so the sprite has to extend from
    // there.
    element.m_Elm->SetPivot(Pivot::BottomLeft);
    element.m_Elm->SetSize(wem.Width + correction.wider, wem.OneFrameHeight());
}

void SceneElements::Fetch(CElmDataCtrl& element) {
    const std::string file = FileOf(element.cOneWem);
    if (!DoUploadAtlas(element) && QZ::CallDownload(file, "Wem/", E_TemplateUseType::Element))
        strDownloadElmPath.insert(file);
}

bool SceneElements::DoUploadAtlas(CElmDataCtrl& element) {
    const ROneWemData& wem = element.cOneWem;
    const auto atlas = CAtlasManager::Current()->GetAtlas_Element(wem.ElmName());
    if (!atlas) return false;
    element.m_Elm->SetAtlas(atlas);
    element.m_Elm->SetPicture(wem.ElmName());
    if (auto frames = atlas->Frames(wem.ElmName()); wem.Frame >= 2 && !frames.empty()) {
        element.m_Elm->SetPicture(frames.front());
        // The lower bound keeps a GapTime of 0 from becoming a divisor in OnFrame. Otherwise 150
        // becomes 0.15 s.
        m_animations.push_back(
            {element.m_Elm, std::move(frames), std::max(wem.GapTime / 1000.0, World::kFrame)});
    }
    return true;
}

void SceneElements::AfterElmAtlasDownloadDo(const std::string& file) {
    // A file that isn't awaited here is ignored, while one that is may serve several elements.
    if (!strDownloadElmPath.erase(file)) return;
    for (auto& element : m_aryElmData)
        if (element.m_Elm && !element.m_Elm->GetAtlas() && FileOf(element.cOneWem) == file)
            DoUploadAtlas(element);
}

// All go by one clock, so that the parts of a waterfall move in step whenever they came into sight.
void SceneElements::OnFrame() {
    // Time is cut to whole gaps: 1.5 s at a gap of 0.2 s with 5 frames gives 7 % 5, the picture at
    // index 2. DoUploadAtlas admits no empty list, so the divisor isn't 0.
    for (const auto& [sprite, frames, gap] : m_animations)
        if (sprite->Active())
            sprite->SetPicture(frames[static_cast<size_t>(World::RealTime() / gap) % frames.size()]);
}

void SceneElements::OnDestroy() {
    // The player's map may wait for the same files as that of a cut-scene.
    if (const auto map = CMap::Current(); map && &map->Object() != &Object()) return;
    for (const std::string& file : strDownloadElmPath) QZ::CancelDownload(file);
}

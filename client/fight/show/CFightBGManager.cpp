/*
 * Puts up the backdrop for a map and eases its colour. SetBG drops the former backdrop and has
 * Make build the new one; if that fails, it asks for the file, and the answer comes through
 * AfterBGPrefabDownloadDo or BGPrefabFailDownload. m_strDownloadBGName holds a name just while an
 * answer is awaited. TakeLayers fills the lists of layers and widgets with which OnLateFrame
 * works.
 */
#include "client/fight/show/CFightBGManager.h"

#include "client/base/app/QZ.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/CStreamManager.h"
#include "client/base/types/SceneHelpers.h"
#include "client/fight/CFightManager.h"
#include "client/fightui/CFightUI.h"
#include "engine/draw/Screen.h"
#include "engine/draw/TextureWidget.h"

static const TypeName<CFightBGManager> kName;

namespace {

constexpr uint16_t C_DefaultBGID = 59050;
constexpr float C_DownloadBGYShift = -25, C_Layer2ShiftRate = 2, C_Layer3ShiftRate = 1.4f;

bool Differ(Color p, Color q) {
    return !Near(Vec3(p.r, p.g, p.b), Vec3(q.r, q.g, q.b)) || !Near(Vec2{p.a}, Vec2{q.a});
}

}  // namespace

void CFightBGManager::OnStart() {
    TakeLayers(Object(), false);
    m_DefaultBG = Object().Child("DefaultBG");
    // Has to follow TakeLayers, which empties the list.
    if (m_DefaultBG) m_SpriteList.push_back(m_DefaultBG->Get<Widget>());
    SetBG(Manager<CFightManager>()->CurrentSceneID());
}

void CFightBGManager::SetBG(uint16_t wMapID) {
    const auto& scenes = *DataMgrs::SceneData;
    // A map that the table doesn't know gets the default one. If that is unknown as well, the
    // present backdrop stays.
    const int id = scenes.FindOne(wMapID).ID ? wMapID : scenes.FindOne(C_DefaultBGID).ID;
    if (id == 0) return;
    ClearDownloadBG();
    const std::string name = "FightBG_" + std::to_string(id);
    if (Make(name)) return;
    if (QZ::CallDownload(name, "FightBackground/", E_TemplateUseType::FightBGTemplate))
        m_strDownloadBGName = name;
}

bool CFightBGManager::Make(const std::string& name) {
    m_DownloadBG = QZ::InstanceGameObject(name, &Object());
    if (!m_DownloadBG) return false;
    Object().SetScale(1);
    m_DownloadBG->SetName(name);
    m_DownloadBG->SetPosition({0, C_DownloadBGYShift});
    TakeLayers(*m_DownloadBG, true);
    g_Func::SetGOActive(m_DefaultBG, false);
    // The new widgets come with their own colours, so the easing must run again even if the wanted
    // colour is the same as before.
    m_bNeedUpdateColor = true;
    return true;
}

void CFightBGManager::TakeLayers(const SceneObject& owner, bool shown) {
    m_SpriteList.clear();
    // The names count from 1, the array from 0. A layer that isn't there leaves an empty
    // reference, which replaces that of the former backdrop.
    for (int number = 0; auto& layer : m_LayerObjList) {
        layer = owner.Child("Layer" + std::to_string(++number));
        g_Func::SetGOActive(layer, shown);
        if (!layer) continue;
        m_SpriteList.push_back(layer->Get<Widget>());
        if (const auto picture = layer->Get<TextureWidget>()) picture->MirrorAtSides();  // for wide windows
    }
}

void CFightBGManager::AfterBGPrefabDownloadDo(const std::string& file) {
    if (file != m_strDownloadBGName) {
        QZ::CancelDownload(file);
        return Log::Error("CFightBGManager", "FightBG Download Wrong!");
    }
    // The name is emptied before Make, so OnLateFrame stops waiting even if Make fails.
    Make(std::exchange(m_strDownloadBGName, {}));
}

void CFightBGManager::BGPrefabFailDownload(const std::string& file) {
    if (file == m_strDownloadBGName) m_strDownloadBGName.clear();
}

void CFightBGManager::ClearDownloadBG() {
    if (!m_strDownloadBGName.empty()) QZ::CancelDownload(std::exchange(m_strDownloadBGName, {}));
    if (!m_DownloadBG) return;
    // Make named the object after its file. The name has to be copied before the object goes, as
    // the stream is freed by it afterwards.
    const std::string name = m_DownloadBG->Name();
    Destroy(m_DownloadBG);
    g_Func::SetGOActive(m_DefaultBG, true);
    Manager<CStreamManager>()->FreeDownloadedStream(name);
}

void CFightBGManager::SetBGColor(Color bgColor) {
    if (Differ(std::exchange(m_CurrentUseColor, bgColor), bgColor)) m_bNeedUpdateColor = true;
}

void CFightBGManager::OnLateFrame() {
    if (!m_strDownloadBGName.empty()) Screen::AwaitMore();  // rather than the plain backdrop for a moment
    // The flag falls first and is raised again by each widget that isn't there yet. A frame goes a
    // fifth of the way: from 1 to 0.5 by 0.9, 0.82, 0.756, until Differ sees no difference.
    if (std::exchange(m_bNeedUpdateColor, false)) {
        const auto ease = [](float from, float to) { return std::lerp(from, to, 0.2f); };
        for (const auto& sprite : m_SpriteList) {
            if (!sprite || !Differ(sprite->GetColor(), m_CurrentUseColor)) continue;
            const Color from = sprite->GetColor(), to = m_CurrentUseColor;
            sprite->SetColor(
                {ease(from.r, to.r), ease(from.g, to.g), ease(from.b, to.b), ease(from.a, to.a)});
            m_bNeedUpdateColor = true;
        }
    }
    const auto screen = CFightUI::Instance();
    const auto camera = screen ? screen->FightCamera() : nullptr;
    const auto follow = [&](Ref<SceneObject> layer, float rate) {
        // With the camera at x = 100 the second layer lies at 50 and the third at about 71. The
        // first isn't moved.
        if (layer && camera)
            layer->SetPosition({camera->Position().x / rate, layer->Position().y, layer->Position().z});
    };
    follow(m_LayerObjList[1], C_Layer2ShiftRate);
    follow(m_LayerObjList[2], C_Layer3ShiftRate);
}

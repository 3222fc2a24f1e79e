/*
 * Runs the star show as one routine, first in the flight form and then in the sky form. Star_Kind
 * marks a running show and keeps a second from starting. Show waits for the atlas, which SetStar
 * delivers, and for each form's template, with a time limit on both waits. Every way out, be it
 * the normal end, a timeout, a failed download, a fight or a logout, goes through DoDisappear.
 */
#include "client/activities/sky/CStarSystemManager.h"

#include "client/activities/sky/StarForms.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/PacketReader.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/types/gStarSystemConst.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "engine/draw/Atlas.h"

using gStarSystemConst::CH_StarName;

namespace {

constexpr double kPatience = 5;    // seconds for a download
constexpr uint8_t kStarToSky = 1;  // as the events' C_Effect_Kind

std::string AtlasFile(int kind) { return "Atlas_" + CH_StarName(kind); }

}  // namespace

void CStarSystemManager::RecSetStar(PacketReader& in) {
    const auto kind = in.Read<uint8_t>(), byWho = in.Read<uint8_t>();
    const auto me = QZ::InGamePlayer();
    if (byWho && me && me->War_Style() == E_WarType::War_None) SetShowToSky(kind);
}

void CStarSystemManager::SetShowToSky(uint8_t byStarKind) {
    // A kind without a name is refused before anything has been changed.
    if (Star_Kind || CH_StarName(byStarKind).empty()) return;
    Star_Kind = byStarKind;
    Manager<CEventManage>()->C_Effect_Kind = kStarToSky;
    m_atlas = FindAtlas();
    // An atlas that is already there spares the download, and Show then waits just for the form.
    if (!m_atlas) QZ::CallDownload(AtlasFile(Star_Kind), "Lights/", E_TemplateUseType::Star);
    Run(Show());
}

Ref<Atlas> CStarSystemManager::FindAtlas() const {
    const auto atlases = CAtlasManager::Current();
    return atlases ? atlases->GetAtlas_Star(std::to_string(Star_Kind)) : nullptr;
}

void CStarSystemManager::SetStar(const std::string& file) {
    // A download that ends after its show, or belongs to another kind, must not touch the present
    // one.
    if (!Star_Kind || file != AtlasFile(Star_Kind)) return;
    m_atlas = FindAtlas();
    if (!m_atlas) DoDisappear();
}

Routine CStarSystemManager::Show() {
    const auto flight = Form<CStarToSkyManager>();
    const auto sky = Form<CUI_StarSystem>();
    const std::string name = CH_StarName(Star_Kind);

    // The limit covers the loading alone. It is cancelled before the flight, which would otherwise
    // be cut off after five seconds.
    Delay(kPatience, &CStarSystemManager::DoDisappear);
    flight->Appear();
    co_await Until([&] { return m_atlas && flight->HasStar(); });
    CancelAllDelayed();
    co_await flight->StarToSky(m_atlas, name);
    flight->Disappear();

    // The sky form gets five seconds of its own to load.
    Delay(kPatience, &CStarSystemManager::DoDisappear);
    sky->Appear();
    co_await Until([&] { return sky->HasStar(); });
    CancelAllDelayed();
    co_await sky->ShowStarInSky(m_atlas, name);
    DoDisappear();
}

// A fight ends the show, which would cover its field.
void CStarSystemManager::OnFrame() {
    if (Star_Kind && QZ::FightShows()) DoDisappear();
}

void CStarSystemManager::DoDisappear() {
    // Clearing the kind first makes a repeated call do nothing, and lets the next show start.
    if (!std::exchange(Star_Kind, 0)) return;
    StopRoutines();
    CancelAllDelayed();
    // Cleared only if it is still the star's, so that another effect set meanwhile is kept.
    if (uint8_t& effect = Manager<CEventManage>()->C_Effect_Kind; effect == kStarToSky) effect = 0;
    Form<CStarToSkyManager>()->Disappear();
    Form<CUI_StarSystem>()->Disappear();
}

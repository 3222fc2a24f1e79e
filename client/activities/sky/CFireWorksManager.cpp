/*
 * Shows fireworks and balloons above players of the same scene. A request first tries to make or
 * reuse an object from its template; if that fails, WaitFor starts the download and notes the
 * wish, and AfterPrefabDownload sends the noted wishes through the same methods again. Fireworks
 * return to a pool for each template, while balloons are made afresh. The state of the templates
 * lasts until ChangeSceneDo clears it.
 */
#include "client/activities/sky/CFireWorksManager.h"

#include <algorithm>

#include "client/activities/sky/COneBlessBallon.h"
#include "client/activities/sky/COneFireWorks.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/PacketReader.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/ui/Layers.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "client/map/CMap.h"
#include "engine/draw/Panel.h"

namespace {

constexpr const char* kBanger = "FireWorks_Banger";
constexpr const char* kBalloon = "BlessBallon";
// Kinds 1 and 2 share a template, and with it the pool and the download.
constexpr const char* kFireWorks[] = {kBanger, kBanger, "FireWorks_Heart", "FireWorks_HappyNew"};  // by kind

// The map, so that fights and cut-scenes hide what flies over it.
Ref<SceneObject> Below() {
    const auto map = CMap::Current();
    return map ? Ref<SceneObject>(&map->Object()) : QZ::GameRootObj();
}

// Nothing is shot during a cut-scene, since it would all burst at its end.
bool IsHere(Ref<CBasePlayer> player) {
    const auto me = QZ::InGamePlayer();
    return player && me && player->IsInSceneOf(*me) && Below()->IsActive();
}

// Of somebody without a figure only the name is seen.
Vec3 PlaceOf(const CBasePlayer& player) {
    // The name panel's place is used just for another player who has a panel but no figure;
    // everybody else gives the player's own position.
    const auto other = Manager<CHumManage>()->FindOther(player.ID());
    if (other && !other->Role() && other->NamePanel()) return other->NamePanel()->Object().Position();
    return player.LocalPos();
}

}  // namespace

void CFireWorksManager::RevSetBom(PacketReader& in) {
    const auto player = ReadPlayer(in);
    const auto kind = in.Read<uint8_t>();
    SetFireWorks(player, kind, in.Read<uint8_t>());
}

void CFireWorksManager::SetFireWorks(Ref<CBasePlayer> player, uint8_t kind, uint8_t index) {
    // Checked again when a wish is repeated after its download, so a player who has left the scene
    // by then gets no firework. The range keeps kind - 1 inside the table.
    if (!IsHere(player) || kind < 1 || kind > std::size(kFireWorks)) return;
    const std::string name = kFireWorks[kind - 1];
    const auto firework = TakeFireWork(name);
    // The index isn't kept with the wish. It comes back as 0, which lets chance pick a banger's
    // explosion.
    if (!firework) return WaitFor(name, {player, kind});
    // Both must be set for every shot, since a reused firework still holds the values of its last
    // one, and the burst reads them later.
    firework->BombKind = kind;
    firework->BombIdx = index;
    firework->ShowFireWork(PlaceOf(*player));
    if (player.Get() == QZ::InGamePlayer().Get()) Form<CUI_ItemForm>()->Disappear();
}

Ref<COneFireWorks> CFireWorksManager::TakeFireWork(const std::string& name) {
    auto& pool = m_templates[name].pool;
    for (const auto& firework : pool)
        if (firework && firework->IsFinished) return firework;
    // No finished firework is free, so the pool grows by one; it thus gets as large as the most
    // that were in flight together.
    const auto copy = QZ::InstanceGameObject(name, Below());
    return copy ? pool.emplace_back(copy->GetOrAdd<COneFireWorks>()) : nullptr;
}

void CFireWorksManager::SetBlessBallon(Ref<CBasePlayer> player) {
    if (!IsHere(player)) return;
    if (!m_Panel_BlessBallon) {
        m_Panel_BlessBallon = SceneObject::Create("Panel_BlessBallon", Below());
        m_Panel_BlessBallon->Add<Panel>()->SetDepth(Layer::Balloons);
    }
    // Not pooled, because COneBlessBallon destroys the object at the end of its way.
    const auto balloon = QZ::InstanceGameObject(kBalloon, m_Panel_BlessBallon);
    if (!balloon) return WaitFor(kBalloon, {player, 0});
    balloon->SetPosition(PlaceOf(*player));
    balloon->Add<COneBlessBallon>();
}

// A template is asked for once in a scene. Every banger waits, of the others one for each player.
void CFireWorksManager::WaitFor(const std::string& name, Waiting wish) {
    Template& wanted = m_templates[name];
    if (wanted.download == Template::NotAsked)
        wanted.download = QZ::CallDownload(name, "Particle/", E_TemplateUseType::FireWorks)
                              ? Template::OnItsWay
                              : Template::Failed;
    // After a failure, wishes are dropped until the scene changes, instead of asking for the
    // download again with each one.
    if (wanted.download == Template::Failed) return;
    if (name == kBanger || !std::ranges::count(wanted.waiting, wish)) wanted.waiting.push_back(wish);
}

void CFireWorksManager::AfterPrefabDownload(const std::string& name) {
    Template& arrived = m_templates[name];
    // If the template still can't be copied, the calls below end up in WaitFor, which then gives
    // up instead of starting another download.
    arrived.download = Template::Failed;  // for those who find nothing in it
    // The list is taken out before the loop, so that the calls in it can't alter what is being
    // walked through.
    for (const auto& [player, kind] : std::exchange(arrived.waiting, {}))
        kind ? SetFireWorks(player, kind, 0) : SetBlessBallon(player);
}

void CFireWorksManager::FailPrefabDownload(const std::string& name) {
    m_templates[name].download = Template::Failed;
    m_templates[name].waiting.clear();
}

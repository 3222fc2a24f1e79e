// What a tap on an NPC or a pet does, and what a developer sees over them.
#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/types/CDrawFunc.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/TMapNpc.h"
#include "client/events/CEventManage.h"
#include "client/fight/CJoinFightManager.h"
#include "client/hud/CShortMsgForm.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/shop/stores/CUI_NpcStoreForm.h"
#include "engine/draw/Screen.h"
#include "engine/resource/Config.h"

void CNpcAction::OnClickMe() {
    const auto pet = GetFollowNpc();
    if (!pet) return TapMapNpc(m_wNpcID, m_iInArrayIndex);
    // A pet answers its own master only; a tap on somebody else's does nothing.
    const auto me = QZ::InGamePlayer();
    if (me && me->IsMe(pet->MasterID())) Form<CUI_HotKeyForm>()->Use.ClickFollowNpc(pet);
}

void CNpcAction::TapMapNpc(uint16_t npc, int index) {
    const auto me = QZ::InGamePlayer();
    const auto events = Manager<CEventManage>();
    if (!me || !events) return;
    // The server has the player on the next map already, where this number is somebody else's.
    if (Manager<GameRoot>()->IsChangingPlayerScene()) {
        // An event that is running may still go on, but the tapped number isn't passed to it, so
        // that no new one starts from it.
        if (events->DoingEvent()) events->RunEvent();
        return;
    }
    if (me->m_byTraOrgIdx) return Form<CShortMsgForm>()->showMsg(gString::STR(Texts::kInCrew), 2);
    // A tap that the fight manager takes goes no further: neither event nor gathering nor exchange
    // follows.
    if (const auto joining = Manager<CJoinFightManager>();
        joining && joining->TapNpc(npc, static_cast<uint16_t>(index)))
        return;
    events->RunEvent(index);
    if (gGameRuleFunc::IsGatherMapNpc(npc)) QZ::InGamePlayer()->DoStartAutoGather(index);
    // Gathering and the exchange come on top of the event and not instead of it, so one tap may do
    // more than one of them.
    if (!gGameRuleFunc::IsActivityExchangeNpc(npc).empty()) Form<CUI_NpcStoreForm>()->OpenExchange(npc);
}

void CNpcAction::DrawDevelopInfo() {
    const bool people = Config::Flag("develop.showMapNpcs"), pets = Config::Flag("develop.showPets");
    const auto world = QZ::GameRootObj();
    if (!world) return;
    for (const auto& figure : world->GetAllBelow<CNpcAction>(/*withHidden=*/false)) {
        // The two flags work apart from each other: one shows the NPCs of the map, the other the
        // pets. A figure that is neither is passed over.
        if (!(people && figure->GetMapNpc()) && !(pets && figure->GetFollowNpc())) continue;
        const Vec2 here = figure->GetPosition(), there = figure->Target();
        Vec2 place = Screen::WorldToPixels(figure->Object().WorldPosition().XY());
        // The y of a figure is negative, so it is turned round to show the map's number: -120
        // appears as 120.
        for (const std::string& line : {fmt::format("位置:{:.0f},{:.0f}", here.x, -here.y),
                                        fmt::format("目標:{:.0f},{:.0f}", there.x, -there.y),
                                        fmt::format("方向:{}", figure->Direction())}) {
            CDrawFunc::DrawText_withBG(line, place, CDrawFunc::White);
            // The three lines stand 0, 10 and 20 pixels from the figure's own place.
            place.y += 10;
        }
    }
}

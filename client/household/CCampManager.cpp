/*
 * Keeps the camps of the scene in a fixed array of slots and turns their records into pictures on
 * the map. Server messages fill, change or free slots; AddCamp builds the scene object and Draw
 * gives it its look, size and texts. Records may come before there is a map, and AddAllCamp shows
 * them later. MasterID 0 marks a free slot, which FindId uses both to find a camp and to find
 * room. A tap runs through SendClickCamp to SendEnterCamp, which sends the request to go in.
 */
#include "client/household/CCampManager.h"

#include <algorithm>

#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/net/ReadName.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/house/CShelfManager.h"
#include "client/household/pets/CIdleNpcInHouseManager.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/items/ItemUse.h"
#include "client/map/CMap.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/input/EventTrigger.h"
#include "engine/text/Label.h"

using namespace g_Func;
using gString::STR;

namespace {

constexpr int kIsPutAway = 80353, kHomeOf = 80355, kKeepsStall = 90284, kNewLook = 1300037, kVisit = 1400331;
// One record as ReadCamp takes it: 4 + 2 + 4 + 4 + 1 + 1 bytes. RevOldCamp stops when fewer are
// left, so the two must change together.
constexpr size_t kCampBytes = 16;

// Reads within braces run from left to right, so this order is that of the message and of the
// fields in TRe_CampData alike.
TRe_CampData ReadCamp(PacketReader& in) {
    return {in.Read<int32_t>(), in.Read<uint16_t>(), in.Read<int32_t>(),
            in.Read<int32_t>(), in.Read<uint8_t>(),  in.Read<uint8_t>()};
}

// An owner above 0 keeps 0 free to mark empty slots. A look of 0 and 0 passes without a picture;
// any other pair must have one in CampPicture.
bool MakesSense(const TRe_CampData& camp) {
    const auto onMap = [](int coordinate) { return coordinate >= 0 && coordinate <= UINT16_MAX; };
    const bool hasLook =
        (!camp.CampKind && !camp.CampMake) || gFurConst::CampPicture(camp.CampKind, camp.CampMake);
    return camp.MasterID > 0 && onMap(camp.MapX) && onMap(camp.MapY) && hasLook;
}

}  // namespace

void CCampManager::OnCreate() {
    Manager<CSystemFlagManager>()->onChange.Add(Action<int>::Do(this, [this](int flag) {
        if (flag == gGameSysConst::C_SystemFlag_CampActiveStatus) ChangeCampSize();
    }));
}

CCampManager::TRe_Camp* CCampManager::FindId(int owner) {
    const auto camp = std::ranges::find(CampAry, owner, &TRe_Camp::MasterID);
    return camp == CampAry.end() ? nullptr : &*camp;
}

int CCampManager::CampNum() const {
    return static_cast<int>(std::ranges::count_if(CampAry, [](auto& camp) { return bool(camp.shown); }));
}

// --- Showing

// False when its owner is unknown. Without a map only the record stays, for AddAllCamp.
bool CCampManager::AddCamp(TRe_Camp& camp) {
    // The slot is freed before false is returned, so the caller must not go on using the record.
    if (!FindPlayer(camp.MasterID)) return DelCamp(camp), false;
    // This comes before the test for a map, so the player's own camp is noted even when it can't
    // be drawn yet.
    if (IsMe(camp.MasterID)) {
        QZ::InGamePlayer()->CampSceneNum = QZ::InGamePlayer()->SceneNum();
        QZ::InGamePlayer()->CampItemId = camp.ID;
    }
    // The slot may be shown already, when a new camp replaces the owner's old one; without this
    // the old picture would stay on the map.
    Destroy(camp.shown);
    camp.shown = CMap::Current() ? QZ::InstanceGameObject("Camp", &CMap::Current()->Object()) : nullptr;
    if (!camp.shown) return true;
    camp.shown->SetName(Format("Camp_{0}", &camp - CampAry.data() + 1));
    // The map's y counts the other way from the scene's: MapX 300 and MapY 200 stand at (300,
    // -200), with a panel depth of 200.
    camp.shown->SetPosition({static_cast<float>(camp.MapX), static_cast<float>(-camp.MapY), 0});
    camp.shown->GetOrAdd<Panel>()->SetDepth(camp.MapY);
    // The tap keeps the owner's number and not the slot, because a slot can pass to another owner.
    if (const auto picture = camp.shown->Child("Sprite"))
        picture->GetOrAdd<EventTrigger>()->onClick.Set(
            Callback::To(this, &CCampManager::SendClickCamp, camp.MasterID));
    Draw(camp);
    return true;
}

void CCampManager::Draw(const TRe_Camp& camp) {
    const auto owner = camp.shown ? FindPlayer(camp.MasterID) : nullptr;
    const auto picture = GetChildComponent<Sprite>(camp.shown, "Sprite");
    const auto name = GetChildComponent<Label>(camp.shown, "Label");
    const auto plate = GetChildComponent<Label>(camp.shown, "Label2");
    if (!owner || !picture || !name || !plate) return;
    // With no picture for this look, the sprite keeps the one it has.
    if (const int look = gFurConst::CampPicture(camp.CampKind, camp.CampMake))
        SetspriteName(picture, std::to_string(look));
    const bool large = IsMe(camp.MasterID) ||
                       Manager<CSystemFlagManager>()->IsOn(gGameSysConst::C_SystemFlag_CampActiveStatus);
    const float scale = large ? 1 : gFurConst::C_CampNarrowScale;
    picture->Object().SetScale({scale, scale, 1});
    name->SetText(owner->Name.Shown() + STR(kHomeOf));
    plate->SetText(owner->doorplateString.Shown());
    // The texts stand above the scaled picture. With a height of 100 at scale 1 and a name in size
    // 20, the name is at 110; a plate in size 16 is at 126.
    const float y = scale * picture->Height() + name->FontSize() / 2.f;
    SetY(name, y);
    SetY(plate, y + plate->FontSize());
}

void CCampManager::DelCamp(TRe_Camp& camp) {
    Destroy(camp.shown);
    // Emptying the whole record also sets MasterID to 0, which makes the slot free again.
    camp = {};
}

void CCampManager::AddAllCamp() {
    for (TRe_Camp& camp : CampAry)
        if (camp.MasterID) AddCamp(camp);
}

void CCampManager::ClearAll() { std::ranges::for_each(CampAry, DelCamp); }

void CCampManager::ChangeCampSize() { std::ranges::for_each(CampAry, Draw); }

// --- Messages

// Nobody has two camps, so a second one takes the slot of the first.
void CCampManager::RevNewCamp(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    const TRe_CampData told = ReadCamp(in);
    if (gGameRuleFunc::IsTownSceneNum(player->SceneNum()) || !MakesSense(told)) return;
    TRe_Camp* camp = FindId(told.MasterID);
    // No camp of this owner and no free slot: the new camp is dropped.
    if (!camp && !(camp = FindId(0))) return;
    // Only the data part is overwritten. The old scene object stays in the slot, so that AddCamp
    // can destroy it.
    static_cast<TRe_CampData&>(*camp) = told;
    if (!AddCamp(*camp) || !IsMe(told.MasterID)) return;
    ItemUse::CloseBag();
    Manager<CIdleNpcInHouseManager>()->C_SSendNpcRandomPos();
}

void CCampManager::RevOldCamp(PacketReader& in) {
    ClearAll();
    // A slot is used up only by a record that makes sense: if the second of three is bad, the
    // first and third land in slots 0 and 1.
    for (auto slot = CampAry.begin(); slot != CampAry.end() && in.Left() >= kCampBytes;)
        if (const TRe_CampData told = ReadCamp(in); MakesSense(told))
            static_cast<TRe_CampData&>(*slot++) = told;
    AddAllCamp();
}

void CCampManager::RevPlayersCloseCamp(PacketReader& in) {
    const int owner = in.Read<int32_t>();
    if (TRe_Camp* camp = FindId(owner)) DelCamp(*camp);
    if (!IsMe(owner)) return;
    const auto player = QZ::InGamePlayer();
    // The item's name has to be fetched before CampItemId is cleared below.
    Tell(DataMgrs::ItemData->GetName(player->CampItemId) + STR(kIsPutAway));
    player->CampSceneNum = player->CampItemId = 0;
    Form<CUI_PopInfo>()->ChangeUseBtnSprToRecover(false);
}

void CCampManager::RevChangCamp(PacketReader& in) {
    const int owner = in.Read<int32_t>();
    // Owner 0 would find a free slot and give a look to a camp that isn't there.
    if (TRe_Camp* camp = owner ? FindId(owner) : nullptr) {
        camp->CampKind = in.Read<uint8_t>();
        camp->CampMake = in.Read<uint8_t>();
        Draw(*camp);
    }
    if (IsMe(owner)) Tell(kNewLook);
}

void CCampManager::RevDoorplates(PacketReader& in) {
    constexpr int kMost = 1000;
    for (int i = 0; i < kMost && !in.AtEnd(); ++i) {
        // Read in a statement of its own, since the order in which the arguments of a call are
        // evaluated is not fixed.
        const int owner = in.Read<int32_t>();
        ChangeDoorplateDo(owner, ReadName(in));
    }
}

void CCampManager::RevNoDoorplate(PacketReader& in) { ChangeDoorplateDo(in.Read<int32_t>(), {}); }

void CCampManager::ChangeDoorplateDo(int owner, GivenName text) {
    // The plate is kept with the player, where Draw looks it up, so it has to be set before the
    // camp is drawn again.
    if (const auto player = FindPlayer(owner)) player->doorplateString = std::move(text);
    if (const TRe_Camp* camp = FindId(owner)) Draw(*camp);
}

// --- Going in

void CCampManager::SendClickCamp(int owner) {
    const auto player = QZ::InGamePlayer();
    const auto host = FindPlayer(owner);
    if (!player || !host) return;
    if (Refuse({{player->isDoFishing, Texts::kFishes},
                {player->m_bisAutoGather, Texts::kGathers},
                {player->m_byTraOrgIdx != 0, Texts::kInCrew}}))
        return;
    if (player->IsMe(owner)) return SendEnterCamp(owner);
    Ask(STR(kVisit, host->Name.Shown()), SameObject(FindId(owner)->shown),
        Callback::To(this, &CCampManager::SendEnterCamp, owner));
}

void CCampManager::SendEnterCamp(int owner) {
    // Tested here and not at the tap, so it holds for the player's own camp as well as after the
    // question about another's.
    if (QZ::InGamePlayer()->KeepsStall()) return Tell(kKeepsStall);
    Manager<CShelfManager>()->ClearFor(owner);
    Manager<CConnect>()->SedMessage(65, 1, PacketWriter().Write<int32_t>(owner));
}

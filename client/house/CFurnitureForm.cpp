/*
 * Acts on the piece that CHouseManager holds in SelectFurniture, which has to be set before
 * Appear. Each button looks the piece up again, since the selection may have changed while the
 * menu was open, and just closes the menu when there is none. Using goes first to MakeList and
 * then to FurnitureUses. Gathering passes two groups of checks before its request is sent through
 * the piece itself.
 */
#include "client/house/CFurnitureForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/Cplayer.h"
#include "client/house/CHouseManager.h"
#include "client/house/CShelfManager.h"
#include "client/house/CUtensilManage.h"
#include "client/house/FurnitureUses.h"
#include "client/house/MakeList.h"
#include "client/house/MakingTexts.h"
#include "client/house/TGdUtensil.h"
#include "client/items/CThingManage.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

static const TypeName<CFurnitureForm> kName;

namespace {

constexpr int kThisIs = 80307, kWhatNow = 80306, kOnlyTheOwner = 80308, kNotWhileMaking = 1200094,
              kInUse = 90264, kSomethingOnTop = 80315, kBagIsFull = 40048, kPetsSleepInIt = 90325,
              kGoodsOnShelf = 90294;

// Null without a house, a player or a selection. UseFurniture and Gather rely on this: once they
// have a piece, they use the player without a test of their own.
Ref<TGdUtensil> Selected() {
    const auto house = CHouseManager::Instance();
    return house && QZ::InGamePlayer() ? house->SelectFurniture : nullptr;
}

// The work platform comes with the tools in it.
bool FitsIntoBag(const rdRE_Furniture& record) {
    // A trial on a local grid: each AddAll takes up room in it, so the tools have to fit beside
    // the platform.
    CTRE_ItemGrid bag = CThingManage::BagGrid();
    bool fits = bag.AddAll(record.ID, 1);
    // For other furniture the condition fails at once and no tool is counted. Places count from 1,
    // and those whose record has ID 0 are passed over.
    for (int place = 1; record.ID == gFurConst::WorkPlatformID && place <= gFurConst::MaxUtensilContent;
         ++place)
        if (const uint16_t tool = Manager<CUtensilManage>()->Furniture(record.ContentIdxAry[place]).ID)
            fits = fits && bag.AddAll(tool, 1);
    return fits;
}

}  // namespace

void CFurnitureForm::OnCreate() {
    CSingleView::OnCreate();
    OnClick("Btn_Close_s", &CFurnitureForm::Close);
    OnClick("Btn_OK", &CFurnitureForm::UseFurniture);
    OnClick("Btn_Rotate", &CFurnitureForm::Rotate);
    OnClick("Btn_Gather", &CFurnitureForm::Gather);
}

void CFurnitureForm::Appear() {
    constexpr int kIconBox = 56;
    const auto piece = Selected();
    if (!piece) return;
    Object().SetActive(true);
    ShowItemIcon(Child<Sprite>("Icon"), piece->ID, kIconBox);
    g_Func::SetLabelShow(Child<Label>("Label"),
                         gString::STR(kThisIs) +
                             MakingTexts::Stressed(DataMgrs::ItemData->GetName(piece->ID)) +
                             gString::STR(Texts::kComma) + gString::STR(kWhatNow));
}

void CFurnitureForm::UseFurniture() {
    const auto model = Manager<CUtensilManage>();
    const auto piece = Selected();
    if (!piece) return Close();
    // Only the owner gets to MakeList. If its Open accepts the piece, FurnitureUses is not asked
    // at all.
    if (const auto list = MakeList::Instance(); list && model->isOwner() && list->Open(piece->FurIdx))
        return Close();
    const FurnitureUse use{*QZ::InGamePlayer(), piece->FurIdx, piece->ID, model->Furniture(piece->FurIdx),
                           model->OwnerId};
    if (FurnitureUses::Settle(use) != FurnitureUses::StaysOpen) Close();
}

void CFurnitureForm::Rotate() {
    if (const auto piece = Selected()) piece->SwitchMirror();
    Close();
}

void CFurnitureForm::Gather() {
    const auto model = Manager<CUtensilManage>();
    const auto player = QZ::InGamePlayer();
    const auto piece = Selected();
    if (!piece) return Close();
    const uint16_t furniture = piece->FurIdx;
    // All five conditions are worked out before Refuse sees the list, so none may count on an
    // earlier one to protect it. A refusal here leaves the menu open.
    if (Refuse({{!gGameRuleFunc::IsFurNormalFloor(player->NowFloorIdx), Refusal::kSilently},
                {!model->isOwner(), kOnlyTheOwner},
                {player->MakingThingIdx != 0, kNotWhileMaking},
                {player->mSitHomeIdx == furniture || player->isBathFuridx == furniture, kInUse},
                {model->CheckHaveAboveFur(furniture), kSomethingOnTop}}))
        return;
    // From here on the menu is closed, even if one of the next checks refuses. The local piece
    // keeps the selection for the request below.
    Close();
    const rdRE_Furniture& record = model->Furniture(furniture);
    // Contents stop the gathering only for a bed; a work platform goes into the bag together with
    // its tools.
    if (Refuse({{!FitsIntoBag(record), kBagIsFull},
                {DataMgrs::ItemData->isBedFur(record.ID) && record.HoldsAnything(), kPetsSleepInIt},
                {!Manager<CShelfManager>()->GetStallInFurItemList(furniture).empty(), kGoodsOnShelf}}))
        return;
    // Nothing is removed from the scene here. CHouseManager::AddAllUtensil takes the piece away
    // once its record no longer stands on this storey.
    piece->Removal.Send(62, 2, PacketWriter().Write<uint16_t>(furniture));
}

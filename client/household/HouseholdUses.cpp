// What using a storage, a bed, the maid, the board, the door plate, a shelf or the piano means.
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/house/CUtensilManage.h"
#include "client/house/FurnitureUses.h"
#include "client/household/CMaidManager.h"
#include "client/household/CUI_BlackBoard.h"
#include "client/household/CUI_Doorplate.h"
#include "client/household/CUI_PianoForm.h"
#include "client/household/CUI_ShelfForm.h"
#include "client/household/pets/CBedStorageNpcForm.h"
#include "client/household/storage/BlueprintForms.h"
#include "client/household/storage/CStorageManager.h"
#include "client/household/storage/CUI_ApronForm.h"
#include "client/household/storage/CUI_GasStorageForm.h"
#include "client/items/forms/BoxForms.h"
#include "client/items/forms/CUI_MoneyBankForm.h"

namespace {

using Use = const FurnitureUse&;
using Table = CItemDataManager;
constexpr auto kOwner = FurnitureUses::Owner, kAnybody = FurnitureUses::Anybody;
using enum FurnitureUses::Outcome;
using namespace gSpecialIDConst;

constexpr int kBookDesk = 39020, kGarage = 39030, kBookCase = 39054, kBigTank = 39122, kSmallTank = 39123;
constexpr int kFacesWall = 1400017, kRides = 1400016, kSomebodyPlays = 1950030, kNotInATeam = 1400252;

// The kind is a template argument so that each row of the table can name a plain function that
// takes only the Use.
template <E_StorageKind kind>
void OpenStorage(Use use) {
    Manager<CStorageManager>()->Open(kind, use.idx);
}

// The table lets in whatever IscupboardFur accepts; a result of 1 opens the S5 kind and any other
// the S10 kind.
void OpenCupboard(Use use) {
    DataMgrs::ItemData->IscupboardFur(use.id) == 1 ? OpenStorage<E_StorageKind::S5>(use)
                                                   : OpenStorage<E_StorageKind::S10>(use);
}

// The index is set before the form appears, so that the form already knows its furniture when it
// fills itself.
template <class T>
void OpenOwnForm(Use use) {
    Form<T>()->mwFurIdx = use.idx;
    Form<T>()->Appear();
}

// Only the two tanks of the table get here, so whatever is not the big one is the small one.
void OpenTank(Use use) {
    using enum CUI_GasStorageForm::E_GasFormKind;
    Form<CUI_GasStorageForm>()->Open(use.id == kBigTank ? BigStorage : SmallStorage);
}

// A team Member gets no answer at all, while the other team states may talk to the maid.
void CallMaid(Use use) {
    if (use.player.m_TeamStatus != E_TeamStatus::Member) Manager<CMaidManager>()->Talk(use.idx);
}

// Sits the player down and opens the keys. All refusals come before sitInHome, so a refused player
// is left as he was.
FurnitureUses::Outcome PlayPiano(Use use) {
    const gFurConst::FloorRegion& floor = Manager<CUtensilManage>()->ValidRect();
    // The direction decides which edge of the floor counts: with Direction 1 and a Top of 3, a
    // piano at Y 3 is refused, whatever its X. In the other directions X is compared with Left.
    const bool facesWall = use.record.Direction == 1 ? use.record.Y == floor.Top : use.record.X == floor.Left;
    if (Refuse({{facesWall, kFacesWall},
                {use.player.isRiding(), kRides},
                {use.player.m_TeamStatus != E_TeamStatus::None, kNotInATeam}}))
        return Done;
    // A piano is taken when another player in the scene sits at the same furniture index. The
    // player himself is skipped, or his own seat would shut him out.
    for (const auto& other : Manager<CHumManage>()->PlayersInScene())
        if (other->mSitHomeIdx == use.idx && !use.player.IsMe(other->ID()))
            return FurnitureUses::Refuse(kSomebodyPlays);
    if (!use.player.sitInHome(use.idx, 1)) return Done;
    // Must be set before the form appears: CUI_PianoForm::OnFrame closes the form as soon as it
    // finds the flag unset. The music stopped below starts again in that form's Disappear.
    use.player.UsedPiano = true;
    QZ::StopBGM();
    Manager<CConnect>()->SedMessage(23, 99, PacketWriter().Write<uint16_t>(use.idx));
    Form<CUI_PianoForm>()->Appear();
    return Done;
}

// Each row says who may use the furniture, which items it covers and what happens then. Items are
// given as a list of numbers or as a test. The tests that return a number need care: a maid needs
// more than 1, a shelf exactly 1. The board, the piano and the shelf are open to visitors, and the
// shelf form itself tells the owner from a visitor.
const FurnitureUses kUses{
    {kOwner, &Table::IscupboardFur, OpenCupboard},
    {kOwner, {kGarage}, OpenStorage<E_StorageKind::S50>},
    {kOwner, {IceBoxID}, OpenStorage<E_StorageKind::IceBox>},
    {kOwner, {StoreBoxID}, OpenStorage<E_StorageKind::StoreBox>},
    {kOwner, {PotionBoxID}, OpenStorage<E_StorageKind::PotionBox>},
    {kOwner, {MedicalBoxID}, OpenStorage<E_StorageKind::MedicalBox>},
    {kOwner, {kBookCase}, OpenOwnForm<CUI_BookCaseStorageForm>},
    {kOwner, {kBookDesk}, OpenOwnForm<CUI_BookDeskStorageForm>},
    {kOwner, {PledgeBoxID}, OpenOwnForm<CUI_PledgeBoxForm>},
    {kOwner, {kBigTank, kSmallTank}, OpenTank},
    {kOwner, Table::IsCarCase, [](Use use) { Manager<CStorageManager>()->AskForCarCase(use.idx); }},
    {kOwner, Table::IsApronCase, [](Use use) { Form<CUI_ApronForm>()->AskToOpen(use.idx); }},
    {kOwner, Table::IsPiggyCase, [](Use) { Form<CUI_MoneyBankForm>()->Appear(); }},
    {kOwner, &Table::IsDoorplate, [](Use) { Form<CUI_Doorplate>()->Appear(); }},
    {kOwner, &Table::isBedFur, [](Use use) { Form<CBedStorageNpcForm>()->Open(use.idx); }},
    {kOwner, [](int item) { return DataMgrs::ItemData->IsMaidFur(item) > 1; }, CallMaid},
    {kAnybody, &Table::IsBlackBoard, [](Use) { Form<CUI_BlackBoard>()->Open(); }},
    {kAnybody, &Table::IsPiano, PlayPiano},
    {kAnybody, [](int item) { return DataMgrs::ItemData->IsShelfFur(item) == 1; },
     [](Use use) { Form<CUI_ShelfForm>()->Open(use.idx); }},
};

}  // namespace

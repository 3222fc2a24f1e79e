/*
 * Keeps a set of post bits for each plain storey and lets the owner change them here before the
 * server hears of it. SetMode copies the storey's bits when an edit begins; AddOne, DelOne and
 * MoveOne then change the live bits and redraw the house. Leaving the mode with differences puts a
 * question, after which ConformChange sends what differs from the copy or StopEditing writes the
 * copy back. Packets are read by ReadBytes into the live bits, or into the copy while that storey
 * is being edited.
 */
#include "client/house/CPillarManage.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/Cplayer.h"
#include "client/house/CHouseManager.h"
#include "client/house/CPillarUtensil.h"
#include "client/house/CUtensilManage.h"

namespace {

constexpr int kKeepChanges = 80316;
enum Listing : uint8_t { kAllBytes = 1, kSomeBytes = 2 };

void Show() {
    if (const auto house = CHouseManager::Instance(); house && !house->Object().Ending()) house->Refresh();
}

// A full list gives the values in order from 1, a partial one gives pairs of number and value.
// Numbers count from the storey's skipped bytes and wrap at 256: with 10 skipped, number 250 means
// byte (10 + 250) % 256 = 4.
void ReadBytes(PacketReader& in, PostBits& posts, int storey, int listing, size_t count) {
    for (size_t i = 1; i <= count && !in.AtEnd(); ++i) {
        const int number = listing == kAllBytes ? static_cast<int>(i) : in.Read<uint8_t>();
        posts.SetByte((PostBits::Skipped(storey) + number) % 256, in.Read<uint8_t>());
    }
}

}  // namespace

const PostBits& CPillarManage::Posts(int storey) const {
    static const PostBits kNone;
    return gGameRuleFunc::IsFurNormalFloor(storey) ? m_PillarBitAryList[storey] : kNone;
}

void CPillarManage::ResetOnLogout() {
    // The edit must end before the wipe, since StopEditing writes the copy back into the list.
    StopEditing();
    m_PillarBitAryList = {};
}

// --- Editing

void CPillarManage::SetMode(E_PillarWorkMode eMode) {
    const auto house = CHouseManager::Instance();
    const auto player = QZ::InGamePlayer();
    if (!house || !player || !gGameRuleFunc::IsFurNormalFloor(player->NowFloorIdx)) return;
    const bool wasEditing = IsEditing();
    m_EWorkMode = eMode;
    ShowTempPillar(eMode == E_PillarWorkMode::Add);
    // The copy is taken once per edit, so going from adding to removing keeps the state from
    // before the first change.
    if (IsEditing() && !m_edit) {
        const uint16_t tool = house->SelectFurniture ? house->SelectFurniture->FurIdx : 0;
        m_edit = Edit{player->NowFloorIdx, tool, Posts(player->NowFloorIdx)};
    }
    if (IsEditing() || !wasEditing || !m_edit) return;
    if (m_edit->before == Posts(m_edit->storey)) return m_edit.reset();
    AskToSave(gString::STR(kKeepChanges), SameObject(house),
              Callback::To(this, &CPillarManage::ConformChange),
              Callback::To(this, &CPillarManage::StopEditing));
}

void CPillarManage::StopEditing() {
    m_EWorkMode = E_PillarWorkMode::None;
    ShowTempPillar(false);
    if (const auto edit = std::exchange(m_edit, std::nullopt)) {
        m_PillarBitAryList[edit->storey] = edit->before;
        Show();
    }
}

void CPillarManage::ConformChange() {
    const auto edit = std::exchange(m_edit, std::nullopt);
    if (!edit) return;
    const PostBits& now = Posts(edit->storey);
    PacketWriter all, some;
    int changed = 0;
    for (int number = 1; number <= PostBits::kBytes; ++number) {
        all.Write<uint8_t>(now.Byte(number));
        if (now.Byte(number) == edit->before.Byte(number)) continue;
        // The reverse of the shift in ReadBytes: with 10 skipped, byte 4 goes out as (4 - 10 +
        // 256) % 256 = 250.
        some.Write<uint8_t>((number - PostBits::Skipped(edit->storey) + 256) % 256, now.Byte(number));
        ++changed;
    }
    // A pair takes two bytes, so beyond half the full list is shorter: of 10 bytes, 6 changes
    // would take 12 as pairs and 10 as a list.
    const bool whole = changed > PostBits::kBytes / 2;
    Manager<CConnect>()->SedMessage(65, 11,
                                    PacketWriter()
                                        .Write<uint16_t>(edit->tool)
                                        .Write<uint8_t>(whole ? kAllBytes : kSomeBytes)
                                        .WriteBytes(whole ? all : some));
}

void CPillarManage::ShowTempPillar(bool shown) {
    if (m_TempPillarObj) Destroy(&m_TempPillarObj->Object());
    if (!shown) return;
    m_TempPillarObj = CHouseManager::Instance()->CreatePillar();
    const TPoint player = CHouseManager::Localpos2Grid(QZ::InGamePlayer()->LocalPos());
    m_TempPillarObj->Offer({player.x + 1, player.y - 1});
}

// Looks at the cell behind each cell that a wall piece covers, so a wide piece can hold several
// posts. Without a house the answer is false.
bool CPillarManage::CarriesPiece(TPoint post) const {
    const auto house = CHouseManager::Instance();
    for (int i = 1; house && i <= CUtensilManage::kMost; ++i)
        if (const auto piece = house->Utensil(i); piece && house->Plan().IsWallPiece(piece->ID)) {
            const rdRE_Furniture& record = piece->rdFur;
            for (const TPoint cell :
                 house->Plan().Footprint(record.ID, {record.X, record.Y}, record.Direction))
                if (FloorPlan::Behind(cell, record.Direction) == post) return true;
        }
    return false;
}

bool CPillarManage::AddOne(TPoint cell) {
    constexpr int kNoRoom = 1400652;
    if (!m_edit || Refuse({{!CHouseManager::Instance()->Plan().IsFree(cell), kNoRoom}})) return false;
    m_PillarBitAryList[m_edit->storey].Set(cell, true);
    return Show(), true;
}

bool CPillarManage::DelOne(TPoint cell) {
    if (!m_edit || CarriesPiece(cell)) return false;
    m_PillarBitAryList[m_edit->storey].Set(cell, false);
    return Show(), true;
}

bool CPillarManage::MoveOne(TPoint from, TPoint to) {
    // A post that carries something is refused before the new one is added; otherwise DelOne would
    // fail afterwards and leave both. Adding comes before removing, so a refused target leaves the
    // old post.
    return from != to && !CarriesPiece(from) && AddOne(to) && DelOne(from);
}

// --- What the server tells

void CPillarManage::RevData(PacketReader& in) {
    ResetOnLogout();
    while (!in.AtEnd()) {
        const int storey = in.Read<uint8_t>();
        if (!gGameRuleFunc::IsFurNormalFloor(storey)) break;
        if (const int listing = in.Read<uint8_t>(); listing == kAllBytes || listing == kSomeBytes)
            ReadBytes(in, m_PillarBitAryList[storey], storey, listing, in.Read<uint8_t>());
    }
    Show();
}

void CPillarManage::RevAdjustPillar(PacketReader& in) {
    // No count is sent here, so it comes from the bytes left: 12 are 12 values of a full list or 6
    // pairs.
    const int storey = in.Read<uint8_t>(), listing = in.Read<uint8_t>();
    if (!gGameRuleFunc::IsFurNormalFloor(storey) || (listing != kAllBytes && listing != kSomeBytes)) return;
    // The answer to the last changes doesn't undo those that are being made.
    ReadBytes(in, m_edit && m_edit->storey == storey ? m_edit->before : m_PillarBitAryList[storey], storey,
              listing, listing == kAllBytes ? in.Left() : in.Left() / 2);
    Show();
}

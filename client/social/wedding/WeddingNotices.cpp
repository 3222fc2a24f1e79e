// What the server has to say about weddings and divorces. Each notice also ends the question of the marriage
// form, but for those that everybody gets.
#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/ReadName.h"
#include "client/base/types/FixedRecord.h"
#include "client/base/types/IsOneOf.h"
#include "client/base/types/ItemRecords.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/chars/SceneEffects.h"
#include "client/social/friends/CFriendManager.h"
#include "client/social/wedding/CUI_MarryCardForm.h"
#include "client/social/wedding/CUI_WeddingForm.h"
#include "client/social/wedding/CWeddingManager.h"

using gString::STR;

namespace {

// AfterWho is 12 and contains the bit of AfterName, so a test for it must compare both bits. With
// AfterName alone, traits & AfterWho gives 4, not 12.
enum Traits { Plain, InChat = 1, WithGold = 2, AfterName = 4, AfterWho = AfterName | 8 };
struct Notice {
    int code, text, traits = Plain;
};

// clang-format off
constexpr Notice kMarriage[] = {
    {1, 1300174, AfterWho},  {2, 1300175},            {3, 1300176},             {4, 1300177},
    {5, 1300178, AfterName}, {6, 1300179, AfterWho},  {7, 1300180, WithGold | InChat},
    {9, 1300181},            {10, 1300174, AfterName}, {12, 1300189},           {13, 1300202, AfterWho},
    {14, 1300203},           {15, 1300209},           {16, 1300210},            {17, 1300213},
    {18, 1300214},           {20, 1300216, AfterWho}, {24, 1300220, AfterWho},  {25, 1300225},
    {26, 1300226},           {28, 1300229, WithGold | InChat},                  {30, 1300233, InChat},
    {31, 1300239, AfterName}, {32, 1300240, AfterWho},
};
// Code 9 has no row: RevDivorceNotice deals with it, and TellNotice stays silent about a code it
// doesn't find.
constexpr Notice kDivorce[] = {
    {1, 1300204}, {2, 1300205, InChat}, {3, 1300206}, {4, 1300203}, {5, 1300207}, {6, 1300208}, {7, 1300212},
    {8, 1300222, InChat},
};
// The count runs on from kMusic, so kRibbons is 22 and kRing 23. None of these codes has a row in
// kMarriage, since the switch in RevMarriageNotice takes them before the table is searched.
enum : uint8_t {
    kRegistered = 8, kIsOver = 11, kAnnouncement = 19, kMusic = 21, kRibbons, kRing, kRingIsMissing = 27,
    kAnnouncementByNames = 29
};
// clang-format on
constexpr uint8_t kDivorced = 9;

constexpr int kThePartner = 1300219, kIsRegistered = 1300182, kCongratulations = 1300228,
              kWeddingIsOver = 1300188, kIsMarried = 1300174, kDoesNotWear = 1300227;
constexpr int kAnd = 1300168, kWillMarryAt = 1300231, kAfterPlace = 1300232, kWishThemWell = 1300215;
constexpr int kBridesRing = 25609, kGroomsRing = 25610;
constexpr size_t kIdSize = sizeof(int32_t);

// Whom a notice is about: of two players the first one, by name. A single one is called the partner, or isn't
// named when it is the player himself.
struct Who {
    std::string name;
    int sex = 0;
};
// The bytes that are left tell the form. Eight are two ids, of which only the first is read; four
// are a single id, which only AfterWho accepts. Otherwise nothing is read and the name stays
// empty, so that the bare text is told.
Who ReadWho(PacketReader& in, int traits) {
    if ((traits & AfterName) && in.Left() == 2 * kIdSize) return {NameOfPlayer(in.Read<int32_t>()).Shown()};
    if ((traits & AfterWho) != AfterWho || in.Left() != kIdSize) return {};
    const int id = in.Read<int32_t>();
    const auto player = FindPlayer(id);
    // The player himself gets no name, but his sex is still answered, because kRingIsMissing needs
    // it to choose the ring.
    return {QZ::InGamePlayer()->IsMe(id) ? "" : STR(kThePartner), player ? player->OwnSex() : 0};
}

void TellNotice(const Notice& notice, PacketReader& in) {
    // With fewer than four bytes left the gold stays as it was. An InChat notice returns before
    // ReadWho, so it never carries a name.
    if ((notice.traits & WithGold) && in.Left() >= kIdSize) QZ::InGamePlayer()->SetGold(in.Read<int32_t>());
    if (notice.traits & InChat) return UIHandle::ChatMsgFormAdd(0, STR(notice.text), 0);
    Tell(ReadWho(in, notice.traits).name + STR(notice.text));
}

void TellNotice(std::span<const Notice> notices, int code, PacketReader& in) {
    if (const auto notice = std::ranges::find(notices, code, &Notice::code); notice != notices.end())
        TellNotice(*notice, in);
}

void Announce(const std::string& first, const std::string& second, const std::string& place) {
    UIHandle::ChatMsgFormAdd(
        0, first + STR(kAnd) + second + STR(kWillMarryAt) + place + STR(kAfterPlace) + STR(kWishThemWell), 0);
}

void ShowRibbons(Cplayer& me, bool shown) {
    const auto effects = Manager<SceneEffects>();
    me.bIsRibbon = shown;
    shown ? effects->SetSceneEffect(SceneEffects::kRibbon) : effects->StopSceneEffect(SceneEffects::kRibbon);
}

void PutOnRing(Cplayer& me, PacketReader& in) {
    // The id is read first, so the length compared here is that of the record alone. A ring for
    // somebody else, or a record cut short, changes nothing.
    if (!me.IsMe(in.Read<int32_t>()) || in.Left() < g_Func::RecordSize<rEquipBuf>()) return;
    if (const auto ring = g_Func::ByteAryToStruct<rEquipBuf>(in.ReadRest()); ring.ID != 0)
        me.SetEquip(gRoleConst::Equip_Spec, ring, /*bShowAtt=*/true);
}

}  // namespace

void CWeddingManager::RevMarriageNotice(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    const auto code = in.Read<uint8_t>();
    switch (code) {
        case kRegistered:
            UIHandle::ChatMsgFormAdd(0, STR(kIsRegistered) + ReadName(in).Shown() + STR(kCongratulations), 0);
            break;
        case kIsOver:
            // The end is told only while AnnounceByIds has a couple on record. Clearing both ids
            // makes a second kIsOver silent and lets the same two be announced again.
            if (iProcessID1 == 0 || iProcessID2 == 0) break;
            iProcessID1 = iProcessID2 = 0;
            TellNotice({code, kWeddingIsOver, InChat}, in);
            break;
        case kAnnouncement:
            AnnounceByIds(in);
            break;
        case kAnnouncementByNames:
            AnnounceByNames(in);
            break;
        case kMusic:
            QZ::PlayBGM(in.Read<bool>() ? "BGM0041" : "BGM0037");
            break;
        case kRibbons:
            ShowRibbons(*me, in.Read<bool>());
            break;
        case kRing:
            PutOnRing(*me, in);
            break;
        case kRingIsMissing: {
            const Who who = ReadWho(in, AfterWho);
            // Sex 1 gives kGroomsRing and all else kBridesRing, also the 0 of a player who isn't
            // found. The code in brackets colours the item's name.
            Tell(who.name + STR(kDoesNotWear) + "[FF0000]" +
                 DataMgrs::ItemData->GetName(who.sex == 1 ? kGroomsRing : kBridesRing));
            break;
        }
        default:
            TellNotice(kMarriage, code, in);
    }
    // These three may arrive while the player has a question of his own open, which must stay.
    if (!IsOneOf(code, {kIsOver, kAnnouncement, kAnnouncementByNames}))
        Form<CUI_WeddingForm>()->EndQuestion();
}

// The two players, then the place up to the end.
void CWeddingManager::AnnounceByIds(PacketReader& in) {
    const int first = in.Read<int32_t>(), second = in.Read<int32_t>();
    const auto isAnnounced = [&](int id) { return id == iProcessID1 || id == iProcessID2; };
    // While a couple is on record, an announcement that shares a player with it is dropped. With 5
    // and 8 kept, 8 and 5 say nothing, nor do 5 and 9, while 6 and 7 are told and take their
    // place.
    if (iProcessID1 != 0 && iProcessID2 != 0 && (isAnnounced(first) || isAnnounced(second))) return;
    iProcessID1 = first;
    iProcessID2 = second;
    const std::string name = NameOfPlayer(first).Shown();
    Tell(name + STR(kIsMarried));
    Announce(name, NameOfPlayer(second).Shown(), ReadName(in, in.Left()).Shown());
}

void CWeddingManager::AnnounceByNames(PacketReader& in) {
    // The names are read in two declarations, not as two arguments of one call, because C++ leaves
    // the order of arguments open and they could change places.
    const std::string first = ReadName(in).Shown(), second = ReadName(in).Shown();
    // These names come without ids, so none are kept: the next AnnounceByIds isn't held back, and
    // kIsOver stays silent until then.
    iProcessID1 = iProcessID2 = 0;
    Announce(first, second, ReadName(in, in.Left()).Shown());
}

void CWeddingManager::RevDivorceNotice(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    const auto code = in.Read<uint8_t>();
    TellNotice(kDivorce, code, in);
    if (code == kDivorced) {
        if (const auto card = Form<CUI_MarryCardForm>(); card->Visible()) card->Disappear();
        // MarryId must still be the spouse's for both calls, so it is cleared only after them.
        if (Manager<CFriendManager>()->GetFriendIdx(me->MarryId) == 1)
            CFriendManager::CheckDeletMarryNotFriend(me->MarryId);
        me->MarryId = 0;
        ForgetSpouse();
    }
    Form<CUI_WeddingForm>()->EndQuestion();
}

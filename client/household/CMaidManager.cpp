/*
 * Leads the talk with a maid as a chain of callbacks: Talk greets, ShowMenu offers the lines, and
 * MaidCommandProc or DoCostumeSelected acts on the choice. Banks and costume changes are requested
 * from the server, and RevMaidCommand carries out its answer. MaidFurIdx ties the steps together:
 * it is set by Talk, and once it is 0 the later steps do nothing, except that a changed costume is
 * still recorded.
 */
#include "client/household/CMaidManager.h"

#include <algorithm>

#include "client/actions/CUI_INNForm.h"
#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/gFurConst.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/types/gString.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/TBaseNpc.h"
#include "client/household/ThisHouse.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/CUI_BankForm.h"

using namespace gFurConst;
using namespace gSpecialIDConst;

namespace {

constexpr int kGreeting = 78801, kFarewell = 78807, kChat = 78808, kWhichCostume = 78810;
constexpr int kNotInBag = 78816, kWearsIt = 78817;
constexpr int kWillChange[] = {78809, 78828}, kAnotherTime[] = {78818, 78827}, kHasChanged[] = {78819, 78829};

// The two pages of the list of costumes. A line's place in it is the code by which the server knows it.
struct Costume {
    int line;
    uint16_t maid = 0, clothes = 0, face = 0;
};
constexpr int kLinesOfPage = 6, kNextPage = 5, kFirstPage = 10;
constexpr Costume kCostumes[2 * kLinesOfPage] = {
    {78815, MaidPlusID, Clothe_Maid, 9011},
    {78814, MaidSummerID, Clothe_Maid, 9054},
    {78812, MaidRabbitID, 34176, 9053},
    {78813, MaidCatID, 34177, 9055},
    {78821, MaidSpec1ID, 34411, 9088},
    {78820},
    {78822, MaidSpec2ID, 34412, 9089},
    {78824, MaidSpec3ID, 34417, 9095},
    {78825, MaidSpecR1ID, 34478, 9098},
    {78826, MaidSpecR2ID, 34479, 9099},
    {78823},
    {78811},
};

// Rows without a maid hold 0, so 0 must not be searched for: it would find the row that turns the
// page. An item that isn't in the table gets the first costume.
const Costume& CostumeOf(uint16_t maid) {
    const auto found = std::ranges::find(kCostumes, maid, &Costume::maid);
    return maid && found != std::end(kCostumes) ? *found : kCostumes[0];
}

}  // namespace

void CMaidManager::OnDestroy() { Destroy(MaidObject); }

Ref<TBaseNpc> CMaidManager::Speaker() {
    // One record serves for all maids; name and face are set anew each time, because the costume
    // may have changed since she last spoke.
    if (!MaidObject) MaidObject = Record::Make<TBaseNpc>();
    const Costume& worn = CostumeOf(ThisHouse::ItemOf(MaidFurIdx));
    MaidObject->Name = GivenName::OfTable(DataMgrs::ItemData->GetName(worn.maid));
    MaidObject->HeadPicNum = worn.face;
    return MaidObject;
}

// The answer is used as an index into the pairs of texts above: 0 for the usual words, 1 for those
// of this costume.
bool CMaidManager::IsPolite() const { return ThisHouse::ItemOf(MaidFurIdx) == MaidSpecR2ID; }

void CMaidManager::Say(int text, Callback next) {
    if (MaidFurIdx)
        Form<TSe_TalkMsgFormPlus>()->showMsg(std::move(next), gString::STR(text), Speaker(), true);
}

void CMaidManager::SayLast(int text) {
    Say(text, Callback::Do(this, [] {}));
    // Cleared only after Say, which is silent without a maid and needs her number for the name and
    // face.
    MaidFurIdx = 0;
}

void CMaidManager::Offer(const std::vector<int>& lines, Action<int> chosen) {
    if (!MaidFurIdx) return;
    std::vector<std::string> texts;
    for (const int line : lines) texts.push_back(gString::STR(line));
    const auto box = Form<TSe_TalkMsgFormPlus>();
    box->SetTalkingHuman(Speaker(), true);
    box->showMsg(std::move(chosen), Callback::Do(this, [] {}), "", std::move(texts));
}

void CMaidManager::Talk(uint16_t furniture) {
    MaidFurIdx = furniture;
    Say(kGreeting, Callback::To(this, &CMaidManager::ShowMenu));
}

void CMaidManager::ShowMenu() {
    constexpr int kOpenBank = 78802, kVisitPets = 78803, kChangeClothes = 78806, kTalk = 78805,
                  kNothing = 78804;
    // The answer comes back as the place in this list, not as the text's number, so the order must
    // match the enum in MaidCommandProc.
    Offer({kOpenBank, kVisitPets, kChangeClothes, kTalk, kNothing},
          Action<int>::To(this, &CMaidManager::MaidCommandProc));
}

void CMaidManager::MaidCommandProc(int line) {
    enum { kBank, kInn, kCostume, kSmallTalk };
    if (!MaidFurIdx) return;
    if (line == kCostume) return TalkOfCostumes(0);
    // Costumes are dealt with above, so only 3, small talk, and 4, the farewell, get here.
    if (line > kInn) return SayLast(line == kSmallTalk ? kChat : kFarewell);
    // The talk stays open, since RevMaidCommand opens the bank or the inn only while MaidFurIdx is
    // set.
    Manager<CConnect>()->SedMessage(76, line == kBank ? Maid_ItemBank : Maid_NPCBank,
                                    PacketWriter().Write<uint8_t>(MaidFurIdx));
}

void CMaidManager::TalkOfCostumes(int page) {
    Say(kWhichCostume, Callback::To(this, &CMaidManager::ShowCostumes, page));
}

void CMaidManager::ShowCostumes(int page) {
    std::vector<int> lines;
    for (int i = 0; i < kLinesOfPage; ++i) lines.push_back(kCostumes[page * kLinesOfPage + i].line);
    Offer(lines,
          Action<int>::Do(this, [this, page](int line) { DoCostumeSelected(page * kLinesOfPage + line); }));
}

void CMaidManager::DoCostumeSelected(int code) {
    // The comparison serves as the page number: code 5 gives page 1, code 10 gives page 0.
    if (code == kNextPage || code == kFirstPage) return TalkOfCostumes(code == kNextPage);
    const Costume& wanted = kCostumes[code];
    if (!wanted.maid) return SayLast(kAnotherTime[IsPolite()]);
    // The thing is remembered here and tested again in DoAlterMaidCostume. As the bag is looked at
    // first, a maid who wears this costume already still answers kNotInBag when its clothes are
    // missing.
    m_costume = ChosenThing(CThingManage::FindIDX(wanted.clothes));
    if (!m_costume) return SayLast(kNotInBag);
    if (ThisHouse::ItemOf(MaidFurIdx) == wanted.maid) return SayLast(kWearsIt);
    Say(kWillChange[IsPolite()], Callback::To(this, &CMaidManager::DoAlterMaidCostume, code));
}

// The bag may have changed while she spoke.
void CMaidManager::DoAlterMaidCostume(int code) {
    if (!MaidFurIdx) return;
    if (!m_costume || !CThingManage::ThingIsIdle(m_costume.Slot())) return SayLast(kNotInBag);
    m_change.SendOnce(76, Maid_AlterCostume,
                      PacketWriter().Write<uint8_t>(MaidFurIdx, code, m_costume.Slot()));
}

void CMaidManager::RevMaidCommand(PacketReader& in) {
    if (in.Kind() == Maid_AlterCostume) {  // the player may have taken his leave since
        const auto maid = in.Read<uint8_t>();
        // Changed before she speaks, so that Speaker and IsPolite go by the new costume. It is
        // done for a maid the player no longer talks with, too.
        ThisHouse::ChangeItem(maid, in.Read<uint16_t>());
        if (maid == MaidFurIdx) SayLast(kHasChanged[IsPolite()]);
        return;
    }
    if (!MaidFurIdx) return;
    if (in.Kind() == Maid_ItemBank) return Form<CUI_BankForm>()->OpenWithoutEvent();
    if (in.Kind() == Maid_NPCBank) return Form<CUI_INNForm>()->OpenWithoutEvent();
    // Any other kind of answer ends the talk without a word.
    MaidFurIdx = 0;
}

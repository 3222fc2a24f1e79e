// Guilds.
#include <map>

#include "client/base/app/Managers.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/ui/Notices.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CBasePlayer.h"
#include "client/chars/Players.h"
#include "client/social/PlayerNews.h"
#include "client/social/guild/COrganManager.h"
#include "client/social/guild/CUI_CreateGuildForm.h"
#include "client/social/guild/CUI_GuildChest.h"

namespace {

// The text for the result that the first byte names.
MessageHandler SayOneOf(std::map<int, int> texts) {
    // The map is copied into the closure, because the handler outlives this call and is run
    // whenever such a message comes in.
    return [texts](PacketReader& in) {
        // A byte without an entry is passed over in silence. With the map of {39, 7}, 2 tells text
        // 40185, while 4 tells nothing.
        if (const auto text = texts.find(in.Read<uint8_t>()); text != texts.end()) Tell(text->second);
    };
}

// The results count from 1, and their texts follow each other.
void TellResult(int id, int result, int firstText, int results) {
    // The player may be unknown to the client. Then there is no name to put in front of the text,
    // and nothing is told.
    const auto player = FindPlayer(id);
    // The range check keeps an unexpected result from running into texts that belong to something
    // else. With firstText 40153 and four results, 1 gives 40153 and 4 gives 40156, while 0 and 5
    // are silent.
    if (player && result >= 1 && result <= results) TellOfPlayer(player->Name, firstText + result - 1);
}

void RevInviteMsg(PacketReader& in) {
    constexpr int kHasJoined = 40153;
    // The id is read in a statement of its own. C++ doesn't fix the order in which the arguments
    // of a call are evaluated, so two reads inside one call could swap the fields.
    const int id = in.Read<int32_t>();
    TellResult(id, in.Read<uint8_t>(), kHasJoined, 4);
}

void RevSuccessMsg(PacketReader& in) {
    constexpr int kAgrees = 40222;
    // Here the result lies in front of the id, the other way round than in RevInviteMsg, so this
    // is the field to read first. Result 1 gives text 40222 and 2 gives 40223.
    const int result = in.Read<uint8_t>();
    TellResult(in.Read<int32_t>(), result, kAgrees, 2);
}

// Nothing is read from the packet. The guild's name comes from COrganManager, as it stands when
// the message is handled.
void TellOfJoining(PacketReader&) {
    constexpr int kYouHaveJoined = 80801;
    Tell(gString::STR(kYouHaveJoined) +
         GivenName("[" + Manager<COrganManager>()->Name.Typed() + "]").Shown());
}

// Wraps a reading method of OrganBox, which reports no changes itself, so that the guild's manager
// is told after it. A new chest message that alters the box belongs in here, too.
MessageHandler ToChest(void (OrganBox::*read)(PacketReader&)) {
    return [read](PacketReader& in) {
        // Fetched when the message comes and not when the handler is made, since the table of
        // handlers is built during static initialisation. The closure holds just the pointer to
        // the method.
        const auto guild = Manager<COrganManager>();
        (guild->Box.*read)(in);
        // Must follow the read, so that whatever this call sets off finds the new numbers in the
        // box.
        guild->Changed();
    };
}

}  // namespace

// clang-format off
const IncomingMessages kMessages{
    {39, {1, 0}, To(&COrganManager::RevCreateMsg)},
    {39, 1, SayOneOf({{1, 40177}, {2, 40178}, {3, 40179}, {4, 40180}, {5, 40205}, {255, 40181}}), kAlso},
    {39, 2, To(&COrganManager::Receive)},
    {39, 3, To(&COrganManager::RevInviteOrgan)},
    {39, 4, RevInviteMsg},
    {39, 6, To(&COrganManager::RevDelMember)},
    {39, {7, 0}, To(&COrganManager::RevDelMemberMsg)},
    {39, 7, SayOneOf({{1, 40184}, {2, 40185}, {3, 40186}, {255, 40187}}), kAlso},
    {39, 8, To(&COrganManager::RevAddMember)},
    {39, 9, To(&COrganManager::RevSceneAllTitle)},
    {39, {10, 0}, To(&COrganManager::RevDisMissArmy)},
    {39, 10, SayOneOf({{1, 40189}, {2, 40190}, {3, 40191}, {255, 40192}}), kAlso},
    {39, 11, To(&COrganManager::RevNewMemo)},
    {39, 12, To(&COrganManager::RevSetDeputy)},
    {39, 13, To(&COrganManager::RevSetNonDeputy)},
    {39, 14, To(&COrganManager::RevSetChief)},
    {39, 15, SayOneOf({{1, 40160},  {2, 40161},  {3, 40162},  {4, 40163},   {5, 40164},   {6, 40165},
                       {7, 40166},  {8, 40168},  {9, 40197},  {10, 40198},  {11, 40199},  {12, 40222},
                       {13, 40228}, {14, 40224}, {15, 40225}, {16, 40226},  {17, 40227},  {18, 40238},
                       {19, 40241}, {20, 40242}, {21, 40308}, {22, 40067},  {23, 40048},  {24, 40394},
                       {25, 40395}, {26, 40396}, {27, 40409}, {100, 40246}, {101, 40247}, {254, 40187},
                       {255, 40167}})},
    {39, 16, To(&COrganManager::RevDismissData)},
    {39, 17, To(&COrganManager::RevUseDefineText)},
    {39, 18, To(&COrganManager::RevAskSetSubChief)},
    {39, 19, To(&COrganManager::RevAskSetChief)},
    {39, 20, Say(50088)},
    {39, 24, To(&COrganManager::RevSetDuty)},
    {39, 25, RevSuccessMsg},
    {39, 29, SayOneOf({{1, 30086}, {2, 30087}, {3, 30088}, {4, 30092}, {5, 30102}, {6, 30103}, {7, 30104},
                       {8, 30105}, {9, 30106}})},
    {39, 40, [](PacketReader&) { Form<CUI_CreateGuildForm>()->Appear(); }},
    {39, 60, To(&COrganManager::RevUpdateMemberInfo)},
    {39, 61, To(&COrganManager::RevUpdateMemberConnectStatus)},
    {39, {62, 1}, TellOfJoining},
    {39, 63, To(&COrganManager::RevAbdicate)},

    {39, 64, To(&COrganManager::RevRandomOrgList)},
    {39, 65, To(&COrganManager::RevApplyAddOrgAns)},
    {39, 66, To(&COrganManager::RevPlayerApplyAddOrg)},
    {39, 67, To(&COrganManager::RevClearApplyInfo)},
    {39, 68, To(&COrganManager::RevClearAllApplyInfo)},
    {39, 69, To(&COrganManager::RevSearchOrgAns)},
    {39, 70, To(&COrganManager::RevTop100OrganList)},

    {39, 71, ToChest(&OrganBox::RevOneOrganBoxWinNum)},
    {39, 72, ToChest(&OrganBox::RevAllOrganBoxWinNum)},
    {39, 73, ToChest(&OrganBox::RevGetOrganBoxTime)},
    {39, 74, ToChest(&OrganBox::RevResetOrganBoxInfo)},
    {39, 74, To(&CUI_GuildChest::Close), kAlso},
    {39, 75, ToChest(&OrganBox::RevOrganBoxEnd)},
    {39, 76, To(&CUI_GuildChest::RevGuildChestReward)},
};
// clang-format on

/*
 * Turns short server messages into texts for the player, some with a sound or a small change to
 * the player's state. Small factories such as Say and SayNumber build handlers around text
 * numbers, and plain functions serve messages that need more logic. Notices ties them to types,
 * kinds and first fields in rows for a MessageTable, which sets the reader behind those before it
 * calls a handler. The handlers keep no state of their own; what they change belongs to the
 * player.
 */
#include "client/base/net/Notices.h"

#include "client/base/app/QZ.h"
#include "client/chars/Cplayer.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/CTalkDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/types/gString.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/base/ui/Tell.h"

namespace {

using gString::STR;

void Coins() { QZ::PlaySEB(gGameSysConst::C_GetItemSoundName); }

// Texts without fields, joined.
template <class... Texts>
MessageHandler Say(Texts... texts) {
    // The lambda keeps only the numbers; the texts are looked up and joined when a message
    // arrives, not when the table is built.
    return [=](PacketReader&) { Tell((STR(texts) + ...)); };
}

// With the number between two texts that the message brings.
MessageHandler SayNumber(int before, int after) {
    // The number is a single byte, so 0 to 255. If it is lacking, the reader gives 0 and the text
    // is still shown.
    return [=](PacketReader& in) { Tell(STR(before) + std::to_string(in.Read<uint8_t>()) + STR(after)); };
}

// Wraps another handler. The sound comes after the text, and if the inner handler throws there is
// no sound.
MessageHandler WithCoins(MessageHandler tell) {
    return [tell = std::move(tell)](PacketReader& in) {
        tell(in);
        Coins();
    };
}

// Only when the player is meant, whose number the message brings.
MessageHandler SayToMe(int text) {
    // Without a player in the game the number stays unread. That does no harm, as the table
    // positions the reader anew for each handler.
    return [=](PacketReader& in) {
        const auto player = QZ::InGamePlayer();
        if (player && player->ID() == in.Read<int32_t>()) Tell(text);
    };
}

// One of the five attributes has gone up, or down, by a point.
void SayPoint(PacketReader& in) {
    // One byte holds both attribute and direction: 0 to 4 are a point up, 9 to 13 a point down.
    // For example 11 gives attribute 11 % 9 = 2, so text 80163, then 80160 for down, then "1".
    const int change = in.Read<uint8_t>(), attribute = change % 9;
    // The second test drops 5 to 8, whose remainder is no attribute; the first drops 14 and above,
    // where remainders such as 18 % 9 = 0 would pass again.
    if (change > 13 || attribute > 4) return;
    Tell(STR(80161 + attribute) + STR(change < 9 ? 80159 : 80160) + "1");
    Coins();
}

// Here the message itself brings the text number, so one that the text table doesn't contain is
// passed over in silence.
void SayText(PacketReader& in) {
    const int text = in.Read<int32_t>();
    if (gString::Contains(text)) Tell(text);
}

// The byte is a reason code. 0, a code above 4 and a lacking byte, which reads as 0, all end in
// the general text 72185.
void WhyNothingHappens(PacketReader& in) {
    switch (in.Read<uint8_t>()) {
        case 1:
            return Tell(60060);
        case 2:
            return Tell(72186);
        case 3:
            return Tell(72215);
        case 4:
            return Tell(1400164);
        default:
            return Tell(72185);
    }
}

// The experience that fights bring no longer counts, or counts again.
void StopExperience(PacketReader& in) {
    // Two bytes, read in the order of the declarations: 2 in the first asks for a text, 1 in the
    // second stops the experience. So 2, 0 tells that it counts again, and 0, 1 stops it without a
    // word.
    const bool tells = in.Read<uint8_t>() == 2, stops = in.Read<uint8_t>() == 1;
    if (tells) Tell(stops ? 1200713 : 1200715);
    // The flag follows the message whether or not a text was shown.
    if (const auto player = QZ::InGamePlayer()) player->IsUseStopExp = stops;
}

// Says nothing when the purse can't take or give as much.
void GetGold(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    const int amount = in.Read<int32_t>();
    // AddGold both changes the purse and decides whether anything is said, so it must run exactly
    // once and before the text.
    if (!player || !player->AddGold(amount)) return;
    Tell(STR(30034) + std::to_string(amount) + STR(30027));
    Coins();
}
// The counterpart of GetGold, with DelGold as the test, but without the sound.
void PayGold(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    const int amount = in.Read<int32_t>();
    if (player && player->DelGold(amount)) Tell(STR(30035) + std::to_string(amount) + STR(30027));
}

void ForgetSkills(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    std::string names;
    // The count comes first, then two bytes for each skill. AtEnd guards against a count larger
    // than the list: with a count of 1000 and four bytes left, the loop runs twice, not 1000 times
    // through zeros.
    for (int left = in.Read<uint16_t>(); left > 0 && !in.AtEnd(); --left) {
        const COneSkillData& skill = DataMgrs::SkillData->FindOne(in.Read<uint16_t>());
        // Key is the index into the player's skills, so it is checked against their number before
        // use. Skipped entries don't appear in the text either.
        if (skill.ID == 0 || skill.Key >= player->Skill.size()) continue;
        player->Skill[skill.Key].SetLv(0);
        names += std::string(skill.Name) + "\n";
    }
    // No names means that no level was changed, so neither the hotkeys nor the player need to hear
    // of it.
    if (names.empty()) return;
    // Once, after the loop, when all the levels are already 0.
    Form<CUI_HotKeyForm>()->RefresHotImg();
    Tell(STR(80611) + names);
}

}  // namespace

// A pair in braces is a kind and the value of the first field. {27, {7, 1}} takes only messages
// whose first field is 1, and its handler reads the item number from the bytes behind that. No row
// here asks for a first field of 0, so a message cut off before that field, which reads as 0,
// matches none of the paired rows.
std::vector<MessageTable::Row> Notices() {
    return {
        {5, 26, SayToMe(1400079)},
        {5, 27, SayToMe(1400079)},

        {14, 6, Say(50071)},
        {14, 10, Say(80731)},
        {14, 12, Say(80732)},
        {14, 15, Say(1100036)},

        {15, 23, Say(1100001)},
        {15, 38, Say(73157)},

        {20, 21, Say(30116)},
        {20, 22, WithCoins(SayNumber(30075, 30077))},
        {20, 23, WithCoins(SayNumber(30076, 30077))},
        {20, 24, Say(30093)},
        {20, 25, Say(30094)},
        {20, 27, Say(30099)},
        {20, 30, Say(30107)},
        {20, 32, Say(30110)},
        {20, 35, Say(30117)},
        {20, 37, Say(30122)},
        {20, 39, Say(30125)},
        {20, 43, Say(30178)},
        {20, 45, Say(80651)},
        {20, 47, WhyNothingHappens},
        {20, 49, Say(80652)},
        {20, 50, Say(80653)},
        {20, 51, Say(80654, 80202, 80655)},
        {20, 52, Say(80654)},
        {20, 53, [](PacketReader&) { Tell(DataMgrs::TalkData->GetTalkMemo(31519)); }},
        {20, {56, 3}, Say(1200120)},
        {20, {56, 4}, Say(1200173)},
        {20, {58, 4}, Say(1200455)},
        {20, {63, 1}, Say(2000101)},
        {20, {63, 2}, Say(2000102)},
        {20, {64, 1}, Say(2000103)},
        {20, {64, 2}, Say(2000104)},
        {20, {66, 3}, Say(90419)},
        {20, {66, 4}, Say(90420)},

        {23, 15, [](PacketReader&) { Coins(); }},
        {23, 25, Say(40108)},
        {23, 71, Say(90254)},
        {23, {120, 1}, SayNumber(1400187, 1400188)},
        {23, {120, 2}, Say(1400190)},
        {23, 150, Say(1300035)},
        {23, {162, 8}, Say(1300072)},
        {23, {203, 3}, Say(1300301)},
        {23, 204, StopExperience},
        {23, 206, SayPoint},
        {23, {206, 5}, Say(1500038)},
        {23, {206, 6}, Say(1500110)},
        {23, {206, 7}, Say(1500111)},
        {23, {206, 8}, Say(73006)},
        {23, {224, 1}, Say(1400426)},
        {23, {224, 2}, Say(1400427)},

        {24, 3, Say(30032)},

        {25, {43, 1}, Say(2000031)},
        {25, {43, 2}, Say(1100043)},
        {25, {43, 3}, Say(72142)},
        {25, {43, 4}, Say(2000028)},

        {26, 1, GetGold},
        {26, 2, PayGold},
        {26, 3, Say(30033)},
        {26, {7, 1}, Say(40397)},
        {26, 11, Say(1300081)},

        {27, {1, 1}, Say(30037)},
        {27, {1, 2}, Say(30038)},
        {27, {1, 3}, Say(30039)},
        {27, {1, 4}, Say(30040)},
        {27, {2, 1}, Say(30041)},
        {27, {2, 2}, Say(30042)},
        {27, {2, 3}, Say(30043)},
        {27, {2, 4}, Say(30044)},
        {27, {2, 5}, Say(1400903)},
        {27,
         {7, 1},
         [](PacketReader& in) { Tell(1500101, DataMgrs::ItemData->GetName(in.Read<uint16_t>())); }},
        {27, {7, 2}, Say(30038)},
        {27, {7, 3}, Say(30039)},
        {27, {7, 4}, Say(1500102)},
        {27, {7, 5}, Say(1500103)},

        {29, 3, Say(30045)},

        {33, {1, 1}, Say(20700)},
        {33, {1, 2}, Say(20701)},
        {33, {1, 3}, Say(60025)},
        {33, {1, 4}, Say(60026)},
        {33, {1, 5}, Say(60036)},
        {33, {1, 6}, Say(60037)},
        {33, {1, 7}, Say(40296)},
        {33, {1, 8}, Say(40067)},
        {33, {1, 9}, Say(80452)},
        {33, {1, 10}, Say(35001)},
        {33, {1, 11}, Say(1400389)},
        {33, {1, 12}, Say(1400392)},
        {33, {1, 13}, Say(1500096)},
        {33, {1, 14}, SayText},

        {35, {5, 1}, Say(1500083)},
        {35, {5, 2}, Say(1500084)},
        {35, {5, 3}, Say(1500085)},
        {35, {5, 4}, Say(1500087)},

        {39, 20, Say(50088)},
        {39, {29, 1}, Say(30086)},
        {39, {29, 2}, Say(30087)},
        {39, {29, 3}, Say(30088)},
        {39, {29, 4}, Say(30092)},
        {39, {29, 5}, Say(30102)},
        {39, {29, 6}, Say(30103)},
        {39, {29, 7}, Say(30104)},
        {39, {29, 8}, Say(30105)},
        {39, {29, 9}, Say(30106)},

        {57, {3, 1}, Say(80056)},
        {57, {3, 2}, Say(80057, 80056)},

        {65, 2, Say(80351)},
        {65, 5, Say(80356)},
        {65, 6, Say(80357)},
        {65, 8, Say(80362)},

        {67, 5, ForgetSkills},

        {71, {14, 5}, Say(1200085)},

        {75, 14, Say(1700020)},

        {82, 5, Say(1300057)},
        {82, 6, Say(1300056)},
        {82, 7, Say(1300058)},
        {82, 10, Say(1300060)},
        {82, 16, Say(1300094)},

        {83, 2, Say(1400011)},
        {83, 3, Say(1400012)},
        {83, 4, Say(1400013)},
        {83, 5, Say(1400014)},
    };
}

/*
 * Turns messages from the server into a line of text, a sound or both, and a few of them into
 * changes on the player as well. Notices returns the rows that pair message numbers with handlers.
 * Small makers such as Tell and WithCoins build these handlers from text numbers, so most rows
 * need no code of their own. A handler runs when its message arrives, reads the fields in the
 * order in which they stand, and looks its text up only then.
 */
#include "client/net/Notices.h"

#include "client/app/QZ.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/data/CItemDataManager.h"
#include "client/data/CSkillDataManager.h"
#include "client/data/CTalkDataManager.h"
#include "client/data/DataMgrs.h"
#include "client/types/gGameSysConst.h"
#include "client/types/gString.h"
#include "client/ui/CShortMsgForm.h"
#include "client/ui/CUI_HotKeyForm.h"

namespace {

using gString::STR;

void Show(const std::string& text) { Form<CShortMsgForm>()->showMsg(text); }
void Coins() { QZ::PlaySEB(gGameSysConst::C_GetItemSoundName); }

// Texts without fields, joined.
template <class... Texts>
MessageHandler Tell(Texts... texts) {
    // The numbers are captured by copy because the handler outlives the call of Tell. The texts
    // follow each other without a separator: Tell(80057, 80056) shows 80057 and directly after it
    // 80056.
    return [=](PacketReader&) { Show((STR(texts) + ...)); };
}

// With the number between two texts that the message brings.
MessageHandler TellNumber(int before, int after) {
    // The number is a single byte, so it lies between 0 and 255.
    return [=](PacketReader& in) { Show(STR(before) + std::to_string(in.Read<uint8_t>()) + STR(after)); };
}

MessageHandler WithCoins(MessageHandler tell) {
    // The wrapped handler comes first and reads whatever fields it needs; the sound takes nothing
    // from the message.
    return [tell = std::move(tell)](PacketReader& in) {
        tell(in);
        Coins();
    };
}

// Only when the player is meant, whose number the message brings.
MessageHandler TellMe(int text) {
    return [=](PacketReader& in) {
        const auto player = Manager<CHumManage>()->GetInGamePlayer();
        // The ID is read only when there is a player; without one nothing is shown.
        if (player && player->ID() == in.Read<int32_t>()) Show(STR(text));
    };
}

// One of the five attributes has gone up, or down, by a point.
void TellPoint(PacketReader& in) {
    // One byte holds both direction and attribute: 0 to 4 go one way, 9 to 13 the other. A 2 shows
    // texts 80163 and 80159, an 11 gives 11 % 9 = 2 and shows 80163 and 80160, each followed by
    // "1".
    const int change = in.Read<uint8_t>(), attribute = change % 9;
    // 5 to 8 leave an attribute above 4 and end here; the table lists {206, 5} to {206, 8} with
    // texts of their own. The upper limit is needed as well, since 18 % 9 would pass as attribute
    // 0.
    if (change > 13 || attribute > 4) return;
    Show(STR(80161 + attribute) + STR(change < 9 ? 80159 : 80160) + "1");
    Coins();
}

void TellText(PacketReader& in) {
    const int text = in.Read<int32_t>();
    // The server picks the text by number, so one that this client doesn't have is passed over in
    // silence.
    if (gString::Contains(text)) Show(STR(text));
}

void WhyNothingHappens(PacketReader& in) {
    switch (in.Read<uint8_t>()) {
        case 1:
            return Show(STR(60060));
        case 2:
            return Show(STR(72186));
        case 3:
            return Show(STR(72215));
        case 4:
            return Show(STR(1400164));
        // Also for 0 and for reasons above 4.
        default:
            return Show(STR(72185));
    }
}

// The experience that fights bring no longer counts, or counts again.
void StopExperience(PacketReader& in) {
    // Both bytes are read before anything is decided, the first one first. 2 and 1 show 1200713
    // and set the flag; 1 and 1 set the flag without a word.
    const bool tells = in.Read<uint8_t>() == 2, stops = in.Read<uint8_t>() == 1;
    if (tells) Show(STR(stops ? 1200713 : 1200715));
    if (const auto player = Manager<CHumManage>()->GetInGamePlayer()) player->IsUseStopExp = stops;
}

void ForgetSkills(PacketReader& in) {
    const auto player = Manager<CHumManage>()->GetInGamePlayer();
    if (!player) return;
    std::string names;
    // The count comes from the message, so the end of the data stops the loop too if fewer skills
    // follow than announced.
    for (int left = in.Read<uint16_t>(); left > 0 && !in.AtEnd(); --left) {
        const COneSkillData& skill = DataMgrs::SkillData->FindOne(in.Read<uint16_t>());
        // Key is the index into the player's Skill and has to be checked before it is used. The
        // number of a skipped skill has been read by then, so the next one is read from the right
        // place.
        if (skill.ID == 0 || skill.Key >= player->Skill.size()) continue;
        player->Skill[skill.Key].SetLv(0);
        names += std::string(skill.Name) + "\n";
    }
    // When no skill was taken away, the form stays as it is and no heading appears without names
    // below it.
    if (names.empty()) return;
    // Once for the whole message, after the last level has been set to 0.
    Form<CUI_HotKeyForm>()->RefresHotImg();
    Show(STR(80611) + names);
}

}  // namespace

// A row holds the message's two numbers and its handler. Where the second is a pair, its latter
// half tells variants apart: {56, 3} and {56, 4} lead to different texts.
std::vector<MessageTable::Row> Notices() {
    return {
        {5, 26, TellMe(1400079)},
        {5, 27, TellMe(1400079)},

        {14, 6, Tell(50071)},
        {14, 10, Tell(80731)},
        {14, 12, Tell(80732)},
        {14, 15, Tell(1100036)},

        {15, 23, Tell(1100001)},
        {15, 38, Tell(73157)},

        {20, 21, Tell(30116)},
        {20, 22, WithCoins(TellNumber(30075, 30077))},
        {20, 23, WithCoins(TellNumber(30076, 30077))},
        {20, 24, Tell(30093)},
        {20, 25, Tell(30094)},
        {20, 27, Tell(30099)},
        {20, 30, Tell(30107)},
        {20, 32, Tell(30110)},
        {20, 35, Tell(30117)},
        {20, 37, Tell(30122)},
        {20, 39, Tell(30125)},
        {20, 43, Tell(30178)},
        {20, 45, Tell(80651)},
        {20, 47, WhyNothingHappens},
        {20, 49, Tell(80652)},
        {20, 50, Tell(80653)},
        {20, 51, Tell(80654, 80202, 80655)},
        {20, 52, Tell(80654)},
        {20, 53, [](PacketReader&) { Show(DataMgrs::TalkData->GetTalkMemo(31519)); }},
        {20, {56, 3}, Tell(1200120)},
        {20, {56, 4}, Tell(1200173)},
        {20, {58, 4}, Tell(1200455)},
        {20, {63, 1}, Tell(2000101)},
        {20, {63, 2}, Tell(2000102)},
        {20, {64, 1}, Tell(2000103)},
        {20, {64, 2}, Tell(2000104)},
        {20, {66, 3}, Tell(90419)},
        {20, {66, 4}, Tell(90420)},

        {23, 15, [](PacketReader&) { Coins(); }},
        {23, 25, Tell(40108)},
        {23, 71, Tell(90254)},
        {23, {120, 1}, TellNumber(1400187, 1400188)},
        {23, {120, 2}, Tell(1400190)},
        {23, 150, Tell(1300035)},
        {23, {162, 8}, Tell(1300072)},
        {23, {203, 3}, Tell(1300301)},
        {23, 204, StopExperience},
        {23, 206, TellPoint},
        {23, {206, 5}, Tell(1500038)},
        {23, {206, 6}, Tell(1500110)},
        {23, {206, 7}, Tell(1500111)},
        {23, {206, 8}, Tell(73006)},
        {23, {224, 1}, Tell(1400426)},
        {23, {224, 2}, Tell(1400427)},

        {24, 3, Tell(30032)},

        {25, {43, 1}, Tell(2000031)},
        {25, {43, 2}, Tell(1100043)},
        {25, {43, 3}, Tell(72142)},
        {25, {43, 4}, Tell(2000028)},

        {26, 3, Tell(30033)},
        {26, {7, 1}, Tell(40397)},
        {26, 11, Tell(1300081)},

        {27, {1, 1}, Tell(30037)},
        {27, {1, 2}, Tell(30038)},
        {27, {1, 3}, Tell(30039)},
        {27, {1, 4}, Tell(30040)},
        {27, {2, 1}, Tell(30041)},
        {27, {2, 2}, Tell(30042)},
        {27, {2, 3}, Tell(30043)},
        {27, {2, 4}, Tell(30044)},
        {27, {2, 5}, Tell(1400903)},
        {27,
         {7, 1},
         [](PacketReader& in) { Show(STR(1500101, DataMgrs::ItemData->GetName(in.Read<uint16_t>()))); }},
        {27, {7, 2}, Tell(30038)},
        {27, {7, 3}, Tell(30039)},
        {27, {7, 4}, Tell(1500102)},
        {27, {7, 5}, Tell(1500103)},

        {29, 3, Tell(30045)},

        {33, {1, 1}, Tell(20700)},
        {33, {1, 2}, Tell(20701)},
        {33, {1, 3}, Tell(60025)},
        {33, {1, 4}, Tell(60026)},
        {33, {1, 5}, Tell(60036)},
        {33, {1, 6}, Tell(60037)},
        {33, {1, 7}, Tell(40296)},
        {33, {1, 8}, Tell(40067)},
        {33, {1, 9}, Tell(80452)},
        {33, {1, 10}, Tell(35001)},
        {33, {1, 11}, Tell(1400389)},
        {33, {1, 12}, Tell(1400392)},
        {33, {1, 13}, Tell(1500096)},
        {33, {1, 14}, TellText},

        {35, {5, 1}, Tell(1500083)},
        {35, {5, 2}, Tell(1500084)},
        {35, {5, 3}, Tell(1500085)},
        {35, {5, 4}, Tell(1500087)},

        {39, 20, Tell(50088)},
        {39, {29, 1}, Tell(30086)},
        {39, {29, 2}, Tell(30087)},
        {39, {29, 3}, Tell(30088)},
        {39, {29, 4}, Tell(30092)},
        {39, {29, 5}, Tell(30102)},
        {39, {29, 6}, Tell(30103)},
        {39, {29, 7}, Tell(30104)},
        {39, {29, 8}, Tell(30105)},
        {39, {29, 9}, Tell(30106)},

        {57, {3, 1}, Tell(80056)},
        {57, {3, 2}, Tell(80057, 80056)},

        {65, 2, Tell(80351)},
        {65, 5, Tell(80356)},
        {65, 6, Tell(80357)},
        {65, 8, Tell(80362)},

        {67, 5, ForgetSkills},

        {71, {14, 5}, Tell(1200085)},

        {75, 14, Tell(1700020)},

        {82, 5, Tell(1300057)},
        {82, 6, Tell(1300056)},
        {82, 7, Tell(1300058)},
        {82, 10, Tell(1300060)},
        {82, 16, Tell(1300094)},

        {83, 2, Tell(1400011)},
        {83, 3, Tell(1400012)},
        {83, 4, Tell(1400013)},
        {83, 5, Tell(1400014)},
    };
}

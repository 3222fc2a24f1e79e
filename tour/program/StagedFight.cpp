/*
 * Sends a client the packets of a fight that no server computes. The constructor puts the fighters
 * on the field, Perform sends one skill with its effects, Refresh sends full life and clears
 * states, and End closes the fight for the player's own cell. The object remembers cells and NPC
 * numbers, but no life or states. The order and width of the writes are the packet's layout, so a
 * changed write shifts whatever follows it. The fight is kept in the visitor's state, where the
 * steps fill and empty it.
 */
#include "tour/program/StagedFight.h"

#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/FightRules.h"
#include "client/base/types/E_HumKind.h"
#include "client/base/types/E_WarType.h"
#include "client/base/types/gSkillConst.h"
#include "sample/server/GameServer.h"

using namespace gSkillConst;

namespace {

constexpr int kFirstStranger = 990'000, kSword = 10011;
enum Family : uint8_t { kSeal = 1, kVary, kFaint, kBoost = 5 };
enum Boost : uint8_t { kSpeed = 5, kBody = 7 };

PacketWriter Of(FightCell cell) { return PacketWriter().Write<uint8_t>(cell.Col, cell.Row); }

// Strangers differ by their number alone, so the same stage looks the same each time. Number 3
// gets the id 990003, the fourth name, 4 - 4 % 4 = 4 as the fifth argument and no sword; numbers 0
// to 2 get 3, 2 and 1 there. Names repeat from number 4 on.
Character Stranger(int number) {
    static constexpr const char* kNames[] = {"阿岩", "小楓", "豆豆", "月牙"};
    Character one =
        Character::Named(kNames[number % 4], 0, 0, 0, static_cast<uint8_t>(4 - (number + 1) % 4), 0);
    one.id = kFirstStranger + number;
    one.equipment[2] = number % 2 ? 0 : kSword;
    return one;
}

// The tests lean on the order of the constants: each takes what those above it left over, so they
// can't be rearranged freely. Perform asks only for a state other than 0, which would count as
// Seal here.
E_AttrKind FamilyOf(int state) {
    using enum E_AttrKind;
    return state <= SealEnd       ? Seal
           : state == AttUp_Speed ? AgiUp
           : state <= AttUpEnd    ? AttUp
           : state <= VaryEnd     ? Vary
                                  : Faint;
}

}  // namespace

std::optional<StagedFight>& StagedFight::Current(Visitor& player) {
    return player.State<std::optional<StagedFight>>();
}

StagedFight::StagedFight(Visitor& player, uint8_t ground, std::vector<Actor> actors)
    : m_player(player), m_actors(std::move(actors)) {
    PacketWriter out;
    out.Write<uint8_t>(ground, 0, m_actors.size());
    for (int strangers = 0; const auto& [cell, number] : m_actors) {
        const COneNpcData& npc = player.server.Table<CNpcDataManager>().FindOne(number);
        // The first cell without an NPC becomes the player's, and it has to be set before the
        // comparisons below. With 4,2 then 3,2=14156 then 2,2 the player stands on 4,2 and
        // stranger 0 on 2,2.
        if (!number && !m_own.OnField()) m_own = cell;
        const Character other = number || cell == m_own ? Character() : Stranger(strangers++);
        // For an NPC this is an empty Character. Its looks, name and equipment are still written,
        // because both kinds of fighter share one layout.
        const Character& one = cell == m_own ? *player.character : other;
        out.Write<uint8_t>(E_WarType::War_Server, number ? E_HumKind::MapNpc : E_HumKind::Players);
        out.Write<int32_t>(number ? number : one.id)
            .Write<uint16_t>(0)
            .Write<int32_t>(0)
            .WriteBytes(Of(cell));
        out.Write<int32_t>(kLife).Write<uint16_t>(kLife).Write<int32_t>(kLife).Write<uint16_t>(kLife);
        out.Write<uint8_t>(number ? npc.Level : one.level, number ? npc.Element : one.element, 0, 0);
        out.Write<uint16_t>(0, 0)
            .Write<uint8_t>(one.figure, one.hair)
            .Write<int32_t>(one.colours1, one.colours2);
        out.WriteText(one.name);
        for (const uint16_t item : one.equipment) out.Write<uint16_t>(item);
    }
    player.Send(11, 250, out);
}

void StagedFight::Perform(uint16_t id, FightCell actor, FightCell aim, int life, uint8_t reaction) {
    const auto& skills = m_player.server.Table<CSkillDataManager>();
    const COneSkillData& skill = skills.FindOne(id);
    // A row whose ID is 0 gets area 0 without a look-up of its range.
    const int area = skill.ID ? skills.GetRange(id, skill.LvLimit) : 0;
    std::vector<FightCell> targets;
    for (const Actor& one : m_actors)
        if (gGameRuleFunc::IsInSkillArea(area, aim.Col, aim.Row, one.cell.Col, one.cell.Row))
            targets.push_back(one.cell);
    // The actor comes first if the skill reaches him, then the aim, then the others in the order
    // of the stage. The order matters, since the place in the list sets the share of life below.
    std::ranges::stable_sort(targets, {}, [&](FightCell cell) {
        return cell == actor ? 0 : cell == aim ? 1 : 2;
    });

    PacketWriter out;
    out.Write<uint16_t>(0).WriteBytes(Of(actor)).Write<uint16_t>(id).Write<uint8_t>(0, targets.size());
    for (int nth = 0; const FightCell cell : targets) {
        // The third value is the number of effects that follow: life alone, or life and a state.
        // It must agree with the block written under the same condition below.
        out.WriteBytes(Of(cell)).Write<uint8_t>(1, reaction, skill.HitStatus ? 2 : 1, E_AttrKind::Hp);
        // The amount goes without its sign, and the bool tells a loss. The share drops by 0, 7,
        // 14, 1, 8 and so on percent: a life of -80 gives 80, 74, 68 and 79 to the first four,
        // rounded down.
        out.Write<int32_t>(std::abs(life) * (100 - nth++ * 7 % 20) / 100).Write<bool>(life < 0);
        if (skill.HitStatus)
            out.Write<uint8_t>(FamilyOf(skill.HitStatus)).Write<int32_t>(0).Write<uint8_t>(0);
    }
    m_player.Send(50, 1, out);
    if (skill.HitStatus != AttUp_magnify) return;
    // Copies of aim and id are taken, and the visitor comes as an argument, so this still works if
    // the fight has been ended before it runs.
    m_player.After(0.6, [aim, id](Visitor& one) {
        one.Send(53, 1, Of(aim).Write<uint8_t>(kBoost).Write<uint16_t>(id).Write<uint8_t>(kBody));
    });
}

void StagedFight::NewRound() { m_player.Send(52, 1); }

void StagedFight::Refresh() {
    // Boosts are listed once for each place, as clearing one place doesn't name the other. The id
    // sent with each is 0, where Perform sends that of the skill.
    static constexpr std::pair<int, int> kStates[] = {
        {kSeal, 0}, {kVary, 0}, {kFaint, 0}, {kBoost, kSpeed}, {kBoost, kBody}};
    for (const Actor& one : m_actors) {
        m_player.Send(51, 1, Of(one.cell).Write<uint8_t>(E_AttrKind::Hp).Write<int32_t>(kLife));
        for (const auto& [family, place] : kStates)
            m_player.Send(53, 1,
                          Of(one.cell).Write<uint8_t>(family).Write<uint16_t>(0).Write<uint8_t>(place));
    }
}

void StagedFight::End() { m_player.Send(11, 1, Of(m_own)); }

/*
 * Turns a stored scene into the tables that are asked while the scene runs, and answers questions
 * about zones, people and triggers. SceneEvents::From goes through the stored tables in turn and
 * picks the Convert that suits the record, or the functions made for people and events. Numbers
 * that don't fit throw on the way. A plain record is then left out, while people and events stay
 * with what was read before. Each such loss is logged with its slot and map.
 */
#include "client/base/data/events/SceneEvents.h"

#include <algorithm>
#include <cmath>

#include "client/base/types/Numbers.h"
#include "engine/core/Log.h"

using namespace EveUtilityFuncs;

namespace {

constexpr const char* kWho = "Eve.emg";

template <class Bit>
bool Has(uint8_t bits, Bit bit) {
    return (bits & static_cast<uint8_t>(bit)) != 0;
}

// Sum and Span work on 64 bits and narrow at the end, so that a result out of range throws instead
// of wrapping round.
int32_t Sum(int64_t a, int64_t b) { return Narrow<int32_t>(a + b); }
int32_t Span(int64_t a, int64_t b) { return Narrow<int32_t>(std::abs(a - b)); }

void ConvertMotion(const TRe_Npc& npc, TRole& role) {
    // MoveMode is the index: 0 and 1 both stand, 3 wanders, and 6 or more falls back to standing.
    constexpr uint8_t kTypes[] = {TRole::Stands,  TRole::Stands,  TRole::WalksNodes,
                                  TRole::Wanders, TRole::Pursues, TRole::WalksAndPursues};
    role.MotionType = kTypes[npc.MoveMode < std::size(kTypes) ? npc.MoveMode : 0];
    const auto node = [&](size_t index) {
        return index < npc.NodeAry.size() ? npc.NodeAry[index] : FMotionNode();
    };
    const bool walks = role.MotionType == TRole::WalksNodes || role.MotionType == TRole::WalksAndPursues;
    // The way begins where the person stands, so the stored nodes follow from index 1. Only
    // walkers keep a wait at each node; the others take that of the first node as MotionSuspendMs.
    role.MotionNode = {{{npc.Left, npc.Top}}};
    for (const auto& [at, wait] : npc.NodeAry) role.MotionNode.push_back({at, walks ? wait : 0});
    if (!walks) role.MotionSuspendMs = Narrow<uint16_t>(node(0).Wait);
    // For wanderers the first two nodes are offsets from their place, and the list becomes an
    // origin and a size. From (500, 400) with offsets (-100, -50) and (100, 50) come (400, 350)
    // and (200, 100).
    if (role.MotionType == TRole::Wanders) {
        const TPoint a = node(0).At, b = node(1).At;
        role.MotionNode = {{{Sum(npc.Left, a.x), Sum(npc.Top, a.y)}}, {{Span(a.x, b.x), Span(a.y, b.y)}}};
    }
    role.MotionBack = npc.GoBackMode == 1   ? TRole::InALoop
                      : npc.GoBackMode == 2 ? TRole::BackAndForth
                                            : TRole::Stays;
    role.MotionSpeedLevel = role.TraceSpeedLevel =
        npc.MoveSpeed >= 1 && npc.MoveSpeed <= 10 ? npc.MoveSpeed : 2;
    if (role.MotionType == TRole::Pursues || role.MotionType == TRole::WalksAndPursues) {
        role.NPCTraceRadiusW = Narrow<uint16_t>(npc.TraceRangeW);
        role.NPCTraceRadiusH = Narrow<uint16_t>(npc.TraceRangeH);
    }
}

// Cells count from 1 and the last one belongs to the zone: Left 3 and Right 5 start at 2 * kCell
// and are 3 * kCell wide. The far edges are tried out here because TZone::Contains adds them up as
// int.
TZone ZoneOf(const TRE_Zone& zone) {
    const auto pixels = [](int64_t cells) { return Narrow<int32_t>(cells * kCell); };
    const TZone made{zone.EveNoAry,
                     pixels(int64_t{zone.Left} - 1),
                     pixels(int64_t{zone.Top} - 1),
                     pixels(Sum(Span(zone.Right, zone.Left), 1)),
                     pixels(Sum(Span(zone.Bottom, zone.Top), 1)),
                     zone.SignIcon};
    // These throw when the zone's far edges are beyond all numbers.
    Sum(made.DoorGridX, made.DoorGridWidth), Sum(made.DoorGridY, made.DoorGridHeight);
    return made;
}

TDoor Convert(const TRE_Door& stored) {
    TDoor door{ZoneOf(stored)};
    FImgInfo& sign = door.DoorImg;
    // The numbers cross over: SignType 2 stays 2, but 3 becomes 1. FDrawWidthHeight goes by the
    // new ones.
    sign.ImgKind = stored.SignType == 2 ? 2 : stored.SignType == 3 ? 1 : 0;
    // The stored place counts from the corner of the zone. It must fit 16 bits before the offset
    // is applied.
    sign.PosX = Narrow<uint16_t>(Sum(stored.SignX, door.DoorGridX)) - sign.DrawOffsetX();
    sign.PosY = Narrow<uint16_t>(Sum(stored.SignY, door.DoorGridY)) + sign.DrawOffsetY();
    return door;
}

// Sizes are stored from 1 and used from 0. A stored 0 would be -1, so it throws and the mine is
// left out.
TMine Convert(const TRE_Mine& stored) {
    return {ZoneOf(stored), Narrow<uint8_t>(stored.MineSize_Type - 1), stored.OccurPercent};
}

TGoods Convert(const TRE_Goods& stored) {
    return {Narrow<uint16_t>(stored.ID), stored.Left,        stored.Top,
            stored.RebornTime,           stored.BaseOffSetY, stored.SignIcon};
}

TSurface Convert(const TInteract& stored) {
    TSurface surface{.LinkNum = stored.LinkNum};
    if (stored.FormKind == 2) surface.ListActMode = TSurface::EquipStore;
    if (stored.FormKind == 3) surface.ListActMode = TSurface::ThingStore;
    for (const rdItrSubItem& line : stored.SubItemAry) {
        // A line of unknown kind stays in the list as kind 0, so that the positions of the lines
        // after it don't move.
        const bool known = line.Kind >= EveConst::ItrSub_Label && line.Kind <= EveConst::ItrSub_Close;
        if (!known) Log::Debug(kWho, "UNKNOW KIND: {}", line.Kind);
        surface.Sentence.push_back({line.DbNo, line.DbKind, known ? line.Kind : uint8_t{0}});
        // Taken after the line was added, so the position counts from 1: a label, a button and
        // then a list item give 3.
        if (line.Kind == EveConst::ItrSub_ListItem && surface.ListItemNum++ == 0)
            surface.ListHeadPos = static_cast<uint8_t>(surface.Sentence.size());
    }
    return surface;
}

TFight Convert(const TBattle& stored) {
    TFight fight{stored.MusicType, stored.bCantJoin};
    for (const auto& [id, cell] : stored.LeftMembers) fight.EnemyArray.push_back({id, cell});
    for (const auto& [id, cell] : stored.RightMembers) fight.EnemyRightArray.push_back({id, cell});
    return fight;
}

// MemberNo and ProbabilityRate run side by side: the same index in both is one member.
TResultGroup Convert(const TGroup& stored) {
    TResultGroup group{stored.EveNo, stored.CdnNo, stored.Group_Mode};
    for (const auto& [number, percent] : stored.GroupItemAry) {
        group.MemberNo.push_back(Narrow<uint8_t>(number));
        group.ProbabilityRate.push_back(percent);
    }
    return group;
}

FC_TransScene Convert(const TConvey& stored) {
    FC_TransScene link{stored.DestNo, stored.AppearX, stored.AppearY};
    link.LinkCount = stored.LinkNum;
    // Turns the direction into a face: Dir_T, 1, becomes 0 and Dir_RT, 2, becomes 7. For other
    // numbers the link stays usable with its default direction.
    if (EveConst::IsDir(stored.AppearDir))
        link.Direction = EveConst::DirToFace(stored.AppearDir);
    else
        Log::Debug(kWho, "UNKNOW Convey's AppearDir: {}", stored.AppearDir);
    return link;
}

}  // namespace

bool EveUtilityFuncs::TransNewNpcToOld(uint16_t slot, const TRe_Npc& npc, TRole& role) {
    // What can't fail comes first, so that somebody with a wrong way still stands there and talks.
    role.EventNo = npc.EveNoAry;
    role.LeadEveNoAry = npc.LeadEveNoAry;
    role.AssignPose = npc.AssignPose;
    role.AssignStep = npc.AssignStep;
    if (EveConst::IsDir(npc.Dir)) role.BeginningDirection = EveConst::DirToFace(npc.Dir);
    role.RoleBasisX = npc.Left;
    role.RoleBasisY = npc.Top;
    // Places left of 20 or above 80 count as 0, which gives cell 1, so the grid has no cell below
    // that.
    const TPoint cell = PtTransGrid({std::max(npc.Left, 20) - 20, std::max(npc.Top, 80) - 80});
    role.RoleGrid = {cell.x + 1, cell.y + 1};
    const bool appears = Has(npc.BaseDefine, E_SNpcBase::bAppear);
    role.RoleStatus = {!appears, appears, Has(npc.BaseDefine, E_SNpcBase::bGrowAble)};
    // Kinds 1 to 16 are sold when the weapon bit is set, and 17 to 51 when the item bit is.
    constexpr uint8_t kLastWeapon = 16, kLastItem = 51;
    for (uint8_t kind = 1; kind <= kLastItem; ++kind)
        if (Has(npc.BuyKind, kind <= kLastWeapon ? E_SNpcBuyKind::aWeapon : E_SNpcBuyKind::aItem))
            role.SaleKind.push_back(kind);
    // A later path with the same number replaces the earlier one. Since the unused ones go only
    // afterwards, an unused path also removes a used one that came before it.
    for (const rd_ReParaNode& path : npc.ParaNodeAry) role.ParaNodeAry[path.No] = path;
    std::erase_if(role.ParaNodeAry, [](const auto& path) { return path.first == 0 || !path.second.Used; });
    role.BaseOffSetY = npc.BaseOffSetY;
    role.SignIcon = npc.SignIcon;
    try {
        role.NO = Narrow<uint8_t>(slot);
        role.NPCID = Narrow<uint16_t>(npc.ID);
        ConvertMotion(npc, role);
        return true;
    } catch (const std::out_of_range&) {
        // The way may be half converted by now, so the person is made to stand and doesn't follow
        // it.
        role.MotionType = TRole::Stands;
        return false;
    }
}

// Rounds up: with a size of 20, 0 gives 0, 1 to 20 give 1 and 21 gives 2. The sizes must not be 0.
TPoint EveUtilityFuncs::PtTransGrid(TPoint point, int gridW, int gridH) {
    const auto cell = [](int pixels, int size) {
        return static_cast<int>(std::ceil(static_cast<float>(pixels) / static_cast<float>(size)));
    };
    return {cell(point.x, gridW), cell(point.y, gridH)};
}

// Gives the first pixel of a cell counted from 1. It isn't the reverse of PtTransGrid: cell 3 of
// size 20 starts at 40, which PtTransGrid makes 2.
TPoint EveUtilityFuncs::GridTransPt(TPoint cell, int gridW, int gridH) {
    return {(cell.x - 1) * gridW, (cell.y - 1) * gridH};
}

// The near edges belong to the zone and the far ones don't, so a place on the border of two
// adjoining zones is in just one.
bool TZone::Contains(Vec2 place) const {
    const auto within = [](double at, int first, int size) { return at >= first && at < first + size; };
    return within(place.x, DoorGridX, DoorGridWidth) && within(place.y, DoorGridY, DoorGridHeight);
}

TPoint FImgInfo::FDrawWidthHeight() const {
    return ImgKind == 1 ? TPoint{120, 234} : ImgKind == 2 ? TPoint{40, 78} : TPoint::zero;
}

SceneEvents SceneEvents::From(const TRE_Scene& scene, const IsBitMark& isBitMark) {
    const auto report = [&](const char* what, uint16_t slot) {
        Log::Warning(kWho, "{} {} on map {} has a value that doesn't fit", what, slot, scene.MapNo);
    };
    // Convert runs before anything is added, so a record that throws leaves no entry behind.
    const auto all = [&](const char* what, const auto& stored, auto& table) {
        for (const auto& [slot, record] : stored) {
            try {
                table.emplace(slot, Convert(record));
            } catch (const std::out_of_range&) {
                report(what, slot);
            }
        }
    };
    // People and events stay as far as they could be read: messages count the former.
    const auto events = [&](const char* what, const Slots<TEveData>& stored, Slots<TEvent>& table) {
        for (const auto& [slot, event] : stored)
            if (!TransNewEveToOld(event, table[slot], isBitMark)) report(what, slot);
    };

    SceneEvents made;
    // The entry is added first and kept even on failure; without it, everybody after it would move
    // down by one index.
    for (const auto& [slot, npc] : scene.NpcAry)
        if (!TransNewNpcToOld(slot, npc, made.NPCArray.emplace_back())) report("NPC", slot);
    all("goods", scene.GoodsAry, made.GoodsArray);
    all("door", scene.DoorAry, made.DoorArray);
    all("mine", scene.MineAry, made.MineArray);
    all("menu", scene.ItrAry, made.SurfaceArray);
    all("scene link", scene.CvyAry, made.SceneInfoArray);
    all("group", scene.GrpAry, made.RGroupArray);
    events("event", scene.EveAry, made.NPCEventArray);
    all("fight", scene.BattleAry, made.FightArray);
    events("lead event", scene.LeadEveAry, made.LeadEveAry);
    all("lead group", scene.LeadGrpAry, made.LeadGroupAry);
    return made;
}

// The index is the position in NPCArray, not the slot, which is in NO. The pointer is good only as
// long as that list isn't changed.
const TRole* SceneEvents::Role(int index) const {
    return index >= 1 && index <= NPCCount() ? &NPCArray[index] : nullptr;
}

// `how` picks the trigger, such as &FEventHappenState::OnClickObject. Slots without an event are
// passed over, and an empty list gives false. Lead events aren't looked at.
bool SceneEvents::Happens(const std::vector<uint8_t>& slots, bool FEventHappenState::* how) const {
    return std::ranges::any_of(slots, [&](uint8_t slot) {
        const auto event = NPCEventArray.find(slot);
        return event != NPCEventArray.end() && event->second.EventWhenHappen.*how;
    });
}

/*
 * Handles changes to what others see of a player: his titles, name, figure, hair and colours.
 * Where a change costs an item, the request is checked first, then the item is taken, and then the
 * character is altered and clients are told, so a refused request costs nothing. Titles and names
 * go out to the whole server, looks and dyes to the scene. Titles are kept as state of the
 * character, while the other changes go straight into its fields.
 */
#include "sample/server/chars/Looks.h"

#include "client/base/types/gGameSysConst.h"
#include "client/base/types/rPallet.h"
#include "sample/server/GameServer.h"
#include "sample/server/chars/Figures.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"

namespace {

constexpr uint16_t kNewLookItem = 34648;
constexpr int kRenaming = 201;  // the ability of an item

int AbilityAt(Visitor& visitor, int place) {
    const auto& bag = visitor.character->bag;
    // Rename passes a full int, so the range is tested before the cast: 257 would otherwise become
    // place 1. An empty place gives ability 0.
    const auto thing = std::in_range<uint8_t>(place) ? bag.find(static_cast<uint8_t>(place)) : bag.end();
    return thing == bag.end() ? 0 : Items(visitor).GetOneItem(thing->second.item).SpecialAbility;
}

// --- Titles

struct Titles {
    std::string won;  // a byte for each
    uint8_t shown = 0;
};
Titles& TitlesOf(Visitor& visitor) { return visitor.character->State<Titles>(); }
PacketWriter ShownTitle(Visitor& one) {
    return PacketWriter().Write<int32_t>(one.Id()).Write<uint8_t>(TitlesOf(one).shown);
}

void SendTitles(Visitor& visitor) {
    visitor.Send(10, 5, PacketWriter().WriteText({TitlesOf(visitor).won}));
    visitor.Send(10, 4, ShownTitle(visitor));
}

void ChooseTitle(Visitor& visitor, PacketReader& in) {
    const auto title = in.Read<uint8_t>();
    // Zero shows no title and is open to anybody; another number must be among those won.
    if (title != 0 && TitlesOf(visitor).won.find(static_cast<char>(title)) == std::string::npos) return;
    TitlesOf(visitor).shown = title;
    // All who have seen him with the last one remember it.
    visitor.server.SendToAll(10, 4, ShownTitle(visitor).Write<bool>(true));
}

// --- Name, look and colours

void BeginRenaming(Visitor& visitor, PacketReader& in) {
    // The item stays in the bag for now; Rename tests it again and takes it.
    if (AbilityAt(visitor, in.Read<uint8_t>()) == kRenaming) visitor.Send(23, 179);
}

void Rename(Visitor& visitor, PacketReader& in) {
    constexpr uint8_t kNoItem = 3;
    const int place = in.Read<int32_t>();
    const PacketText name = in.ReadRest();
    // The name is judged only if the right item lies at that place; otherwise the answer is
    // kNoItem.
    const uint8_t result =
        AbilityAt(visitor, place) == kRenaming ? uint8_t{visitor.server.accounts.Judge(name)} : kNoItem;
    // The item is spent only on a free name, and the name changes only if the item could be taken.
    if (result == Accounts::kFree && TakeAt(visitor, static_cast<uint8_t>(place))) {
        visitor.character->name = name;
        visitor.server.SendToAll(10, 6, PacketWriter().Write<int32_t>(visitor.Id()).WriteText(name));
    }
    visitor.Send(10, 7, CBaseConnect::ByteToChar(result));
}

void ChangeLook(Visitor& visitor, PacketReader& in) {
    Character& one = *visitor.character;
    const auto figure = in.Read<uint8_t>();
    in.Skip(1);
    const auto hair = in.Read<uint8_t>();
    in.Skip(1);  // the body has one style only
    const auto colours1 = in.Read<int32_t>(), colours2 = in.Read<int32_t>();
    // Begin is called for its result alone, as a test of the figure and the hair.
    if (!Character::Begin(figure, hair) || !Character::IsColour(colours1) || !Character::IsColour(colours2))
        return;
    if (!Take(visitor, kNewLookItem)) return;
    std::tie(one.figure, one.hair, one.colours1, one.colours2) = std::tie(figure, hair, colours1, colours2);
    visitor.SendToScene(10, 8,
                        PacketWriter()
                            .Write<int32_t>(one.id)
                            .Write<uint8_t>(figure, hair)
                            .Write<int32_t>(colours1, colours2));
}

void Dye(Visitor& visitor, PacketReader& in) {
    // A row joins the ability of an item to the part it dyes, the field that holds this part, and
    // the group and message that go with the field. Hair and skin share colours1, eyes and clothes
    // share colours2.
    static constexpr struct {
        int ability;
        rPallet::Part part;
        int32_t Character::* code;
        uint8_t group, message;
    } kDyes[] = {{56, rPallet::Hair, &Character::colours1, 1, 53},
                 {57, rPallet::Skin, &Character::colours1, 1, 53},
                 {102, rPallet::Eye, &Character::colours2, 5, 103},
                 {148, rPallet::Clothes, &Character::colours2, 5, 103}};
    const auto place = in.Read<uint8_t>();
    // Braces are evaluated from left to right, so the three reads keep the order of the packet.
    const std::array digits{in.Read<uint8_t>(), in.Read<uint8_t>(), in.Read<uint8_t>()};
    const auto dye =
        std::ranges::find(kDyes, AbilityAt(visitor, place), [](auto& one) { return one.ability; });
    // Both ends are enough for the range test: 3, 9, 5 gives 3 and 9.
    const auto [least, most] = std::ranges::minmax(digits);
    if (dye == std::end(kDyes) || least < gGameSysConst::C_MinPalletColor ||
        most > gGameSysConst::C_MaxPalletColor)
        return;
    if (!TakeAt(visitor, place)) return;
    // A reference to the field that the row names, so the assignment below changes the character
    // itself.
    int32_t& code = visitor.character->*dye->code;
    rPallet colours;
    // The field packs several parts into one number. It is taken apart, one part is replaced and
    // the whole is put together again, so the other parts keep their colours.
    colours.SeparatePatt(code, dye->group);
    colours.Colors[dye->part] = digits;
    code = colours.CombinePattToInt(dye->group);
    visitor.SendToScene(23, dye->message, PacketWriter().Write<int32_t>(visitor.Id(), code));
}

void GiveFirstTitles(Visitor& visitor) {
    for (const uint8_t title : {1, 2, 4}) GiveTitle(visitor, title);
}

const Answers kAnswers{
    {10, 4, ChooseTitle}, {10, 5, Rename}, {10, 6, ChangeLook}, {23, 38, Dye}, {23, 181, BeginRenaming}};
const On kEnter{Hooks::EnterGame, SendTitles};
const On kIntroduce{Hooks::Introduce, [](Visitor& viewer, Visitor& one) {
                        if (TitlesOf(one).shown) viewer.Send(10, 4, ShownTitle(one));
                    }};
const On kDemo{Hooks::PrepareDemo, GiveFirstTitles};
const On kRich{Hooks::PrepareRich, GiveFirstTitles};

}  // namespace

void GiveTitle(Visitor& visitor, uint8_t title) {
    std::string& won = TitlesOf(visitor).won;
    // A title given twice is stored once, though the list is sent again.
    if (won.find(static_cast<char>(title)) == std::string::npos) won += static_cast<char>(title);
    SendTitles(visitor);
}

// Stalls on the map. What is for sale stays in its owner's bag until somebody buys the whole stack.
#include "client/base/types/GBig5Fun.h"
#include "client/base/types/GTransWordsFunc.h"
#include "sample/server/GameServer.h"
#include "sample/server/chars/Figures.h"
#include "sample/server/items/Things.h"
#include "sample/server/items/Trade.h"
#include "sample/server/social/SocialChat.h"
#include "sample/server/social/SocialTeams.h"

namespace {

constexpr size_t kPlaces = 5;
constexpr int kBadName = 90277;

struct Article {
    uint8_t place = 0;
    uint16_t item = 0;
    int32_t price = 0;
    uint32_t serial = 0;  // a stall that is opened again has new ones, so that nobody pays a price unseen
};
// Closing empties only the articles. Name, picture and lastSerial stay, so the serials of the next
// opening go on where the last one ended.
struct Stall {
    PacketText name;
    uint8_t picture = 0;
    std::vector<Article> articles;
    uint32_t lastSerial = 0;
};

// Compares the article with the bag as it is now. Null means that the place is empty, holds
// another item, or that the stack may not change hands; Look and Buy then treat the article as not
// for sale. The pointer leads into the owner's bag, so read it before the stack is taken.
const CarriedThing* StackOf(Visitor& owner, const Article& article) {
    const auto found = owner.character->bag.find(article.place);
    const bool isThere = found != owner.character->bag.end() && found->second.item == article.item;
    return isThere && MayChangeHands(owner, found->second) ? &found->second : nullptr;
}

PacketText Sign(Visitor& owner) {
    const Stall& stall = owner.State<Stall>();
    return PacketWriter().Write<int32_t>(owner.Id()).WriteText(stall.name).Write<uint8_t>(stall.picture);
}

void Open(Visitor& one, PacketReader& in) {
    // Who has a stall already can't open another over it, so the loop below starts with no
    // articles.
    if (KeepsStall(one)) return;
    Stall& stall = one.State<Stall>();
    stall.name = in.ReadText();
    // A reserved name doesn't stop the opening; the stall bears its owner's name instead.
    if (IsReserved(GTransWordsFunc::Unicode_CharToStr(stall.name))) {
        stall.name = GTransWordsFunc::Unicode_StrToChar(GBig5Fun::GetString(one.character->name));
        ShowText(one, kBadName);
    }
    stall.picture = in.Read<uint8_t>();
    PacketWriter out = PacketWriter().WriteText(stall.name).Write<uint8_t>(stall.picture);
    // Only accepted articles count towards kPlaces. Of the bag places 7, 7 and 9, all for sale at
    // a good price, the second 7 is dropped and 9 gets the next serial after the first 7.
    while (!in.AtEnd() && stall.articles.size() < kPlaces) {
        // Place and price are both read before anything is judged, so that a refused pair leaves
        // the reader at the start of the next one.
        const auto found = one.character->bag.find(in.Read<uint8_t>());
        const auto price = in.Read<int32_t>();
        if (found == one.character->bag.end() || price < 1 || !MayChangeHands(one, found->second) ||
            std::ranges::count(stall.articles, found->first, &Article::place))
            continue;
        stall.articles.push_back({found->first, found->second.item, price, ++stall.lastSerial});
        out.Write<uint8_t>(found->first).Write<int32_t>(price);
    }
    // When no article was accepted the stall has never opened, and nobody hears of it.
    if (!KeepsStall(one)) return;
    one.Send(23, 30, out);
    one.SendToOthers(23, 31, Sign(one));
}

// Also called with a list that is empty already, by Buy and kTaken, just to tell the scene.
void Close(Visitor& one) {
    one.State<Stall>().articles.clear();
    one.SendToScene(23, 32, PacketWriter().Write<int32_t>(one.Id()));
}

void Look(Visitor& one, PacketReader& in) {
    Visitor* owner = FindNear(one, in.Read<int32_t>());
    if (!owner) return;
    const Stall& stall = owner->State<Stall>();
    PacketWriter out =
        PacketWriter().Write<int32_t>(owner->Id(), 0, 0, 0).Write<uint8_t>(0).WriteText(stall.name);
    // Articles without their stack are left out of the answer but stay in the list.
    for (const Article& article : stall.articles) {
        const CarriedThing* thing = StackOf(*owner, article);
        if (!thing) continue;
        out.Write<uint8_t>(article.place)
            .Write<uint16_t>(thing->item)
            .Write<uint8_t>(thing->quantity, thing->damage);
        out.Write<int32_t>(article.price).Write<uint8_t>(thing->element, thing->elementValue);
        out.Write<uint16_t>(thing->spar)
            .Write<double>(thing->until)
            .Write<uint8_t>(thing->beatLevel, thing->differ);
        out.Write<uint16_t>(thing->modeling).Write<uint32_t>(article.serial).Write<uint16_t>(0);
        out.Write<int32_t>(thing->used).Write<uint16_t>(thing->firing);
        out.Write<uint8_t>(thing->saddleLevel).Write<uint16_t>(thing->enhancement);
    }
    one.Send(23, 33, out);
}

// The buyer repeats what he saw: place, quantity, item and serial. Nothing changes hands before
// all of it fits and the gold is taken.
void Buy(Visitor& one, PacketReader& in) {
    enum { kSold = 1, kBought = 3 };
    constexpr int kIsGone = 90306, kOwnerIsTooRich = 90171;
    Visitor* owner = FindNear(one, in.Read<int32_t>());
    if (!owner) return ShowText(one, kIsGone);
    const auto place = in.Read<uint8_t>(), quantity = in.Read<uint8_t>();
    const auto item = in.Read<uint16_t>();
    auto& articles = owner->State<Stall>().articles;
    // The serial picks the article. If serial 4 was offered at 100 and the stall was opened again
    // at 500, a request for 4 finds nothing.
    const auto article = std::ranges::find(articles, in.Read<uint32_t>(), &Article::serial);
    const CarriedThing* thing = article == articles.end() ? nullptr : StackOf(*owner, *article);
    if (!thing || article->place != place || thing->item != item || thing->quantity != quantity)
        return ShowText(one, kIsGone);
    // The price is for one piece: 20 pieces at 300 make 6000. In 32 bits, 2 pieces at
    // 2,000,000,000 would overflow.
    const int64_t sum = int64_t{article->price} * quantity;
    if (sum > kMostGold - owner->character->gold) return ShowText(one, kOwnerIsTooRich);
    // Room, like the owner's limit of gold, is checked before TakeGold, so no refusal has to give
    // gold back.
    if (!HasRoomFor(one, item, quantity)) return SayNoRoom(one);
    if (!TakeGold(one, sum)) return;
    // Goes before the stack is taken, so that kTaken finds no article at this place and can't
    // close the stall early. The iterator is dead from here on; the copies place, quantity, item
    // and sum serve below.
    articles.erase(article);
    Give(one, *TakeAt(*owner, place, quantity), Giving::Silent);
    GiveGold(*owner, sum);
    for (const auto& [side, kind] : {std::pair{owner, kSold}, {&one, kBought}}) {
        PacketWriter out = PacketWriter().Write<uint8_t>(kind).Write<uint16_t>(item).Write<uint8_t>(quantity);
        side->Send(23, 34, out.Write<int32_t>(sum).Write<uint8_t>(place));
    }
    if (articles.empty()) Close(*owner);
}

const Answers kAnswers{
    {23, 30, Open}, {23, 31, [](Visitor& one, PacketReader&) { Close(one); }}, {23, 32, Look}, {23, 33, Buy}};
// Who meets the owner after the opening has missed the sign that Open sent, and gets it here.
const On kIntroduce{Hooks::Introduce, [](Visitor& viewer, Visitor& one) {
                        if (KeepsStall(one)) viewer.Send(23, 31, Sign(one));
                    }};
const On kHolds{Hooks::HoldsPlace, [](Visitor& one, uint8_t place) {
                    return std::ranges::count(one.State<Stall>().articles, place, &Article::place) != 0;
                }};
// A stack that only shrank keeps its article. The count from erase_if matters: without it, any
// place emptied by somebody without a stall would announce a closing.
const On kTaken{Hooks::TakenFrom, [](Visitor& one, uint8_t place) {
                    const auto isGone = [=](const Article& article) { return article.place == place; };
                    if (!one.character->ItemAt(place) && std::erase_if(one.State<Stall>().articles, isGone) &&
                        !KeepsStall(one))
                        Close(one);
                }};
const On kForbidTeam{Hooks::ForbidTeam, [](Visitor& leader, Visitor& member) {
                         return KeepsStall(leader) || KeepsStall(member);
                     }};
// The articles belong to the visitor, not to the scene, and would otherwise still be for sale in
// the next one.
const On kLeave{Hooks::LeaveScene,
                [](Visitor& one) {
                    if (KeepsStall(one)) Close(one);
                },
                -10};

}  // namespace

// There is no flag for an open stall: it is open exactly as long as it has an article.
bool KeepsStall(Visitor& one) { return !one.State<Stall>().articles.empty(); }

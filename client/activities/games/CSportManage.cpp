/*
 * Opens and closes the paid games on the server's word and keeps their prices. Sport_Kind holds
 * the kind of the running game, 0 for none, and FormOf turns it into the form to show or close.
 * The price table is indexed by the same kind and replaced as a whole by each cost message. A
 * logout clears both and makes the forms forget the account.
 */
#include "client/activities/games/CSportManage.h"

#include "client/activities/games/CUI_CatchDollsForm.h"
#include "client/activities/games/CUI_PokeGame.h"
#include "client/activities/games/CUI_PuzzleGameForm.h"
#include "client/activities/games/CUI_RouteHappyForm.h"
#include "client/activities/games/CUI_SlotmachForm.h"
#include "client/base/app/Managers.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/UIHandle.h"
#include "client/shop/mall/CUI_Shop.h"

namespace {

std::array<Ref<PaidGameForm>, 7> AllGames() {
    return {Form<CUI_CatchDollsForm>(), Form<CUI_SlotmachForm1>(),  Form<CUI_SlotmachForm2>(),
            Form<CUI_SlotmachForm3>(),  Form<CUI_PuzzleGameForm>(), Form<CUI_PokeGame>(),
            Form<CUI_RouteHappyForm>()};
}

Ref<PaidGameForm> FormOf(uint8_t kind) {
    for (const auto& game : AllGames())
        if (game && game->Kind() == kind) return game;
    return nullptr;
}

}  // namespace

// Kind 0 and kinds beyond the table get kUnpriced, so a caller has an answer even before the
// prices have come.
CSportManage::rPayGameInfo CSportManage::InfoOf(uint8_t kind) const {
    constexpr rPayGameInfo kUnpriced{false, UINT16_MAX, UINT16_MAX};
    return kind != 0 && kind < PayGameInfos.size() ? PayGameInfos[kind] : kUnpriced;
}

void CSportManage::Open(PacketReader& in) {
    const auto kind = in.Read<uint8_t>();
    if (kind && kind == Sport_Kind) return;  // who taps twice asks for it twice
    for (const auto& game : AllGames())
        if (game) game->Dismiss();  // a notice would take the player out of the new one
    Sport_Kind = kind;
    if (const auto game = FormOf(Sport_Kind)) game->Appear();
}

void CSportManage::Close() {
    Form<CUI_Shop>()->FreshTokenInfo();
    // Sport_Kind is already 0 when CloseByServer runs, so whatever that call sets off finds no
    // game running.
    if (const auto game = FormOf(std::exchange(Sport_Kind, 0))) game->CloseByServer();
}

void CSportManage::RevCostInfo(PacketReader& in) {
    constexpr size_t kRecord = 6;
    // One place more than the highest kind, as the kind itself is the index: 7 gives places 0 to
    // 7. The 1u makes the sum wider than a byte, so 255 gives 256 places and not 0.
    PayGameInfos.assign(in.Read<uint8_t>() + 1u, {});
    // Stops at the announced count or when less than a whole record of 6 bytes is left, whichever
    // comes first.
    for (int left = in.Read<uint8_t>(); left > 0 && in.Left() >= kRecord; --left) {
        const auto kind = in.Read<uint8_t>();
        // The braces matter: they fix the reads from left to right, in the order of the packet,
        // which the arguments of a plain call would not.
        const rPayGameInfo info{in.Read<bool>(), in.Read<uint16_t>(), in.Read<uint16_t>()};
        if (kind < PayGameInfos.size())
            PayGameInfos[kind] = info;
        else
            Log::Warning("games", "a price for game {}, which lies beyond the table", kind);
    }
}

void CSportManage::SedCloseSport() {
    Manager<CConnect>()->SedMessage(57, 1, PacketWriter().Write<uint8_t>(0));
}

void CSportManage::ResetOnLogout() {
    Sport_Kind = 0;
    PayGameInfos.clear();
    for (const auto& game : AllGames()) {
        if (!game) continue;
        // Each form is dismissed before it forgets the account, so none stays on show with its
        // data gone.
        game->Dismiss();
        game->ForgetAccount();
    }
}

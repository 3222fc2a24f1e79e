/*
 * Keeps the characters that the server lists for an account and lets the player enter with one,
 * delete one or fill an empty place. RevCharacterToSelect rebuilds m_players from the packet, and
 * entering SelectChara draws them through ShowCharacters, so a change to the list becomes visible
 * by entering that state again. Sides 1 and 2 index the players and both sets of forms alike;
 * index 0 stays empty.
 */
#include "client/login/LoginCharacters.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/chars/looks/CharacterView.h"
#include "client/items/TEquip.h"
#include "client/login/AutoLogin.h"
#include "client/login/LoginCreation.h"
#include "client/login/LoginRecords.h"
#include "client/login/LoginRequests.h"

namespace {

// The sum of what ReadOne reads after the name: 2 bytes for level and element, 24 for six numbers,
// 4 for the looks, 8 for the colours, 2 for degree and job, which makes 40, and 12 for six
// equipment IDs. It must change together with ReadOne.
constexpr size_t kBehindName = 52;  // bytes of a character's record

}  // namespace

void LoginCharacters::OnDestroy() { g_Func::DestroyAll(m_players); }

// --- What the server says

void LoginCharacters::RevCharacterToSelect(PacketReader& in) {
    // The packet holds the whole list, so a side that it leaves out must end up empty.
    g_Func::DestroyAll(m_players);
    while (!in.AtEnd()) ReadOne(in);
    const auto& login = Manager<LoginRecords>()->m_rManualLoginInfo;
    // A new account has no password in the record yet; it is remembered in
    // LoginCreation::DoCreateRole instead.
    if (!login.Password.empty()) Manager<LoginRecords>()->RememberAccount(login.Account);
    // When AutoLogin takes over the list, the form for choosing is not opened.
    if (!Get<AutoLogin>()->OnCharacterList()) Login()->DoEnterState(E_LoginUIState::SelectChara);
}

void LoginCharacters::ReadOne(PacketReader& in) {
    const auto side = in.Read<uint8_t>();
    const PacketText name = in.ReadText();
    // Checked before a player is made, so a short record leaves none half filled. The exception
    // also ends the whole list: nothing is remembered and no state is entered.
    if (side < 1 || side >= m_players.size() || in.Left() < kBehindName)
        throw std::out_of_range("no character of an account");
    // A second record for the same side replaces the first.
    Destroy(m_players[side]);
    const auto player = m_players[side] = Record::Make<CBasePlayer>();
    player->Name = GivenName(GTransWordsFunc::GetString(name, /*bTranslationSimplified=*/true));
    player->SetLv(in.Read<uint8_t>());
    player->Element = in.Read<uint8_t>();
    player->SetMaxHp(in.Read<int32_t>());
    player->Hp = in.Read<int32_t>();
    player->SetMaxSp(in.Read<int32_t>());
    player->Sp = in.Read<int32_t>();
    player->Exp = in.Read<int32_t>();
    player->SetGold(in.Read<int32_t>());
    // The order of the pointers is the order of the bytes in the packet.
    for (uint8_t* part : {&player->Sex, &player->Face, &player->HeadStyle, &player->BodyStyle})
        *part = in.Read<uint8_t>();
    // Read into variables first, because C++ does not fix the order in which the arguments of one
    // call are evaluated.
    const int patt1 = in.Read<int32_t>(), patt2 = in.Read<int32_t>();
    player->SetColors(patt1, patt2);
    player->Degree = in.Read<uint8_t>();
    player->Job = static_cast<E_CareerType>(in.Read<uint8_t>());
    for (size_t slot = 1; slot < player->Equip.size(); ++slot)
        player->Equip[slot]->SetID(in.Read<uint16_t>());
    if (const auto own = QZ::InGamePlayer()) player->SetID(own->ID());
}

void LoginCharacters::RevDeleteRole(PacketReader& in) {
    const auto result = in.Read<uint8_t>();
    constexpr int kRefusals = 20671;
    // Results 2 to 4 map to consecutive texts: 3 gives 20671 + 3 - 2 = 20672. No side is read for
    // them.
    if (result >= 2 && result <= 4) return Tell(kRefusals + result - 2);
    if (result != 1) return;
    const auto side = in.Read<uint8_t>();
    if (side < 1 || side >= m_players.size()) return;
    Destroy(m_players[side]);
    Login()->DoEnterState(E_LoginUIState::SelectChara);
}

// --- The forms

void LoginCharacters::OnCreateForm(const std::string& name) {
    if (name == "Form_InputPw_2")
        return OnClick("Btn_InputPw2_Cancel", &LoginCharacters::ShowForm, std::string());
    if (name != "Form_CharacterSelect") return;
    OnClick("Btn_Prev", &LoginCharacters::DoBtnCancel);
    for (int side = 1; side <= 2; ++side) {
        const std::string letter = side == 1 ? "L" : "R";
        OnClick("Btn_Select" + letter + "_ArrL", &LoginCharacters::Turn, side, false);
        OnClick("Btn_Select" + letter + "_ArrR", &LoginCharacters::Turn, side, true);
        OnClick("Select_" + letter + "/Btn_Login", &LoginCharacters::DoCharacterLogin, side);
        OnClick("Select_" + letter + "/Btn_DeleteChara", &LoginCharacters::ShowForm,
                std::string("Form_InputPw_2"));
        OnClick("Select_Empty_" + letter + "/Btn_CreateChara", &LoginCharacters::DoCreateChara, side);
        Form_SubSelectEmpty[side] = Child("Select_Empty_" + letter);
        Form_SubSelect[side] = Child("Select_" + letter);
        // Added here, so that ShowCharacters and Turn can use the view of an existing form without
        // a check.
        if (Form_SubSelect[side]) Form_SubSelect[side]->GetOrAdd<CharacterView>();
    }
}

// Shows the form of the characters, or the one of that name in its place.
void LoginCharacters::ShowForm(const std::string& name) {
    Login()->DoEnterState(E_LoginUIState::SelectChara, name);
}

void LoginCharacters::DoCreateChara(int side) { Get<LoginCreation>()->DoCreateChara(side); }

void LoginCharacters::OnEnterState(E_LoginUIState state) {
    if (state == E_LoginUIState::SelectChara) ShowCharacters();
}

void LoginCharacters::ShowCharacters() {
    for (size_t side = 1; side < m_players.size(); ++side) {
        const auto player = m_players[side];
        // Of the two forms of a place one is shown and the other hidden, depending on whether it
        // has a character.
        g_Func::SetGOActive(Form_SubSelect[side], static_cast<bool>(player));
        g_Func::SetGOActive(Form_SubSelectEmpty[side], !player);
        if (player && Form_SubSelect[side])
            Form_SubSelect[side]->Get<CharacterView>()->Show(*player, player->PlayerPallet);
    }
}

void LoginCharacters::Turn(int side, bool right) {
    if (Form_SubSelect[side]) Form_SubSelect[side]->Get<CharacterView>()->FaceTurnRight(right);
}

void LoginCharacters::DoBtnCancel() {
    Login()->DoEnterState(E_LoginUIState::AccPassLogin);
    LoginRequests::LeaveCharacters();
}

// --- Into the game

void LoginCharacters::DoCharacterLogin(int side) {
    // Must come before SendSelectChar, which goes back to SelectChara when the place is empty; the
    // other way round the player would be stuck in Connecting.
    Login()->DoEnterState(E_LoginUIState::Connecting);
    SendSelectChar(static_cast<E_SelectLR>(side));
}

void LoginCharacters::SendSelectChar(E_SelectLR side) {
    // Throws for a side beyond the array. Side 0 has no player and so leads back to the choice.
    const auto player = m_players.at(static_cast<size_t>(side));
    if (!player) return Login()->DoEnterState(E_LoginUIState::SelectChara);
    Manager<LoginRecords>()->m_rManualLoginInfo.eCharLR = side;
    LoginRequests::ChooseCharacter(side);
    // The game begins with what is known already.
    if (const auto own = QZ::InGamePlayer()) own->CopyFromBase(player);
}

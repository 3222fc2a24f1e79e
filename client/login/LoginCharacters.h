/*
 * Declares the part of the login that owns the listed characters, fed by the two Rev methods and
 * by the buttons of its forms.
 */
#pragma once
// The choice between the two characters of an account, and their deletion.
#include <array>

#include "client/login/LoginPart.h"

class CBasePlayer;
class PacketReader;
enum class E_SelectLR;

class LoginCharacters final : public LoginPart {
public:
    static Ref<LoginCharacters> Instance() { return CUI_Login::Part<LoginCharacters>(); }

    void SendSelectChar(E_SelectLR side);  // enters the game
    void DoBtnCancel();

    void RevCharacterToSelect(PacketReader& in);
    void RevDeleteRole(PacketReader& in);

private:
    void OnDestroy() override;
    void OnCreateForm(const std::string& name) override;
    void OnEnterState(E_LoginUIState state) override;
    void DoCharacterLogin(int side);
    void DoCreateChara(int side);
    void ShowForm(const std::string& name);
    void Turn(int side, bool right);
    void ReadOne(PacketReader& in);
    void ShowCharacters();

    // Owned here and destroyed in OnDestroy.
    std::array<Ref<CBasePlayer>, 3> m_players;  // by E_SelectLR
    // Indexed like m_players; a form that was not found stays null.
    std::array<Ref<SceneObject>, 3> Form_SubSelect, Form_SubSelectEmpty;
};

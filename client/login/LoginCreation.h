#pragma once
// A new character, in five steps: figure and name, attribute points, element, colours, place of birth. A new
// account also gets its password here.
#include <array>

#include "client/login/LoginPart.h"

class CBasePlayer;
class Label;
class PacketReader;
class PaletteEditor;
class Sprite;
class TextInput;
class Toggle;
enum class E_SelectLR;

class LoginCreation final : public LoginPart {
public:
    static void Describe(Description<LoginCreation>& type);
    static Ref<LoginCreation> Instance() { return CUI_Login::Part<LoginCreation>(); }

    void DoCreateChara(int no);  // in the empty place 1 or 2

    void RevCreateRole(PacketReader& in);  // the server begins
    void RevNameResult(PacketReader& in);
    void SetPwFormAccount(const std::string& strAccount);

private:
    static constexpr int kSteps = 5, kPictures = 18, kAttributes = 5, kElements = 5;

    void OnStart() override;
    void OnDestroy() override;
    void OnCreateForm(const std::string& name) override;
    void CreatePictures();
    void CreatePoints();
    void CreateElements();
    void CreateColors();
    void CreateBirthplaces();

    void OpenStep(int step);
    void ShowRole(int step);
    void OnNext(int step);
    void OnPrev(int step);
    void Turn(int step, bool right);

    void Begin();
    void ChoosePicture(int picture);
    bool IsDark() const;
    void CheckName();
    bool MayChange(int attribute, int by) const;
    void ChangePoints(int attribute, int change);
    void ShowPoints();
    void SelectElement(int element);
    void DoCreateRole();
    bool CheckPasswords();

    Ref<CBasePlayer> m_role;
    E_SelectLR m_side{};                                             // where it is to stand
    int m_picture = 1;                                               // of the pictures
    bool m_hasPassword = false;                                      // the account has its password
    std::array<int, kAttributes + 1> m_points{}, m_pointsAtStart{};  // 0 is what is left to give out
    Ref<PaletteEditor> m_colors;

    std::array<Ref<SceneObject>, kSteps + 1> m_steps;
    std::array<Ref<SceneObject>, kPictures + 1> m_pictures;
    std::array<Ref<Label>, kAttributes + 1> m_pointLabels, m_bonusLabels;
    std::array<Ref<Toggle>, kElements + 1> m_elements;
    std::array<Ref<Toggle>, 2> m_birthplaces;
    Ref<TextInput> m_name;
    std::array<Ref<TextInput>, 2> m_passwords;  // the password, twice
    Ref<Label> m_account;
    std::string m_accountCaption;
};

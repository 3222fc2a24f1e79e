#pragma once
// The choice of a career, in two steps: a group, then one of its careers. Each is shown on a figure of the
// player in its clothes.
#include "client/base/ui/CBaseForm.h"
#include "client/items/ChosenThing.h"

class CRoleAction;
class PacketReader;

class CUI_CareerForm final : public CBaseForm {
public:
    enum class E_CareerFormType { None, Balance, Fight, Magic, alien };  // the groups, and each of them

    void Open();               // on the server's word
    void StaffOpen(int slot);  // by the staff, which is used up for it
    static void RevErrorMsg(PacketReader& in);

private:
    std::string MyObjName() const override { return "Form_Job"; }
    void OnCreateDo() override;
    void OnAppearDo() override { ShowStep(m_eType); }
    void AfterShowStateChange() override;

    void ShowStep(E_CareerFormType step);
    Ref<CRoleAction> Dress(Ref<SceneObject> stand, int choice);
    void DoChoose(int choice);
    void Confirm();
    void Cancel();

    static constexpr int kNothing = -1;
    E_CareerFormType m_eType = E_CareerFormType::Balance;
    int m_choice = kNothing;  // always one of the step that shows
    bool CareerStaffTag = false;
    ChosenThing m_staff;
};

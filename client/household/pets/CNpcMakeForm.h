#pragma once
// Asks who is to make something: the player or a pet at his side, or on the second page a pet of the house.
// The one who is picked goes on with the first order of the queue, or begins the chosen recipe.
#include "client/base/types/GivenName.h"
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Rows.h"

class CNpcMakeForm final : public CBaseForm {
public:
    void Appear() override;

private:
    struct Maker {
        int mark = 0, npc = 0;  // as the player's MarkHuman and MarkHumanID; zeros are he himself
        int look = 0;
        GivenName name;
    };
    std::string MyObjName() const override { return "Form_NpcMake"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    std::vector<Maker> Makers() const;
    void DoChangePage();
    void OnListClick(int mark, int npc);

    enum E_PageKind { BodyPet, BedPet } m_EPageKind = BodyPet;
    Rows m_rows;
};

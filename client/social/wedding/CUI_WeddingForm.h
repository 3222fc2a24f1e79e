#pragma once
// Asks the player to confirm a marriage or a divorce. After a yes it stays until the server's notice.
#include "client/base/ui/CBaseForm.h"
#include "client/events/EventTurn.h"
#include "client/social/PlayerRow.h"

class PacketReader;

class CUI_WeddingForm final : public CBaseForm {
public:
    void SetMarryHum(PacketReader& in);
    void SetDivorceHum(PacketReader& in);
    void EndQuestion();  // also one that was refused before it was asked; the officiant's event goes on
    void Disappear() override;

private:
    enum class E_Marry_Kind { None, Marry, Divorce };

    std::string MyObjName() const override { return "Form_wedding"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    bool Prepare(E_Marry_Kind kind, int partner);
    void Answer(bool yes);

    E_Marry_Kind eMarryKind{};
    int iID = 0;  // the partner's
    PlayerLook m_partner;
    EventTurn m_turn;
};

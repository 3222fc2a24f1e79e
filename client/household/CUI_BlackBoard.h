#pragma once
// The message board of a house: five notes. Anybody writes a free one and changes his own; the writer and the
// owner of the house may delete it.
#include <array>

#include "client/base/types/GivenName.h"
#include "client/base/ui/CBaseForm.h"

class PacketReader;
class ShortText;

class CUI_BlackBoard final : public CBaseForm {
public:
    void Open();  // and asks for the notes
    void RevMsgs(PacketReader& in);
    void SetVisible(bool visible) override;

private:
    static constexpr int kNotes = 5;
    struct rSaveBlackBoard {
        GivenName SaveName;  // empty for a free note
        double SaveTime = 0;
        std::string SaveWord;
    };

    std::string MyObjName() const override { return "Form_LeaveAMessage"; }
    void OnCreateDo() override;
    void OnAppearDo() override { ShowInfos(); }
    void ReadBoard(PacketReader& in);
    void ShowInfos();
    bool MayWrite(int note) const;
    void SelectingOne(int note);
    void OnComfirmDo();
    void OnCancelDo();
    void AskToDelete(int note);
    void DeleteOne(int note);

    std::array<rSaveBlackBoard, kNotes + 1> Info;  // from 1
    std::array<Ref<ShortText>, kNotes + 1> BoardObjs;
    int m_iEditing = 0;  // the note that is being written
};

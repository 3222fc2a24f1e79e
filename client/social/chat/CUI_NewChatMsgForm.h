#pragma once
// The chat window: a small area over the map, or a large one with the input bar. It follows the ChatBuffer.
#include <string>

#include "client/base/ui/CBaseForm.h"
#include "client/social/chat/ChatChannels.h"

class PopupList;
class TextInput;
class TextList;

class CUI_NewChatMsgForm final : public CBaseForm {
public:
    enum Mode { Next, Small, Large, Hidden };
    void SwitchChatMode(int byMode);  // at once, or when its template has come
    void SwitchActiveFalse() { SwitchChatMode(Next); }
    void Appear() override;  // in the mode that the player has chosen, which may be Hidden

    void ChooseTab(E_ChatTab tab);
    void OnAddPrivateName(const std::string& strText, int id);  // begins a whisper to that player
    // Who gets a whisper: whoever's name stands in its field. A player, kAllFriends, or 0 for none.
    int ChatID();

private:
    std::string MyObjName() const override { return "Form_NewChatMsgForm"; }
    bool CanBeAllClose() const override { return false; }
    bool IsPartOfScreen() const override { return true; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnShowStateChange() override;
    void OnFrame() override;

    void UpdateChatListBuff();
    bool LiesOverField() const;
    void ClearField();
    void onPopupListChange(Ref<PopupList> list);
    void FocusWords();
    void OnAddPrivate();
    void OnSubmit(Ref<TextInput> input);
    bool IsTyping() const;  // also while it is hidden for a moment

    struct InputBar {
        Ref<SceneObject> object;
        Ref<PopupList> tabs;
        Ref<TextInput> input;
        std::string draft;  // goes along into the next scene, which makes the inputs anew
        bool isTyping = false;
    };
    InputBar m_bar, m_whisperBar;
    Ref<TextInput> uiNameInput;
    std::string m_name;         // its draft
    int m_reader = 0;           // whose name it is, once that is known: he may share it, or change it
    Ref<TextList> m_shownList;  // only the area that shows is filled

    // Stays in the next scene, or all would read there what is for the team.
    E_ChatTab SelectedTab = E_ChatTab::Talk;
    int64_t BuffListCount = 0;  // the number of the next line to show; 0 fills the area anew
    bool m_inFight = false;
    int64_t m_fightsFirst = 0;  // the small area shows no older line there: it lies over the field
    int m_clearings = 0;        // of the buffer, when it was last read
    int64_t m_firstNotice = -1;
};

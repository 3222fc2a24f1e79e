#pragma once
// The friend form: the friend list on one tab, recommended players on the other. It follows CFriendManager.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Watch.h"

class ScrollRows;
struct TOneFriend;

class CUI_FriendForm final : public CBaseForm {
    enum class E_FormType { FriendList, RecommandList };

    std::string MyObjName() const override { return "Form_Community"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnFrame() override;
    void RefreshFormType(E_FormType type);

    void SyncAllFriendInfo();
    void SyncOneFriendInfo(Ref<SceneObject> row, const TOneFriend& entry);
    void OnClickFriendInfo(int iPID);
    void DeleteFriend(int iPID);
    void SendMessage(int iPID);
    void SendToAllFriend();
    void CallLoveHum(int iID);
    void OpenEmotionForm();
    void OpenGuild();

    void RefreshOneRecommand(int idx);
    void SendAddRecommandFriend(int idx);
    void SendAllRecommandAddFriend();

    Ref<ScrollRows> m_list;
    int m_selected = 0;                 // a friend
    Watch<int, int, int, int> m_shown;  // the list's changes, the spouse, the selection, changes of wins
};

#pragma once
// The window of the player's guild: its header and bulletin, and pages for the members, a search and the
// applicants. It follows COrganManager.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Watch.h"
#include "client/social/guild/GuildRecords.h"

class GuildSearch;
class TextInput;
class Toggle;

class CUI_GuildForm final : public CBaseForm {
public:
    static void OpenGuild();  // the main screen's button: this form, or the guilds that the player might join
    void ShowSearchOrgAns(const TNJ_SuggestOrg& guild);
    void TellOfApplicants() const;  // once the player has seen the form in this scene

private:
    enum Page { Members, Search, Applicants };

    std::string MyObjName() const override { return "Form_Guild"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnShowStateChange() override;
    void OnFrame() override;
    void ShowPage(Page page);

    void RefreshHeader();
    void RefreshDeclaration();
    void RefreshPlayerAuthority();
    void SyncAllMember();
    void SetOneMember(Ref<SceneObject> row, const TSe_ArmyMember& member);
    void RefreshApplicants();

    void SetBulletin();
    void OnFinishSetBulletin();
    void OncliclMemberInfo(int iPID) { m_iSelectMemberId = iPID; }
    void OnClickSendMessage();
    void ShowMyAuthority(bool shown);

    // --- The rights of a member
    void OnClickOpenMemeberAuthority();
    void RefreshMemberAuthority();
    void OnChangeAuthority(gTeamConst::GuildRight right, bool value) const;
    void OnChangeSubChifeAuthority(Ref<Toggle> box);
    void OnClickSetChief();
    void OnClickExpel();
    void OnCloseMemberAuthortiy() { m_managed = 0; }

    Ref<GuildSearch> m_search;
    Ref<TextInput> m_bulletin;
    bool m_writesBulletin = false;
    std::string m_bulletinBefore;  // he began to write
    Watch<int> m_bulletinNews;     // the guild's changes
    Page m_page = Members;
    int m_iSelectMemberId = 0;
    int m_managed = 0;                  // the member whose rights are shown
    Watch<int, int, int, int> m_shown;  // the guild's changes, those two, and the player's wins
};

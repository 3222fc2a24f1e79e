#pragma once
// The guild chest: its level, the time that is left, who has won how often, and the reward as it pops out.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Watch.h"

class OrganBox;
class PacketReader;
class SpriteAnimation;

class CUI_GuildChest final : public CBaseForm {
public:
    void RevGuildChestReward(PacketReader& in);
    void Close();  // if it is open

private:
    std::string MyObjName() const override { return "GuildChest"; }
    void OnCreate() override { SetCloseDestroyed(true); }
    void OnCreateDo() override;
    void OnFrame() override;

    void RefreshGuildChestInfo(const OrganBox& box);
    void RefreshTime(const OrganBox& box);
    void RefreshChestIcon(const OrganBox& box);
    void RefreshMemberInfo(const OrganBox& box);
    void PumpOneItem(uint16_t wItemID);
    void OnClickJoinBattle();

    Ref<SpriteAnimation> m_light;
    Watch<int> m_shown;  // the guild's changes
};

/*
 * Asks the server once for the boss's life when the panel is created, then follows the manager's
 * record in each frame. Nothing is pushed to the panel, so an answer shows in the first frame
 * after the manager has it.
 */
#include "client/hud/BossPanel.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/FormHelpers.h"
#include "client/pvp/boss/CWorldBossManage.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

static const TypeName<BossPanel> kName;

void BossPanel::OnCreate() {
    m_Panel_bossHp = Child("WorldBOSSHPBar");
    BossHp_Bar = Child<Sprite>("WorldBOSSHPBar/HPBar");
    BossHp = Child<Label>("WorldBOSSHPBar/Label_Percent");
    if (Manager<CWorldBossManage>()) CWorldBossManage::C_SSendGetWorldBossHp();
}

void BossPanel::OnFrame() {
    const auto boss = Manager<CWorldBossManage>();
    const bool shown =
        boss && boss->mbyBossActiveStart() == CWorldBossManage::CanBeFought && !QZ::FightShows();
    g_Func::SetGOActive(m_Panel_bossHp, shown);
    // Without a manager, shown is false and the test stops before boss is used. The watch keeps an
    // unchanged percentage from being written again.
    if (!shown || !m_percent.Changed(boss->BossHpPercentage())) return;
    SetFill(BossHp_Bar, FillOf(boss->BossHpPercentage(), 100));
    g_Func::SetLabelShow(BossHp, std::to_string(boss->BossHpPercentage()) + "%");
}

/*
 * Declares a view that is polled frame by frame and uses two watches to hold back needless
 * redraws.
 */
#pragma once
// The pet that fights beside the player.
#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Watch.h"

class Label;
class Sprite;

class FollowerPanel final : public CBaseView {
    void OnCreate() override;
    void OnFrame() override;

    Ref<SceneObject> m_Panel_FNpcStatus;
    Ref<Sprite> m_Icon_FNpcHead, m_Bar_FNpcHp, m_Bar_FNpcSp, m_Bar_FNpcExp;
    Ref<Label> m_Label_FNpcLv, m_Label_FNpcExp;

    Watch<int> m_who;
    // Exp, Lv and Degree, in the order OnFrame passes them.
    Watch<int, int, int> m_exp;
};

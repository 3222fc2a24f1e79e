/*
 * Draws a VIP level as a sign followed by one or two digits. OnFrame compares the level with the
 * one drawn last and redraws when they differ, so that whoever sets VIPLevel needs no further
 * call.
 */
#include "client/chars/CVIPNumberShow.h"

#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "engine/draw/Sprite.h"

static const TypeName<CVIPNumberShow> kName;

void CVIPNumberShow::Describe(Description<CVIPNumberShow>& type) {
    type.Field("type", &CVIPNumberShow::VIPType);
    type.Field("level", &CVIPNumberShow::VIPLevel);
    type.Field("icon", &CVIPNumberShow::VIPIcon);
    type.Field("digit-1", &CVIPNumberShow::VIPLevel1);
    type.Field("digit-2", &CVIPNumberShow::VIPLevel2);
}

void CVIPNumberShow::OnCreate() {
    RefreshVIPIcon();
    m_iOldVIPLevel = VIPLevel;
}

void CVIPNumberShow::OnFrame() {
    if (VIPLevel == m_iOldVIPLevel) return;
    RefreshVIPIcon();
    m_iOldVIPLevel = VIPLevel;
}

// The sign and the digits stand side by side; the zero is the tenth picture.
void CVIPNumberShow::RefreshVIPIcon() {
    const bool onFigure = VIPType == Figures;
    float x = 0;
    // x runs on from call to call, so the calls must go from left to right. A sprite that is
    // hidden or absent takes no room.
    const auto put = [&](Ref<Sprite> sprite, bool shown, const std::string& picture) {
        g_Func::SetGOActive(sprite, shown);
        if (!sprite || !shown) return;
        g_Func::SetspriteName(sprite, picture);
        sprite->Object().SetPosition({x, 0, 0});
        x += static_cast<float>(sprite->Width());
    };
    const auto digit = [&](int number) {
        return Format("{0}-{1:D2}", onFigure ? "Num_Vvip_role" : "Num_Vvip_1", number == 0 ? 10 : number);
    };
    put(VIPIcon, VIPLevel > 0, onFigure ? "icon_vip_role" : "icon_vip_1");
    // Level 7 puts the 7 here and hides the second digit. Level 20 puts the 2 here and the 0, as
    // picture 10, behind it.
    put(VIPLevel1, VIPLevel > 0, digit(VIPLevel > 9 ? VIPLevel / 10 % 10 : VIPLevel));
    put(VIPLevel2, VIPLevel > 9, digit(VIPLevel % 10));
}

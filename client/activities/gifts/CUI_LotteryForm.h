#pragma once
// The gift box of the online lottery: the stored draws,
// the time to the next one, and the prize that jumps out.
#include "client/activities/gifts/Gifts.h"
#include "client/base/net/PendingRequest.h"
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Watch.h"

class Sprite;
class SpriteAnimation;

class CUI_LotteryForm final : public CBaseForm {
public:
    void ImmediateRewardEffect(rRewardInfo prize);

private:
    std::string MyObjName() const override { return "Form_loginreward"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnFrame() override;

    void DoGetReward();
    void SetRewardPic(uint16_t item);
    void ShowRewardItem(uint16_t item, uint8_t quantity);
    void CloseGiftEffect();

    Ref<SpriteAnimation> m_gift;
    Ref<Sprite> m_prize;
    Vec3 m_prizePlace;
    Watch<int, int, bool> m_drawn;
    PendingRequest m_request{{122, 2}};
};

/*
 * Fills a list with the prizes that the manager knows for a lucky bag, each with its quantity and,
 * where it can be worked out, its chance.
 */
#include "client/shop/mall/LuckyBagPanel.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Icons.h"
#include "client/shop/CLuckyBagManager.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widgets/ScrollView.h"

using namespace g_Func;
using gString::STR;

namespace {

constexpr int kHolds = 1300200, kChance = 1700065;

}  // namespace

void LuckyBagPanel::OnCreate() {
    m_BagList = Rows(Child("Prize"));
    OnClick("Btn_Close", &LuckyBagPanel::CloseBag);
}

void LuckyBagPanel::OpenBag(uint16_t wItemID) {
    const TOneBagItemInfo* bag = Manager<CLuckyBagManager>()->Find(wItemID);
    if (!bag) return;
    const CItemDataManager& items = *DataMgrs::ItemData;
    // A copy, so that leaving out prizes without item data doesn't touch the manager's list. The
    // chances of the rest aren't scaled up, as SumProbability stays the bag's own.
    auto prizes = bag->ItemList;
    std::erase_if(prizes, [&](const auto& prize) { return !items.Exists(prize.item); });

    Object().SetActive(true);
    SetLabelShow(Child<Label>("Label_Title"), items.GetName(wItemID) + STR(kHolds));
    // The row filler refers to local variables, so it may run only during this call.
    m_BagList.Fill(static_cast<int>(prizes.size()), [&](Ref<SceneObject> row, int index) {
        const TOneBagItemInfo::Prize& prize = prizes[index];
        std::string text = items.GetName(prize.item) + "\nX" + std::to_string(prize.quantity);
        // Avoids a division by zero; the chance is then left out. A weight of 5 in 200 gives
        // 0.025.
        if (bag->SumProbability > 0)
            text += STR(kChance, static_cast<double>(prize.weight) / bag->SumProbability);
        SetLabelShow(GetChildComponent<Label>(row, "Label"), text);
        ShowItemIcon(GetChildComponent<Sprite>(row, "Icon"), prize.item, 44);
    });
    if (const auto scroll = Child<ScrollView>("Prizes")) scroll->ToStart();
}

/*
 * Makes using the treasure map tool close the bag and open the map's picture, whose root object is
 * itself the button that puts it away again when tapped.
 */
#include "client/activities/games/CUI_Form_TreasureMap.h"

#include "client/base/types/gSpecialItem.h"
#include "client/base/ui/UIHandle.h"
#include "client/items/ItemUse.h"

static const ItemUses kUses{{UseStep::Request, {gSpecialItem::C_TreasureMapTool}, [](const ItemUse& use) {
                                 use.CloseBag();
                                 Form<CUI_Form_TreasureMap>()->Appear();
                             }}};

void CUI_Form_TreasureMap::OnCreateDo() {
    if (const auto button = FShowObj()->Get<Button>())
        button->onClick.Set(Callback::To(this, &CUI_Form_TreasureMap::Disappear));
}

/*
 * Shows one blueprint: the stored id is looked up to a recipe, whose product goes to a fixed row
 * and whose materials go to rows picked by how many there are. View sets the id before the form
 * appears, because OnAppearDo reads it there and fills everything anew. ShowRow serves product and
 * materials alike and chooses between a furniture picture, an item icon and a vehicle figure.
 */
#include "client/vehicles/CUI_TrafficDesignDrawingForm.h"

#include <algorithm>
#include <vector>

#include "client/base/data/CCompound2DataManager.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/types/gTrafficConst.h"
#include "client/base/ui/Icons.h"
#include "client/house/TGdUtensil.h"
#include "client/vehicles/VehiclePictures.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

namespace {

constexpr int kProduct = 1400334;
constexpr int kRows = 6, kProductRow = 1;  // in two lines of three
constexpr int kSheets = 3;                 // for one material, two, and more
constexpr int kIconSize = 72, kVehicleSize = 96;

// The rows, from 0, that hold the materials, in the order of the recipe. Row 1 is in none of the
// lists, since the product stands there. Any count other than 1 or 2 gets all five remaining rows,
// so the caller must stop at the real count: with three materials only 0, 2 and 3 are used.
std::vector<int> RowsOfMaterials(int count) {
    if (count == 1) return {4};
    if (count == 2) return {3, 5};
    return {0, 2, 3, 4, 5};
}

// The objects count from 1 and the code from 0, so the product's row 1 is "Material2".
std::string RowName(int row) { return Format("Material{0:D}", row + 1); }

}  // namespace

void CUI_TrafficDesignDrawingForm::View(uint16_t blueprint) {
    Disappear();
    m_ViewItemID = blueprint;
    Appear();
}

void CUI_TrafficDesignDrawingForm::OnCreateDo() {
    OnClick("Btn_Close", &CUI_TrafficDesignDrawingForm::Disappear);
    OnClick("Btn_MiniClose", &CUI_TrafficDesignDrawingForm::Disappear);
}

// All rows are hidden first, or a recipe with few materials would keep rows of the one shown
// before. Without a product or materials the form stays open with just the name label set.
void CUI_TrafficDesignDrawingForm::OnAppearDo() {
    for (int row = 0; row < kRows; ++row) g_Func::SetGOActive(Child(RowName(row)), false);
    const auto& items = *DataMgrs::ItemData;
    const auto& recipes = *DataMgrs::Compound2Data;
    const auto& recipe = recipes.FindOne2(recipes.DesingID_To_CompoundID(m_ViewItemID));
    g_Func::SetLabelShow(Child<Label>("Label_ItemName"), items.GetName(recipe.ItemId));
    if (recipe.ItemId == 0 || recipe.StuffNum == 0) return;

    // The background follows the same three cases as RowsOfMaterials: 1 and 2 have their own, and
    // 3, 4 or 5 materials all give "Form_blueprint_3".
    g_Func::SetspriteName(Child<Sprite>("Sprite_BG"),
                          Format("Form_blueprint_{0:D}", std::min<int>(recipe.StuffNum, kSheets)));
    ShowRow(kProductRow, recipe.ItemId, gString::STR(kProduct));
    const auto rows = RowsOfMaterials(recipe.StuffNum);
    // StuffAry is read from 1, hence the shift. The smaller of the two counts limits the loop, so
    // a sixth material would be left out rather than read past the rows.
    for (size_t i = 0; i < std::min<size_t>(recipe.StuffNum, rows.size()); ++i) {
        const auto& [item, quantity] = recipe.StuffAry[i + 1];
        ShowRow(rows[i], item, Format("{0} X {1}", items.GetName(item), quantity));
    }
}

void CUI_TrafficDesignDrawingForm::ShowRow(int row, uint16_t item, std::string text) {
    const auto object = Child(RowName(row));
    g_Func::SetGOActive(object, true);
    g_Func::SetLabelShow(g_Func::GetChildComponent<Label>(object, "Label_Desc"), std::move(text));
    const auto icon = g_Func::GetChildComponent<Sprite>(object, "ItemPic");
    const auto figure = g_Func::GetChildComponent<Sprite>(object, "Vehicle");
    const int picture = item == gTrafficConst::C_Submarine ? gTrafficConst::C_SubmarineIDInWater
                                                           : DataMgrs::ItemData->GetBoyGID(item);
    const COneItemData& record = DataMgrs::ItemData->GetOneItem(item);
    const int furniture = record.PicLeftId ? record.PicLeftId : record.PicRightId;
    // Furniture goes before vehicle, and a vehicle without a picture falls back to the plain item
    // icon.
    const bool isVehicle = !furniture && DataMgrs::ItemData->IsTrafficTool(item) && picture != 0;
    g_Func::SetGOActive(icon, !isVehicle);
    g_Func::SetGOActive(figure, isVehicle);
    if (furniture)
        return ShowFurniturePicture(icon, furniture,
                                    Callback::Do(this, [icon] { FitInto(icon, kIconSize); }));
    if (!isVehicle) return ShowItemIcon(icon, item, kIconSize);
    VehiclePictures::Fetch(figure, picture, {}, Action<Ref<Sprite>>::Do(this, [](Ref<Sprite> sprite) {
                               VehiclePictures::Fit(sprite, kVehicleSize);
                           }));
}

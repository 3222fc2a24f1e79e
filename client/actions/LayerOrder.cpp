#include "client/actions/LayerOrder.h"

#include <algorithm>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/IsOneOf.h"
#include "client/base/types/gRoleConst.h"

using namespace gRoleConst;

namespace {

// What an item asks for. Coats lie over what is on the back, except from behind; dresses also let it through
// from the side.
enum class Rule { Plain, Fixed, Coat, Dress, Cape, Wings };

// Items say it themselves, or are known by their pictures.
Rule RuleOf(const COneItemData& item, int picture) {
    switch (item.FurPutKind) {
        case 1:
            return Rule::Cape;
        case 2:
            return Rule::Coat;
        case 3:
            return Rule::Dress;
        case 4:
            return Rule::Wings;
        default:
            break;
    }
    if (picture < 2000 || picture > 5999) return Rule::Plain;
    struct Range {
        int first, last;
        Rule rule;
    };
    static constexpr Range kPictures[] = {
        {232, 232, Rule::Fixed}, {331, 331, Rule::Fixed}, {332, 335, Rule::Coat}, {347, 347, Rule::Dress},
        {375, 379, Rule::Coat},  {381, 386, Rule::Coat},  {394, 399, Rule::Coat}, {800, 800, Rule::Fixed},
        {801, 801, Rule::Coat},  {811, 818, Rule::Coat},  {830, 839, Rule::Coat},
    };
    const int number = picture % 1000;
    const auto found = std::ranges::find_if(
        kPictures, [&](const Range& range) { return number >= range.first && number <= range.last; });
    return found == std::end(kPictures) ? Rule::Plain : found->rule;
}

// The low bits of an item's ShowOrder: how its boots and bracelets lie, for both sexes or one of them.
int VariantOf(int kind, uint8_t sex) {
    const bool male = sex == Role_Boy || sex == Role_Man, female = sex == Role_Girl || sex == Role_Woman;
    const int group = kind >> 2;
    return group == 3 || (group == 1 && male) || (group == 2 && female) ? kind & 3 : 0;
}

bool FromBehind(const LayerOrder::Figure& figure) {
    using enum E_Pose;
    return IsOneOf(figure.Pose, {Walk, Stand, Riding, Sit, Wave}) &&
           (figure.Direction <= 1 || figure.Direction == 7);
}

bool FromTheSide(const LayerOrder::Figure& figure) {
    using enum E_Pose;
    return IsOneOf(figure.Pose, {Lie, ShortSpec, Run}) ||
           (IsOneOf(figure.Pose, {Walk, Stand, Sit, Wave}) && figure.Direction % 4 == 2);
}

// In some frames of an attack the figure turns its side to us.
bool DressFromTheSide(const LayerOrder::Figure& figure, bool forBoth) {
    const int step = figure.Step;
    switch (figure.Pose) {
        case E_Pose::Long:
            return step == 3;
        case E_Pose::Short:
        case E_Pose::LongSpec:
            return step != 0;
        case E_Pose::Jump:
            return step == 2 || (step == 3 && forBoth);
        case E_Pose::Wave:
            return forBoth && FromTheSide(figure);
        default:
            return FromTheSide(figure);
    }
}

constexpr int kSeeThroughCoat = 21643;  // what hangs on the back shows from behind

}  // namespace

ShowOrder LayerOrder::Of(const Figure& figure) {
    static constexpr const ShowOrder* kPlain[] = {&ShowOrder1, &ShowOrder2, &ShowOrder3, &ShowOrder4};
    static constexpr const ShowOrder* kFront[] = {&ShowOrder5, &ShowOrder6, &ShowOrder7, &ShowOrder8};
    static constexpr const ShowOrder* kBehind[] = {&ShowOrder9, &ShowOrder10, &ShowOrder11, &ShowOrder12};
    static constexpr const ShowOrder* kSide[] = {&ShowOrder5a, &ShowOrder6a, &ShowOrder7a, &ShowOrder8a};
    static constexpr const ShowOrder* kDress[] = {&ShowOrder13, &ShowOrder14, &ShowOrder15, &ShowOrder16};

    const auto& items = *DataMgrs::ItemData;
    const auto ruleOf = [&](int item) {
        return RuleOf(items.GetOneItem(item), items.GetEquipPic(figure.Sex, item));
    };
    // What is worn on the back decides, if it has a rule of its own.
    Rule rule = Rule::Plain;
    if (items.GetEquipPic(figure.Sex, figure.Spec)) rule = ruleOf(figure.Spec);
    if (rule == Rule::Plain) rule = ruleOf(figure.Body);

    const int kind = items.GetOneItem(figure.Body).ShowOrder & 0xF;
    const int variant = VariantOf(kind, figure.Sex);
    const bool behind = FromBehind(figure);
    switch (rule) {
        case Rule::Plain:
            return *kPlain[variant];
        case Rule::Fixed:
            return ShowOrder5;
        case Rule::Coat:
            return *(behind ? kBehind : kFront)[variant];
        case Rule::Dress:
            if (behind) return *kBehind[variant];
            return *(DressFromTheSide(figure, kind == 0) ? kSide : kDress)[variant];
        case Rule::Cape:
        case Rule::Wings:
            if (figure.Body == kSeeThroughCoat) return behind ? ShowOrder11 : ShowOrder7;
            if (rule == Rule::Cape) return ShowOrder5;
            return behind || FromTheSide(figure) ? ShowOrder1b : ShowOrder1;
    }
    return ShowOrder1;
}

/*
 * Leaves prints behind walking and riding figures and fades them out. The downloaded text is
 * parsed into m_settings; CheckCopyOrNot matches a moving figure's items against them, counts down
 * in the Stride that it keeps on the figure, and has CopyOneFootPrint create a sprite when the
 * count has run out. From then on OnFrame drives each print by its own copy of the setting, until
 * it is destroyed, together with its panel if no other print is left there.
 */
#include "client/map/CFootPrintManager.h"

#include "client/actions/CRoleAction.h"
#include "client/base/app/QZ.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/TextParts.h"
#include "client/base/types/gGameSysConst.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"

namespace {

constexpr int kPictures = 4;
constexpr size_t kMostSettings = 1000;  // each asks for its atlas
constexpr int kBehind = 100;            // the depth of the figure that has stood there

// A part of each figure that leaves prints.
class Stride final : public Component {
public:
    int m_WaitTimesForfootPrint = 0;
    bool NextPictureIsLeft = false;
};

// The fields are cut off the front of the line one after another, so the order of these calls is
// the file's format. A line without a valid item or kind is dropped, while the later fields fall
// back to their defaults. The fade is written in thousandths: 20 becomes 0.02 of alpha a frame,
// and 0 or less keeps the default.
std::optional<CFootPrintManager::Setting> ReadSetting(std::string_view line) {
    const auto field = [&] { return g_Func::CutStrBeforeKey(line, " "); };
    CFootPrintManager::Setting setting;
    setting.EquipID = ParseNumber<int>(field()).value_or(0);
    setting.FootPrintID = field();
    const auto kind = ParseNumber<uint8_t>(field());
    if (!kind || !setting.EquipID) return std::nullopt;
    setting.Kind = *kind;
    setting.changePictureSpeed = ParseNumber<uint8_t>(field()).value_or(setting.changePictureSpeed);
    if (const int thousandths = ParseNumber<int>(field()).value_or(0); thousandths > 0)
        setting.footPrintSpeed = static_cast<float>(thousandths) / 1000;
    setting.copyWaitTimes = ParseNumber<uint8_t>(field()).value_or(setting.copyWaitTimes);
    return setting;
}

}  // namespace

void CFootPrintManager::LoadFootPrintSetting() {
    if (!m_loaded)
        QZ::CallDownload("FootstepSetting.txt", gGameSysConst::C_DownloadSubDir_Data,
                         E_TextKind::footPrintSetting);
}

void CFootPrintManager::SuccessDownloadSettingData(std::string_view text) {
    m_loaded = true;
    m_settings.clear();
    while (!text.empty() && m_settings.size() < kMostSettings) {
        std::string_view line = NextLine(text);
        if (const auto setting = ReadSetting(Trim(g_Func::CutStrBeforeKey(line, "//"))))
            m_settings.push_back(*setting);
    }
    if (!text.empty()) Log::Error("FootstepSetting.txt", "only the first {} prints are read", kMostSettings);
    // Asked for early, because CopyOneFootPrint leaves no print at all while the atlas isn't
    // there.
    if (const auto atlases = CAtlasManager::Current())
        for (const Setting& setting : m_settings) atlases->GetAtlas_FootPrint(setting.FootPrintID);
}

// Of several shown items the first with a setting counts. The pointer leads into m_settings and is
// good only until the settings are read again.
const CFootPrintManager::Setting* CFootPrintManager::SettingOf(CRoleAction& figure) const {
    for (const int item : figure.ShownItems())
        if (const auto found = std::ranges::find(m_settings, item, &Setting::EquipID);
            found != m_settings.end())
            return &*found;
    return nullptr;
}

void CFootPrintManager::CheckCopyOrNot(CRoleAction& figure) {
    if (figure.CurrPose() != E_Pose::Walk && figure.CurrPose() != E_Pose::Riding) return;
    const Setting* setting = SettingOf(figure);
    if (!setting) return;
    Stride& stride = *figure.Object().GetOrAdd<Stride>();
    // The old value is tested. After a print with a wait of 5, the next five calls see 5 to 1 and
    // return, and the sixth sees 0 and leaves a print. A new Stride starts at 0, so a figure's
    // first step leaves one at once.
    if (stride.m_WaitTimesForfootPrint-- > 0) return;
    stride.m_WaitTimesForfootPrint = setting->copyWaitTimes;
    CopyOneFootPrint(figure, *setting, std::exchange(stride.NextPictureIsLeft, !stride.NextPictureIsLeft));
}

void CFootPrintManager::CopyOneFootPrint(const CRoleAction& figure, const Setting& setting, bool left) {
    const auto atlas = CAtlasManager::Current()->GetAtlas_FootPrint(setting.FootPrintID);
    if (!atlas) return;
    // Prints at the same height share a panel.
    const auto map = figure.Object().Parent();
    // Further down the map y is more negative and the depth greater, so lower prints are drawn
    // over higher ones: y -850 gives depth 750 and the panel "FootPrint750".
    const int depth = -static_cast<int>(figure.GetPosition().y) - kBehind;
    const std::string name = fmt::format("FootPrint{}", depth);
    auto group = map->Child(name);
    if (!group) {
        group = SceneObject::Create(name, map);
        group->Add<Panel>()->SetDepth(depth);
    }
    // The directions to the right are those to the left, mirrored.
    const int direction = figure.Direction();
    // Directions 5 to 7 use the pictures of 3 to 1 and are turned by 180 degrees below. The left
    // foot in direction 6 gives "102".
    const std::string series = fmt::format("{}0{}", left ? 1 : 2, direction > 4 ? 8 - direction : direction);
    const auto object = SceneObject::Create("Foot", group);
    object->SetPosition(figure.GetPosition());
    if (direction > 4) object->SetRotation({0, 180, 0});
    const auto sprite = object->Add<Sprite>();
    sprite->SetAtlas(atlas);
    g_Func::SetspriteName(sprite, series + "-1");
    m_prints.push_back({sprite, setting, series});
}

void CFootPrintManager::OnFrame() {
    for (auto& [sprite, setting, series, age] : m_prints) {
        if (!sprite) continue;  // gone with the scene
        const float alpha = sprite->Alpha() - setting.footPrintSpeed;
        // A speed of 0 stays on the first picture, and the test also avoids dividing by it. At 5,
        // the step becomes 1 in frame 5 and 4 in frame 20, where a kOnce print ends.
        const int step = setting.changePictureSpeed ? ++age / setting.changePictureSpeed : 0;
        if (alpha <= 0 || (setting.Kind == kOnce && step >= kPictures)) {
            const auto group = sprite->Object().Parent();
            Destroy(group->ChildCount() == 1 ? group.Get() : &sprite->Object());
            continue;
        }
        sprite->SetAlpha(alpha);
        if (setting.Kind == kLoops || setting.Kind == kOnce)
            sprite->SetPicture(fmt::format("{}-{}", series, step % kPictures + 1));
    }
    std::erase_if(m_prints, [](const Print& print) { return !print.sprite; });
}

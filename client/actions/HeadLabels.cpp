// What floats over a figure: its name, further texts and pictures, the speech bubble and emotions.
#include <algorithm>

#include "client/actions/CBaseRoleAction.h"
#include "client/base/app/QZ.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/types/SceneHelpers.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widgets/SpriteAnimation.h"

namespace {

constexpr const char* kBubble = "Parent_BubbleBox";
constexpr int kEmotionRuns = 3, kEmotionDepth = 12;
constexpr float kEmotionHeight = 87;  // of a figure without a name

template <class T>
Ref<T> Named(const std::vector<Ref<T>>& signs, std::string_view name) {
    const auto found = std::ranges::find_if(
        signs, [&](const Ref<T>& sign) { return sign && sign->Object().Name() == name; });
    return found == signs.end() ? nullptr : *found;
}

// Gives the sign of that name, looking first in the list, then among the figure's children, and
// only then making a new object. So asking twice for a living sign adds nothing. Null comes back
// if there is no object or it has no T.
template <class T>
Ref<T> AddSign(std::vector<Ref<T>>& signs, SceneObject& figure, const std::string& name) {
    if (const auto known = Named(signs, name); known || name.empty()) return known;
    auto object = figure.Child(name);
    if (!object) object = QZ::InstanceGameObject(name, &figure);
    const auto sign = object ? object->Get<T>() : nullptr;
    if (!sign) return nullptr;
    // A deleted sign leaves an empty entry, and the new one takes it over. The list's order is the
    // order on the head, so a new sign may come before older ones.
    const auto free = std::ranges::find_if(signs, [](const Ref<T>& place) { return !place; });
    return free == signs.end() ? signs.emplace_back(sign) : *free = sign;
}

bool IsShown(Ref<Widget> sign) { return sign && sign->Object().IsSelfActive(); }

// How far a text lies over the one below it. An empty one may stand for its picture.
int RiseOf(const Label& text) {
    // The integer division adds 2 for each full 10 of the font size: 22 gives 26, 19 gives 21.
    if (!text.Text().empty()) return text.FontSize() + text.FontSize() / 10 * 2;
    const auto picture = g_Func::GetChildComponent<Sprite>(&text.Object(), "Sprite");
    return IsShown(picture) ? picture->Height() : 0;
}

Vec2 EmotionOffset(int emotion) {
    if (emotion >= 117 && emotion <= 119) return {0, 0};
    if (emotion == 112 || emotion == 113 || emotion == 116) return {14, -20};
    return {28, 0};
}

}  // namespace

// --- The name

Ref<Label> CBaseRoleAction::LabelName() {
    // Only a label that was found is kept; otherwise the next call looks again.
    if (m_LabelName) return m_LabelName;
    const auto object = Object().Child("Label");
    return m_LabelName = object ? object->Get<Label>() : nullptr;
}

std::string CBaseRoleAction::NameColor(E_HumKind eKind) {
    return eKind == E_HumKind::Player ? "[FFFF00FF]" : eKind == E_HumKind::Players ? "[00FFFFFF]" : "";
}

void CBaseRoleAction::SetRoleName(const GivenName& name, E_HumKind eKind) {
    g_Func::SetLabelShow(LabelName(), NameColor(eKind) + name.Shown());
    m_bHeadChanged = true;
}

void CBaseRoleAction::SetNameShow(bool bVis) { g_Func::SetGOActive(LabelName(), bVis); }

// Puts the name above the body's picture, then lets texts, pictures and bubble follow, as they are
// placed from the name. Without picture data the name stays where it is, but the rest is still
// arranged.
void CBaseRoleAction::AdjRoleNamePos() {
    const auto name = LabelName();
    if (!name) return;
    const auto body = RoleSprite();
    if (const AtlasPicture* picture = body ? body->PictureData() : nullptr) {
        const auto container = FShowContainer();
        const float scale = (container ? container->Scale().y : 1) * body->Object().Scale().y;
        const int belowFeet = picture->FullHeight() <= 128 ? 21 : 76;
        const int rest = iFlyHight + picture->marginBottom - belowFeet + name->Height();
        // Only the picture's height is scaled. With scale 1, height 100, full height 128,
        // marginBottom 30, a label 20 high and iFlyHight 0, the rest is 30 - 21 + 20 = 29, and y
        // is 129 plus NameLift.
        const float y = scale * static_cast<float>(picture->height) + static_cast<float>(rest) + NameLift();
        name->Object().SetPosition({name->Object().Position().x, y});
    }
    ModifyLabelPosOnHead();
    ModifyBubbleObjHeight();
}

// A figure that is turned as a whole mirrors its texts, too.
void CBaseRoleAction::ModifyOnHeadMsgDirection() {
    const float side = Object().Rotation().y != 0 ? -1 : 1;
    const auto keepReadable = [side](Ref<Label> text) {
        if (!text) return;
        const Vec3 scale = text->Object().Scale();
        // abs drops the old sign first, so repeated calls don't flip the text back and forth.
        text->Object().SetScale({std::abs(scale.x) * side, scale.y, scale.z});
    };
    keepReadable(LabelName());
    for (const auto& text : m_TextOnHead) keepReadable(text);
    keepReadable(g_Func::GetChildComponent<Label>(Object().Child(kBubble), "Msg"));
}

// --- Texts and pictures on top of it

Ref<Label> CBaseRoleAction::AddOneTextOnHead(const std::string& name) {
    m_bHeadChanged = true;
    return AddSign(m_TextOnHead, Object(), name);
}

Ref<Sprite> CBaseRoleAction::AddOnePicOnHead(const std::string& name) {
    m_bHeadChanged = true;
    const auto picture = AddSign(m_PicOnHead, Object(), name);
    // ModifyPicPosOnHead places pictures by their left edge and counts on this.
    if (picture) picture->SetPivot(Pivot::Left);
    return picture;
}

Ref<Label> CBaseRoleAction::GetLabelOnHead(std::string_view name) const { return Named(m_TextOnHead, name); }
Ref<Sprite> CBaseRoleAction::GetPicOnHead(std::string_view name) const { return Named(m_PicOnHead, name); }

void CBaseRoleAction::DelOneTextOnHead(std::string_view name) {
    // The list keeps its entry, which AddSign can fill again.
    if (const auto text = GetLabelOnHead(name)) Destroy(&text->Object());
    m_bHeadChanged = true;
}

void CBaseRoleAction::DelOnePicOnHead(std::string_view name) {
    if (const auto picture = GetPicOnHead(name)) Destroy(&picture->Object());
    m_bHeadChanged = true;
}

// Stacks the shown texts upwards from the name and hands the top to the pictures. With the name at
// y 100 and font size 20 the top starts at 110; a text of size 20 rises by 24 to 124 and lifts the
// top to 144. A text without a rise leaves no gap.
void CBaseRoleAction::ModifyLabelPosOnHead() {
    const auto name = LabelName();
    if (!name) return;
    ModifyOnHeadMsgDirection();
    Vec2 place = name->Object().Position().XY();
    float top = place.y + static_cast<float>(name->FontSize()) / 2;
    for (const auto& text : m_TextOnHead) {
        const int rise = IsShown(text) ? RiseOf(*text) : 0;
        if (rise == 0) continue;
        place.y += static_cast<float>(rise);
        text->Object().SetPosition(place);
        top = std::max(top, place.y + static_cast<float>(text->FontSize()));
    }
    ModifyPicPosOnHead({place.x, top});
}

// Sets the shown pictures in a row centred on base.x: with base.x 0, widths 20 and 40 put the
// first at -30 and the second at -10. Half its height is added to each, so that all stand on
// base.y. Both loops must skip the same pictures, or the row is off centre.
void CBaseRoleAction::ModifyPicPosOnHead(Vec2 base) {
    const auto dataOf = [](Ref<Sprite> picture) {
        return IsShown(picture) ? picture->PictureData() : nullptr;
    };
    for (const auto& picture : m_PicOnHead)
        if (const AtlasPicture* data = dataOf(picture)) base.x -= static_cast<float>(data->width) / 2;
    for (const auto& picture : m_PicOnHead)
        if (const AtlasPicture* data = dataOf(picture)) {
            picture->Object().SetPosition({base.x, base.y + static_cast<float>(data->height) / 2});
            base.x += static_cast<float>(data->width);
        }
}

// --- The speech bubble

void CBaseRoleAction::ShowMsgOnBubbleBox(const std::string& msg) {
    constexpr int kMargins = 20;
    const auto bubble = Object().Child(kBubble);
    const auto text = g_Func::GetChildComponent<Label>(bubble, "Msg");
    if (msg.empty() || !text) return;
    bubble->SetActive(true);
    text->SetText(msg);
    if (const auto box = g_Func::GetChildComponent<Sprite>(bubble, "Background"))
        box->SetHeight(text->Height() + kMargins);
    ModifyBubbleObjHeight();
}

void CBaseRoleAction::HideBubbleMsg() { g_Func::SetGOActive(Object().Child(kBubble), false); }

void CBaseRoleAction::ModifyBubbleObjHeight() {
    const auto bubble = Object().Child(kBubble);
    if (!bubble || !bubble->IsSelfActive()) return;
    const auto name = LabelName();
    const auto box = g_Func::GetChildComponent<Sprite>(bubble, "Background");
    if (!name || !box) return;
    // Half of both heights: font size 20 and a box of 60 put the bubble 40 above the name.
    const float rise = static_cast<float>(name->FontSize() + box->Height()) / 2;
    bubble->SetPosition(name->Object().Position() + Vec3(0, rise));
}

// --- Emotions

Ref<Sprite> CBaseRoleAction::EmotionPic() {
    if (m_AnimEmotion) return m_AnimEmotion->Get<Sprite>();
    auto object = Object().Child("Emotion");
    if (!object) {
        object = SceneObject::Create("Emotion", &Object());
        // Stays hidden until SetEmotion has found frames for it.
        object->SetActive(false);
        const auto picture = object->Add<Sprite>();
        picture->SetAtlas(CAtlasManager::GetAtlas_Emotions());
        picture->SetPivot(Pivot::Bottom);
        picture->SetDepth(kEmotionDepth);
    }
    m_AnimEmotion = object->GetOrAdd<SpriteAnimation>();
    return object->Get<Sprite>();
}

// Starts from the height of the name: with the name at y 100, emotion 112 comes to 14, 80. A
// number that leaves the animation without frames hides the picture and gets no runs.
void CBaseRoleAction::SetEmotion(int iEmotion) {
    const auto picture = EmotionPic();
    if (!picture) return;
    const auto name = LabelName();
    picture->Object().SetPosition(Vec2{0, name ? name->Object().Position().y : kEmotionHeight} +
                                  EmotionOffset(iEmotion));
    SetEmotionAnim(iEmotion, m_AnimEmotion, false);
    const bool known = !m_AnimEmotion->Frames().empty();
    picture->Object().SetActive(known);
    m_emotionRunsLeft = known ? kEmotionRuns : 0;
}

void CBaseRoleAction::SetEmotionActive(bool bActive) {
    if (!bActive) m_emotionRunsLeft = 0;
    // Hiding doesn't create a picture that was never needed.
    if (bActive || m_AnimEmotion) g_Func::SetGOActive(EmotionPic(), bActive);
}

// Does nothing during a run. After each run it counts down: from 3 to 2 and 1 it restarts, at 0 it
// hides the picture, so an emotion plays three times. SetEmotionActive puts the count back to 0,
// so it doesn't sink further with later calls.
void CBaseRoleAction::UpdateCheckEmotionPlay() {
    if (m_AnimEmotion && m_AnimEmotion->IsPlaying()) return;
    if (m_AnimEmotion && --m_emotionRunsLeft > 0)
        m_AnimEmotion->Restart();
    else
        SetEmotionActive(false);
}

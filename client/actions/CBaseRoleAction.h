#pragma once
// A figure: what walks on maps and fights, from the player to a pet. It stands on a panel of its own, with
// its picture "Body" and a "Shadow". What changes about it shows when the frame is drawn.
//
// A figure's atlas holds a series of pictures for each pose and direction: "08-1", "08-2" … is standing, seen
// from behind. Of the eight directions the right ones are the left ones, mirrored.
#include <string>
#include <string_view>

#include "client/base/types/E_Pose.h"
#include "engine/core/SceneObject.h"

class COneDownloadRec;
class Panel;
class Sprite;
class SpriteAnimation;
enum class E_TemplateUseType;

class CBaseRoleAction : public Component {
public:
    E_Pose CurrPose() const { return m_eNowForcePose != E_Pose::None ? m_eNowForcePose : m_ePose; }
    void SetPose(E_Pose ePose);
    // Is shown in the place of all others until it is set to None.
    E_Pose NowForcePose() const { return m_eNowForcePose; }
    void SetNowForcePose(E_Pose ePose);

    uint8_t Direction() const { return m_byFaceTo; }  // E_Face
    // Turns the "ShowBodyContainer", if there is one, or the whole figure.
    virtual void SetDirection(int direction);
    void FaceTurnRight(bool bRight) { SetDirection(m_byFaceTo + (bRight ? 1 : -1)); }

    bool CheckCanChangePose(E_Pose ePose, uint8_t byDirection);  // whether there are pictures for it
    void Refresh() { m_bChanged = true; }  // shows everything anew, from the first frame

    Ref<Panel> MyPanel() const { return m_Panel; }
    Ref<Sprite> RoleSprite();  // the main picture
    Ref<Sprite> ShadowSprite();
    Ref<SceneObject> FShowContainer() const;
    Ref<SceneObject> FShowTraffic() const;  // a vehicle lies there

    // --- Poses, directions and their pictures
    static std::string GetActionPicName(E_Pose eAction, int byDirection);
    static bool is2WayPose(E_Pose eAction);
    static int GetFace(Vec2 vStart, Vec2 vEnd);  // where one looks who goes there
    // Pose and direction in one byte, as the server knows them.
    static uint8_t GetRj(E_Pose eAction, int byDirection);
    static E_Pose GetPose(uint8_t byRj);

    static void CommSetSpriteAnim(Ref<SpriteAnimation> cSprAni, E_Pose ePose, int byDirection);
    static void SetEmotionAnim(int iEmotion, Ref<SpriteAnimation> cSprAni, bool bLoop);

    // --- Atlases that have to be fetched. The sprite gets the last one that was asked for when it is there,
    // and its figure hears of it. `colors` are those of an atlas in colours of its own, or a vehicle's skin.
    static void DoAtlasDownload(Ref<Sprite> cSp, int wPicNum, std::string_view colors,
                                E_TemplateUseType eType, bool NeedCheckRam);
    static void CancelDownload(Ref<Sprite> cSp);
    static void OnCompleteDownloadAtlas(const COneDownloadRec& cDown);

protected:
    void OnCreate() override;
    void OnStart() override { Refresh(); }
    void OnLateFrame() override;
    virtual void Show();  // what changed
    virtual void AfterAtlasDownloadDo(Ref<Sprite> sprite, E_TemplateUseType eType);

private:
    E_Pose m_ePose = E_Pose::Stand, m_eNowForcePose = E_Pose::None;
    uint8_t m_byFaceTo = 4;
    bool m_bChanged = true;
    Ref<Panel> m_Panel;
    Ref<Sprite> m_RoleBodySprite, m_ShadowSprite;
};

#pragma once
// A figure: what walks on maps and fights, from the player to a pet. It stands on a panel of its own, with
// its picture "Body", a "Shadow" and its name "Label". What changes about it shows when the frame is drawn.
//
// A figure's atlas holds a series of pictures for each pose and direction: "08-1", "08-2" … is standing, seen
// from behind. Of the eight directions the right ones are the left ones, mirrored.
#include <string>
#include <string_view>
#include <vector>

#include "client/base/types/E_HumKind.h"
#include "client/base/types/E_Pose.h"
#include "client/base/types/GivenName.h"
#include "engine/core/SceneObject.h"

class COneDownloadRec;
class Label;
class Panel;
class Sprite;
class SpriteAnimation;
class TweenPosition;
enum class E_TemplateUseType;

class CBaseRoleAction : public Component {
public:
    static void Describe(Description<CBaseRoleAction>& type);

    // --- Pose and direction
    E_Pose CurrPose() const { return m_eNowForcePose != E_Pose::None ? m_eNowForcePose : m_ePose; }
    virtual void SetPose(E_Pose ePose);
    // The forced pose is shown in the place of all others until it is set to None.
    E_Pose NowForcePose() const { return m_eNowForcePose; }
    void SetNowForcePose(E_Pose ePose);

    uint8_t Direction() const { return m_byFaceTo; }  // E_Face
    // Turns the "ShowBodyContainer", if there is one, or the whole figure.
    virtual void SetDirection(int direction);
    void FaceTurnRight(bool bRight) { SetDirection(m_byFaceTo + (bRight ? 1 : -1)); }

    bool CheckCanChangePose(E_Pose ePose, uint8_t byDirection);  // whether there are pictures for it
    void Refresh() { m_bChanged = true; }  // shows everything anew, from the first frame

    // --- Parts
    Ref<Panel> MyPanel() const { return m_Panel; }
    Ref<Sprite> RoleSprite();  // the main picture
    Ref<SpriteAnimation> SpriteAnim();
    Ref<Sprite> ShadowSprite();
    Ref<SceneObject> FShowContainer() const;
    Ref<SceneObject> FShowTraffic() const;  // a vehicle lies there
    void SetShadowActive(bool bShow);
    void SetShadowKind(bool bIsBig);
    void GetOneSpriteToMakePixelPerfect();  // sizes the body, also while its picture is missing
    // All pictures but those on objects of these names, as of a rider inside a vehicle.
    void HideAllSprite(std::vector<std::string> aryExceptName);
    void UnHideAllHidedSprite();

    // --- Place. A map point counts downwards; the position under the map is (x, -y).
    virtual void SetPosition(float fMapX, float fMapY);
    void JumpTo(Vec2 position);  // ends the leg that runs, which would take it back; nobody is told
    Vec2 GetPosition() const { return Object().Position().XY(); }
    Rect CurrDrawRC() const { return DrawRectAt(GetPosition()); }
    Rect DrawRectAt(Vec2 position) const;
    int FJmaWH = 128;  // the side of its pictures

    // --- Walking, one straight leg at a time. A new leg replaces the one that runs, which reports nothing.
    static constexpr float kWalkSpeed = 0.7f;  // scene units a second
    float MoveSpeed() const { return m_fMoveSpeed; }
    void SetMoveSpeed(float speed) { m_fMoveSpeed = speed > 0 ? speed : kWalkSpeed; }
    void WalkTo_MapPt(float fMapX, float fMapY);  // the sign of y doesn't matter
    void WalkTo(Vec3 vPos);                       // to a point of the scene
    // A follower's steps: the further it is behind, the faster it goes.
    void FollowTargetWalkTo_MapPt(float fMapX, float fMapY);
    void FollowTargetWalkTo(Vec3 vPos);
    virtual void StopMove();  // stays where it is; no arrival is reported
    bool IsWalking() const;
    // `arrived` hears of each arrival in the place of FinishDo. The leg that runs is stopped.
    void SetOnWalkFinished(Callback arrived);
    virtual void FinishDo();  // stands
    void MakeSureTweenPosNOTExist();

    // --- Depth: on a map, who stands lower is drawn in front. Figures in forms keep their panel's.
    bool bUpdateDepth = true;
    int BaseOffSetY = 0;
    int CurrDepth() const;
    void SetCurrDepth(int depth);
    void SetFlyTrafficDepth() { FFlyTrafficUsing = true; }
    void DisFlyTrafficDepth() { FFlyTrafficUsing = false; }
    bool bBathInHome = false, bSitHome = false;
    uint16_t UseFurIdx = 0;  // the furniture on which it sits
    int UseFurDepth = 0;     // which fixes its depth, unless 0

    // --- Over the head (HeadLabels.cpp): the name, texts stacked on it, and a row of pictures on top
    Ref<Label> LabelName();
    void SetRoleName(const GivenName& name, E_HumKind eKind);
    static std::string NameColor(E_HumKind eKind);  // a mark: yellow for the local player, cyan for others
    void SetNameShow(bool bVis);
    virtual void AdjRoleNamePos();  // puts all of it over the body; done with each new pose
    // By name: the one that is there, or a copy of the template of that name. Empty without such a template.
    Ref<Label> AddOneTextOnHead(const std::string& name);
    Ref<Sprite> AddOnePicOnHead(const std::string& name);
    Ref<Label> GetLabelOnHead(std::string_view name) const;
    Ref<Sprite> GetPicOnHead(std::string_view name) const;
    void DelOneTextOnHead(std::string_view name);  // destroys it
    void DelOnePicOnHead(std::string_view name);
    void ModifyLabelPosOnHead();  // after one of them has changed its size, or was shown or hidden

    // The speech bubble of those who have a "Parent_BubbleBox".
    void ShowMsgOnBubbleBox(const std::string& msg);
    void HideBubbleMsg();

    void SetEmotion(int iEmotion);  // plays it three times
    void SetEmotionActive(bool bActive);
    Ref<Sprite> EmotionPic();

    // --- Poses, directions and their pictures
    static std::string GetActionPicName(E_Pose eAction, int byDirection);
    static bool is2WayPose(E_Pose eAction);
    static int GetFace(Vec2 vStart, Vec2 vEnd);  // where one looks who goes there
    // Pose and direction in one byte, as the server knows them.
    static uint8_t GetRj(E_Pose eAction, int byDirection);
    static E_Pose GetPose(uint8_t byRj);
    static uint8_t GetDirection(uint8_t byRj);

    static void CommSetSpriteAnim(Ref<SpriteAnimation> cSprAni, E_Pose ePose, int byDirection);
    static void SetEmotionAnim(int iEmotion, Ref<SpriteAnimation> cSprAni, bool bLoop);

    // --- Atlases that have to be fetched. The sprite gets the last one
    // that was asked for when it is there; its figure hears of it, then `done`.
    // `colors` are those of an atlas in colours of its own, or a vehicle's skin.
    static void DoAtlasDownload(Ref<Sprite> cSp, int wPicNum, std::string_view colors,
                                E_TemplateUseType eType, bool NeedCheckRam, Action<Ref<Sprite>> done = {});
    static void CancelDownload(Ref<Sprite> cSp);
    static void OnCompleteDownloadAtlas(const COneDownloadRec& cDown);

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnLateFrame() override;
    virtual void Show();  // what changed
    virtual void AfterAtlasDownloadDo(Ref<Sprite> sprite, E_TemplateUseType eType);
    virtual void Walk(Vec2 goal, float seconds);  // starts every leg; the goal is a position
    virtual void OnMoved() {}                     // on the map, in each frame in which it has
    virtual float NameLift() { return 0; }        // of the name, beyond the top of the picture
    bool InForm() const;
    bool IsHiddenSprite(const Sprite& sprite) const;  // by HideAllSprite

private:
    Vec2 PositionOf(Vec3 scenePoint) const;
    float SceneDistance(Vec2 goal) const;
    Ref<TweenPosition> SprTweenPos();
    void CalcSitInHomeDepth();
    void DoUpdateWidgetDepth();
    void Turn();
    void ModifyOnHeadMsgDirection();
    void ModifyPicPosOnHead(Vec2 base);
    void ModifyBubbleObjHeight();
    void UpdateCheckEmotionPlay();

    E_Pose m_ePose = E_Pose::Stand, m_eNowForcePose = E_Pose::None;
    uint8_t m_byFaceTo = 4;
    bool m_bChanged = true, m_bHeadChanged = false;
    Ref<Panel> m_Panel;
    Ref<Sprite> m_RoleBodySprite, m_ShadowSprite;
    bool m_bHidesAll = false;
    std::vector<std::string> m_ListExceptName;
    std::vector<Ref<Sprite>> FHideSpriteList;

    float m_fMoveSpeed = kWalkSpeed;
    Ref<TweenPosition> m_SprTweenPos;
    Vec2 m_lastPosition;
    int iMovieDepthFix = 0, iFlyHight = 0;  // a template may add to the depth, and to the height of the name
    bool FFlyTrafficUsing = false;

    Ref<Label> m_LabelName;
    std::vector<Ref<Label>> m_TextOnHead;  // from below; a new one takes a place that has become free
    std::vector<Ref<Sprite>> m_PicOnHead;
    Ref<SpriteAnimation> m_AnimEmotion;
    int m_emotionRunsLeft = 0;
};

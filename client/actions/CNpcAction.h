#pragma once
// The figure of everything that is no player: the people of a map, pets, the actors of cut-scenes, and their
// pictures in forms. Its look comes from the table of NPCs; its pictures are loaded when somebody asks.
#include <vector>

#include "client/actions/CBaseRoleAction.h"
#include "client/base/types/E_ShowState.h"
#include "client/base/types/GivenName.h"
#include "client/base/types/TPoint.h"

class Atlas;
class CBasePlayer;
class CFollowNpc;
class TBaseNpc;
class TMapNpc;
enum class E_Face;
struct rd_ReParaNode;
struct TRole;

class CNpcAction final : public CBaseRoleAction {
public:
    static void Describe(Description<CNpcAction>& type);

    // The child of that name, made when it is missing, and set up anew. Without a parent it is looked for in
    // the whole scene, and not made. There may be no record; an empty `strShowRoleName` takes the table's.
    static Ref<CNpcAction> GetShowNpc(Ref<TBaseNpc> cNpcInfoSource, int iIndex, int iNpcID,
                                      uint16_t wPetModelingID, Ref<SceneObject> oParent,
                                      bool bNeedClickTrigger, const std::string& strNpcObjName,
                                      const GivenName& strShowRoleName = {});
    void BeforeStartSet(Ref<TBaseNpc> cNpcInfoSource, int iInAryIdx, int iNpcID, uint16_t wPetModelingID,
                        bool bNeedBaseClick, const GivenName& strShowRoleName = {});
    // Shows another NPC, with a weapon picture in these colours. Name, shadow and taps stay.
    void UpdateFNPCInfo(int iNpcID, uint16_t wPetModelingID, int iWeapon, std::string_view strColor);

    Ref<TBaseNpc> DataSrc() const { return FNpcSource; }
    Ref<CFollowNpc> GetFollowNpc() const;
    Ref<TMapNpc> GetMapNpc() const;
    Ref<CBasePlayer> GetMyMaster() const;
    int InAryIndex() const { return m_iInArrayIndex; }  // in the scene's list, or among its master's pets
    uint16_t NpcID() const { return m_wNpcID; }
    uint16_t PetModelingID() const { return m_wPetModelingID ? m_wPetModelingID : m_wNpcID; }  // whose look

    // --- Pictures. What isn't there is fetched with `bDownload`, and shows when it has come.
    uint16_t BodyPicNum() const { return m_wBodyPicNum; }
    const std::string& ColorTable() const { return m_strColorTable; }
    void SetColorTable(int iNpcID);    // takes the colours of another one
    bool LoadBodyPic(bool bDownload);  // whether it is there now
    void ManualCheckBodySprite();      // sizes, scales and places it
    float FeetToBodyLocalHeight();     // for the seat of a rider
    float FeeLocalHeight();
    // Lets another sprite play the body in a pose.
    void CloneBodySpriteTo(Ref<Sprite> cTarget, E_Pose eTarPose, E_Face eTarFace);

    uint16_t WeaponNum() const { return m_wWeaponPicNum; }
    void SetWeaponPicNum(uint16_t picture) { m_wWeaponPicNum = picture; }
    Ref<Sprite> WeaponShowSprite() const { return m_WeaponShowSprite; }
    // Without a weapon, `bCheckDelete` destroys its sprite.
    void LoadWeaponPic(bool bDownload, std::string_view strColor, bool bCheckDelete);
    void CheckWeaponHSV(uint16_t wWeaponID);  // recolours it as that item; 0 for what the pet holds
    void SetDefaultWeaponColor(Color tint);
    void NpcWeaponShowStatus(bool bVisible);

    // Each loads what is missing: for a pet, in a form, in a cut-scene, and on the map as far as it is seen.
    void FollowNpcCheckShow();
    void ItemFormFNpcCheckShow(std::string_view strColor);
    void MovieNpcShow();
    void DoCheckShow(const Rect& rScreenAvailable, bool bLoad);

    // --- Shown or hidden. A timed state becomes the opposite lasting one when its time is over.
    E_ShowState ShowStatus() const { return m_eShowStatus; }
    void SetShowStatus(E_ShowState state);
    void SetNeedWaitTime(float milliseconds);
    void MyObjSetActive(bool bActive);

    // --- Poses and directions. It faces the nearest direction for which it has pictures.
    void SetPose(E_Pose ePose) override;
    void SetDirection(int direction) override;
    static constexpr uint8_t kNoStep = 255;
    uint8_t ForceStep() const { return m_byForceStep; }
    void SetForceStep(uint8_t step);  // stays at this frame, from 1; kNoStep lets it move
    void ClearSpecialStep() { CancelDelayed(&CNpcAction::LieStill); }

    // --- Moving (NpcMoves.cpp). Places are map points; the sign of y doesn't matter.
    void SetPosition(float fMapX, float fMapY) override;             // ends a Movement
    void Movement(float targetX, float targetY, uint8_t bySpeedLV);  // a quarter pixel a frame for each level
    bool IsArrive() const { return m_bIsArrived; }
    Vec2 Target() const { return m_target; }  // of the Movement, as a position
    bool isStopMove = false;                  // pauses it
    static constexpr uint8_t kVanishOnArrival = 3;
    uint8_t ArriveEffectType = 0;
    void SetOwnMotion(const TRole& role);  // wanders or walks its round from now on
    void SetPathMedIndex(int points);      // shortens that round

    void SetEventMove(const rd_ReParaNode& rMoveInfo, uint8_t byArriveEffectType);
    bool InEventMove() const { return m_bEventMove; }

    void FinishDo() override;
    void FinishDo2();  // stands, unless the next leg begins within a moment

    // --- Taps
    void OnClickMe();
    static void TapMapNpc(uint16_t npc, int index);

    static void DrawDevelopInfo();  // from within an overlay

private:
    struct PathPoint {
        TPoint at;
        int wait = 0;  // milliseconds
    };

    void OnStart() override;
    void OnLateFrame() override;
    void OnDestroy() override;
    void Show() override;
    void AfterAtlasDownloadDo(Ref<Sprite> sprite, E_TemplateUseType eType) override;
    void Walk(Vec2 goal, float seconds) override;
    void OnMoved() override;

    void TakeLook(int iNpcID, uint16_t wPetModelingID);
    void CheckTrigAndLoad();
    void BodyChanged();
    void WeaponChanged();
    void ShowWeapon();
    void SetHandLightOnFNPC();
    void EndTimedState();
    int NpcKindFixDirection(int direction);
    void LieStill() { SetForceStep(m_byForceStep + 1); }

    void StepToTarget();
    void StepOwnMotion();
    void PathRandom();
    void WalkToNextNode();
    void EndEventMove();
    Ref<CBaseRoleAction> Rider() const;

    Ref<TBaseNpc> FNpcSource;
    int m_iInArrayIndex = 0;
    uint16_t m_wNpcID = 0, m_wPetModelingID = 0, m_wBodyPicNum = 0, m_wWeaponPicNum = 0;
    uint8_t m_eKind = 0, m_eShadowSize = 0, m_scaleCode = 0;
    bool m_bNeedClickEvent = false, m_bSeen = false;
    std::string m_strColorTable, m_weaponColors;
    Ref<Sprite> m_WeaponShowSprite;
    Color m_DefaultWeaponColor;
    Ref<Atlas> m_ownBody, m_ownWeapon;  // copies in other hues
    E_ShowState m_eShowStatus{};
    uint8_t m_byForceStep = kNoStep;
    int m_wantedDirection = 4;

    Vec2 m_target;
    bool m_bIsArrived = true;
    uint8_t byNumeratorSpeedLv = 2;
    uint8_t MotionType = 0, MotionBack = 0;
    TPoint m_boxCorner, m_boxSize;   // in which it wanders
    std::vector<PathPoint> PathMed;  // the start, then the points of its round
    size_t WalkMedIndex = 0;
    float m_fWaitingTime = 0;

    bool m_bEventMove = false;
    std::vector<TPoint> FEventParaMoveNodes;  // that are still to come
    float FBeforeEventMoveSpeed = 0;
};

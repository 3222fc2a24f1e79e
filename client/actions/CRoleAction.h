#pragma once
// The figure of a player: a body, hair and six pieces of equipment, drawn over each other in the sprites of
// the "ShowBodyContainer". All of them have the same series of pictures and move in step.
//
// A figure's colours are its own: whatever is coloured gets a copy of the atlas's material first.
#include <array>
#include <optional>

#include "client/actions/CBaseRoleAction.h"
#include "client/actions/E_FollowType.h"
#include "client/actions/FollowTrail.h"
#include "client/base/types/rPallet.h"
#include "engine/core/Math.h"

class Atlas;
class CBasePlayer;
class CSpriteAnimationGroup;
class CVIPNumberShow;
enum class E_ColorRegion;

enum class E_PlayerShowPart : uint8_t {
    Body = 2,
    Hair,
    Equip_Head,  // from here on by gRoleConst::EquipSlot
    Equip_Body,
    Equip_Hand,
    Equip_Wrist,
    Equip_Boot,
    Equip_Spec,
};

class CRoleAction : public CBaseRoleAction {
public:
    static void Describe(Description<CRoleAction>& type);

    // The player whom it shows; empty for a figure that is only looked at.
    Ref<CBasePlayer> SrcPlayerInfo() const { return m_cPlayerSource; }
    virtual void SetDataSource(Ref<CBasePlayer> cPlr);

    using CBaseRoleAction::RoleSprite;
    Ref<Sprite> RoleSprite(E_PlayerShowPart part) { return Part(part).sprite; }
    void SetDirection(int direction) override;

    // --- The look. Sexes are gRoleConst::RoleSex.
    void SetSex(uint8_t sex);  // in the colours of the pictures
    void SetHair(uint8_t sex, uint8_t head);
    void ClearHair();
    virtual void SetEquip(uint8_t sex, int wItemID);
    void ClearEquip();
    void ClearEquip(uint8_t byFitType);
    std::array<int, 6> ShownItems();  // from the head to the back; 0 where it shows none
    int WornItem(uint8_t slot);       // also while its picture is on the way
    void SetMaterialChangeColor(const rPallet& playerPlallet);
    void ChangeColorRegion(E_ColorRegion eColorRegion, std::string_view strColorValue);

    // --- Portraits: in forms, and in fights
    static Ref<Atlas> GetHeadPic(uint8_t sex, uint8_t head);
    static Ref<Atlas> GetFightHead(uint8_t sex, uint8_t head);

    // --- Other bodies
    void SetBodyOff(uint16_t wBodyOffID);  // that of an NPC
    void ClearBodyOff();                   // SetSex brings the own one back
    void SetShowHideBody();                // of someone who hides
    bool isShowHideBody() const { return m_isHidden; }
    void ForMovieRoleUnderSeaDo1();
    void ChangeToSpringPic() { Undress(E_Pose::Bath); }
    void ChangeToShowerPic() { Undress(E_Pose::Stand); }
    void ChangeToNormalPic(E_Pose ePose);

    // --- How it moves
    uint8_t ForceStep() const { return m_byForceStep; }
    void SetForceStep(uint8_t step);  // stays at this frame, from 1; kNoStep lets it move
    static constexpr uint8_t kNoStep = 255;
    int CurrStep();  // the frame that shows
    void DoResetAndSyncPlay();
    void PauseSyncAndShow(bool bPause);

    void SetShowOrder();  // which layer is drawn over which; also done with every turn
    void ModifyHumShowOffset(float fModiX, float fModiY);  // moves the body, as onto a mount
    void UpdateItemAniPos();                               // what glows rises and sinks with the body

    // --- On the map (RoleOnMap.cpp). Only the local player's figure tells the server of its legs and stops.
    void StopMove() override;
    void FinishDo() override;
    Callback OnStartWalkDo, OnEndWalkDo;  // for a mount
    Callback OnWalkToDo;                  // the server has been told of a leg

    // Walks behind another figure, or rides with it.
    Ref<SceneObject> FollowTarget() const { return m_FollowThisObj; }
    void SetFollowTarget(Ref<SceneObject> target);  // on foot; empty for nobody
    E_FollowType FollowType() const { return m_FollowType; }
    void SetFollowType(E_FollowType type);

    void DoCheckShow(const Rect& rScreenAvailable, bool bLoad);  // fades out where nobody looks
    void SetOnClick(Callback tapped);
    void SetTouch(bool bEnable);

    // Looks like the first or second of the players whom the server lets stand in the town.
    void SetShowPlayerNpc(int which);

    // --- What it shows besides the person (RoleMarks.cpp)
    void AdjRoleNamePos() override;
    void SetUpGuildName();
    void SetPlayerTitle(int aIdx = 0);        // of its player; 1 and 2: of those who stand in the town
    void SetPKSign(const std::string& text);  // empty for none
    void SetWaittingPKMsg(bool bIsWaittingPK);
    void SetVenderPicActive(bool bActive, const std::string& VenderName);
    void SetFishingRodActive(bool bActive);
    void UpdVacuumShow(bool bShow);  // the tool of someone who gathers
    void CreateAndShowAutoGatherEffect(bool bActive);
    bool IsShowFightSmoke() const { return m_bIsShowSmoke; }
    void SetShowSmoke(bool bShow);  // in the place of the body

    virtual void RefreshVIP();       // the number beside the name
    virtual void RefreshVIPLight();  // the circle on the ground; none while the local player fights
    void CloseVIPLight();
    void AfterFightRefreshVIP();
    void VIPLightOnRiding(Ref<SceneObject> parent);
    void VIPLightRideReset() { VIPLightOnRiding(&Object()); }

protected:
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;
    void Show() override;
    void AfterAtlasDownloadDo(Ref<Sprite> sprite, E_TemplateUseType eType) override;
    void Walk(Vec2 goal, float seconds) override;
    void OnMoved() override;
    float NameLift() override;
    virtual bool ShowsItemAni() const { return true; }
    void SetOrFetchAtlas(E_PlayerShowPart part, Ref<Atlas> atlas, int picture, std::string_view colors);
    void SetHue(E_PlayerShowPart part, uint32_t shift) { Part(part).hue = shift; }  // of its next atlas

private:
    struct Layer {
        Ref<Sprite> sprite;
        Ref<Atlas> own;         // the copy in colours of its own
        int item = 0;           // that it shows
        uint32_t hue = 0;       // in the place of the item's
        uint16_t animated = 0;  // the item whose glow it may have
        bool shown = true;
    };
    enum class Wears { All, Nothing, BodyOnly };

    Layer& Part(E_PlayerShowPart part);
    Ref<CSpriteAnimationGroup> Animations();
    void SetAtlas(E_PlayerShowPart part, Ref<Atlas> atlas);
    void Paint(E_PlayerShowPart part);
    void Dye(E_PlayerShowPart part, E_ColorRegion region, std::string_view digits);
    bool MakeOwn(Layer& layer);
    void DropOwn(Layer& layer);
    void SetItemAni(Layer& layer, uint16_t item);
    void PlaceBody();
    void Undress(E_Pose pose);
    void ChooseLayers();
    bool Shows(E_PlayerShowPart part);
    bool IsLocalPlayer() const;
    bool DoFollowTarget();  // true when it moves
    std::optional<Vec2> PlaceBesideLeader() const;
    void DoUpdateAsyncCollider();
    void PlaceAutoGatherEffect();
    void SetHeadText(const std::string& name, const std::string& text);
    void ShowTitlePicture(uint8_t title);
    void DoSendLookVender();

    Ref<CBasePlayer> m_cPlayerSource;
    std::array<Layer, 8> m_layers;
    std::optional<rPallet> m_colors;
    uint8_t m_Sex = 1, m_byForceStep = kNoStep;
    uint16_t m_wBodyOffID = 0;
    bool m_isHidden = false;  // also while the picture for it is on the way
    Wears m_wears = Wears::All;

    Ref<SceneObject> m_FollowThisObj;
    E_FollowType m_FollowType{};
    FollowTrail m_FollowTargetPos;
    int TestY = 0;  // a template may lift the place for taps
    bool m_bIsShowSmoke = false;
    Ref<CVIPNumberShow> m_VIPShow;
    Ref<SceneObject> m_VIPLightObj;
};

#pragma once
// What the list of characters and the first message about a player tell: who it is, what it looks like and
// wears, and where it stands.
#include <array>
#include <string>

#include "client/base/types/CBaseClientObj.h"
#include "client/base/types/E_CareerType.h"
#include "client/base/types/GivenName.h"
#include "client/base/types/rPallet.h"

class CRoleAction;
class TEquip;

class CPlayerInfo : public CBaseClientObj {
public:
    int ID() const { return m_iID; }
    virtual void SetID(int id) { m_iID = id; }
    int MaxHp() const { return m_iMaxHp; }
    virtual void SetMaxHp(int value) { m_iMaxHp = value; }
    int MaxSp() const { return m_iMaxSp; }
    virtual void SetMaxSp(int value) { m_iMaxSp = value; }
    uint16_t SceneNum() const { return m_wSceneNum; }
    virtual void SetSceneNum(uint16_t scene) { m_wSceneNum = scene; }
    uint8_t Lv() const { return m_byLv; }
    void SetLv(uint8_t level) { m_byLv = level; }
    int Gold() const { return m_iGold; }
    virtual void SetGold(int gold) { m_iGold = gold; }
    uint8_t Direction() const { return m_byDirection; }  // E_Face
    virtual void SetDirection(uint8_t direction) { m_byDirection = direction; }
    // The figure that shows this player; there may be none.
    Ref<CRoleAction> Role() const { return m_cRoleMono; }
    virtual void SetRole(Ref<CRoleAction> figure) { m_cRoleMono = figure; }

    void SetColors(int patt1, int patt2);  // as the server knows them

    GivenName Name;
    uint8_t Degree = 0;  // how often reborn
    E_CareerType Job{};
    uint8_t Element = 0;
    int32_t Hp = 0, Sp = 0, Exp = 0;

    uint8_t Sex = 0;  // gRoleConst::RoleSex; see CBasePlayer::OwnSex
    uint8_t Face = 0, HeadStyle = 0, BodyStyle = 0;
    int32_t Patt1 = 444444444, Patt2 = 444444444;  // the colours as the server knows them
    rPallet PlayerPallet;
    std::array<Ref<TEquip>, 7> Equip;  // by gRoleConst::EquipSlot; 0 stays empty

    uint16_t DestX = 0, DestY = 0;  // on the map, y downwards
    uint16_t DataSceneNum = 0;      // the scene whose map is shown
    uint8_t NowFloorIdx = 0;

    uint16_t Int = 0, Stg = 0, Con = 0, Agi = 0, Wis = 0;
    uint16_t SpringHp = 0, SpringSp = 0;  // what a hot spring adds

    uint8_t PlayerTitle = 0;
    std::string PlayerTitleData;

protected:
    void OnCreate() override;
    void OnDestroy() override;

    int32_t m_iID = 0, m_iMaxHp = 0, m_iMaxSp = 0, m_iGold = 0;
    uint16_t m_wSceneNum = 0;
    uint8_t m_byLv = 0, m_byDirection = 4;  // towards the viewer
    Ref<CRoleAction> m_cRoleMono;
};

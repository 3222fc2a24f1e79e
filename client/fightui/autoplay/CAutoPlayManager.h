#pragma once
// Automatic play: the character's settings, starting and stopping, and coming back after the line was lost.
// Between fights it eats, walks, sells and goes home (AutoChores.cpp); in fights AutoFight.h chooses. While
// it doesn't work it gets no frames. See docs/autoplay.md.
#include <bitset>

#include "client/base/app/CBaseManage.h"
#include "client/fightui/autoplay/AutoPlaySettings.h"
#include "client/items/SlotLock.h"
#include "client/login/RAutoLoginInfo.h"
#include "engine/core/Math.h"

class PacketReader;
enum class E_AdvSettingKind;

class CAutoPlayManager final : public CBaseManage {
public:
    // --- Settings. They are stored when the player starts the work.
    AutoPlaySettings settings;
    void Load();  // those of the character who is played, unless they are there already
    const rAdvSettingInfo& GetAdvSettingInfo(E_AdvSettingKind kind) const;
    void SetAdvSettingInfo(E_AdvSettingKind kind, const rAdvSettingInfo& rules);  // and puts them in force
    E_AdvSettingKind RulesInForce(bool ofPet) const;

    // --- Working
    static bool Works(E_AutoFlags with = E_AutoFlags::None);  // and has that switch on
    void UseTool(int slot);  // the item of the bag by which it is opened; it is held during the work
    void DoStartWork();
    void DoStopWork(bool bSendGS);
    void EnterMap();  // ends the walking

    // --- What it is told
    static void EatAnswered();  // life or spirit has changed
    void CountDeath(bool ofPet) { ++(ofPet ? m_work.m_iDiedCount_Npc : m_work.m_iDiedCount_Player); }
    void OnFightOverDo();
    void RevServerFlag(PacketReader&);
    static void RevRepairEquip(PacketReader& in);

    // --- Logging in again
    bool m_bIsRelogin = false;  // the login screen is to log in again
    int m_byReloginCount = 0;   // how often it has tried
    RAutoLoginInfo m_rLogin;    // as whom
    void ClearReloginSetting();
    void DelayDoStartAutoPlayWork();  // the game has been entered: goes on, if that is why

    void OnFrame() override;

private:
    using Slots = std::bitset<AutoPlaySettings::kLastSlot + 1>;
    // What begins anew with each start.
    struct Work {
        double bitAt = 0, eatAnswerUntil = 0, digestsUntil = 0, nextWalk = 0;
        struct Bite {
            int slot = 0, before = 0;
            E_StateCheckKind kind{};
            bool operator==(const Bite&) const = default;
        } lastBite;
        Slots uselessToPlayer, uselessToPet;  // food, until the next fight
        int m_iDiedCount_Player = 0, m_iDiedCount_Npc = 0;
        bool m_bFisSendAutoGoBack = false, hasSortedBag = false;
    };

    void OnCreate() override { SetEnabled(false); }
    void ResetOnLogout() override;
    void SetIsWorking(bool working);
    void Save() const;
    void Begin();
    void DoStartAutoPlayWork();
    void StopWalking();  // and opens the player to challenges again, if walking had closed that
    void DoClosePKStatus();
    void RecoverPKStatus();

    void UpdateAutoEat();
    int FindFoodIdx(bool forLife, const Slots& useless, bool (*counts)(int slot)) const;
    void UpdateAutoReturn_DieCnt();
    void DoSedReturn(int why);
    void UpdateBee();
    void UpdateThrow() const;
    void UpdateDispose() const;

    int m_owner = 0;  // the character; it outlasts a logout, as do the next three
    uint8_t curPlayerSetupNum = 1, curPetSetupNum = 1;
    int m_iAutoPlayThingIndex = 0;
    bool m_isLoaded = false, m_bIsWorking = false;
    SlotLock m_tool{gLockConst::SelectedKind_AutoPlay};
    Work m_work;

    size_t BeeWalkIndex = 0;  // in gConst::BeePath
    Vec2 mBeeMapPos;          // around which it walks
    uint16_t m_beeScene = 0;
    bool m_hasWalked = false;  // when the line was lost
};

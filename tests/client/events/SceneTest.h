/*
 * Builds a small map around the player for tests of events and NPCs. The constructor loads a few
 * kinds of NPC and items and fills the slots of events in the shared scene; a test then adds its
 * NPCs, and Enter writes that scene into an archive, loads it and builds the map from it. Whatever
 * goes into the scene must therefore be there before Enter. The static helpers look at the living
 * map and so make sense only afterwards.
 */
#pragma once
// The player on an open map at 500,500, with the events that a test puts into `scene` before Enter.
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/events/CEveDataManager.h"
#include "client/chars/Cplayer.h"
#include "client/chars/TMapNpc.h"
#include "client/events/CEventManage.h"
#include "client/events/NowScene.h"
#include "client/map/CMap.h"
#include "client/map/COneGroundData.h"
#include "tests/client/fixtures/GameTest.h"

class SceneTest : public GameTest {
protected:
    enum { kVillager = 11, kChest, kGiant };
    enum : uint8_t { kOnTap = 1, kOnTouch, kOnEnter };  // slots of events

    SceneTest() {
        Load(DataMgrs::NpcData, {COneNpcData{.Name = TableText("Ann"), .Kind = 4, .ID = kVillager},
                                 {.Kind = 6, .ID = kChest},
                                 {.ID = kGiant, .GRole = 9, .VisibleKind = 50, .NpcKind = 3, .SizeKind = 1}});
        Load(DataMgrs::ItemData, {COneItemData{.Name = TableText("tea"), .ID = 5}, {.ID = 6}});
        scene.EveAry = {{kOnTap, {1}}, {kOnTouch, {2}}, {kOnEnter, {4}}};
    }

    // Indices count from 1 in the order of adding and are the ones that Figure, PlaceOf and the
    // messages use. The returned entry may be changed further until Enter.
    TRe_Npc& AddNpc(int x, int y, std::vector<uint8_t> events = {kOnTap}, int id = kVillager) {
        return scene.NpcAry[scene.NpcAry.size() + 1] = {{.Left = x, .Top = y, .EveNoAry = events}, id};
    }
    void Enter() {
        DataMgrs::EveData->Load(EventArchive::Write({{{101}, scene}}, 1));
        Me()->DestX = Me()->DestY = 500;
        const auto ground = std::make_shared<COneGroundData>();
        ground->mMapWidth = ground->mMapHeight = 2000;
        ground->arybyTempBlock = BlockGrid(100, 100);
        const auto map = Resources::Make("Prefabs/Map", QZ::GameRootObj())->Add<CMap>();
        map->DoCompleteMapDataLoad(ground);
        map->MainEveScenePrepare();
        Events()->LoadEvent();
        map->LoadSceneGround(101);
        // Two frames for the map to settle; then the messages sent on entering are dropped, so a
        // test sees only its own.
        Step(2);
        Sent();
    }

    static Ref<CEventManage> Events() { return Manager<CEventManage>(); }
    static Ref<CNpcAction> Figure(int index) { return NowScene::MapNpc(index)->CurrentShowObj(); }
    static TPoint PlaceOf(int index) { return NowScene::MapNpc(index)->MapXY(); }
    static void PutPlayer(float x, float y) { Me()->Role()->SetPosition(x, y); }

    TRE_Scene scene;
};

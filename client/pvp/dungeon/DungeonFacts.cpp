/*
 * Fills one set of labels from the scene table and the mark table, in one of two manners: for a
 * dungeon that has been opened, with its member count, or for a bare template. Both manners write
 * through one helper, which looks at the scene's ID and puts in empty text when the table has no
 * such scene.
 */
#include "client/pvp/dungeon/DungeonFacts.h"

#include "client/base/data/CMarkDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/Times.h"
#include "client/base/types/gString.h"
#include "client/social/PlayerRow.h"

using gString::STR;

static constexpr int kNoLimit = 20001, kNo = 30003, kMinutes = 49154, kYes = 1300330;

void ShowDungeonFacts(Ref<SceneObject> facts, uint16_t number, std::optional<int> members) {
    const auto& scene = DataMgrs::SceneData->FindOne(number);
    // The texts are worked out before this check, so they have to cope with the empty record as
    // well.
    const auto show = [&](const char* label, std::string text) {
        SetRowText(facts, label, scene.ID ? std::move(text) : "");
    };
    // The scene names the mark with the bit; the one before it has the texts.
    const auto& mission = DataMgrs::MarkData->FindOne(scene.DupMark ? scene.DupMark - 1 : 0);
    const std::string place = scene.Name, level = std::to_string(scene.DupLimitLv);
    // This asks whether a count was given, not what it is: 0 members still takes this branch.
    if (members) {
        show("Label_Dunname", scene.DupMark ? std::string(mission.Name) : place);
        // With 3 members and an IsDupMis of 5 this reads 3/5, where a template shows just 5.
        show("Label_People", Format("{0:D}/{1:D}", *members, scene.IsDupMis));
        show("Label_Level", scene.DupLimitLv ? level : STR(kNoLimit));
        show("Label_Guild", STR(scene.IsOrg ? kYes : kNoLimit));
        show("Label_Time",
             scene.DupLimitTime ? g_Func::GetTrainRemainTimeMsg(scene.DupLimitTime) : STR(kNoLimit));
        show("Label_Description", scene.DupMark ? mission.GetStepDesc(1) : place);
    } else {
        show("Label_Dunname", place);
        show("Label_People", std::to_string(scene.IsDupMis));
        show("Label_Level", level);
        show("Label_Guild", STR(scene.IsOrg == 1 ? kYes : kNo));
        show("Label_Time", std::to_string(scene.DupLimitTime) + STR(kMinutes));
        show("Label_Description", scene.DupMark ? mission.GetStepDesc(1) : "");
    }
}

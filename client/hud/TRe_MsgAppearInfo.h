#pragma once
// One message of the dialogue box, with what the player can answer.
#include <string>
#include <vector>

#include "client/base/types/rMsgExtraOut.h"
#include "client/base/ui/Question.h"
#include "engine/core/Callback.h"

// Who speaks: a person or a player of the map. Anything else shows no face.
struct RTalkHumInfo {
    Ref<Tracked> oHumSrc;
    bool bIsShowFace = false;  // a portrait rather than the figure as it stands on the map
};

class Atlas;

struct TRe_MsgAppearInfo {
    static constexpr float C_UndefinedTime = -1;

    int id = 0;           // by which it can be withdrawn
    int stage = 0;        // what has covered the map since it came: 1 a cut-scene, 2 a fight
    std::string message;  // with its marks replaced
    rMsgExtraOut Extra;
    RTalkHumInfo FHumInfo;
    float FAppearTime = C_UndefinedTime;  // seconds left of a message that closes by itself

    Callback FClickScreen;  // a tap on the box
    Callback FClickOK, FClickCancel, FClickClose;
    Callback FClickPrePage, FClickNextPage;
    Action<int> FClickSelection;  // with the place of the choice, from 0
    std::vector<std::string> FSelectionList;

    Subject about;  // the message goes, without any answer, once this no longer holds

    // Of its buttons, in place of the usual ones: names without "-01" … "-03".
    struct Pictures {
        Ref<Atlas> atlas;
        std::string ok, cancel, close;
    } pictures;

    bool CanBeAnswered() const {
        return !FSelectionList.empty() || FClickScreen || FClickOK || FClickCancel || FClickClose ||
               FClickPrePage || FClickNextPage;
    }
    bool IsTimerMsg() const { return FAppearTime >= 0 && !CanBeAnswered(); }
};

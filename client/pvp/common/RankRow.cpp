/*
 * Fills the rows of a ranking. LookOf turns a T_OnePkRankStr into the PlayerLook that ShowRankRow
 * takes; ShowRankRow draws the player and leaves place, medal, score and the own mark to ShowRank,
 * which also works alone.
 */
#include "client/pvp/common/RankRow.h"

#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/T_OnePkRankStr.h"
#include "engine/draw/Sprite.h"

PlayerLook LookOf(const T_OnePkRankStr& line) {
    constexpr uint8_t kNoElement = 255;
    PlayerLook look{.name = line.Name,
                    .level = line.Lv,
                    .sex = line.Sex,
                    .head = line.HeadStyle,
                    .element = kNoElement,
                    .job = static_cast<E_CareerType>(line.Job)};
    look.colors.SeparatePatt(line.Pall1, 1);
    look.colors.SeparatePatt(line.Pall5, 5);
    return look;
}

void ShowRank(Ref<SceneObject> row, int place, std::string score, bool own) {
    constexpr int kMedals = 3;
    const bool hasMedal = place >= 1 && place <= kMedals;
    // Set both ways, so that a row which had a medal loses it when it is filled with place 4.
    ShowRowPart(row, "Medal", hasMedal);
    // Place 2 gives "Medal_02"; for places without a medal the hidden sprite keeps its old
    // picture.
    if (hasMedal)
        g_Func::SetspriteNameAndNoSnap(g_Func::GetChildComponent<Sprite>(row, "Medal"),
                                       Format("Medal_{0:D2}", place));
    SetRowText(row, "Label_RankNumber", std::to_string(place));
    SetRowText(row, "Label_Score", std::move(score));
    ShowRowPart(row, "Own", own);
}

void ShowRankRow(Ref<SceneObject> row, int place, const PlayerLook& look, std::string score, bool own) {
    ShowPlayerRow(row, look);
    ShowRank(row, place, std::move(score), own);
}

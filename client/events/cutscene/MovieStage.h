#pragma once
// The stage of one cut-scene, on the object "Movie_Map". MovieStage.cpp builds it and knows who plays whom;
// MovieTimeline.cpp runs it from point to point.
#include "client/base/data/events/CutsceneScript.h"
#include "client/base/types/rPallet.h"
#include "engine/core/Component.h"

class CBaseClientObj;
class CBasePlayer;
class CBaseRoleAction;
class CMap;
class Panel;
class Sprite;

class MovieStage final : public Component {
public:
    void ReadMovie(CutsceneScript script);  // throws when a template is missing
    void TakeAtlases();                     // those that have come meanwhile
    bool Play();                            // one frame; false once the last point has passed
    void Strike();                          // takes back what it has changed outside itself

private:
    struct Actor : StageMover {
        CTft_Role role;
        Ref<CBaseRoleAction> figure;  // may be empty
        int lowered = 0;              // large figures stand lower
        int direction = 0, pose = 0;
        std::pair<int, int> shown{-1, -1};  // the direction and pose that the figure has got

        Ref<Sprite> bath;  // in the place of a figure
        int bathAtlas = 0;
        rPallet colors;
        Ref<Tracked> ownAtlas;
    };
    struct Picture : StageMover {
        CTft_Picture data;
        Ref<Panel> panel;
        Ref<Sprite> sprite;
        std::string light;  // empty for other pictures
        int pic_step = 1;
        double OverTime = 0;  // when its frame began
    };

    // --- MovieStage.cpp
    Ref<SceneObject> Part(std::string_view name);
    void AddActor(CTft_Role role, bool isPlayer);
    Ref<CBaseRoleAction> PlayerFigure(Ref<CBasePlayer> player, const std::string& name);
    Ref<CBaseRoleAction> NpcFigure(int npc, const std::string& name);
    void CastBathers();
    void AddPicture(CTft_Picture data);
    void SetBackground();
    void SetCGAtlas();
    Ref<CBaseClientObj> Speaker(int NID);

    // --- MovieTimeline.cpp
    void InfoUpdate();
    bool Move(Actor& actor);
    void NextWaypoint(Actor& actor, int step);
    void NextPoint();
    void BeginEffects();
    void Shake(uint8_t code);
    bool ShowNextTalk();
    void WaitForTalk();
    bool Animate(Picture& picture);  // true when a round is over
    void MovieObjShow();
    void ShowPicture(Picture& picture);
    void SceneEffectShow();
    void PlaceCamera(TPoint middle);
    const CutscenePoint& Point() const;

    CutsceneScript m_script;
    std::vector<Actor> m_actors;
    std::vector<Picture> m_pictures;
    StageMover m_view;
    CTft_Ground::Kind m_background{};
    Ref<CMap> m_cMyMap;
    Ref<Sprite> m_ColorEffect, m_CG;
    Vec3 m_v3OrigCamPos, V_OriFormPos;
    bool isShowBath = false;

    int now_point = 0;
    std::optional<double> m_pointBegan;
    size_t m_nextTalk = 0;  // those of this point before it have been said
    bool IsTalking = false;
    int m_box = 0;  // the message in the dialogue box
    double m_talkEnds = 0;
    Ref<CBaseClientObj> m_speaker;

    uint8_t SceneEffect = 0;
    bool IsShowBG = true;
    TPoint m_quake;
    int QuakeStep = 0, QuakeInterval = 0;
    double m_quakedAt = 0;
};

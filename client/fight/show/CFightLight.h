#pragma once
// One effect of a motion: the frames of an atlas, or the particles that the table of lights names for it. It
// waits for its step or time, plays, and may fly to the second point of its path. Its object shows only then.
#include <string>
#include <vector>

#include "client/base/data/CH_TMotionInfo_RunTime.h"
#include "engine/core/SceneObject.h"

class COnceAttackMng;
class Sprite;

class CFightLight final : public Component {
public:
    using Data = CH_TMotionInfo_RunTime::Light;

    // That of a status hangs on the figure, and never stops by itself.
    void SetLight(Ref<COnceAttackMng> owner, const Data& data, TPoint shift, bool ofStatus);
    void DoUpdate(int byMotionCount);
    void DoClear();
    void StatusLightReset();
    int GetLightID() const { return m_data.LightID; }  // 0 while it is idle

    static std::string GetLightName(int iID, E_LightPicDirKind eKind);  // "S12F"

    // --- Each picture is fetched once for all that wait for it.
    static void OnSuccDownloadDo(const std::string& file);
    static void OnFailDownloadDo(const std::string& file);  // its next use tries again
    static void ClearFightLightStream();                    // lets all go, unless there is a fight

private:
    enum class E_LightPlayStatus { MotionStart, LightStart, LightStop };

    void LoadPicture();
    void RegisterOneDownload(const std::string& file, bool effect);
    void Start();
    void ShowSpeedLine() const;
    void Travel();
    void UpdateNext();
    void ShowStep(bool advance);
    void Stop();
    bool InOrder() const { return m_data.LightEnded > m_data.LightStart; }

    Ref<COnceAttackMng> m_cMgr;
    Ref<Sprite> m_cMainSprite;
    Ref<SceneObject> m_3DPrefab;
    Data m_data;
    std::vector<Vec2> LightPath;  // where its points lie
    std::string m_strFileName;
    bool FLRNeedRotate = false, IsStatusLight = false;

    E_LightPlayStatus m_ePlayStatus = E_LightPlayStatus::LightStop;
    double ChangeOldTime = 0;  // of its frame
    int currPicCount = 0, currPlayCount = 0;
};

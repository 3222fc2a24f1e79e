#pragma once
// Replays: records the fights for which the server asks, keeps the last twenty in a file for each character,
// and plays one by handing its messages to the fight manager at the pace at which they came.
#include <optional>
#include <string>

#include "client/base/app/CBaseManage.h"
#include "client/fight/replay/CFightReviewData.h"

class CFightReviewManage final : public CBaseManage {
public:
    // --- Recording. A recording that gets no message leaves no trace.
    void StartRecording();  // the server asks for it; nothing is recorded while twenty are kept
    bool IsRecording() const { return m_recording.has_value(); }
    void AddFightReviewData(const PacketText& message);  // whole; passed over unless IsRecording()
    // The fight has left the screen: ends the recording or the replay, and tells the server.
    void EndFight();

    // --- The list, from 1: first those that are kept, then the others, each the newest first.
    int GetCount() const { return static_cast<int>(m_FightReviewDatas.size()); }
    const CFightReviewData* GetData(int index) const;
    void ChangeSaveStatus(bool keep, int index);
    void LoadSave();  // once after each login

    // --- Playing
    bool DoPlayFightReview(int index);  // tells the player why not
    bool IsPlayReview() const { return m_bIsPlayReview; }

private:
    void ResetOnLogout() override;
    void OnQuit() override { CloseRecording(); }
    void CloseRecording();
    void Save() const;
    void SetPlayReview(bool plays);
    void PlayFightReivew();

    std::vector<CFightReviewData> m_FightReviewDatas;
    std::string m_SavePath;  // empty until the list has been read

    std::optional<CFightReviewData> m_recording;
    size_t m_recordedBytes = 0;  // also of what it had no room for
    double RevPacketTime = 0;    // of its last message

    std::vector<rPacketInfo> m_playing;
    size_t m_iPacketIndex = 0;  // the next one
    bool m_bIsPlayReview = false;
};

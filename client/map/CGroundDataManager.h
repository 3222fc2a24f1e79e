#pragma once
// Fetches and reads map files: the one of the scene that the player is about to enter, which it holds until
// that scene's map takes it, and that of a cut-scene. Neither gets in the way of the other.
#include <memory>

#include "client/base/app/CBaseManage.h"

class CMap;
class COneDownloadRec;
struct COneGroundData;

class CGroundDataManager final : public CBaseManage {
public:
    // With a handler the ground goes to that map; without one it is the need `MapData` of the player's change
    // of scenes. False when the file can't be asked for.
    bool PrepareNextGround(int scene, Ref<CMap> handler = nullptr);
    std::shared_ptr<COneGroundData> TakePreparedGround() { return std::move(m_prepared); }

    void OnCompleteDownloadDo(const COneDownloadRec& record);
    void OnFailedDownloadDo(const COneDownloadRec& record);
    void DoClear();  // forgets what was asked for

private:
    void ResetOnLogout() override { DoClear(); }
    void Ask(int& asked, int scene);
    void Deliver(const std::string& file, const std::optional<std::vector<uint8_t>>& bytes);
    void ShowWaiting();

    int m_iNextGroundNum = 0, m_movieGroundNum = 0;  // scenes whose files are on their way
    Ref<CMap> m_cMapDataHandler;
    std::shared_ptr<COneGroundData> m_prepared;
};

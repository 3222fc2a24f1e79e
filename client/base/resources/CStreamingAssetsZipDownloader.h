#pragma once
// Offers to fetch a large part of the server's bundles at once, in a few numbered archives, and unpacks them.
// The download manager then needs no server for what came with them.
#include <memory>
#include <stop_token>
#include <string_view>

#include "engine/core/Component.h"

class WebRequest;

class CStreamingAssetsZipDownloader final : public Component {
public:
    bool DownloadFinished() const { return m_finished; }  // or declined, or not to be had

    // The version of the set of archives, and how many there are.
    void DownloadVisionTxTFiles(std::string_view text);
    void DownloadTxTFiles(std::string_view text);
    void GiveUp();

private:
    void OnStart() override;
    void OnDestroy() override { m_leaving.request_stop(); }
    void LookAgain(int from, int count);
    Routine AskPlayer(int from, int count);
    void Confirm(int from, int count);
    void AskToRetry(int from, int count);
    Routine DownloadFiles(int from, int count);

    std::shared_ptr<WebRequest> m_brokenOff;  // holds what has come of the next archive
    uint64_t m_agreed = 0;                    // bytes that may still be fetched, as the player knows
    uint64_t m_room = 0;                      // bytes that they may still put on the disk
    std::stop_source m_leaving;
    bool m_finished = false;
};

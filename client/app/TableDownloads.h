/*
 * Fills in the DataSource interface with downloads, so that the table code needs no knowledge of
 * them.
 */
#pragma once
// Brings the data tables from the download server.
#include "client/data/DataSource.h"

// The overrides are private: callers reach them through a DataSource.
class TableDownloads final : public DataSource {
    bool FetchTable(const std::string& file, int useKind) override;
    bool FetchText(const std::string& file, E_TextKind kind) override;
    void Forget(const std::string& file) override;
    void ShowWaiting(Ref<CDataBehaviour> table, bool waits) override;
    void AskToRetry(Callback confirmed) override;
    bool ArchivesReady() override;
};

#pragma once
// What the data tables need of the program around them: files to be fetched from the server's folder "Data/",
// and a way to tell the player. Tests hand over plain files.
#include <string>

#include "client/boot/DownloadKinds.h"
#include "engine/core/Callback.h"

class CDataBehaviour;

class DataSource {
public:
    virtual ~DataSource() = default;

    // Starts to fetch a packed table or a text. False when it can't. DataMgrs is told when it has arrived or
    // failed.
    virtual bool FetchTable(const std::string& file, int useKind) = 0;
    virtual bool FetchText(const std::string& file, E_TextKind kind) = 0;
    // The copy that was kept of a table is no good: the next fetch asks the server.
    virtual void Forget(const std::string& file) = 0;

    virtual void ShowWaiting(Ref<CDataBehaviour> table, bool waits) = 0;
    virtual void AskToRetry(Callback confirmed) = 0;
    virtual bool ArchivesReady() = 0;  // start-up needs them too
};

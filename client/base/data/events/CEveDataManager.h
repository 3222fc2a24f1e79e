#pragma once
// The event archive as one of the data tables, DataMgrs::EveData.
#include "client/base/data/CDataBehaviour.h"
#include "client/base/data/events/EventArchive.h"

class CEveDataManager final : public CDataBehaviour, public EventArchive {
public:
    std::string DataFileName() const override { return "Eve.emg"; }
    size_t Count() const override { return EveMrgList().size(); }

private:
    bool LoadDataFromBytes(Bytes file) override { return LoadMergeList(std::move(file)); }
};

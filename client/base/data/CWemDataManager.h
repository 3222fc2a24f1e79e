#pragma once
// The decorations of the maps, by their numbers as text. The table keeps its file and reads a decoration when
// the map asks for it.
#include <unordered_map>

#include "client/base/data/CDataBehaviour.h"
#include "client/base/data/ROneWemData.h"

class CWemDataManager final : public CDataBehaviour {
public:
    std::string DataFileName() const override { return "Wem.MMG"; }
    size_t Count() const override { return dicWmg.size(); }

    // Nothing for a decoration that the file doesn't list.
    std::optional<ROneWemData> Find(const std::string& element) const;

private:
    bool LoadDataFromBytes(Bytes file) override;

    Bytes FDataBytes;
    std::unordered_map<std::string, std::span<const uint8_t>> dicWmg;  // the part of it that describes each
};

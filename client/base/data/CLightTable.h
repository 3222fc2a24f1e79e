#pragma once
// The pictures of which the lights of cut-scenes are made. It ships with the program.
#include <unordered_map>

#include "client/base/data/CDataBehaviour_Text.h"

struct rLightInfo {
    std::string Name;
    uint8_t Type = 0;
    uint8_t Num = 0;  // of the pictures
    uint16_t Width = 0, Height = 0;
};

class CLightTable final : public CDataBehaviour_Text {
public:
    CLightTable() : CDataBehaviour_Text(BadLines::Fail, Comments::AtSlashes) {}
    std::string DataFileName() const override { return "LightTable"; }
    size_t Count() const override { return m_Dic_LightTable.size(); }

    const rLightInfo& GetOneLightInfo(const std::string& name) const;  // without a name when there is none

private:
    void Clear() override;
    void ReadLine(std::string_view line) override;

    std::unordered_map<std::string, rLightInfo> m_Dic_LightTable;
    rLightInfo m_last;  // while the file is read
};

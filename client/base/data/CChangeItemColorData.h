#pragma once
// The tint of worn equipment, by item and by the picture that is drawn for it.
#include <map>

#include "client/base/data/CDataBehaviour_Text.h"
#include "engine/core/Math.h"

class CChangeItemColorData final : public CDataBehaviour_Text {
public:
    CChangeItemColorData() : CDataBehaviour_Text(BadLines::Fail, Comments::AtSlashes) {}
    std::string DataFileName() const override { return "ChangeItemColor"; }
    size_t Count() const override { return m_colors.size(); }

    Color Find(uint16_t item, uint16_t picture) const;  // white when there is none

private:
    void Clear() override { m_colors.clear(); }
    void ReadLine(std::string_view line) override;

    std::map<std::pair<uint16_t, uint16_t>, Color> m_colors;
};

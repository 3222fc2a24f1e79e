#pragma once
// The items that bring an animation of their own when they are worn.
#include <unordered_set>

#include "client/base/data/CDataBehaviour_Text.h"

class CItemAniData final : public CDataBehaviour_Text {
public:
    CItemAniData() : CDataBehaviour_Text(BadLines::Fail, Comments::AtSlashes) {}
    std::string DataFileName() const override { return "ItemAni"; }
    size_t Count() const override { return m_items.size(); }

    bool IsAniItem(uint16_t item) const { return m_items.contains(item); }

private:
    void Clear() override { m_items.clear(); }
    void ReadLine(std::string_view line) override;

    std::unordered_set<uint16_t> m_items;
};

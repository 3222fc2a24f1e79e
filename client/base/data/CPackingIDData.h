/*
 * Keeps a set of item numbers, filled line by line from a text table, so that asking whether an
 * item packs others is one lookup.
 */
#pragma once
// The items in which others are packed.
#include <unordered_set>

#include "client/base/data/CDataBehaviour_Text.h"

class CPackingIDData final : public CDataBehaviour_Text {
public:
    CPackingIDData() : CDataBehaviour_Text(BadLines::GoOn, Comments::AtSlashes) {}
    std::string DataFileName() const override { return "PackageItemID"; }
    size_t Count() const override { return m_items.size(); }

    bool IsPackingID(uint16_t item) const { return m_items.contains(item); }

private:
    void Clear() override { m_items.clear(); }
    void ReadLine(std::string_view line) override;

    std::unordered_set<uint16_t> m_items;
};

#pragma once
// The coefficients of the game's formulas: the last record of the file is in force.
#include "client/base/data/CDataBehaviour_Bytes.h"
#include "client/base/data/COneFormulaData.h"

class CFormulaDataManager final : public CDataBehaviour_Bytes<COneFormulaData> {
public:
    const COneFormulaData& Current() const { return m_current; }
    size_t Count() const override { return 1; }

private:
    void HandleAddOne(const COneFormulaData& record) override { m_current = record; }

    COneFormulaData m_current{};
};

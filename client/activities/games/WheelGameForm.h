#pragma once
// A paid mini-game of three wheels, which stop on the pictures that the server names, and a list of up to ten
// prizes: the slot machines and the three rolls.
#include <vector>

#include "client/activities/games/SeriesGameForm.h"

class PacketReader;

class WheelGameForm : public SeriesGameForm {
public:
    static constexpr size_t kWheels = 3, kPrizeCells = 10;

    void RevPrizeList(PacketReader& in);
    uint16_t GetPrizeID(size_t position) const;  // from 1; 0 outside the list
    void ForgetAccount() override;

protected:
    static constexpr int kBagIsFull = 30038;
    static constexpr uint8_t kAnyPicture = 0;  // in place of a target that the wheel doesn't have

    WheelGameForm(uint8_t kind, int nameText, int pictures)
        : SeriesGameForm(kind), m_nameText(nameText), m_pictures(pictures) {}

    // Sets the wheels going, once the last play has been ended. `gap` bytes lie before the quantity.
    void ReadResult(PacketReader& in, size_t gap = 0);
    virtual void StartWheels() = 0;
    bool IsRunning() const override { return m_turning; }
    bool StopsOn(size_t wheel, int picture) const;
    bool EndTurning();  // shows the prize; whether the series goes on
    void ShowPendingPrize() override;
    void Reset() override;

    // The paths hold "{}" for the number of the cell.
    void LinkPrizes(const char* cell, const char* name, E_PopInfoShowkind kind);
    void OnAppearDo() override;
    std::array<uint8_t, kWheels> m_targets{1, 1, 1};

private:
    std::string PriceInPoints(int64_t price) const override;
    std::string PriceInTokens() const override;
    void ShowPrizeList();

    const int m_nameText, m_pictures;
    std::vector<uint16_t> m_prizes;  // the first one shows in no cell
    uint8_t m_byItemIdx = 0, m_byQuant = 0;
    bool m_turning = false;
    std::array<Ref<CTCY_EquipImage>, kPrizeCells> m_cells;
    std::array<Ref<Label>, kPrizeCells> m_names;
};

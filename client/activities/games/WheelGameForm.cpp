/*
 * Plays a paid game on three wheels: ReadResult takes the server's targets and prize, StartWheels
 * of the derived form sets the wheels going, StopsOn tells where each may halt, and EndTurning
 * shows the prize and counts the play. m_turning marks a result whose prize has not been shown
 * yet. The prize arrives as an index into the list that RevPrizeList has filled.
 */
#include "client/activities/games/WheelGameForm.h"

#include <fmt/format.h>

#include "client/base/net/PacketReader.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/items/forms/CTCY_EquipImage.h"
#include "engine/text/Label.h"

using gString::STR;

constexpr std::array kInPoints{1400814, 1400816, 1400818}, kInTokens{1400815, 1400817, 1400819};
constexpr int kYouGot = 40049;

std::string WheelGameForm::PriceInPoints(int64_t price) const {
    return STR(kInPoints[CountChoice()], STR(m_nameText), price);
}

std::string WheelGameForm::PriceInTokens() const { return STR(kInTokens[CountChoice()], STR(m_nameText)); }

void WheelGameForm::Reset() {
    // Cleared without ShowPendingPrize, so a prize still waiting gets no notice after this.
    m_turning = false;
    EndSeries();
}

void WheelGameForm::ForgetAccount() {
    SeriesGameForm::ForgetAccount();
    m_prizes.clear();
}

void WheelGameForm::OnAppearDo() {
    ShowCount();
    ShowPrizeList();
}

// --- The list of prizes

void WheelGameForm::LinkPrizes(const char* cell, const char* name, E_PopInfoShowkind kind) {
    for (size_t i = 0; i < kPrizeCells; ++i) {
        m_cells[i] = LinkPrizeCell(fmt::format(fmt::runtime(cell), i + 1), kind, i < kPrizeCells / 2);
        m_names[i] = name ? Child<Label>(fmt::format(fmt::runtime(name), i + 1)) : nullptr;
    }
}

void WheelGameForm::RevPrizeList(PacketReader& in) {
    m_prizes.clear();
    for (int left = in.Read<uint8_t>(); left > 0 && !in.AtEnd(); --left)
        m_prizes.push_back(in.Read<uint16_t>());
    ShowPrizeList();
}

uint16_t WheelGameForm::GetPrizeID(size_t position) const {
    // Cell 1 shows m_prizes[1]. Entry 0 can still be won, since ShowPendingPrize accepts that
    // index, but it has no cell.
    return position > 0 && position < m_prizes.size() ? m_prizes[position] : 0;
}

void WheelGameForm::ShowPrizeList() {
    for (size_t i = 0; i < kPrizeCells; ++i) {
        const uint16_t item = GetPrizeID(i + 1);
        if (m_cells[i]) m_cells[i]->ShowItem(item);
        g_Func::SetLabelShow(m_names[i], item ? NameOf(item) : "");
    }
}

// --- A play

void WheelGameForm::ReadResult(PacketReader& in, size_t gap) {
    m_request.End();
    // The previous turn must end before m_byItemIdx and m_byQuant are overwritten, or its prize
    // would go unannounced and its play uncounted.
    if (m_turning) EndTurning();
    m_byItemIdx = in.Read<uint8_t>();
    for (uint8_t& target : m_targets) {
        target = in.Read<uint8_t>();
        if (target >= 1 && target <= m_pictures) continue;
        Log::Warning("games", "a wheel of game {} has no picture {}", Kind(), target);
        // StopsOn accepts whatever picture comes up for this value, so the wheel can still halt.
        target = kAnyPicture;
    }
    in.Skip(gap);
    m_byQuant = in.Read<uint8_t>();
    m_turning = true;
    if (Visible())
        StartWheels();
    else
        EndTurning();  // the player has left since he paid
}

bool WheelGameForm::StopsOn(size_t wheel, int picture) const {
    return m_targets[wheel] == picture || m_targets[wheel] == kAnyPicture;
}

bool WheelGameForm::EndTurning() {
    ShowPendingPrize();
    return EndPlay();
}

void WheelGameForm::ShowPendingPrize() {
    // Takes the mark away as it tests it, so a second call for the same turn shows nothing.
    if (!std::exchange(m_turning, false)) return;
    const uint16_t item = m_byItemIdx < m_prizes.size() ? m_prizes[m_byItemIdx] : 0;
    if (item && m_byQuant) ShowPrize(STR(kYouGot) + std::to_string(m_byQuant) + STR(kPieces) + NameOf(item));
}

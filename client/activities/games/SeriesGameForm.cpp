/*
 * Keeps the choice of one, five or ten plays and counts the paid ones down: OnPaid loads the
 * count, each EndPlay takes one off, and the last ends the series.
 */
#include "client/activities/games/SeriesGameForm.h"

constexpr std::array kCountButtons{"Btn_One", "Btn_Five", "Btn_Ten"};

void SeriesGameForm::LinkCountButtons(std::string unchosenPicture) {
    m_unchosenPicture = std::move(unchosenPicture);
    for (size_t i = 0; i < kCountButtons.size(); ++i)
        OnClick(kCountButtons[i], &SeriesGameForm::ChooseCount, i);
}

void SeriesGameForm::ShowCount() {
    for (size_t i = 0; i < kCountButtons.size(); ++i)
        if (const auto button = Child<Button>(kCountButtons[i]))
            button->SetNormalPicture(i == m_count ? "Btn_InCar2" : m_unchosenPicture);
}

void SeriesGameForm::ChooseCount(size_t choice) {
    if (IsBusy() || IsPaid()) return;
    m_count = choice;
    ShowCount();
}

void SeriesGameForm::OnPaid() {
    EndSeries();  // one that the server has refused may still wait
    m_playsLeft = Plays();
}

bool SeriesGameForm::EndPlay() {
    // Once BeginPlay has marked a series of five, this returns true four times and then false; a
    // single play is not marked and gives false at once.
    if (--m_playsLeft <= 0) EndSeries();
    return m_inSeries;
}

void SeriesGameForm::EndSeries() {
    m_playsLeft = 0;
    m_inSeries = false;
}

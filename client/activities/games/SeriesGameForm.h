#pragma once
// A paid mini-game in which one question pays for one, five or ten plays. The player starts the first; the
// others follow by themselves.
#include <array>

#include "client/activities/games/PaidGameForm.h"

class SeriesGameForm : public PaidGameForm {
public:
    void ForgetAccount() override { m_count = 0; }

protected:
    explicit SeriesGameForm(uint8_t kind) : PaidGameForm(kind, false) {}

    virtual bool IsRunning() const = 0;  // the toy moves towards a result
    virtual bool IsBusy() const { return IsRunning() || m_request.Waiting(); }
    bool AwaitsPlayer() const override { return m_playsLeft > 0 && !IsBusy(); }

    void LinkCountButtons(std::string unchosenPicture);
    void ShowCount();
    size_t CountChoice() const { return m_count; }  // 0 to 2
    int Plays() const override { return std::array{1, 5, 10}[m_count]; }

    void OnPaid() override;
    bool IsPaid() const { return m_playsLeft > 0; }
    int PlaysLeft() const { return m_playsLeft; }  // with the one that runs
    bool InSeries() const { return m_inSeries; }   // from its first request to the end of its last play
    void BeginPlay() { m_inSeries = Plays() > 1; }
    bool EndPlay();  // whether another one follows
    void EndSeries();

private:
    void ChooseCount(size_t choice);

    size_t m_count = 0;
    int m_playsLeft = 0;
    bool m_inSeries = false;
    std::string m_unchosenPicture;
};

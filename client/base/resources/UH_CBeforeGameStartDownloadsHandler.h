#pragma once
// Fetches what nobody can play without, step by step, while the login screen waits. What can't be had is
// asked for again when the player says so.
#include "engine/core/Component.h"

class COneDownloadRec;
enum class E_TextKind;

class UH_CBeforeGameStartDownloadsHandler final : public Component {
public:
    static bool IsComplete();  // all steps are done; the player may log in
    struct Amount {
        int done, all;
    };
    Amount Files() const;  // of those that the login needs

    // A file of one of the steps has come, or can't be had.
    void HndCompleteDownload(const COneDownloadRec& record);
    void HndFailedDownload(const COneDownloadRec& record);

private:
    void OnStart() override;
    void OnFrame() override;
    bool IsCurrent(E_TextKind file) const;
    void Advance();
    void OnClickQuestionConfirm();

    size_t m_status = 0;  // the step at which we are
    enum class E_CheckingStep { NotStart, Downloading, FailedUI } m_eStep = E_CheckingStep::NotStart;
};

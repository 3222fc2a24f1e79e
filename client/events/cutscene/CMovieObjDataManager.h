#pragma once
// Plays cut-scenes: fetches the script, puts its stage in the place of the map and the main screen, and gives
// them back however it ends.
#include "client/base/app/CBaseManage.h"
#include "engine/resource/Resources.h"

class COneDownloadRec;
class MovieStage;

// Why it is played. All reasons behave alike.
enum class E_MovieState { None, OnEvent, End, DebugPlaying, OnEvent2 };

class CMovieObjDataManager final : public CBaseManage {
public:
    // By its number, with or without ".sty". One at a time.
    void CallPlayMovie(std::string_view strSty, E_MovieState eCallState);
    static bool IsMoviePlaying();  // from that call on; nobody is told of the end in another way
    void DebugCallEndMovie();
    void ResetMovieState();

    // --- Downloads
    void AfterDownloadReadSty(const COneDownloadRec& record);  // also one that failed
    void AfterAtlasDownload();                                 // a light, a bather or the picture behind all

    void ResetOnLogout() override { ResetMovieState(); }

private:
    void OnFrame() override;
    void OnDestroy() override;
    void DoBeforeReadMovie(const std::string& file, const std::optional<Bytes>& bytes);
    void Begin();
    void ShowGame(bool shown);
    void ShowScreen(bool shown);  // with the hot keys, the chat and all notices

    E_MovieState FMovieState = E_MovieState::None;
    std::string FTargetSty;  // the file that is on its way
    Ref<MovieStage> m_stage;
    bool bPlayingMovie = false, m_gameIsHidden = false, m_screenIsHidden = false;
};

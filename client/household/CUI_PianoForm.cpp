/*
 * Plays a note here as soon as its button is clicked and then reports the key to the server as one
 * byte. The form lives only as long as the player's UsedPiano flag, which is tested on each frame,
 * and closing it while visible starts the background music again.
 */
#include "client/household/CUI_PianoForm.h"

#include "client/base/app/CAudioManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/Format.h"
#include "client/chars/Cplayer.h"

constexpr const char* kKeys[] = {"do", "re", "mi", "fa", "sol", "la", "ci"};
constexpr int kSoundOfDo = 9904;

void CUI_PianoForm::OnCreateDo() {
    OnClick("Btn_Close", &CBaseForm::Disappear);
    for (int key = 1; key <= std::ssize(kKeys); ++key)
        OnClick(std::string("Btn_") + kKeys[key - 1], &CUI_PianoForm::Play_Key, key);
}

void CUI_PianoForm::PlayPianoSound(int key) {
    // Key 1 plays WAV9904 and key 7 plays WAV9910. The range test matters because the number may
    // also come from a message.
    if (key >= 1 && key <= std::ssize(kKeys)) QZ::PlaySEB(Format("WAV{0}", kSoundOfDo + key - 1));
}

void CUI_PianoForm::Play_Key(int key) {
    PlayPianoSound(key);
    Manager<CConnect>()->SedMessage(62, 57, PacketWriter().Write<uint8_t>(key));
}

void CUI_PianoForm::OnFrame() {
    if (Visible() && !(QZ::InGamePlayer() && QZ::InGamePlayer()->UsedPiano)) Disappear();
}

// The music that played before comes back; the scene of a house has none. Forms are also closed while they
// are hidden.
void CUI_PianoForm::Disappear() {
    if (Visible()) QZ::PlayBGM(Manager<CAudioManager>()->CurrentBGM());
    CBaseForm::Disappear();
}

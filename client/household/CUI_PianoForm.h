#pragma once
// The seven keys of a piano. A note sounds at once, and the server passes it on to the others in the house.
#include "client/base/ui/CBaseForm.h"

class CUI_PianoForm final : public CBaseForm {
public:
    static void PlayPianoSound(int key);  // from 1; any other is silent
    void Disappear() override;            // the music before it comes back
    void OnFrame() override;

private:
    std::string MyObjName() const override { return "Form_Piano"; }
    void OnCreateDo() override;
    void Play_Key(int key);
};

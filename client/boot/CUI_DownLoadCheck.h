#pragma once
// Asks before a large download, and warns when it isn't over Wi-Fi. Lies on the object "Form_Download" of the
// start scene.
#include "engine/core/Component.h"

class CUI_DownLoadCheck final : public Component {
public:
    void ShowMsg(bool bIsWifi, Callback confirmDo);
    void OnClickConfirm();

private:
    void OnStart() override;
    Callback FOKDo;
};

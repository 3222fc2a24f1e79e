#pragma once
// Footprints that walking figures leave when they wear certain items, and which then fade.
// "FootstepSetting.txt" tells which items, and how (docs/maps.md).
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"

class CRoleAction;
class Sprite;

class CFootPrintManager final : public Component {
public:
    struct Setting {
        int EquipID = 0;
        std::string FootPrintID;
        uint8_t Kind = 0;                // kLoops, kOnce, or anything else for one picture
        uint8_t changePictureSpeed = 5;  // frames for each picture
        float footPrintSpeed = 0.01f;    // alpha that goes in a frame
        uint8_t copyWaitTimes = 5;       // frames of walking between two prints
        bool operator==(const Setting&) const = default;
    };
    enum { kLoops = 2, kOnce = 3 };

    void LoadFootPrintSetting();  // unless it is there
    void SuccessDownloadSettingData(std::string_view text);
    const std::vector<Setting>& FootPrintSetting() const { return m_settings; }

    void CheckCopyOrNot(CRoleAction& figure);  // it has moved in this frame

private:
    struct Print {
        Ref<Sprite> sprite;
        Setting setting;
        std::string series;  // foot and direction: "102"
        int age = 0;         // in frames
    };

    void OnFrame() override;
    const Setting* SettingOf(CRoleAction& figure) const;
    void CopyOneFootPrint(const CRoleAction& figure, const Setting& setting, bool left);

    std::vector<Setting> m_settings;
    std::vector<Print> m_prints;
    bool m_loaded = false;
};

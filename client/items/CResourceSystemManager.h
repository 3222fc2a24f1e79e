#pragma once
// The resource depot: raw materials that the server keeps apart from the bag. A downloaded list says which
// items count; a resource is named by its place in that list, from 1.
#include <array>
#include <string_view>
#include <vector>

#include "client/base/app/CBaseManage.h"

class PacketReader;

namespace gResourseSystemConst {
inline constexpr int MaxKind = 5, MaxResourseSaveNum = 200, MaxOneResourseSaveNum = 250;
}

struct OneResouseSystemSettingData {
    uint8_t SaveIdx = 0;  // not used to find it
    uint8_t Kind = 0;     // its page
    uint32_t ItemID = 0;
    bool GetFrom_Monster = false, GetFrom_Store = false, GetFrom_Collect = false;
};

class CResourceSystemManager final : public CBaseManage {
public:
    static constexpr int kStoreIsFullText = 90427;

    void SuccessDownloadSettingData(std::string_view text);
    const OneResouseSystemSettingData& GetOneResouseSystemSettingData(int index) const;  // all 0 for none
    std::vector<int> GetOneKindList(int kind) const;

    int GetOneResourseSave(uint8_t index) const { return ResourseSave[index]; }
    void SaveOneFromDrag(uint32_t item);  // asks to store it, or tells why not

    void RevResourseSave(PacketReader& in);
    void RevOneResourseSave(PacketReader& in);
    void ResetOnLogout() override { ResourseSave = {}; }

private:
    std::vector<OneResouseSystemSettingData> ResouseSystemSetting{1};
    std::array<uint8_t, 256> ResourseSave{};
};

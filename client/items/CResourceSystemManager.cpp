/*
 * Holds the list of resources that can be stored and how many of each the server keeps. A valid
 * line's position in the downloaded text becomes its index, and the same index addresses
 * ResourseSave and stands in the messages both ways. Storing only sends a request; the counts
 * change when RevResourseSave or RevOneResourseSave brings new ones, and both then redraw the item
 * images.
 */
#include "client/items/CResourceSystemManager.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/TextParts.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"

using namespace gResourseSystemConst;

namespace {

constexpr int kStored = 90429, kTakenOut = 90430, kNoResource = 90432;

// "number,kind,item,monster,store,gathering"
std::optional<OneResouseSystemSettingData> ReadLine(std::string_view line) {
    line = g_Func::CutStrBeforeKey(line, "//");
    const auto next = [&] { return Trim(g_Func::CutStrBeforeKey(line, ",")); };
    const auto number = ParseNumber<uint8_t>(next()), kind = ParseNumber<uint8_t>(next());
    const uint32_t item = ParseNumber<uint32_t>(next()).value_or(0);
    if (!number || !kind || *kind < 1 || *kind > MaxKind || !item) return std::nullopt;
    // Braces evaluate their parts from left to right, so each next() takes the right field.
    // "7,2,1500,1,0,1" gives number 7, kind 2, item 1500, from monsters and gathering but not from
    // the store.
    return OneResouseSystemSettingData{*number, *kind, item, next() == "1", next() == "1", next() == "1"};
}

}  // namespace

void CResourceSystemManager::SuccessDownloadSettingData(std::string_view text) {
    ResouseSystemSetting.resize(1);
    // The size includes the empty element 0, so the loop stops at 201 elements, which is 200
    // resources. A line that ReadLine refuses takes no index, and the next valid one gets it.
    while (!text.empty() && ResouseSystemSetting.size() <= MaxResourseSaveNum)
        if (const auto resource = ReadLine(NextLine(text))) ResouseSystemSetting.push_back(*resource);
}

const OneResouseSystemSettingData& CResourceSystemManager::GetOneResouseSystemSettingData(int index) const {
    return ResouseSystemSetting[index > 0 && index < std::ssize(ResouseSystemSetting) ? index : 0];
}

std::vector<int> CResourceSystemManager::GetOneKindList(int kind) const {
    std::vector<int> list;
    for (int index = 1; index < std::ssize(ResouseSystemSetting); ++index)
        if (ResouseSystemSetting[index].Kind == kind) list.push_back(index);
    return list;
}

void CResourceSystemManager::SaveOneFromDrag(uint32_t item) {
    const auto found = std::ranges::find(ResouseSystemSetting, item, &OneResouseSystemSettingData::ItemID);
    // Item 0 has to be refused by itself, because the search would find it in the empty element 0.
    if (!item || found == ResouseSystemSetting.end()) return Tell(kNoResource);
    const auto index = found - ResouseSystemSetting.begin();
    if (ResourseSave[index] >= MaxOneResourseSaveNum) return Tell(kStoreIsFullText);
    Manager<CConnect>()->SedMessage(26, 6, PacketWriter().Write<uint8_t>(index));
}

void CResourceSystemManager::RevResourseSave(PacketReader& in) {
    // One byte for each of the 200 places is read, however long the downloaded list is.
    for (int index = 1; index <= MaxResourseSaveNum; ++index) ResourseSave[index] = in.Read<uint8_t>();
    UIHandle::DoUpdateThingsItemImage();
}

void CResourceSystemManager::RevOneResourseSave(PacketReader& in) {
    const auto index = in.Read<uint8_t>(), now = in.Read<uint8_t>();
    if (index < 1 || index > MaxResourseSaveNum) return;
    // The exchange stores the new count and hands back the old one: from 30 to 24 the change is
    // -6, told as 6 taken out.
    const int change = now - std::exchange(ResourseSave[index], now);
    Tell(change > 0 ? kStored : kTakenOut, std::abs(change),
         DataMgrs::ItemData->GetName(Limit<int>(GetOneResouseSystemSettingData(index).ItemID)));
    UIHandle::DoUpdateThingsItemImage();
}

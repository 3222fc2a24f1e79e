/*
 * Hangs a copy of an item's animation template on a figure as a child whose name is built from the
 * item's number; that name is how a copy is found again. GetItemAni attaches at once if it can,
 * and otherwise asks for a download and puts the figure in m_WaitList. AfterDownloadDo then
 * attaches to all who wait, while FailDownloadDo drops them.
 */
#include "client/items/CItemAniManager.h"

#include "client/actions/CRoleAction.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemAniData.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/gGameSysConst.h"

namespace {

const std::string kPrefix = "ItemAni_";

std::string NameOf(uint16_t item) { return kPrefix + std::to_string(item); }

// "ItemAni_12" gives 12; another prefix, or no number after it, gives 0.
uint16_t GetIDFromFileName(const std::string& name) {
    return name.starts_with(kPrefix) ? ParseNumber<uint16_t>(name.substr(kPrefix.size())).value_or(0) : 0;
}

}  // namespace

Ref<SceneObject> CItemAniManager::Of(uint16_t item, Ref<SceneObject> figure) {
    return item && figure ? figure->Child(NameOf(item)) : nullptr;
}

bool CItemAniManager::Attach(uint16_t item, Ref<SceneObject> figure) {
    // With no figure or an existing copy there is nothing left to do, so this must not read as
    // failure: false makes GetItemAni start a download.
    if (!figure || Of(item, figure)) return true;
    const auto copy = QZ::InstanceGameObject(NameOf(item), figure);
    if (!copy) return false;
    copy->SetName(NameOf(item));
    if (const auto role = figure->Get<CRoleAction>()) role->UpdateItemAniPos();
    return true;
}

void CItemAniManager::GetItemAni(uint16_t item, Ref<SceneObject> figure) {
    if (!DataMgrs::ItemAniData || !DataMgrs::ItemAniData->IsAniItem(item) || Attach(item, figure)) return;
    if (QZ::CallDownload(NameOf(item), gGameSysConst::C_DownloadSubDir_ItemAni, E_TemplateUseType::ItemAni))
        m_WaitList[item].push_back(figure);
}

void CItemAniManager::AddHandLight(int npc, Ref<SceneObject> figure) {
    if (npc == 34078 || npc == 34083) GetItemAni(kHandLight, figure);
}

void CItemAniManager::ClearItemAni(uint16_t item, Ref<SceneObject> figure) {
    Destroy(Of(item, figure));
    // Without this, a download that ends later would still attach to the figure.
    if (const auto waiting = m_WaitList.find(item); waiting != m_WaitList.end())
        std::erase(waiting->second, figure);
}

void CItemAniManager::AfterDownloadDo(const std::string& name) {
    if (const auto waiting = m_WaitList.extract(GetIDFromFileName(name)))
        for (const auto& figure : waiting.mapped()) Attach(waiting.key(), figure);
}

void CItemAniManager::FailDownloadDo(const std::string& name) { m_WaitList.erase(GetIDFromFileName(name)); }

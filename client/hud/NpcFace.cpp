/*
 * Puts an NPC's head atlas on the sprite, then swaps it for a private copy that can be recoloured.
 * Show picks the atlas or starts its download; OnFrame waits until the sprite has an atlas other
 * than m_own, copies it and sets the shifts on the copy's material.
 */
#include "client/hud/NpcFace.h"

#include <utility>

#include "client/actions/CBaseRoleAction.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/types/SceneHelpers.h"
#include "engine/draw/Sprite.h"

// The pictures of an NPC with shifted colours are drawn in neutral ones.
void NpcFace::Show(int npc) {
    const auto head = Get<Sprite>();
    m_shifts = static_cast<uint32_t>(DataMgrs::NpcData->FindOne(npc).SpareInt1);
    const int picture = DataMgrs::NpcData->GetSmallHeadPicNum(npc);
    const std::string colours = m_shifts ? std::string(36, '4') : DataMgrs::NpcData->GetColorTable(npc);
    const auto atlases = CAtlasManager::Current();
    CBaseRoleAction::CancelDownload(head);  // of the one before
    head->SetAtlas(atlases ? atlases->GetAtlas_Npc(picture, colours) : nullptr);
    g_Func::SetspriteName(head, "00-1");
    if (!head->GetAtlas())
        CBaseRoleAction::DoAtlasDownload(head, picture, colours, E_TemplateUseType::NpcHeadAtlas, false);
    // Colours an atlas that is already at hand without waiting for the next frame.
    OnFrame();
}

// The shifts are packed into one number: three pairs of hues, then saturation and value in tenths.
void NpcFace::OnFrame() {
    const auto head = Get<Sprite>();
    if (!head->GetAtlas() || head->GetAtlas() == m_own) return;
    // The shader and its values belong to the material, so they go on a copy; the shared atlas
    // would change every head drawn from it.
    Destroy(std::exchange(m_own, CDupFunc::DuplicateAtlasAndMat(head)));
    if (!m_own || m_shifts == 0) return;
    Material& material = *m_own->GetMaterial();
    material.SetShader("Unlit/Transparent Colored ChangeHSV2");
    constexpr const char* kNames[] = {"_HueFrom",  "_HueTo",  "_HueFrom2", "_HueTo2",
                                      "_HueFrom3", "_HueTo3", "_SatTo",    "_ValTo"};
    for (size_t i = 0; i < std::size(kNames); ++i) {
        // Takes four bits each, lowest first: 0xA5000021 gives _HueFrom 1, _HueTo 2, _SatTo 0.5
        // and _ValTo 1.0.
        const auto shift = static_cast<float>(m_shifts >> (4 * i) & 15);
        material.SetFloat(kNames[i], i < 6 ? shift : shift / 10);
    }
}

void NpcFace::OnDestroy() { Destroy(m_own); }

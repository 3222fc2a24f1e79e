/*
 * Shows a head atlas in a player's colours by way of a private copy, m_own. Show asks for the
 * atlas, and OnFrame makes the coloured copy once the sprite has one, be it at once or after a
 * download.
 */
#include "client/hud/PlayerFace.h"

#include <utility>

#include "client/actions/CRoleAction.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/rules/PictureRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/chars/CBasePlayer.h"
#include "engine/draw/Sprite.h"

void PlayerFace::Show(uint8_t sex, uint8_t head, const rPallet& colors) {
    // Makes repeated calls cheap, as StatusPanel calls Show in each frame.
    if (!m_shown.Changed(sex, head, colors)) return;
    m_colors = colors;
    const auto face = Get<Sprite>();
    CBaseRoleAction::CancelDownload(face);  // of the one that was shown before
    face->SetAtlas(CRoleAction::GetHeadPic(sex, head));
    if (!face->GetAtlas())
        CBaseRoleAction::DoAtlasDownload(face, sex * 1000 + 1600 + head, {}, E_TemplateUseType::NpcHeadAtlas,
                                         false);
    OnFrame();
}

void PlayerFace::Show(const CBasePlayer& player) {
    Show(player.OwnSex(), player.HeadStyle, player.OwnPallet());
}

void PlayerFace::Recolor(const rPallet& colors) {
    m_colors = colors;
    // Forgets the last face, so that a later Show with the earlier colours is not taken for
    // unchanged.
    m_shown = {};
    const auto face = Get<Sprite>();
    // While the atlas is still awaited nothing is recoloured here; OnFrame will use m_colors.
    if (m_own && face->GetAtlas() == m_own)
        gGameRuleFunc::SetShowInfoHeadPic(face, colors, /*ownAtlas=*/false);
}

void PlayerFace::OnFrame() {
    const auto face = Get<Sprite>();
    if (!face->GetAtlas() || face->GetAtlas() == m_own) return;
    Destroy(std::exchange(m_own, gGameRuleFunc::SetShowInfoHeadPic(face, m_colors, /*ownAtlas=*/true)));
    if (const auto blink = g_Func::GetChildComponent<Sprite>(&Object(), "Blink")) blink->SetAtlas(m_own);
}

void PlayerFace::OnDestroy() { Destroy(m_own); }

/*
 * Shows one post and turns presses and drags into calls of CPillarManage. A post on the floor can
 * be removed or moved, while an offered one is a handle that adds a new post where it is dropped.
 * The bits that CPillarManage keeps decide what stands, and the house is refreshed after they
 * change.
 */
#include "client/house/CPillarUtensil.h"

#include <fmt/format.h>

#include "client/base/app/Managers.h"
#include "client/base/ui/Tell.h"
#include "client/house/CHouseManager.h"
#include "client/house/CPillarManage.h"
#include "client/house/CUtensilManage.h"
#include "engine/draw/Sprite.h"
#include "engine/input/Collider.h"

constexpr int kSomethingHangsOnIt = 80314;

void CPillarUtensil::Stand(TPoint cell) {
    if (!m_isOffer) Object().SetName(fmt::format("Pillar_{}_{}", cell.x, cell.y));
    Show(0, {.ID = Manager<CUtensilManage>()->wPillarId(), .X = cell.x, .Y = cell.y, .Z = 1});
}

void CPillarUtensil::Offer(TPoint cell) {
    // Stand names the object unless this is set, so it must be set first.
    m_isOffer = true;
    Stand(cell);
}

void CPillarUtensil::OnFrame() {
    TGdUtensil::OnFrame();
    const E_PillarWorkMode mode = Manager<CPillarManage>()->mEWorkMode();
    Get<Collider>()->SetEnabled(m_isOffer || mode == E_PillarWorkMode::Del || mode == E_PillarWorkMode::Move);
    if (m_isOffer && m_Sprite) m_Sprite->SetAlpha(0.75f);
}

void CPillarUtensil::PressDo() {
    TGdUtensil::PressDo();
    const auto posts = Manager<CPillarManage>();
    if (m_isOffer) return;
    if (posts->CarriesPiece(Home())) return Tell(kSomethingHangsOnIt);
    if (posts->mEWorkMode() == E_PillarWorkMode::Del) posts->DelOne(Home());
}

void CPillarUtensil::DragStartDo() {
    if (m_isOffer || !Manager<CPillarManage>()->CarriesPiece(Home())) BeginDrag();
}

void CPillarUtensil::DragDo() {
    const auto house = CHouseManager::Instance();
    const TPoint cell = CellUnderFinger();
    // Outside the plan the list is empty, which ends the colouring.
    house->ChangeTargetFloorColor(house->Plan().Contains(cell) ? std::vector{cell} : std::vector<TPoint>{},
                                  house->Plan().IsFree(cell));
    Put(cell, 1, 0);
}

void CPillarUtensil::DragEndDo() {
    if (!EndDrag()) return;
    const TPoint cell = CellUnderFinger();
    Rest();
    const auto posts = Manager<CPillarManage>();
    // An offered post has no cell of its own to free, so it adds; a standing one gives up Home().
    m_isOffer ? posts->AddOne(cell) : posts->MoveOne(Home(), cell);
}

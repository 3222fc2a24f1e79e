/*
 * Holds one place for an item: its number, quantity and state, and what is pending on it. Changes
 * of quantity run the callback given to DoBaseThingInit, while a change of number drops the lock,
 * the loss and the wait and raises the stamp. Locks and losses are tied to the session in which
 * they were made and count for nothing in another. GiveUp notes how many pieces should remain, and
 * SelectedKind shows the place as held while the server's answer is due.
 */
#include "client/items/CBaseThing.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PendingRequest.h"
#include "client/base/net/Session.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/gLockConst.h"
#include "engine/core/World.h"

void CBaseThing::SetID(int id) {
    // The same number again must change nothing, or topping up a stack would free a lock and make
    // the stamp look like another item.
    if (id == m_wID) return;
    m_wID = Narrow<uint16_t>(id);
    m_strItemName.clear();
    m_lock = {};
    m_loss = {};
    m_awaitedUntil = 0;
    ++m_stamp;
}

void CBaseThing::Await() { m_awaitedUntil = World::Time() + PendingRequest::kShortPatience; }

bool CBaseThing::IsAwaited() const { return !m_wID && World::Time() < m_awaitedUntil; }

CBaseThing::Lock CBaseThing::CurrentLock() const {
    return m_lock.session == Session::Number() ? m_lock : Lock();
}

void CBaseThing::SetQuant(int quantity) {
    if (quantity == m_byQuant) return;
    if (quantity == 0) return Clear();
    // Of 10 pieces with 3 given up, 7 should remain; when 5 more come, the target becomes 12 of
    // 15, and the 3 are still awaited.
    m_loss.left += std::max(quantity - m_byQuant, 0);  // what comes now wasn't asked for
    m_byQuant = Narrow<uint8_t>(quantity);
    mfDoAfterModify();
}

const std::string& CBaseThing::Name() const {
    if (m_strItemName.empty() && m_wID && DataMgrs::ItemData)
        m_strItemName = DataMgrs::ItemData->GetName(m_wID);
    return m_strItemName;
}

bool CBaseThing::IsCanTrade() const {
    constexpr int kNoTrade = 2;
    const CItemDataManager& items = *DataMgrs::ItemData;
    return items.Exists(m_wID) && !(items.GetRestrict(m_wID) & kNoTrade) && !Modeling &&
           !items.IsConfuseStoneID(MagicSparId);
}

void CBaseThing::Clear() {
    // Noted before Empty sets it to 0, so that clearing an empty place doesn't run the callback.
    const bool held = m_byQuant != 0;
    Empty();
    if (held) mfDoAfterModify();
}

void CBaseThing::Empty() {
    static_cast<ThingState&>(*this) = {};
    SetID(0);
    m_byQuant = ItemIdx = 0;
    m_wOrgID = 0;
    SerialNo = 0;
}

uint8_t CBaseThing::AddItem(int id, int quantity, const ThingState& state) {
    if (id == 0 || quantity < 1) return 0;
    // A place in use keeps its number and isn't compared with id; callers pick a matching or empty
    // one.
    if (m_byQuant == 0) SetID(id);
    if (DataMgrs::ItemData->GetCanOverlap(id)) {
        const int added = std::min(quantity, MaxThingGridQuant - m_byQuant);
        SetQuant(m_byQuant + added);
        return static_cast<uint8_t>(added);
    }
    // Copied before SetQuant, so the callback already finds the new state.
    static_cast<ThingState&>(*this) = state;
    SetQuant(1);
    return 1;
}

void CBaseThing::Refill(int id, int quantity, const ThingState& state) {
    const auto what = [this] { return std::pair<int, ThingState>(m_wID, *this); };
    const auto before = what();
    const auto identity = std::tuple(m_stamp, m_lock, m_loss);
    Clear();
    AddItem(id, quantity, state);
    // The quantity is left out of the comparison. With the old loss back, a stack refilled at its
    // awaited remainder counts as answered.
    if (what() == before) std::tie(m_stamp, m_lock, m_loss) = identity;
}

uint8_t CBaseThing::DelItem(int quantity) {
    const int taken = std::clamp(quantity, 0, int{m_byQuant});
    SetQuant(m_byQuant - taken);
    return static_cast<uint8_t>(taken);
}

void CBaseThing::CopyFrom(Ref<CBaseThing> source) {
    if (!source) return Clear();
    static_cast<ThingState&>(*this) = *source;
    SetID(source->ID());
    ItemIdx = source->ItemIdx;
    if (std::exchange(m_byQuant, source->m_byQuant) != m_byQuant) mfDoAfterModify();
}

// --- What the server was asked for

uint8_t CBaseThing::SelectedKind() const {
    const uint8_t holder = CurrentLock().kind;
    // A SlotLock's holder comes first. Of 10 pieces, giving up 3 leaves the place free to use
    // unless holdsRest is set; giving up all 10 holds it.
    if (holder || !IsLosing() || (m_loss.left && !m_loss.holdsRest)) return holder;
    return gLockConst::SelectedKind_Sent;
}

// A line that has said nothing meanwhile may have stalled, and isn't taken for a refusal so soon.
bool CBaseThing::IsLosing() const {
    return m_byQuant > m_loss.left && m_loss.session == Session::Number() &&
           Manager<CConnect>()->LastHeard() < m_loss.askedAt + PendingRequest::kPatience &&
           World::Time() < m_loss.askedAt + PendingRequest::kLongPatience;
}

void CBaseThing::GiveUp(int pieces, bool holdsRest) {
    // A second request counts from what the first will leave: 10 less 3 is 7, and 2 more make it
    // 5, though all 10 still lie here.
    const int left = std::max((IsLosing() ? m_loss.left : m_byQuant) - pieces, 0);
    m_loss = {left, holdsRest, Session::Number(), World::Time()};
}

/*
 * Keeps what the server tells of the player's spouse and passes it on to the friend list.
 * RevSpouse builds a new record from the packet and then calls PutSpouseOnTop, while SetLineType
 * updates the line status alone. ForgetSpouse clears the spouse's data, and ResetOnLogout clears
 * the rest of the wedding state as well.
 */
#include "client/social/wedding/CWeddingManager.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/ReadName.h"
#include "client/chars/Cplayer.h"
#include "client/chars/PlayerRules.h"
#include "client/chars/TMapNpc.h"
#include "client/items/TEquip.h"
#include "client/social/friends/CFriendManager.h"

void CWeddingManager::RevSpouse(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    Destroy(std::exchange(m_spouse, Record::Make<CBasePlayer>()));
    CBasePlayer& spouse = *m_spouse;
    spouse.SetID(me->MarryId = in.Read<int32_t>());
    spouse.Hum_Kind = me->IsMe(spouse.ID()) ? E_HumKind::Player : E_HumKind::Players;
    // From here on the reads follow the packet's layout; moving, adding or leaving out one shifts
    // all that come after it.
    for (uint8_t* field : {&spouse.Sex, &spouse.Face, &spouse.HeadStyle, &spouse.BodyStyle, &spouse.Element})
        *field = in.Read<uint8_t>();
    // The packet has no item for slot 0, so the loop starts at 1. An item without data still gets
    // its ID, but gives no colours.
    for (size_t slot = 1; slot < spouse.Equip.size(); ++slot) {
        const auto item = in.Read<uint16_t>();
        spouse.Equip[slot]->SetID(item);
        if (spouse.Sex != 0 && DataMgrs::ItemData->GetOneItem(item).ID != 0)
            gGameRuleFunc::TakeItemColors(spouse.Pallet, spouse.Sex, item,
                                          DataMgrs::ItemData->GetFitType(item));
    }
    // The friend list colours its card by the codes.
    spouse.PlayerPallet.SeparatePatt(spouse.Patt1 = in.Read<int32_t>(), 1);
    spouse.PlayerPallet.SeparatePatt(spouse.Patt2 = in.Read<int32_t>(), 5);
    spouse.Hp = in.Read<int32_t>();
    spouse.Sp = in.Read<uint16_t>();
    for (uint16_t* field : {&spouse.Stg, &spouse.Con, &spouse.Int, &spouse.Wis, &spouse.Agi})
        *field = in.Read<uint16_t>();
    spouse.SetLv(in.Read<uint8_t>());
    spouse.Exp = in.Read<int32_t>();
    spouse.Degree = in.Read<uint8_t>();
    spouse.Job = static_cast<E_CareerType>(in.Read<uint8_t>());
    const auto wSceneNum = in.Read<uint16_t>();
    for (GivenName* text : {&spouse.Name, &spouse.orgName, &spouse.NickName})
        *text = ReadName(in, in.Read<uint32_t>());
    strSceneStr = ReadLine(in) + " " + DataMgrs::SceneData->GetName(wSceneNum);
    PutSpouseOnTop();
}

void CWeddingManager::PutSpouseOnTop() const {
    const auto me = QZ::InGamePlayer();
    const auto friends = Manager<CFriendManager>();
    // Does nothing until the friend list has arrived, as there would be no list to put the spouse
    // on.
    if (me && me->MarryId != 0 && friends->IsRevAllFriend) friends->AddMarryToTop(m_spouse, byLineType);
}

void CWeddingManager::SetLineType(PacketReader& in) {
    // Stored even without a spouse record, so that PutSpouseOnTop can hand it on when the record
    // comes later.
    byLineType = in.Read<uint8_t>();
    if (m_spouse) Manager<CFriendManager>()->SetConnectStatus(QZ::InGamePlayer()->MarryId, byLineType);
}

void CWeddingManager::SedMarryFresh() {
    if (const auto me = QZ::InGamePlayer(); me && me->MarryId != 0) Manager<CConnect>()->SedMessage(45, 4);
}

void CWeddingManager::ForgetSpouse() {
    // The member is already null when the old record is destroyed, so it never points to a
    // destroyed player.
    Destroy(std::exchange(m_spouse, nullptr));
    strSceneStr.clear();
    byLineType = kOffline;
}

void CWeddingManager::ResetOnLogout() {
    ForgetSpouse();
    // Only cGodHum is destroyed here; the two pointers below are just let go.
    Destroy(std::exchange(cGodHum, nullptr));
    cMHum = cWHum = nullptr;
    iProcessID1 = iProcessID2 = 0;
}

/*
 * Shows the local player and the spouse from CWeddingManager in two rows; SetMarryHum opens the
 * form only if there is a spouse, and OnAppearDo reads both players afresh each time.
 */
#include "client/social/wedding/CUI_MarryCardForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/chars/Cplayer.h"
#include "client/social/PlayerRow.h"
#include "client/social/wedding/CWeddingManager.h"

void CUI_MarryCardForm::SetMarryHum() {
    if (Manager<CWeddingManager>()->cMarryInfoForFriendUI()) Appear();
}

void CUI_MarryCardForm::OnAppearDo() {
    const auto me = QZ::InGamePlayer();
    const auto spouse = Manager<CWeddingManager>()->cMarryInfoForFriendUI();
    if (!me || !spouse) return;
    ShowPlayerRow(Child("Player01"), PlayerLook::Of(*me));
    ShowPlayerRow(Child("Player02"), PlayerLook::Of(*spouse));
}

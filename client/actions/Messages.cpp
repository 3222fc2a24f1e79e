/*
 * Ties pairs of numbers that mark incoming messages to what handles them. Most entries lead
 * through To to a method of a manager or form, two give Say a number, and the last names a static
 * function directly. 31/7 opens the inn form, and 31/12 has it read its pets again if it is
 * visible.
 */
#include "client/actions/CEffectManager.h"
#include "client/actions/CFNpcManager.h"
#include "client/actions/CINNManager.h"
#include "client/actions/CUI_EmotionActionForm.h"
#include "client/actions/CUI_INNForm.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/ui/Notices.h"

// A const at namespace scope can't be named from other source files, so the table takes effect
// through its constructor. 19/1 and 19/4 share a handler; 32/1 is also the pair that
// DoSelectEmotion sends.
const IncomingMessages kMessages{
    {8, 2, To(&CFNpcManager::RevSetFNpcAttr)},

    {15, 1, To(&CFNpcManager::RevAddFollowNpc)},
    {15, 2, To(&CFNpcManager::RevDelFollowNpc)},
    {15, 4, To(&CFNpcManager::RevLoginInitGoFightFNpc)},
    {15, 7, To(&CFNpcManager::RevIntoSceneFNpc)},
    {15, 8, To(&CFNpcManager::RevInitFNpc)},
    {15, 9, To(&CFNpcManager::RevChangeName)},
    {15, 16, To(&CFNpcManager::RevRidePet)},
    {15, 17, To(&CFNpcManager::RevNotRidePet)},
    {15, 23, Say(1100001)},
    {15, 38, Say(73157)},

    {19, 1, To(&CFNpcManager::RevSetGoFightFNpc)},
    {19, 2, To(&CFNpcManager::DisGoFightNpc)},
    {19, 4, To(&CFNpcManager::RevSetGoFightFNpc)},
    {19, 7, To(&CFNpcManager::RevCancelGoFightNpc)},

    {23, 116, To(&CFNpcManager::RevRidePetToMe)},

    {31, 3, To(&CINNManager::SaveINNFNpc)},
    {31, 4, To(&CINNManager::DelINNFNpc)},
    {31, 5, To(&CINNManager::SavePlayerFNpc)},
    {31, 6, To(&CINNManager::RevInitINNFNpc)},
    {31, 7, To(&CUI_INNForm::OpenInEvent)},
    {31, 10, To(&CEffectManager::PlaySleepEffect)},
    {31, 11, To(&CINNManager::SavePlayerNpcWithBackUPInnFNpc)},
    {31, 12, To(&CUI_INNForm::OnShowStateChange)},

    {188, 1, To(&CFNpcManager::RevChangePetModelingResult)},

    {32, 1, CUI_EmotionActionForm::RevEmotion},
};

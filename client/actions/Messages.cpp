#include "client/actions/CFNpcManager.h"
#include "client/base/net/MessageTable.h"
#include "client/base/ui/Notices.h"

MessageRows ActionsMessages() {
    return {
        {15, 8, To(&CFNpcManager::RevInitFNpc)},
        {15, 23, Say(1100001)},
        {15, 38, Say(73157)},

        {19, 1, To(&CFNpcManager::RevSetGoFightFNpc)},
        {19, 2, To(&CFNpcManager::DisGoFightNpc)},
        {19, 4, To(&CFNpcManager::RevSetGoFightFNpc)},
        {19, 7, To(&CFNpcManager::RevCancelGoFightNpc)},
    };
}

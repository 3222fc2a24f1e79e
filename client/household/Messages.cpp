#include "client/base/net/MessageTable.h"
#include "client/base/ui/Notices.h"

MessageRows HouseholdMessages() {
    return {
        {65, 2, Say(80351)},
        {65, 5, Say(80356)},
        {65, 6, Say(80357)},
        {65, 8, Say(80362)},
    };
}

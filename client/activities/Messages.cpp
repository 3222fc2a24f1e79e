#include "client/base/net/MessageTable.h"
#include "client/base/ui/Notices.h"

MessageRows ActivitiesMessages() {
    return {
        {57, {3, 1}, Say(80056)},
        {57, {3, 2}, Say(80057, 80056)},

        {71, {14, 5}, Say(1200085)},
    };
}

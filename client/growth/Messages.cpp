#include "client/base/net/MessageTable.h"
#include "client/base/ui/Notices.h"

MessageRows GrowthMessages() {
    return {
        {83, 2, Say(1400011)},
        {83, 3, Say(1400012)},
        {83, 4, Say(1400013)},
        {83, 5, Say(1400014)},
    };
}

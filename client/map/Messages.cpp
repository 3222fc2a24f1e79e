#include "client/base/net/MessageTable.h"
#include "client/map/CGPSManager.h"

MessageRows MapMessages() {
    return {
        {74, 1, To(&CGPSManager::RevGPSLocateResult)},
    };
}

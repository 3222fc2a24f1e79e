/*
 * Routes incoming message 74, 1 to RevGPSLocateResult of the CGPSManager.
 */
#include "client/base/net/IncomingMessages.h"
#include "client/map/CGPSManager.h"

const IncomingMessages kMessages{
    {74, 1, To(&CGPSManager::RevGPSLocateResult)},
};

/*
 * Holds only the type name of CLoadingScreen, whose methods are inline.
 */
#include "client/base/ui/CLoadingScreen.h"

static const TypeName<CLoadingScreen> kName;

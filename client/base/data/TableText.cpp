/*
 * Decodes the Big5 bytes anew on each call, without keeping the result.
 */
#include "client/base/data/TableText.h"

#include "client/base/types/GTransWordsFunc.h"

std::string TableText::Str() const {
    const std::string_view big5 = Big5();
    return GTransWordsFunc::GetString({reinterpret_cast<const uint8_t*>(big5.data()), big5.size()}, true);
}

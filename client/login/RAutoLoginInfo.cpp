/*
 * Writes a login as one line of text and reads it back. Both methods go through the fields in the
 * same order, so a change to one needs the same change in the other, and a new C_CurrSaveVer to
 * turn old texts away.
 */
#include "client/login/RAutoLoginInfo.h"

#include <array>

#include "client/base/types/Numbers.h"
#include "engine/resource/Secrets.h"

namespace {

constexpr int C_CurrSaveVer = 1;
constexpr std::string_view C_AutoLoginSplit = ";";
// In the order of E_SelectLR, whose values serve as indexes here.
constexpr std::array<std::string_view, 3> kSides{"None", "Left", "Right"};

}  // namespace

RAutoLoginInfo RAutoLoginInfo::FromSaveString(std::string_view text) {
    // Each call cuts one field off the front of text, so the order of the calls is the order of
    // the fields; what is left at the end is the side.
    const auto next = [&] { return Trim(g_Func::CutStrBeforeKey(text, C_AutoLoginSplit)); };
    if (ParseNumber<int>(next()) != C_CurrSaveVer) return {};
    const auto database = ParseNumber<int>(next());
    const std::string_view account = next();
    const auto password = Secrets::Unseal(next());
    const std::string_view side = Trim(text);
    if (!database || account.empty() || !password || password->empty()) return {};
    if (side != kSides[1] && side != kSides[2]) return {};
    return {*database, std::string(account), *password,
            side == kSides[1] ? E_SelectLR::Left : E_SelectLR::Right};
}

std::string RAutoLoginInfo::ToSaveString() const {
    std::string text = std::to_string(C_CurrSaveVer);
    for (const std::string& field : {std::to_string(DBNo), Account, Secrets::Seal(Password),
                                     std::string(kSides.at(static_cast<size_t>(eCharLR)))})
        text.append(C_AutoLoginSplit).append(field);
    return text;
}

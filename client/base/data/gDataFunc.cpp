/*
 * Turns raw bytes and words from data files into text, numbered lines and enum values. The text
 * reader copies one field out of the data, undoes its order and passes the Big5 bytes to
 * GTransWordsFunc. The three keyword functions share one search, in which a word's place in its
 * list is its enum value.
 */
#include "client/base/data/gDataFunc.h"

#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/gDataConst.h"
#include "engine/core/Log.h"

namespace {

// The place of the word in the list, from 1; 0 when it isn't there.
template <class Type, size_t N>
Type PlaceOf(std::string_view word, const std::string_view (&list)[N]) {
    // One word for each value between None and Max. The words must also stand in the order of the
    // enum: the third one, at index 2, becomes 3, which is ChangeUIDesc among the results.
    static_assert(N + 1 == size_t(Type::Max));
    const auto* found = std::find(list, list + N, word);
    return found == list + N ? Type::None : static_cast<Type>(found - list + 1);
}

}  // namespace

bool gDataFunc::ReadData(std::span<const uint8_t> data, size_t& position, std::string& text, size_t length,
                         TextOrder order) {
    text.clear();
    if (length == 0) {
        Log::Error("gDataFunc", "DataString 長度不可為 0 !");
        return true;
    }
    // A position behind the end gives an empty field. A field that is cut short is filled up with
    // zeros below, before it is turned round.
    const size_t from = std::min(position, data.size());
    std::vector<uint8_t> field(data.begin() + from,
                               data.begin() + from + std::min(length, data.size() - from));
    position = std::max(position, from + field.size());
    field.resize(length);
    // The last byte keeps its place. With length 5, the bytes C B A 3 x become 3 A B C x, from
    // which MirroredBlock takes ABC.
    if (order == TextOrder::Mirrored || order == TextOrder::MirroredBlock)
        std::reverse(field.begin(), field.end() - 1);
    std::span<const uint8_t> big5(field.data(), length - 1);
    if (order == TextOrder::Block || order == TextOrder::MirroredBlock)
        big5 = {field.data() + 1, std::min<size_t>(field[0], length - 1)};
    text = GTransWordsFunc::GetString(big5);
    return true;
}

// Needs a key that isn't empty. With a comma as the key, "12,,a" gives the pieces "12" and "a" and
// the id 12; the number stays in the list as its first piece.
std::vector<std::string> gDataFunc::DoSplitDataAndGetID(std::string_view source, std::string_view key,
                                                        int32_t& id) {
    std::vector<std::string> pieces;
    while (!source.empty()) {
        const size_t end = std::min(source.find(key), source.size());
        if (end) pieces.emplace_back(source.substr(0, end));
        source.remove_prefix(std::min(source.size(), end + key.size()));
    }
    const auto number = pieces.empty() ? std::nullopt : ParseNumber<int32_t>(pieces[0]);
    id = number.value_or(0);
    if (!number) pieces.clear();
    return pieces;
}

E_GuideConditionType gDataFunc::ConditionNameToType(std::string_view name) {
    return PlaceOf<E_GuideConditionType>(name, gDataConst::C_KeyWords_Cond_Main);
}

E_GuideResultType gDataFunc::ResultNameToType(std::string_view name) {
    return PlaceOf<E_GuideResultType>(name, gDataConst::C_KeyWords_Resu);
}

E_ValueCompareType gDataFunc::OprNameToType(std::string_view name) {
    return PlaceOf<E_ValueCompareType>(name, gDataConst::C_KeyWords_Opr);
}

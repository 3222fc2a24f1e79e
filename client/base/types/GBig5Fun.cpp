/*
 * Converts between UTF-8 and Big5, and between traditional and simplified characters. Big5 goes
 * through two tables that mirror each other: kCharacters leads from a pair of bytes to a
 * character, and kPairs, worked out from it at compile time, leads back. Methods that count in
 * bytes turn the text into Big5, cut there and turn it back. The other conversion works on UTF-16
 * units with the two maps of one shared Forms object, which Add rebuilds whenever the loaders
 * bring more characters and Reset puts back to the built-in pairs.
 */
#include "client/base/types/GBig5Fun.h"

#include <algorithm>
#include <array>
#include <numeric>
#include <vector>

#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/Utf16.h"
#include "engine/core/Routine.h"
#include "engine/text/Utf8.h"
#include "engine/web/WebRequest.h"

namespace {

constexpr int kFirstLead = 0xA1, kRows = 89, kColumns = 157;
// A row for each first byte from A1 to F9. A space marks a place without a character, and the
// extra column holds the zero that ends a string literal.
constexpr char16_t kCharacters[kRows][kColumns + 1] = {
#include "client/base/types/tables/Big5.inc"
};

// Second bytes run from 40 to 7E and from A1 to FE.
constexpr int kLowTrails = 63;
// Closes the gap between the two ranges: 7E gives 62 and A1 gives 63, up to 156 for FE. -1 for
// what can't be a second byte.
constexpr int Column(int trail) {
    if (trail >= 0x40 && trail <= 0x7E) return trail - 0x40;
    return trail >= 0xA1 && trail <= 0xFE ? trail - 0xA1 + kLowTrails : -1;
}
constexpr int Trail(int column) { return column < kLowTrails ? column + 0x40 : column - kLowTrails + 0xA1; }

// The two bytes of each character. Where Big5 has one twice, the later place is the common one.
constexpr auto kPairs = [] {
    // Stays 0 where Big5 has no such character; GetLength relies on that.
    std::array<uint16_t, 0x10000> pairs{};
    for (int row = 0; row < kRows; ++row)
        for (int column = 0; column < kColumns; ++column)
            if (const char16_t character = kCharacters[row][column]; character != ' ')
                pairs[character] = static_cast<uint16_t>((kFirstLead + row) << 8 | Trail(column));
    return pairs;
}();

// What stands for itself in one byte. Any other byte begins a pair, even one from 81 to A0, for
// which there is no row.
constexpr bool IsSingle(char32_t code) { return code < 0x81 || code == 0xFF; }

char32_t Character(int lead, int trail) {
    const int row = lead - kFirstLead, column = Column(trail);
    if (row < 0 || row >= kRows || column < 0 || kCharacters[row][column] == ' ') return '?';
    return kCharacters[row][column];
}

// Replaced in this order, each throughout the text.
constexpr struct {
    std::u16string_view text, shown;
} kWords[] = {
    {u"伺服器", u"服務器"},
    {u"藝伎", u"藝人"},
    {u"神父", u"修道者"},
    {u"基督", u"克理斯"},
    {u"蔘", u"參"},
    {u"占卜婆婆", u"毛利婆婆"},
    {u"媽媽桑", u"老板娘"},
    {u"咚咚", u"東東"},
    {u"大逃殺", u"生存遊戲"},
    {u"祐", u"佑"},
    {u"乾", u"干"},
    {u"刺蝟", u"刺鼠"},
    {u"貍", u"狸"},
    {u"逃殺", u"生存"},
    {u"飲用", u"煮沸"},
    {u"線上", u"在線"},
    {u"妳", u"你"},
    {u"祂", u"它"},
    {u"齁", u"(豬叫聲)"},
    {u"三個星星", u"一個星星"},
    {u"兩個星星", u"五個星星"},
    {u"異教徒，都是上帝的敵人、", u"邪惡的人，都是"},
    {u"並不是信仰我們唯一的主，所以被視為異教徒", u"信仰和我們不同，所以被視為邪惡之徒"},
    {u"異教徒、惡魔的化身", u"惡魔的手下"},
    {u"可惡的異教徒，", u" "},
    {u"異教徒關起來", u"惡魔關起來"},
    {u"如果需要占卜我倒是可以幫得上忙，要占卜嗎", u"如果需要忠告我倒是可以幫得上忙，要聽我的忠告嗎"},
    {u"這點不用算也看得出來吧", u"這點誰都看得出來吧"},
    {u"替人占卜", u"給人忠告"},
    {u"占卜", u"預言"},
    {u"異教徒", u"邪惡之徒"},
};

constexpr auto kBeginsWord = [] {
    std::array<bool, 0x10000> begins{};
    for (const auto& word : kWords) begins[word.text[0]] = true;
    return begins;
}();

// Spares most texts the search for every word: the words are compared only where a unit begins one
// of them.
bool HasWord(std::u16string_view text) {
    for (size_t at = 0; at < text.size(); ++at)
        if (kBeginsWord[text[at]])
            for (const auto& word : kWords)
                if (text.substr(at).starts_with(word.text)) return true;
    return false;
}

// The order of kWords matters: 大逃殺 has to come before 逃殺, or the shorter word would leave 大生存
// behind. Going on after the replacement keeps a word from being found again in its own result.
void ReplaceWords(std::u16string& text) {
    for (const auto& [from, to] : kWords)
        for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
            text.replace(at, from.size(), to);
}

constexpr struct {
    std::u16string_view simplified, traditional;
} kPairsOfForms[] = {
#include "client/base/types/tables/Simplified.inc"
};

// Both ways between traditional and simplified characters.
class Forms {
public:
    Forms() {
        for (const auto& [simplified, traditional] : kPairsOfForms) {
            m_simplified += simplified;
            m_traditional += traditional;
        }
        Update();
    }

    void Add(std::string_view simplified, std::string_view traditional) {
        m_simplified += ToUtf16(simplified);
        m_traditional += ToUtf16(traditional);
        Update();
    }

    // Unit for unit, so the length stays the same. The map needs an entry for every possible unit.
    static std::string Convert(std::u16string text, const std::vector<char16_t>& map) {
        for (char16_t& unit : text) unit = map[unit];
        return FromUtf16(text);
    }

    std::vector<char16_t> toSimplified, toTraditional;  // by UTF-16 unit

private:
    // Has to run after each change of the lists, since both maps are made from them as a whole.
    void Update() {
        toSimplified = Map(m_traditional, m_simplified);
        toTraditional = Map(m_simplified, m_traditional);
        // What is sent in Big5 has to arrive: 呵 stays, since Big5 lacks its partner.
        for (size_t unit = 0; unit < toTraditional.size(); ++unit)
            if (GBig5Fun::GetLength(toTraditional[unit]) == 0 &&
                GBig5Fun::GetLength(static_cast<char32_t>(unit)))
                toTraditional[unit] = static_cast<char16_t>(unit);
    }

    // The first pair of a character counts, and what it gives may be changed again by a later pair: 諮, 谘,
    // 咨. The last pair of the list takes no part.
    static std::vector<char16_t> Map(const std::u16string& from, const std::u16string& to) {
        std::vector<char16_t> map(0x10000);
        std::iota(map.begin(), map.end(), 0);
        // Runs backwards, so that the first pair of a character is written last and wins. With A
        // to B before B to C, B already gives C when A is reached, so A gives C too; in the other
        // order A stays at B. The shorter list sets the end, so characters still without a partner
        // wait. `from` must not be empty, or its size less one would wrap round.
        for (size_t at = std::min(from.size() - 1, to.size()); at-- > 0;) map[from[at]] = map[to[at]];
        // Undoes whatever the pairs did to the first 256 characters, so these pass unchanged.
        std::iota(map.begin(), map.begin() + 0x100, 0);
        std::iota(map.begin() + 0xD800, map.begin() + 0xE000, 0xD800);  // halves of characters
        return map;
    }

    std::u16string m_simplified, m_traditional;
};

// Made at the first use, and shared by all conversions and additions.
Forms& TheForms() {
    static Forms forms;
    return forms;
}

// Ever more rarely, until the server has answered, and not a hotel's network.
Routine Load(std::string address, void (*add)(std::string_view)) {
    for (double pause = 60;; pause *= 2) {
        const auto request = WebRequest::Get(address);
        co_await Until([&] { return request->Done(); });
        const std::string text = GTransWordsFunc::GetFileText(request->Text());
        if (request->Error().empty() && !Web::IsPage(text)) co_return add(text);
        if (request->Status() == 404) co_return;
        co_await Seconds(pause);
    }
}

}  // namespace

PacketText GBig5Fun::GetBytes(std::string_view text) {
    PacketText big5;
    // Enough for any text, since no character takes more bytes in Big5 than in UTF-8.
    big5.bytes.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        const char32_t character = Utf8::Next(text, at);
        const int length = GetLength(character);
        if (length == 2) big5.bytes += static_cast<char>(kPairs[character] >> 8);
        if (length > 0) big5.bytes += static_cast<char>(length == 2 ? kPairs[character] : character);
    }
    return big5;
}

std::string GBig5Fun::GetString(std::span<const uint8_t> big5) {
    std::string text;
    // Two bytes of Big5 become at most three of UTF-8.
    text.reserve(big5.size() * 3 / 2);
    for (size_t at = 0; at < big5.size() && big5[at] != 0;) {
        const uint8_t first = big5[at++];
        if (IsSingle(first)) {
            Utf8::Append(text, first);
        } else if (at < big5.size() && big5[at] != 0) {
            // The second byte is used up even if the pair means nothing, so one bad pair gives one
            // "?".
            Utf8::Append(text, Character(first, big5[at++]));
        } else {
            // A first byte at the end or before a zero. The zero isn't consumed and ends the loop.
            text += '?';
        }
    }
    return text;
}

int GBig5Fun::GetLength(char32_t character) {
    if (IsSingle(character)) return 1;
    return character < kPairs.size() && kPairs[character] != 0 ? 2 : 0;
}

int GBig5Fun::GetLength(std::string_view text) {
    int length = 0;
    for (size_t at = 0; at < text.size();) length += GetLength(Utf8::Next(text, at));
    return length;
}

std::string GBig5Fun::Substring(std::string_view text, int start, int count) {
    const PacketText big5 = GetBytes(text);
    // A start outside the text gives back the whole text; a start right at its end gives an empty
    // one. A count that reaches too far is cut short by substr.
    if (start < 0 || count < 0 || static_cast<size_t>(start) > big5.bytes.size()) return std::string(text);
    return GetString(PacketText{big5.bytes.substr(start, count)});
}

std::string GBig5Fun::Remove(std::string_view text, int start, int count) {
    PacketText big5 = GetBytes(text);
    if (start < 0 || count < 0 || static_cast<size_t>(start) > big5.bytes.size()) return std::string(text);
    big5.bytes.erase(start, count);
    return GetString(big5);
}

int GBig5Fun::CalcWarpPos(const PacketText& big5, int most) {
    if (most < 1) return -1;
    const std::span<const uint8_t> bytes = big5;
    // A text shorter than `most` gives `most`, not its own length, so the result can lie beyond
    // its end.
    if (bytes.size() < static_cast<size_t>(most)) return most;
    int cut = 0;
    // Steps from character to character and keeps the last place that isn't beyond `most`. For
    // characters of 1, 2 and 1 bytes, a `most` of 2 gives 1 and a `most` of 3 gives 3. At `most`
    // itself no byte is read, as the text may end there.
    for (int at = 0; at <= most; at += at < most && !IsSingle(bytes[at]) ? 2 : 1) cut = at;
    return cut;
}

std::string GBig5Fun::CutSysWord(std::string_view text) {
    std::string clean(text);
    // Where char is signed, the bytes of characters beyond ASCII are negative; the first test
    // keeps them. Tabs and line breaks go too.
    std::erase_if(clean, [](char c) { return c >= 0 && c < ' '; });
    return clean;
}

bool GBig5Fun::isBIG5(std::string_view text) { return BIG5Offset(text) >= 0; }

int GBig5Fun::BIG5Offset(std::string_view text) {
    size_t at = 0;
    const char32_t first = text.empty() ? 0 : Utf8::Next(text, at);
    if (GetLength(first) != 2) return -1;
    // 157 places to a row: the pair A4 40 is row 3, column 0, and so number 471.
    return ((kPairs[first] >> 8) - kFirstLead) * kColumns + Column(kPairs[first] & 0xFF);
}

std::string GBig5Fun::ToStringSimplified(std::string_view text) {
    std::u16string units = ToUtf16(text);
    // Before the conversion, because the words are listed in traditional characters and wouldn't
    // be found afterwards.
    if (HasWord(units)) ReplaceWords(units);
    return Forms::Convert(std::move(units), TheForms().toSimplified);
}

std::string GBig5Fun::ToStringTraditional(std::string_view text) {
    return Forms::Convert(ToUtf16(text), TheForms().toTraditional);
}

// The address has to end with a slash, as the path is simply appended.
Routine GBig5Fun::LoadExtraTWword(std::string address) {
    return Load(address + "Data/TWword.txt", &AddTraditional);
}
Routine GBig5Fun::LoadExtraCNword(std::string address) {
    return Load(address + "Data/CNword.txt", &AddSimplified);
}
// Lengthens one list only. The new characters take effect once AddSimplified has brought their
// partners, and the two may come in either order.
void GBig5Fun::AddTraditional(std::string_view characters) { TheForms().Add({}, characters); }
void GBig5Fun::AddSimplified(std::string_view characters) { TheForms().Add(characters, {}); }
void GBig5Fun::Reset() { TheForms() = Forms(); }

/*
 * Checks, masks, cuts and measures texts, and turns the marks in messages into what is shown.
 * Names and talk share the two word lists of gString. For messages, GetTransSymbolMsg goes through
 * kMarks in order: IsIn finds out whether a mark is used, then Replace swaps its two signs for
 * text, or Cut takes out the part between them, which is handed over in rMsgExtraOut.
 */
#include "client/base/rules/TextRules.h"

#include <fmt/format.h>

#include <algorithm>

#include "client/base/app/QZ.h"
#include "client/base/types/GBig5Fun.h"
#include "client/base/types/GivenName.h"
#include "client/base/types/TextParts.h"
#include "client/base/types/WordList.h"
#include "client/base/types/gString.h"
#include "client/base/types/rMsgExtraOut.h"
#include "engine/text/Utf8.h"

bool gGameRuleFunc::IsValidStr(std::string_view text) {
    return !gString::ForbidNames().OccursIn(text) && IsTalkValidStr(text);
}

bool gGameRuleFunc::IsTalkValidStr(std::string_view text) { return !gString::IllegalWords().OccursIn(text); }

std::string gGameRuleFunc::SubChinaTalkStr(std::string_view text) {
    const std::string_view said = Trim(text);
    // A text of nothing but blanks comes back as it is, blanks included.
    if (said.empty()) return std::string(text);
    return gString::ForbidNames().Mask(gString::IllegalWords().Mask(said));
}

bool gGameRuleFunc::CheckStrInArray(std::span<const std::string> words, std::string_view text) {
    const std::string traditional = GBig5Fun::ToStringTraditional(text);
    return std::any_of(words.begin(), words.end(), [&](const std::string& word) {
        // An empty word is skipped, since find() would report it in every text.
        return !word.empty() && (text.find(word) != text.npos || traditional.find(word) != traditional.npos);
    });
}

std::string gGameRuleFunc::ClipFixedWordNum(std::string& text, int byCharNum) {
    size_t end = 0;
    for (int width = 0; end < text.size();) {
        size_t next = end;
        width += Utf8::Next(text, next) < 128 ? 1 : 2;
        // With a width of 3, "abé" gives "ab" and leaves "é", which counts 2 and would make 4.
        // Without end > 0 a width too small for the first character would take nothing off, and a
        // caller that repeats this until the text is empty would never finish.
        if (width > byCharNum && end > 0) break;
        end = next;
    }
    std::string line = text.substr(0, end) + '\n';
    text.erase(0, end);
    return line;
}

gGameRuleFunc::WidgetTextInfo gGameRuleFunc::CalcWidgetTextInfo(std::string_view text, int most) {
    std::string plain(text);
    for (size_t from, to;
         (from = plain.find('[')) != plain.npos && (to = plain.find(']', from)) != plain.npos;)
        plain.erase(from, to - from + 1);
    // At least 1, or the division below could be by zero.
    most = std::max(most, 1);
    WidgetTextInfo info;
    for (std::string_view rest = plain; !rest.empty();) {
        // This has to be asked before CutStrBeforeKey takes the line off rest.
        const bool isLast = rest.find('\n') == rest.npos;
        const int width = GBig5Fun::GetLength(g_Func::CutStrBeforeKey(rest, "\n"));
        // A width of 45 with 20 to a line makes (45 + 19) / 20 = 3 lines. An empty line still
        // counts as one if a line feed follows it.
        info.NumLines += std::max((width + most - 1) / most, isLast ? 0 : 1);
        info.NumMaxLength = std::max(info.NumMaxLength, std::min(width, most));
    }
    return info;
}

std::string gGameRuleFunc::DECtoBIN(uint8_t value) { return fmt::format("{:08b}", value); }
std::string gGameRuleFunc::DECtoBIN_Trans10to2(uint8_t value) { return fmt::format("{:b}", value); }

namespace {

// A mark is a letter, small or capital, behind "#"; "/#" and the letter close it.
struct Mark {
    // Has to be a small letter, as Opening works out the capital from its distance to 'a'.
    char letter;
    std::string_view begin, end;  // what replaces the two
    // Or what the part between them is; it isn't shown.
    E_MsgSyntaxExtraKind kind = E_MsgSyntaxExtraKind::None;

    std::string Opening(int form) const { return {'#', form == 0 ? letter : char(letter - 'a' + 'A')}; }
    std::string Closing(int form) const { return '/' + Opening(form); }
};

constexpr Mark kMarks[] = {
    {'r', "[FF0000]", "[-]"},
    {'b'},  // bold, which labels can't show
    {'s', "", "", E_MsgSyntaxExtraKind::PlaySEB},
    {'p'},  // a price
    {'n'},  // the player's name
    {'e', "\n"},
    {'g'},
    {'f', "", "", E_MsgSyntaxExtraKind::BigFace},
};

bool IsIn(const Mark& mark, std::string_view message) {
    const auto has = [message](const std::string& text) { return message.find(text) != message.npos; };
    return (has(mark.Opening(0)) || has(mark.Opening(1))) && (has(mark.Closing(0)) || has(mark.Closing(1)));
}

// The closing marks contain the opening ones, so they go first.
void Replace(const Mark& mark, std::string& message) {
    for (const int form : {0, 1}) message = ReplaceAll(message, mark.Closing(form), mark.end);
    for (const int form : {0, 1}) message = ReplaceAll(message, mark.Opening(form), mark.begin);
}

// Takes out each part between two marks; the last one counts.
std::string Cut(const Mark& mark, std::string& message) {
    std::string part;
    for (const int form : {0, 1})
        while (message.find(mark.Opening(form)) != message.npos) {
            const int closing = message.find(mark.Closing(0)) != message.npos ? 0 : 1;
            const size_t end = message.find(mark.Closing(closing));
            // An opening sign without a closing one stays in the text; going on would loop for
            // ever.
            if (end == message.npos) break;
            std::string_view before = std::string_view(message).substr(0, end);
            const std::string_view inside = g_Func::CutStrAfterKey(before, mark.Opening(form));
            // Copied before message changes, because inside only points into it.
            part = inside;
            message = std::string(before) + message.substr(end + mark.Closing(closing).size());
        }
    return part;
}

}  // namespace

std::string gGameRuleFunc::GetTransSymbolMsg(std::string_view message, rMsgExtraOut& extra) {
    // Cleared first, so nothing from an earlier message is left when this one has no sound or
    // face.
    extra = {};
    std::string shown(message);
    const auto me = QZ::PlayerName();
    for (Mark mark : kMarks) {
        // Asked of the message as it came, though the changes are made in shown.
        if (!IsIn(mark, message)) continue;
        // Without a player name begin stays empty, and the signs just vanish.
        if (me && mark.letter == 'n') mark.begin = me->Shown();
        // The sound comes before the face in kMarks, so a message with both hands over the face.
        // An empty part doesn't replace an earlier one.
        if (mark.kind == E_MsgSyntaxExtraKind::None)
            Replace(mark, shown);
        else if (std::string part = Cut(mark, shown); !part.empty())
            extra = {mark.kind, std::move(part)};
    }
    return shown;
}

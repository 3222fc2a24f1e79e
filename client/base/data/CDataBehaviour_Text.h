#pragma once
// A table of text lines, in UTF-8, or in Big5 where the bytes are no UTF-8. A line that makes no sense costs
// itself: it is logged with its number, and the others are read.
#include <stdexcept>

#include "client/base/data/CDataBehaviour.h"
#include "client/base/types/Numbers.h"

class CDataBehaviour_Text : public CDataBehaviour {
public:
    virtual bool LoadDataFromTextResource(std::string_view text);

protected:
    // Whether a bad line makes the load fail, although the others were read.
    enum class BadLines { GoOn, Fail };
    // Where a line is cut off that ends in a comment.
    enum class Comments { AtSlashes, BeforeTheBlank };
    CDataBehaviour_Text(BadLines badLines, Comments comments) : m_badLines(badLines), m_comments(comments) {}

    struct BadLine : std::runtime_error {
        using runtime_error::runtime_error;
    };
    using Fields = std::vector<std::string_view>;

    virtual void Clear() = 0;                          // before each load
    virtual void ReadLine(std::string_view line) = 0;  // trimmed and not empty; throws BadLine

    static Fields Split(std::string_view line, char separator);         // keeps what is empty
    static bool Same(std::string_view word, std::string_view keyword);  // in capital or small letters
    void StopReading() { m_stopped = true; }                            // the lines that follow don't count
    // A field as a number, 0 when there is none.
    template <class T>
    static T Number(const Fields& fields, size_t index) {
        return index < fields.size() ? ParseNumber<T>(fields[index]).value_or(0) : 0;
    }
    // A field as a number that T can hold and that isn't below `least`; else throws BadLine.
    template <class T>
    static T Needed(const Fields& fields, size_t index, T least = 0) {
        const auto number = index < fields.size() ? ParseNumber<T>(fields[index]) : std::nullopt;
        if (!number || *number < least) ThrowBadNumber(fields, index);
        return *number;
    }

private:
    bool LoadDataFromBytes(Bytes file) override;
    bool MayBeEmpty() const override { return true; }
    [[noreturn]] static void ThrowBadNumber(const Fields& fields, size_t index);

    BadLines m_badLines;
    Comments m_comments;
    bool m_stopped = false;
};

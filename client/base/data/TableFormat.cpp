/*
 * Turns the packed records of a binary table into structs and back, guided by a list of fields.
 * TableFormat checks the version and steps through the file, while RecordLayout walks the fields
 * of one record and calls the nested layout for a field made of records. Reader and writer share
 * the list, so changing its order or a width changes the file format for both. Numbers are copied
 * in the machine's own byte order.
 */
#include "client/base/data/TableFormat.h"

#include <cmath>

#include "engine/core/Log.h"

namespace {

constexpr size_t kMostRecords = 65535;  // read from a table with a version

// Calls `use` with a zero of the field's kind of number.
template <class Use>
auto WithNumber(TableField::Kind kind, Use&& use) {
    // The zero only carries its type, so a generic lambda can work on the right kind of number.
    // Text and Record would fall into the double branch; callers must sort them out first.
    switch (kind) {
        case TableField::Kind::Byte:
            return use(uint8_t{});
        case TableField::Kind::Word:
            return use(uint16_t{});
        case TableField::Kind::Int:
            return use(int32_t{});
        default:
            return use(double{});
    }
}

// A mirrored text stands backwards at the end of the field, before a last byte that is ignored.
// With width 6 and the bytes 0 0 c b a 0, the last zero among the first five is at 1, the length
// is 5 - 1 - 1 = 3, and the reversed copy is "abc". Without any zero the text fills width - 1
// bytes. The copy lives in `texts`, which must outlast the record.
TableText KeepText(const uint8_t* from, int width, bool mirrored, std::pmr::memory_resource& texts) {
    const auto* bytes = reinterpret_cast<const char*>(from);
    const std::string_view field(bytes, width - 1);
    const size_t zero = mirrored ? field.rfind('\0') : field.find('\0');
    const size_t length = zero == field.npos ? field.size() : mirrored ? field.size() - 1 - zero : zero;
    if (length == 0) return {};
    char* text = static_cast<char*>(texts.allocate(length + 1, 1));
    if (mirrored)
        std::reverse_copy(field.end() - length, field.end(), text);
    else
        std::copy_n(field.begin(), length, text);
    text[length] = '\0';
    return TableText(text);
}

}  // namespace

// The width in the file starts as the size in memory, which is right for numbers; texts and nested
// records replace it afterwards.
TableField::TableField(const char* name, Kind kind, size_t offset, size_t stride, int count)
    : m_name(name),
      m_kind(kind),
      m_count(count),
      m_width(static_cast<int>(stride)),
      m_offset(offset),
      m_stride(stride) {}

// Only the pointer is kept, so `parts` must outlive the field, as the static layouts do.
void TableField::SetParts(const RecordLayout& parts) {
    m_parts = &parts;
    m_width = parts.Width();
}

void TableField::Set(void* record, int index, double number) const {
    if (m_kind == Kind::Text || m_kind == Kind::Record) throw std::invalid_argument(m_name + " is no number");
    WithNumber(m_kind, [&](auto zero) {
        using V = decltype(zero);
        using Limits = std::numeric_limits<V>;
        // 300 or 2.5 is refused for a byte, and NaN for every whole-number kind, because it never
        // equals its own floor. Doubles pass unchecked.
        if (std::is_integral_v<V> &&
            (number != std::floor(number) || number < Limits::lowest() || number > Limits::max()))
            throw std::invalid_argument(fmt::format("{} can't be {}", m_name, number));
        *static_cast<V*>(Element(record, index)) = static_cast<V>(number);
    });
}

// Adds up widths in the file, not in memory: OneWMG comes to 21 + 4 + 4 = 29 bytes.
RecordLayout::RecordLayout(std::initializer_list<TableField> fields) : m_fields(fields) {
    for (const TableField& field : m_fields) m_width += field.m_width * field.m_count;
}

bool RecordLayout::Read(const uint8_t* from, void* record, const gDataFunc::Keys& keys,
                        std::pmr::memory_resource& texts) const {
    bool good = true;
    for (const TableField& field : m_fields) {
        char* to = static_cast<char*>(field.Element(record, 0));
        // Two cursors run side by side: `to` moves by the element's size in memory, `from` by its
        // width in the file. A bad value doesn't stop the loop, so the fields after it are still
        // read from their right places.
        for (int i = 0; i < field.m_count; ++i, to += field.m_stride, from += field.m_width) {
            if (field.m_kind == TableField::Kind::Text)
                *reinterpret_cast<TableText*>(to) = KeepText(from, field.m_width, field.m_mirrored, texts);
            else if (field.m_parts)
                good &= field.m_parts->Read(from, to, keys, texts);
            else
                good &= WithNumber(field.m_kind, [&](auto value) {
                    // Goes through memcpy because a number may start at any byte of the file.
                    std::memcpy(&value, from, sizeof(value));
                    bool fits = true;
                    if constexpr (gDataFunc::kScrambled<decltype(value)>)
                        fits = gDataFunc::Unscramble(value, keys);
                    std::memcpy(to, &value, sizeof(value));
                    return fits;
                });
        }
    }
    return good;
}

void RecordLayout::Write(std::vector<uint8_t>& to, const void* record, const gDataFunc::Keys& keys) const {
    for (const TableField& field : m_fields) {
        const char* from = static_cast<const char*>(field.Element(const_cast<void*>(record), 0));
        for (int i = 0; i < field.m_count; ++i, from += field.m_stride) {
            if (field.m_parts) {
                field.m_parts->Write(to, from, keys);
                continue;
            }
            const size_t at = to.size();
            // The new bytes are zeros, which gives a text its padding and its closing zero.
            to.resize(at + field.m_width);
            if (field.m_kind == TableField::Kind::Text) {
                const std::string_view text = reinterpret_cast<const TableText*>(from)->Big5();
                if (static_cast<int>(text.size()) >= field.m_width)
                    throw std::invalid_argument(fmt::format("{} has {} Big5 bytes, but {} fit", field.Name(),
                                                            text.size(), field.m_width - 1));
                std::copy(text.begin(), text.end(), to.begin() + at);
                // Turns round all but the last byte, padding included: "abc" in a width of 6
                // becomes 0 0 c b a 0, as KeepText expects.
                if (field.m_mirrored) std::reverse(to.begin() + at, to.end() - 1);
                continue;
            }
            WithNumber(field.m_kind, [&](auto value) {
                std::memcpy(&value, from, sizeof(value));
                if constexpr (gDataFunc::kScrambled<decltype(value)>)
                    if (!gDataFunc::Scramble(value, keys))
                        throw std::invalid_argument(field.Name() + " is too large for the table's keys");
                std::memcpy(to.data() + at, &value, sizeof(value));
            });
        }
    }
}

TableFormat::TableFormat(const char* file, const gDataFunc::Keys& keys, const Version& version,
                         RecordLayout layout)
    : m_file(file), m_keys(keys), m_layout(std::move(layout)), m_version(version.number) {
    // Finds the version's offset by adding up the fields before it. The field may be at most four
    // bytes wide, since that many are compared with m_version.
    if (!version.field) return;
    for (const TableField& field : m_layout.Fields()) {
        m_versionWidth = field.Width();
        if (field.Name() == version.field) return;
        m_versionAt += field.Width() * field.Count();
    }
    throw std::logic_error(m_file + " has no field " + version.field);
}

// The same `record` is filled again for each row, so `take` must copy what it wants to keep. A row
// with a bad value is still handed over.
bool TableFormat::Read(std::span<const uint8_t> file, void* record, std::pmr::memory_resource& texts,
                       const std::function<void()>& take) const {
    const size_t width = m_layout.Width();
    size_t count = file.size() / width;
    const uint8_t* from = file.data();
    if (m_versionWidth) {
        // The version is compared as raw bytes, so it stands unscrambled in the file. The whole
        // first record serves as its header and is never handed to `take`.
        if (count == 0 || std::memcmp(from + m_versionAt, &m_version, m_versionWidth) != 0) {
            Log::Error(m_file, "{}檔頭版本錯誤", m_file);
            return false;
        }
        from += width;
        count = std::min(count - 1, kMostRecords);
    }
    if (const size_t rest = file.size() % width)
        Log::Warning(m_file, "the last record is cut off: {} of {} bytes", rest, width);
    size_t bad = 0;
    for (size_t i = 0; i < count; ++i, from += width) {
        bad += !m_layout.Read(from, record, m_keys, texts);
        take();
    }
    if (bad) Log::Warning(m_file, "{} records hold values that can't be unscrambled", bad);
    // An empty file is a good table without records, but only where there is no version to check.
    return file.size() >= width || file.empty();
}

// The header that Read skips: a record of zeros with the version in its field, or nothing for a
// table without a version.
std::vector<uint8_t> TableFormat::Begin() const {
    std::vector<uint8_t> file(m_versionWidth ? m_layout.Width() : 0);
    if (m_versionWidth) std::memcpy(file.data() + m_versionAt, &m_version, m_versionWidth);
    return file;
}

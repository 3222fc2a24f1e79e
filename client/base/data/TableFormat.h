#pragma once
// Each binary table is described once, for its reader and for its writer: the file's name, how it is
// scrambled, its version, and the fields of a record in the order of the file.
//
//   const TableFormat& COneTalkData::Format() {
//       using T = COneTalkData;
//       static const TableFormat format("Talk.dat", TableKeys::Talk, {"ID", 3},
//                                       {FIELD(ID), FIELD(TalkMemo, 255)});
//       return format;
//   }
#include <array>
#include <functional>
#include <memory_resource>

#include "client/base/data/TableText.h"
#include "client/base/data/gDataFunc.h"

class RecordLayout;

// The field `name` of the record T. A text is followed by its width in the file, an array by the elements
// that come here.
#define FIELD(name, ...) TableField(#name, &T::name __VA_OPT__(, ) __VA_ARGS__)

class TableField {
public:
    enum class Kind : uint8_t { Byte, Word, Int, Double, Text, Record };
    struct Elements {  // which ones of an array the file holds at this place
        int first, count;
    };

    template <class R, class V>
    TableField(const char* name, V R::* member)
        : TableField(name, KindOf<V>(), OffsetOf(member), sizeof(V), 1) {}
    template <class R, class V, size_t N>
    TableField(const char* name, std::array<V, N> R::* member, Elements elements = {0, N})
        : TableField(name, KindOf<V>(), OffsetOf(member) + elements.first * sizeof(V), sizeof(V),
                     elements.count) {
        if constexpr (requires { V::Layout(); }) SetParts(V::Layout());
    }
    template <class R>
    TableField(const char* name, TableText R::* member, int width, bool mirrored = true)
        : TableField(name, Kind::Text, OffsetOf(member), sizeof(TableText), 1) {
        m_width = width;
        m_mirrored = mirrored;
    }

    const std::string& Name() const { return m_name; }
    Kind GetKind() const { return m_kind; }
    int Count() const { return m_count; }
    int Width() const { return m_width; }  // of one element in the file
    const RecordLayout* Parts() const { return m_parts; }
    void* Element(void* record, int index) const {
        return static_cast<char*>(record) + m_offset + index * m_stride;
    }

    // Puts a number where the reader would. Throws std::invalid_argument when it doesn't fit there.
    void Set(void* record, int index, double number) const;

private:
    friend class RecordLayout;
    template <class V>
    static constexpr Kind KindOf() {
        if constexpr (std::is_same_v<V, uint8_t>)
            return Kind::Byte;
        else if constexpr (std::is_same_v<V, uint16_t>)
            return Kind::Word;
        else if constexpr (std::is_same_v<V, int32_t>)
            return Kind::Int;
        else if constexpr (std::is_same_v<V, double>)
            return Kind::Double;
        else
            return static_cast<void>(&V::Layout), Kind::Record;
    }
    template <class R, class V>
    static size_t OffsetOf(V R::* member) {
        static const R sample{};
        return reinterpret_cast<const char*>(&(sample.*member)) - reinterpret_cast<const char*>(&sample);
    }
    TableField(const char* name, Kind kind, size_t offset, size_t stride, int count);
    void SetParts(const RecordLayout& parts);

    std::string m_name;
    Kind m_kind;
    bool m_mirrored = false;
    int m_count;
    int m_width;
    size_t m_offset;
    size_t m_stride;
    const RecordLayout* m_parts = nullptr;
};

class RecordLayout {
public:
    RecordLayout(std::initializer_list<TableField> fields);

    const std::vector<TableField>& Fields() const { return m_fields; }
    int Width() const { return m_width; }  // of a record in the file

    // Takes Width() bytes and puts texts into `texts`.
    // False when a value can't be unscrambled; it reads as 0.
    bool Read(const uint8_t* from, void* record, const gDataFunc::Keys& keys,
              std::pmr::memory_resource& texts) const;
    // Appends the record. Throws std::invalid_argument when a value can't be scrambled or a text is too long.
    void Write(std::vector<uint8_t>& to, const void* record, const gDataFunc::Keys& keys) const;

private:
    std::vector<TableField> m_fields;
    int m_width = 0;
};

class TableFormat {
public:
    // The field of the first record that holds it; a table without one begins with a real record.
    struct Version {
        const char* field = nullptr;
        int number = 0;
    };

    TableFormat(const char* file, const gDataFunc::Keys& keys, const Version& version, RecordLayout layout);

    const std::string& File() const { return m_file; }
    const RecordLayout& Layout() const { return m_layout; }

    // Reads one record after the other into `record` and calls `take` for each.
    // False, with a logged line, when the version is wrong or the file holds
    // no whole record. A record that is cut off at the end is left out.
    bool Read(std::span<const uint8_t> file, void* record, std::pmr::memory_resource& texts,
              const std::function<void()>& take) const;
    // The file as it is served: its beginning, and one record after the other.
    std::vector<uint8_t> Begin() const;
    void Append(std::vector<uint8_t>& file, const void* record) const {
        m_layout.Write(file, record, m_keys);
    }

private:
    std::string m_file;
    gDataFunc::Keys m_keys;
    RecordLayout m_layout;
    int32_t m_version;
    int m_versionAt = 0;     // in the first record
    int m_versionWidth = 0;  // 0: no version
};

/*
 * Keeps the merged event file in memory and decodes scenes from it on demand. LoadMergeList reads
 * the header, the index and the scene names; FindOne then gives an index entry, and ReadEve turns
 * the block at its position into a TRE_Scene. Write builds a file of the same form. Reader and
 * Writer both run through the Lay functions, which name the fields in file order, so a change
 * there alters reading and writing together.
 */
#include "client/base/data/events/EventArchive.h"

#include <cstring>

#include "client/base/types/GBig5Fun.h"
#include "client/base/types/Numbers.h"
#include "engine/core/Log.h"

namespace {

constexpr const char* kWho = "Eve.emg";

// An entry takes 10 bytes in the file, 2 + 2 + 4 + 2, as its fields are laid one by one without
// the padding of the struct. kIndexEntry in Write relies on this.
struct rdEveMrgHead {
    uint16_t EveNo = 0, BGroundNo = 0;
    int32_t Pos = 0;
    uint16_t Size = 0;
};

// A Big5 text in a field of so many bytes, the last of which never belongs to it.
struct Text {
    std::string& text;
    size_t width;
    bool mirrored = false;

    // Done twice, it gives the text back. The one or two bytes in the middle stay.
    void Mirror(std::span<uint8_t> field) const {
        // For a width of 20 there are nine swaps, from 0 with 19 up to 8 with 11, and bytes 9 and
        // 10 stay.
        for (size_t i = 0; mirrored && i < (width - 1) / 2; ++i) std::swap(field[i], field[width - 1 - i]);
    }
};
Text Mirrored(std::string& text) { return {text, 20, true}; }

// A count of this type and then as many records.
template <class Count, class T>
struct List {
    std::vector<T>& records;
    size_t most;
    const char* label;  // for the log, while it is read
};
template <class Count = uint8_t, class T>
List<Count, T> Counted(std::vector<T>& records, size_t most, const char* label = nullptr) {
    return {records, most, label};
}

// --- The layout, for reading and for writing: `io` takes the fields in their order.

void Lay(auto& io, TPoint& r) { io(r.x, r.y); }
void Lay(auto& io, FMotionNode& r) { io(r.At, r.Wait); }
void Lay(auto& io, rdEveMrgHead& r) { io(r.EveNo, r.BGroundNo, r.Pos, r.Size); }
// These fields have to add up to kNameBytes in ReadIndex: 24 less 21 for the name leaves 3 for the
// other two.
void Lay(auto& io, rRESceneInfo& r) { io(r.No, r.Tag, Text{r.Name, 21}); }
void Lay(auto& io, TGroupItem& r) { io(r.No, r.Percent); }
void Lay(auto& io, rdItrSubItem& r) { io(r.No, r.DbNo, r.DbKind, r.Kind); }
void Lay(auto& io, rdBattleMember& r) { io(r.ID, r.Idx); }

void Lay(auto& io, rd_ReParaNode& r) {
    io(r.No, r.Used, r.Speed, r.PosNum);
    if (r.No > 10) throw std::out_of_range(fmt::format("there is no path {}", r.No));
    for (TPoint& point : r.Position) io(point);
}
// The common start of several records. It has a name of its own because Lay, called with the
// derived record, would pick the same overload again.
void LayVender(auto& io, TEveVender& r) {
    io(Text{r.Name, 20}, r.BaseDefine, r.Left, r.Top, Counted(r.EveNoAry, 10), Counted(r.LeadEveNoAry, 10),
       r.SignIcon);
}
void Lay(auto& io, TRe_Npc& r) {
    LayVender(io, r);
    io(r.ID, r.Dir, r.MoveMode, r.GoBackMode, Counted(r.NodeAry, 50), r.MoveSpeed, r.TraceMode, r.TraceRangeW,
       r.TraceRangeH, r.TraceGapTime, r.BuyKind, Counted(r.ParaNodeAry, 255, ":: ParaNode"), r.AssignPose,
       r.AssignStep, r.BaseOffSetY);
}
void Lay(auto& io, TRE_Door& r) {
    LayVender(io, r);
    io(r.Right, r.Bottom, r.SignType, r.SignX, r.SignY);
}
void Lay(auto& io, TRE_Mine& r) {
    LayVender(io, r);
    io(r.Right, r.Bottom, r.MineSize_Type, r.OccurPercent);
}
void Lay(auto& io, TRE_Goods& r) {
    LayVender(io, r);
    io(r.ID, r.RebornTime, r.bEnableEve, r.BaseOffSetY);
}
void Lay(auto& io, rdCdn& r) {
    io(r.No, r.ParaMain, r.ParaKind, r.ParaStyle, r.ParaType, r.ParaOpt, r.ParaVal, r.GroupNum, r.ParaClass1,
       r.ParaClass2);
}
void Lay(auto& io, TCdnData& r) { io(r.Data, Counted(r.ResultAry, 30, "->Result.")); }
// ResultAry within CdnAry is the deepest nesting: two lists, which is what Reader::m_levels has
// room for. A third level would make its at() throw.
void Lay(auto& io, TEveData& r) { io(r.OccurType, Mirrored(r.Name), Counted(r.CdnAry, 30, "->Cdn.")); }
void Lay(auto& io, TGroup& r) {
    // The name isn't kept: it is read into a local and written as an empty one.
    std::string name;
    io(Mirrored(name), r.Group_Mode, r.EveNo, r.CdnNo, r.Percent, Counted<uint16_t>(r.GroupItemAry, 30));
}
void Lay(auto& io, TConvey& r) {
    io(Mirrored(r.Name), r.DestNo, r.AppearX, r.AppearY, r.AppearDir, r.LinkNum);
}
void Lay(auto& io, TInteract& r) { io(Mirrored(r.Name), r.FormKind, r.LinkNum, Counted(r.SubItemAry, 10)); }
void Lay(auto& io, TBattle& r) {
    LayVender(io, r);
    io(r.MusicType, r.LinkNum, r.bCantJoin, Counted(r.LeftMembers, 24, ".MemberAry[Left]"),
       Counted(r.RightMembers, 24, ".MemberAry[Right]"), r.bCantWin);
}
// The order of the calls is the order in the file. The last argument is the highest slot allowed,
// not a number of records.
void LaySections(auto& io, TRE_Scene& r) {
    io.Section("Npc", r.NpcAry, 100);
    io.Section("Door", r.DoorAry, 300);
    io.Section("Mine", r.MineAry, 30);
    io.Section("Goods", r.GoodsAry, 255);
    io.Section("Eve", r.EveAry, 100);
    io.Section("Group", r.GrpAry, 150);
    io.Section("Convey", r.CvyAry, 300);
    io.Section("Interact", r.ItrAry, 50);
    io.Section("Battle", r.BattleAry, 100);
    io.Section("LeadEve", r.LeadEveAry, 50);
    io.Section("LeadGroup", r.LeadGrpAry, 150);
}

void CheckRoom(size_t number, size_t most, std::string_view what) {
    if (number > most) throw std::out_of_range(fmt::format("{} {} is more than {}", what, number, most));
}

// Throws std::out_of_range where the data end or a number has no room, and then knows where it stood.
class Reader {
public:
    Reader(std::span<const uint8_t> data, int64_t position) : m_rest(data) { Take(Narrow<size_t>(position)); }

    void operator()(auto&&... fields) { (Field(fields), ...); }

    template <class T>
    void Section(const char* name, Slots<T>& slots, size_t lastSlot) {
        m_section = name;
        m_record = 0;
        for (const int count = Number<uint16_t>(); m_record < count;) {
            // Counted up before anything of the record is read, so that Place gives the record
            // that failed, starting from 1.
            ++m_record;
            const auto slot = Number<uint16_t>();
            CheckRoom(slot, lastSlot, "the slot");
            Lay(*this, slots[slot]);
        }
        slots.erase(0);  // may be written, but nothing can name it
    }

    std::string Step() const { return fmt::format("Read {}.", m_section); }
    // For the third result in the second condition of the fifth event, this gives "Read
    // Eve->Cdn->Result." with the numbers 5, 2 and 3. Without a label on the outer list, the text
    // is that of Step.
    std::string Place() const {
        std::string label = fmt::format("Read {}", m_section);
        for (const Level& level : m_levels) {
            if (!level.label) continue;
            if (label.ends_with('.')) label.pop_back();
            label += level.label;
        }
        return fmt::format("{}; ErrNo1: {}; ErrNo2: {}; ErrNo3: {}", m_levels[0].label ? label : Step(),
                           m_record, m_levels[0].record, m_levels[1].record);
    }

private:
    std::span<const uint8_t> Take(size_t count) {
        if (count > m_rest.size()) throw std::out_of_range("the file ends too soon");
        return std::exchange(m_rest, m_rest.subspan(count)).first(count);
    }
    template <class T>
    T Number() {
        T value;
        std::memcpy(&value, Take(sizeof value).data(), sizeof value);
        return value;
    }

    template <class T>
    void Field(T& field) {
        // A bool may hold nothing but true or false, so the stored byte goes through a number
        // first.
        if constexpr (std::is_same_v<T, bool>)
            field = Number<uint8_t>() != 0;
        else if constexpr (std::is_arithmetic_v<T>)
            field = Number<T>();
        else
            Lay(*this, field);
    }
    void Field(Text& field) {
        const auto stored = Take(field.width);
        std::vector<uint8_t> bytes(stored.begin(), stored.end());
        // Turned back before the last byte is cut off, since a mirrored field has that byte in
        // front.
        field.Mirror(bytes);
        field.text = GBig5Fun::GetString(std::span(bytes).first(field.width - 1));
    }
    template <class Count, class T>
    void Field(List<Count, T>& list) {
        const auto count = Number<Count>();
        CheckRoom(count, list.most, "the count");
        Level& level = m_levels.at(m_depth++) = {list.label};
        list.records.assign(count, {});
        for (T& record : list.records) {
            ++level.record;
            Field(record);
        }
        // Reached when the whole list has been read. After an exception the levels stay as they
        // were, which Place needs.
        m_levels[--m_depth] = {};
    }

    struct Level {
        const char* label = nullptr;
        int record = 0;
    };
    std::span<const uint8_t> m_rest;
    const char* m_section = "SceneHead";
    int m_record = 0;
    std::array<Level, 2> m_levels;  // the lists within the record
    size_t m_depth = 0;
};

class Writer {
public:
    std::vector<uint8_t> bytes;

    void operator()(auto&&... fields) { (Field(fields), ...); }

    template <class T>
    void Section(const char* name, Slots<T>& slots, size_t lastSlot) {
        (*this)(Narrow<uint16_t>(slots.size()));
        for (auto& [slot, record] : slots) {
            CheckRoom(slot, lastSlot, name);
            (*this)(slot, record);
        }
    }

private:
    template <class T>
    void Field(T& field) {
        if constexpr (std::is_arithmetic_v<T>) {
            const auto* first = reinterpret_cast<const uint8_t*>(&field);
            bytes.insert(bytes.end(), first, first + sizeof field);
        } else {
            Lay(*this, field);
        }
    }
    void Field(Text& field) {
        const PacketText big5 = GBig5Fun::GetBytes(field.text);
        const size_t room = field.width - 1, begin = bytes.size();
        // A text that is too long is shortened to what CalcWarpPos gives, not refused. The resize
        // below fills the rest of the field with zeros, and the mirroring comes last because it
        // works on the whole field.
        const size_t length =
            big5.bytes.size() <= room ? big5.bytes.size() : GBig5Fun::CalcWarpPos(big5, room);
        bytes.resize(begin + field.width);
        std::copy_n(big5.bytes.begin(), length, bytes.begin() + begin);
        field.Mirror(std::span(bytes).subspan(begin));
    }
    template <class Count, class T>
    void Field(List<Count, T>& list) {
        // Each limit in the layout fits its count type, so the cast after this check loses
        // nothing.
        CheckRoom(list.records.size(), list.most, "the count");
        (*this)(static_cast<Count>(list.records.size()));
        for (T& record : list.records) Field(record);
    }
};

}  // namespace

bool EventArchive::LoadMergeList(std::vector<uint8_t> file) {
    m_file = std::move(file);
    m_index.clear();
    // A failure can leave the index half filled, so it is emptied again below.
    if (Log::Guard(kWho, [&] { ReadIndex(); })) return true;
    m_index.clear();
    return false;
}

void EventArchive::ReadIndex() {
    Reader in(m_file, 0);
    double MakeTime = 0;
    int32_t FileCount = 0;
    in(MakeTime, FileCount);
    if (FileCount < 1 || FileCount > UINT16_MAX)
        throw std::out_of_range(fmt::format("Eve.emg檔頭資訊有誤! 總筆數={}!", FileCount));
    // Written in this form, the test refuses NaN as well.
    if (!(MakeTime > 0)) throw std::out_of_range(fmt::format("Eve.emg檔頭資訊有誤! 建立時間={}!", MakeTime));

    // Declared outside the loop, because the last entry tells where the names begin, even if its
    // EveNo is 0.
    rdEveMrgHead head;
    for (int i = 0; i < FileCount; ++i) {
        in(head);
        if (head.EveNo) m_index.emplace(head.EveNo, TBk_EveMrgInfo{head.BGroundNo, head.Pos, head.Size});
    }

    // The names follow the block of the last entry. What a file that ends before them or within lacks is 0.
    constexpr size_t kNameBytes = 24;
    const int64_t namesBegin = int64_t{head.Pos} + head.Size;
    // Starts as two zero bytes, which is a count of 0, for a file that ends before the names.
    std::vector<uint8_t> stored(sizeof(uint16_t));
    if (namesBegin >= 0 && namesBegin + std::ssize(stored) <= std::ssize(m_file))
        stored.assign(m_file.begin() + namesBegin, m_file.end());
    // A count of 3 needs 2 + 3 * 24 = 74 bytes. If the file has 50 left, 24 zeros are added, and
    // the third name reads as No 0, which the loop below drops.
    const size_t whole = sizeof(uint16_t) + (stored[0] | stored[1] << 8) * kNameBytes;
    stored.resize(std::max(stored.size(), whole));
    std::vector<rRESceneInfo> names;
    Reader(stored, 0)(Counted<uint16_t>(names, UINT16_MAX));
    // Without new names, those of an earlier load stay.
    if (names.empty()) return;
    m_names.clear();
    for (rRESceneInfo& name : names)
        if (name.No) m_names.emplace(name.No, std::move(name));
    Log::Debug(kWho, "讀Eve.emg成功! EveMrgList共計{}筆! SceneInfoArray共計{}筆!", m_index.size(),
               m_names.size());
}

// The pointer leads into m_index, so it must not be used after the next LoadMergeList.
const TBk_EveMrgInfo* EventArchive::FindOne(uint16_t wEveNo) const {
    const auto found = m_index.find(wEveNo);
    return found == m_index.end() ? nullptr : &found->second;
}

std::optional<TRE_Scene> EventArchive::ReadEve(const TBk_EveMrgInfo& block) const {
    // The Reader is made outside the try. A position beyond the file is moved to its end, so that
    // the constructor doesn't throw and the first field does, where it is caught and logged.
    const bool inside = block.position >= 0 && block.position <= std::ssize(m_file);
    Reader in(m_file, inside ? block.position : std::ssize(m_file));
    try {
        TRE_Scene scene;
        in(scene.MapNo, scene.VerEveFmt);
        if (scene.VerEveFmt == TRE_Scene::kVersion) {
            LaySections(in, scene);
            return scene;
        }
        Log::Warning(kWho, "所要開啟的事件檔版本: {} 與編輯器事件版本: {}不符!!", scene.VerEveFmt,
                     TRE_Scene::kVersion);
    } catch (const std::out_of_range& error) {
        Log::Warning(kWho, "發生錯誤!! TMainForm.ReadClsFmt()\r{}; {}", in.Place(), error.what());
        Log::Warning(kWho, "Fail!! When {}", in.Step());
    }
    Log::Warning(kWho, "讀檔失敗!!!\r{}", in.Step());
    return std::nullopt;
}

// The entries are a copy because the layout takes references that it may change. An empty list
// gives a file that ReadIndex refuses, as it wants at least one entry.
std::vector<uint8_t> EventArchive::Write(std::vector<Entry> entries, double MakeTime) {
    constexpr size_t kHead = 12, kIndexEntry = 10;
    Writer file, blocks;
    std::vector<rRESceneInfo> names;
    file(MakeTime, Narrow<int32_t>(entries.size()));
    for (auto& [info, scene] : entries) {
        const size_t begin = blocks.bytes.size();
        blocks(scene.MapNo, scene.VerEveFmt);
        LaySections(blocks, scene);
        // Only the size of the last block counts for a reader.
        const size_t size = blocks.bytes.size() - begin;
        // Positions count from the start of the file: with two entries, the first block is at 12 +
        // 2 * 10 = 32. ReadIndex finds the names by the position and size of the last block, so
        // that size has to be exact, while the others may be limited.
        file(rdEveMrgHead{info.No, scene.MapNo, Narrow<int32_t>(kHead + kIndexEntry * entries.size() + begin),
                          &info == &entries.back().info ? Narrow<uint16_t>(size) : Limit<uint16_t>(size)});
        names.push_back(info);
    }
    blocks(Counted<uint16_t>(names, UINT16_MAX));
    file.bytes.insert(file.bytes.end(), blocks.bytes.begin(), blocks.bytes.end());
    return std::move(file.bytes);
}

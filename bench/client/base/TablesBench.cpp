// The start-up tables at the size of a grown game: reading them from the bytes of their files, and the memory
// that they then take.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <deque>

#include "client/base/data/CBuildingDataManager.h"
#include "client/base/data/CCompound2DataManager.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CMarkDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/CTalkDataManager.h"
#include "client/base/types/GBig5Fun.h"
#include "engine/core/SceneObject.h"
#include "engine/core/World.h"

namespace {

// Builds table files in memory, has the managers load them, and compares the heap they hold with
// the size of the files. This function gives the bytes in use: those within malloc's arenas plus
// the blocks mapped on their own, which large tables can well be. LoadStartTables takes it before
// and after a world is destroyed, and FindItems looks up numbers in the loaded item table.
size_t Allocated() {
    const auto heap = mallinfo2();
    return heap.uordblks + heap.hblkhd;
}

// The type is kept as a value, so that one loop can add managers of different classes.
struct Table {
    const TypeInfo* manager;
    Bytes file;
};

// Writes `count` records that differ only in their number, which runs from 1. The number has 16
// bits, so a count above 65535 would wrap round to 0.
template <class Manager, class Record>
Table Make(int count, uint16_t Record::* number) {
    const TableFormat& format = Record::Format();
    Table table{&TypeOf<Manager>(), format.Begin()};
    Record record{};
    // Names that fill their fields, and texts of 25 characters, which few go beyond.
    const std::string big5 = GBig5Fun::GetBytes("風車轉得快，表示今天會有好事。天黑以前要回到鎮上。").bytes;
    // A deque leaves its strings where they are when it grows, so the pointers taken from c_str()
    // stay good until the last record is written.
    std::deque<std::string> texts;
    // A Big5 character here takes two bytes, and the length is rounded down so that none is cut in
    // half. A field of 20 bytes gets 18, or nine characters, and one of 21 gets 20. Wide fields
    // end at the 50 bytes of the whole text.
    for (const TableField& field : format.Layout().Fields())
        if (field.GetKind() == TableField::Kind::Text)
            *static_cast<TableText*>(field.Element(&record, 0)) =
                TableText(texts.emplace_back(big5.substr(0, (field.Width() - 1) / 2 * 2)).c_str());
    for (int i = 1; i <= count; ++i) {
        record.*number = static_cast<uint16_t>(i);
        format.Append(table.file, &record);
    }
    return table;
}

const std::vector<Table>& Tables() {
    // Built once, at the first call. FindItems relies on the items being the first entry.
    static const std::vector<Table> tables = {
        Make<CItemDataManager>(40000, &COneItemData::ID),
        Make<CTalkDataManager>(65535, &COneTalkData::ID),
        Make<CNpcDataManager>(20000, &COneNpcData::ID),
        Make<CSceneDataManager>(6000, &COneSceneData::ID),
        Make<CMarkDataManager>(3000, &COneMarkData::ID),
        Make<CSkillDataManager>(6000, &COneSkillData::ID),
        Make<CCompound2DataManager>(5000, &COneCompoundItemRdData::ItemId),
        Make<CBuildingDataManager>(100, &COneBuildingData::ID),
    };
    return tables;
}

void LoadStartTables(benchmark::State& state) {
    size_t served = 0, held = 0;
    for (const Table& table : Tables()) served += table.file.size();
    for (auto _ : state) {
        state.PauseTiming();
        auto world = std::make_unique<World>();
        // A fresh copy for each round, because Load is handed the bytes by move. Copying them is
        // kept off the clock.
        auto files = Tables();
        state.ResumeTiming();
        const auto object = SceneObject::Create("DataManagerObj");
        for (Table& table : files)
            Ref<CDataBehaviour>(static_cast<CDataBehaviour*>(object->Add(*table.manager).Get()))
                ->Load(std::move(table.file));
        state.PauseTiming();
        // What the heap loses when the world goes is what the loaded tables and their objects
        // held. The counters below show the last round.
        held = Allocated();
        world.reset();
        held -= Allocated();
        state.ResumeTiming();
    }
    state.counters["file MB"] = served / 1e6;
    state.counters["memory/file"] = double(held) / served;
}
BENCHMARK(LoadStartTables)->Unit(benchmark::kMillisecond);

void FindItems(benchmark::State& state) {
    const World world;
    const auto items = SceneObject::Create("DataManagerObj")->Add<CItemDataManager>();
    items->Load(Tables()[0].file);
    int id = 0;
    // 7919 is odd, so the steps pass through all 65536 numbers before one comes again. The table
    // has 1 to 40000, so some look-ups find an item and others miss.
    for (auto _ : state) benchmark::DoNotOptimize(items->IsCanPutInItemStall(id = (id + 7919) % 65536));
}
BENCHMARK(FindItems);

}  // namespace

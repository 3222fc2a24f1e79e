// The start-up tables at the size of a grown game: reading them from the bytes of their files, and the memory
// that they then take.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "client/data/CBuildingDataManager.h"
#include "client/data/CCompound2DataManager.h"
#include "client/data/CItemDataManager.h"
#include "client/data/CMarkDataManager.h"
#include "client/data/CNpcDataManager.h"
#include "client/data/CSceneDataManager.h"
#include "client/data/CSkillDataManager.h"
#include "client/data/CTalkDataManager.h"
#include "client/types/GBig5Fun.h"
#include "engine/core/SceneObject.h"
#include "engine/core/World.h"

namespace {

// Measures how long the managers take to load generated tables and how much heap they then hold
// for each byte of input. This function adds the bytes in use in malloc's arenas to those in
// separately mapped blocks; the difference across the end of a world is the memory that the world
// held. Tables supplies the same input to the loading benchmark and to the look-up benchmark.
size_t Allocated() {
    const auto heap = mallinfo2();
    return heap.uordblks + heap.hblkhd;
}

// Pairs a file with the type of the manager that reads it, so that managers of different classes
// can be added in one loop.
struct Table {
    const TypeInfo* manager;
    Bytes file;
};

// `text` points to the one text member that is filled, and is null for records where none is to
// be. `number` points to the member that identifies the record, counted from 1 to `count`, which
// must not go beyond 65535.
template <class Manager, class Record>
Table Make(int count, TableText Record::*text, uint16_t Record::*number) {
    const TableFormat& format = Record::Format();
    Table table{&TypeOf<Manager>(), format.Begin()};
    Record record{};
    // Twelve characters, as the names and most descriptions have at most.
    const std::string big5 = GBig5Fun::GetBytes("風車轉得快表示今天有好事").bytes;
    for (int i = 1; i <= count; ++i) {
        record.*number = static_cast<uint16_t>(i);
        if (text) record.*text = TableText(big5.c_str());
        format.Append(table.file, &record);
    }
    return table;
}

const std::vector<Table>& Tables() {
    // Kept for the whole run, so the cost of making the tables is paid once. The items have to
    // stay in front, since FindItems takes entry 0.
    static const std::vector<Table> tables = {
        Make<CItemDataManager>(40000, &COneItemData::Desc, &COneItemData::ID),
        Make<CTalkDataManager>(65535, &COneTalkData::TalkMemo, &COneTalkData::ID),
        Make<CNpcDataManager>(20000, {}, &COneNpcData::ID),
        Make<CSceneDataManager>(6000, {}, &COneSceneData::ID),
        Make<CMarkDataManager>(3000, &COneMarkData::Desc, &COneMarkData::ID),
        Make<CSkillDataManager>(6000, &COneSkillData::Desc, &COneSkillData::ID),
        Make<CCompound2DataManager>(5000, {}, &COneCompoundItemRdData::ItemId),
        Make<CBuildingDataManager>(100, &COneBuildingData::Desc, &COneBuildingData::ID),
    };
    return tables;
}

void LoadStartTables(benchmark::State& state) {
    size_t served = 0, held = 0;
    for (const Table& table : Tables()) served += table.file.size();
    for (auto _ : state) {
        state.PauseTiming();
        // Each round begins with an empty world and its own copy of the files, as Load takes the
        // bytes away. Both are prepared while the clock stands.
        auto world = std::make_unique<World>();
        auto files = Tables();
        state.ResumeTiming();
        const auto object = SceneObject::Create("DataManagerObj");
        for (Table& table : files)
            Ref<CDataBehaviour>(static_cast<CDataBehaviour*>(object->Add(*table.manager).Get()))
                ->Load(std::move(table.file));
        state.PauseTiming();
        // Read while the managers are alive and again once their world is gone; the difference is
        // their share, free of the shared tables and of other allocations.
        held = Allocated();
        world.reset();
        held -= Allocated();
        state.ResumeTiming();
    }
    state.counters["file MB"] = served / 1e6;
    // A value of 2 means that the loaded tables take twice the bytes of their files.
    state.counters["memory/file"] = double(held) / served;
}
BENCHMARK(LoadStartTables)->Unit(benchmark::kMillisecond);

void FindItems(benchmark::State& state) {
    const World world;
    const auto items = SceneObject::Create("DataManagerObj")->Add<CItemDataManager>();
    items->Load(Tables()[0].file);
    int id = 0;
    // Steps through the numbers out of order: 7919, 15838, up to 63352, and then 5735 after
    // wrapping. Numbers above 40000 aren't in the table, so misses are timed too.
    for (auto _ : state) benchmark::DoNotOptimize(items->IsCanPutInItemStall(id = (id + 7919) % 65536));
}
BENCHMARK(FindItems);

}  // namespace

/*
 * Reads the tables of the sample world through one TablesSource, turns them into binary and text
 * files, and sorts these by how they reach the client: shipped, served plain or served as bundles.
 * EachRecord builds a record from its pattern and its lines, MakeTable and MakeElements write such
 * records out, and PackTables wraps it all as one job. Events and cut-scenes can still change the
 * source, so they are made before the tables that are written from it.
 */
#include "sample/pack/Tables.h"

#include <fmt/format.h>

#include <sstream>

#include "client/base/data/COneBuildingData.h"
#include "client/base/data/COneCompoundItemRdData.h"
#include "client/base/data/COneFormulaData.h"
#include "client/base/data/COneItemData.h"
#include "client/base/data/COneMarkData.h"
#include "client/base/data/COneNpcData.h"
#include "client/base/data/COneSceneData.h"
#include "client/base/data/COneSkillData.h"
#include "client/base/data/COneTalkData.h"
#include "client/base/data/OneWMG.h"
#include "client/base/data/ROneWemData.h"
#include "client/base/data/TableFormat.h"
#include "engine/resource/Files.h"
#include "sample/EventScript.h"
#include "sample/pack/Atlases.h"
#include "sample/pack/Events.h"
#include "sample/pack/Motions.h"
#include "sample/pack/Sources.h"
#include "sample/pack/Story.h"
#include "sample/pack/TablesSource.h"

namespace fs = std::filesystem;

namespace {

// Calls `take` with each record of a table, made as its source tells. `key` is the field of its number.
template <class T>
void EachRecord(TablesSource& source, const std::string& table, const RecordLayout& layout, const char* key,
                const std::function<void(T&, const TablesSource::Record&)>& take) {
    const auto& fields = layout.Fields();
    const bool named =
        std::any_of(fields.begin(), fields.end(), [](const TableField& f) { return f.Name() == "Name"; });
    std::map<std::string, T> patterns;
    T pattern{};
    for (const auto& from : source.Records(table)) {
        // Neither the named patterns nor the running one carry over into the next file, though all
        // files of a table arrive here as one list.
        if (from.beginsFile) patterns.clear(), pattern = {};
        // A numbered record starts as a copy of the latest pattern above it, while a pattern
        // starts blank. Like replaces either start with the pattern it names.
        T record = from.number ? pattern : T{};
        if (!from.like.empty()) {
            if (!patterns.contains(from.like))
                throw Mistake(from.place, "there is no pattern " + from.like + " above");
            record = patterns[from.like];
        }
        source.Fill(table, from.lines, layout, &record);
        // A pattern is only remembered, by its name and as the running one, and doesn't reach
        // `take`.
        if (from.number == 0) {
            pattern = patterns[from.name] = record;
            continue;
        }
        // Number and name go in last and so replace whatever the copied pattern or the record's
        // own lines put there.
        std::vector<TablesSource::Line> head{{from.place, key, std::to_string(from.number)}};
        if (named) head.push_back({from.place, "Name", from.name});
        source.Fill(table, head, layout, &record);
        take(record, from);
    }
}

template <class T>
Packer::Bytes MakeTable(TablesSource& source, const std::string& table, const char* key = "ID",
                        void (*finish)(T&) = nullptr) {
    const TableFormat& format = T::Format();
    Packer::Bytes file = format.Begin();
    EachRecord<T>(source, table, format.Layout(), key, [&](T& record, const TablesSource::Record& from) {
        // `finish` sees the record with all its lines filled in, and texts are lengthened only
        // after it. What the format refuses is reported with the place of the record.
        if (finish) finish(record);
        if (source.isRough) source.Lengthen(format.Layout(), &record);
        try {
            format.Append(file, &record);
        } catch (const std::invalid_argument& wrong) {
            throw Mistake(from.place, wrong.what());
        }
    });
    return file;
}

void CountMaterials(COneCompoundItemRdData& recipe) {
    // Counts filled slots wherever they stand: the ids 5, 0 and 7 give 2.
    recipe.StuffNum = std::count_if(recipe.StuffAry.begin(), recipe.StuffAry.end(),
                                    [](const rMixStuffRd& stuff) { return stuff.StuffId != 0; });
}

// The decorations one after the other, then where each of them lies, then their number.
Packer::Bytes MakeElements(TablesSource& source) {
    Packer::Bytes file, directory;
    uint16_t total = 0;
    EachRecord<ROneWemData>(source, "elements", ROneWemData::Layout(), "Number",
                            [&](ROneWemData& data, const auto&) {
                                const std::string name = fmt::format("\t{}.png", data.Number);
                                // The offset is the size of the file before the record is written,
                                // so the first one lies at 0.
                                const OneWMG place{TableText(name.c_str()), static_cast<int32_t>(file.size()),
                                                   ROneWemData::Layout().Width()};
                                ROneWemData::Layout().Write(file, &data, {});
                                OneWMG::Layout().Write(directory, &place, {});
                                ++total;
                            });
    file.insert(file.end(), directory.begin(), directory.end());
    // The low byte goes first: 300 decorations end the file with 44 and 1.
    file.insert(file.end(), {static_cast<uint8_t>(total), static_cast<uint8_t>(total >> 8)});
    return file;
}

// Tables that are served as they are written, but for the names in them.
constexpr std::string_view kPackedTexts[] = {"MobileMap", "TrafficSetting", "FurnitureSetting",
                                             "RidePetSetting", "OrgOccupiedBattleData"};
// PackTables serves these as they are. The names above lack the .txt and so become bundles there.
constexpr std::string_view kPlainTexts[] = {
    "ForumSetting.txt",           "DupReward.txt",      "FightLight.txt",
    "ChangeItemColor.txt",        "ItemAni.txt",        "PlayerTitleData.txt",
    "PackageItemID.txt",          "ResourceSystem.txt", "OrgOccupiedBattleData1.txt",
    "OrgOccupiedBattleData2.txt", "SiegeWarReadMe.txt"};
constexpr std::string_view kShippedTexts[] = {"FightLight.txt", "LightTable.txt", "soundtabel.txt"};

}  // namespace

Packer::Output MakeTables(const fs::path& folder, bool rough) {
    TablesSource source(folder);
    source.isRough = rough;
    // The makers that can change the source run first, as what they add, such as the talks of
    // cut-scenes, must be there when the tables below are written.
    Packer::Output tables = MakeEvents(folder.parent_path() / "events", source);
    tables.merge(MakeCutscenes(folder.parent_path() / "cutscenes", source));
    tables.merge(MakeGuide(folder.parent_path() / "guide", source));
    tables["Item.Dat"] = MakeTable<COneItemData>(source, "items");
    tables["Npc.dat"] = MakeTable<COneNpcData>(source, "people");
    tables["SceneData.dat"] = MakeTable<COneSceneData>(source, "scenes");
    tables["Skill.dat"] = MakeTable<COneSkillData>(source, "skills");
    tables["Talk.dat"] = MakeTable<COneTalkData>(source, "talks");
    tables["Mark.dat"] = MakeTable<COneMarkData>(source, "marks");
    tables["Compound2.dat"] = MakeTable<COneCompoundItemRdData>(source, "recipes", "ItemId", CountMaterials);
    tables["Building.Dat"] = MakeTable<COneBuildingData>(source, "buildings");
    tables["Formula.dat"] = MakeTable<COneFormulaData>(source, "formula", "aVer");
    tables["Wem.MMG"] = MakeElements(source);
    tables["SkillData.MBTM"] = CMotionDataManager::Write(
        ReadMotions(FilesIn(folder, ".motions"), WithNamesakes(folder / "FightLight.txt")));
    const auto text = [&](std::string_view name, std::string_view file) {
        if (tables.contains(std::string(name))) return;  // it is both served and shipped
        // The parts are joined in the order of WithNamesakes. The entry arises with the first
        // part, so a text without any file leaves none behind.
        for (const auto& part : WithNamesakes(folder / file))
            std::ranges::copy(source.Numbered(part), std::back_inserter(tables[std::string(name)]));
    };
    for (const std::string_view name : kPackedTexts) text(name, fmt::format("{}.txt", name));
    for (const std::string_view name : kPlainTexts) text(name, name);
    for (const std::string_view name : kShippedTexts) text(name, name);
    return tables;
}

std::map<std::string, std::string> ReadNumbers(const fs::path& table) {
    std::map<std::string, std::string> numbers;
    std::stringstream lines;
    for (const auto& file : WithNamesakes(table))
        lines << Files::ReadText(file.string()).value_or("") << '\n';
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        int number = 0;
        std::string name;
        // The line `12 apple` gives apple the text 12. What follows the name is ignored, as are
        // lines without a number or with 0. A name given twice keeps its later number.
        if (words >> number >> name && number) numbers[name] = std::to_string(number);
    }
    return numbers;
}

void PackTables(Packer& packer, const fs::path& content, bool rough) {
    const fs::path folder = content / "tables";
    std::vector<fs::path> sources = {folder};
    for (const char* story : {"events", "cutscenes", "guide"})
        if (fs::exists(content / story)) sources.push_back(content / story);
    // Tables are made anew when the client reads them in another way.
    const fs::path project = content.parent_path().parent_path();
    for (const char* maker : {"client/base/data", "sample/pack"})
        if (fs::exists(project / maker)) sources.push_back(project / maker);
    // Holds copies of what it needs, so it can run after PackTables has returned.
    const auto make = [folder, rough] {
        Packer::Output output;
        for (auto& [name, bytes] : MakeTables(folder, rough)) {
            const auto is = [&](std::string_view other) { return other == name; };
            // A file can go to both places: FightLight.txt is shipped and served. LightTable.txt
            // is only shipped, since the plain list lacks it and its .txt keeps it from becoming a
            // bundle. MobileMap becomes a bundle.
            if (std::ranges::any_of(kShippedTexts, is)) output["shipped/Data/" + name] = bytes;
            if (std::ranges::any_of(kPlainTexts, is) || is(EventScript::kActionsFile))
                output["served/Android/Data/" + name] = bytes;
            else if (!name.ends_with(".txt"))
                output["served/Android/Data/" + name + ".bundle"] = MakeBundle({{NameOf(name), bytes}});
        }
        return output;
    };
    packer.Add("tables", sources, make, rough ? "rough" : "");
}

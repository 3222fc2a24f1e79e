/*
 * Describes each part of the sample world to a Packer as a job: a name, the files it follows from,
 * a function that makes its output, and often a recipe, a text for what those files don't tell.
 * PackWorld calls the Pack functions in turn, and each of them reads a folder of the content and
 * adds its jobs. The functions handed over are kept for later, so they hold copies or shared
 * pointers instead of references to locals. Output paths begin with "served" or "shipped" or come
 * from Place().
 */
#include "sample/pack/Content.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <memory>
#include <sstream>

#include "client/base/types/Numbers.h"
#include "client/base/types/TextParts.h"
#include "engine/resource/Files.h"
#include "sample/pack/Atlases.h"
#include "sample/pack/ControlFiles.h"
#include "sample/pack/Figures.h"
#include "sample/pack/Maps.h"
#include "sample/pack/Packer.h"
#include "sample/pack/PictureNames.h"
#include "sample/pack/Pictures.h"
#include "sample/pack/Sources.h"
#include "sample/pack/Tables.h"
#include "sample/pack/Tunes.h"

namespace fs = std::filesystem;

namespace {

// The files whose pictures a drawing borrows.
void AddParts(std::vector<fs::path>& sources, const fs::path& pictures, const fs::path& drawing) {
    sources.push_back(drawing);
    const XmlText xml(Files::ReadText(drawing.string()).value_or(""), drawing.string());
    // The root's attribute lists names separated by white space, without folder or extension:
    // "roof door" adds roof.svg and door.svg from the pictures folder.
    std::istringstream parts(xml.Root().attribute("data-parts").value());
    for (std::string part; parts >> part;) sources.push_back(pictures / (part + ".svg"));
}

// Each child of the list's root describes one atlas or a set of single pictures. Its drawings make
// one job together, or a job each if the name has a "{" in it.
void PackAtlases(Packer& packer, const fs::path& content, const fs::path& list) {
    const fs::path folder = content / "pictures";
    const XmlText document = ReadXml(list);
    const auto pictures = std::make_shared<Pictures>(folder);
    // Every job of the list follows from these too, so they are gathered once and copied into the
    // sources of each.
    auto common = CodeOf({"Pictures.cpp", "PictureNames.cpp", "Atlases.cpp"});
    common.insert(common.end(), {folder / "Common.svg", folder / "Style.css"});

    for (const auto& node : document.Root().children()) {
        const std::string name = node.attribute("name").value();
        const int scale = node.attribute("scale").as_int(2);
        // The path is taken from the folder of the list itself, so a list that lies elsewhere
        // refers to its own neighbours.
        const fs::path from = list.parent_path() / node.attribute("from").value();
        if (name.empty() || !node.attribute("from") || !fs::exists(from)) {
            throw Mistake(document.Place(node), "needs a name, and pictures that it is made from");
        }
        const PictureNames names(node, content / "tables");
        const bool isAtlas = std::string_view(node.name()) == "atlas";
        const auto add = [&](const fs::path& job, const std::vector<fs::path>& files) {
            auto sources = common;
            // The list isn't among the sources. Its entry goes into the recipe as text instead, so
            // a change to one entry leaves the recipes of the others alone. The numbers that the
            // names take from the tables are added for the same reason.
            std::ostringstream recipe;
            node.print(recipe);
            for (const auto& file : files) {
                AddParts(sources, folder, file);
                recipe << names.NumbersIn(file);
            }
            // Copies the files, names and scale, as the loop has moved on when this runs. The
            // pictures are shared by all jobs of the list.
            const auto make = [=] {
                // One drawing can give pictures to several atlases, and several drawings to one,
                // so all are drawn and sorted by place before anything is written.
                std::map<std::string, std::vector<Picture>> atlases;
                for (const auto& file : files)
                    for (const Picture& picture : pictures->Draw(file, scale))
                        names.Add(picture, file, atlases);
                Packer::Output output;
                // An atlas takes all pictures of its place. For any other kind of entry only the
                // first picture of a place is written, as a plain PNG.
                for (auto& [place, drawn] : atlases)
                    output.merge(Place(place, isAtlas ? MakeAtlas(NameOf(place), std::move(drawn), scale)
                                                      : Packer::Output{{NameOf(place) + ".png",
                                                                        EncodePng(drawn.at(0).image)}}));
                return output;
            };
            packer.Add(name + " from " + job.lexically_relative(folder).string(), std::move(sources), make,
                       recipe.str());
        };
        const auto files = fs::is_directory(from) ? FilesIn(from, ".svg") : std::vector{from};
        if (name.find('{') == name.npos)
            add(from, files);
        else  // many atlases, of which only those in changed files are made anew
            for (const auto& file : files) add(file, {file});
    }
}

// The client skips what it can't read and takes the last of two texts with one number, so both show here.
std::string CheckMessages(const fs::path& file, std::map<int, std::string>& places) {
    const std::string text = Files::ReadText(file.string()).value_or("");
    int count = 0;
    for (std::string_view rest = text; !rest.empty();) {
        const std::string_view line = NextLine(rest);
        // Counts before the check for empty lines and remarks, so that the number is that of the
        // line in the file.
        const std::string place = fmt::format("{}:{}", file.string(), ++count);
        if (line.empty() || line.starts_with("//")) continue;
        // Without a "=" the whole line is parsed, and "12" would pass as a number. That is why the
        // next line asks for the "=" as well.
        const auto number = ParseNumber<int>(line.substr(0, line.find('=')));
        if (!number || line.find('=') == line.npos) throw Mistake(place, "should be number=text");
        // Looks for a second "=" behind the first: "7=a=b" is refused, "7=ab" is fine.
        if (line.find('=', line.find('=') + 1) != line.npos) throw Mistake(place, "a text ends at its \"=\"");
        // An emplace leaves an entry that exists as it was, so `other` is where the number was
        // given first. The caller passes the same map for several files, which finds doubles
        // between them too.
        const auto [other, isNew] = places.emplace(*number, place);
        if (!isNew) throw Mistake(place, fmt::format("{} is given at {} already", *number, other->second));
    }
    // The text goes back unchanged, with its remarks and empty lines.
    return text;
}

}  // namespace

// The result adds up the failed jobs and the bundles whose name is doubled, so 0 means that
// neither occurred. A missing versions.txt counts as an empty text.
int PackWorld(const fs::path& content, const fs::path& out, const fs::path& cache, bool rough) {
    Packer packer(out, cache);
    PackPictures(packer, content);
    PackMaps(packer, content);
    PackFigures(packer, content);
    PackSounds(packer, content);
    PackForms(packer, content);
    PackTexts(packer, content);
    PackTables(packer, content, rough);
    PackControlFiles(packer, content);
    // Steps that are registered elsewhere come after the built-in ones and add their jobs to the
    // same packer.
    for (const auto step : PackStep::All()) step(packer, content);
    const auto versions = Files::ReadText((content / "versions.txt").string());
    const int failed = packer.Run() + ListBundles(out, versions.value_or(""));
    if (packer.Made()) fmt::print("packed {} of the sample world's parts\n", packer.Made());
    return failed;
}

void PackPictures(Packer& packer, const fs::path& content) {
    for (const auto& list : WithNamesakes(content / "pictures/Atlases.xml"))
        PackAtlases(packer, content, list);
}

// One job for each map. All of them follow from the whole elements folder and its tables, because
// any map may use any of these things.
void PackMaps(Packer& packer, const fs::path& content) {
    const fs::path folder = content / "pictures";
    const auto pictures = std::make_shared<Pictures>(folder);
    auto common = CodeOf({"Pictures.cpp", "Atlases.cpp", "Maps.cpp"});
    common.insert(common.end(), {folder / "Common.svg", folder / "Style.css", folder / "elements"});
    for (const auto& table : WithNamesakes(content / "tables/elements.txt")) common.push_back(table);
    for (const auto& file : FilesIn(content / "maps", ".svg")) {
        auto sources = common;
        AddParts(sources, folder, file);
        // The things are read inside the job, so a map that needn't be made doesn't cost the
        // reading.
        packer.Add("map " + file.stem().string(), sources,
                   [=] { return MakeMap(*pictures, file, ReadMapThings(content, *pictures)); });
    }
}

void PackFigures(Packer& packer, const fs::path& content) {
    const fs::path folder = content / "figures";
    if (!fs::exists(folder)) return;
    const auto figures = std::make_shared<Figures>(folder, Pictures(content / "pictures"));
    const auto code = CodeOf({"Figures.cpp", "Shape.cpp", "Skeleton.cpp", "Toon.cpp", "Atlases.cpp"});
    for (const auto& task : figures->Tasks()) {
        // The only source files named are code; what else tells one task from another reaches the
        // packer as the task's recipe.
        packer.Add(
            task.names.at(0), code,
            [=] {
                // Drawn once for all names of the task. The atlas is made anew for each name,
                // since the name goes into it.
                const auto pictures = figures->Draw(task, 2);
                Packer::Output output;
                for (const auto& name : task.names)
                    output.merge(Place(name, Figures::MakeAtlas(NameOf(name), pictures, 2)));
                return output;
            },
            task.recipe);
    }
}

// Tunes become a job each, except those for the bundle, which are collected first and make one job
// at the end.
void PackSounds(Packer& packer, const fs::path& content) {
    const auto code = CodeOf({"Tunes.cpp"});
    const std::string bundle = "Android/Sound";  // fetched as a whole
    std::vector<Tune> bundled;
    std::string recipe;
    for (const auto& file : FilesIn(content / "sounds", ".txt")) {
        for (const Tune& tune : ReadTunes(file)) {
            // The first name alone decides. The added slash keeps out a mere likeness, such as
            // "Android/Sounds/a".
            if (tune.names.at(0).starts_with(bundle + "/")) {
                bundled.push_back(tune);
                // The bundle's recipe is the text of all its tunes in a row, so a change to one of
                // them changes the recipe of the whole.
                recipe += tune.text;
                continue;
            }
            packer.Add(
                tune.names.at(0), code,
                [tune] {
                    // Played once; all names of the tune get the same bytes.
                    const auto sound = tune.Play();
                    Packer::Output output;
                    for (const auto& name : tune.names)
                        output.merge(Place(name, {{NameOf(name) + ".ogg", sound}}));
                    return output;
                },
                tune.text);
        }
    }
    packer.Add(
        bundle, code,
        [=] {
            Packer::Output sounds;
            // Within the bundle a sound goes by NameOf() alone. If two come out equal, the later
            // one replaces the earlier.
            for (const Tune& tune : bundled)
                for (const auto& name : tune.names) sounds[NameOf(name) + ".ogg"] = tune.Play();
            return Place(bundle, sounds);
        },
        recipe);
}

void PackTexts(Packer& packer, const fs::path& content) {
    const fs::path folder = content / "texts", more = folder / "messages";
    for (const auto& file : FilesIn(folder, ".txt")) {
        // FilesIn also finds what lies in subfolders. Those files aren't shipped one by one; the
        // messages have their own job below.
        if (file.parent_path() != folder) continue;
        const std::string name = file.filename().string();
        packer.Add("texts/" + name, {file}, [=]() -> Packer::Output {
            return {{"shipped/Data/" + name, Files::Read(file.string()).value_or(Packer::Bytes())}};
        });
    }
    if (!fs::exists(more)) return;
    // The whole folder is the source, as the check also reads Messages.txt, which lies beside the
    // "messages" folder.
    packer.Add("texts/messages", {folder}, [=]() -> Packer::Output {
        std::map<int, std::string> places;
        // Only fills `places` here, and its text is dropped because the loop above ships that
        // file. Coming first, it makes a served message with a number from Messages.txt a mistake
        // at the served one.
        CheckMessages(folder / "Messages.txt", places);
        std::string messages;
        for (const auto& file : FilesIn(more, ".txt")) messages += CheckMessages(file, places);
        return {{"served/Android/Data/ExtraString.txt", Packer::Bytes(messages.begin(), messages.end())}};
    });
}

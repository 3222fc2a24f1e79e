#include "sample/pack/Content.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <memory>
#include <optional>
#include <sstream>

#include "client/types/TextParts.h"
#include "engine/core/Text.h"
#include "engine/resource/Files.h"
#include "engine/resource/XmlText.h"
#include "sample/pack/Atlases.h"
#include "sample/pack/Figures.h"
#include "sample/pack/Maps.h"
#include "sample/pack/Packer.h"
#include "sample/pack/Pictures.h"
#include "sample/pack/Tables.h"
#include "sample/pack/Tunes.h"

namespace fs = std::filesystem;

namespace {

constexpr std::string_view kServed = "Android/";
constexpr int kGroundScale = 2;              // pixels to a unit
constexpr double kSmallMapScale = 5.0 / 32;  // whole pixels for whole squares of ground

// What begins with "Android/" is a bundle on the server; everything else ships with the client as it is.
Packer::Output Place(const std::string& place, Packer::Output files) {
    if (place.starts_with(kServed)) return {{"served/" + place + ".bundle", MakeBundle(files)}};
    const std::string folder = "shipped/" + place.substr(0, place.rfind('/') + 1);
    Packer::Output placed;
    for (auto& [name, bytes] : files) placed[folder + name] = std::move(bytes);
    return placed;
}

std::string NameOf(const std::string& place) { return std::string(LastPart(place)); }

std::vector<fs::path> FilesIn(const fs::path& folder, std::string_view ending) {
    std::vector<fs::path> files;
    if (!fs::exists(folder)) return files;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (entry.path().extension() == ending) files.push_back(entry.path());
    }
    std::ranges::sort(files);
    return files;
}

// For what can't be used now.
Picture Grey(Picture picture) {
    for (auto& pixel : picture.image.pixels) {
        const int light = (pixel.r * 3 + pixel.g * 6 + pixel.b) / 10;
        pixel.r = pixel.g = pixel.b = uint8_t(light * 3 / 4 + 48);
    }
    return picture;
}

// Which atlas a drawn picture belongs to and what it is called there, as Atlases.xml says.
class PictureNames {
public:
    PictureNames(const pugi::xml_node& node, const fs::path& tables)
        : m_atlas(node.attribute("name").value()),
          m_names(node.attribute("as").as_string("{picture}")),
          m_greyNames(node.attribute("grey").value()) {
        if ((m_atlas + m_names + m_greyNames).find("{number}") == m_names.npos) return;
        // The tables call pictures by names, the client by numbers.
        m_file = tables / node.attribute("numbers").as_string("pictures.txt");
        m_numbers = ReadNumbers(*m_file);
    }
    const std::optional<fs::path>& File() const { return m_file; }

    void Add(const Picture& picture, const fs::path& from,
             std::map<std::string, std::vector<Picture>>& atlases) const {
        std::string number, frame;
        if (m_file) {
            auto found = m_numbers.find(picture.name);
            if (const auto dash = picture.name.rfind('-');
                found == m_numbers.end() && dash != picture.name.npos) {
                found = m_numbers.find(picture.name.substr(0, dash));
                frame = picture.name.substr(dash);
            }
            if (found == m_numbers.end())
                throw Mistake(from.string(),
                              fmt::format("{} gives no number to {}", m_file->string(), picture.name));
            number = found->second;
        }
        const auto fill = [&](const std::string& text) {
            return ReplaceAll(ReplaceAll(ReplaceAll(text, "{picture}", picture.name), "{number}", number),
                              "{frame}", frame);
        };
        auto& atlas = atlases[fill(m_atlas)];
        const auto add = [&](const std::string& names, const Picture& drawn) {
            std::istringstream words(names);
            for (std::string word; words >> word;) {
                atlas.push_back(drawn);
                atlas.back().name = fill(word);
            }
        };
        add(m_names, picture);
        if (!m_greyNames.empty()) add(m_greyNames, Grey(picture));
    }

private:
    std::string m_atlas, m_names, m_greyNames;
    std::map<std::string, std::string> m_numbers;
    std::optional<fs::path> m_file;
};

// Pictures are drawn anew when the packer learns to draw them better.
void AddCode(const fs::path& content, const std::vector<std::string>& files, std::vector<fs::path>& sources) {
    for (const auto& name : files) {
        if (const auto file = content.parent_path() / "pack" / name; fs::exists(file))
            sources.push_back(file);
    }
}

}  // namespace

void PackPictures(Packer& packer, const fs::path& content) {
    const fs::path folder = content / "pictures", list = folder / "Atlases.xml";
    const XmlText document(Files::ReadText(list.string()).value_or(""), list.string());
    const auto pictures = std::make_shared<Pictures>(folder);
    std::vector<fs::path> common = {folder / "Common.svg", folder / "Style.css", list};
    if (const auto parts = folder / "parts"; fs::exists(parts)) common.push_back(parts);
    AddCode(content, {"Pictures.cpp", "Atlases.cpp"}, common);

    for (const auto& node : document.Root().children()) {
        const std::string name = node.attribute("name").value();
        const int scale = node.attribute("scale").as_int(2);
        const fs::path from = folder / node.attribute("from").value();
        if (name.empty() || !node.attribute("from") || !fs::exists(from)) {
            throw Mistake(document.Place(node), "needs a name, and pictures that it is made from");
        }
        const PictureNames names(node, content / "tables");
        const bool isAtlas = std::string_view(node.name()) == "atlas";
        const auto add = [&](const std::string& job, const std::vector<fs::path>& files) {
            auto sources = common;
            sources.insert(sources.end(), files.begin(), files.end());
            if (names.File()) sources.push_back(*names.File());
            packer.Add(job, std::move(sources), [=] {
                std::map<std::string, std::vector<Picture>> atlases;
                for (const auto& file : files)
                    for (const Picture& picture : pictures->Draw(file, scale))
                        names.Add(picture, file, atlases);
                Packer::Output output;
                for (auto& [place, drawn] : atlases)
                    output.merge(Place(place, isAtlas ? MakeAtlas(NameOf(place), std::move(drawn), scale)
                                                      : Packer::Output{{NameOf(place) + ".png",
                                                                        EncodePng(drawn.at(0).image)}}));
                return output;
            });
        };
        const auto files = fs::is_directory(from) ? FilesIn(from, ".svg") : std::vector{from};
        if (name.find('{') == name.npos)
            add(name, files);
        else  // many atlases, of which only those in changed files are made anew
            for (const auto& file : files) add(name + " " + file.filename().string(), {file});
    }
}

void PackMaps(Packer& packer, const fs::path& content) {
    const fs::path folder = content / "pictures";
    const auto pictures = std::make_shared<Pictures>(folder);
    std::vector<fs::path> common = {folder / "Common.svg", folder / "Style.css", folder / "parts",
                                    folder / "elements", content / "tables/elements.txt"};
    AddCode(content, {"Pictures.cpp", "Atlases.cpp", "Maps.cpp"}, common);
    for (const auto& file : FilesIn(content / "maps", ".svg")) {
        auto sources = common;
        sources.push_back(file);
        const std::string number = file.stem().string();
        packer.Add("map " + number, sources, [=] {
            const std::string data = number + ".map";
            Packer::Output output = Place("Android/Data/Map/" + data,
                                          {{data, MakeMapData(*pictures, file, ReadMapThings(content))}});
            for (auto& piece : DrawGround(*pictures, file, kGroundScale)) {
                const std::string name = fmt::format("Atlas_Map{}_{}", number, piece.name);
                output.merge(Place("Android/Map/" + name, MakeAtlas(name, {std::move(piece)}, kGroundScale)));
            }
            Picture small;
            small.name = number;
            small.image = pictures->DrawWhole(file, kSmallMapScale, "#ways { display: none }");
            output.merge(Place("Android/MiniMap/Atlas_MiniMap_" + number,
                               MakeAtlas("Atlas_MiniMap_" + number, {std::move(small)}, 2)));
            return output;
        });
    }
}

void PackFigures(Packer& packer, const fs::path& content) {
    const fs::path folder = content / "figures";
    if (!fs::exists(folder)) return;
    const Pictures pictures(content / "pictures");
    const auto figures = std::make_shared<Figures>(folder, pictures);
    std::vector<fs::path> code;
    AddCode(content, {"Figures.cpp", "Skeleton.cpp", "Toon.cpp", "Atlases.cpp"}, code);
    for (const auto& task : figures->Tasks()) {
        packer.Add(
            task.names.at(0), code,
            [=] {
                const auto pictures = figures->Draw(task, 2);
                Packer::Output output;
                for (const auto& name : task.names)
                    output.merge(Place(name, MakeAtlas(NameOf(name), pictures, 2)));
                return output;
            },
            task.recipe);
    }
}

void PackSounds(Packer& packer, const fs::path& content) {
    std::vector<fs::path> code;
    AddCode(content, {"Tunes.cpp"}, code);
    for (const auto& file : FilesIn(content / "sounds", ".txt")) {
        for (const Tune& tune : ReadTunes(file)) {
            packer.Add(
                tune.names.at(0), code,
                [tune] {
                    const auto sound = tune.Play();
                    Packer::Output output;
                    for (const auto& name : tune.names)
                        output.merge(Place(name, {{NameOf(name) + ".ogg", sound}}));
                    return output;
                },
                tune.text);
        }
    }
}

void PackForms(Packer& packer, const fs::path& content) {
    // Forms are downloaded one by one; scenes, styles and what is needed before any download ship with the
    // client.
    const fs::path folder = content / "forms";
    for (const auto& file : FilesIn(folder, ".xml")) {
        const std::string name = fs::relative(file, folder).replace_extension().generic_string();
        packer.Add("forms/" + name, {file}, [=]() -> Packer::Output {
            const auto text = Files::ReadText(file.string()).value_or("");
            if (!XmlText(text, file.string()).Root()) throw Mistake(file.string(), "is no XML");
            return Place(name.starts_with("Form/") ? std::string(kServed) + name : name,
                         {{NameOf(name) + ".xml", Packer::Bytes(text.begin(), text.end())}});
        });
    }
}

void PackTexts(Packer& packer, const fs::path& content) {
    for (const auto& file : FilesIn(content / "texts", ".txt")) {
        const std::string name = file.filename().string();
        packer.Add("texts/" + name, {file}, [=]() -> Packer::Output {
            return {{"shipped/Data/" + name, Files::Read(file.string()).value_or(Packer::Bytes())}};
        });
    }
}

#include "sample/pack/Content.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>
#include <map>
#include <memory>
#include <sstream>

#include "engine/core/Text.h"
#include "engine/resource/Files.h"
#include "engine/resource/XmlText.h"
#include "sample/pack/Atlases.h"
#include "sample/pack/Figures.h"
#include "sample/pack/Packer.h"
#include "sample/pack/Pictures.h"
#include "sample/pack/Tunes.h"

namespace fs = std::filesystem;

namespace {

constexpr std::string_view kServed = "Android/";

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

// The tables call pictures by names, the client by numbers.
std::map<std::string, std::string> ReadNumbers(const fs::path& file) {
    std::map<std::string, std::string> numbers;
    std::istringstream lines(Files::ReadText(file.string()).value_or(""));
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        int number = 0;
        std::string name;
        if (words >> number >> name) numbers[name] = std::to_string(number);
    }
    return numbers;
}

// For what can't be used now.
Picture Grey(Picture picture) {
    for (auto& pixel : picture.image.pixels) {
        const int light = (pixel.r * 3 + pixel.g * 6 + pixel.b) / 10;
        pixel.r = pixel.g = pixel.b = uint8_t(light * 3 / 4 + 48);
    }
    return picture;
}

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
    const fs::path numbered = content / "tables/pictures.txt";
    const auto numbers = ReadNumbers(numbered);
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
        const auto files = fs::is_directory(from) ? FilesIn(from, ".svg") : std::vector{from};
        const std::string names = node.attribute("as").as_string("{picture}");
        const std::string greyNames = node.attribute("grey").value();
        const bool isNumbered = (names + greyNames).find("{number}") != names.npos;
        const auto draw = [=](const fs::path& file) {
            std::vector<Picture> drawn;
            for (const Picture& picture : pictures->Draw(file, scale)) {
                const auto number = numbers.find(picture.name);
                if (isNumbered && number == numbers.end())
                    throw Mistake(file.string(), numbered.string() + " gives no number to " + picture.name);
                const auto add = [&](const std::string& patterns, const Picture& picture) {
                    std::istringstream words(patterns);
                    for (std::string word; words >> word;) {
                        drawn.push_back(picture);
                        drawn.back().name = Replace(word, "{picture}", picture.name);
                        if (isNumbered)
                            drawn.back().name = Replace(drawn.back().name, "{number}", number->second);
                    }
                };
                add(names, picture);
                if (!greyNames.empty()) add(greyNames, Grey(picture));
            }
            return drawn;
        };
        const auto add = [&](const std::string& job, const fs::path& source,
                             std::function<Packer::Output()> make) {
            auto sources = common;
            sources.push_back(source);
            if (isNumbered) sources.push_back(numbered);
            packer.Add(job, std::move(sources), std::move(make));
        };
        if (name.find('{') != name.npos) {  // an atlas for every picture
            for (const auto& file : files) {
                add(name + " " + file.filename().string(), file, [=] {
                    Packer::Output output;
                    for (Picture& picture : draw(file)) {
                        const std::string place = Replace(name, "{picture}", picture.name);
                        output.merge(Place(place, MakeAtlas(NameOf(place), {std::move(picture)}, scale)));
                    }
                    return output;
                });
            }
        } else if (std::string_view(node.name()) == "picture") {  // a file of its own
            add(name, from, [=] {
                return Place(name, {{NameOf(name) + ".png", EncodePng(draw(from).at(0).image)}});
            });
        } else {
            add(name, from, [=] {
                std::vector<Picture> all;
                for (const auto& file : files) std::ranges::move(draw(file), std::back_inserter(all));
                return Place(name, MakeAtlas(NameOf(name), std::move(all), scale));
            });
        }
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

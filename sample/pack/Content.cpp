#include "sample/pack/Content.h"

#include <fmt/format.h>

#include <algorithm>
#include <memory>

#include "engine/core/Text.h"
#include "engine/resource/Files.h"
#include "engine/resource/XmlText.h"
#include "sample/pack/Atlases.h"
#include "sample/pack/Figures.h"
#include "sample/pack/Packer.h"
#include "sample/pack/Pictures.h"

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

std::vector<fs::path> FilesIn(const fs::path& folder, std::string_view ending) {
    std::vector<fs::path> files;
    if (!fs::exists(folder)) return files;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (entry.path().extension() == ending) files.push_back(entry.path());
    }
    std::ranges::sort(files);
    return files;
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
        auto sources = common;

        if (const auto each = name.find("{picture}"); each != std::string::npos) {
            // An atlas for every picture.
            for (const auto& file : files) {
                sources = common;
                sources.push_back(file);
                packer.Add(name + " " + file.filename().string(), sources, [=] {
                    Packer::Output output;
                    for (auto& picture : pictures->Draw(file, scale)) {
                        std::string place = name;
                        place.replace(each, std::string_view("{picture}").size(), picture.name);
                        output.merge(Place(
                            place, MakeAtlas(std::string(LastPart(place)), {std::move(picture)}, scale)));
                    }
                    return output;
                });
            }
            continue;
        }
        sources.push_back(from);
        if (std::string_view(node.name()) == "picture") {  // a file of its own
            packer.Add(name, sources, [=] {
                return Place(name, {{std::string(LastPart(name)) + ".png",
                                     EncodePng(pictures->Draw(from, scale).at(0).image)}});
            });
            continue;
        }
        packer.Add(name, sources, [=] {
            std::vector<Picture> all;
            for (const auto& file : files)
                std::ranges::move(pictures->Draw(file, scale), std::back_inserter(all));
            return Place(name, MakeAtlas(std::string(LastPart(name)), std::move(all), scale));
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
                    output.merge(Place(name, MakeAtlas(std::string(LastPart(name)), pictures, 2)));
                return output;
            },
            task.recipe);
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
                         {{std::string(LastPart(name)) + ".xml", Packer::Bytes(text.begin(), text.end())}});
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

// Forms and effects are downloaded one by one; scenes, styles and what is needed before any download ship
// with the client.
#include <sstream>

#include "engine/core/World.h"
#include "engine/resource/Files.h"
#include "engine/resource/Resources.h"
#include "sample/pack/Content.h"
#include "sample/pack/Pictures.h"
#include "sample/pack/Sources.h"

namespace fs = std::filesystem;

namespace {

// The folder of all features, and that of each. They are laid out alike.
std::vector<fs::path> FormFolders(const fs::path& content) {
    auto folders = FeatureFolders(content / "forms");
    folders.insert(folders.begin(), content / "forms");
    return folders;
}

// All templates, with their names within the folder of their feature.
std::map<fs::path, std::string> Templates(const fs::path& content) {
    std::map<fs::path, std::string> templates;
    for (const auto& folder : FormFolders(content))
        for (const auto& file : FilesIn(folder, ".xml"))
            if (file.stem() != "Styles")
                templates[file] = file.lexically_relative(folder).replace_extension().generic_string();
    return templates;
}

Packer::Output JoinStyles(const std::vector<fs::path>& files) {
    std::map<std::string, std::string> places;
    std::ostringstream joined;
    for (const auto& file : files) {
        const XmlText xml = ReadXml(file);
        for (const auto& style : xml.Root().children("style")) {
            const auto [other, isNew] = places.emplace(style.attribute("name").value(), xml.Place(style));
            if (!isNew) throw Mistake(xml.Place(style), "the name is taken: " + other->second);
            style.print(joined, "  ");
        }
    }
    const std::string text = "<styles>\n" + joined.str() + "</styles>\n";
    return {{"shipped/Styles.xml", Packer::Bytes(text.begin(), text.end())}};
}

}  // namespace

void PackForms(Packer& packer, const fs::path& content) {
    if (const auto styles = WithNamesakes(content / "forms/Styles.xml"); !styles.empty())
        packer.Add("styles", styles, [=] { return JoinStyles(styles); });
    for (const auto& [file, name] : Templates(content)) {
        const bool ships = name.starts_with("Prefabs/") || name.starts_with("Scenes/");
        const std::string place =
            ships ? name : (name.find('/') == name.npos ? "Android/Form/" : "Android/") + name;
        packer.Add(file.lexically_relative(content).generic_string(), {file}, [file = file, place] {
            ReadXml(file);  // it has to be some
            return Place(place,
                         {{NameOf(place) + ".xml", Files::Read(file.string()).value_or(Packer::Bytes())}});
        });
    }
}

int CheckForms(const fs::path& content) {
    const World world;
    int mistakes = 0;
    Log::SetLevel(Log::Level::Error);  // they have no pictures here, which is only a warning
    const auto former = Log::Listen([&](auto&&...) { ++mistakes; });
    const auto folders = FormFolders(content);
    Resources::SetFolders({folders.begin(), folders.end()});
    for (const auto& [file, name] : Templates(content)) Resources::Make(name, nullptr);
    Resources::SetFolders({});
    Log::Listen(former);
    Log::SetLevel(Log::Level::Info);
    return mistakes;
}

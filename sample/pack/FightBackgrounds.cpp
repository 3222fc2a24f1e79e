// What becomes of sample/content/fights: a bundle for each background.
#include "engine/resource/Files.h"
#include "sample/pack/Atlases.h"
#include "sample/pack/Sources.h"

namespace fs = std::filesystem;

namespace {

// A template, and the pictures of the drawing of the same name.
void PackBackgrounds(Packer& packer, const fs::path& content) {
    const fs::path folder = content / "pictures";
    for (const auto& file : FilesIn(content / "fights", ".xml")) {
        const auto drawing = fs::path(file).replace_extension(".svg");
        const std::string name = file.stem().string();
        packer.Add(name, {file, drawing, folder / "Common.svg", folder / "Style.css", folder / "parts"}, [=] {
            ReadXml(file);  // it has to be some
            Packer::Output files{{name + ".xml", Files::Read(file.string()).value_or(Packer::Bytes())}};
            for (const Picture& picture : Pictures(folder).Draw(drawing, 1))
                files[picture.name + ".png"] = EncodePng(picture.image);
            return Place("Android/FightBackground/" + name, files);
        });
    }
}

const PackStep kBackgrounds{PackBackgrounds};

}  // namespace

// Gives changed files and texts to what reads them, for clang's libFuzzer. cmake/fuzz runs it, and
// docs/wild.md tells more. Without it, they are read once as they are.
#include <zlib.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <stdexcept>

#include "client/base/app/QZ.h"
#include "client/base/data/CMotionDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/data/events/CutsceneScript.h"
#include "client/base/data/events/EventArchive.h"
#include "client/base/data/events/SceneEvents.h"
#include "client/base/net/Frames.h"
#include "client/base/rules/TextRules.h"
#include "client/base/types/Format.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/GivenName.h"
#include "client/base/types/gString.h"
#include "client/base/types/rMsgExtraOut.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/fight/replay/ReplayFile.h"
#include "client/map/COneGroundData.h"
#include "engine/core/Text.h"
#include "engine/core/World.h"
#include "engine/resource/AtlasReader.h"
#include "engine/resource/Files.h"
#include "engine/resource/TemplateReader.h"
#include "engine/resource/XmlText.h"
#include "engine/text/Label.h"

// What the base asks of the floors above.
void RevMessage(PacketText) {}
void Tell(const std::string&) {}
std::optional<GivenName> QZ::PlayerName() { return GivenName("x"); }
bool QZ::IsFighting() { return false; }
void UIHandle::ChatMsgFormAdd(int, const std::string&, uint8_t) {}

namespace {

using Input = std::span<const uint8_t>;

Bytes Copy(Input input) { return Bytes(input.begin(), input.end()); }
std::string Text(Input input) { return std::string(input.begin(), input.end()); }

// Asks for every entry as a template, a picture and a sound, whatever its name says, so each of
// these readers also meets data of another kind.
void ReadBundle(Input file) {
    const auto bundle = Bundle::Open(Copy(file), "x.bundle");
    if (!bundle || !bundle->IsWhole()) return;
    for (const std::string& name : bundle->Names()) {
        bundle->Template(name);
        bundle->Picture(name);
        bundle->Sound(name);
    }
}

// Corrects the checksums in a copy, so that changed parts get as far as the decoder, and then
// decodes both the copy and the file as it came.
void ReadPicture(Input file) {
    Bytes png = Copy(file);
    // A part of a PNG whose checksum is wrong is never looked at.
    for (size_t at = 8; at + 12 <= png.size();) {
        // A first byte of 0x80 or more makes the sum a negative int and thus a huge size_t, which
        // the next line turns away.
        const size_t length = png[at] << 24 | png[at + 1] << 16 | png[at + 2] << 8 | png[at + 3];
        // Subtracts instead of adding to the length, which could overflow; the loop's condition
        // keeps the right side from going below zero.
        if (length > png.size() - at - 12) break;
        // The checksum covers type and data, and PNG stores it with the high byte first. With 13
        // bytes of data it is taken over 17, lies at 21 from the part's start, and the next part
        // begins at 25.
        const auto sum = __builtin_bswap32(crc32_z(0, &png[at + 4], length + 4));
        std::memcpy(&png[at + 8 + length], &sum, sizeof sum);
        at += length + 12;
    }
    for (const Input bytes : {Input(png), file})
        if (const auto texture = Texture::Decode(bytes, "x.png")) texture->Pixels();
}

void ReadTemplate(Input file) {
    // Its styles and the templates that it uses are itself.
    struct Itself final : ResourceSource {
        Ref<Atlas> GetAtlas(std::string_view) const override { return nullptr; }
        TexturePtr Picture(std::string_view) const override { return Texture::Create(8, 8); }
        std::shared_ptr<SoundClip> Sound(std::string_view) const override { return nullptr; }
        std::optional<Xml> FindXml(std::string_view name) const override {
            return Xml{std::string(name), text};
        }
        std::vector<Xml> Styles() const override { return {{"Styles", text}}; }
        std::string text;
    } source;
    // Has to be filled before the reader runs, since FindXml and Styles hand out this text.
    source.text = Text(file);
    // Made once and shared by all inputs; a sheet of this size for every input would slow the
    // runs.
    static const TexturePtr sheet = Texture::Create(2048, 2048);
    const XmlText xml(source.text, "x.xml");
    // The root element decides which of the two readers gets the text.
    if (std::string_view(xml.Root().name()) == "atlas") {
        if (const auto atlas = AtlasReader::Read(xml, "x", [](auto...) { return sheet; }))
            Destroy(&atlas->Object());
    } else if (const auto made = TemplateReader::Read(xml, "x", source)) {
        // Copying walks through all that was made, so it tries the result as well as the reading.
        made->Copy(nullptr);
        Destroy(made);
    }
}

void ReadText(Input input) {
    std::string text = Text(input);
    gString::LoadDataFromTextAsset(text);
    // An integer, a text and a fraction, so that placeholders meet arguments of different types.
    Format(text, 7, "x", 0.5);
    rMsgExtraOut extra;
    const std::string shown =
        gGameRuleFunc::GetTransSymbolMsg(GTransWordsFunc::GetString(PacketText{text}), extra);
    const auto label = SceneObject::Create("x")->Add<Label>();
    // Changed text can be wrong in its marks, so the label lays out the raw text, the translated
    // one, one with its marks escaped and one without them.
    for (const std::string& each : {text, shown, EscapeMarks(text), StripMarks(text)}) {
        label->SetText(each);
        label->LinkAt({});
        // The caret gets the index that the label itself found, not one made up here.
        label->CaretRect(label->CharacterAt({}));
    }
}

// A table's place in this list is its number. ReadTable and ForEachSeed both build the list anew
// and rely on the same order; if it changes, stored inputs go to other tables.
std::vector<CDataBehaviour*> Tables() {
    std::vector<CDataBehaviour*> tables;
    for (Component* part : SceneObject::Create("x")->Add<DataMgrs>()->Object().Components())
        if (auto* table = dynamic_cast<CDataBehaviour*>(part)) tables.push_back(table);
    return tables;
}

void ReadTable(Input file) {  // the first byte chooses the table
    const auto tables = Tables();
    // An empty input and a number beyond the last table read nothing.
    if (!file.empty() && file[0] < tables.size()) tables[file[0]]->Load(Copy(file.subspan(1)));
}

void ReadEvents(Input file) {
    EventArchive archive;
    if (!archive.LoadMergeList(Copy(file))) return;
    for (const auto& [number, block] : archive.EveMrgList())
        if (const auto scene = archive.ReadEve(block))
            SceneEvents::From(*scene, [](uint16_t mark) { return mark % 2; });
}

void ReadCutscene(Input file) {
    // An out_of_range is the accepted answer to a broken script. Any other exception gets out and
    // ends the run as a find.
    try {
        const auto script = CutsceneScript::Read(file);
        if (script.bg) script.bg->Shows();
    } catch (const std::out_of_range&) {
    }
}

void ReadMotions(Input file) { SceneObject::Create("x")->Add<CMotionDataManager>()->Load(Copy(file)); }

void ReadGround(Input file) {
    // Here a runtime_error is the accepted refusal. An out_of_range isn't one of these and would
    // get out.
    try {
        COneGroundData::LoadGround(file);
    } catch (const std::runtime_error&) {
    }
}

// The input is only what follows the header. An empty replay lends its header, whose last four
// bytes are replaced by the checksum of the input; without that, Decode would turn away nearly
// every change before it reads the fights. What can be decoded is encoded again.
void ReadReplay(Input fights) {
    std::string file = ReplayFile::Encode({});
    const auto sum = static_cast<uint32_t>(crc32_z(0, fights.data(), fights.size()));
    std::memcpy(&file[file.size() - sizeof sum], &sum, sizeof sum);
    if (const auto read = ReplayFile::Decode(file + Text(fights))) ReplayFile::Encode(*read);
}

void ReadFrames(Input line) {
    FrameReader reader;
    PacketText message;
    // Cuts the input in two, so that a frame can be torn between two arrivals: 5 bytes come as 2
    // and 3. All finished messages are taken out after each half.
    for (const Input part : {line.first(line.size() / 2), line.subspan(line.size() / 2)}) {
        reader.Add(reinterpret_cast<const char*>(part.data()), part.size(), 0);
        while (reader.Next(message)) {
        }
    }
}

struct Parser {
    std::string_view name;
    void (*read)(Input);
    // It begins with the served files that end so and have at most so many bytes, for long ones take long.
    std::string_view seeds;
    // Also says whether seeds are expected: at 0, main doesn't mind that there are none.
    size_t largest;
};
constexpr Parser kParsers[] = {
    {"bundles", ReadBundle, ".bundle", 20000},
    {"pictures", ReadPicture, ".png", 10000},
    {"templates", ReadTemplate, ".xml", 5000},
    {"texts", ReadText, ".txt", 1000},
    {"tables", ReadTable, "", 10000},
    {"events", ReadEvents, ".emg", 50000},
    {"cutscenes", ReadCutscene, ".sty", 50000},
    {"motions", ReadMotions, ".MBTM", 100000},
    {"grounds", ReadGround, ".map", 50000},
    {"replays", ReadReplay, "-", 0},
    {"frames", ReadFrames, "-", 0},
};
// Has to be set before ForEachSeed or LLVMFuzzerTestOneInput runs, as both use it unchecked.
const Parser* g_parser = nullptr;

// The files of a packed world for the parser, also those in its bundles.
void ForEachSeed(const std::string& world, const std::function<void(const Bytes&)>& take) {
    const auto offer = [&](const std::string& name, Bytes bytes) {
        if (g_parser->read == ReadTable) {
            const auto tables = Tables();
            // A table is recognised by the name of its data file; other files are no seeds for
            // ReadTable.
            const auto table = std::ranges::find(tables, LastPart(name), &CDataBehaviour::DataFileName);
            if (table == tables.end()) return;
            // A long table is cut, not left out. The number put in front is what ReadTable takes
            // off again: the fourth table's file begins with a 3.
            bytes.resize(std::min(bytes.size(), g_parser->largest));
            bytes.insert(bytes.begin(), static_cast<uint8_t>(table - tables.begin()));
        }
        // The one byte more is for a table's number: a table cut to 10000 bytes arrives here with
        // 10001.
        if (name.ends_with(g_parser->seeds) && bytes.size() <= g_parser->largest + 1) take(bytes);
    };
    for (const auto& file : std::filesystem::recursive_directory_iterator(world + "/served")) {
        if (!file.is_regular_file()) continue;
        offer(file.path(), Files::Read(file.path()).value_or(Bytes()));
        // A bundle is offered as a file first and then entry by entry. One that can't be opened
        // adds no entries.
        if (const auto bundle =
                file.path().extension() == ".bundle" ? Bundle::OpenFile(file.path()) : nullptr)
            for (const std::string& name : bundle->Names()) offer(name, bundle->Data(name).value_or(Bytes()));
    }
}

}  // namespace

// fuzz PARSER WORLD FOLDER [OPTION…]: the first two are ours. Without them it tells the parsers.
extern "C" int LLVMFuzzerInitialize(int* count, char*** arguments) {
    char** given = *arguments;
    // Needs the program's name and three more words. With the name alone, the loop prints every
    // parser.
    for (const Parser& parser : kParsers)
        if (*count > 3 && parser.name == given[1])
            g_parser = &parser;
        else if (*count == 1)
            fmt::print("{}\n", parser.name);
    // Listing the parsers ends with 0; an unknown parser or too few words end with 1.
    if (!g_parser) std::exit(*count > 1);
    World world;
    std::error_code isFile;  // to be read once
    // True only if the folder was made just now, so seeds are written once and a folder that has
    // grown since is left as it is. If the path is a file, the error goes into isFile instead of
    // being thrown.
    if (std::filesystem::create_directories(given[3], isFile))
        ForEachSeed(given[2], [&, seed = 0](const Bytes& bytes) mutable {
            Files::Write(fmt::format("{}/{}", given[3], ++seed), bytes);
        });
    // Takes out parser and world but keeps the program's name in front: "fuzz texts WORLD FOLDER
    // -runs=1" becomes "fuzz FOLDER -runs=1", and the count goes from 5 to 3.
    given[2] = given[0];
    *arguments += 2;
    *count -= 2;
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t count) {
    // Each input gets a world of its own, so that objects the readers leave, like the "x" of
    // ReadText, don't add up from one to the next.
    World world;
    g_parser->read({bytes, count});
    return 0;
}

#if !FUZZ
int main(int, char** words) {  // read_stored WORLD
    int unread = 0;
    for (const Parser& parser : kParsers) {
        g_parser = &parser;
        // The seeds are gathered first, so that this world has ended before LLVMFuzzerTestOneInput
        // makes its own.
        std::vector<Bytes> stored;
        {
            World world;
            ForEachSeed(words[1], [&](const Bytes& bytes) { stored.push_back(bytes); });
        }
        for (const Bytes& bytes : stored) LLVMFuzzerTestOneInput(bytes.data(), bytes.size());
        fmt::print("{}: {}\n", parser.name, stored.size());
        // Counts the parsers that should have had seeds but found none; the program returns that
        // number, so any such gap makes it fail.
        unread += stored.empty() && parser.largest;
    }
    return unread;
}
#else
// This compiler's sanitizer has a `delete` of its own, which doesn't know the `new` that Allowance.cpp finds.
extern "C" const char* __asan_default_options() { return "alloc_dealloc_mismatch=0"; }
#endif

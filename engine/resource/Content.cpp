/*
 * Finds and makes the templates, atlases, pictures and sounds of one FileStore when they are first
 * asked for, and keeps them by file number. The Own methods look only into this store; GetAtlas,
 * Picture, Sound and FindXml go through Nearest, which puts this content before the others. While
 * a template is read, GetAtlas notes each answer in m_asked. Template checks these notes later and
 * reads the file again when an atlas that was lacking has turned up.
 */
#include "engine/resource/Content.h"

#include <algorithm>

#include "engine/core/Allowance.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/draw/PictureBudget.h"
#include "engine/resource/AtlasReader.h"
#include "engine/resource/LastRead.h"
#include "engine/resource/TemplateNode.h"
#include "engine/resource/XmlText.h"
#include "engine/sound/Sound.h"

namespace {

// Shipped content in the order of its folders, then bundles, the newest first.
std::vector<Content*>& AllContent() {
    static auto* all = new std::vector<Content*>;  // outlives static bundles
    return *all;
}

std::string_view WithoutEnding(std::string_view name) {
    const auto dot = name.rfind('.');
    // Without a slash, rfind gives npos and adding 1 makes it 0, so any dot counts. In "a.b/c" the
    // dot belongs to the folder, and the name stays whole.
    return dot == name.npos || dot < name.rfind('/') + 1 ? name : name.substr(0, dot);
}

// Only a view: the bytes have to outlive it.
std::string_view AsText(const Bytes& bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

bool IsAtlas(const XmlText& xml) { return std::string_view(xml.Root().name()) == "atlas"; }

}  // namespace

Content::Content(std::unique_ptr<FileStore> files, std::string place, Kind kind)
    : m_store(std::move(files)), m_place(std::move(place)), m_kind(kind), m_files(m_store->names) {
    // In a bundle "Forms/Main.xml" is found as "forms/main.xml", "forms/main", "main.xml" and
    // "main"; shipped content knows only the first two. Each key has a place for each type, so a
    // picture "main.png" doesn't hide the template, and the first file of a type keeps the place.
    for (uint32_t i = 0; i < m_files.size(); ++i) {
        const std::string name = Lower(m_files[i]);
        const auto add = [&](std::string_view key) {
            auto& first = m_byName[std::string(key)][size_t(TypeOfFile(name))];
            if (!first) first = i;
        };
        add(name);
        add(WithoutEnding(name));
        if (m_kind == Kind::Bundle && name.find('/') != name.npos) {
            add(LastPart(name));
            add(LastPart(WithoutEnding(name)));
        }
    }
    auto& all = AllContent();
    const auto bundles =
        std::find_if(all.begin(), all.end(), [](const Content* c) { return c->m_kind == Kind::Bundle; });
    // One place serves both kinds: before the first bundle is behind all shipped content, and also
    // ahead of the older bundles.
    all.insert(bundles, this);
}

Content::~Content() {
    // Taken off the list first, so that no search finds this content while its objects are being
    // destroyed.
    std::erase(AllContent(), this);
    for (const auto& [file, made] : m_templates) Destroy(made.object);
    for (const auto& [file, atlas] : m_atlases)
        if (atlas) Destroy(&atlas->Object());
}

Content::Type Content::TypeOfFile(std::string_view name) {
    const std::string ending = Lower(name.substr(WithoutEnding(name).size()));
    if (ending == ".xml") return Type::Xml;
    if (ending == ".png" || ending == ".jpg" || ending == ".jpeg") return Type::Picture;
    if (ending == ".wav" || ending == ".ogg" || ending == ".flac") return Type::Sound;
    if (ending == ".txt") return Type::Text;
    return Type::Other;
}

// The order of `types` is the order of preference. If the full name isn't found, a bundle tries
// its last part alone, so "images/logo.png" also finds a "logo.png" elsewhere in it.
std::optional<size_t> Content::Find(std::string_view name, std::initializer_list<Type> types) const {
    std::string key = Lower(name);
    for (;;) {
        if (const auto found = m_byName.find(key); found != m_byName.end())
            for (const Type type : types)
                if (const auto first = found->second[size_t(type)]) return first;
        if (m_kind != Kind::Bundle || key.find('/') == key.npos) return std::nullopt;
        key = LastPart(key);
    }
}

// Reads each file once and adds up the sizes, stopping at the first that is damaged or goes beyond
// a limit. Only then are the templates expanded; nothing made here is kept.
bool Content::IsWhole() const {
    size_t texels = 0, letters = 0;
    std::vector<std::pair<size_t, Bytes>> texts;
    for (size_t i = 0; i < m_files.size(); ++i) {
        const auto refuse = [&](const char* why) {
            Log::Error(Place(i), "{}", why);
            return false;
        };
        auto data = m_store->Read(i);
        if (!data) return refuse("is damaged");
        const Type type = TypeOfFile(m_files[i]);
        // The sum runs over all XML files, so many small ones are refused just like one that is
        // too large.
        if (type == Type::Xml && (letters += data->size()) > XmlText::kMostBytes)
            return refuse("the templates and atlases are too large");
        if (type == Type::Xml)
            texts.emplace_back(i, std::move(*data));
        else if (type == Type::Picture &&
                 (texels += PictureBudget::Texels(*data)) > PictureBudget::kMostOfABundle)
            return refuse("the pictures are too large");
    }
    // Only now, since they may use one another.
    size_t last = 0;
    try {
        const Allowance allowance;
        std::function<TemplateNode(const XmlText&)> expand;
        for (const auto& [file, text] : texts) {
            // Tells the handler below which file was being worked on when something threw.
            last = file;
            const XmlText xml(AsText(text), Place(file));
            if (IsAtlas(xml)) continue;
            if (!expand) expand = TemplateExpander(*this, /*tells=*/false);
            expand(xml);
        }
        return true;
    } catch (const std::exception& error) {
        Log::Error(Place(last), "{}", error.what());
        return false;
    }
}

std::optional<Bytes> Content::Data(std::string_view name) const {
    // Text comes first: a name without ending gives the .txt before an .xml or a picture of the
    // same name.
    const auto file = Find(name, {Type::Text, Type::Other, Type::Xml, Type::Picture, Type::Sound});
    return file ? ReadFile(*file) : std::nullopt;
}

std::optional<Bytes> Content::ReadFile(size_t file) const {
    LastRead::Note(m_place);
    auto data = m_store->Read(file);
    if (!data) Log::Error(Place(file), "can't be read");
    return data;
}

Ref<SceneObject> Content::Template(std::string_view name) {
    const auto file = Find(name, {Type::Xml});
    if (!file) return nullptr;
    if (const auto atlas = m_atlases.find(*file); atlas != m_atlases.end() && atlas->second)
        return &atlas->second->Object();
    const auto made = m_templates.find(*file);
    // A file that failed leaves an empty entry with no atlases asked for. That counts as fresh, so
    // it isn't read again at each call.
    if (made == m_templates.end() || !IsFresh(made->second)) ReadXml(*file, /*onlyAtlas=*/false);
    if (const auto atlas = m_atlases[*file]) return &atlas->Object();
    return m_templates[*file].object;
}

Ref<Atlas> Content::OwnAtlas(std::string_view name) {
    const auto file = Find(name, {Type::Xml});
    if (!file) return nullptr;
    // An empty entry says that the file was looked at and gave no atlas, so a template is read
    // only once to find that out.
    if (!m_atlases.contains(*file)) ReadXml(*file, /*onlyAtlas=*/true);
    return m_atlases[*file];
}

// A template goes stale when it once asked in vain for an atlas that one of the contents has now,
// such as a bundle that was added later.
bool Content::IsFresh(const MadeTemplate& made) const {
    return std::all_of(made.atlases.begin(), made.atlases.end(), [&](const Asked& asked) {
        if (asked.atlas) return true;
        const auto nearest = Nearest();
        return asked.atlas == Ref<Atlas>() && std::none_of(nearest.begin(), nearest.end(), [&](Content* c) {
                   return bool(c->OwnAtlas(asked.name));
               });
    });
}

void Content::ReadXml(size_t file, bool onlyAtlas) {
    // The template that asks for it first doesn't pay for it.
    const Allowance own(Allowance::Ends::WhenAsked);
    m_atlases[file] = nullptr;  // also ends the search of a template that names itself
    // The entry is emptied before the reading starts. A template that includes itself then finds
    // it, fresh and without an object, and the recursion ends.
    if (!onlyAtlas) Destroy(std::exchange(m_templates[file], {}).object);
    const auto data = ReadFile(file);
    if (!data) return;
    const std::string& path = m_files[file];
    const std::string name(LastPart(WithoutEnding(path)));
    const XmlText xml(AsText(*data), Place(file));
    if (IsAtlas(xml)) {
        // Pictures are named from the atlas's own folder: "ui/icons.xml" looks for "ui/" plus the
        // name. A path without a slash gives an empty folder.
        const std::string folder = path.substr(0, path.rfind('/') + 1);
        m_atlases[file] = AtlasReader::Read(xml, name, [&](std::string_view picture, Texture::Shows shows) {
            const std::string picturePath = folder + std::string(picture);
            if (!Find(picturePath, {Type::Picture}))
                Log::Error(xml.Place(xml.Root()), "the atlas has no picture \"{}\"", picture);
            return OwnPicture(picturePath, shows);
        });
        return;
    }
    if (onlyAtlas) return;
    // Reading one template may lead to reading another. Each starts with an empty list and puts
    // back the outer one at its end, so that an atlas is noted for the template that asked for it.
    const auto outer = std::exchange(m_asked, {});
    const auto object = TemplateReader::Read(xml, name, *this);
    m_templates[file] = {object, std::exchange(m_asked, outer)};
}

// `shows` matters only at the first call for a file; later ones get the same texture, whatever
// they pass.
TexturePtr Content::OwnPicture(std::string_view name, Texture::Shows shows) {
    const auto file = Find(name, {Type::Picture});
    if (!file) return nullptr;
    const Allowance own(Allowance::Ends::WhenAsked);
    const auto [known, isNew] = m_pictures.try_emplace(*file);  // damaged ones are remembered, too
    if (isNew)
        if (const auto data = ReadFile(*file)) known->second = Texture::Decode(*data, Place(*file), shows);
    return known->second;
}

SoundClipPtr Content::OwnSound(std::string_view name) {
    const auto file = Find(name, {Type::Sound});
    if (!file) return nullptr;
    const Allowance own(Allowance::Ends::WhenAsked);
    const auto [known, isNew] = m_sounds.try_emplace(*file);
    if (!isNew) return known->second;
    // Makes room in all contents by dropping clips that nobody but the map holds. The entry just
    // added is still null and has a use_count of 0, so the test for 1 spares it and `known` stays
    // valid.
    if (SoundClip::AreMany())
        for (Content* content : AllContent())
            std::erase_if(content->m_sounds, [](const auto& entry) { return entry.second.use_count() == 1; });
    if (const auto data = ReadFile(*file))
        known->second =
            SoundClip::Decode(*data, std::string(LastPart(WithoutEnding(m_files[*file]))), Place(*file));
    // Copied first, because erasing the entry ends `known`.
    const SoundClipPtr sound = known->second;
    if (!sound && SoundClip::AreMany()) m_sounds.erase(known);  // there may be room for it later
    return sound;
}

// Each type is looked up on its own, so a name without ending can unload a template, a picture and
// a sound at once. Textures and clips in use live on with their holders.
void Content::Unload(std::string_view name) {
    if (const auto file = Find(name, {Type::Xml})) {
        if (const auto atlas = m_atlases.find(*file); atlas != m_atlases.end()) {
            if (atlas->second) Destroy(&atlas->second->Object());
            m_atlases.erase(atlas);
        }
        if (const auto made = m_templates.find(*file); made != m_templates.end()) {
            Destroy(made->second.object);
            m_templates.erase(made);
        }
    }
    if (const auto file = Find(name, {Type::Picture})) m_pictures.erase(*file);
    if (const auto file = Find(name, {Type::Sound})) m_sounds.erase(*file);
}

// Templates all go and are read again when next asked for. Atlases stay, and with them the
// textures that their sheets share.
void Content::UnloadUnused() {
    for (const auto& [file, made] : m_templates) Destroy(made.object);
    m_templates.clear();
    // Damaged pictures are null with a use_count of 0, so they are forgotten here and will be
    // tried again.
    std::erase_if(m_pictures, [](const auto& entry) { return entry.second.use_count() <= 1; });
    std::erase_if(m_sounds, [](const auto& entry) { return entry.second.use_count() <= 1; });
}

// A list of its own, so that loops over it don't depend on AllContent staying as it is. The
// const_cast is needed as searching also fills the caches.
std::vector<Content*> Content::Nearest() const {
    std::vector<Content*> order{const_cast<Content*>(this)};
    for (Content* other : AllContent())
        if (other != this) order.push_back(other);
    return order;
}

Ref<Atlas> Content::GetAtlas(std::string_view name) const {
    for (Content* content : Nearest())
        if (const auto atlas = content->OwnAtlas(name))
            return m_asked.emplace_back(std::string(name), atlas).atlas;
    return m_asked.emplace_back(std::string(name), nullptr).atlas;  // it may come later
}

// A damaged picture gives null like a missing one, so the search goes on to the next content.
TexturePtr Content::Picture(std::string_view name) const {
    for (Content* content : Nearest())
        if (auto picture = content->OwnPicture(name)) return picture;
    return nullptr;
}

SoundClipPtr Content::Sound(std::string_view name) const {
    for (Content* content : Nearest())
        if (auto sound = content->OwnSound(name)) return sound;
    return nullptr;
}

std::optional<ResourceSource::Xml> Content::OwnXml(std::string_view name) const {
    const auto file = Find(name, {Type::Xml});
    const auto data = file ? ReadFile(*file) : std::nullopt;
    if (!data) return std::nullopt;
    // The text is copied, since the bytes that AsText looks at end with this call.
    return Xml{Place(*file), std::string(AsText(*data))};
}

std::optional<ResourceSource::Xml> Content::FindXml(std::string_view name) const {
    for (const Content* content : Nearest())
        if (auto xml = content->OwnXml(name)) return xml;
    return std::nullopt;
}

// Those of a bundle hold for nobody else, so that no form looks otherwise because of what came before it.
std::vector<ResourceSource::Xml> Content::Styles() const {
    // The content's own styles come first, then the shipped ones in their order.
    std::vector<Xml> styles;
    for (const Content* content : Nearest())
        if (content == this || content->m_kind == Kind::Shipped)
            if (auto xml = content->OwnXml("Styles")) styles.push_back(std::move(*xml));
    return styles;
}

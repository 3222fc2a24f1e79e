#pragma once
// The files of one folder or archive by name, and what was made of them. Behind Bundle and Resources.
#include <array>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/resource/Resources.h"
#include "engine/resource/TemplateReader.h"

// Where the bytes lie.
class FileStore {
public:
    virtual ~FileStore() = default;
    virtual std::optional<Bytes> Read(size_t index) const = 0;

    static std::unique_ptr<FileStore> Folder(const std::string& path);
    // Nothing, with a logged error, when it is no archive.
    static std::unique_ptr<FileStore> Zip(Bytes archive, const std::string& place);
    static std::unique_ptr<FileStore> ZipFile(const std::string& path, uint32_t checksum);

    std::vector<std::string> names;  // with "/" between folders
};

class Content final : private ResourceSource {
public:
    // Shipped content is found by full names only, and by all others.
    enum class Kind { Shipped, Bundle };
    Content(std::unique_ptr<FileStore> files, std::string place, Kind kind);
    ~Content() override;

    // Every entry can be read and has its checksum, and they ask for no more than a bundle may.
    bool IsWhole() const;
    const std::vector<std::string>& Names() const { return m_files; }
    std::optional<Bytes> Data(std::string_view name) const;
    Ref<SceneObject> Template(std::string_view name);
    Ref<Atlas> OwnAtlas(std::string_view name);
    TexturePtr OwnPicture(std::string_view name, Texture::Shows shows = Texture::Shows::Anything);
    SoundClipPtr OwnSound(std::string_view name);

    void Unload(std::string_view name);
    void UnloadUnused();

private:
    enum class Type { Xml, Picture, Sound, Text, Other };
    static constexpr size_t kTypes = 5;
    static Type TypeOfFile(std::string_view name);
    // The file of that name and one of the types.
    std::optional<size_t> Find(std::string_view name, std::initializer_list<Type> types) const;
    std::optional<Bytes> ReadFile(size_t file) const;  // nothing, with a logged error, when it is damaged
    std::string Place(size_t file) const { return m_place + "/" + m_files[file]; }

    // What the templates here may name: their own things first, then those of all others.
    Ref<Atlas> GetAtlas(std::string_view name) const override;
    TexturePtr Picture(std::string_view name) const override;
    SoundClipPtr Sound(std::string_view name) const override;
    std::optional<Xml> FindXml(std::string_view name) const override;
    std::vector<Xml> Styles() const override;
    std::optional<Xml> OwnXml(std::string_view name) const;
    std::vector<Content*> Nearest() const;

    struct Asked {
        std::string name;
        Ref<Atlas> atlas;
    };
    struct MadeTemplate {
        Ref<SceneObject> object;
        std::vector<Asked> atlases;  // that it names; when one is gone or has come, it is read again
    };
    bool IsFresh(const MadeTemplate& made) const;
    // An atlas or a template. Who wants only an atlas makes no template, which could name the next one.
    void ReadXml(size_t file, bool onlyAtlas);

    const std::unique_ptr<FileStore> m_store;
    const std::string m_place;
    const Kind m_kind;
    const std::vector<std::string>& m_files;
    // The first file of each type and name. Lower case: full names, and for bundles last parts.
    std::map<std::string, std::array<std::optional<uint32_t>, kTypes>> m_byName;

    std::unordered_map<size_t, MadeTemplate> m_templates;
    std::unordered_map<size_t, Ref<Atlas>> m_atlases;
    std::unordered_map<size_t, TexturePtr> m_pictures;
    std::unordered_map<size_t, SoundClipPtr> m_sounds;
    mutable std::vector<Asked> m_asked;  // by the template that is being read
};

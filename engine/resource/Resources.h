#pragma once
// Content by name: the folder that ships with the program, and bundles that were loaded. Names have no ending
// and ignore letter case. What is missing is empty and no error.
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Atlas.h"

class Content;
class FileStore;
class SoundClip;
using SoundClipPtr = std::shared_ptr<SoundClip>;
using Bytes = std::vector<uint8_t>;

// A zip with templates, atlases, pictures, sounds and texts. Dropping it makes its atlases read as gone; what
// was made from its templates lives on.
class Bundle {
public:
    // Nothing, with a logged error at `place`, when it is no bundle. Reads entries when they are asked for.
    static std::shared_ptr<Bundle> Open(Bytes file, std::string place);
    // With a checksum only the file that has this CRC-32.
    static std::shared_ptr<Bundle> OpenFile(const std::string& path, uint32_t checksum = 0);
    ~Bundle();

    bool IsWhole() const;  // reads all of it, to see that nothing is damaged

    std::vector<std::string> Names() const;
    // A name is looked for in full, and then by its last part.
    Ref<SceneObject> Template(std::string_view name);
    Ref<Atlas> GetAtlas(std::string_view name);
    std::optional<Bytes> Data(std::string_view name) const;
    std::optional<std::string> Text(std::string_view name) const;
    TexturePtr Picture(std::string_view name);
    SoundClipPtr Sound(std::string_view name);
    uint64_t Id() const { return m_id; }  // never given out twice

private:
    explicit Bundle(std::unique_ptr<Content> content);
    static std::shared_ptr<Bundle> From(std::unique_ptr<FileStore> files, std::string place);
    std::unique_ptr<Content> m_content;
    uint64_t m_id;
};
using BundlePtr = std::shared_ptr<Bundle>;

class Resources {
public:
    // The folders that are searched, the first one first.
    static void SetFolders(std::vector<std::string> folders);

    static Ref<SceneObject> Template(std::string_view name);  // "Prefabs/Role"
    static Ref<Atlas> GetAtlas(std::string_view name);
    static std::optional<Bytes> Data(std::string_view name);
    static std::optional<std::string> Text(std::string_view name);
    static TexturePtr Picture(std::string_view name);
    static SoundClipPtr Sound(std::string_view name);
    static void Unload(std::string_view name);  // an atlas reads as gone afterwards
    static void UnloadAll();                    // what nobody uses; atlases stay

    // A copy of a template under a parent, bearing the template's name. Empty when there is none.
    static Ref<SceneObject> Make(std::string_view name, Ref<SceneObject> parent);
};

// The scenes are templates "Scenes/NAME" whose children become the roots of the new scene.
class SceneLoader {
public:
    struct Operation : Tracked {
        std::string scene;
        float progress = 0;
        bool done = false;
    };
    // Drops the old scene on the next frame and makes the new one. A scene that can't be read leaves an empty
    // one and a logged error. The operation lives until the next one begins.
    static Ref<Operation> Load(std::string scene);
    static const std::string& Current();

    // Called with the name after the objects of a scene were created and before they start.
    static ActionList<const std::string&>& Loaded();

    static void BeginFrame();  // for the application: makes the scene that was asked for
};

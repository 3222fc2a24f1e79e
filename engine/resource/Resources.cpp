/*
 * Finds content by name in a list of shipped folders or in a single bundle, and changes scenes
 * between frames. Bundle and Resources both pass their questions on to Content; Resources asks one
 * folder after another until one has an answer. SceneLoader keeps one pending operation: Load only
 * records the wish, and the next BeginFrame drops the old scene, copies the template and reports
 * the name to the Loaded hooks. The folder list and the scene state are created at first use and
 * not destroyed at exit.
 */
#include "engine/resource/Resources.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/resource/Content.h"
#include "engine/sound/Sound.h"

namespace {

std::vector<std::unique_ptr<Content>>& Shipped() {
    // Its objects end with the world, not after it.
    static auto* shipped = new std::vector<std::unique_ptr<Content>>;
    return *shipped;
}

// What the first folder has that has it.
template <class Find>
auto First(Find find) {
    // The decltype doesn't run its expression, so front() does no harm when no folders are set;
    // the result is then simply empty.
    decltype(find(*Shipped().front())) found{};
    for (const auto& content : Shipped())
        if ((found = find(*content))) break;
    return found;
}

// A file without content becomes an empty text, which differs from nullopt for a missing one.
std::optional<std::string> AsText(std::optional<Bytes> data) {
    if (!data) return std::nullopt;
    return std::string(data->begin(), data->end());
}

Ref<SceneObject> MakeCopy(Ref<SceneObject> source, Ref<SceneObject> parent) {
    Ref<SceneObject> made;  // none when there are too many
    if (source) Log::Guard(source->Name(), [&] { made = source->Copy(parent, source->Name()); });
    return made;
}

struct SceneState {
    std::string current;
    std::unique_ptr<SceneLoader::Operation> operation;
    ActionList<const std::string&> loaded;
};
SceneState& Scenes() {
    static auto* state = new SceneState;
    return *state;
}

}  // namespace

// --- Bundles

Bundle::Bundle(std::unique_ptr<Content> content) : m_content(std::move(content)) {
    // Counting starts at 1, so no bundle has the id 0.
    static uint64_t lastId = 0;
    m_id = ++lastId;
}

Bundle::~Bundle() = default;

// Passes a failed opening on as a null bundle, so Open and OpenFile need no check of their own.
BundlePtr Bundle::From(std::unique_ptr<FileStore> files, std::string place) {
    if (!files) return nullptr;
    return BundlePtr(
        new Bundle(std::make_unique<Content>(std::move(files), std::move(place), Content::Kind::Bundle)));
}

BundlePtr Bundle::Open(Bytes file, std::string place) {
    // This must stay a statement of its own: within a single call, `place` might be moved away
    // before Zip has read it.
    auto files = FileStore::Zip(std::move(file), place);
    return From(std::move(files), std::move(place));
}

BundlePtr Bundle::OpenFile(const std::string& path, uint32_t checksum) {
    return From(FileStore::ZipFile(path, checksum), path);
}

bool Bundle::IsWhole() const { return m_content->IsWhole(); }
std::vector<std::string> Bundle::Names() const { return m_content->Names(); }
Ref<SceneObject> Bundle::Template(std::string_view name) { return m_content->Template(name); }
Ref<Atlas> Bundle::GetAtlas(std::string_view name) { return m_content->OwnAtlas(name); }
std::optional<Bytes> Bundle::Data(std::string_view name) const { return m_content->Data(name); }
std::optional<std::string> Bundle::Text(std::string_view name) const { return AsText(m_content->Data(name)); }
TexturePtr Bundle::Picture(std::string_view name) { return m_content->OwnPicture(name); }
SoundClipPtr Bundle::Sound(std::string_view name) { return m_content->OwnSound(name); }

// --- Shipped content

void Resources::SetFolders(std::vector<std::string> folders) {
    // The new list replaces the old one, whose contents are destroyed before the new folders are
    // opened.
    Shipped().clear();
    for (auto& folder : folders)
        Shipped().push_back(
            std::make_unique<Content>(FileStore::Folder(folder), folder, Content::Kind::Shipped));
}

Ref<SceneObject> Resources::Template(std::string_view name) {
    return First([&](Content& content) { return content.Template(name); });
}
Ref<Atlas> Resources::GetAtlas(std::string_view name) {
    return First([&](Content& content) { return content.OwnAtlas(name); });
}
std::optional<Bytes> Resources::Data(std::string_view name) {
    return First([&](Content& content) { return content.Data(name); });
}
std::optional<std::string> Resources::Text(std::string_view name) { return AsText(Data(name)); }
TexturePtr Resources::Picture(std::string_view name) {
    return First([&](Content& content) { return content.OwnPicture(name); });
}
SoundClipPtr Resources::Sound(std::string_view name) {
    return First([&](Content& content) { return content.OwnSound(name); });
}

// Goes to every folder, not just to the first that has the name, since a lookup may have loaded it
// from a later one before the folders changed places in the search.
void Resources::Unload(std::string_view name) {
    for (const auto& content : Shipped()) content->Unload(name);
}

void Resources::UnloadAll() {
    for (const auto& content : Shipped()) content->UnloadUnused();
}

Ref<SceneObject> Resources::Make(std::string_view name, Ref<SceneObject> parent) {
    return MakeCopy(Template(name), parent);
}

// --- Scenes

Ref<SceneLoader::Operation> SceneLoader::Load(std::string scene) {
    // Replacing the operation destroys the former one, so of two calls before the next frame only
    // the last scene is made.
    auto& operation = Scenes().operation;
    operation = std::make_unique<Operation>();
    operation->scene = std::move(scene);
    return operation.get();
}

const std::string& SceneLoader::Current() { return Scenes().current; }
ActionList<const std::string&>& SceneLoader::Loaded() { return Scenes().loaded; }

void SceneLoader::BeginFrame() {
    auto& state = Scenes();
    // A finished operation is kept so that its caller can still read `done`; this test keeps it
    // from being carried out again.
    if (!state.operation || state.operation->done) return;
    World::DropScene();
    // A hook may have asked for another scene meanwhile.
    const Ref<Operation> operation = state.operation.get();
    // Copied, because a Load during the making destroys the operation together with its name.
    const std::string scene = state.current = operation->scene;
    // Moving a child to the root takes it out of the list, so the next one is at index 0. What
    // remains is the empty object of the template itself, which is destroyed.
    if (const auto made = Resources::Make("Scenes/" + scene, nullptr)) {
        while (const auto child = made->ChildAt(0)) child->SetParent(nullptr);
        Destroy(made);
    } else {
        Log::Error("Scenes/" + scene, "there is no such scene");
    }
    // Empty when a Load came in during the making. The newer operation then stays undone, and the
    // next frame carries it out.
    if (operation) {
        operation->progress = 1;
        operation->done = true;
    }
    // Hooks also run for a scene that wasn't found; they get the local copy, which stays valid if
    // one of them calls Load.
    state.loaded(scene);
}

#pragma once
// Keeps the downloaded bundles, by the names of their downloads, and finds templates, atlases, pictures and
// sounds in them.
#include <map>
#include <set>
#include <string>
#include <string_view>

#include "client/base/resources/DownloadKinds.h"
#include "engine/core/Component.h"
#include "engine/resource/Resources.h"

class CStreamManager final : public Component {
public:
    // A name that is held keeps the bundle that it has.
    void AddDownloadedStream(const std::string& name, BundlePtr bundle, E_DownloadType type);
    bool ContainSingleObj(std::string_view name) const { return m_streams.contains(name); }
    BundlePtr GetOneWWWBundle(std::string_view name) const;

    // Looked for in the bundle of that name, then in all others. What is wanted only once lets the next
    // ClearNeedDeleteStreams drop its bundle.
    Ref<SceneObject> GetTemplateObj(std::string_view name, bool once = false);
    Ref<Atlas> GetAtlas(std::string_view name);
    TexturePtr GetTexture(std::string_view name);
    SoundClipPtr GetAudioClip(std::string_view name);

    bool FreeDownloadedStream(std::string_view name);
    void ClearNeedDeleteStreams();

private:
    template <class T>
    T GetTObjInStream(std::string_view name, T (Bundle::*get)(std::string_view), bool once = false);

    struct Stream {
        BundlePtr bundle;
        bool canDelete = false;
    };
    std::map<std::string, Stream, std::less<>> m_streams;
    std::set<std::string> m_notFound;  // so that what is missing isn't looked for again in all of them
};

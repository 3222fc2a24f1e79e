/*
 * Looks things up by name across the held bundles and remembers the misses. GetTObjInStream does
 * the search for all four kinds; AddDownloadedStream forgets the misses that a new bundle could
 * turn into finds. A bundle goes by name, or through the mark that a `once` search leaves on it.
 */
#include "client/base/resources/CStreamManager.h"

#include <fmt/format.h>

#include "client/base/types/TextParts.h"

void CStreamManager::AddDownloadedStream(const std::string& name, BundlePtr bundle, E_DownloadType type) {
    if (name.empty() || !bundle || !m_streams.try_emplace(name, std::move(bundle)).second) return;
    // What it may hold is looked for again.
    const bool many = type == E_DownloadType::MultiSound || type == E_DownloadType::MultiPictures;
    // A bundle of many things can hold any name, so all misses are dropped; otherwise only those
    // whose key contains the bundle's name.
    std::erase_if(m_notFound, [&](const std::string& key) { return many || key.find(name) != key.npos; });
}

BundlePtr CStreamManager::GetOneWWWBundle(std::string_view name) const {
    const auto found = m_streams.find(name);
    return found == m_streams.end() ? nullptr : found->second.bundle;
}

template <class T>
T CStreamManager::GetTObjInStream(std::string_view name, T (Bundle::*get)(std::string_view), bool once) {
    name = Trim(name);
    // The type is part of the key, so a missing picture doesn't hide a sound of the same name.
    const std::string key = fmt::format("{}_{}", name, typeid(T).name());
    if (name.empty() || m_notFound.contains(key)) return {};
    const auto look = [&](Stream& stream) {
        T found = (stream.bundle.get()->*get)(name);
        // The mark is on the whole bundle and stays, even if something else in it is wanted later.
        if (found && once) stream.canDelete = true;
        return found;
    };
    // "Map/Grass" looks in the bundle "Grass"; without a slash, npos + 1 is 0 and the whole name
    // is used.
    const auto own = m_streams.find(name.substr(name.rfind('/') + 1));
    if (own != m_streams.end())
        if (T found = look(own->second)) return found;
    for (auto& [other, stream] : m_streams)
        if (T found = look(stream)) return found;
    m_notFound.insert(key);
    return {};
}

Ref<SceneObject> CStreamManager::GetTemplateObj(std::string_view name, bool once) {
    return GetTObjInStream(name, &Bundle::Template, once);
}
Ref<Atlas> CStreamManager::GetAtlas(std::string_view name) {
    return GetTObjInStream(name, &Bundle::GetAtlas);
}
TexturePtr CStreamManager::GetTexture(std::string_view name) {
    return GetTObjInStream(name, &Bundle::Picture);
}
SoundClipPtr CStreamManager::GetAudioClip(std::string_view name) {
    return GetTObjInStream(name, &Bundle::Sound);
}

bool CStreamManager::FreeDownloadedStream(std::string_view name) {
    const auto found = m_streams.find(name);
    if (found == m_streams.end()) return false;
    m_streams.erase(found);
    return true;
}

void CStreamManager::ClearNeedDeleteStreams() {
    std::erase_if(m_streams, [](const auto& entry) { return entry.second.canDelete; });
}

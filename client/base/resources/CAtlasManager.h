#pragma once
// Finds the atlases of the game by kind and number: among what ships with the client, what was unpacked from
// archives, and what was downloaded. It belongs to the world of the scene that shows.
#include <array>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/Component.h"
#include "engine/resource/Resources.h"

class Sprite;
enum class E_TemplateUseType;

using ProcOfVoidWihtSprite = Action<Ref<Sprite>>;

class CAtlasManager final : public Component {
public:
    static Ref<CAtlasManager> Current();  // empty without a world

    // All are empty while the atlas isn't there.
    // Figures: their callers fetch what is missing. A table of 36 digits stands for colours of its own.
    Ref<Atlas> GetAtlas_Role(int number);
    Ref<Atlas> GetAtlas_Npc(int number, std::string_view colors);
    Ref<Atlas> GetAtlas_Equip(int number, std::string_view colors);
    Ref<Atlas> GetAtlas_NpcFace(int number, std::string_view colors);
    Ref<Atlas> GetAtlas_PreloadMap(const std::string& name);
    Ref<Atlas> GetAtlas_FightLight(const std::string& name);
    Ref<Atlas> GetAtlas_Star(const std::string& name);
    Ref<Atlas> GetAtlas_Element(const std::string& name);
    Ref<Atlas> GetAtlas_MazeElm(const std::string& name);
    Ref<Atlas> GetAtlas_MiniMap(const std::string& name);
    Ref<Atlas> GetFightBackground(int map, int layer);

    // These fetch what is missing; who asks again later gets it.
    Ref<Atlas> GetAtlas_Map(int number, const std::string& piece);
    Ref<Atlas> GetAtlas_MapForMovie(int number, const std::string& piece);
    Ref<Atlas> GetAtlas_Light(const std::string& name);
    Ref<Atlas> GetAtlas_PlayerTitle(const std::string& name);
    Ref<Atlas> GetAtlas_FootPrint(const std::string& name);
    Ref<Atlas> GetAtlas_MovieCG(const std::string& name);
    Ref<Atlas> GetAtlas_MovieBath(int number);
    Ref<Atlas> GetAtlas_TrafficSkin(int number, int color, int pattern);

    // These ship with the client.
    static Ref<Atlas> GetAtlas_Skills();
    static Ref<Atlas> GetAtlas_Emotions();
    static Ref<Atlas> GetAtlas_IconSign();

    // Icons: while the atlas is on its way, the sprite
    // is remembered and gets it later, and then `done` is called.
    Ref<Atlas> GetAtlas_Item(Ref<Sprite> sprite, int picture, ProcOfVoidWihtSprite done = {});
    Ref<Atlas> GetAtlas_Item2(Ref<Sprite> sprite, const std::string& picture, ProcOfVoidWihtSprite done = {});
    void StopWaiting(Ref<Sprite> sprite);  // it shows something else now
    void AfterItemAtlasDownload(const std::string& file);
    void FailDonwloadItemAtlas(const std::string& file);

    // Give back memory. What a sprite has stays, also while it is hidden.
    void ReleaseEquip();    // what figures wear, ride and turn into
    void ReleaseFigures();  // bodies, hair and clothes, also those that ship with the client
    void ReleaseAtlasBeforeOpenForm(bool bIsInFight);
    void ReleaseAllItemAtlas();
    void FreeAtlas_Map(int number, const std::string& piece);

private:
    enum Kind {
        kRole,
        kMap,
        kPreloadMap,
        kLight,
        kNpc,
        kNpcFace,
        kEquip,
        kFootPrint,
        kFightBG,
        kFightLight,
        kStar,
        kElement,
        kMazeElm,
        kItem,
        kMiniMap,
        kMovieCG,
        kTrafficSkin,
        kKinds
    };
    struct Found {
        Ref<Atlas> atlas;
        BundlePtr unpacked;  // keeps it, when it came from such a file
    };
    using Atlases = std::unordered_map<std::string, Found>;
    struct Waiting {
        std::string file;
        Ref<Sprite> sprite;
        ProcOfVoidWihtSprite done;
    };

    static Found CommLoadAtlas(const std::string& remote, const std::string& shipped,
                               const std::string& name);
    Ref<Atlas> Get(Kind kind, const std::string& key, const std::string& remote, const std::string& shipped,
                   const std::string& name);
    Ref<Atlas> GetOrFetch(Kind kind, const std::string& key, const std::string& remote,
                          const std::string& shipped, const std::string& name, E_TemplateUseType use);
    void ReleaseAtlas(std::initializer_list<Kind> kinds);
    void OnDestroy() override;

    std::array<Atlases, kKinds> m_atlases;
    std::vector<Waiting> m_waiting;  // each sprite once, for the picture that it asked for last
};

#pragma once
// What can be fetched from the download server, and what for. The numbers are shared with the content.

// How the file is made.
enum class E_DownloadType {
    None,
    SinglePicture,
    MultiPictures,
    TextFilePackage,
    SingleAudioClip,
    SinglePrefab,  // a bundle with a template, an atlas or the like
    SingleAnimationClip,
    SingleMovieTexture,
    MultiSound,
    PureTextFile,
    _PureUrl,
    DLLBytes,
    DataBytesPackage,  // a data table
    Max
};

// What a SinglePrefab is for.
enum class E_PrefabUseType {
    None,
    Background,
    RoleAtlas,
    NpcAtlas,
    MapAtlas,
    FightBGAtlas,
    UI,
    Element,
    FightAtlas,
    FightLightAtlas,
    MazeAtlas,
    MazeBlockAtlas,
    TrafficAtlas,
    MovieMap,
    MovieLight,
    MovieSty,
    NpcHeadAtlas,
    MiniMap,
    MovieCG,
    MazeWorld,
    NpcWeapon,
    Preload_MapAtlas,
    FightLight3D,
    VacuumAtlas,
    MovieBathPic,
    SceneLight,
    LoginForms,
    FightBGPrefab,
    OneMapData,
    PreloadUI,
    MiniMapObj,
    ItemAtlas,
    TrafficDesignDraw,
    TrafficAtlasForHomeApron,
    ItemAni,
    Star,
    PlayerTitle,
    FireWorks,
    SceneEffect,
    Wedding,
    RouteHappy,
    DownloadAll,
    FootPrint,
    TrafficSkinAtlas,
    Max
};

// What a PureTextFile is for.
enum class E_TextKind {
    None,
    PackageVer,
    Data,
    DownloadUrlPath,
    ServerIp,
    UpgradeAPKFile,
    PreloadMap,
    FightLight,
    PreloadUI,
    ChangeItemColor,
    ItemAni,
    PlayerTitle,
    PackingID,
    forum,
    dupReward,
    footPrintSetting,
    AnnounceSetting,
    ExtraString,
    OrgOccupiedBattleExtraData,
    SourseZip,
    SourseZipVision,
    ResouseSystem,
    SiegeWarReadMe
};

// What a SingleAudioClip and a MultiSound are for.
enum class E_SingleAudio { None, BGM };
enum class E_MutiSoundKind { None, SEB };

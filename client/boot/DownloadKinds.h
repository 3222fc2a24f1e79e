#pragma once
// What is downloaded, and what for. The two together tell who gets a finished file.

enum class E_DownloadType {
    None = 0,
    SinglePicture = 1,
    MultiPictures = 2,
    TextFilePackage = 3,
    SingleAudioClip = 4,
    SingleTemplate = 5,  // a form, an atlas, a map: E_TemplateUseType tells
    SingleAnimationClip = 6,
    SingleMovieTexture = 7,
    MultiSound = 8,
    PureTextFile =
        9,  // the only one that comes as it is and not in a bundle; E_TextKind tells what it is for
    _PureUrl = 10,
    DLLBytes = 11,
    DataBytesPackage = 12,  // a data table; its use is the number of the table
};

enum class E_DownloadStatus { NotStart = 0, NotFinish = 1, Error = 2, Complete = 3 };

enum class E_TextKind {
    None = 0,
    PackageVer = 1,
    Data = 2,
    DownloadUrlPath = 3,
    ServerIp = 4,
    UpgradeAPKFile = 5,
    PreloadMap = 6,
    FightLight = 7,
    PreloadUI = 8,
    ChangeItemColor = 9,
    ItemAni = 10,
    PlayerTitle = 11,
    PackingID = 12,
    forum = 13,
    dupReward = 14,
    footPrintSetting = 15,
    AnnounceSetting = 16,
    ExtraString = 17,
    OrgOccupiedBattleExtraData = 18,
    SourseZip = 19,
    SourseZipVision = 20,
    ResouseSystem = 21,
    SiegeWarReadMe = 22,
};

enum class E_TemplateUseType {
    None = 0,
    Background = 1,
    RoleAtlas = 2,
    NpcAtlas = 3,
    MapAtlas = 4,
    FightBGAtlas = 5,
    UI = 6,
    Element = 7,
    FightAtlas = 8,
    FightLightAtlas = 9,
    MazeAtlas = 10,
    MazeBlockAtlas = 11,
    TrafficAtlas = 12,
    MovieMap = 13,
    MovieLight = 14,
    MovieSty = 15,
    NpcHeadAtlas = 16,
    MiniMap = 17,
    MovieCG = 18,
    MazeWorld = 19,
    NpcWeapon = 20,
    Preload_MapAtlas = 21,
    FightLight3D = 22,
    VacuumAtlas = 23,
    MovieBathPic = 24,
    SceneLight = 25,
    LoginForms = 26,
    FightBGTemplate = 27,
    OneMapData = 28,
    PreloadUI = 29,
    MiniMapObj = 30,
    ItemAtlas = 31,
    TrafficDesignDraw = 32,
    TrafficAtlasForHomeApron = 33,
    ItemAni = 34,
    Star = 35,
    PlayerTitle = 36,
    FireWorks = 37,
    SceneEffect = 38,
    Wedding = 39,
    RouteHappy = 40,
    DownloadAll = 41,  // fetched ahead of time; nobody waits for it
    FootPrint = 42,
    TrafficSkinAtlas = 43,
};

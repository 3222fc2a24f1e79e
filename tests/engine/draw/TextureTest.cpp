/*
 * Decodes PNG and JPEG files built in memory and compares the pixels with those put in, then
 * checks damaged, costly and very large files. MakePng packs the given rows, filter bytes
 * included, into a file of two by one pixels. The last tests fill the memory that PictureBudget
 * shares out among textures, so they hold the pointers for as long as the room is to stay taken.
 */
#include <SDL2/SDL_image.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <zlib.h>

#include "engine/draw/PictureBudget.h"
#include "engine/draw/Texture.h"
#include "engine/draw/WhiteTexture.h"
#include "engine/resource/Files.h"
#include "tests/engine/PngFile.h"
#include "tests/engine/TestFolder.h"

namespace {

// Two pixels beside each other.
Bytes MakePng(uint8_t bits, uint8_t kind, bool interlaced, const Bytes& rows) {
    Bytes packed(100);
    uLongf size = packed.size();
    compress(packed.data(), &size, rows.data(), rows.size());
    packed.resize(size);
    Bytes file{0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n'};
    // Width 2 and height 1, four bytes each with the high one first, then depth, colour kind,
    // packing, filter and interlacing.
    AddPart(file, "IHDR", {0, 0, 0, 2, 0, 0, 0, 1, bits, kind, 0, 0, interlaced});
    // Index 0 is 9, 8, 7 with alpha 3; tRNS ends there, so index 1 stays opaque.
    if (kind == 3) AddPart(file, "PLTE", {9, 8, 7, 6, 5, 4}), AddPart(file, "tRNS", {3});
    AddPart(file, "IDAT", packed);
    AddPart(file, "IEND", {});
    return file;
}

Bytes MakeJpg() {  // white
    const TestFolder folder;
    SDL_Surface* picture = SDL_CreateRGBSurfaceWithFormat(0, 8, 8, 32, SDL_PIXELFORMAT_RGBA32);
    SDL_FillRect(picture, nullptr, 0xFFFFFFFF);
    IMG_SaveJPG(picture, folder.Path("p.jpg").c_str(), 90);
    SDL_FreeSurface(picture);
    return Files::Read(folder.Path("p.jpg")).value_or(Bytes());
}

TEST(Textures, ReadAllKindsOfPng) {
    using testing::ElementsAre;
    using Pixel = Texture::Pixel;
    constexpr uint8_t kGrey = 0, kColour = 2, kPalette = 3, kAlpha = 6;
    const auto read = [](const Bytes& file) { return Texture::Decode(file, "a.png")->Pixels(); };
    // After the filter byte 0, 0x40 is 01000000 in bits: black, then white.
    EXPECT_THAT(read(MakePng(1, kGrey, false, {0, 0x40})),
                ElementsAre(Pixel{0, 0, 0, 255}, Pixel{255, 255, 255, 255}));
    // Interlacing puts the two pixels into passes of their own, so a filter byte 0 precedes each
    // index.
    EXPECT_THAT(read(MakePng(8, kPalette, true, {0, 0, 0, 1})),
                ElementsAre(Pixel{9, 8, 7, 3}, Pixel{6, 5, 4, 255}));
    EXPECT_THAT(read(MakePng(8, kAlpha, false, {0, 1, 2, 3, 4, 5, 6, 7, 8})),
                ElementsAre(Pixel{1, 2, 3, 4}, Pixel{5, 6, 7, 8}));
    EXPECT_THAT(read(MakePng(16, kGrey, false, {0, 50, 0, 60, 0})),
                ElementsAre(Pixel{50, 50, 50, 255}, Pixel{60, 60, 60, 255}));
    EXPECT_THAT(read(MakePng(16, kColour, true, {0, 10, 0, 20, 0, 30, 0, 0, 40, 0, 50, 0, 60, 0})),
                ElementsAre(Pixel{10, 20, 30, 255}, Pixel{40, 50, 60, 255}));
}

TEST(Textures, AreClearWhereTheFileIsDamaged) {
    // A row needs nine bytes and has five. Even the first pixel, whose four bytes are there, is
    // expected to be a default one.
    const auto texture = Texture::Decode(MakePng(8, 6, false, {0, 1, 2, 3, 4}), "a.png");
    EXPECT_THAT(texture->Pixels(), testing::Each(Texture::Pixel()));
}

TEST(Textures, ThatAreWhiteKeepOnlyHowOpaqueTheyAre) {
    using Pixel = Texture::Pixel;
    constexpr Pixel kClear{255, 255, 255, 0}, kHalf{255, 255, 255, 128};
    const auto texture = WhiteTexture::Make(2, 2);
    EXPECT_TRUE(texture->HasPixels());
    texture->Write(1, 1, 1, 1, std::vector{kHalf});
    EXPECT_THAT(texture->Pixels(), testing::ElementsAre(kClear, kClear, kClear, kHalf));
    // The red is lost and its 128 stays, so this reads back as kHalf once the pixels are dropped.
    texture->Write(0, 0, 1, 1, std::vector<Pixel>{{255, 0, 0, 128}});
    texture->DropPixels();
    EXPECT_THAT(texture->Pixels(), testing::ElementsAre(kHalf, kClear, kClear, kHalf));
}

// Of the parts between the head and the pixels only those count that tell of colours.
TEST(Textures, LeaveTheTextsOfAFilePacked) {
    // Seven million zeros pack into a few thousand bytes, so 900 such texts make a small file that
    // would unpack to 6.3 billion bytes.
    Bytes text(7000000), packed(20000);
    uLongf size = packed.size();
    compress(packed.data(), &size, text.data(), text.size());
    packed.resize(size);
    packed.insert(packed.begin(), {'a', 0, 0});
    Bytes parts;
    for (int i = 0; i < 900; ++i) AddPart(parts, "zTXt", packed);
    AddPart(parts, "gAMA", {0, 1, 0x86, 0xA0});  // twice the number is twice as bright
    Bytes file = MakePng(8, 6, false, {0, 1, 2, 3, 4, 55, 55, 55, 255});
    // The signature takes 8 bytes and IHDR 25: length 4, name 4, content 13 and checksum 4.
    file.insert(file.begin() + 33, parts.begin(), parts.end());
    const auto start = std::clock();
    // The colours follow 255 × (v / 255)^(1 / 2.2): 1 gives 21 and 55 gives 127, while alpha stays
    // as it is.
    EXPECT_THAT(Texture::Decode(file, "a.png")->Pixels(),
                testing::ElementsAre(Texture::Pixel{21, 28, 34, 4}, Texture::Pixel{127, 127, 127, 255}));
    EXPECT_LT(std::clock() - start, 3 * CLOCKS_PER_SEC);
}

TEST(Textures, OfTooManyPassesAreRefused) {
    for (const int count : {100, 101}) {
        // The zeros inside need the explicit lengths here and below, or the string would end at
        // the first one.
        std::string file("\xFF\xD8\xFF\xC0\0\x0B\x08\0\x08\0\x08\1\1\x11\0", 15);
        for (int i = 0; i < count; ++i) file += {"\xFF\xDA\0\x02", 4};
        file += "\xFF\xD9";
        EXPECT_EQ(bool(Texture::Decode(Bytes(file.begin(), file.end()), "a")), count == 100);
    }
}

// Takes a quarter of the memory for all.
Bytes MakeLargest() { return MakeHeadOfPng(8192, 8192); }

TEST(Textures, WaitWhileOthersTakeAllMemory) {
    const Bytes file = MakeLargest();
    testing::internal::CaptureStderr();
    std::vector<TexturePtr> textures;
    for (int i = 0; i < 5; ++i) textures.push_back(Texture::Decode(file, "a.png"));
    for (int i = 0; i < 4; ++i) EXPECT_TRUE(PictureBudget::Covers(*textures[i]));
    const auto photo = Texture::Decode(MakeJpg(), "b.jpg");
    ASSERT_TRUE(photo);
    // Asking twice must not tell the error twice.
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(textures[4]->HasPixels() || photo->HasPixels());
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "error: a.png: there is no room for a picture of 8192 × 8192\n"
              "error: b.jpg: there is no room for a picture of 8 × 8\n");
    textures.erase(textures.begin());
    EXPECT_TRUE(PictureBudget::Covers(*photo));
    EXPECT_THAT(photo->Pixels(), testing::Each(Texture::Pixel{255, 255, 255, 255}));
    // Three large ones and the photo leave less than a quarter, so a second one has to go before
    // the last fits.
    textures.erase(textures.begin());
    EXPECT_TRUE(PictureBudget::Covers(*textures.back()));
}

TEST(Textures, OfACrowdLeaveRoomForOthers) {
    std::vector<TexturePtr> crowd;
    for (int i = 0; i < 4; ++i)
        crowd.push_back(Texture::Decode(MakeLargest(), "figure.png", Texture::Shows::Figure));
    // Figures together get three quarters of the memory; the last quarter is left for the map,
    // which isn't loaded as a figure.
    for (int i = 0; i < 4; ++i) EXPECT_EQ(PictureBudget::Covers(*crowd[i]), i < 3);
    EXPECT_TRUE(PictureBudget::Covers(*Texture::Decode(MakeLargest(), "map.png")));
}

}  // namespace

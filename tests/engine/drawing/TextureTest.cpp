#include "base/MsgPack.h"
#include "engine/Object.h"
#include "engine/World.h"
#include "engine/drawing/ImageFilter.h"
#include "engine/drawing/Material.h"
#include "engine/files/Bundle.h"
#include "engine/files/BundleFile.h"
#include "engine/files/TextForm.h"
#include "engine/widgets/Image.h"
#include "tests/Errors.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

Ref<Texture2D> plain(int width, int height, Colour colour) {
    Ref<Texture2D> made = new Texture2D(width, height);
    made->setTexels(std::vector<Colour32>(size_t(width * height), colour));
    return made;
}

TEST(TextureTest, AtlasKeepsTheOrderOfItsTextures) {
    World world;
    std::vector<Ref<Texture2D>> kept;
    std::vector<Texture2D*> all;
    const int sizes[][2] = {{10, 40}, {60, 60}, {5, 5}, {64, 20}, {30, 64}};
    for (int i = 0; i < 5; ++i) {
        kept.push_back(plain(sizes[i][0], sizes[i][1], {float(i) / 5, 0, 0, 1}));
        all.push_back(kept.back());
    }
    for (int greatest : {1024, 64}) {
        Ref<Texture2D> atlas = new Texture2D(64, 64);
        std::vector<Rect> places = atlas->pack(all, 0, greatest);
        ASSERT_EQ(places.size(), 5u);
        EXPECT_LE(atlas->width(), greatest);
        for (size_t i = 0; i < 5; ++i) {
            Vector2 middle = places[i].centre() * float(atlas->width());
            EXPECT_EQ(Colour32(atlas->texel(int(middle.x), int(middle.y))), Colour32(all[i]->texel(0, 0))) << i;
            for (size_t k = 0; k < i; ++k) EXPECT_FALSE(places[i].overlaps(places[k]));
        }
    }
}

// It is held by the device alone once it was drawn.
TEST(TextureTest, APictureFromABundleCanStillBeReadWhenItWasDrawn) {
    World world;
    Picture picture(5, 3);
    for (size_t i = 0; i < picture.rgba.size(); ++i) picture.rgba[i] = i % 4 == 3 ? 255 : uint8_t(i * 4);
    auto bundle = Bundle::open(BundleFile::write("pictures", {{"a.png", "texture", writePng(picture)}}));
    Ref<Texture2D> texture = bundle->load<Texture2D>("a");
    Texture::setSkippedLevels(1);
    texture->device();
    EXPECT_EQ(readPicture(texture->png()).rgba, picture.rgba);
    texture->device();
    texture->setTexel(4, 2, Colour::white());
    texture->upload();
    texture->device();
    Texture::setSkippedLevels(0);
    EXPECT_EQ(Colour32(texture->texel(4, 2)), Colour32(Colour::white()));
    EXPECT_EQ(Colour32(texture->texel(3, 2)),
              Colour32(picture.at(3, 2)[0], picture.at(3, 2)[1], picture.at(3, 2)[2], 255));
}

// Settings leave the finest levels out, before a picture is first drawn or after it.
TEST(TextureTest, APictureShowsWhicheverLevelsAreLeftOut) {
    World world;
    uint8_t shade = 0;
    for (const int first : {0, 1, 2}) {
        Ref<Texture2D> texture = new Texture2D(Picture(16, 16), "a", true);
        const Ref<RenderTexture> small = new RenderTexture(4, 4);
        for (const int then : {first, 0, 1, 2}) {
            Texture::setSkippedLevels(first);
            Picture picture(16, 16);
            std::ranges::fill(picture.rgba, shade += 20);
            texture->setPicture(std::move(picture));
            texture->device();
            Texture::setSkippedLevels(then);
            Paint::copy(texture, small);
            EXPECT_EQ(small->readBack().at(2, 2)[0], shade) << first << ", then " << then;
        }
    }
    Texture::setSkippedLevels(0);
}

// Large ones are read on another thread while the page that asked for them is put together.
TEST(TextureTest, ALargePictureIsAwaitedWhereItsTexelsAreAskedFor) {
    World world;
    Picture picture(90, 70);
    for (size_t i = 0; i < picture.rgba.size(); ++i) picture.rgba[i] = i % 4 == 3 ? 255 : uint8_t(i * 7);
    const auto png = writePng(picture);
    const auto open = [](std::span<const uint8_t> file) {
        auto bundle = Bundle::open(BundleFile::write("pictures", {{"a.png", "texture", file}}));
        Ref<Texture2D> texture = bundle->load<Texture2D>("a");
        bundle->close(false);
        return texture;
    };
    for (int i = 0; i < 20; ++i) {
        const Ref<Texture2D> texture = open(png), drawn = open(png), unread = open(png);
        EXPECT_EQ(texture->width(), 90);
        EXPECT_EQ(texture->height(), 70);
        EXPECT_EQ(readPicture(texture->png()).rgba, picture.rgba);
        drawn->device();
        EXPECT_EQ(readPicture(drawn->png()).rgba, picture.rgba);
    }
    expectError("texture a: broken PNG");
    const Ref<Texture2D> cut = open(std::span(png).first(png.size() / 2));
    EXPECT_EQ(Colour32(cut->texel(89, 69)), Colour32(0, 0, 0, 0));
}

// Screens destroy the textures that they have loaded, while others still show them.
TEST(TextureTest, DestroyingWhatABundleGaveOnlyDropsTheClaim) {
    World world;
    auto png = writePng(Picture(4, 4));
    auto material = MsgPack::JsonTablePacker::Pack(
        TextForm::read("Glass  shader=Engine/Sprite/InFront  queue=3100  _Color=#ff000080  _MainTex=a").toValue());
    auto bundle =
        Bundle::open(BundleFile::write("pictures", {{"a.png", "texture", png}, {"glass.mat", "material", material}}));
    Ref<Texture2D> shown = bundle->load<Texture2D>("a"), loaded = bundle->load<Texture2D>("a");
    Ref<Material> glass = bundle->load<Material>("glass");
    ASSERT_TRUE(shown && glass);
    EXPECT_EQ(glass->queue(), 3100);
    EXPECT_EQ(glass->colour().r, 1);
    EXPECT_EQ(glass->mainTexture(), shown);
    EXPECT_EQ(glass->shader()->name(), "Engine/Sprite/InFront");

    destroyNow(loaded);
    EXPECT_TRUE(shown);
    Ref<Texture2D> made = new Texture2D(2, 2), again = made;
    destroyNow(made);
    EXPECT_FALSE(again) << "what code made reads as none at once";
    bundle->close(true);
    EXPECT_FALSE(shown);
}

}

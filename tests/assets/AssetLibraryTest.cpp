#include "assets/AssetLibrary.h"
#include "core/CachedSharedMaterials.h"
#include "core/containers/NodesPosHolder.h"
#include "engine/World.h"
#include "engine/drawing/Material.h"
#include "engine/files/Bundle.h"
#include "engine/files/Template.h"
#include "engine/files/TextForm.h"
#include "tests/Errors.h"
#include "tests/tables/TableBundle.h"
#include <gtest/gtest.h>

using engine::Material;
using engine::Ref;

TEST(AssetLibrary, GivesBackWhatStillLives) {
    engine::World world;
    Container::AssetLibrary<Material> library;
    Ref<Material> first = Material::named("Engine/Texture"), second = Material::named("Engine/Texture");
    EXPECT_EQ(library.find("Steel"), nullptr);
    EXPECT_EQ(library.add("Steel", first), first);
    EXPECT_EQ(library.add("sTEEL", second), first);
    first = nullptr; // nobody else keeps it
    EXPECT_EQ(library.find("steel"), nullptr);
    EXPECT_EQ(library.add("steel", second), second);
}

TEST(MaterialLibrary, SharesWhatLooksAlike) {
    engine::World world;
    Container::MaterialLibrary library;
    Ref<Material> steel = Material::named("Engine/Texture");
    steel->setName("steel");
    Ref<Material> copy = new Material(*steel), gold = new Material(*steel);
    copy->setName("steel (Instance)");
    gold->setName("gold");
    EXPECT_EQ(library.find(steel), steel);
    EXPECT_EQ(library.find(copy), steel);
    EXPECT_EQ(library.find(gold), gold);
}

TEST(CachedSharedMaterials, MakeOneCopyForEachShader) {
    engine::World world;
    CachedSharedMaterials cache;
    engine::Shader* ice = engine::Shader::named("Engine/Texture");
    engine::Shader* fire = engine::Shader::named("Engine/VertexColour");
    Ref<Material> steel = new Material(ice, "steel");
    Ref<Material> again = new Material(ice, "steel (Instance)");
    auto frozen = cache.getOrNewCachedMaterial(ice, steel);
    EXPECT_EQ(cache.getOrNewCachedMaterial(ice, again), frozen);
    Ref<Material> gold = new Material(ice, "steel");
    gold->setColour({1, 0.8f, 0.2f, 1});
    EXPECT_NE(cache.getOrNewCachedMaterial(ice, gold), frozen);
    frozen->setColour({1, 1, 1, 0.5f}); // while it fades
    EXPECT_EQ(cache.getOrNewCachedMaterial(ice, frozen), frozen);
    auto burning = cache.getOrNewCachedMaterial(fire, frozen);
    EXPECT_EQ(burning->name(), "steel_ShaMatCache_" + fire->name());
    EXPECT_EQ(burning->shader(), fire);
    EXPECT_EQ(frozen->shader(), ice);
    cache.Dispose();
    EXPECT_FALSE(frozen);
}

TEST(CachedSharedMaterials, AreUsedWhereTheBattleSaysSo) {
    TableBundle tables;
    tables.add("battleDefines", R"({"isSetSharedMaterials": {"value": 1}})");
    EXPECT_TRUE(CachedSharedMaterials::cachedSharedMaterials_g());
}

TEST(AssetHolders, AreReadFromTheirText) {
    engine::World world;
    const auto read = [](const char* text) {
        auto fault = [](auto& place, auto& what) { ADD_FAILURE() << place << ": " << what; };
        engine::TemplateReader reader(engine::findAsset, fault);
        return std::unique_ptr<engine::DataAsset>(reader.readData(engine::TextForm::read(text).toValue(), "holder"));
    };
    auto holder = read("@Container.AssetHolderNodes\n    keys_ = [a, b]\n    values_ = [(1, 0, 0), (0, 2, 0)]\n");
    auto* nodes = dynamic_cast<Container::AssetHolderNodes*>(holder.get());
    ASSERT_TRUE(nodes);
    EXPECT_EQ((*nodes)["b"], engine::Vector3(0, 2, 0));
    engine::Vector3 place{1, 1, 1};
    EXPECT_FALSE(nodes->tryGetValue("c", place));
    EXPECT_EQ(place, engine::Vector3());
    expectError("\"a\" comes twice");
    read("@Container.AssetHolderNodes\n    keys_ = [a, a]\n    values_ = [(1, 0, 0), (0, 2, 0)]\n");
}

/*
 * Loads packed bundles of the local world into the engine and checks how figures stand, when their
 * renderers go away and which clips the shared controller has. bundle() finds the file to open, so
 * these tests need a world that has been packed. The last test instead runs the packer on a copy
 * of the content, into which it puts models that edited() has spoilt, and reads the log. Each
 * World is declared before the bundles and objects, so it is destroyed after them.
 */
#include "base/Codec.h"
#include "base/Json.h"
#include "engine/Object.h"
#include "engine/World.h"
#include "engine/animation/AnimatorController.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"
#include "engine/files/Bundle.h"
#include "engine/files/BundleFile.h"
#include "launcher/LocalServer.h"
#include "launcher/Process.h"
#include <cstring>
#include <fstream>
#include <gtest/gtest.h>
#include <unistd.h>

namespace fs = std::filesystem;
using base::Value;

namespace {

std::string textIn(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

// An entry's time is compared before it is opened, so only files newer than the best one so far
// are read. The empty() test keeps last_write_time() from being asked about an empty path, which
// would throw. If no file has the name, the result is an empty path.
fs::path bundle(const std::string& name) { // the one that was packed last; older ones stay
    fs::path newest;
    for (const auto& entry : fs::recursive_directory_iterator(LocalServer::world() / "assets"))
        if (entry.is_regular_file() && (newest.empty() || entry.last_write_time() > fs::last_write_time(newest)))
            if (const auto file = engine::BundleFile::open(entry.path()); file && file->name() == name) newest = entry;
    return newest;
}

// What a model says about itself stands before its numbers.
std::string edited(const std::string& glb, const std::function<Value(const Value&)>& edit) {
    // A glb begins with 12 bytes of header, the whole length at byte 8, then the JSON chunk: its
    // length at byte 12, its kind at 16, its text from 20.
    uint32_t length;
    memcpy(&length, glb.data() + 12, 4);
    std::string json = base::writeJson(edit(base::readJson(glb.substr(20, length))));
    // Chunks end on multiples of four, and spaces do no harm to JSON: 41 bytes become (41 + 3) / 4
    // * 4 = 44, while 44 stay 44.
    json.resize((json.size() + 3) / 4 * 4, ' ');
    // What follows the JSON is kept byte for byte, so offsets into it still hold. The copied
    // header has the old lengths until the two memcpy calls below.
    std::string out = glb.substr(0, 20) + json + glb.substr(20 + length);
    const uint32_t whole = uint32_t(out.size()), size = uint32_t(json.size());
    memcpy(out.data() + 8, &whole, 4);
    memcpy(out.data() + 12, &size, 4);
    return out;
}

}

TEST(Models, AFigureStandsInOurSpace) {
    engine::World world;
    const auto body = engine::Bundle::open(bundle("chr1_005_01_001")), face = engine::Bundle::open(bundle("fce1_005"));
    ASSERT_TRUE(body && face);
    const engine::Ref<engine::Object> ako = body->load<engine::Object>("ako");
    ASSERT_TRUE(ako);
    // The signs below belong together: ahead is +z, up is +y and her left is -x, so a model that
    // was imported mirrored or turned round fails.
    const auto place = [&](const char* joint) { return ako->findDeep(joint)->transform()->position(); };
    EXPECT_LT(place("Arm_L_4_hand").x, -0.2f) << "her left, as she looks ahead";
    EXPECT_NEAR(place("Body_1_hip").y, 0.8f, 0.001f);
    EXPECT_GT(place("acs_front").z, 0.05f);
    EXPECT_LT(engine::angle(ako->findDeep("Body_5_head")->transform()->rotation(), {}), 0.1f) << "unturned";
    const engine::Vector3 up = ako->findDeep("Body_1_hip")->transform()->rotation() * engine::Vector3(1, 0, 0);
    EXPECT_GT(up.y, 0.99f) << "but for the hip";

    const auto* skin = ako->findDeep("mesh_cos_leg_btl")->get<engine::SkinnedMeshRenderer>();
    ASSERT_TRUE(skin && skin->sharedMesh() && skin->sharedMaterial());
    // Baking gives the vertices as the joints have moved them, so the bounds tell where the legs
    // are in the pose.
    engine::Mesh posed;
    skin->bake(posed);
    posed.updateBounds();
    EXPECT_NEAR(posed.bounds().min().y, 0, 0.01f) << "she stands on her feet";
    EXPECT_GT(posed.bounds().max().z, 0.08f) << "the toes point ahead";
    EXPECT_TRUE(skin->sharedMaterial()->shader()->name().starts_with("Mirel/Mirel_Toon_Line"));

    engine::Mesh* head = face->load<engine::Mesh>("ako_face/mesh_face_hom");
    ASSERT_TRUE(head);
    const int blink = head->blendShape("eyes_pati");
    ASSERT_GE(blink, 0);
    float lowest = 0;
    for (engine::Vector3 moved : head->blendShapes[size_t(blink)].positions) lowest = std::min(lowest, moved.y);
    EXPECT_LT(lowest, -0.03f) << "the lids come down";
}

TEST(Models, FiguresAndTheirGearGoWithTheLastWhoUsesThem) {
    engine::World world;
    for (const char* name : {"chr1_005_01_001", "fce1_005", "arm1_001_01", "leg1_001_01", "fiw1_001_01"}) {
        const auto from = engine::Bundle::open(bundle(name));
        ASSERT_TRUE(from) << name;
        int count = 0;
        for (const engine::Ref<engine::Target>& made : from->loadAll(typeid(engine::Object))) {
            engine::Object* copy = engine::instantiate(dynamic_cast<engine::Object*>(made.get()));
            world.frame();
            EXPECT_FALSE(engine::Renderer::all().empty());
            engine::destroyNow(copy);
            ++count;
        }
        EXPECT_GT(count, 0) << name;
        // The references of loadAll() went with the loop, though the bundle itself is still open.
        world.frames(2);
        engine::Bundle::unloadUnused();
        world.frames(2);
        EXPECT_TRUE(engine::Renderer::all().empty()) << name;
    }
}

TEST(Models, MotionsJoinTheControllerOfAllBodies) {
    engine::World world;
    const auto all = engine::Bundle::open(bundle("allStatesAnimationController"));
    ASSERT_TRUE(all);
    const auto controller = all->load<engine::AnimatorController>("allStatesAnimationController");
    ASSERT_TRUE(controller);
    std::map<std::string, const engine::ClipData*> clips;
    for (const auto& clip : controller->data()->clips) clips[clip->name] = clip.get();
    EXPECT_TRUE(clips["anim_n01_hom"]->loop) << "as the table says";
    EXPECT_FALSE(clips["anim_d07_chr"]->loop);
    const auto& tracks = clips["anim_a01_chr"]->tracks;
    const auto moves = [&](const std::string& joint, const char* field) {
        return std::any_of(tracks.begin(), tracks.end(),
                           [&](const auto& track) { return track.path.ends_with(joint) && track.field == field; });
    };
    EXPECT_TRUE(moves("Body_1_hip", "position"));
    EXPECT_TRUE(moves("Body_4_neck", "rotation")) << "also where it rests, or the last clip's would stay";
    EXPECT_FALSE(moves("Body_4_neck", "position"));
}

TEST(Models, WhatCannotBeReadIsToldWithItsFile) {
    // mkdtemp() writes the real name over the X's, so it needs a buffer that can be changed.
    std::string name = fs::temp_directory_path() / "corvanthe-models-XXXXXX";
    const fs::path folder = mkdtemp(name.data()), content = LocalServer::world() / "../../../content";
    fs::copy(content, folder / "content", fs::copy_options::recursive);
    fs::create_directories(folder / "world");
    fs::copy(LocalServer::world() / "cache", folder / "world/cache", fs::copy_options::recursive);
    const std::string sword = textIn(content / "bundles/fiw1_001_01/practice_sword.glb"),
                      armour = textIn(content / "bundles/leg1_001_01/leg_gear.glb");
    // Gives a copy of the JSON in which each item of the list that passes the test has the field
    // set to the value.
    const auto change = [](const Value& all, const char* list, auto&& test, const char* field, const Value& value) {
        std::vector<Value> items;
        for (const Value& item : all[list].asList()) items.push_back(test(item) ? item.with(field, value) : item);
        return all.with(list, items);
    };
    const auto any = [](const Value&) { return true; };
    const auto thigh = [](const Value& node) { return node["name"].asText() == "Leg_L_1_thigh"; };
    // A file's name may go on after a slash with the picture inside it, since the message names
    // both. The untouched sword is a mistake only because its own bundle already has a
    // practice_sword.glb. An empty what is content with any message that names the file.
    const struct {
        const char *file, *what;
        std::string bytes;
    } cases[] = {
        {"two_roots.glb", "one root",
         edited(sword, [&](auto& all) { return change(all, "scenes", any, "nodes", Value::list({0, 1})); })},
        {"twice.glb", "two joints are called Body_1_hip",
         edited(armour, [&](auto& all) { return change(all, "nodes", thigh, "name", "Body_1_hip"); })},
        {"packed.glb", "needs the extension KHR_packed",
         edited(sword, [](auto& all) { return all.with("extensionsRequired", Value::list({"KHR_packed"})); })},
        {"practice_sword.glb", "has the same name", sword},
        {"painted.glb/skin.png", "picture",
         edited(sword,
                [](auto& all) {
                    return all.with("images", Value::list({Value::map({{"name", "skin"}, {"bufferView", 0}})}));
                })},
        {"cut.glb", "", sword.substr(0, sword.size() / 2)},
    };
    for (const auto& c : cases) {
        const std::string file = c.file;
        std::ofstream(folder / "content/bundles/chr1_005_01_001" / file.substr(0, file.find('/'))) << c.bytes;
    }
    Process packer;
    // One run for all cases, so the packer must go on after each mistake and tell the rest before
    // it ends with an error.
    packer.start({LocalServer::world().parent_path() / "bin/packer", folder / "content", folder / "world"},
                 folder / "log");
    EXPECT_NE(packer.wait(300), 0);
    const std::string said = textIn(folder / "log");
    for (const auto& c : cases) {
        // A file that isn't named leaves npos here, and a search from there finds nothing, not
        // even an empty text.
        const size_t line = said.find(c.file);
        EXPECT_NE(said.find(c.what, line), std::string::npos) << c.file << " in " << said;
    }
    fs::remove_all(folder);
}

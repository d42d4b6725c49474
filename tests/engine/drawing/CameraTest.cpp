/*
 * Draws small scenes into a picture and judges cameras, filters and hooks by single pixels read
 * back from it; coordinates, skins and materials are checked by their numbers alone. thing()
 * places a coloured mesh, and seen() renders at once and reads one pixel. Tests about whole frames
 * call world.frame() instead, where drawing may be put off until somebody looks at the target, so
 * the two ways can't be swapped freely.
 */
#include "engine/drawing/Camera.h"
#include "engine/Time.h"
#include "engine/drawing/ImageFilter.h"
#include "engine/drawing/LensFlare.h"
#include "engine/drawing/Renderer.h"
#include "tests/engine/Page.h"

using namespace engine;

namespace {

struct CameraTest : Page {
    Camera* camera = nullptr;
    void SetUp() override {
        // Has to come first, since the camera's object is created right after it.
        Page::SetUp();
        camera = Object::create("Eye")->add<Camera>();
        camera->setClearMode(ClearMode::Colour);
        camera->setBackgroundColour(Colour::black());
        camera->setTarget(new RenderTexture(100, 100, 24));
        target = camera->target();
    }
    // seen() reads this picture and not whatever the camera draws into, so a test that gives the
    // camera another target and still wants to read pixels has to set both.
    Ref<RenderTexture> target;
    Renderer* thing(Mesh* mesh, Vector3 at, Colour colour, const char* shader = "Engine/Texture") {
        Object* object = Object::create("Thing");
        object->transform()->setPosition(at);
        object->add<MeshFilter>()->setSharedMesh(mesh);
        auto* renderer = object->add<MeshRenderer>();
        Ref<Material> material = Material::named(shader);
        material->setColour("_Color", colour);
        renderer->setSharedMaterial(material);
        return renderer;
    }
    // Renders anew on each call, so changes made since the last one show. The result is 0xRRGGBB
    // without alpha: the bytes 0, 255, 0 give 0x00ff00.
    int seen(int x, int y) {
        camera->render();
        Picture picture = target->readBack();
        const uint8_t* t = picture.at(x, y);
        return t[0] << 16 | t[1] << 8 | t[2];
    }
};

TEST_F(CameraTest, SpacesLeadThereAndBack) {
    camera->transform()->setPosition({1, 2, 3});
    camera->transform()->setAngles({20, 130, 0});
    for (bool flat : {false, true}) {
        camera->setOrthographic(flat);
        for (Vector3 point : {Vector3(10, 20, 5), Vector3(50, 50, 1), Vector3(90, 10, 400)}) {
            Vector3 back = camera->worldToScreen(camera->screenToWorld(point));
            // Rounding weighs more with distance, so the tolerance grows with it: 0.02 at a depth
            // of 1, but 8 at 400.
            EXPECT_LT((back - point).length(), 0.02f * point.z) << flat;
        }
        // A point straight ahead lands in the middle of the 100 by 100 picture, and z is its
        // distance in units of the world: 7, not a share of the far plane.
        Vector3 ahead = camera->transform()->position() + camera->transform()->forward() * 7;
        EXPECT_LT((camera->worldToScreen(ahead) - Vector3(50, 50, 7)).length(), 1e-3);
        Vector3 behind = camera->worldToScreen(camera->transform()->position() - camera->transform()->forward() * 7);
        EXPECT_NEAR(behind.z, -7, 1e-4) << "negative behind";
        EXPECT_NEAR(behind.x, 50, 1e-2);
        Ray ray = camera->screenRay({50, 50});
        EXPECT_LT((ray.direction - camera->transform()->forward()).length(), 1e-4);
    }
}

TEST_F(CameraTest, DepthFacesLayersAndClipping) {
    auto* far = thing(Mesh::quad(), {0, 0, 10}, {1, 0, 0, 1});
    far->transform()->setLocalScale({20, 20, 1});
    auto* near = thing(Mesh::quad(), {0, 0, 5}, {0, 1, 0, 1});
    EXPECT_EQ(seen(50, 50), 0x00ff00);
    near->transform()->setAngles({0, 180, 0});
    EXPECT_EQ(seen(50, 50), 0xff0000) << "a quad has one face";
    // A negative scale reverses the winding of the triangles. Unless culling allows for that, the
    // side turned away would be drawn and the pixel would be green.
    near->transform()->setLocalScale({-1, 1, 1});
    EXPECT_EQ(seen(50, 50), 0xff0000) << "a mirrored scale keeps the outside outside";
    near->transform()->setAngles({0, 0, 0});
    EXPECT_EQ(seen(50, 50), 0x00ff00);
    near->object()->setLayer(9);
    // Layer 9 is bit 9 of the mask; with that bit cleared the near quad is gone and the red one
    // behind it shows.
    camera->setMask({~(1 << 9)});
    EXPECT_EQ(seen(50, 50), 0xff0000);
    // The red quad stands at 10, beyond the plane at 8, and the green one is still masked, so the
    // background is left.
    camera->setFarPlane(8);
    EXPECT_EQ(seen(50, 50), 0x000000);
}

TEST_F(CameraTest, BlocksReplaceEachOtherWhole) {
    auto* thing = this->thing(Mesh::cube(), {0, 0, 5}, {1, 0, 0, 1});
    PropertyBlock block;
    block.setColour("_Color", {0, 0, 1, 1});
    thing->apply(block);
    EXPECT_EQ(seen(50, 50), 0x0000ff);
    // This block says nothing of _Color. If blocks merged, the blue of the first would remain;
    // instead the red of the material returns.
    PropertyBlock other;
    other.setNumber("_Else", 1);
    thing->apply(other);
    EXPECT_EQ(seen(50, 50), 0xff0000) << "the last one applied wins, and nothing merges";

    // Has to be read before material() is called, because that call puts the renderer's own copy
    // in the place of the shared one.
    Material* shared = thing->sharedMaterial();
    Material* own = thing->material();
    EXPECT_NE(own, shared);
    EXPECT_EQ(own->name(), shared->name() + " (Instance)");
    EXPECT_EQ(thing->material(), own) << "copied once";
    EXPECT_EQ(thing->sharedMaterial(), own) << "the copy stands in the list";
}

// Adds one letter for each call, "a" with a destination and "b" for null, which is the screen, and
// hands the picture on unchanged. calls has to be set before the first frame, as filter() writes
// through it without a check.
struct Invert : ImageFilter {
    std::string* calls = nullptr;
    void filter(RenderTexture& source, RenderTexture* destination) override {
        *calls += destination ? "a" : "b";
        Paint::copy(&source, destination);
    }
};

TEST_F(CameraTest, FiltersRunInOrderInEveryFrame) {
    std::string calls;
    for (int i = 0; i < 3; ++i) camera->object()->add<Invert>()->calls = &calls;
    // Two of three filters remain, so a frame adds "aa" with a target and "ab" on the screen:
    // "aaab" after both.
    camera->get<Invert>()->setEnabled(false);
    thing(Mesh::cube(), {0, 0, 5}, {1, 0, 0, 1});
    EXPECT_FALSE(Screen::isDrawn());
    world.frame();
    EXPECT_EQ(calls, "aa") << "also where nobody looks; disabled ones are skipped";
    EXPECT_EQ(target->readBack().at(50, 50)[0], 255);
    camera->setTarget(nullptr);
    world.frame();
    EXPECT_EQ(calls, "aaab") << "the last one draws on the screen";
}

TEST_F(CameraTest, FiltersLeaveEdgesSmooth) {
    // The camera and the fixture get the same new picture, of 4 samples per pixel. The quad is
    // turned by 20 degrees so that its slanting edges cross many pixels only in part.
    camera->setTarget(target = new RenderTexture(100, 100, 24, RenderTextureFormat::Colour32, 4));
    thing(Mesh::quad(), {0, 0, 2}, {1, 1, 1, 1})->transform()->setAngles({0, 0, 20});
    const auto between = [&] { // pixels that are neither the quad's nor the ground's
        camera->render();
        const Picture picture = target->readBack();
        int count = 0;
        // Four bytes make a pixel, so i * 4 is its red. White and black fall outside 41 to 214,
        // which leaves the mixed pixels of the edge.
        for (int i = 0; i < 100 * 100; ++i)
            count += picture.rgba[size_t(i) * 4] > 40 && picture.rgba[size_t(i) * 4] < 215;
        return count;
    };
    const int plain = between();
    EXPECT_GT(plain, 50);
    auto* filter = camera->object()->add<Vignette>();
    // So weak that the filter hardly changes a colour; a clear change in the count means that the
    // way through it lost the smoothing.
    filter->intensity = 0.01f;
    filter->chromaticAberration = 0;
    EXPECT_NEAR(between(), plain, 10);
}

// The setting is static and thus not tied to one camera, so it has to be taken back after the
// render, or cameras drawn later would show the wrong faces.
struct Mirror : Component, CameraHooks {
    void beforeRender() override { Camera::setInvertCulling(true); }
    void afterRender() override { Camera::setInvertCulling(false); }
};

TEST_F(CameraTest, APictureThatWasPutOffIsDrawnWhereItIsSeen) {
    auto* other = Object::create("Other")->add<Camera>();
    other->copyFrom(*camera);
    other->setBackgroundColour({0, 0, 1, 1});
    // With no layer to draw, this camera's picture is its blue background alone, which the quad
    // named screen then shows.
    other->setMask(LayerMask{0});
    other->setTarget(new RenderTexture(30, 30, 24));
    auto* screen = thing(Mesh::quad(), {-0.5f, 0, 2}, Colour::white());
    screen->sharedMaterials()[0]->setMainTexture(other->target());
    auto* behind = thing(Mesh::quad(), {0.5f, 0, 3}, {1, 0, 0, 1}); // comes after the screen
    // In the second round the quads turn their backs and the inverted culling makes them visible
    // again. The red quad comes after the one that needs the other camera's picture, so it would
    // go missing if drawing that picture in between left the culling or the target changed.
    for (const bool isMirrored : {false, true}) {
        if (isMirrored) {
            camera->object()->add<Mirror>();
            for (auto* each : {screen, behind}) each->transform()->setAngles({0, 180, 0});
        }
        world.frame(); // that nobody looks at
        EXPECT_EQ(seen(35, 50), 0x0000ff) << isMirrored;
        EXPECT_EQ(seen(65, 50), 0xff0000) << isMirrored;
    }
}

TEST_F(CameraTest, CamerasShareATargetThatIsLookedAtLater) {
    auto* front = Object::create("Front")->add<Camera>();
    // copyFrom() comes before the other setters, or it would overwrite what they set.
    front->copyFrom(*camera);
    front->setDepth(1);
    // Clearing depth alone keeps the colours of the first camera, which draws layer 0 (mask 1),
    // while this one adds layer 1 (mask 2). If just the last camera's drawing were kept for later,
    // the green at 35 would be missing.
    front->setClearMode(ClearMode::Depth);
    front->setMask(LayerMask{2});
    front->setTarget(target);
    camera->setMask(LayerMask{1});
    thing(Mesh::quad(), {-0.5f, 0, 3}, {0, 1, 0, 1});
    thing(Mesh::quad(), {0.5f, 0, 3}, {1, 0, 0, 1})->object()->setLayer(1);
    for (int frame = 0; frame < 3; ++frame) world.frame(); // that nobody looks at
    Picture picture = target->readBack();
    EXPECT_EQ(picture.at(35, 50)[1], 255);
    EXPECT_EQ(picture.at(65, 50)[0], 255);
}

TEST_F(CameraTest, WhatOnlyBlendsWaitsForWhatIsSolid) {
    thing(Mesh::quad(), {0, 0, 5}, {1, 0, 0, 1})->transform()->setLocalScale({9, 9, 1});
    auto* cheeks = thing(Mesh::quad(), {0, 0, 4}, {0, 0, 1, 0.5f}, "Engine/Texture/See-through");
    // The lowered queue could bring the blue quad before the red one behind it. Blended in the
    // right order, half of each 255 gives about 128 for both blue and red.
    cheeks->sharedMaterial()->setQueue(2000);
    const int blue = seen(50, 50);
    EXPECT_NEAR(blue & 255, 128, 2) << "solid things behind it come first";
    EXPECT_NEAR(blue >> 16, 128, 2);

    // Queue 1000 puts this shader ahead of the others, and its quad at 3 then hides those at 4 and
    // 5 by depth, which leaves the black background. The pixel at 95 lies beside that quad, where
    // the wide red one still shows.
    Shader::read(
        "shader Test/Opening\nqueue 1000\npass\n  mask 0\nfragment\nvoid main() { oColour = vec4(0.0); }\nend\n");
    thing(Mesh::quad(), {0, 0, 3}, Colour::white(), "Test/Opening");
    EXPECT_EQ(seen(50, 50), 0) << "it hides what comes later";
    EXPECT_EQ(seen(95, 50), 0xff0000);
}

// Returning false from keepsPicture() says that this hook doesn't need the picture, so its
// presence alone doesn't force the camera to draw. The count shows whether hooks run even then.
struct Counter : Component, CameraHooks {
    int calls = 0;
    void afterRender() override { calls++; }
    bool keepsPicture() const override { return false; }
};

TEST_F(CameraTest, WhatTheNextCameraFillsIsntDrawn) {
    auto* below = thing(Mesh::quad(), {0, 0, 3}, {0, 1, 0, 1});
    auto* counter = camera->object()->add<Counter>();
    auto* film = Object::create("Film")->add<Camera>();
    film->copyFrom(*camera);
    film->setDepth(1);
    film->setMask({0});
    // film has an empty mask and can't draw the green quad, so isVisible() tells whether the first
    // camera did. Drawing is switched on just for these three frames.
    const auto isDrawn = [&] {
        Screen::setDrawn(true);
        for (int i = 0; i < 3; ++i) world.frame();
        Screen::setDrawn(false);
        return below->isVisible();
    };
    EXPECT_FALSE(isDrawn());
    EXPECT_EQ(counter->calls, 3) << "its hooks run all the same";
    // At first film clears the whole target after the first camera, whose picture would be lost
    // anyway. Each change from here on ends that by itself: half a viewport, colours that are
    // kept, another target, a disabled camera. Going back to ClearMode::Colour shows that the
    // skipping returns.
    film->setViewport({0, 0, 0.5f, 1});
    EXPECT_TRUE(isDrawn());
    film->setViewport({0, 0, 1, 1});
    film->setClearMode(ClearMode::Depth);
    EXPECT_TRUE(isDrawn());
    film->setClearMode(ClearMode::Colour);
    EXPECT_FALSE(isDrawn());
    film->setTarget(nullptr);
    EXPECT_TRUE(isDrawn());
    film->setTarget(target);
    film->setEnabled(false);
    EXPECT_TRUE(isDrawn());
}

struct Keeper : Component, CameraHooks {
    Ref<RenderTexture> target;
    int calls = 0, red = 0;
    // Reading inside the hook demands the finished picture of this very frame, even if drawing was
    // put off.
    void afterRender() override {
        calls++;
        red = target->readBack().at(50, 50)[0];
    }
};

TEST_F(CameraTest, HooksSeeTheirOwnFrameAndNothingIsDrawnTwice) {
    target = new RenderTexture(100, 100, 24, RenderTextureFormat::Colour32, 4);
    camera->setTarget(target);
    auto* keeper = camera->object()->add<Keeper>();
    keeper->target = target;
    thing(Mesh::quad(), {0, 0, 3}, {1, 0, 0, 1});
    world.frame();
    EXPECT_EQ(keeper->red, 255) << "of several samples each";
    // White goes over the red picture. If the later reading drew the camera's frame once more,
    // green would fall from 255 to 0 and the hook would be called a second time.
    Paint::copy(Texture2D::white(), target); // as an effect does
    EXPECT_EQ(target->readBack().at(50, 50)[1], 255);
    EXPECT_EQ(keeper->calls, 1);
}

TEST_F(CameraTest, FiltersKeepToTheirCamerasPartOfThePicture) {
    std::string calls;
    camera->setBackgroundColour({0, 0, 1, 1});
    auto* left = Object::create("Left")->add<Camera>();
    left->copyFrom(*camera);
    left->setDepth(1);
    // The left half becomes green, and the filter of this camera copies its picture into the
    // shared target. Were the copy to cover the full width, the first camera's blue at 80 would be
    // overwritten.
    left->setViewport({0, 0, 0.5f, 1});
    left->setBackgroundColour({0, 1, 0, 1});
    left->object()->add<Invert>()->calls = &calls;
    for (int frame = 0; frame < 2; ++frame) world.frame();
    Picture picture = target->readBack();
    EXPECT_EQ(picture.at(20, 50)[1], 255);
    EXPECT_EQ(picture.at(80, 50)[0], 0);
    EXPECT_EQ(picture.at(80, 50)[2], 255);
}

TEST_F(CameraTest, ANarrowPictureCanKeepItsSides) {
    const Vector3 aside{1, 0.5f, 5};
    const float usual = camera->worldToViewport(aside).x;
    // The picture is half as wide but shows the same height, so a point right of the middle moves
    // further towards the edge.
    camera->setTarget(new RenderTexture(50, 100, 24));
    EXPECT_GT(camera->worldToViewport(aside).x, usual + 0.1f);
    for (bool flat : {false, true}) {
        camera->setOrthographic(flat);
        camera->leastAspect = 0;
        const float up = camera->worldToViewport(aside).y;
        // The picture's own aspect is 50 / 100 = 0.5. Asking for at least 1 widens the view by 2,
        // so the distance from the middle in height is halved, and x is again what the square
        // picture gave. That x was measured in perspective and is compared only there. The 0.4
        // further down is less than 0.5 and changes nothing.
        camera->leastAspect = 1;
        if (!flat) EXPECT_NEAR(camera->worldToViewport(aside).x, usual, 1e-4f);
        EXPECT_NEAR(camera->worldToViewport(aside).y - 0.5f, (up - 0.5f) / 2, 1e-4f);
        camera->leastAspect = 0.4f; // it is wide enough
        EXPECT_NEAR(camera->worldToViewport(aside).y, up, 1e-4f);
    }
}

TEST_F(CameraTest, AStarDazzlesWhereNothingCoversIt) {
    Time::setVirtual(false); // walks wait for the first answer, so that their pictures are right
    Object::create("Star")->add<LensFlare>()->direction = {0.2f, 0.2f, 1};
    // The flare follows answers that arrive some frames late and fades in and out, so 30 frames
    // pass before the pixel counts. A single seen() right after a change still shows the former
    // state.
    const auto bright = [&] {                                     // beside the star itself
        for (int i = 0; i < 30; ++i) world.frame(), seen(70, 75); // reading waits for the device, and its answer
        return seen(70, 75) >> 16;
    };
    EXPECT_EQ(bright(), 0) << "only cameras with a layer";
    auto* layer = camera->object()->add<FlareLayer>();
    EXPECT_EQ(seen(70, 75), 0) << "it fades in: nobody waits until the device has drawn what could cover it";
    EXPECT_GT(bright(), 20);
    // Stands exactly before the star: 5 times the direction (0.2, 0.2, 1) is (1, 1, 5).
    auto* moon = thing(Mesh::quad(), {1, 1, 5}, {0, 0, 1, 1});
    moon->transform()->setLocalScale({0.5f, 0.5f, 1});
    EXPECT_EQ(bright(), 0);
    destroyNow(moon->object());
    EXPECT_GT(bright(), 20);
    camera->transform()->setAngles({0, 180, 0});
    EXPECT_EQ(bright(), 0) << "behind it";
    camera->transform()->setAngles({0, 0, 0});
    layer->setEnabled(false);
    EXPECT_EQ(bright(), 0);
}

TEST_F(CameraTest, AFastCameraLeavesStreaks) {
    auto* blur = camera->object()->add<MotionBlur>();
    blur->amount = 1;
    blur->distance = 5;
    thing(Mesh::quad(), {0, 0, 5}, {1, 0, 0, 1});
    // Counts the pixels of the middle row whose red is neither nearly 0 nor nearly full. A still
    // picture has at most a couple of them, a smeared one has many.
    const auto edge = [&](float x) { // how wide the edge of the quad is
        camera->transform()->setPosition({x, 0, 0});
        camera->render();
        const Picture picture = target->readBack();
        int count = 0;
        for (int i = 0; i < 100; ++i) count += picture.at(i, 50)[0] > 10 && picture.at(i, 50)[0] < 245;
        return count;
    };
    // Gives the blur a former place to compare with, so its count is dropped. Each later call is
    // measured against the one before it: 0 to 0, 0 to 0.5, 0.5 to 0.5 and 0.5 to -4. Changing
    // their order changes the results.
    edge(0);
    EXPECT_LE(edge(0), 2) << "it stands";
    EXPECT_GT(edge(0.5f), 8) << "it has gone the half of its width";
    EXPECT_LE(edge(0.5f), 2);
    EXPECT_LE(edge(-4), 2) << "a cut";
}

TEST_F(CameraTest, SkinsBendAndBakeInTheirOwnSpace) {
    Ref<Mesh> mesh = new Mesh("arm");
    mesh->setPositions(std::vector<Vector3>{{0, 0, 0}, {0, 1, 0}, {1, 1, 0}});
    mesh->setTriangles(std::vector<int>{0, 1, 2});
    // The first corner follows bone a, the second bone b, and the third half of each. With b moved
    // by 3 along z, they shift by 0, 3 and 1.5.
    mesh->boneWeights = {{{0}, {1}}, {{1}, {1}}, {{0, 1}, {0.5f, 0.5f}}};
    mesh->bindPoses = {{}, {}};
    mesh->blendShapes = {{"wide", {{1, 0, 0}, {}, {}}, {}}};
    Object* body = Object::create("body");
    body->transform()->setLocalScale({2, 2, 2});
    Transform* a = Object::create("a", body->transform())->transform();
    Transform* b = Object::create("b", body->transform())->transform();
    b->setLocalPosition({0, 0, 3});
    auto* skin = body->add<SkinnedMeshRenderer>();
    skin->setSharedMesh(mesh);
    skin->setBones({a, b});
    // A weight of 50 is half of the shape, so the first corner moves by 0.5 of (1, 0, 0).
    skin->setBlendShapeWeight(mesh->blendShape("wide"), 50);
    Mesh baked;
    // Baked corners leave out the body's scale of 2, while bounds() contains it: the largest
    // corner (1, 1, 3) becomes (2, 2, 6).
    skin->bake(baked);
    EXPECT_EQ(baked.positions()[0], Vector3(0.5f, 0, 0));
    EXPECT_EQ(baked.positions()[1], Vector3(0, 1, 3));
    EXPECT_EQ(baked.positions()[2], Vector3(1, 1, 1.5f));
    EXPECT_EQ(skin->bounds().max(), Vector3(2, 2, 6)) << "in the world, of the present pose";
    // The bounds have to follow the bone however far it goes: 1e6 times the scale of 2 is 2e6.
    b->setLocalPosition({0, 0, 1e6f});
    world.frame();
    EXPECT_EQ(skin->bounds().max().z, 2e6f);
}

TEST(MaterialTest, ValuesOutliveShaders) {
    // Declared first and therefore destroyed last, after the materials below.
    World world;
    Ref<Material> material = Material::named("Engine/Texture");
    material->setColour("_Color", {255, 0, 0, 1});
    material->setNumber("_Unknown", 3);
    material->setTextureOffset("_MainTex", {0.25f, 0});
    material->setQueue(2800);
    // The shader doesn't know this number, yet the material keeps it, also through the change of
    // shader that follows.
    EXPECT_FALSE(material->hasProperty("_Unknown"));
    material->setShader(Shader::find("Engine/Sprite"));
    EXPECT_EQ(material->colour().r, 255) << "not clamped";
    EXPECT_EQ(material->number("_Unknown"), 3);
    // The offset lies in z and w of _MainTex_ST, behind the scale in x and y.
    EXPECT_EQ(material->vector("_MainTex_ST").z, 0.25f);
    EXPECT_EQ(material->queue(), 2800);
    // -1 gives up the material's own queue, and that of the present shader, 3000, applies again.
    material->setQueue(-1);
    EXPECT_EQ(material->queue(), 3000);
    // The copy has its own values: 4 in it leaves the 3 of the first material alone.
    Ref<Material> copy = new Material(*material);
    copy->setNumber("_Unknown", 4);
    EXPECT_EQ(material->number("_Unknown"), 3);
    EXPECT_EQ(propertyId("_MainTex"), propertyId("_MainTex"));
    EXPECT_GE(propertyId("_NeverSeenBefore"), 1);
    EXPECT_NE(Shader::find("Mirel/Mirel_Toon_Line_01_Shiny_Battle"), nullptr);
}

}

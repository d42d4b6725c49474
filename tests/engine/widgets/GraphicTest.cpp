/*
 * Checks what widgets put on the screen, by three means: single pixels read back from the screen's
 * picture, the number of meshes built during a change, and the vertices that a Reader on the same
 * object copies. Other tests ask for measures and rects directly. Pixels show a change without a
 * frame run first, while mesh counts and vertex streams need world.frame() after the change, since
 * meshes are built there.
 */
#include "engine/drawing/Camera.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/widgets/Text.h"
#include "tests/engine/Page.h"

using namespace engine;

namespace {

struct GraphicTest : Page {
    // The colour of the screen at a point, 0xrrggbb.
    int seen(Vector2 at) {
        // Takes the first three bytes of the pixel as red, green and blue: 255, 128, 0 becomes
        // 0xff8000. Fractions of a point are cut off.
        Picture picture = Screen::picture();
        const uint8_t* t = picture.at(int(at.x), int(at.y));
        return t[0] << 16 | t[1] << 8 | t[2];
    }
    int built(auto change) {
        // This frame builds what was marked earlier, so that the difference holds only what the
        // change itself causes. The counter is shared by all graphics.
        world.frame();
        int before = Graphic::meshesBuilt();
        change();
        world.frame();
        return Graphic::meshesBuilt() - before;
    }
};

// Reads the stream that ruby and reveals are made from.
struct Reader : MeshEffect {
    std::vector<UiVertex> vertices;
    // Copies the stream and leaves it as it is, so the text is drawn as it would be without a
    // reader. The copy stays that of the last build.
    void changeMesh(std::vector<UiVertex>& triangles) override { vertices = triangles; }
};

TEST_F(GraphicTest, OnlyWhatChangedIsBuilt) {
    std::vector<Text*> texts;
    for (int i = 0; i < 1000; ++i) {
        // Twenty to a row, by integer division: number 45 stands in column 5 of row 2, at {150,
        // 40}.
        texts.push_back(make<Text>("text", {float(i % 20) * 30, float(i / 20) * 20, 30, 20}));
        texts.back()->setText(std::to_string(i));
    }
    EXPECT_EQ(built([] {}), 0);
    EXPECT_EQ(built([&] { texts[3]->setText("other"); }), 1);
    EXPECT_EQ(built([&] { texts[3]->setText("other"); }), 0) << "the present value marks nothing";
    EXPECT_EQ(built([&] { texts[3]->setText("x"), texts[3]->setText("other"); }), 1)
        << "a mark stays though the value comes back";
    // A new width can change the layout of the text and so builds its mesh again; a new position
    // only moves the finished one.
    EXPECT_EQ(built([&] { texts[5]->rectTransform()->setWidth(99); }), 1);
    EXPECT_EQ(built([&] { texts[5]->transform()->setLocalPosition({7, 7, 0}); }), 0);
}

TEST_F(GraphicTest, ATextureThatIsNewToTheDeviceDisturbsNoOther) {
    auto texture = [](uint8_t alpha) {
        Picture picture(4, 4);
        // Every fourth byte is the alpha, the others are 255, so the two textures are both white
        // and differ only in alpha.
        for (size_t i = 0; i < picture.rgba.size(); ++i) picture.rgba[i] = i % 4 == 3 ? alpha : 255;
        return new Texture2D(std::move(picture), "new");
    };
    auto* image = make<RawImage>("image", {0, 0, 100, 100});
    // A copy, so that the colour and texture set below don't reach the material that named() gave.
    Ref<Material> material = new Material(*Material::named("Hvc/transition"));
    material->setColour("_Color", {1, 0, 0, 1});
    material->setTexture("_SubTex", texture(0));
    image->setMaterial(material);
    image->setTexture(texture(255));
    EXPECT_EQ(seen({50, 50}), 0xff0000);
}

TEST_F(GraphicTest, DrawsInOrderWithGroupsMasksAndCanvases) {
    Colour red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};
    auto* back = make<Image>("back", {0, 0, 200, 200});
    back->setColour(red);
    auto* front = make<Image>("front", {100, 0, 200, 200});
    front->setColour(green);
    EXPECT_EQ(seen({50, 50}), 0xff0000);
    EXPECT_EQ(seen({150, 50}), 0x00ff00);
    world.frame();
    front->object()->add<CanvasGroup>()->setAlpha(0.5f);
    // Half of green over red leaves 0.5 * 255, about 128, in the green byte, which the shift and
    // the mask pick out.
    EXPECT_NEAR(seen({150, 50}) >> 8 & 255, 128, 1);
    world.frame();
    back->object()->add<Mask>();
    // The mask cuts this to the 200 by 200 of its parent. It is only 100 high, so the parent's red
    // still shows at {50, 150}.
    make<Image>("clipped", {0, 0, 700, 100}, back->transform())->setColour(blue);
    EXPECT_EQ(seen({50, 50}), 0x0000ff);
    EXPECT_EQ(seen({50, 150}), 0xff0000);
    EXPECT_EQ(seen({450, 50}), 0x000000) << "outside of the mask";
    world.frame();
    Object* behind = Object::createRect("Behind");
    behind->add<Canvas>()->setSortOrder(-1);
    make<Image>("all", {0, 0, 720, 1280}, behind->transform())->setColour({1, 1, 1, 1});
    EXPECT_EQ(seen({450, 50}), 0xffffff);
    EXPECT_EQ(seen({50, 50}), 0x0000ff);
}

TEST_F(GraphicTest, WhatIsDrawnTogetherKeepsItsOrder) {
    Ref<Texture2D> reds = new Texture2D(1, 1), greens = new Texture2D(1, 1);
    reds->setTexel(0, 0, {1, 0, 0, 1});
    greens->setTexel(0, 0, {0, 1, 0, 1});
    // Images with one texture may be drawn together only if nothing between them is overlapped.
    // The third covers 100 to 200 and the green one 50 to 150: drawn along with the first, it
    // would vanish under the green, and x = 125 would show green instead of red.
    const auto add = [&](Texture2D* texture, float x) {
        make<RawImage>("image", {x, 0, 100, 100})->setTexture(texture);
    };
    add(reds, 0);
    add(greens, 50);
    add(reds, 100); // over the green one, with the texture of what lies under it
    add(reds, 400); // might join either
    add(greens, 450);
    for (const auto& [x, colour] : std::map<int, int>{
             {25, 0xff0000}, {75, 0x00ff00}, {125, 0xff0000}, {425, 0xff0000}, {475, 0x00ff00}, {525, 0x00ff00}})
        EXPECT_EQ(seen({float(x), 50}), colour) << "at " << x;
}

TEST_F(GraphicTest, MeshesTakeTheColoursAboveThem) {
    auto* shown = make<CanvasRenderer>("mesh", {200, 200, 0, 0});
    // The rect has no size of its own, so the scale alone makes the quad large enough to cover the
    // point that is read.
    shown->transform()->setLocalScale({300, 300, 1});
    Ref<Material> material = Material::named("Engine/Sprite");
    material->setColour({1, 0.5f, 0, 1});
    shown->setMesh(Mesh::quad());
    shown->setMaterial(material);
    EXPECT_EQ(seen({200, 200}), 0xff8000);
    world.frame();
    shown->object()->add<CanvasGroup>()->setAlpha(0.5f);
    EXPECT_NEAR(seen({200, 200}) >> 16, 128, 1);
}

TEST_F(GraphicTest, CanvasFollowsItsPictureAtOnce) {
    RectTransform* rect = canvas->rect();
    // The scale is the smaller of width / 720 and height / 1280. Here that is min(2, 1) = 1, so
    // the rect keeps 1440 by 1280; below it is min(2, 2.25) = 2, which gives 720 by 1440.
    Screen::setResolution(1440, 1280);
    EXPECT_EQ(rect->size(), (Vector2{1440, 1280})) << "all that was laid out fits";
    Screen::setResolution(1440, 2880);
    EXPECT_EQ(rect->size(), (Vector2{720, 1440}));
    EXPECT_FLOAT_EQ(rect->localScale().x, 2);
    canvas->get<Canvas>()->matchMode = Canvas::MatchMode::WidthOrHeight;
    canvas->get<Canvas>()->match = 1;
    // The two fields before are plain values that tell nobody of a change, hence the call. With
    // match 1 the height alone counts: 2880 / 1280 = 2.25, and 1440 / 2.25 = 640.
    canvas->get<Canvas>()->refresh();
    EXPECT_EQ(rect->size(), (Vector2{640, 1280}));

    auto* camera = Object::create("Eye")->add<Camera>();
    camera->transform()->setPosition({5, 6, 7});
    Ref<RenderTexture> target = new RenderTexture(360, 640);
    camera->setTarget(target);
    canvas->get<Canvas>()->setMode(CanvasMode::Camera);
    canvas->get<Canvas>()->setWorldCamera(camera);
    canvas->get<Canvas>()->setDistance(10);
    EXPECT_EQ(rect->size(), (Vector2{720, 1280})) << "fills its camera's picture";
    Vector3 corners[4];
    rect->corners(corners);
    // The third corner is the top right one, which is {1, 1} in the viewport; z is the distance
    // set above.
    Vector3 corner = camera->worldToViewport(corners[2]);
    EXPECT_NEAR(corner.x, 1, 1e-4);
    EXPECT_NEAR(corner.y, 1, 1e-4);
    EXPECT_NEAR(corner.z, 10, 1e-4);
    Vector2 local;
    EXPECT_TRUE(screenToLocal(*rect, {180, 320}, camera, local));
    EXPECT_NEAR(local.length(), 0, 0.01f);
    // The ray through the middle now runs along the rect's plane and never meets it, so there is
    // no local point to give.
    camera->transform()->setAngles({0, 90, 0});
    EXPECT_FALSE(screenToLocal(*rect, {180, 320}, camera, local)) << "seen from the side";
}

TEST_F(GraphicTest, TextStreamHasSixVerticesForEachUnit) {
    auto* text = make<Text>("text", {0, 0, 400, 400});
    auto* reader = text->object()->add<Reader>();
    // Units are those of UTF-16, tags included: "a" is 0, "<b>" 1 to 3, "b" 4, "</b>" 5 to 8, the
    // space 9, the character beyond 16 bits 10 and 11, the line break 12, "<i>" 13 to 15 and "c"
    // 16, which makes 17.
    text->setText("a<b>b</b> 𠮷\n<i>c");
    world.frame();
    std::vector<UiVertex>& v = reader->vertices;
    ASSERT_EQ(v.size(), 6u * 17);
    auto quad = [&](size_t unit) { return &v[unit * 6]; };
    EXPECT_LT(quad(0)[0].position.x, quad(0)[1].position.x);
    EXPECT_GT(quad(0)[0].position.y, quad(0)[5 - 1].position.y) << "top left comes first, bottom left last but one";
    EXPECT_EQ(quad(0)[2].position, quad(0)[3].position);
    EXPECT_EQ(quad(0)[0].position, quad(0)[5].position);
    // Vertices 0 and 2 are opposite corners, so equal positions mean a quad without area. Such
    // units keep their six vertices, so an index times 6 stays right.
    for (size_t empty : {1u, 5u, 9u, 11u, 12u}) EXPECT_EQ(quad(empty)[0].position, quad(empty)[2].position) << empty;
    EXPECT_NE(quad(13)[0].position, quad(13)[2].position) << "an unpaired tag shows";
    text->setCut(true);
    // Room for one line only: the stream ends after the line break, unit 12, so 13 units are left.
    text->rectTransform()->setHeight(text->preferredHeightOf("a", 400));
    world.frame();
    EXPECT_EQ(reader->vertices.size(), 6u * 13) << "ends where it is cut below";
}

TEST_F(GraphicTest, MeasuresDontDisturbWhatIsShown) {
    auto* text = make<Text>("text", {0, 0, 100, 50});
    text->object()->setActive(false);
    text->setText("short");
    float width = text->preferredWidth();
    text->setFontSize(48);
    // No frame runs between the new size and the question, so a width kept from before would fail
    // here.
    EXPECT_NEAR(text->preferredWidth(), width * 2, 0.01f) << "right in the next line, also while inactive";
    EXPECT_GT(text->preferredHeightOf("a much longer text than that", 100), text->preferredHeight() * 1.9f);
    EXPECT_EQ(text->text(), "short");
    EXPECT_EQ(text->lineStarts("").size(), 1u);
    text->setFont(nullptr);
    EXPECT_EQ(text->preferredWidth(), 0);
    text->object()->setActive(true);
    world.frame();
    EXPECT_TRUE(text->canvasRenderer()->isEmpty());
}

TEST_F(GraphicTest, RevealsTenCharactersASecond) {
    auto* text = make<Text>("text", {0, 0, 400, 50});
    text->setText("0123456789");
    auto* animator = text->object()->add<TextAnimator>();
    // Added after the animator, it sees the alphas that the animator has written.
    auto* reader = text->object()->add<Reader>();
    animator->setStartDelay(0.1f);
    animator->play();
    EXPECT_FALSE(animator->isPlaying()) << "not during the delay";
    // At 60 frames a second the delay of 0.1 seconds takes 6 frames. Ten characters then need one
    // second, so 30 more frames lead to about 0.5, with the first character shown and the last
    // still clear.
    world.frames(7);
    EXPECT_TRUE(animator->isPlaying());
    world.frames(30);
    EXPECT_NEAR(animator->progress(), 0.5f, 0.03f);
    EXPECT_EQ(reader->vertices[0].colour.a, 255);
    EXPECT_EQ(reader->vertices.back().colour.a, 0);
    world.frames(32);
    EXPECT_FALSE(animator->isPlaying()) << "ends by itself";
    text->setText("");
    animator->setStartDelay(0);
    animator->play();
    world.frame();
    EXPECT_TRUE(animator->isPlaying()) << "for one frame at least";
}

TEST_F(GraphicTest, RuleFadeCoversWhereTheRuleIsDarkFirst) {
    auto* image = make<RawImage>("fader", {0, 0, 200, 100});
    Ref<Material> material = Material::named("Hvc/transition");
    material->setColour("_Color", Colour::white());
    image->setMaterial(material);
    Ref<Texture2D> rule = new Texture2D(2, 1);
    rule->setTexel(0, 0, Colour::black());
    rule->setTexel(1, 0, Colour::white());
    struct {
        bool hasRule;
        float cutoff;
        int left, right;
    } cases[] = {{true, 1, 0, 0},  {true, 0.5f, 255, 0},    {true, 0, 255, 255},
                 {false, 1, 0, 0}, {false, 0.5f, 128, 128}, {false, 0, 255, 255}};
    for (auto& c : cases) {
        // All cases share one material, so the rule of the case before has to be taken off
        // explicitly. Without a rule the whole image fades evenly, to 1 - cutoff.
        material->setTexture("_RuleTex", c.hasRule ? rule.get() : nullptr);
        material->setNumber("_Cutoff", c.cutoff);
        world.frame();
        EXPECT_NEAR(seen({10, 50}) & 255, c.left, 1) << c.hasRule << c.cutoff;
        EXPECT_NEAR(seen({190, 50}) & 255, c.right, 1) << c.hasRule << c.cutoff;
    }
}

TEST_F(GraphicTest, WalksSeeWhatAPlayerSees) {
    auto texts = [] {
        std::string all;
        for (const Screen::Sight& sight : Screen::look()) all += sight.isName ? "" : sight.text + "|";
        return all;
    };
    make<Text>("below", {0, 0, 200, 50})->setText("be<b>low</b>");
    auto* fader = make<Image>("fader", {0, 0, 720, 1280});
    auto* above = make<Text>("above", {0, 100, 200, 50});
    above->setText("above");
    make<Text>("outside", {800, 0, 200, 50})->setText("outside");
    // The fader covers the whole screen and was made between the two texts, so while opaque it
    // hides the lower one. The third text begins at x = 800, beyond the width of 720.
    EXPECT_EQ(texts(), "above|");
    fader->setAlpha(0.5f);
    EXPECT_EQ(texts(), "above|below|");
    above->object()->add<CanvasGroup>()->setAlpha(0);
    EXPECT_EQ(texts(), "below|");
}

TEST_F(GraphicTest, MissingThingsDrawPlainly) {
    auto* image = make<Image>("image", {0, 0, 100, 100});
    Ref<Material> material = Material::named("No/Such shader");
    material->setColour("_Color", {0, 1, 0, 1});
    // The material still works though its shader can't be found: the image is drawn in the plain
    // "_Color".
    image->setMaterial(material);
    EXPECT_EQ(Shader::find("No/Such shader"), nullptr);
    EXPECT_EQ(seen({50, 50}), 0x00ff00);
}

}

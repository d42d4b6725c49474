#include "engine/drawing/Camera.h"
#include "engine/drawing/ImageFilter.h"
#include "engine/drawing/Renderer.h"
#include "engine/widgets/GlyphAtlas.h"
#include "tests/engine/Page.h"

using namespace engine;

namespace {

// A page over a room. What fills the screen and lets nothing through spares whatever lies below it, and only that.
struct CoverTest : Page {
    Camera *room = nullptr, *pages = nullptr;
    Renderer* girl = nullptr;

    void SetUp() override {
        Page::SetUp();
        Screen::setResolution(1440, 2560); // a thousandth of it is more than a pixel
        const auto eye = [](const char* name, float depth, ClearMode clears, int layer) {
            auto* camera = Object::create(name)->add<Camera>();
            camera->setDepth(depth);
            camera->setClearMode(clears);
            camera->setMask({1 << layer});
            return camera;
        };
        room = eye("Room", 0, ClearMode::Colour, 1);
        room->setBackgroundColour({1, 0, 0, 1});
        pages = eye("Pages", 1, ClearMode::Depth, 0);
        pages->setOrthographic(true);
        canvas->get<Canvas>()->setWorldCamera(pages);
        canvas->get<Canvas>()->setMode(CanvasMode::Camera);
        Object* object = Object::create("Girl");
        object->setLayer(1);
        object->transform()->setPosition({0, 0, 3});
        object->add<MeshFilter>()->setSharedMesh(Mesh::quad());
        girl = object->add<MeshRenderer>();
        girl->setSharedMaterial(Material::named("Engine/Texture"));
        make<Image>("Button", {0, 0, 100, 1280})->setColour({0, 1, 0, 1});
    }
    void TearDown() override {
        Screen::setDrawn(false);
        Page::TearDown();
    }

    RawImage* panel(Rect rect = {0, 0, 720, 1280}, Transform* parent = nullptr) {
        auto* made = make<RawImage>("Panel", rect, parent);
        made->setColour({0, 0, 1, 1});
        return made;
    }
    int seen(int x, int y) {
        Screen::setDrawn(true);
        for (int i = 0; i < 2; ++i) world.frame();
        const Picture picture = Screen::picture();
        const uint8_t* texel = picture.at(x, y);
        return texel[0] << 16 | texel[1] << 8 | texel[2];
    }
    static Ref<Texture2D> texture(uint8_t alpha) {
        Picture picture(2, 2);
        for (size_t i = 0; i < picture.rgba.size(); ++i) picture.rgba[i] = i % 4 == 3 ? alpha : 255;
        return new Texture2D(std::move(picture));
    }
};

struct Keeper : ImageFilter {
    bool isOn = false;
    bool isIdle() const override { return !isOn; }
    void filter(RenderTexture& source, RenderTexture* destination) override { Paint::copy(&source, destination); }
};

}

TEST_F(CoverTest, SparesWhatNobodySees) {
    EXPECT_EQ(seen(10, 10), 0x00ff00);
    EXPECT_TRUE(girl->isVisible());
    panel()->setTexture(texture(255));
    EXPECT_EQ(seen(10, 10), 0x0000ff);
    EXPECT_FALSE(girl->isVisible());
    make<Image>("Word", {0, 0, 50, 50})->setColour({1, 1, 1, 1});
    EXPECT_EQ(seen(10, 10), 0xffffff) << "what lies over it is seen";
    EXPECT_FALSE(girl->isVisible());
    auto* keeper = room->object()->add<Keeper>();
    seen(10, 10);
    EXPECT_FALSE(girl->isVisible());
    keeper->isOn = true;
    seen(10, 10);
    EXPECT_TRUE(girl->isVisible()) << "who keeps her picture needs it";
}

// Each of them can be taken for a cover, and must not be: below it one sees the button, the girl's room, or both.
TEST_F(CoverTest, LeavesOutNothingThatCanBeSeen) {
    Shader::read(
        "shader Test/Unseen\nqueue 3000\npass\n  mask 0\nfragment\nvoid main() { oColour = vec4(1.0); }\nend\n");
    const std::pair<const char*, std::function<void(RawImage&)>> unseen[] = {
        {"beside the picture",
         [](RawImage& p) {
             p.rectTransform()->setAnchoredPosition({-1000, -1000}), p.rectTransform()->setSizeDelta({1000, 3000});
         }},
        {"above the picture",
         [](RawImage& p) {
             p.rectTransform()->setAnchoredPosition({-1000, 1280}), p.rectTransform()->setSizeDelta({3000, 1000});
         }},
        {"farther than the camera sees", [](RawImage& p) { p.transform()->setLocalPosition({0, 0, 1e6f}); }},
        {"behind the camera", [](RawImage& p) { p.transform()->setLocalPosition({0, 0, -1e6f}); }},
        {"on a layer that the camera leaves out", [](RawImage& p) { p.object()->setLayer(9); }},
        {"of no alpha", [](RawImage& p) { p.setAlpha(0); }},
        {"of a renderer without alpha", [](RawImage& p) { p.canvasRenderer()->setAlpha(0); }},
        {"in a group without alpha", [](RawImage& p) { p.object()->add<CanvasGroup>()->setAlpha(0); }},
        {"with a clear texture", [](RawImage& p) { p.setTexture(texture(0)); }},
        {"with another material", [](RawImage& p) { p.setMaterial(Material::named("Test/Unseen")); }},
    };
    for (const auto& [name, change] : unseen) {
        RawImage* made = panel();
        change(*made);
        EXPECT_EQ(seen(10, 10), 0x00ff00) << name;
        EXPECT_EQ(seen(1400, 10), 0xff0000) << name;
        destroyNow(made->object());
    }
}

TEST_F(CoverTest, LeavesNoLineOpen) {
    RawImage* low = panel({0, 0, 720, 1279.5f});
    EXPECT_EQ(seen(1400, 2559), 0xff0000);
    EXPECT_EQ(seen(1400, 2558), 0x0000ff);
    destroyNow(low->object());
    panel()->transform()->setAngles({0, 0, 0.1f});
    EXPECT_EQ(seen(1439, 0), 0xff0000);
}

TEST_F(CoverTest, FollowsATextureThatChanges) {
    const Ref<Texture2D> shown = texture(255);
    panel()->setTexture(shown);
    EXPECT_EQ(seen(1400, 10), 0x0000ff);
    shown->setTexels(std::vector<Colour32>(4, Colour32(255, 255, 255, 0)));
    EXPECT_EQ(seen(1400, 10), 0x0000ff) << "not before it is uploaded";
    shown->upload();
    EXPECT_EQ(seen(1400, 10), 0xff0000);
    EXPECT_EQ(seen(10, 10), 0x00ff00);
}

TEST_F(CoverTest, ClosesNoMaskThatNeverBegan) {
    auto* window = make<Image>("Window", {300, 0, 200, 1280});
    window->object()->add<Mask>();
    panel({-300, 0, 720, 1280}, window->transform())->setMaskable(false);
    make<Image>("Word", {-300, 0, 720, 100}, window->transform());
    EXPECT_EQ(seen(700, 10), 0xffffff);
    EXPECT_EQ(seen(10, 10), 0x0000ff) << "the word is clipped";
    make<Image>("Later", {0, 0, 50, 50});
    EXPECT_EQ(seen(10, 10), 0xffffff);
}

/*
 * Checks the photo mode from its arithmetic up to the finished picture. The tests without a
 * fixture call static functions with values worked out by hand, while the effect tests on Page
 * draw into render textures and read the pixels back. Effects get their shaders from the content
 * folder through shaderOf, set by small derived structs, and some get their input from pictureOf,
 * so that a pixel can be compared before and after. The last test drives the whole camera manager
 * frame by frame from begin to end.
 */
#include "battle/photo/CamRTMngr.h"
#include "battle/photo/Subjects.h"
#include "battle/photo/editor/Pages.h"
#include "engine/drawing/ImageFilter.h"
#include "engine/files/Bundle.h"
#include "engine/files/Template.h"
#include "engine/files/TextForm.h"
#include "engine/machine/Screen.h"
#include "launcher/LocalServer.h"
#include "tests/engine/Page.h"
#include "ui/UIImageEx.h"
#include <fstream>

using namespace BattleSnapMode;
using namespace engine;
using Slider = PostFx::UI::Unit::RichSlider;

namespace {

// The text is taken raw, whitespace included. If the file can't be opened the stream yields
// nothing, and Shader::read gets an empty string rather than an error.
Ref<Shader> shaderOf(const char* name) {
    std::ifstream in(LocalServer::world() / "../../../content/bundles/battleAssets/photo" /
                     (std::string(name) + ".shader"));
    return Shader::read(std::string(std::istreambuf_iterator<char>(in), {}));
}

// Makes a picture one pixel high, with colour i at (i, 0). The texels must be uploaded before the
// copy, which draws them into a render texture because that is what the effects take.
Ref<RenderTexture> pictureOf(const std::vector<Colour32>& colours) {
    const Ref<Texture2D> texture = new Texture2D(int(colours.size()), 1);
    texture->setTexels(colours);
    texture->upload();
    Ref<RenderTexture> picture = new RenderTexture(texture->width(), 1);
    Paint::copy(texture, picture);
    return picture;
}

}

// The knob's place, what it counts as, and back.
TEST(PhotoSlider, SnapsToItsDefault) {
    // Around the default place lies a dead zone of 0.05, and the rest of the way is stretched to
    // fill the gap. For Center, 0.36 lies on a way of 0.45 that stands for half, so 0.36 / 0.9 =
    // 0.4. For Left, (0.525 - 0.05) / 0.95 = 0.5.
    const struct {
        Slider::DefaultPosType type;
        float raw, place;
    } cases[] = {{Slider::DefaultPosType::Center, 0.45f, 0.5f}, {Slider::DefaultPosType::Center, 0.55f, 0.5f},
                 {Slider::DefaultPosType::Center, 0.36f, 0.4f}, {Slider::DefaultPosType::Center, 0.64f, 0.6f},
                 {Slider::DefaultPosType::Left, 0.04f, 0},      {Slider::DefaultPosType::Left, 0.525f, 0.5f},
                 {Slider::DefaultPosType::Right, 0.96f, 1},     {Slider::DefaultPosType::Right, 0.475f, 0.5f}};
    for (const auto& c : cases) {
        EXPECT_NEAR(Slider::snapped(c.type, c.raw, 0.05f), c.place, 1e-5f) << c.raw;
        // The way back need not return the raw place, since a whole zone snaps to one value, but
        // snapping its result must give the same place again.
        EXPECT_NEAR(Slider::snapped(c.type, Slider::unsnapped(c.type, c.place, 0.05f), 0.05f), c.place, 1e-5f) << c.raw;
    }
    const Slider::Range range{0.5f, 2, 1}; // each half of the way has its own scale
    // With 0.5 as least, 2 as greatest and 1 as default, 0.75 is halfway up the lower half and 1.5
    // halfway up the upper one. 9 is beyond the range and stops at the end.
    for (const auto& [value, place] : {std::pair{0.75f, 0.25f}, {1.f, 0.5f}, {1.5f, 0.75f}, {9.f, 1.f}})
        EXPECT_NEAR(Slider::placeOf(Slider::DefaultPosType::Center, value, range), place, 1e-5f);
    EXPECT_FLOAT_EQ(Slider::valueAt(Slider::DefaultPosType::Center, 0.25f, range), 0.75f);
}

TEST(PhotoMask, IsWhiteOrBlack) {
    using PostFx::UI::Vignette;
    // The sign of the slider chooses the colour and its size the alpha: below zero is black, above
    // it white.
    EXPECT_EQ(Vignette::sld2fx_alpha(-0.5f), (Colour{0, 0, 0, 0.5f}));
    EXPECT_EQ(Vignette::sld2fx_alpha(0.5f), (Colour{1, 1, 1, 0.5f}));
    // On the way back a dark grey counts as black, so the alpha of 0.3 comes back negative.
    EXPECT_FLOAT_EQ(Vignette::fx2sld_alpha({0.2f, 0.2f, 0.2f, 0.3f}), -0.3f);
}

TEST(PhotoPicture, IsAsLargeAsTheDeviceCan) {
    // The scale counts pixels, not lengths: 8192 / 2400 is 3.413 per side, squared 11.65, cut down
    // to a tenth.
    EXPECT_FLOAT_EQ(CamRTMngr::maxResolutionScaleOf({1080, 2400}, 8192), 11.6f);
    // Here the device would allow 12.8 per side, about 163 in all, so the upper limit of 16
    // decides.
    EXPECT_FLOAT_EQ(CamRTMngr::maxResolutionScaleOf({720, 1280}, 16384), 16);
}

TEST_F(Page, PhotosHideWhoIsAroundTheCamera) {
    const Vector3 centre, hip{0, 0, 1};
    EXPECT_TRUE(Avatar::isSeen({0, 0, -10}, centre, hip, 0.1f)) << "far away";
    // The camera is 1.2 from the centre on the side of the hip, and at the same distance on the
    // other side the answer is the opposite. Distance from the centre alone can't decide it.
    EXPECT_FALSE(Avatar::isSeen({0.1f, 0, 1.2f}, centre, hip, 0.1f)) << "inside her";
    EXPECT_TRUE(Avatar::isSeen({0, 0, -1.2f}, centre, hip, 0.1f)) << "as far, but on the other side";
    EXPECT_FALSE(Avatar::isSeen(centre, centre, {0, 0, 0.5f}, 0.1f));

    auto* camera = Object::create("Eye")->add<Camera>();
    // The camera stays at the origin and looks along +z, so the second argument alone moves the
    // boss behind, close to or well in front of it.
    camera->setNearPlane(0.1f);
    EXPECT_TRUE(BossNode::calcIsCamInside(*camera, {0, 0, -3})) << "behind the camera";
    EXPECT_TRUE(BossNode::calcIsCamInside(*camera, {0, 0, 1}));
    EXPECT_FALSE(BossNode::calcIsCamInside(*camera, {0, 0, 4}));
}

TEST_F(Page, PhotosCoverWholeRowsOfBlocks) {
    struct Cover : PostFx::HipGlitch {
        Cover() { shader_ = shaderOf("cover"); }
    } cover;
    // Blocks of 16 pixels divide 720 by 1280 into 45 by 80.
    const auto blocks = cover.blocksOf({{100, 900}, {200, 700}}, {720, 1280});
    EXPECT_EQ(blocks.scale, (Vector2{45, 80})) << "16 pixels are more than a hundredth of the height";
    EXPECT_EQ(blocks.inOut, (Vector4{6, 57, 12, 42}));

    // Rows of one colour each: where something is covered, pixels of a block are alike and no longer the row's.
    const Vector2 screen = Screen::size();
    const Ref<RenderTexture> picture = new RenderTexture(int(screen.x), int(screen.y)),
                             covered = new RenderTexture(int(screen.x), int(screen.y));
    RenderTexture::setActive(picture);
    Paint::clear(false, true, {0, 1, 0, 1});
    RenderTexture::setActive(nullptr);
    // The band lies between 0.4 and 0.6 of the height, taken from the real screen size. The probes
    // at 0.9 and 0.1 are therefore outside it and the one at 0.5 inside.
    cover.pos0 = PostFx::HipGlitch::Position{{0, screen.y * 0.6f}, {0, screen.y * 0.4f}};
    cover.proc(*picture, *covered, 1);
    const Picture seen = covered->readBack();
    const auto greenAt = [&](float height) { return seen.at(5, int(screen.y * height))[1]; };
    EXPECT_EQ(greenAt(0.9f), 255);
    EXPECT_EQ(greenAt(0.1f), 255);
    EXPECT_LT(greenAt(0.5f), 240);
}

// With the pins where they stand at first no colour changes; turned by a third, red becomes green.
TEST_F(Page, PhotosHuesFollowTheirPins) {
    struct Hues : PostFx::HSModify {
        Hues() { shader_ = shaderOf("hues"); }
    } hues;
    const std::vector<Colour32> colours{{255, 0, 0}, {40, 200, 90}, {128, 128, 128}, {255, 255, 255}, {10, 20, 60}};
    const Ref<RenderTexture> picture = pictureOf(colours), changed = new RenderTexture(int(colours.size()), 1);
    hues.setParamAll({});
    EXPECT_FALSE(hues.Available()) << "nothing has changed yet";
    const float third = 1.f / 3;
    // Each of the three pins moves on by a third of the circle, so that pure red has to come out
    // as pure green.
    hues.setParamAll({{third, 1}, {2 * third, 1}, {1, 1}, {}});
    hues.proc(*picture, *changed, 1);
    EXPECT_GT(changed->readBack().at(0, 0)[1], 250);
    EXPECT_LT(changed->readBack().at(0, 0)[0], 5);
    hues.setParamMdl({});
    hues.proc(*picture, *changed, 1);
    // The count runs on over both calls: three maps for the first and one more after a single
    // setting went back.
    EXPECT_EQ(hues.DrawnMaps(), 4) << "only the one that has changed";
    hues.setParamAll({});
    hues.proc(*picture, *changed, 1);
    for (size_t i = 0; i < colours.size(); ++i) {
        const Picture seen = changed->readBack();
        // The colours pass through maps and shaders, so a difference of 3 in 255 is allowed.
        EXPECT_NEAR(seen.at(int(i), 0)[0], colours[i].r, 3) << i;
        EXPECT_NEAR(seen.at(int(i), 0)[1], colours[i].g, 3) << i;
        EXPECT_NEAR(seen.at(int(i), 0)[2], colours[i].b, 3) << i;
    }
}

// Only effects that change something run, and the picture ends where it began.
TEST_F(Page, PhotosEffectsEndInTheirTarget) {
    struct Light : PostFx::Brightness {
        Light() { shader_ = shaderOf("brightness"); }
    } first, second, third;
    for (Light* light : {&first, &third}) light->addBright = 0.2f;
    const Ref<RenderTexture> picture = pictureOf({{51, 51, 51}});
    // 51 is 0.2 of 255, and one effect adds 0.2 to make 102. The second effect keeps its default
    // and is passed over, so the result is 1.
    EXPECT_EQ(PostFx::Manager::run({&first, &second}, *picture, 1), 1);
    EXPECT_NEAR(picture->readBack().at(0, 0)[0], 102, 1);
    // Starting from the 102 left by the first run, two effects add 51 each. One run has an odd and
    // one an even number of effects, and both must leave their result in the picture itself.
    EXPECT_EQ(PostFx::Manager::run({&first, &second, &third}, *picture, 1), 2);
    EXPECT_NEAR(picture->readBack().at(0, 0)[0], 204, 1);
}

// While the view rests: eleven quick pictures, a large one, and then none, however long one looks.
TEST_F(Page, PhotosAreDrawnUntilTheyAreFinished) {
    const auto tree = TextForm::read("Eye\n    @Camera\n    @BattleSnapMode.CamRTMngr  enabled=false  camera_=.\n");
    Object* eye = [&] {
        // Lives only while the template is read, as the lambda ends before the object is used.
        const World::Building building;
        return TemplateReader(findAsset, nullptr).read(tree.toValue());
    }();
    auto* photo = eye->get<CamRTMngr>();
    auto* image = Object::createRect("image", canvas->transform())->add<::UI::UIRawImageEx>();
    // Runs frames and returns how many of them drew a photo, as a difference, because the counter
    // is never set back here.
    const auto drawn = [&](int frames) {
        const int before = photo->DrawnFrames();
        for (int i = 0; i < frames; ++i) {
            world.frame();
            Screen::capture(); // somebody looks
        }
        return photo->DrawnFrames() - before;
    };
    photo->setResolutionScale(4);
    photo->begin(image);
    EXPECT_EQ(drawn(30), 11);
    // A scale of 4 means four times the pixels, hence twice the width.
    EXPECT_EQ(photo->MainRT()->width(), Screen::width() * 2);
    EXPECT_TRUE(photo->IsRenderingFinished());
    // Any move of the camera starts the work afresh: the next picture is small again and counts as
    // unfinished.
    eye->transform()->translate({0, 0, 0.1f});
    EXPECT_EQ(drawn(1), 1);
    EXPECT_EQ(photo->MainRT()->width(), Screen::width());
    EXPECT_FALSE(photo->IsRenderingFinished());
    bool isThere = false;
    photo->beginFastHRRendering([&] { isThere = true; });
    drawn(3);
    EXPECT_TRUE(isThere);
    // Ending must give the camera back its own output, or it would go on drawing into the photo's
    // texture.
    photo->end();
    EXPECT_EQ(eye->get<Camera>()->target(), nullptr);
    EXPECT_EQ(drawn(3), 0) << "its hooks sleep";
}

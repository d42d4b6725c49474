/*
 * Tests picture widgets that share textures through one manager: joint loads, release, freeing
 * when the limit is reached, placeholders, and an animation that follows a widget's state. The
 * fixture supplies the picture files, builds widgets tied to its manager and waits for their loads
 * by running frames. A released picture can stay in memory unused, so the tests watch the
 * destruction of the texture itself and not just the state of the widget.
 */
#include "gfx/textures/ImageWithTexCluster.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/files/Bundle.h"
#include "engine/files/Template.h"
#include "engine/files/TextForm.h"
#include "engine/widgets/Image.h"
#include "gfx/textures/MergedImageTexObj.h"
#include "tests/assets/AssetWorld.h"
#include "ui/motion/LoadAnimOfImg.h"

using TexClusterForImage::HandlerState;
using TexClusterForImage::ImageWithTexCluster;

namespace {

struct Face : AssetWorld::Brought {
    explicit Face(int number)
        : Brought("bundles/chr3_pictures/face" + std::to_string(number) + ".svg",
                  R"(<svg xmlns="http://www.w3.org/2000/svg" width="512" height="512"/>)") {}
};
// They live at namespace scope so that the pictures are there before a fixture calls begin().
const Face faces[] = {Face(0), Face(1), Face(2), Face(3), Face(4), Face(5), Face(6), Face(7), Face(8), Face(9)};

class WidgetPictures : public AssetWorld {
protected:
    WidgetPictures() { begin(); }
    // Builds the widget in the order its parts need each other: the components it draws with come
    // first, then the reference to the inner one, and the manager last, before anything is loaded.
    ImageWithTexCluster* widget() {
        auto* object = engine::Object::createRect("widget");
        object->add<engine::RawImage>();
        auto* inner = object->add<MergedTex::MergedImageTexObj>();
        auto* image = object->add<ImageWithTexCluster>();
        // Visits the fields of the component and fills in just image_. The name is compared as a
        // string_view, because comparing the char pointers would compare addresses.
        struct Setter : engine::Fields {
            engine::Target* target;
            void field(const char* name, void* value, const engine::FieldType& type,
                       const engine::FieldNote&) override {
                if (std::string_view(name) == "image_") type.refer(value, target);
            }
        } setter;
        setter.target = inner;
        image->fields(setter);
        image->setup(&manager);
        return image;
    }
    // Each call makes a new widget, which keeps its picture in use until forceRelease is called on
    // it.
    ImageWithTexCluster* show(const std::string& picture) {
        auto* image = widget();
        image->load(picture, "chr3_pictures");
        EXPECT_TRUE(framesUntil([&] { return image->CurrentState() == HandlerState::Complete; }));
        return image;
    }
    // Without a reference that would keep it.
    static std::shared_ptr<bool> isFreed(const ImageWithTexCluster* image) {
        // The subscription holds its own share of the flag, so the flag is still valid if the
        // texture goes after the caller has let go of it.
        const auto freed = std::make_shared<bool>(false);
        engine::onDestroyed(*image->RawImage()->texture()).subscribe([freed](engine::Unit) { *freed = true; });
        return freed;
    }
    // A picture of 512 x 512 counts as 262144, and eight of them make exactly 2097152. The ninth
    // is the first that doesn't fit.
    TexClusterForImage::ManagerRoot manager{2'097'152}; // eight pictures
};

}

TEST_F(WidgetPictures, ShareLoadsAndGoWhenThereIsNoRoom) {
    auto *one = widget(), *other = widget();
    // Called for its effect alone: requests made before this point must not count in the single
    // one expected below.
    requests();
    one->load("face0", "chr3_pictures");
    other->load("face0", "chr3_pictures");
    EXPECT_TRUE(framesUntil([&] { return other->CurrentState() == HandlerState::Complete; }));
    EXPECT_EQ(requests().size(), 1u);
    EXPECT_EQ(one->RawImage()->texture(), other->RawImage()->texture());
    EXPECT_EQ(one->RawImage()->colour().a, 1);
    // Watched while both widgets hold face0. The release by the first empties that widget only,
    // since the other still uses the texture.
    const auto first = isFreed(one);
    one->forceRelease();
    EXPECT_EQ(one->RawImage()->texture(), nullptr);
    EXPECT_EQ(one->RawImage()->colour().a, 0);

    // Seven more pictures beside face0 reach the limit without passing it, so nothing has to go
    // even though all are unused in the end.
    for (int i = 1; i < 8; i++) show("face" + std::to_string(i))->forceRelease();
    other->forceRelease();
    EXPECT_FALSE(*first); // there is room for it
    one->load("face0", "chr3_pictures");
    EXPECT_EQ(one->CurrentState(), HandlerState::Complete); // within the call
    one->forceRelease();
    // face1 is in use again from here on, while face0 was the last to be released. So face8 has to
    // push out one that has been unused for longer, and unloadUnused then takes face0 but not
    // face1.
    const auto shown = isFreed(show("face1"));
    show("face8");
    EXPECT_FALSE(*first);
    manager.unloadUnused();
    EXPECT_TRUE(*first);
    EXPECT_FALSE(*shown);
}

TEST_F(WidgetPictures, FreeTheOldestUnusedOne) {
    const auto oldest = isFreed(show("face0"));
    // There is only one widget so far, so this finds the one that shows face0. The later ones keep
    // their pictures, which leaves face0 as the only one that can go when face8 comes.
    engine::Object::findFirst<ImageWithTexCluster>()->forceRelease();
    for (int i = 1; i < 8; i++) show("face" + std::to_string(i));
    EXPECT_FALSE(*oldest);
    show("face8");
    EXPECT_TRUE(*oldest);
}

TEST_F(WidgetPictures, HaveAPlaceholderWhereTheirBundleLacksThem) {
    // No face has this name. The load still completes, and the texture carries the name that was
    // asked for.
    auto* image = show("nobody");
    ASSERT_TRUE(image->RawImage()->texture());
    EXPECT_EQ(image->RawImage()->texture()->name(), "nobody");
    image->load("face1", "chr3_pictures"); // and lets go while it loads
    image->forceRelease();
    // Gives the abandoned load time to finish. Its result must not bring the widget back out of
    // NoImage.
    engine::World::Instance().frames(30);
    EXPECT_EQ(image->CurrentState(), HandlerState::NoImage);
    EXPECT_EQ(image->TexKey(), 0u);
    EXPECT_EQ(ImageWithTexCluster::calcKey("a", "") >> 32, 0u);
    image->load("face1", "chr3_pictures");
    // Disposed of while a load is under way. There is no check after it: the test passes if
    // neither the frames nor the late release fail.
    manager.Dispose(); // the widget outlives it
    engine::World::Instance().frames(30);
    image->forceRelease();
}

TEST_F(WidgetPictures, CountAsLoadingForAMoment) {
    ImageWithTexCluster* image = show("face0");
    const auto tree = engine::TextForm::read("Effect\n"
                                             "    @Animator  controller={line = \"Loading*; IsLoaded?: Loaded*\"}\n"
                                             "    @Common.UI.LoadAnimOfImg  animator_=.\n")
                          .toValue();
    auto fault = [](auto& place, auto& what) { ADD_FAILURE() << place << ": " << what; };
    engine::Object* effect = engine::TemplateReader(engine::findAsset, fault).read(tree);
    auto* anim = effect->get<Common::UI::LoadAnimOfImg>();
    const engine::FieldPath field = engine::findField(*anim, "image_");
    field.type->refer(field.value, image);
    const auto frames = [](int count) {
        while (count-- > 0) engine::World::Instance().frame();
    };
    const auto isLoaded = [&] { return effect->get<engine::Animator>()->flag("IsLoaded"); };

    // The picture was complete before the effect existed, yet the flag is still down after 9
    // frames and up after 18. The least time spent as loading thus lies between 0.15 and 0.3
    // seconds.
    frames(9); // a sixth of a second
    EXPECT_FALSE(isLoaded());
    frames(9);
    EXPECT_TRUE(isLoaded());
    image->load("face1", "chr3_pictures");
    frames(1);
    EXPECT_FALSE(isLoaded()) << "the next one as well";
    ASSERT_TRUE(framesUntil([&] { return image->CurrentState() == HandlerState::Complete; }));
    frames(14);
    EXPECT_TRUE(isLoaded());
    image->forceRelease();
    frames(2);
    EXPECT_FALSE(isLoaded());
}

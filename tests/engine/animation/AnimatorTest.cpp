/*
 * Runs animators on real objects and checks what their clips write into nodes, renderers and
 * component fields, which operations their events call, and how they take being stopped, switched
 * off or destroyed. MovingPanel is the component written to and called; the fixture puts it beside
 * an Animator whose controller comes from a short line. world.frame() moves everything by 1/60 s,
 * while update() moves one animator by hand, so a clip of the usual 0.2 s takes 12 frames. Assets
 * handed to keep() are destroyed after each test.
 */
#include "engine/animation/Animator.h"
#include "base/Json.h"
#include "base/MsgPack.h"
#include "engine/Object.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/animation/ClipList.h"
#include "engine/animation/ClipPlayback.h"
#include "engine/animation/ControllerLine.h"
#include "engine/animation/StateEvents.h"
#include "engine/drawing/Renderer.h"
#include "engine/files/Bundle.h"
#include "engine/files/BundleFile.h"
#include "tests/Errors.h"
#include <cmath>
#include <gtest/gtest.h>

using namespace engine;

namespace {

// The names below let an event write its argument as Angry as well as 1.
enum class Mood { Calm, Angry };
ENUM_NAMES(Mood, {"Calm", 0}, {"Angry", 1})

// What a page has beside an animator: fields that clips write and operations that they call.
struct MovingPanel : Component, LooksAt {
    // Starts at a value that neither end of a fade has, so a field not yet written can be told
    // from one set to 0 or 1.
    float alpha_ = 0.5f;
    bool visible4Anim_ = false;
    Mood mood_ = Mood::Calm;
    Colour tint_ = Colour::white();
    Ref<TextAsset> note_;
    int applied = 0;
    std::string told;
    // Runs inside an operation, which lets a test start a state, throw or destroy the object in
    // the middle of the animator's calls.
    std::function<void()> onCall;
    std::function<void()> onLook;

    void shown() { call("shown"); }
    void hidden(int code) { call("hidden" + std::to_string(code)); }
    void feel(Mood mood) { call(mood == Mood::Angry ? "angry" : "calm"); }
    // Writes the call down before it runs onCall, so the call is on record even when the handler
    // throws.
    void call(const std::string& what) {
        told += (told.empty() ? "" : " ") + what;
        if (onCall) onCall();
    }
    // Empties the record as well, so each check sees what was called since the last one.
    std::string take() { return std::exchange(told, {}); }
    void animatorLookAt(int) override {
        if (onLook) onLook();
    }
    void animationApplied() override { ++applied; }
    // Clips and events find a member by the text given here, which has to match the field of a
    // track or the operation of an event.
    void fields(Fields& f) override {
        f("alpha_", alpha_);
        f("visible4Anim_", visible4Anim_);
        f("mood_", mood_);
        f("tint_", tint_);
        f("note_", note_);
        f.operation<&MovingPanel::shown>("shown", this);
        f.operation<&MovingPanel::hidden>("hidden", this);
        f.operation<&MovingPanel::feel>("feel", this);
    }
};

struct AnimatorTest : testing::Test {
    World world;
    std::vector<Ref<Target>> kept;

    // Runs before the members of the fixture go, so the world still stands while the assets are
    // destroyed.
    void TearDown() override {
        for (const auto& asset : kept) destroyNow(asset.get());
    }

    // The component named here is the one that fields in the line, such as alpha_=0>1, are written
    // to.
    AnimatorController* controller(std::string_view line, float length = 0.2f) {
        return keep(new AnimatorController(std::make_shared<ControllerData>(
            controllerFromLine(line, {.component = "MovingPanel", .length = length}))));
    }
    template <class T>
    T* keep(T* asset) {
        kept.push_back(asset);
        return asset;
    }
    Animator* make(std::string_view line, float length = 0.2f) {
        Object* object = Object::create("MovingPanel");
        object->add<MovingPanel>();
        Animator* animator = object->add<Animator>();
        animator->setController(controller(line, length));
        return animator;
    }
    static bool isIn(Animator* animator, NameId state) { return animator->current().is(state); }
};

}

TEST_F(AnimatorTest, fadesAPanelInAndOut) {
    Animator* animator = make("Panel; FadeIn(shown)[alpha_=0>1]; FadeOut(hidden=7)[alpha_=1>0]");
    MovingPanel* panel = animator->get<MovingPanel>();
    world.frame();
    EXPECT_TRUE(isIn(animator, "Hidden"));
    EXPECT_EQ(panel->alpha_, 0.5f); // nothing has written it yet
    animator->setFlag("Visible", true);
    EXPECT_TRUE(isIn(animator, "FadeIn")); // in the same frame
    EXPECT_EQ(animator->current().time, 0);
    world.frames(6);
    EXPECT_NEAR(panel->alpha_, 0.5f, 1e-5);
    // Half of the fade gives 0.5, which is also what alpha_ began with, so it is this count that
    // shows the clip at work. The frame spent in Hidden is missing from it, since that state
    // writes nothing.
    EXPECT_EQ(panel->applied, 6);
    EXPECT_EQ(panel->take(), "");
    // The twelfth frame reaches the end of the clip, writes its last value, calls the event and
    // moves on to Idle.
    world.frames(6);
    EXPECT_EQ(panel->take(), "shown");
    EXPECT_TRUE(isIn(animator, "Idle"));
    EXPECT_EQ(panel->alpha_, 1); // Idle leaves it as it is
    animator->setFlag("Visible", false);
    world.frames(20);
    EXPECT_EQ(panel->take(), "hidden7");
    EXPECT_TRUE(isIn(animator, "Hidden"));
    EXPECT_EQ(panel->alpha_, 0);
}

// Switching the object off ends the running machine in both rounds. keepState decides whether
// state and flags are there again afterwards; speed stays either way.
TEST_F(AnimatorTest, forgetsWhileItsObjectIsInactive) {
    for (const bool keep : {false, true}) {
        Animator* animator = make("Panel");
        animator->keepState = keep;
        animator->setFlag("Visible", true);
        animator->speed = 2;
        world.frames(30);
        EXPECT_TRUE(isIn(animator, "Idle"));
        animator->stop(); // forgets also while it is disabled
        animator->object()->setActive(false);
        EXPECT_FALSE(animator->isInitialized());
        animator->object()->setActive(true);
        EXPECT_TRUE(animator->isInitialized());
        EXPECT_TRUE(isIn(animator, keep ? "Idle" : "Hidden"));
        EXPECT_EQ(animator->flag("Visible"), keep);
        EXPECT_EQ(animator->speed, 2);

        // What is set meanwhile counts from the activation on.
        animator->object()->setActive(false);
        animator->setFlag("Visible", true);
        animator->play("Idle");
        animator->object()->setActive(true);
        EXPECT_TRUE(isIn(animator, "Idle"));
    }
}

// stop() takes the animator out of the world's frames, but update() still moves it, with speed
// applied. Time counts in lengths of the clip, so 1 s of 2 s reads as 0.5.
TEST_F(AnimatorTest, isSteppedByHand) {
    Animator* animator = make("0 > end; 1(shown) > end", 2);
    ASSERT_TRUE(animator->stateEvents());
    std::string entered;
    animator->stateEvents()->entry.subscribe([&](const StateEvent& event) {
        if (event.state.is("end")) entered += "end ";
    });
    animator->stop();
    world.frames(200);
    EXPECT_TRUE(isIn(animator, "0"));
    EXPECT_EQ(animator->current().time, 0);

    animator->play("1", -1, 0);
    animator->update(1);
    EXPECT_NEAR(animator->current().time, 0.5, 1e-6);
    animator->speed = 0;
    animator->update(100);
    EXPECT_NEAR(animator->current().time, 0.5, 1e-6);
    animator->speed = 10000;
    animator->object()->setActive(false);
    animator->update(1);
    EXPECT_EQ(entered, ""); // nothing happens there
    animator->object()->setActive(true);
    animator->play("1", -1, 0);
    // 1/60 s at speed 10000 is about 167 s, so this one call runs through state 1 and its event
    // into end.
    animator->update(1 / 60.f);
    EXPECT_EQ(entered, "end ");
    EXPECT_EQ(animator->get<MovingPanel>()->take(), "shown");
    // Callers have to check for null: a controller without a state called end, as here, has no
    // events to give.
    EXPECT_FALSE(make("0; 1")->stateEvents()); // else somebody would wait for a state that never comes
}

// Both events of A lie at its end, so the twelfth frame has two calls to make and the handler acts
// between them.
TEST_F(AnimatorTest, survivesWhatHandlersDo) {
    Animator* animator = make("A(shown, hidden=1) > B(shown)");
    MovingPanel* panel = animator->get<MovingPanel>();

    // One that starts another state.
    panel->onCall = [&] {
        panel->onCall = nullptr;
        animator->play("A", -1, 0);
    };
    world.frames(12);
    // The second call was already due when the handler started A again, so it still comes. The new
    // start wins over the change to B.
    EXPECT_EQ(panel->take(), "shown hidden1");
    EXPECT_TRUE(isIn(animator, "A"));

    // One that fails: the next is called all the same.
    panel->onCall = [&] {
        panel->onCall = nullptr;
        throw std::runtime_error("a broken handler");
    };
    expectError("a broken handler");
    // The exception ends as a reported error and does not come out of world.frames().
    world.frames(12);
    EXPECT_EQ(panel->take(), "shown hidden1");

    // One that destroys its object at once: nothing follows.
    Ref<Animator> gone = animator;
    panel->onCall = [object = animator->object()] { destroyNow(object); };
    int calls = 0;
    panel->onCall = [&calls, object = animator->object()] {
        ++calls;
        destroyNow(object);
    };
    animator->play("A", -1, 0);
    // Long enough for the events of A and B, yet the first call has to be the last.
    world.frames(30);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(gone);
}

TEST_F(AnimatorTest, writesNodesSwitchesAndFields) {
    ClipData clip{.name = "all", .length = 1};
    // A path leads down from the animator's object by the names of children; without one the
    // object itself is meant. A whole vector takes one curve for each part, while scale.y or
    // tint_.g writes one part and leaves the others. An infinite slope makes a step, so the value
    // holds until the key at 0.5. The last two tracks find no node or no field and must not
    // disturb the rest.
    clip.tracks = {
        {.path = "arm/hand",
         .field = "position",
         .parts = {Curve::linear(0, 0, 1, 4), Curve::constant(1), Curve::constant(2)}},
        {.path = "arm/hand",
         .field = "rotation",
         .parts = {Curve::constant(0), Curve::linear(0, 0, 1, 90), Curve::constant(0)}},
        {.path = "arm", .field = "scale.y", .parts = {Curve::constant(3)}},
        {.path = "arm/hand", .field = "active", .parts = {Curve({{0, 1, 0, INFINITY}, {0.5f, 0}})}},
        {.path = "arm", .component = "MovingPanel", .field = "enabled", .parts = {Curve::constant(0)}},
        {.component = "MovingPanel", .field = "mood_", .parts = {Curve({{0, 0, 0, INFINITY}, {0.5f, 1}})}},
        {.component = "MovingPanel", .field = "tint_.g", .parts = {Curve::linear(0, 1, 1, 0)}},
        {.path = "plate", .field = "anchoredPosition", .parts = {Curve::constant(5), Curve::constant(6)}},
        {.path = "nowhere", .field = "position", .parts = {Curve::constant(5), Curve::constant(6), Curve::constant(6)}},
        {.component = "MovingPanel", .field = "no such field", .parts = {Curve::constant(5)}},
    };
    auto data = std::make_shared<ControllerData>();
    data->addClip(clip);
    data->layers = {{.name = "Base Layer", .states = {{.name = "all", .motion = {{{0}}}}}}};

    Object* root = Object::create("root");
    MovingPanel* panel = root->add<MovingPanel>();
    Object* arm = Object::create("arm", root->transform());
    MovingPanel* other = arm->add<MovingPanel>();
    Object* hand = Object::create("hand", arm->transform());
    Object* plate = Object::createRect("plate", root->transform());
    Animator* animator = root->add<Animator>();
    animator->setController(keep(new AnimatorController(data)));

    // A quarter of the clip: x is 1 of 4, the angle 22.5 of 90, green has gone from 1 to 0.75, and
    // the steps still hold their first key.
    animator->update(0.25f);
    EXPECT_EQ(hand->transform()->localPosition(), Vector3(1, 1, 2));
    EXPECT_NEAR(hand->transform()->localAngles().y, 22.5f, 0.01f);
    EXPECT_EQ(arm->transform()->localScale(), Vector3(1, 3, 1));
    EXPECT_TRUE(hand->isActive());
    // The path of the track picks the panel on arm, though the root has a component of the same
    // type.
    EXPECT_FALSE(other->isEnabled());
    EXPECT_EQ(panel->mood_, Mood::Calm);
    EXPECT_EQ(panel->tint_, (Colour{1, 0.75f, 1, 1}));
    EXPECT_EQ(plate->rect()->anchoredPosition(), Vector2(5, 6));
    // Now at 0.75 s, past the steps at 0.5.
    animator->update(0.5f);
    EXPECT_FALSE(hand->isActive());
    EXPECT_EQ(panel->mood_, Mood::Angry);
}

// The sword is missing when the clip begins, so the animator has to look for it again later. It
// also has to let go of a destroyed node, or the second sword would get nothing.
TEST_F(AnimatorTest, findsNodesThatComeLater) {
    auto data = std::make_shared<ControllerData>();
    data->addClip({.name = "hold",
                   .length = 1,
                   .tracks = {{.path = "hand/sword",
                               .field = "position",
                               .parts = {Curve::constant(5), Curve::constant(0), Curve::constant(0)}}}});
    data->layers = {{.name = "Base Layer", .states = {{.name = "hold", .motion = {{{0}}}}}}};
    Object* root = Object::create("root");
    Object* hand = Object::create("hand", root->transform());
    root->add<Animator>()->setController(keep(new AnimatorController(data)));
    world.frames(40);
    for (int i = 0; i < 2; ++i) {
        Object* sword = Object::create("sword", hand->transform());
        // For the second sword more than 60 frames have passed and the clip of 1 s is over; its
        // end is held and still written.
        world.frames(20);
        EXPECT_EQ(sword->transform()->localPosition().x, 5) << "sword " << i;
        destroyNow(sword);
        world.frame();
    }
}

TEST_F(AnimatorTest, writesWhatRenderersShow) {
    Ref<Mesh> mesh = new Mesh(*Mesh::quad());
    // The clip goes by these names, the renderer by their places, so smile is weight 1.
    mesh->blendShapes = {{"frown", {}, {}}, {"smile", {}, {}}};
    Object* face = Object::create("face");
    auto* skin = face->add<SkinnedMeshRenderer>();
    skin->setSharedMesh(mesh);
    Ref<Material> shared = Material::named("Engine/Texture");
    skin->setSharedMaterial(shared);
    const auto track = [](const char* field, float value) {
        return ClipTrack{.component = "SkinnedMeshRenderer", .field = field, .parts = {Curve::constant(value)}};
    };
    auto data = std::make_shared<ControllerData>();
    data->addClip(
        {.name = "smile",
         .length = 1,
         .tracks = {track("blendShape.smile", 80), track("blendShape.none", 5), track("material._Color.g", 0.25f)}});
    data->layers = {{.name = "Base Layer", .states = {{.name = "smile", .motion = {{{0}}}}}}};
    Animator* animator = face->add<Animator>();
    animator->setController(keep(new AnimatorController(data)));
    animator->update(0.5f);
    EXPECT_EQ(skin->blendShapeWeight(1), 80);
    EXPECT_EQ(skin->blendShapeWeight(0), 0);
    // This is no longer the material set above: the renderer has got one of its own for the colour
    // to be written into.
    EXPECT_EQ(skin->sharedMaterial()->colour(), (Colour{1, 0.25f, 1, 1}));
    EXPECT_EQ(shared->colour(), Colour::white()); // others show it as it was
}

TEST_F(AnimatorTest, laysLayersOverEachOther) {
    const auto holds = [](const char* name, const char* path, float x) {
        return ClipData{.name = name,
                        .length = 1,
                        .tracks = {{.path = path,
                                    .field = "position",
                                    .parts = {Curve::constant(x), Curve::constant(0), Curve::constant(0)}}}};
    };
    auto data = std::make_shared<ControllerData>();
    const int body = data->addClip(holds("body", "a/b", 10)), face = data->addClip(holds("face", "a/b", 20));
    // Three layers aim at the same node. The second rests in a state without motion, and the mask
    // of the third leaves out a/b, so its 20 does not show.
    data->layers = {
        {.name = "Base Layer", .states = {{.name = "body", .motion = {{{body}}}}}},
        {.name = "face", .states = {{.name = "empty"}, {.name = "face", .motion = {{{face}}}}}, .weight = 0},
        {.name = "masked", .states = {{.name = "face2", .motion = {{{face}}}}}, .mask = {"other"}}};
    Object* root = Object::create("root");
    Object* b = Object::create("b", Object::create("a", root->transform())->transform());
    Animator* animator = root->add<Animator>();
    animator->setController(keep(new AnimatorController(data)));
    // A step of 0 s writes the pose anew without moving the clips, so the difference between calls
    // comes from the weights and the state played.
    const auto x = [&](float base, float over) {
        animator->setLayerWeight(0, base);
        animator->setLayerWeight(1, over);
        animator->update(0);
        return b->transform()->localPosition().x;
    };
    EXPECT_EQ(x(1, 0), 10);
    EXPECT_EQ(x(1, 1), 10); // its state writes nothing
    animator->play("face");
    EXPECT_EQ(x(1, 0), 10);
    // The upper layer is laid over the lower one by its weight: 10 * 0.5 + 20 * 0.5 = 15.
    EXPECT_EQ(x(0, 0.5f), 15); // the first layer counts fully, whatever its weight
    EXPECT_EQ(x(0, 1), 20);
}

TEST_F(AnimatorTest, takesOtherClipsInPlaceOfTheControllersOwn) {
    AnimatorController* base = controller("A; B", 1);
    auto* overrides = keep(new AnimatorOverrides(*base));
    Animator* animator = make("A");
    animator->setController(overrides);
    animator->update(0.5f);
    // A copy with one entry for each clip of the base. Changes to it take effect with apply().
    auto list = overrides->overrides();
    ASSERT_EQ(list.size(), 2u);
    EXPECT_EQ(list[1].clip->name, "B");
    list[0].replacement = std::make_shared<ClipData>(ClipData{.name = "run", .length = 4});
    overrides->apply(list);
    EXPECT_EQ(animator->current().length, 4);
    // The position counts in lengths, so half of A becomes half of run, which is 2 s into its 4 s.
    EXPECT_NEAR(animator->current().time, 0.5, 1e-6); // goes on
    EXPECT_EQ(animator->clips()[0].clip->name, "run");
    // An entry without a replacement brings the base's own clip back.
    overrides->apply({{list[0].clip, nullptr}});
    EXPECT_EQ(animator->clips()[0].clip->name, "A");
}

TEST_F(AnimatorTest, runsOnUnscaledTimeWhereItIsTold) {
    Animator *slow = make("A", 1), *wide = make("A", 1);
    wide->unscaledTime = true;
    Time::setTimeScale(0.0001f);
    world.frames(30);
    // 30 frames are 0.5 s of unscaled time, but 0.00005 s at this scale.
    EXPECT_LT(slow->current().time, 0.001);
    EXPECT_NEAR(wide->current().time, 0.5, 1e-4);
}

TEST_F(AnimatorTest, turnsTheHeadToATarget) {
    ControllerData data = controllerFromLine("Idle*");
    data.layers[0].lookAt = true;
    Object* root = Object::create("root");
    Object* head = Object::create("Head_node", root->transform());
    std::map<std::string, std::string> bones;
    // Gives each required bone the name of a node. The head's is the one node that exists here,
    // and that is enough: a skeleton asks for the name, as the missing Head at the end shows.
    for (const auto& bone : Skeleton::humanBones())
        if (bone.required) bones[bone.name] = std::string(bone.name) + "_node";
    MovingPanel* panel = root->add<MovingPanel>();
    Animator* animator = root->add<Animator>();
    animator->setController(keep(new AnimatorController(std::make_shared<ControllerData>(data))));
    animator->setSkeleton(keep(new Skeleton(*root, bones)));
    struct Case {
        Vector3 target;
        float weight, clamp, yaw;
    };
    // With the target almost straight behind, a clamp of 1 stops the head at 90 degrees and one of
    // 0.5 at 135. The small x settles that it turns to the right. Half the weight gives half of
    // the 45 degrees.
    for (const Case& c : {Case{{1, 0, 1}, 1, 1, 45},
                          {{1, 0, 1}, 0.5f, 1, 22.5f},
                          {{0.001f, 0, -1}, 1, 1, 90},
                          {{0.001f, 0, -1}, 1, 0.5f, 135},
                          {{1, 0, 0}, 0, 1, 0}}) {
        // The animator asks during its frame, so weight and target are set from there. The lambda
        // holds c by reference, so it has to be replaced before a frame runs after this round, as
        // each loop and the end of the test do.
        panel->onLook = [&] {
            animator->setLookAtWeight(c.weight, 0, 1, 0, c.clamp);
            animator->setLookAtPosition(c.target);
        };
        world.frame();
        const float yaw = head->transform()->localAngles().y;
        EXPECT_NEAR(yaw, c.yaw, 1.5f) << c.target.x << ", " << c.target.z;
    }
    // It follows a target all around without tilting, and is itself again when nobody looks.
    for (int i = 0; i < 200; ++i) {
        panel->onLook = [&] {
            animator->setLookAtWeight(1, 0, 1, 0, 1);
            animator->setLookAtPosition({std::sin(i * 0.1f), std::cos(i * 0.1f), 2});
        };
        world.frame();
    }
    // The target circles 2 ahead and 1 off the middle, about three times. Looking at its highest
    // point tilts the head by some 27 degrees and leaves about 0.89 here, so less than 0.8 would
    // mean that roll has piled up.
    EXPECT_GT(head->transform()->up().y, 0.8f);
    // Nobody sets a weight in the next frame, and the one from the frame before must not linger.
    panel->onLook = nullptr;
    world.frame();
    EXPECT_EQ(head->transform()->localRotation(), Quaternion());
    bones.erase("Head");
    EXPECT_THROW(Skeleton(*root, bones), std::invalid_argument);
}

TEST_F(AnimatorTest, playsASingleClipOverItsStates) {
    // State A has no tracks, so what alpha_ shows comes from the playback.
    Animator* animator = make("A", 1);
    MovingPanel* panel = animator->get<MovingPanel>();
    auto* clip = keep(new AnimationClip(std::make_shared<ClipData>(
        ClipData{.name = "single",
                 .length = 0.5f,
                 .tracks = {{.component = "MovingPanel", .field = "alpha_", .parts = {Curve::linear(0, 0, 0.5f, 1)}}},
                 .events = {{0.5f, "shown", {}}}})));
    ClipPlayback playback(*animator, *clip);
    // Writes the pose at 0 without letting time pass.
    playback.evaluate();
    EXPECT_EQ(panel->alpha_, 0);
    world.frames(15);
    EXPECT_NEAR(panel->alpha_, 0.5f, 1e-4);
    playback.pause();
    world.frames(15);
    EXPECT_NEAR(playback.time(), 0.25, 1e-4);
    EXPECT_FALSE(playback.isPlaying());
    playback.play();
    // With the 15 frames before the pause this makes 0.5 s, the whole clip, so the event at its
    // end is due and the playback is done.
    world.frames(15);
    EXPECT_TRUE(playback.isDone());
    EXPECT_EQ(panel->take(), "shown");
    playback.setTime(0);
    EXPECT_FALSE(playback.isDone());
    playback.destroy();
    // A value outside the curve: it would be overwritten in the next frame if the playback still
    // wrote.
    panel->alpha_ = 9;
    world.frame();
    EXPECT_EQ(panel->alpha_, 9);
}

TEST_F(AnimatorTest, playsAListOfClips) {
    // The curve runs from 0 to 1 in 1 s, so alpha_ shows the position in the clip.
    const auto clip = [&](const char* name, bool loop) {
        return keep(new AnimationClip(std::make_shared<ClipData>(ClipData{
            .name = name,
            .length = 1,
            .loop = loop,
            .tracks = {{.component = "MovingPanel", .field = "alpha_", .parts = {Curve::linear(0, 0, 1, 1)}}}})));
    };
    Object* object = Object::create("list");
    MovingPanel* panel = object->add<MovingPanel>();
    ClipList* list = object->add<ClipList>();
    AnimationClip* walk = clip("walk", false);
    list->add(*walk).events.push_back({1, "hidden", 3});
    list->add(*clip("turn", false), ClipList::Wrap::PingPong);
    // Hold goes before the clip's own loop: after 1.5 s a loop would show 0.5, this shows 1 and
    // still counts as playing.
    list->add(*clip("hold", true), ClipList::Wrap::Hold);
    EXPECT_FALSE(list->play("fly"));
    EXPECT_EQ(list->find("fly"), nullptr);
    EXPECT_EQ(list->defaultClip()->name(), "walk");
    EXPECT_TRUE(list->play());
    world.frames(30);
    EXPECT_NEAR(panel->alpha_, 0.5f, 1e-4);
    // 61 frames in all, one more than the clip needs, so rounding can't leave it just short of its
    // end.
    world.frames(31);
    EXPECT_FALSE(list->isPlaying());
    EXPECT_EQ(panel->take(), "hidden3");
    EXPECT_TRUE(walk->data()->events.empty()); // others who play the clip hear nothing of it
    list->play("turn");
    // 1.5 s there and back: 1 s forward to 1, then 0.5 s back to 0.5.
    world.frames(90);
    EXPECT_NEAR(panel->alpha_, 0.5f, 1e-4);
    EXPECT_TRUE(list->isPlaying("turn"));
    list->play("hold");
    world.frames(90);
    EXPECT_EQ(panel->alpha_, 1);
    EXPECT_TRUE(list->isPlaying("hold"));
    object->setActive(false);
    object->setActive(true);
    // The default clip begins again, not hold, which played last.
    EXPECT_TRUE(list->isPlaying("walk")); // begins by itself
}

TEST_F(AnimatorTest, callsWithNamesOfEnumerations) {
    Animator* animator = make("A(feel=Angry); B(feel=0)");
    // One frame more than the 12 that A takes, so its event at the end has been called.
    world.frames(13);
    EXPECT_EQ(animator->get<MovingPanel>()->take(), "angry");
    animator->play("B");
    world.frames(13);
    EXPECT_EQ(animator->get<MovingPanel>()->take(), "calm");
}

TEST_F(AnimatorTest, comesOutOfBundles) {
    // Turns readable JSON into the MsgPack bytes that these entries of a bundle hold.
    const auto packed = [](const char* json) { return MsgPack::JsonTablePacker::Pack(base::readJson(json)); };
    const base::Bytes clip = packed(R"({"name": "wave", "length": 2, "tracks": [
        {"component": "MovingPanel", "field": "note_", "assets": [[0, "sun.txt"], [1, "moon.txt"]]}]})");
    const base::Bytes sun = {'s'}, moon = {'m'}, broken = packed(R"({"line": "A ("})");
    // The state goes by the clip's own name, wave, while the list of clips names the entry in the
    // bundle, wave.anim.
    const base::Bytes controller =
        packed(R"({"layers": [{"states": [{"name": "Wave", "clip": "wave"}]}], "clips": ["wave.anim"]})");
    Ref<Bundle> bundle = Bundle::open(BundleFile::write("motion", {{"broken.controller", "controller", broken},
                                                                   {"hand.controller", "controller", controller},
                                                                   {"moon.txt", "text", moon},
                                                                   {"sun.txt", "text", sun},
                                                                   {"wave.anim", "clip", clip}}));
    Animator* animator = make("A");
    Ref<AnimatorController> loaded = bundle->load<AnimatorController>("hand.controller");
    ASSERT_TRUE(loaded);
    animator->setController(loaded);
    EXPECT_EQ(animator->current().length, 2);
    // At 0.5 s the key at 0 still holds, since two references can't be blended. The next update
    // lands on 1 s exactly, and that is enough for the second key.
    animator->update(0.5f);
    EXPECT_EQ(animator->get<MovingPanel>()->note_->text(), "s"); // references step
    animator->update(0.5f);
    EXPECT_EQ(animator->get<MovingPanel>()->note_->text(), "m");
    expectError("bracket");
    // The line in this entry has an open bracket. Loading reports that and gives nothing instead
    // of throwing.
    EXPECT_FALSE(bundle->load<AnimatorController>("broken.controller"));
    // Closing with true takes the loaded assets along, so the Ref turns empty and the animator is
    // left without a controller.
    bundle->close(true);
    EXPECT_FALSE(loaded);
    EXPECT_EQ(animator->current().name, 0); // none, and nobody waits
}

#include "base/Value.h"
#include "core/animation/AnimationCallback.h"
#include "core/animation/AnimationClipPlayer.h"
#include "core/animation/AnimationOperator.h"
#include "core/animation/AnimatorExtension.h"
#include "core/animation/AnimatorStopper.h"
#include "engine/Operations.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/animation/ClipList.h"
#include "engine/animation/ControllerLine.h"
#include "engine/drawing/ParticleSystem.h"
#include "sound/Sound4Anim.h"
#include "tests/Errors.h"
#include <gtest/gtest.h>

using namespace Anim;
using engine::Animator;
using engine::Object;

namespace {

struct Animation : testing::Test {
    // States of two seconds each.
    Animator* animator(Object& object, const char* states) {
        auto data = std::make_shared<engine::ControllerData>(engine::controllerFromLine(states, {.length = 2}));
        auto* out = object.add<Animator>();
        out->setController(keep(new engine::AnimatorController(data)));
        return out;
    }
    engine::AnimationClip* clip(const char* name, float length, bool loop) {
        auto data = std::make_shared<engine::ClipData>();
        data->name = name;
        data->length = length;
        data->loop = loop;
        return keep(new engine::AnimationClip(data));
    }
    template <class T>
    T* keep(T* asset) {
        assets.emplace_back(asset);
        return asset;
    }
    void TearDown() override {
        for (auto& asset : assets) engine::destroyNow(asset);
    }

    std::vector<engine::Ref<engine::Target>> assets;
    engine::World world;
    Object* object = Object::create("effect");
};

}

TEST_F(Animation, AnEffectMovesOnlyWhenItIsStepped) {
    Animator* main = animator(*object, "0; 3 > end");
    auto* effect = object->add<AnimationOperator>();
    std::string heard;
    EXPECT_FALSE(effect->play(10, nullptr));
    EXPECT_FALSE(effect->play(-1, nullptr));
    EXPECT_TRUE(effect->play(3, [&] { heard += "over "; }));
    EXPECT_TRUE(effect->IsRunning());
    EXPECT_EQ(effect->getLength(), 2);
    world.frames(300);
    EXPECT_EQ(main->current().time, 0);
    for (int i = 0; i < 119; ++i) effect->update(1 / 60.f);
    EXPECT_EQ(heard, "");
    for (int i = 0; i < 3; ++i) effect->update(1 / 60.f);
    EXPECT_EQ(heard, "over ");
    EXPECT_FALSE(effect->IsRunning());
    EXPECT_EQ(effect->getLength(), 99999);

    effect->AnimationSpeed(10000); // to its end at once
    effect->play(3, [&] {
        heard += "fast ";
        effect->AnimationSpeed(1);
        engine::destroyNow(object);
    });
    effect->update(1 / 60.f);
    EXPECT_EQ(heard, "over fast ");
}

TEST_F(Animation, WithoutAnEndTheTimeOfTheParticlesCounts) {
    animator(*object, "0; 1");
    Object* child = Object::create("sparks", object->transform());
    auto* particles = child->add<engine::ParticleSystem>();
    particles->particles.settings.duration = 0.5f;
    child->setActive(false);
    auto* effect = object->add<AnimationOperator>();
    EXPECT_EQ(effect->ParticleLifeTime(), 0.5f);
    int over = 0;
    EXPECT_FALSE(effect->playState("none", 0, [&] { ++over; })); // armed all the same
    EXPECT_TRUE(effect->play(1, [&] { over += 10; }));
    effect->update(3);
    world.frames(3);
    EXPECT_EQ(over, 10);
    EXPECT_FALSE(effect->IsRunning());
    EXPECT_EQ(effect->getNodePosition("none"), engine::Vector3());
    object->transform()->setPosition({1, 2, 3});
    EXPECT_EQ(effect->getNodePosition("effect"), engine::Vector3(1, 2, 3));
}

TEST_F(Animation, TheStopperWaitsTwoFrames) {
    Animator* main = animator(*object, "0; end");
    auto* stopper = object->add<AnimatorStopper>();
    main->speed = 1.5f;
    AnimatorExtension::play(*main, "end");
    int frames = 0;
    while (main->isEnabled() && frames < 10) world.frame(), ++frames;
    EXPECT_EQ(frames, 3);
    EXPECT_EQ(main->speed, 1.5f);

    AnimatorExtension::play(*main, "0");
    world.frames(5);
    EXPECT_TRUE(main->isEnabled());
    AnimatorExtension::play(*main, "end");
    world.frame();
    stopper->setEnabled(false);
    world.frames(5);
    EXPECT_TRUE(main->isEnabled());
}

TEST_F(Animation, TwoModelsOfOneClipAreToldApart) {
    engine::AnimationClip* shared = clip("walk", 1, true);
    std::string heard;
    Object* others[] = {object, Object::create("other")};
    for (Object* model : others) model->add<engine::ClipList>()->add(*shared);
    EXPECT_EQ(AnimationCallback::add(*others[0], 0.25f, nullptr), -1);
    EXPECT_EQ(AnimationCallback::add(*others[0], 0.25f, [&] { heard += "a"; }), 0);
    EXPECT_EQ(AnimationCallback::addOneShot(*others[0], "walk", 0.5f, [&] { heard += "x"; }), 1);
    EXPECT_EQ(AnimationCallback::add(*others[1], -1,
                                     [&] {
                                         heard += "b";
                                         AnimationCallback::remove(*others[1], 0); // itself
                                     }),
              0);
    EXPECT_THROW(AnimationCallback::add(*others[0], "run", 0, [] {}), engine::NullReference);
    for (Object* model : others) model->get<engine::ClipList>()->play();
    for (const char* expected : {"axb", "a", "a"}) {
        world.frames(60);
        EXPECT_EQ(std::exchange(heard, ""), expected);
    }
    AnimationCallback::add(*others[0], 0.75f, [&] { heard += "late"; }); // while it loops
    world.frames(60);
    EXPECT_EQ(heard, "alate");
}

TEST_F(Animation, ClipsPlaySounds) {
    object->add<Common::Sound4Anim>();
    for (const char* event : {"playSE", "playLoopSE", "stopLoopSE"})
        EXPECT_TRUE(engine::callOperation(*object, event, "step")) << event;
}

TEST_F(Animation, AClipPlayerReportsWhatItLacks) {
    Core::Anim::AnimationClipPlayer player;
    for (int i = 0; i < 4; ++i) expectError("");
    player.play();
    player.stop();
    player.setup(nullptr, nullptr);
    player.setPause(true);
    player.setup(object->add<Animator>(), clip("open", 1, false));
    EXPECT_EQ(player.LifeTime(), 1);
    player.play();
    world.frames(30);
    EXPECT_TRUE(player.IsPlaying());
    player.setPause(true);
    world.frames(60);
    EXPECT_TRUE(player.IsPlaying());
    player.setPause(false);
    world.frames(32);
    EXPECT_FALSE(player.IsPlaying());
    player.play();
    EXPECT_TRUE(player.IsPlaying());
    player.clear();
    EXPECT_FALSE(player.IsPlaying());
    player.play();
}

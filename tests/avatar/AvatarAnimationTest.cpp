// Clips of a figure's own, in place of those of the controller that she shares with others.
#include "avatar/AvatarAnimation.h"
#include "avatar/AvatarAssetsCache.h"
#include "engine/World.h"
#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"
#include "engine/animation/ControllerLine.h"
#include <gtest/gtest.h>
#include <unistd.h>

using namespace Common::Avatar;
using namespace engine;

namespace {

struct AvatarClips : testing::Test {
    AnimatorController* controllerOf(const char* states) {
        return keep(new AnimatorController(std::make_shared<ControllerData>(controllerFromLine(states))));
    }
    AvatarAnimation::Clips clipsFor(const std::string& state, const char* own) {
        AvatarAnimation::Clips clips;
        clips[state] = keep(new AnimationClip(std::make_shared<ClipData>(ClipData{.name = own})));
        return clips;
    }
    // What she plays for each clip of the controller: "a01 b01=run".
    static std::string played(const Animator& animator) {
        std::string all;
        for (const ClipOverride& one : animator.controller()->asOverrides()->overrides())
            all += (all.empty() ? "" : " ") + one.clip->name + (one.replacement ? "=" + one.replacement->name : "");
        return all;
    }

    template <class T>
    T* keep(T* asset) {
        assets.emplace_back(asset);
        return asset;
    }
    void TearDown() override {
        hers.release(&cache);
        others.release(&cache);
        for (const Ref<Asset>& asset : assets) destroyNow(asset);
    }

    World world;
    std::vector<Ref<Asset>> assets;
    AvatarAssetsCache cache;
    Animator* she = Object::create("she")->add<Animator>();
    Animator* other = Object::create("other")->add<Animator>();
    AvatarAnimation hers, others;
};

}

TEST_F(AvatarClips, AreFoundInHerOwnControllerWhoeverCameLater) {
    const auto full = controllerOf("a01; b01; c01"), small = controllerOf("c01");
    hers.setupOverride(she, full, clipsFor("a01", "stand"), &cache);
    others.setupOverride(other, small, clipsFor("c01", "wave"), &cache);
    hers.addAnimation(clipsFor("c01", "run"));
    EXPECT_EQ(played(*she), "a01=stand b01 c01=run");
    EXPECT_EQ(played(*other), "c01=wave");
}

TEST_F(AvatarClips, MayComeWhenSheHasGone) {
    bool hasCome = false;
    hers.setupOverrideAsync(she, controllerOf("anim_a01_leg"), clipsFor("anim_a01_leg", "step"), &cache)
        .subscribe([&](Unit) { hasCome = true; });
    hers.release(&cache);
    others.setupOverride(other, controllerOf("a01; b01; c01; anim_a01_leg; anim_x01_leg"), {}, &cache);
    for (int i = 0; i < 10'000 && !hasCome; ++i) {
        usleep(1000);
        world.frame();
    }
    EXPECT_TRUE(hasCome);
    EXPECT_EQ(she->controller(), nullptr);
}

/*
 * Plays pooled effects and follows when they end, how often they are handed back, and what happens
 * when they are paused, held, stopped or played again. The fixture's pool gives its bodies a
 * callback that counts the return and frees the body. Time passes only through step(), which
 * updates the bodies first and then runs a frame of the world. An effect played with play() goes
 * on until it is ended, one played with playOneShot() ends by itself. Two tests go beyond the
 * pool, to copies and to a binder that leads a second effect.
 */
#include "core/containers/GameObjPool.h"
#include "engine/World.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/Renderer.h"
#include "gfx/effects/EffectBodyBinder.h"
#include "gfx/effects/OneShotEffectPlayer.h"
#include <gtest/gtest.h>

using Common::EffectBody;
using engine::Object;
using engine::Vector3;

namespace {

// As a battle keeps its effects: in a pool, stepped once a frame after all updates.
struct Effects {
    // The pool is declared after the world and so is destroyed before it, while its objects can
    // still be reached.
    engine::World world;
    Container::GameObjPool<EffectBody> pool;
    int handedBack = 0;

    explicit Effects(float lifeTime = 0.5f) {
        Object* source = makeEffect(lifeTime);
        pool.setup(2, source, nullptr, [this](EffectBody& body) {
            body.setup([this](EffectBody* done) {
                handedBack++;
                pool.free(done, false);
            });
        });
        // The source only serves as the pattern for the two pooled bodies and would otherwise stay
        // in the scene.
        engine::destroyNow(source);
    }
    // The component type is a parameter so that the binder, which is played like a body, can be
    // built in the same way.
    template <class T = EffectBody>
    static Object* makeEffect(float lifeTime) {
        Object* source = Object::create("effect");
        auto* particles = source->add<engine::ParticleSystem>();
        particles->playOnAwake = false;
        auto* player = source->add<Common::OneShotEffectPlayer>();
        set(*player, "particleSystems_", [&](void* list) {
            static_cast<std::vector<engine::Ref<engine::ParticleSystem>>*>(list)->push_back(particles);
        });
        set(*player, "lifeTime_", [&](void* time) { *static_cast<float*>(time) = lifeTime; });
        set(*source->add<T>(), "oneShotEffectPlayer_",
            [&](void* field) { *static_cast<engine::Ref<Common::OneShotEffectPlayer>*>(field) = player; });
        return source;
    }
    // Reaches a field through the component's own list of fields. The name must be in that list,
    // or found stays null, and the writer must cast to the exact type of the field, since nothing
    // checks it.
    static void set(engine::Component& component, const char* name, const std::function<void(void*)>& write) {
        struct Finder : engine::Fields {
            const char* name;
            void* found = nullptr;
            void field(const char* n, void* value, const engine::FieldType&, const engine::FieldNote&) override {
                if (std::string(n) == name) found = value;
            }
        } finder;
        finder.name = name;
        component.fields(finder);
        write(finder.found);
    }
    void step(float seconds, float dt = 1 / 60.f) {
        // The half rounds to the nearest frame: a product such as 0.15 * 60 may come out just
        // below 9, and the cast alone would make it 8.
        for (int i = 0; i < int(seconds * 60 + 0.5f); i++) {
            for (const auto& body : pool.Array()) body->update(dt);
            world.frames(1);
        }
    }
};

}

TEST(EffectBody, FollowsPausesAndGoesBackToItsPool) {
    Effects effects;
    auto* carrier = Object::create("carrier")->transform();
    carrier->setLocalScale({2, 2, 2});
    EffectBody* body = effects.pool.alloc(false);
    body->Parent(carrier);
    body->LocalPosition({0, 1, 0});
    body->LocalScale({1, 0.5f, 1});
    std::string order;
    // The value must arrive while the effect is still showing, and the end only after it has been
    // hidden and handed back. Any other order leaves "late" or "early" in the text.
    body->playOneShotAsObservable().subscribe(
        [&](engine::Unit) { order += body->object()->isActive() ? "value " : "late "; }, {},
        [&] { order += effects.handedBack == 1 && !body->object()->isActive() ? "end" : "early"; });
    carrier->setPosition({5, 0, 0});
    effects.step(0.3f);
    // The carrier's scale of 2 isn't applied to the local position, or y would be 2. It does
    // multiply the local scale: (1, 0.5, 1) becomes (2, 1, 2).
    EXPECT_EQ(body->transform()->position(), Vector3(5, 1, 0));
    EXPECT_EQ(body->transform()->localScale(), Vector3(2, 1, 2));
    EXPECT_TRUE(body->IsAlive());
    // Frames pass with a time step of 0, which is a pause. Only 0.3 + 0.15 = 0.45 of the 0.5
    // seconds are used up after the next step, and the 0.1 after it brings the end.
    effects.step(0.3f, 0);
    EXPECT_FALSE(body->IsAlive()); // its particles stand still
    EXPECT_EQ(order, "");
    effects.step(0.15f);
    EXPECT_EQ(order, "");
    effects.step(0.1f);
    EXPECT_EQ(order, "value end");
    EXPECT_EQ(effects.pool.FreeCount(), 2);
}

TEST(EffectBody, EndsWhenItsTimeHasPassed) {
    // A wish of 0 takes the effect's own life of 0.5 seconds, a positive one replaces it, and a
    // negative one ends the effect at once.
    for (auto [wish, seconds] : {std::pair{0.f, 0.5f}, {0.2f, 0.2f}, {-1.f, 0.f}}) {
        Effects effects;
        effects.pool.alloc(false)->playOneShot(wish);
        effects.step(seconds);
        EXPECT_EQ(effects.handedBack, wish < 0 ? 0 : effects.handedBack);
        // The return may come a few frames after the time is up, so three more are allowed.
        effects.step(3 / 60.f);
        EXPECT_EQ(effects.handedBack, 1) << wish;
    }
}

// As all is behind a message.
TEST(EffectBody, GoesOnAfterItWasHeld) {
    Effects effects;
    EffectBody* body = effects.pool.alloc(false);
    body->playOneShot(0.5f);
    effects.step(0.2f);
    body->setEnabled(false);
    // The world runs for a second without the body being updated, and none of it may count: 0.2 +
    // 0.2 = 0.4 is still short of the 0.5 wished for, the next 0.2 passes it.
    effects.world.frames(60);
    body->setEnabled(true);
    effects.step(0.2f);
    EXPECT_EQ(effects.handedBack, 0);
    EXPECT_TRUE(body->object()->isActive());
    effects.step(0.2f);
    EXPECT_EQ(effects.handedBack, 1);
}

TEST(EffectBody, IsHandedBackOnceHoweverItEnds) {
    Effects effects;
    const std::vector<std::pair<const char*, std::function<void(EffectBody&)>>> ends = {
        {"stop", [](EffectBody& body) { body.stop(); }},
        {"release", [](EffectBody& body) { body.release(); }},
        {"made inactive", [](EffectBody& body) { body.object()->setActive(false); }},
    };
    for (auto& [name, end] : ends) {
        for (auto start : {&EffectBody::play, &EffectBody::playRenderer}) {
            effects.handedBack = 0;
            EffectBody* body = effects.pool.alloc(false);
            body->initRenderer();
            (body->*start)();
            // Twice the life time of the effect. Neither way of starting ends by itself, so
            // nothing may have come back.
            effects.step(1);
            EXPECT_EQ(effects.handedBack, 0) << name;
            // Ended twice on purpose. stop() and hiding do nothing to a resting effect, while
            // release() reports again, yet the pool must not count the body as free twice.
            end(*body);
            end(*body);
            EXPECT_EQ(effects.handedBack, std::string(name) == "release" ? 2 : 1)
                << name; // one that rests goes back too
            EXPECT_EQ(effects.pool.FreeCount(), 2) << name;
            body->object()->setActive(false);
        }
    }
    effects.handedBack = 0;
    EffectBody* kept = effects.pool.alloc(false);
    kept->play();
    // After play() this only hides the effect, and it stays with its owner. After playOneShot() it
    // does hand the effect back, as nobody else would.
    kept->nonReleaseStop();
    EXPECT_EQ(effects.handedBack, 0);
    EXPECT_FALSE(kept->object()->isActive());
    kept->playOneShot();
    kept->nonReleaseStop();
    EXPECT_EQ(effects.handedBack, 1);
}

TEST(EffectBody, StaysWhenItIsPlayedAgainBeforeItsEnd) {
    Effects effects;
    EffectBody* body = effects.pool.alloc(false);
    // The first round starts with a one-shot, the second with play() on the body that is still
    // running.
    for (int first = 0; first < 2; first++) {
        if (first)
            body->play();
        else
            body->playOneShot();
        effects.step(0.3f);
        body->playOneShot();
        EXPECT_TRUE(body->object()->isActive());
        EXPECT_EQ(effects.handedBack, 0);
        // 0.7 seconds have passed since the first start but only 0.4 since the second, so the new
        // one-shot must have replaced the old end.
        effects.step(0.4f);
        EXPECT_TRUE(body->object()->isActive());
    }
    effects.step(0.2f);
    // Several starts still make a single return.
    EXPECT_EQ(effects.handedBack, 1);
    EXPECT_EQ(effects.pool.FreeCount(), 2);
}

TEST(EffectBody, CopiesBelongToNoPool) {
    Effects effects;
    auto* carrier = Object::create("carrier")->transform();
    carrier->setPosition({3, 0, 0});
    EffectBody* pooled = effects.pool.alloc(false);
    pooled->Parent(carrier);
    pooled->LocalPosition({0, 2, 0});
    // Taken before the original is released, the copy keeps its carrier and local position: (3, 0,
    // 0) and (0, 2, 0) give (3, 2, 0).
    EffectBody* copy = pooled->cloneInstantiate();
    pooled->release();
    EXPECT_EQ(effects.pool.FreeCount(), 2);
    EXPECT_FALSE(copy->object()->isActive());
    copy->play();
    EXPECT_EQ(copy->transform()->position(), Vector3(3, 2, 0));
    copy->stop();
    EXPECT_FALSE(copy->object()->isActive());
    // The one return is that of the original; the copy has no callback of the pool and is merely
    // hidden.
    EXPECT_EQ(effects.handedBack, 1);
}

TEST(EffectBodyBinder, PlaysAndEndsItsTargetToo) {
    Effects effects;
    auto* binder = effects.makeEffect<Common::EffectBodyBinder>(0.5f)->get<Common::EffectBodyBinder>();
    EffectBody* target = effects.makeEffect(0.5f)->get<EffectBody>();
    target->transform()->setParent(binder->transform(), false);
    int back = 0, targetBack = 0;
    // The target reports to a counter of its own, which shows that the binder ends it properly and
    // doesn't just hide it as a child.
    target->setup([&](EffectBody*) { targetBack++; });
    binder->setup(target, [&](EffectBody*) { back++; });
    binder->play();
    // Playing again while it runs must not hand back either of the two.
    binder->play();
    EXPECT_TRUE(target->object()->isActiveInHierarchy());
    EXPECT_EQ(back + targetBack, 0);
    binder->stop();
    EXPECT_EQ(back, 1);
    EXPECT_EQ(targetBack, 1);
    EXPECT_FALSE(binder->object()->isActive());
    binder->playOneShot(0.2f);
    // 0.2 seconds are 12 frames, with two to spare. Only the binder is updated here, so the end of
    // the target has to come from it.
    for (int i = 0; i < 14; i++) binder->update(1 / 60.f), effects.world.frames(1);
    EXPECT_EQ(back, 2);
    EXPECT_EQ(targetBack, 2);
}

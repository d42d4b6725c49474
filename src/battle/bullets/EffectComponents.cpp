// Small habits of effects. Only templates name them.
#include "battle/areas/MapSetting.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/units/UnitBase.h"
#include "core/ComponentEx.h"
#include "engine/Random.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include <algorithm>
#include <utility>

using engine::Object;
using engine::Quaternion;
using engine::Vector3;

// Faces the battle's camera, and stands as upright as that.
class EffBillboard : public ComponentEx {
public:
    // The name BattleCamera is tried first, Main Camera only if there is none. The search happens
    // just here and replaces whatever the field held, so with neither camera present at this
    // moment the effect keeps the rotation it has.
    void started() override {
        BattleCamera = Object::find("BattleCamera");
        if (!BattleCamera) BattleCamera = Object::find("Main Camera");
    }
    void eachUpdate() override {
        if (!BattleCamera) return;
        const Quaternion camera = BattleCamera->transform()->rotation();
        // The point looked at is one unit from the effect itself, along the camera's local -z
        // axis. So the result depends on the camera's rotation and not on where it stands, and all
        // billboards in view stay parallel to each other.
        transform()->lookAt(transform()->position() + camera * Vector3(0, 0, -1), camera * Vector3::up());
    }
    void fields(engine::Fields& f) override { f("BattleCamera", BattleCamera); }

private:
    engine::Ref<Object> BattleCamera;
};
COMPONENT(EffBillboard)

// Stays upright in the world, however its parent turns.
class EffBillboardRotate : public ComponentEx {
public:
    // Written again in every frame, since a turn of the parent carries this along, and late, so
    // that turns made in eachUpdate are already in.
    void eachLateUpdate() override { transform()->setRotation({}); }
};
COMPONENT(EffBillboardRotate)

// Lies on the ground below its parent, the smaller the higher that is.
class EffOnGround : public ComponentEx {
public:
    static constexpr int UpdateOrder = 7; // after LiveCameraCtrl, which may show its parent elsewhere
    // The scale at the start is kept, because eachLateUpdate scales from it each time. Scaling the
    // current value would shrink it further with every frame.
    void started() override { size_ = transform()->localScale(); }
    void eachLateUpdate() override {
        // Needs a parent, which is read without a check.
        const Vector3 above = transform()->parent()->position();
        const float rise = above.y - MapSetting::Ground;
        // Slightly above the ground, so that it doesn't lie in the very same plane.
        transform()->setPosition({above.x, MapSetting::Ground + 0.04f, above.z});
        transform()->setRotation(Quaternion::euler(90, 0, 0));
        // Full size up to a rise of 1.5, then a tenth less for each unit, and never below 0.3: a
        // rise of 5 gives 0.65, and from 8.5 on it stays at 0.3.
        transform()->setLocalScale(size_ * std::clamp(1.15f - rise * 0.1f, 0.3f, 1.0f));
    }

private:
    Vector3 size_;
};
COMPONENT(EffOnGround)

class EffDestroy : public ComponentEx {
public:
    void started() override { start(destroyLater(this, DestroyTime)); }
    void fields(engine::Fields& f) override { f("DestroyTime", DestroyTime); }

private:
    // Reference and seconds are parameters and so live in the coroutine's own frame. A change to
    // DestroyTime after the start doesn't alter a wait that has begun.
    static engine::Routine destroyLater(engine::Ref<EffDestroy> self, float seconds) {
        co_await engine::seconds(seconds);
        engine::destroy(self->object());
    }
    float DestroyTime = 1;
};
COMPONENT(EffDestroy)

// Turns a little further each time it shows.
class EffSetRandomRotate : public ComponentEx {
public:
    void enabled() override {
        const float x = engine::Random::range(0.f, RandomRangeX);
        const float y = engine::Random::range(0.f, RandomRangeY);
        const float z = engine::Random::range(0.f, RandomRangeZ);
        // Relative to the present rotation, so the turns add up over several shows. An axis whose
        // range is 0 keeps still.
        transform()->rotate({x, y, z});
    }
    void fields(engine::Fields& f) override {
        f("RandomRangeX", RandomRangeX);
        f("RandomRangeY", RandomRangeY);
        f("RandomRangeZ", RandomRangeZ);
    }

private:
    float RandomRangeX = 0, RandomRangeY = 0, RandomRangeZ = 0;
};
COMPONENT(EffSetRandomRotate)

class EffSetRandomScale : public ComponentEx {
public:
    // One draw serves all three axes and is added, not multiplied: 0.5 makes (1, 2, 1) into (1.5,
    // 2.5, 1.5), so uneven proportions shift a little. It belongs in started, as in enabled the
    // additions would pile up with each show.
    void started() override {
        const float more = engine::Random::range(0.f, RandomRange);
        transform()->setLocalScale(transform()->localScale() + Vector3::one() * more);
    }
    void fields(engine::Fields& f) override { f("RandomRange", RandomRange); }

private:
    float RandomRange = 0;
};
COMPONENT(EffSetRandomScale)

class EffSetRotateZero : public ComponentEx {
public:
    // Clears the world rotation once. Unlike EffBillboardRotate, it follows later turns of its
    // parent.
    void started() override { transform()->setRotation({}); }
};
COMPONENT(EffSetRotateZero)

// Drifts by so much in each frame.
class EffTransform : public ComponentEx {
public:
    void eachUpdate() override {
        // A step per frame in world axes, not scaled by the frame's time: 0.005 makes 0.3 units a
        // second at 60 frames, and 0.15 at 30.
        transform()->setPosition(transform()->position() + Vector3(Transform_x, Transform_y, Transform_z));
    }
    void fields(engine::Fields& f) override {
        f("Transform_x", Transform_x);
        f("Transform_y", Transform_y);
        f("Transform_z", Transform_z);
    }

private:
    float Transform_x = 0.005f, Transform_y = 0.005f, Transform_z = 0.005f;
};
COMPONENT(EffTransform)

// Shakes the battle's camera as it begins to show, the less the further away.
class EffShake : public ComponentEx {
public:
    void enabled() override { isDue_ = true; } // it gets its place only afterwards
    void eachLateUpdate() override {
        // One shake for each show. The mark is cleared before the camera is looked for, so a shake
        // without a camera or out of reach is dropped and not made up for later.
        if (!std::exchange(isDue_, false)) return;
        auto* cameras = BattleCameraSwitcher::Instance();
        const engine::Camera* camera = cameras ? cameras->CurrentCamera() : nullptr;
        if (!camera) return;
        // Falls evenly from 1 at the camera to 0 at Reach, which therefore must not be 0. With the
        // defaults, a distance of 20 gives 0.6 and so a force of 6 pixels; beyond 50 it is
        // negative and nothing shakes.
        const float near = 1 - distance(camera->transform()->position(), transform()->position()) / Reach;
        if (near > 0) cameras->addShakeForce(Force * near, 0, Time);
    }
    void fields(engine::Fields& f) override {
        f("Force", Force);
        f("Time", Time);
        f("Reach", Reach);
    }

private:
    engine::Vector2 Force{0, 10}; // pixels
    float Time = 0.3f, Reach = 50;
    bool isDue_ = false;
};
COMPONENT(EffShake)

// Beside the animator of somebody heavy: its clips call `step` with the number of the foot that comes down.
class EffStep : public ComponentEx {
public:
    // The copies are loaded in the background. A step that comes before they are ready shows no
    // effect but still sounds.
    void started() override {
        if (auto* effects = EffectManager::Instance()) effects->requestCreateEffectTemplate(Effect, 4);
    }
    void fields(engine::Fields& f) override {
        f("Feet", Feet);
        f("Effect", Effect);
        f("Sound", Sound);
        f.operation<&EffStep::step>("step", this);
    }

private:
    void step(int foot) {
        auto* effects = EffectManager::Instance();
        // The number comes from a clip, so it is checked against the list, and for a negative
        // value before the cast to size_t. A foot without an object drops the sound along with the
        // effect.
        if (!effects || foot < 0 || size_t(foot) >= Feet.size() || !Feet[size_t(foot)]) return;
        Vector3 place = Feet[size_t(foot)]->transform()->position();
        // The foot gives only x and z; its own node may be above the ground as it comes down.
        place.y = MapSetting::Ground;
        effects->playOneShot(Effect, nullptr, place, {}, Vector3::one());
        if (auto* unit = getInParent<UnitBase>()) unit->playSE(Sound);
    }

    std::vector<engine::Ref<Object>> Feet;
    std::string Effect, Sound;
};
COMPONENT(EffStep)

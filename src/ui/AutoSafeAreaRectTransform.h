#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace engine {
class Camera;
}

// Keeps the game out of notches and round corners, and on the player's wish inside an upright 9:16 area. The layout is
// computed when a component starts and whenever the area in use changes.
namespace Core::SafeArea {

class BehaviourBase : public ComponentEx {
public:
    virtual void refresh() = 0;
    void created() override;
    void started() override { refresh(); }
    void destroyed() override;
};

// Fits a rectangle, usually a screen's root, into the area by anchors and one scale, or leads from a fitted parent back
// to the full screen.
class AutoSafeAreaRectTransform : public BehaviourBase {
public:
    static constexpr float ASPECT_9_16 = 0.5625f;

    static bool ForceSet9x16(); // in effect
    static void setForceSet9x16(bool isForce);

    // Suspends the forced area while it lives.
    class In9x16RestrictedAreaHandle {
    public:
        In9x16RestrictedAreaHandle();
        ~In9x16RestrictedAreaHandle();
        In9x16RestrictedAreaHandle(const In9x16RestrictedAreaHandle&) = delete;
        void Dispose();

    private:
        bool disposed_ = false;
    };
    static std::unique_ptr<In9x16RestrictedAreaHandle> enter9x16RestrictedArea() {
        return std::make_unique<In9x16RestrictedAreaHandle>();
    }

    static engine::Rect ForceSecureSafeArea(); // in fractions of the screen
    static void setForceSecureSafeArea(engine::Rect area);
    static engine::Rect getSafeAreaWithForce9x16Option() { return getRawSafeArea(ForceSet9x16()); } // in pixels
    static engine::Rect getRawSafeArea(bool forceSet9x16);
    static void refreshForceSet9x16(bool oldOption);
    static void followScreen(); // it has another size

    void refresh() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    void stretch();
    bool useOnlyForce9x16_ = false, reverseMode_ = false;
};

class AutoSafeAreaCamera : public BehaviourBase {
public:
    void refresh() override;
    void created() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    bool useOnlyForce9x16_ = true;
    engine::Ref<engine::Camera> camera_;
};

// Seen only while the forced area is in effect.
class CurtainOfForce9x16 : public BehaviourBase {
public:
    void refresh() override;
};

}

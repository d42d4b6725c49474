#pragma once
#include "core/ComponentEx.h"
#include "engine/widgets/Opening.h"
#include <optional>

namespace engine {
class CanvasGroup;
class Image;
class Mask;
}

namespace Common::PageLayout {

// A block that slides in while it appears and slides on while it goes. It rests at (0, 0) of its parent; one that rests
// elsewhere moves a child, its `AnimRoot`. Whoever makes one shows or hides it before its first frame.
class FadeIORootBase : public ComponentEx {
public:
    enum class FadingState { FadeIn, Idle, FadeOut, Hidden, Setup };
    FadingState CurrentFadingState() const { return currentFadingState_; }
    template <class T>
    static T* create(const T* prefab, engine::Transform* parent) {
        return engine::instantiate(prefab, parent);
    }

    void created() override;
    void eachUpdate() override;

protected:
    virtual float FadeInSrcScale() const { return 1; }
    virtual float FadeOutDstScale() const { return 1; }
    virtual engine::RectTransform* AnimRoot() const { return rectTransform(); }
    virtual float FadeInLength() const = 0; // of the way
    virtual float FadeOutLength() const = 0;
    virtual float FadeInTimeLength() const = 0; // seconds
    virtual float FadeOutTimeLength() const = 0;
    virtual engine::Vector2 FadeDirection() const = 0;
    virtual bool UseMask() const = 0; // shows nothing outside of its rectangle meanwhile
    virtual bool DestroyWhenHidden() const = 0;

    // With `fadeDirSign` it comes from where the direction points, and goes the other way. The charge rate is the share
    // of the time in which it gathers speed.
    void showCore(bool isImmediate, bool fadeDirSign, float chargeRate);
    void hideCore(bool isImmediate, bool fadeDirSign, float chargeRate);
    void trans(FadingState nextState);

private:
    void addFading();
    void removeFading();
    void place(engine::Vector2 position, float scale);
    float eased(float rate) const;

    // There only while it fades: then nothing in it can be pressed.
    engine::Ref<engine::CanvasGroup> canvasGroup_;
    engine::Ref<engine::Image> maskImage_;
    engine::Ref<engine::Mask> mask_;
    struct OwnGroup {
        float alpha;
        bool takesHits;
    };
    std::optional<OwnGroup> ownGroup_; // as the object's own group was before
    std::optional<engine::Opening> opening_;
    FadingState currentFadingState_ = FadingState::Setup;
    float stateTimeCount_ = 0, chargeRate_ = 0;
    bool fadeDirSign_ = false;
};

}

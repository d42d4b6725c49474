#pragma once
#include "engine/files/DataAsset.h"
#include "ui/controls/UIButtonEx.h"

namespace engine {
class Image;
class Sprite;
}

namespace UI {

class UIFlipButtonOverwriteParam;

// A button that draws its states itself: for each it changes sprites and colours of its parts and the size of the
// whole. When a press ends, the old look fades into the new one.
class UIFlipButton : public UIButtonEx {
public:
    static constexpr float PRESSED_FADE_OUT_TIME_LENGTH = 0.38f;
    enum LookOf { Normal, Pressed, Disabled, Tapped };

    struct ChangeVisibleInfo {
        struct ChangeInfo {
            engine::Ref<engine::Sprite> sprite_; // none: keeps the one it has
            engine::Colour color_{1, 1, 1, 1};
            bool useColor_ = false;
            void fields(engine::Fields& f);
        };
        engine::Ref<engine::Component> targetObject_;
        ChangeInfo visible_[4];
        bool use_[4] = {};
        const ChangeInfo* look(LookOf state) const { return use_[state] ? &visible_[state] : nullptr; }
        void fields(engine::Fields& f);
    };
    struct ChangeRootVisibleInfo {
        struct ChangeInfo {
            bool useScale_ = false;
            engine::Vector2 scale_{1, 1};
            void fields(engine::Fields& f);
        };
        ChangeInfo visible_[4];
        bool use_[4] = {};
        const ChangeInfo* look(LookOf state) const { return use_[state] ? &visible_[state] : nullptr; }
        void fields(engine::Fields& f);
    };

    engine::RectTransform* AnimRootTrans() const;
    // A press on this one is seen on that one, which lies below it.
    void mimic(const UIFlipButton& other, engine::RectTransform* animRoot);
    void mimicRoot(engine::RectTransform* animRoot) { animRoot_ = animRoot; }
    const std::string& TappedSE() const override;
    void forcePress() override;
    void forcePress(engine::Vector2 screenPos) override;
    void pointerClick(engine::PointerEvent& event) override;

    void created() override;
    void disabled() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    void transition(State state, bool instant) override;

private:
    void apply(const ChangeVisibleInfo& info, LookOf state);
    void applyRoot(LookOf state);
    void showTappedAnim();
    void fade(const ChangeVisibleInfo& info, float rate);

    engine::Ref<engine::RectTransform> animRoot_;
    engine::Ref<UIFlipButtonOverwriteParam> overwriteParam_;
    std::vector<ChangeVisibleInfo> changeVisibleObjectList_;
    ChangeRootVisibleInfo changeRootVisibleInfo_;
    bool usePressedFadeOut_ = true;
    std::unordered_map<int, engine::Ref<engine::Image>> fadeSubImages_; // by the image that it covers
    float stateTimeCount_ = 0;
    LookOf lastState_ = Normal, currentState_ = Normal;
    bool isTappedFadeOut_ = false;
};

// A look that many buttons share.
class UIFlipButtonOverwriteParam : public engine::DataAsset {
public:
    std::vector<UIFlipButton::ChangeVisibleInfo> changeVisibleObjectList_;
    UIFlipButton::ChangeRootVisibleInfo changeRootVisibleInfo_;
    bool usePressedFadeOut_ = true;
    UIButtonEx::TappedParticleMode tappedParticleMode_ = UIButtonEx::TappedParticleMode::Normal;
    UIButtonEx::ParticleType tappedParticleType_ = UIButtonEx::ParticleType::Default;
    engine::Ref<engine::Component> tappedParticleSystem_;
    std::string tappedSE_;

    void fields(engine::Fields& f) override;
};

}

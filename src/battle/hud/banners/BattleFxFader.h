#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include <functional>

namespace UI {
class UIImageEx;
}

namespace BattleUI::Fx {

// Covers the picture with a colour, or dims it, also while the game stands.
class BattleFxFader : public ComponentEx {
public:
    static constexpr float DEFAULT_FADE_TIME = 0.2f;
    using Callback = std::function<void()>;

    // `isForceCutOff`: fingers reach what lies below. `isInActiveOnZero`: a clear plane is switched off.
    void play(engine::Colour colour, float time, Callback callback, bool isForceCutOff, bool isInActiveOnZero);
    void playBlur(Callback callback = nullptr);
    void stop(float time, Callback callback = nullptr); // all that covers
    void onRemove();                                    // ends what runs now

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    class Task {
    public:
        void begin(UI::UIImageEx* image, engine::Colour to, float time, Callback callback, bool isInactiveOnZero);
        void update(float dt);
        void end();

    private:
        engine::Ref<UI::UIImageEx> image_;
        engine::Colour from_, to_;
        float time_ = 0, endTime_ = 0;
        bool isInactiveOnZero_ = true;
        Callback callback_;
    };
    bool isShown(const engine::Ref<UI::UIImageEx>& plane) const;

    engine::Ref<engine::Object> collider_; // there as long as something covers
    engine::Ref<UI::UIImageEx> img_, imgPlaneAlterBlur_;
    Task imgTask_, blurTask_;
};

}

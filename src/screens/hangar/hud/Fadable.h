#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace engine {
class CanvasGroup;
}
namespace UI {
class UIImageEx;
}

namespace Pages::Frame::Hanger::FxHUD {

// Comes and goes. Its owner says which, and updates it in each frame.
class Fadable : public ComponentEx {
public:
    bool visible = false;
    virtual void update(float dt);
    bool IsHidden() const { return !lastVis_ && !visible && isAnimEnd_; }
    float CurStateTimeCnt() const { return timeCnt_; }

protected:
    virtual float FadeInTLen() const = 0; // seconds
    virtual float FadeOutTLen() const = 0;
    virtual void setIdle() = 0; // as it looks between the two
    virtual void setHidden() = 0;
    virtual void fadeInProc(float tRate) = 0; // 0 to 1
    virtual void fadeOutProc(float tRate) = 0;
    void setupCore(); // once, before the first update

    float timeCnt_ = 99999; // seconds since `visible` changed

private:
    bool lastVis_ = true, isAnimEnd_ = false, isInitialized_ = false;
};

// Flickers on and off.
class SmplFadeCG : public Fadable {
public:
    void setup() { setupCore(); }
    static float flicker(float t); // the steps of its alpha
    void fields(engine::Fields& f) override;

protected:
    float FadeInTLen() const override { return 0.35f; }
    float FadeOutTLen() const override { return 0.4f; }
    void setIdle() override { setAlpha(1); }
    void setHidden() override { setAlpha(0); }
    void fadeInProc(float t) override { setAlpha(flicker(t)); }
    void fadeOutProc(float t) override { setAlpha(flicker(1 - t)); }

private:
    void setAlpha(float alpha) const;
    engine::Ref<engine::CanvasGroup> cg_;
};

// A plate that opens downwards and closes towards its lower edge.
class BgPlane : public Fadable {
public:
    void setup(); // as it stands now is how it looks when it is open
    void fields(engine::Fields& f) override;

protected:
    float FadeInTLen() const override { return 0.18f; }
    float FadeOutTLen() const override { return 0.25f; }
    void setIdle() override { place(height_, -0.5f, 0, alpha_); }
    void setHidden() override { place(0, 0.5f, 1, 0); }
    void fadeInProc(float t) override;
    void fadeOutProc(float t) override;

private:
    void place(float height, float shift, float pivotY, float alpha) const;
    void grow(float height, float alpha) const;
    engine::Ref<::UI::UIImageEx> img_;
    float height_ = 0, y_ = 0, alpha_ = 1;
};

}

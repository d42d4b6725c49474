#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "scenario/legacy/Environment.h"

namespace UI {
class StoryTextPlayer;
class UIRawImageEx;
}
namespace engine {
class ClipList;
class Material;
class Renderer;
}

namespace Script {

// Moves, fades and tints what a script has placed: a position, an alpha and a colour at a time.
class EffectiveAnimation : public ComponentEx {
public:
    enum EffectType {
        SlideInL,
        SlideInR,
        SlideOutL,
        SlideOutR,
        SlideInY,
        SlideOutY,
        SlideInGuest,
        SlideOutGuest,
        IdleGuest,
        FadeIn,
        FadeOut,
        FadeGrayIn,
        FadeGrayOut,
        FadeBlackIn,
        FadeBlackOut,
        Transition1,
        Transition10 = 24,
        Shake
    };
    static void bind(Environment& environment);
    void setup(engine::Vector2 size, engine::Colour colour);
    void play(int id, double sec);
    void stop(); // where it is
    bool IsPlaying() const;
    void destroyed() override { stop(); }

private:
    using Apply = std::function<void(float rate)>;
    void start(engine::Run& tween, double sec, Apply apply);
    engine::Routine run(double sec, Apply apply);
    void slide(engine::Vector2 from, engine::Vector2 to, double sec);
    void fade(float from, float to, double sec);
    void tint(float from, float to, double sec);
    void transition(int pattern);

    engine::Vector2 orignalPosition_, targetPosition_, size_;
    engine::Ref<::UI::UIRawImageEx> rawImage_; // models have none
    engine::Run positionTween_, alphaTween_, colorTween_;
};

// Writes a message: its parts one after the other, with a click at each mark.
class EffectiveText : public ComponentEx {
public:
    static void bind(Environment& environment);
    void setup(::UI::StoryTextPlayer* text, std::function<engine::Routine()> waitForClick,
               std::function<bool()> isClicked);
    void Speed(int type); // 0 slow to 3 at once
    void play(const std::string& message);
    void stop() { std::exchange(task_, {}).stop(); }
    void clearText();
    bool IsFlushed() const { return isFinished_; }
    bool IsRendererable() const; // not where the layout has switched its text off
    void destroyed() override { stop(); }
    std::string DecideSeId;

private:
    engine::Routine reveal(std::vector<std::string> parts);
    engine::Ref<::UI::StoryTextPlayer> text_;
    std::function<engine::Routine()> waitForClick_;
    std::function<bool()> isClicked_;
    engine::Run task_;
    bool isFinished_ = true;
};

// Objects of a model whose names say "target@uv@1" drive what they name by where they stand.
class ModelEffectModifier : public ComponentEx {
public:
    bool setup(engine::Object* target); // whether there are any
    bool IsValid() const { return !modifiers_.empty(); }
    void clear();
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;
    bool isSequentialAnimationPlay = false; // its clips one after the other

private:
    struct Modifier {
        engine::Ref<engine::Transform> src;
        std::function<void(engine::Vector3)> update;
    };
    void collect(engine::Object& source);
    static std::function<void(engine::Vector3)> actionOf(const std::string& keyword, size_t index,
                                                         engine::Object& target);
    void setupClips();
    void playNext(size_t index);

    engine::Ref<engine::Object> targetObject;
    std::vector<Modifier> modifiers_;
};

}

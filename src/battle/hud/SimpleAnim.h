/*
 * Holds the tracks, each with its own range, curve and duration, and plays them together. Code
 * sets a track through PosX(), PosY() or Alpha() and then calls play(), since set() does not
 * rewind the shared clock. The callback comes when a run of type Once has finished, not on stop().
 */
#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include <functional>

namespace engine {
class CanvasGroup;
class Graphic;
}

namespace BattleUI {

enum class SimpleAnimType : int { Once, Repeat };

// Moves, scales and fades one rectangle along curves, in the game's time.
class SimpleAnim : public ComponentEx {
public:
    using Type = SimpleAnimType;
    struct Anim {
        void set(float from, float to);
        float get(float elapsedTime); // its last value finishes it
        void reset() { isFinish_ = false; }
        // An unused track counts as finished, so it neither holds up the end nor gets written.
        bool IsFinish() const { return !isUse_ || isFinish_; }
        void fields(engine::Fields& f);

        bool isUse_ = false, isFinish_ = false;
        engine::Curve curve_;
        float from_ = 0, to_ = 0, duration_ = 1;
    };

    void play();
    // With isReset it goes back to the first values; otherwise everything stays where it is.
    void stop(bool isReset);
    void reset();
    void setFinishCallback(std::function<void()> callback) { callback_ = std::move(callback); }
    Anim& PosX() { return posX_; }
    Anim& PosY() { return posY_; }
    Anim& Alpha() { return alpha_; }

    void enabled() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void setOnEndActiveObjs(bool isActive);
    void updateCore(float time);
    void setAlpha(float alpha);

    Type type_ = Type::Once;
    bool autoPlayOnEnable_ = false;
    float delayFromStartSec_ = 0; // where it plays by itself
    Anim posX_, posY_, alpha_, scale_;
    engine::Ref<engine::Graphic> img_;
    engine::Ref<engine::CanvasGroup> canvas_;
    std::vector<engine::Ref<engine::Object>> onEndAciveObjs_; // shown when it has ended
    std::function<void()> callback_;
    float elapsedTime_ = 0;
    bool isPlay_ = false, isInitialized_ = false;
};

}

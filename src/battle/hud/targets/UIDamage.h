#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/Math.h"
#include "math/Xorshift.h"
#include <functional>
#include <vector>

namespace UI::NumericText {
class Root;
}
namespace engine {
class CanvasGroup;
}

namespace BattleUI {

// The number of one hit. It rises from there and fades.
class UIDamage : public ComponentEx {
public:
    void setup(std::function<void(UIDamage*)> destroy) { destory_ = std::move(destroy); }
    void setColor(engine::Colour colour);
    void setIsOwn(bool isOwn) { isOwn_ = isOwn; } // the player's: she has no panel above her
    void play(engine::Vector3 world, float damage);
    void play(engine::Transform* target, float damage, uint32_t seed); // follows it
    void keepClear(const std::vector<engine::Ref<UIDamage>>& others);  // moves beside or above those that are there
    void destroy();

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void begin(float damage, uint32_t seed);
    bool updatePosition();
    bool fade();
    void showAlpha();
    engine::Vector2 half() const; // of its size on the display

    engine::Ref<UI::NumericText::Root> damageText_;
    engine::Ref<engine::CanvasGroup> cg_;
    engine::Curve curve_;
    float speed_ = 1; // seconds that it lives
    float fadeTime_ = 0, elapsedTime_ = 0;
    float rise_ = 0; // a second
    bool isActive_ = false, isOwn_ = false;
    engine::Ref<engine::Transform> target_;
    engine::Vector3 worldPosition_;
    engine::Vector2 centerOffset_;
    PMath::Xorshift xorshift_;
    std::function<void(UIDamage*)> destory_;
};

}

#pragma once
#include "battle/skills/SpAttackEvent.h"
#include "engine/Object.h"
#include "engine/Stream.h"
#include <functional>
#include <string>

namespace engine {
class Animator;
}

namespace Common {
class SpAttackBody;
}
namespace UserData {
class Unit;
}

namespace Common::Avatar {

// What battles show until AvatarBuilder dresses their characters: a body, face, hair and weapons, with the motions that
// all bodies share.
class PlainFigure {
public:
    explicit PlainFigure(engine::Object* avatar);

    engine::Object* Avatar() const { return avatar_; }
    engine::Animator* BodyAnimator() const { return animator_; }
    engine::Transform* getCollectNode(const std::string& name) const; // null: she has none

    void playSyncAnimation(const std::string& state, int layer, float fixedTime);
    void playSyncCrossFadeAnimation(const std::string& state, float seconds);
    void setBlendTreeParameter(float directionX, float directionY);
    void setAnimSpeed(float speed);
    void setVernierAnim(std::string_view) {}
    void applyAlterAnimation(bool) {}
    void armSkillStart(bool /*crossFade*/, float /*seconds*/) {}
    void armSkillEnd(bool, float) {}
    void armSkillLoopEnd() {}
    void legSkillStart(bool, float) {}
    void legSkillEnd(bool, float) {}
    void legSkillLoopEnd() {}

    // The special attack of that number, with a model of its own where the figure has one.
    struct SpCallbacks {
        SpAttackEvent::SpAttackEventCallback::Handler event;
        SpAttackEvent::SpAttackSoundEventCallback::Handler sound;
        SpAttackEvent::SpAttackEffectCallBack::Handler effect;
    };
    void startSpSkill(int index, SpCallbacks callbacks);
    void endSpSkill();
    void abortSpSkill();
    void changeArmOptionParts(int) {}
    void changeLegOptionParts(int) {}
    void setActiveLongWeapon(bool) {}
    void setActiveShortWeapon(bool) {}
    enum class SpComboPart { Weapon, Other, All };
    void setActiveSpCombo(SpComboPart, bool) {}
    void setActiveSpAttack(bool) {}

private:
    SpAttackBody* spAtkBody() const;

    int currentSpIndex_ = 0;
    bool isSpRunning_ = false;
    engine::Ref<engine::Object> avatar_;
    engine::Ref<engine::Animator> animator_;
};

// Builds a character's figure.
class PlainFigureBuilder {
public:
    engine::Stream<engine::Ref<engine::Object>> load(std::shared_ptr<UserData::Unit> playerSetting);
    const std::shared_ptr<PlainFigure>& AvatarProvider() const { return provider_; }
    void Dispose() { provider_ = nullptr; }

private:
    std::shared_ptr<PlainFigure> provider_;
};

}

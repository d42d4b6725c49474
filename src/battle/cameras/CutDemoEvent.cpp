/*
 * Binds the names that a cut's animation clips call to the methods of CutDemoEvent. Most calls go
 * through small templates to the receiver, with the player slot or body part already fixed by the
 * name. A few act here instead: they hide the object, play a state on the linked animator or reset
 * the players' trails.
 */
#include "battle/cameras/CutDemoEvent.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/animation/Animator.h"

COMPONENT(CutDemoEvent)

void CutDemoEvent::fields(engine::Fields& f) {
    using Me = CutDemoEvent;
    using enum PlayerSlot;
    f("animator_", animator_);
    // Pointers to the receiver's methods serve as template arguments, so one tellSlot() covers
    // sounds and voices for each slot.
    constexpr auto se = &Receiver::cutDemoPlaySe, voice = &Receiver::cutDemoPlayVoice;
    f.operation<&Me::tellSlot<se, None>>("playSeForce", this);
    f.operation<&Me::tellSlot<se, Player1>>("playSePlayer1", this);
    f.operation<&Me::tellSlot<se, Player2>>("playSePlayer2", this);
    f.operation<&Me::tellSlot<se, Player3>>("playSePlayer3", this);
    f.operation<&Me::tellSlot<se, Player4>>("playSePlayer4", this);
    f.operation<&Me::nothing>("playVoiceForce", this); // nobody's voice
    f.operation<&Me::tellSlot<voice, Player1>>("playVoicePlayer1", this);
    f.operation<&Me::tellSlot<voice, Player2>>("playVoicePlayer2", this);
    f.operation<&Me::tellSlot<voice, Player3>>("playVoicePlayer3", this);
    f.operation<&Me::tellSlot<voice, Player4>>("playVoicePlayer4", this);
    f.operation<&Me::tell<&Receiver::cutDemoSpecialPlayVoice>>("playSpecialVoiceForce", this);
    // These names are bound to a method that does nothing, so a clip that calls them has no
    // effect.
    for (const char* name :
         {"EventEffectForce", "EventEffectPlayer1", "EventEffectPlayer2", "EventEffectPlayer3", "EventEffectPlayer4"})
        f.operation<&Me::nothing>(name, this);
    // The flag chooses the part: true is the arm, false the leg. The clip hands over the seconds.
    f.operation<&Me::blink<true>>("playBlinkArm", this);
    f.operation<&Me::blink<false>>("playBlinkLeg", this);
    f.operation<&Me::flash>("avatarFlashOn", this);
    f.operation<&Me::tell<&Receiver::avatarFlashOff>>("avatarFlashOff", this);
    f.operation<&Me::tellOf<&Receiver::avatarTransAmOn, int>>("avatarTransAmOn", this);
    f.operation<&Me::tell<&Receiver::avatarTransAmOff>>("avatarTransAmOff", this);
    f.operation<&Me::tellOf<&Receiver::avatarTransAmInterval, float>>("avatarTransAmInterval", this);
    f.operation<&Me::tellOf<&Receiver::avatarTransAmKeep, float>>("avatarTransAmKeep", this);
    f.operation<&Me::hide>("EnableObject", this);
    f.operation<&Me::hide>("DisableObject", this);
    f.operation<&Me::SetLinkingAnimatorPlay>("SetLinkingAnimatorPlay", this);
    f.operation<&Me::tell<&Receiver::endAnimation>>("EndAnimation", this);
    f.operation<&Me::resetVernierTrail>("resetVernierTrail", this);
}

void CutDemoEvent::SetLinkingAnimatorPlay(const std::string& stateName) {
    // Starts the state on layer 0 at time 0. Without an animator the call is dropped.
    if (animator_) animator_->play(stateName, 0, 0);
}

// Goes to the players directly and not through the receiver, so it works without one. Empty places
// in the list and units without an avatar are passed over.
void CutDemoEvent::resetVernierTrail() {
    const UnitManager* units = UnitManager::Instance();
    if (!units) return;
    for (const engine::Ref<UnitBase>& unit : units->getPlayerList())
        if (unit && unit->AvatarCtrl()) unit->AvatarCtrl()->resetVernierTrail();
}

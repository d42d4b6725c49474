/*
 * Declares the component that clips call and the interface that it reports to. A call from a clip
 * arrives in one of the private methods, which passes it on to the single static receiver. While
 * no receiver is set, such calls are dropped.
 */
#pragma once
#include "battle/skills/UnitSkillCtrl.h"
#include "engine/Object.h"

namespace engine {
class Animator;
}

// Lies at a cut's root, beside the animator that plays it: its clips call it at their frames. It tells the one that
// plays cuts.
class CutDemoEvent : public engine::Component {
public:
    enum class PlayerSlot : int { None, Player1, Player2, Player3, Player4 };
    using ColorType = UnitSkillCtrl::ColorType;

    // The destructor is protected and not virtual, so nobody can delete a receiver through this
    // type; the event does not own it.
    struct Receiver {
        virtual void cutDemoPlaySe(PlayerSlot slot, int number) = 0;
        virtual void cutDemoPlayVoice(PlayerSlot slot, int number) = 0;
        virtual void cutDemoSpecialPlayVoice() = 0;
        virtual void playBlink(bool isArm, float seconds) = 0;
        virtual void avatarFlashOn(ColorType type) = 0;
        virtual void avatarFlashOff() = 0;
        virtual void avatarTransAmOn(int color) = 0;
        virtual void avatarTransAmOff() = 0;
        virtual void avatarTransAmInterval(float seconds) = 0;
        virtual void avatarTransAmKeep(float seconds) = 0;
        virtual void endAnimation() = 0;

    protected:
        ~Receiver() = default;
    };
    // CutDemoManager enters itself when created and takes itself out when destroyed, if it is
    // still the one entered.
    static inline Receiver* receiver_g = nullptr;

    void SetLinkingAnimatorPlay(const std::string& stateName); // of the animator beside, which moves the camera
    void fields(engine::Fields& f) override;

private:
    // The method to call is part of the type, so each binding is a plain method with just the
    // clip's argument.
    template <auto Event>
    void tell() {
        if (receiver_g) (receiver_g->*Event)();
    }
    template <auto Event, class A>
    void tellOf(A argument) {
        if (receiver_g) (receiver_g->*Event)(argument);
    }
    void flash(int colour) {
        // Clips hand over a number, which is cast to the enum here.
        if (receiver_g) receiver_g->avatarFlashOn(ColorType(colour));
    }
    template <auto Event, PlayerSlot Slot>
    void tellSlot(int number) {
        if (receiver_g) (receiver_g->*Event)(Slot, number);
    }
    template <bool IsArm>
    void blink(float seconds) {
        if (receiver_g) receiver_g->playBlink(IsArm, seconds);
    }
    void nothing(int) {}
    void hide(int) { object()->setActive(false); }
    void resetVernierTrail();

    engine::Ref<engine::Animator> animator_;
};

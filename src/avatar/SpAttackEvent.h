/*
 * Turns the calls of animation clips into calls of handlers. A clip calls a method by name; the
 * method picks one of three callbacks and adds the kind of event, and the callback runs its
 * handlers in the order they were added. Plain events, sounds and effects have separate callbacks,
 * so a handler sees only the sort it was installed for.
 */
#pragma once
#include "engine/Component.h"
#include "engine/Report.h"
#include <functional>

// Lies beside an animator of a special attack's model. Its clips call it at their frames, and it passes that on.
class SpAttackEvent : public engine::Component {
public:
    // Values count on from 0 to StopMusic at 28, then jump to 100 and 200. ENUM_NAMES below
    // repeats the numbers: a new entry before LoopEnd would make that 6 here while the table still
    // says 5. Add new ones at the end of a run, and in both places.
    enum class EventType : int {
        ShotEvent,
        ShotEvent2,
        EffectEvent,
        ControlleOn, // the player has her back
        ControlleOff,
        LoopEnd,
        SpModelFlashOn,
        SpModelFlashOff,
        SpModelFlashOnGold,
        SpModelFlashOnBlue,
        SpModelFlashOnRed,
        SpModelFlashOnGreen,
        SpModelFlashOnWhite,
        BodyModelFlashOnGold,
        BodyModelFlashOnBlue,
        BodyModelFlashOnRed,
        BodyModelFlashOnGreen,
        BodyModelFlashOnWhite,
        BodyModelFlashOff,
        DelayedActivateSkill,
        TransAmEffectOnGold,
        TransAmEffectOnBlue,
        TransAmEffectOnRed,
        TransAmEffectOnGreen,
        TransAmEffectOnWhite,
        TransAmEffectOnParam,
        TransAmEffectOff,
        PlayMusic,
        StopMusic,
        SpComboMeleeArmOptionSync = 100,
        SpComboMeleeLegOptionSync,
        SpDeriveCheckStart = 200,
    };
    enum class SoundEventType : int { SeEvent, VoiceEvent, SeStopEvent, MusicFixTimeEvent, MusicEvent, MusicStopEvent };

    // Handlers in their order. An error ends one of them, and the animation goes on.
    template <class... A>
    class Callback {
    public:
        using Handler = std::function<void(A...)>;
        // An empty handler clears the list and adds nothing, so this also serves to remove all
        // handlers.
        void set(Handler handler) {
            handlers_.clear();
            add(std::move(handler));
        }
        void add(Handler handler) {
            // Empty functions are kept out because calling one throws std::bad_function_call.
            if (handler) handlers_.push_back(std::move(handler));
        }
        void operator()(A... arguments) const {
            // Runs over a copy, so a handler may call `set` or `add` on this same callback without
            // breaking the loop. Such a change counts from the next call on.
            for (const Handler& handler : std::vector(handlers_))
                engine::guarded("special attack", [&] { handler(arguments...); });
        }

    private:
        std::vector<Handler> handlers_;
    };
    using SpAttackEventCallback = Callback<EventType>;
    using SpAttackSoundEventCallback = Callback<SoundEventType, int>;
    using SpAttackEffectCallBack = Callback<EventType, int>;
    SpAttackEventCallback spAttackEventCallback;
    SpAttackSoundEventCallback spAttackSoundEventCallback;
    SpAttackEffectCallBack spEffectEventCallback;

    // Called by clips. Sounds and effects have numbers, which the table names.
    void Event(EventType type) { spAttackEventCallback(type); }
    void playSe(int number) { spAttackSoundEventCallback(SoundEventType::SeEvent, number); }
    void playVoice(int number) { spAttackSoundEventCallback(SoundEventType::VoiceEvent, number); }
    void stopSe(int number) { spAttackSoundEventCallback(SoundEventType::SeStopEvent, number); }
    void playMusicFixTime(int number) { spAttackSoundEventCallback(SoundEventType::MusicFixTimeEvent, number); }
    void playMusic(int number) { spAttackSoundEventCallback(SoundEventType::MusicEvent, number); }
    void stopMusic(int number) { spAttackSoundEventCallback(SoundEventType::MusicStopEvent, number); }
    // Effects with a number take their own callback. A clip that calls Event with EffectEvent
    // reaches spAttackEventCallback instead, without a number.
    void playEffect(int number) { spEffectEventCallback(EventType::EffectEvent, number); }

    void fields(engine::Fields& f) override;
};

ENUM_NAMES(SpAttackEvent::EventType, {"ShotEvent", 0}, {"ShotEvent2", 1}, {"EffectEvent", 2}, {"ControlleOn", 3},
           {"ControlleOff", 4}, {"LoopEnd", 5}, {"SpModelFlashOn", 6}, {"SpModelFlashOff", 7},
           {"SpModelFlashOnGold", 8}, {"SpModelFlashOnBlue", 9}, {"SpModelFlashOnRed", 10}, {"SpModelFlashOnGreen", 11},
           {"SpModelFlashOnWhite", 12}, {"BodyModelFlashOnGold", 13}, {"BodyModelFlashOnBlue", 14},
           {"BodyModelFlashOnRed", 15}, {"BodyModelFlashOnGreen", 16}, {"BodyModelFlashOnWhite", 17},
           {"BodyModelFlashOff", 18}, {"DelayedActivateSkill", 19}, {"TransAmEffectOnGold", 20},
           {"TransAmEffectOnBlue", 21}, {"TransAmEffectOnRed", 22}, {"TransAmEffectOnGreen", 23},
           {"TransAmEffectOnWhite", 24}, {"TransAmEffectOnParam", 25}, {"TransAmEffectOff", 26}, {"PlayMusic", 27},
           {"StopMusic", 28}, {"SpComboMeleeArmOptionSync", 100}, {"SpComboMeleeLegOptionSync", 101},
           {"SpDeriveCheckStart", 200})

/*
 * Passes the events of animation clips on to registered handlers. Clips call the small methods at
 * the end of the class, which hand the event to one of three callbacks: plain events, sounds with
 * a number, or effects with a number. Handlers run at once, inside the clip's call, and a callback
 * without handlers does nothing.
 */
#pragma once
#include "engine/Component.h"
#include "engine/Report.h"
#include <functional>

// Lies beside an animator of a special attack's model. Its clips call it at their frames, and it passes that on.
class SpAttackEvent : public engine::Component {
public:
    // Entries without a number count on from the one before, so a new one in the middle shifts
    // those after it, up to the next explicit number. StopMusic is 28 now and would become 29,
    // while the groups at 100 and 200 stay.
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
        // Drops all earlier handlers, also when the new one is empty, which then leaves none.
        void set(Handler handler) {
            handlers_.clear();
            add(std::move(handler));
        }
        void add(Handler handler) {
            // Calling an empty std::function throws, so none is stored.
            if (handler) handlers_.push_back(std::move(handler));
        }
        void operator()(A... arguments) const {
            // Runs over a copy, because a handler may call set or add on this same callback, which
            // would otherwise break the loop and could destroy the function that is running. A
            // handler added meanwhile is first called at the next event.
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
    // Goes to spEffectEventCallback alone; handlers of spAttackEventCallback hear of EffectEvent
    // only when a clip passes it to Event.
    void playEffect(int number) { spEffectEventCallback(EventType::EffectEvent, number); }

    void fields(engine::Fields& f) override;
};

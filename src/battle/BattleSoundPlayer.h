/*
 * Offers two ways to set the music: playBGM and stopBGM act directly, while the change calls only
 * queue a command that a state machine works off during eachUpdate().
 */
#pragma once
#include "core/FSMBase.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include <deque>

// A battle's music. What a skill changes it to comes and goes in turn, so that two changes never mix.
class BattleSoundPlayer : public engine::Component {
public:
    using Callback = std::function<void(bool success)>;

    static BattleSoundPlayer* Instance() { return instance_g.get(); } // null outside of battles

    void setup(bool isFade);
    // Fades or cuts as setup() has chosen.
    void playBGM(const std::string& musicId, Callback callback = nullptr) {
        playBGM(musicId, isEnableChangeFadeMusic_, std::move(callback));
    }
    void playBGM(const std::string& musicId, bool isFade, Callback callback);
    void stopBGM(float sec);
    engine::Routine loadBGM(std::vector<std::string> bgmList);

    void changePlayBGM(const std::string& musicId, Callback callback);
    void changePlayBGMFixTime(const std::string& musicId, Callback callback, float sec);
    void changeStopBgm(float stopSec); // back to what played before
    const std::string& LastMusicId() const { return lastMusicId_; }

    void created() override;
    void eachUpdate() override;

private:
    struct Command {
        bool isStop;
        std::string musicId;
        Callback callback;
        float sec;
    };
    int stateIdle(int signal);
    int stateChange(int signal);
    int stateReturn(int signal);
    Callback completion();
    void changeStopBGMMain(Callback callback, float stopSec);

    static inline engine::Ref<BattleSoundPlayer> instance_g;
    std::deque<Command> commandList_;
    // Has left the queue; it must stay until completion() has taken its callback.
    Command nowCommand_{};
    StateMachineBase::FSMBase state_;
    // isChanged_ holds from a skill's change until the return succeeds or stopBGM() is called.
    // isStoped_ holds during the fade back and refuses a second one.
    bool isEnableChangeFadeMusic_ = false, isChanged_ = false, isStoped_ = false;
    // What to return to while isChanged_ is set, otherwise what played before the last playBGM().
    std::string lastMusicId_;
};

#pragma once
#include "engine/EventSystem.h"
#include "gfx/Fader.h"
#include "ui/SystemButtonListener.h"
#include "ui/UniversalFadeCtrl.h"

namespace Common::UniversalFader {

// Covers the screen with the picture of its control and uncovers it. While it covers, the back key and all widgets are
// held, unless the caller says otherwise.
class UniversalFader : public ComponentEx, public ::Fx::IFader {
public:
    static constexpr float THRESHOLD = 0.0001f, FADE_SEC = 0.25f;

    engine::Run play(float targetAlpha, float seconds, std::function<void()> callback, bool disabledEventSystem,
                     bool useSysBtnListener);
    engine::Run play(bool tgtFaderVis, std::function<void()> callback, bool disabledEventSystem) {
        return play(tgtFaderVis ? 1.f : 0.f, FADE_SEC, std::move(callback), disabledEventSystem, true);
    }
    void play(bool tgtFaderVis, float seconds, std::function<void()> onComplete) override {
        play(tgtFaderVis ? 1.f : 0.f, seconds, std::move(onComplete), true, true);
    }
    engine::Run playWithoutBlockBtn(float targetAlpha, float seconds, std::function<void()> callback) {
        return play(targetAlpha, seconds, std::move(callback), false, false);
    }
    engine::Stream<engine::Unit> playAsStream(bool tgtFaderVis, bool disabledEventSystem);
    void stop(std::function<void()> callback = nullptr); // only calls back where a fade was running
    engine::Routine fading();
    bool IsRunning() const { return percentFadeInOrOut_ < 1; }
    bool CurrentTarget() const { return targetAlpha_ > 0.5f; } // is, or is becoming, covered
    UniversalFadeCtrl* Ctrl() const { return universalFadeCtrl_; }
    void setUniversalFadeCtrl(UniversalFadeCtrl* ctrl) { universalFadeCtrl_ = ctrl; }

    void created() override;
    void started() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine fade(float seconds, std::function<void()> callback);
    void release();
    void refreshDrawing();

    engine::Ref<UniversalFadeCtrl> universalFadeCtrl_;
    float percentFadeInOrOut_ = 1, lastAlpha_ = 0, currentAlpha_ = 0, targetAlpha_ = 0;
    engine::Run currentFadingCoroutine_;
    engine::Ref<InputSystem::SystemButtonListener> blockerSysBtnLstnr_;
    engine::EventSystem::Block disabledEventSystem_;
};

// The fades between pages, by name: each covers the screen with its picture, then opens a tip above it.
class TransitionFade {
public:
    enum class Trans {
        None,
        Home,
        StoryQuest,
        UpdateQuest,
        CharaList,
        ArmamentList,
        Party,
        Hanger,
        Gacha,
        Analize,
        Config,
        Laboratory,
        Festa
    };
    static TransitionFade& Instance();
    void setup(UniversalFader* fader) { fader_ = fader; }
    UniversalFader* Fader() const { return fader_; }
    void fadeOut(Trans trans, std::function<void()> callback);
    void fadeOut(uint32_t fadeId, uint32_t tipsId, std::function<void()> callback);
    void fadeIn(std::function<void()> callback);
    static void cacheClear();

private:
    engine::Ref<UniversalFader> fader_;
    engine::Serial disp_;
};

// The layer above, with something to read while the game loads.
class Tips {
public:
    static Tips& Instance();
    void setup(UniversalFader* fader) { fader_ = fader; }
    UniversalFader* Fader() const { return fader_; }
    static uint32_t getUniTipsid(uint32_t tipsId); // one of a group, by chance
    engine::Run open(uint32_t tipsId, std::function<void()> callback = nullptr);
    engine::Run close(std::function<void()> uncovered, float seconds, std::function<void()> unloaded, bool callGC);
    bool IsUniversalFadeCtrlSetupFinish() const { return !isBusy_; }
    static void cacheClear();

private:
    engine::Ref<UniversalFader> fader_;
    engine::Serial disp_;
    bool isBusy_ = false;
};

}

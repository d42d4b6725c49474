// Plays a sound effect out of a list.
#include "core/ComponentEx.h"
#include "debug/sandbox/Chooser.h"
#include "engine/Time.h"
#include "sound/Player.h"

namespace Sandbox::SoundEffectTest {

enum class SeList { se_0001, se_0021, se_0023, se_0025, se_0032, se_0034, jingle_0003 };
ENUM_NAMES(SeList, {"se_0001", 0}, {"se_0021", 1}, {"se_0023", 2}, {"se_0025", 3}, {"se_0032", 4}, {"se_0034", 5},
           {"jingle_0003", 6})

class TestRootPage : public ComponentEx {
public:
    void started() override {
        engine::Time::setTargetFrameRate(60);
        Sound::Player::setup(engine::whileAlive(*this, [this] { isBegan_ = true; }));
    }

    void eachUpdate() override {
        if (std::exchange(isReady_, false)) Sound::Player::playSE(base::enumNames<SeList>()[size_t(currentSe_)].name);
    }

    void immediateGui() override {
        if (!isBegan_) return;
        choose(0, currentSe_);
        if (engine::Gui::button(engine::Rect{230, 10, 100, 20}, "play")) isReady_ = true;
    }

private:
    SeList currentSe_ = SeList::se_0001;
    bool isBegan_ = false, isReady_ = false;
};

}

COMPONENT(Sandbox::SoundEffectTest::TestRootPage)

#include "debug/SoundPage.h"
#include "app/Configs.h"
#include "core/RxEx.h"
#include "engine/Stream.h"
#include "engine/Time.h"
#include "engine/widgets/Text.h"
#include "sound/CorePlayer.h"
#include "sound/MirelVoicePlayer.h"
#include "sound/Player.h"
#include <set>

namespace Debug {

COMPONENT(SoundPage)

using Sound::MirelVoicePlayer;
using Sound::Player;

void SoundPage::fields(engine::Fields& f) { f("report_", report_); }

void SoundPage::started() { start(play()); }

void SoundPage::note(const std::string& what) {
    report_->setText(report_->text() + std::to_string(engine::Time::frame()) + " " + what + "\n");
}

engine::Routine SoundPage::play() {
    co_await engine::until(Player::IsValid); // the page above sets it up
    note("sound is ready");

    const int old = Player::playSE("button_positive");
    while (Player::isSEPlaying(old)) co_await engine::nextFrame();
    playEffects();
    note(Player::isSEPlaying(old) ? "the old handle lives" : "the old handle is dead");
    Player::stopAllSE();

    for (const char* music : {"bgm_home", "bgm_home", "bgm_nowhere", "bgm_damaged", "bgm11"}) {
        const bool isPlaying = co_await change(music);
        note(std::string(music) + (isPlaying ? " begins" : " doesn't begin"));
    }
    co_await engine::seconds(2);
    note("now " + Player::getPlayingMusicId() + " at " + std::to_string(int(Player::getPlayingBGMTime())) + " s");

    Player::unloadBGM();
    Player::playBGM("bgm_home", [this](bool success) { note(success ? "played" : "stopped while it loads"); });
    Player::stopBGM();
    const bool isAgain = co_await change("bgm_home");
    note(isAgain ? "it plays when asked again" : "it stays silent");
    co_await playVoices();
    note("over");
}

void SoundPage::playEffects() {
    std::set<int> handles;
    int last = 0;
    for (int i = 0; i < 21; i++) { // of those that are alike only one begins in a frame
        last = Configs::SoundCorePlayer()->playSE("system_dialog_open", std::to_string(i));
        handles.insert(last);
    }
    handles.erase(-1);
    note(std::to_string(handles.size()) + " effects, then " + std::to_string(last));
}

engine::RoutineOf<bool> SoundPage::change(std::string musicId) {
    co_return co_await RxEx::makeFromCB<bool>(
        [musicId](Player::Callback begun) { Player::changeBGMFade(musicId, 1, 1, std::move(begun)); });
}

engine::Routine SoundPage::playVoices() {
    auto* voices = Configs::SoundCorePlayer()->object()->getOrAdd<MirelVoicePlayer>();
    voices->setup();
    voices->setBusAnalyzer(true);
    co_await voices->loadVoiceAsset("voice_battle_sys", "voice_battle_sys", "voice_battle_sys");
    const int first = voices->playVoice("voice_battle_sys", "sys_start", 99);
    const int second = voices->playVoice("voice_battle_sys", "sys_warning", 99);
    note(first == second && first != -1 ? "one speaker, one handle" : "two handles");
    float loudest = 0;
    while (voices->isPlayVoice(second)) {
        loudest = std::max(loudest, voices->RMSLevel());
        co_await engine::nextFrame();
    }
    note(loudest > 0.01f ? "the voice is heard" : "the voice is silent");
    co_await RxEx::makeFromCB([voices](std::function<void()> over) { voices->loadVoiceAsset("voice_damaged", over); });
    note(voices->getLoadedList().size() == 1 ? "only the damaged lines are missing" : "its load stays behind");
}

}

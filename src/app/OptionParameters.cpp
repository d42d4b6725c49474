/*
 * Loads the player's options from the preferences, writes later changes back and passes the sound
 * options on to the players. `setup` ties this together: it loads every option, lets the server's
 * values replace stored ones, and only then subscribes. Options enter themselves in one list on
 * construction, and loading, keeping and deleting all walk that list.
 */
#include "app/OptionParameters.h"
#include "base/Convert.h"
#include "engine/files/Preferences.h"
#include "engine/machine/Device.h"
#include "net/webapi/records/CommonPlayer.h"
#include "sound/MirelVoicePlayer.h"
#include "sound/Player.h"
#include "ui/AutoSafeAreaRectTransform.h"

namespace Config {

namespace Preferences = engine::Preferences;

// A bool is true only for a stored 1, and an enum is kept as its number. An `int64_t` travels as
// text; missing or unreadable text gives 0, and `absent_` is not asked.
template <class T>
void OptionParameters::Option<T>::load() {
    const std::string name = key();
    if constexpr (std::is_same_v<T, bool>)
        this->set(Preferences::getInt(name, absent_) == 1);
    else if constexpr (std::is_same_v<T, int> || std::is_enum_v<T>)
        this->set(T(Preferences::getInt(name, int(absent_))));
    else if constexpr (std::is_same_v<T, float>)
        this->set(Preferences::getFloat(name, absent_));
    else if constexpr (std::is_same_v<T, int64_t>)
        this->set(base::tryParse<int64_t>(Preferences::getText(name, "0")).value_or(0));
    else
        this->set(Preferences::getText(name, absent_));
}

template <class T>
engine::Subscription OptionParameters::Option<T>::keep() {
    return this->subscribe([name = key()](const T& value) {
        if constexpr (std::is_same_v<T, float>)
            Preferences::setFloat(name, value);
        else if constexpr (std::is_same_v<T, int64_t>)
            Preferences::setText(name, std::to_string(value));
        else if constexpr (std::is_same_v<T, std::string>)
            Preferences::setText(name, value);
        else
            Preferences::setInt(name, int(value));
    });
}

// The two templates above are defined only here, so each type used by an option needs its line; a
// new type without one fails to link.
template class OptionParameters::Option<bool>;
template class OptionParameters::Option<int>;
template class OptionParameters::Option<int64_t>;
template class OptionParameters::Option<float>;
template class OptionParameters::Option<std::string>;
template class OptionParameters::Option<OptionParameters::QualityType>;

static int64_t nowInTicks() { return engine::device().now().utcTicks(); }

void OptionParameters::setup(const WebApi::Decoder::CommonSettingType& optionSettings) {
    // Dropped before loading, or a second `setup` would send the loaded values through the old
    // listeners as well.
    disposable_.clear();
    for (OptionBase* option : options_) {
        // The list follows the order of declaration, so the battle options are already loaded
        // here. With battle quality Hi and no stored online quality, online becomes Hi; it is then
        // written under its own key and no longer follows battle.
        if (option == &OnlineResolutionType) OnlineResolutionType.setAbsent(BattleResolutionType);
        if (option == &OnlineQuality) OnlineQuality.setAbsent(BattleQuality);
        option->load();
    }
    ::Core::SafeArea::AutoSafeAreaRectTransform::setForceSet9x16(IsForce9x16Mode.value() == 1);
    if (optionSettings) {
        IsFamilySafetyLock = optionSettings.ParentalPass() == 1;
        IsPurchaseNotification = optionSettings.Stopper() == 1;
        IsPushNotification = optionSettings.PushNotify() == 1;
    }
    lastTimeTick_ = nowInTicks();

    // A newcomer hears the present value at once, so the players learn what was loaded, and every key is written.
    using ::Sound::MirelVoicePlayer;
    disposable_.add(SeVolume.subscribe([](float volume) { ::Sound::Player::setSeVolume(volume); }));
    disposable_.add(BgmVolume.subscribe(::Sound::Player::setBGMVolume));
    disposable_.add(VoiceVolume.subscribe([](float volume) {
        if (auto voices = MirelVoicePlayer::Instance()) voices->setVolume(volume);
    }));
    disposable_.add(IsEnableSe.subscribe(::Sound::Player::setSeEnable));
    disposable_.add(IsEnableBgm.subscribe(::Sound::Player::setBgmEnable));
    disposable_.add(IsEnableVoice.subscribe([](bool isEnable) {
        if (auto voices = MirelVoicePlayer::Instance()) voices->setEnable(isEnable);
    }));
    for (OptionBase* option : options_) disposable_.add(option->keep());
}

void OptionParameters::save() { Preferences::save(); }

void OptionParameters::deleteAll() {
    // Serves only as a list of keys: it is neither loaded nor subscribed, and the options in use
    // keep their values.
    OptionParameters all;
    for (OptionBase* option : all.options_)
        if (option != &all.PlayTime) Preferences::erase(option->key());
    Preferences::save();
}

// Pausing adds the time since the last mark; resuming only moves the mark, so time in the
// background is left out. Marked at 100, paused at 160, resumed at 500 and paused at 530, the play
// time grows by 60 + 30 = 90.
void OptionParameters::updateTime(bool isResume) {
    const int64_t now = nowInTicks();
    if (!isResume) PlayTime = PlayTime.value() + now - lastTimeTick_;
    lastTimeTick_ = now;
}

void OptionParameters::resetSandboxSetting() {
    for (Switch* option :
         {&IsAutoPilot, &IsFastInputBattle, &IsPrecedeInputGearSkill, &IsAnalyzeNotification,
          &IsCompleteBattleOperation, &IsNeverSleep, &IsUseDeviceResolution, &IsUseDeviceFrameRate, &IsTitleSoundMute})
        *option = false;
    IsForce9x16Mode = 0;
    for (Switch* option : {&IsReverseCamCtrl, &IsEnableBtlSnapMode, &IsEnableMouseMode, &IsEnableLandscapeMode})
        *option = false;
    BattleKeyBind = "";
}

}

#pragma once
#include "engine/Stream.h"

namespace WebApi::Decoder {
class CommonSettingType;
}

namespace Config {

// What the player has chosen. Every option is a value whose changes can be heard, and is kept in the preferences under
// "OPTION_" and its name:
//
//     Singleton<Config::OptionParameters>::Instance()->IsTapEffect = false;
class OptionParameters {
public:
    enum class QualityType { Low, Mid, Hi, Auto };

    class OptionBase {
    public:
        OptionBase(OptionParameters* owner, const char* name) : name_(name) { owner->options_.push_back(this); }
        OptionBase(const OptionBase&) = delete;
        virtual ~OptionBase() = default;
        std::string key() const { return getKey(name_); }
        virtual void load() = 0;
        virtual engine::Subscription keep() = 0; // writes every change back

    private:
        const char* name_;
    };
    template <class T>
    class Option : public OptionBase, public engine::Reactive<T> {
    public:
        Option(OptionParameters* owner, const char* name, T absent = {}) : OptionBase(owner, name), absent_(absent) {}
        using engine::Reactive<T>::operator=;
        engine::Reactive<T>& operator()() { return *this; }
        void load() override;
        engine::Subscription keep() override;
        void setAbsent(T value) { absent_ = value; } // what counts where nothing is stored

    private:
        T absent_;
    };
    using Switch = Option<bool>;
    using Integer = Option<int>;
    using Number = Option<float>;
    using Text = Option<std::string>;
    using Quality = Option<QualityType>;

private:
    std::vector<OptionBase*> options_; // first of all: the others enter themselves

public:
    // Sound
    Number SeVolume{this, "SeVolume", 1.0f};
    Number BgmVolume{this, "BgmVolume", 0.75f};
    Number VoiceVolume{this, "VoiceVolume", 1.0f};
    Switch IsEnableSe{this, "IsEnableSe", true};
    Switch IsEnableBgm{this, "IsEnableBgm", true};
    Switch IsEnableVoice{this, "IsEnableVoice", true};

    Integer FolderId{this, "FolderId", 255}; // open groups of the option window, as bits; 128: the sandbox is closed

    // Graphics; they count when the presets are made anew
    Quality HomeResolutionType{this, "HomeResolutionType", QualityType::Auto};
    Quality HomeFpsType{this, "HomeFpsType", QualityType::Low};
    Quality HomeQuality{this, "HomeQuality", QualityType::Auto};
    Quality BattleResolutionType{this, "BattleResolutionType", QualityType::Auto};
    Quality BattleFpsType{this, "BattleFpsType", QualityType::Hi};
    Quality PostFilterType{this, "PostFilterType", QualityType::Low};
    Quality HomeTextureResolutionType{this, "HomeTextureResolutionType", QualityType::Hi};
    Quality BattleTextureResolutionType{this, "BattleTextureResolutionType", QualityType::Auto};
    Quality BattleQuality{this, "BattleQuality", QualityType::Auto};
    Quality OnlineResolutionType{this, "OnlineResolutionType"}; // absent: as in battle
    Quality OnlineQuality{this, "OnlineQuality"};

    // Home
    Integer HomeAvatarCapacity{this, "HomeAvatarCapacity", 3};
    Switch HomePartySync{this, "HomePartySync", true};
    Switch HomeClosedCaption{this, "HomeClosedCaption"};

    // Battle
    Integer BattleUILayout{this, "BattleUILayout"};
    Integer BattleCameraSetting{this, "BattleCameraSetting"}; // 0 near, 1 middle, 2 far
    Switch IsBattleOperationAssistance{this, "IsBattleOperationAssistance", true};
    Switch IsBattleEnableTargetChangeButton{this, "IsBattleEnableTargetChangeButton"};
    Switch IsAutoProximityCombat{this, "IsAutoProximityCombat", true};
    Switch IsTapTargetChange{this, "IsTapTargetChange", true};
    Switch IsTapTargetBtnPos{this, "IsTapTargetBtnPos"};
    Switch IsBattleEnableBuyGemAtContinue{this, "IsBattleEnableBuyGemAtContinue"};
    Text BattleUIArrange{this, "BattleUIArrange"};
    Integer BattleUIArrangeIdx{this, "BattleUIArrangeIdx"};
    Switch IsBattleUIArrange{this, "IsBattleUIArrange"};
    Integer BattleDamageShowMode{this, "BattleDamageShowMode"}; // 0 all, 1 the own ones, 2 none
    Number SwipeSensitivity{this, "SwipeSensitivity", 0.5f};
    Switch IsBattleButtonMultiTapSupport{this, "IsBattleButtonMultiTapSupport"};
    Switch IsBattleButtonPressedBeginSupport{this, "IsBattleButtonPressedBeginSupport"};
    Switch IsAutoPilot{this, "IsAutoPilot"};

    // Sandbox
    Switch IsFastInputBattle{this, "IsFastInputBattle"};
    Switch IsPrecedeInputGearSkill{this, "IsPrecedeInputGearSkill"};
    Switch IsAnalyzeNotification{this, "IsAnalyzeNotification"};
    Switch IsCompleteBattleOperation{this, "IsCompleteBattleOperation"};
    Switch IsNeverSleep{this, "IsNeverSleep"};
    Switch IsUseDeviceResolution{this, "IsUseDeviceResolution"};
    Switch IsUseDeviceFrameRate{this, "IsUseDeviceFrameRate"};
    Switch IsTitleSoundMute{this, "IsTitleSoundMute"};
    Integer IsForce9x16Mode{this, "IsForce9x16Mode"}; // 1 everywhere, 2 in scenarios only
    Switch IsReverseCamCtrl{this, "IsReverseCamCtrl"};
    Switch IsEnableBtlSnapMode{this, "IsEnableBtlSnapMode"};
    Switch IsEnableMouseMode{this, "IsEnableMouseMode"};
    Switch IsEnableLandscapeMode{this, "IsEnableLandscapeMode"};
    Text BattleKeyBind{this, "BattleKeyBind"};

    // Suggested equipment
    Integer SuggestTarget{this, "SuggestTarget"}; // 0 the whole party, else one by one
    Switch IsSuggestSearchInEquip{this, "IsSuggestSearchInEquip", true};
    Switch IsSuggestConfirm{this, "IsSuggestConfirm", true};

    // Dialogs
    Switch IsShowGPWin{this, "IsShowGPWin", true};
    Switch IsShowRewardWin{this, "IsShowRewardWin", true};
    Switch IsGoldAnimaOverflowWin{this, "IsGoldAnimaOverflowWin", true};
    Switch IsShellOverflowWin{this, "IsShellOverflowWin", true};

    // Kept by the server
    Switch IsFamilySafetyLock{this, "IsFamilySafetyLock"};
    Switch IsPurchaseNotification{this, "IsPurchaseNotification"};
    Switch IsPushNotification{this, "IsPushNotification"};

    Switch IsTapEffect{this, "IsTapEffect", true};
    Switch IsAssetUpdateCheck{this, "IsAssetUpdateCheck"};
    Switch IsAddMenuItemSupporterNothing{this, "IsAddMenuItemSupporterNothing"};
    Option<int64_t> PlayTime{this, "PlayTime"}; // with the game in front, in ticks of 100 ns

    // Loads them all and begins to write changes back. Without settings of the server the stored ones count.
    void setup(const WebApi::Decoder::CommonSettingType& optionSettings);
    void save();
    static void deleteAll(); // but for the play time; the defaults count from the next `setup` on
    void updateTime(bool isResume);
    void resetSandboxSetting();
    void Dispose() { disposable_.clear(); }
    static std::string getKey(const std::string& name) { return "OPTION_" + name; }

private:
    int64_t lastTimeTick_ = 0;
    engine::Composite disposable_;
};

}

#pragma once
#include "battle/hud/buttons/BattleInput.h"
#include <functional>

namespace UI {
class UIButtonEx;
class UITextEx;
}
namespace engine {
class Animator;
}

namespace BattleUI::Tutorial {

// Tips that explain the display: each comes once, when it can be used for the first time. The game stands until a tap,
// Escape, the key that shoots or one of what it tells about, or for five seconds. Who presses that gets it then.
class UITutorialCtrl : public ComponentEx {
public:
    enum class Type : int { SPSkill, Skill, ChangeTarget, ChangeUnit, Supporter };

    static void create(std::function<void(UITutorialCtrl*)> callback);              // null where nobody has it
    void addWindow(std::function<void()> callback, const std::vector<Type>& types); // these, and no others
    bool isPlayingAnyone() const { return playing_; }

    void created() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    struct Tip {
        Type type{};
        engine::Vector2 pos_, anchor_{0.5f, 0.5f};
        std::string titleStr_, noteStr_;                           // of the table of messages
        bool useLeft_ = false, useDown_ = true, useRight_ = false; // which arrows point
        bool isEnabled = false, isPlayed = false;
        void fields(engine::Fields& f);
    };
    static bool isPlayTiming(Type type);
    void play(Tip& tip);
    void pointAt(Type type);
    void goOn(BattleInput::ButtonType wanted); // the player has read it
    void stop();
    void onEnd();

    std::vector<Tip> tips_;
    engine::Ref<UI::UIButtonEx> collider_; // over the whole display
    engine::Ref<engine::Object> tap_;      // says that a tap goes on
    engine::Ref<engine::RectTransform> root_;
    engine::Ref<engine::Animator> anim_;
    engine::Ref<UI::UITextEx> title_, note_;
    engine::Ref<engine::Object> left_, down_, right_;
    float waitTime_ = 1, elapsedTime_ = 0;
    std::array<bool, size_t(BattleInput::ButtonType::Max)> held_{}; // keys
    BattleInput::ButtonType wanted_{};                              // as soon as the fight goes on
    Tip* playing_ = nullptr;
};

}

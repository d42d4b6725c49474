#include "battle/hud/UITutorialCtrl.h"
#include "app/Configs.h"
#include "assets/SceneResources.h"
#include "base/EnumNames.h"
#include "battle/Battle.h"
#include "battle/ScenarioPlayerBattle.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/buttons/UISkillButton.h"
#include "battle/hud/party/UIReserveSupporter.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Diagnostics.h"
#include "core/time/AppTime.h"
#include "engine/RectTransform.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Input.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/FingerInput.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/text/UITextEx.h"
#include <algorithm>

namespace BattleUI::Tutorial {
ENUM_NAMES(UITutorialCtrl::Type, {"SPSkill", 0}, {"Skill", 1}, {"ChangeTarget", 2}, {"ChangeUnit", 3}, {"Supporter", 4})
}
COMPONENT(BattleUI::Tutorial::UITutorialCtrl)

namespace BattleUI::Tutorial {

using Button = BattleInput::ButtonType;

void UITutorialCtrl::Tip::fields(engine::Fields& f) {
    f("type", type);
    f("pos_", pos_);
    f("anchor_", anchor_);
    f("titleStr_", titleStr_);
    f("noteStr_", noteStr_);
    f("useLeft_", useLeft_);
    f("useDown_", useDown_);
    f("useRight_", useRight_);
}
void UITutorialCtrl::fields(engine::Fields& f) {
    f("tips_", tips_);
    f("collider_", collider_);
    f("tap_", tap_);
    f("root_", root_);
    f("anim_", anim_);
    f("title_", title_);
    f("note_", note_);
    f("left_", left_);
    f("down_", down_);
    f("right_", right_);
    f("waitTime_", waitTime_);
}

void UITutorialCtrl::create(std::function<void(UITutorialCtrl*)> callback) {
    auto* display = BattleUICtrl::Instance();
    auto source = SceneResources::loadAsync<engine::Object>("UITutorialCtrl");
    if (!display || !source) return callback(nullptr);
    source->subscribe(
        [=, parent = engine::Ref<engine::RectTransform>(display->getImportantMessageRoot())](
            const engine::Ref<engine::Object>& found) {
            callback(found && parent ? engine::instantiate(found, parent.get())->get<UITutorialCtrl>() : nullptr);
        },
        [callback](std::exception_ptr error) {
            Diagnostics::Error::warn("UITutorialCtrl: " + engine::textOf(error));
            callback(nullptr);
        });
}

void UITutorialCtrl::addWindow(std::function<void()> callback, const std::vector<Type>& types) {
    for (Tip& tip : tips_) tip.isEnabled = std::ranges::find(types, tip.type) != types.end();
    if (callback) callback();
}

// --- when each of them comes

static bool isReady(SkillType type) {
    const UISkillButton* button = BattleUICtrl::Instance()->getSkillButton(type);
    const auto* skill = button ? button->ActiveSkill() : nullptr;
    return skill && skill->getState() == UnitCtrl::Skill::ActiveSkill::State::Wait;
}
static bool isEnemyInView() {
    const auto* ctrl = BattleCameraCtrl::Instance();
    const engine::Camera* camera = ctrl ? ctrl->getCameraComponent() : nullptr;
    return camera && std::ranges::any_of(UnitManager::Instance()->getEnemyList(), [&](const auto& enemy) {
               const TargetBase* target = enemy ? enemy->getTargetBaseFirst() : nullptr;
               const engine::Vector3 seen =
                   target ? camera->worldToViewport(target->transform()->position()) : engine::Vector3(-1, -1, -1);
               return seen.x >= 0 && seen.x <= 1 && seen.y >= 0 && seen.y <= 1 && seen.z > 0;
           });
}

bool UITutorialCtrl::isPlayTiming(Type type) {
    auto* display = BattleUICtrl::Instance();
    if (type == Type::ChangeTarget)
        return display->OptionParam().HasFlagOutLock() && display->isActiveArrows() && !isEnemyInView();
    if (UnitManager::Instance()->getEnemyListCount() == 0) return false;
    switch (type) {
    case Type::SPSkill: return isReady(SkillType::Special);
    case Type::Skill: return isReady(SkillType::First) && isReady(SkillType::Second);
    case Type::ChangeUnit: return !display->UnitIcons()->Reserve().empty();
    case Type::Supporter: return display->UnitIcons()->Supporter() && display->UnitIcons()->Supporter()->Unit();
    default: return false;
    }
}

// What a tip tells about.
static std::vector<Button> buttonsOf(UITutorialCtrl::Type type) {
    using Type = UITutorialCtrl::Type;
    switch (type) {
    case Type::SPSkill: return {Button::SkillSp};
    case Type::Skill: return {Button::SkillTop, Button::SkillButtom};
    case Type::ChangeTarget: return {Button::Lock_L, Button::Lock_R, Button::Change};
    case Type::ChangeUnit: return {Button::Change1, Button::Change2};
    case Type::Supporter: return {Button::Supporter};
    }
    return {};
}

// What it points at.
static std::vector<const engine::Component*> subjectsOf(UITutorialCtrl::Type type) {
    using Type = UITutorialCtrl::Type;
    auto* display = BattleUICtrl::Instance();
    switch (type) {
    case Type::SPSkill: return {display->getSkillButton(SkillType::Special)};
    case Type::Skill: return {display->getSkillButton(SkillType::First), display->getSkillButton(SkillType::Second)};
    case Type::ChangeUnit: return {display->UnitIcons()->Reserve().back()};
    case Type::Supporter: return {display->UnitIcons()->Supporter()};
    default: return {};
    }
}

// Above the button, or in the middle above two, wherever the player has put them.
void UITutorialCtrl::pointAt(Type type) {
    const auto subjects = subjectsOf(type);
    if (subjects.empty()) return;
    engine::Vector3 place;
    float height = 0;
    for (const engine::Component* subject : subjects) {
        place = place + subject->transform()->position() * (1 / float(subjects.size()));
        if (const auto* rect = subject->object()->rect()) height = rect->size().y / 2;
    }
    constexpr float gap = 26;
    engine::Transform* arrow = down_->transform();
    arrow->setPosition(place);
    arrow->setLocalPosition(arrow->localPosition() + engine::Vector3(0, height * float(subjects.size()) + gap, 0));
}

// --- one after the other

void UITutorialCtrl::created() {
    collider_->onClick.add([this] {
        const auto* input = BattleInput::Instance();
        if (!playing_) return;
        for (const Button button : buttonsOf(playing_->type))
            if (input && input->isAt(button, engine::Input::mousePosition())) return goOn(button);
        goOn(Button::None);
    });
    collider_->object()->setActive(false);
    root_->object()->setActive(false);
    tap_->setActive(false);
}

static bool isAnybodySpeaking() { // or her words would stand half written behind it
    const auto* talk = Battle::Instance() ? Battle::Instance()->ScenarioBattle() : nullptr;
    return talk && talk->IsPlaying();
}

void UITutorialCtrl::eachUpdate() {
    const auto* display = BattleUICtrl::Instance();
    if (!display || !UnitManager::Instance()) return;
    if (!playing_) {
        constexpr float calm = 0.3f; // or it would break off a tap or a flick
        const bool isBusy = !display->IsVisible() || Common::AppTime::Instance()->IsPause() ||
                            InputSystem::FingerInput::isPressedGlobal() || isAnybodySpeaking();
        elapsedTime_ = isBusy ? 0 : elapsedTime_ + engine::Time::unscaledDelta();
        if (elapsedTime_ < calm) return;
        for (Tip& tip : tips_)
            if (tip.isEnabled && !tip.isPlayed && isPlayTiming(tip.type)) return play(tip);
        return;
    }
    constexpr float stopTime = 5;
    elapsedTime_ += engine::Time::unscaledDelta();
    const auto isPressed = [this, input = BattleInput::Instance()](Button key) {
        const bool wasHeld = std::exchange(held_[size_t(key)], input && input->isHeld(key));
        return held_[size_t(key)] && !wasHeld;
    };
    for (const Button key : buttonsOf(playing_->type)) // also while it fades
        if (isPressed(key)) goOn(key);
    if (!playing_->isPlayed) {
        if (isPlayTiming(playing_->type)) pointAt(playing_->type); // wherever the window has it now
        tap_->setActive(elapsedTime_ > waitTime_);
        constexpr float readTime = 2.5f; // who fights by that key presses it all the time
        const bool isShot = isPressed(Button::Tap) && elapsedTime_ > readTime;
        const bool isKeyTap = InputSystem::SystemButtonListener::isNextKeyTapped(*collider_->object());
        if (display->IsEscTapped() || isKeyTap || isShot) goOn(Button::None);
        if (elapsedTime_ > stopTime) stop();
    } else if (const auto now = anim_->current(); now.is("Out") && now.time >= 1) {
        onEnd();
    }
}

void UITutorialCtrl::play(Tip& tip) {
    playing_ = &tip;
    held_.fill(true); // what is held since before means something else
    elapsedTime_ = 0;
    Common::AppTime::Instance()->pause();
    collider_->object()->setActive(true);
    root_->object()->setActive(true);
    root_->setAnchors(tip.anchor_, tip.anchor_);
    root_->setAnchoredPosition(tip.pos_);
    title_->setText(Configs::getMessageStr(tip.titleStr_));
    note_->setText(Configs::getMessageStr(tip.noteStr_));
    left_->setActive(tip.useLeft_);
    down_->setActive(tip.useDown_);
    right_->setActive(tip.useRight_);
    pointAt(tip.type);
}

void UITutorialCtrl::goOn(Button wanted) {
    if (elapsedTime_ <= waitTime_) return;
    if (wanted != Button::None) wanted_ = wanted;
    stop();
}

void UITutorialCtrl::stop() {
    if (!playing_ || std::exchange(playing_->isPlayed, true)) return;
    tap_->setActive(false);
    anim_->setTrigger("ToOut");
}

void UITutorialCtrl::onEnd() {
    playing_ = nullptr;
    elapsedTime_ = 0;
    collider_->object()->setActive(false); // until now the battle stands, and would lose a tap
    root_->object()->setActive(false);
    Common::AppTime::Instance()->play();
    const Button wanted = std::exchange(wanted_, Button::None);
    if (auto* input = BattleInput::Instance()) input->executeLate(wanted);
}

void UITutorialCtrl::destroyed() {
    if (std::exchange(playing_, nullptr)) Common::AppTime::Instance()->play();
}

}

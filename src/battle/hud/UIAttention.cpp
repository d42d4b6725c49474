#include "battle/hud/UIAttention.h"
#include "assets/SceneResources.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/buttons/UICombat.h"
#include "battle/hud/buttons/UISkillButton.h"
#include "battle/hud/party/UIReserveSupporter.h"
#include "core/Diagnostics.h"
#include "engine/RectTransform.h"
#include "engine/Report.h"
#include "engine/animation/Animator.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"

COMPONENT(BattleUI::UIAttention)

namespace BattleUI {

void UIAttention::fields(engine::Fields& f) {
    f("root_", root_);
    f("anim_", anim_);
    f("textAnim_", textAnim_);
    f("text_", text_);
}

void UIAttention::create(std::function<void(UIAttention*)> callback, engine::RectTransform* rootNode) {
    auto* display = BattleUICtrl::Instance();
    const engine::Ref<engine::RectTransform> parent =
        rootNode || !display ? rootNode : display->getImportantMessageRoot();
    auto source = SceneResources::loadAsync<engine::Object>("UIAttention");
    if (!source || !parent) return callback(nullptr);
    source->subscribe(
        [=](const engine::Ref<engine::Object>& found) {
            callback(found && parent ? engine::instantiate(found, parent.get())->get<UIAttention>() : nullptr);
        },
        [callback](std::exception_ptr error) {
            Diagnostics::Error::warn("UIAttention: " + engine::textOf(error));
            callback(nullptr);
        });
}

// --- buttons

// All but one can't be used; none: all can.
static void lockOthers(std::optional<UIAttention::Type> free) {
    using enum UIAttention::Type;
    auto* display = BattleUICtrl::Instance();
    if (!display) return;
    const auto isFree = [&](UIAttention::Type type) { return !free || *free == type; };
    const auto& skills = display->getSkillButtonList();
    constexpr UIAttention::Type skillTypes[] = {SPSkill, ArmSkill, LegSkill};
    for (size_t i = 0; i < std::min(skills.size(), std::size(skillTypes)); ++i)
        if (skills[i]) skills[i]->forceLock(!isFree(skillTypes[i]));
    if (display->CombatButton()) display->CombatButton()->setLock(!isFree(Combat));
    const auto& others = display->UnitIcons()->Reserve();
    constexpr UIAttention::Type otherTypes[] = {Reserve1, Reserve2};
    for (size_t i = 0; i < std::min(others.size(), std::size(otherTypes)); ++i)
        if (others[i]) others[i]->setEnable(isFree(otherTypes[i]));
    if (auto* supporter = display->UnitIcons()->Supporter()) supporter->setEnable(isFree(Supporter));
}

static engine::RectTransform* rectOf(UIAttention::Type type) {
    using enum UIAttention::Type;
    auto* display = BattleUICtrl::Instance();
    if (!display) return nullptr;
    const auto rect = [](const ComponentEx* part) { return part ? part->rectTransform() : nullptr; };
    const auto& others = display->UnitIcons()->Reserve();
    switch (type) {
    case SPSkill: return rect(display->getSkillButton(SkillType::Special));
    case ArmSkill: return rect(display->getSkillButton(SkillType::First));
    case LegSkill: return rect(display->getSkillButton(SkillType::Second));
    case Combat: return rect(display->CombatButton());
    case Reserve1: return others.empty() ? nullptr : rect(others[0]);
    case Reserve2: return others.size() < 2 ? nullptr : rect(others[1]);
    case Supporter: {
        const auto* supporter = display->UnitIcons()->Supporter();
        return supporter && supporter->object()->isActive() ? rect(supporter) : nullptr;
    }
    default: return nullptr;
    }
}

void UIAttention::attention(Type type) {
    auto* display = BattleUICtrl::Instance();
    if (type == Type::Reserve2 && display && display->UnitIcons()->Reserve().size() < 2) type = Type::Reserve1;
    frame(rectOf(type));
    lockOthers(type);
}

void UIAttention::frame(engine::RectTransform* rect) {
    framed_ = rect;
    follow();
    if (rect && anim_) anim_->setTrigger("in");
}

// The button stands elsewhere once the window has another shape.
void UIAttention::follow() {
    if (!framed_ || !root_) return;
    root_->setPosition(framed_->pointToWorld({framed_->rect().centre().x, framed_->rect().centre().y, 0}));
    root_->setSizeDelta(framed_->size());
}

void UIAttention::inattention() {
    if (anim_) anim_->setTrigger("out");
    lockOthers({});
}

// --- words

void UIAttention::showText(const std::string& text) {
    if (text_) text_->setText(text);
    setActiveText(true);
    if (!textAnim_) return;
    textAnim_->setFlag("in", true);
    textAnim_->setFlag("out", false);
}
void UIAttention::stopText() {
    if (textAnim_) textAnim_->setFlag("out", true);
}
void UIAttention::setActiveText(bool isActive) {
    if (textAnim_) textAnim_->object()->setActive(isActive);
}

}

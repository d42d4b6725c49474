/*
 * Builds a button for each answer, places them with the question and records which one was tapped.
 * After setup, the title, layout and commands are given, then show opens the choice and the caller
 * polls IsSelected. The layout has to be set before the commands, since each added command places
 * all the buttons anew. onDecide stores the answer and closes; close removes the buttons but keeps
 * the stored result readable.
 */
#include "scenario/view/CommandSelector.h"
#include "assets/SceneResources.h"
#include "engine/Stream.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Graphic.h"
#include "sound/Player.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"

namespace Script {

COMPONENT(CommandSelector)

constexpr double UnseenSec = 0.6; // whoever taps so soon still reads the line before

void CommandSelector::fields(engine::Fields& f) {
    f("buttonParent_", buttonParent_);
    f("titleGround_", titleGround_);
    f("margin_", margin_);
    f("decideSeId_", decideSeId_);
}

void CommandSelector::setup(::UI::UITextEx* title) {
    title_ = title;
    if (auto* shown = question()) {
        shown->object()->setActive(false);
        // Remembered before place can lift the question; it is the lowest height the question gets
        // there.
        titleHeight_ = shown->localPosition().y;
    }
    buttonPrefab_ = SceneResources::load<engine::Object>("layouterAssets", "selectButton");
}

engine::RectTransform* CommandSelector::question() const {
    return !title_ ? nullptr : titleGround_ ? titleGround_.get() : title_->rectTransform();
}

void CommandSelector::setTitle(const std::string& title) {
    if (title_) title_->setText(title);
}
std::string CommandSelector::getTitle() const { return title_ ? title_->text() : ""; }

::UI::UIButtonEx* CommandSelector::getButton(int index) const {
    return index >= 0 && index < SelectCount() ? buttonList_[size_t(index)].get() : nullptr;
}

void CommandSelector::addCommand(const std::string& name, int id) {
    if (!buttonPrefab_) return;
    engine::Object* made = engine::instantiate(buttonPrefab_.get(), buttonParent_ ? buttonParent_.get() : transform());
    auto* button = made->get<::UI::UIButtonEx>();
    auto* text = made->getInChildren<engine::Text>(true);
    // An instance without a button or a text is destroyed again and doesn't count as a command.
    if (!button || !text) return engine::destroy(made);
    button->onClick.add([self = engine::Ref<CommandSelector>(this), id] { self->onDecide(id); });
    text->setText(name);
    // Hidden until show, so that answers don't appear one after the other while they are added.
    made->setActive(false);
    buttonList_.push_back(button);
    place();
}

// Side by side around the middle; one below the other, a button higher than that. Many answers stay within their
// parent, and lift the question.
void CommandSelector::place() {
    // The first button stands for the size of all. The list can't be empty here, because
    // addCommand has just added one.
    const engine::Graphic* look = buttonList_.front()->targetGraphic();
    const engine::Vector2 size = look ? look->pixelAdjustedRect().size() : buttonList_.front()->rectTransform()->size();
    const auto count = float(buttonList_.size());
    const bool isRow = layout_ == Layout::Horizontal;
    const engine::Transform* parent = isRow && buttonParent_ ? buttonParent_.get() : transform();
    const float one = isRow ? size.x : size.y;
    float gap = margin_, all = (count - 1) * gap + count * one;
    // Two buttons 200 wide with a gap of 16 take 416, so their centres lie at -108 and 108 around
    // the parent. Two that are 100 high take 216 and begin at 158, then 42.
    float at = isRow ? one / 2 - all / 2 + parent->localPosition().x : one / 2 + all / 2 + parent->localPosition().y;
    if (auto* shown = question(); shown && !isRow && buttonParent_) {
        const float height = shown->size().y, title = height + (titleGround_ ? margin_ : 0);
        const float edge = buttonParent_->size().y / 2 - height;
        // The gap shrinks when the answers get too many. With a parent 800 high, a question of 100
        // without ground, and buttons of 100, edge is 300: four buttons keep a gap of 16, five get
        // (600 - 100 - 500) / 4 = 0.
        gap = std::min(gap, (2 * edge - title - count * one) / std::max(1.f, count - 1));
        all = (count - 1) * gap + count * one;
        // Raises the first button as far as needed for the lower edge of the last one not to fall
        // below -edge.
        at = std::max(at, all - edge - one / 2);
        engine::Vector3 place = shown->localPosition();
        // Puts the question right above the first button, with the margin between them if it has a
        // ground, but never lower than where it stood at setup.
        place.y = std::max(titleHeight_, at + one / 2 + title - height / 2);
        shown->setLocalPosition(place);
    }
    for (const auto& button : buttonList_) {
        button->transform()->setLocalPosition(isRow ? engine::Vector3(at, 0) : engine::Vector3(0, at));
        at += isRow ? one + gap : -(one + gap);
    }
}

void CommandSelector::show() {
    selectedId_ = -1;
    // Without buttons nobody could ever answer, so the choice counts as made and a waiting caller
    // goes on.
    isSelected_ = buttonList_.empty();
    object()->setActive(!isSelected_);
    if (auto* shown = question()) shown->object()->setActive(!isSelected_ && !getTitle().empty());
    for (const auto& button : buttonList_) {
        if (!button) continue;
        // Asked after the object itself was switched on, so this is false only when something
        // above it is inactive.
        button->object()->setActive(object()->isActiveInHierarchy());
        auto* group = button->get<engine::CanvasGroup>();
        if (!group) continue;
        group->setTakesHits(false);
        // Runs on unscaled time, so a changed game speed doesn't alter the delay. It is bound to
        // the group, so a button destroyed earlier takes its timer along.
        engine::timer(UnseenSec, engine::Clock::Unscaled).bindTo(*group).subscribe([group](int64_t) {
            group->setTakesHits(true);
        });
    }
}

void CommandSelector::onDecide(int id) {
    selectedId_ = id;
    isSelected_ = true;
    Sound::Player::playSE(decideSeId_);
    close();
}

// Leaves selectedId_ and isSelected_ as they are. The title is emptied, so the next show brings no
// question unless setTitle is called again.
void CommandSelector::close() {
    for (const auto& button : buttonList_)
        if (button) engine::destroy(button->object());
    buttonList_.clear();
    if (auto* shown = question()) {
        shown->object()->setActive(false);
        title_->setText("");
    }
    object()->setActive(false);
}

}

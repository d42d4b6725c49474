/*
 * Lets controls below a page root be clicked and scrolled by name. The collecter maps names to
 * objects, filled by refresh or by hand with add; the controller looks a label up there and hands
 * the object to its event sender. Calls such as setup and click return the controller, so that
 * they can be chained.
 */
#include "ui/pages/UIController.h"
#include "engine/widgets/ScrollRect.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/UIEventSender.h"
#include "ui/pages/PageRoot.h"

namespace Pages {

COMPONENT(UICollecter)
COMPONENT(UIController)

void UICollecter::setup(PageRoot* root) {
    root_ = root;
    refresh();
}

// Adds to what is there and removes nothing, so clear() comes first where plain names should point
// to newly found objects. Buttons go before lists: a list "Main" with id 42 becomes "Main:42" if a
// button has that name.
void UICollecter::refresh() {
    if (!root_) return;
    auto enter = [this](const engine::Component& control) {
        std::string key = control.name();
        if (items_.contains(key)) key += ":" + std::to_string(control.instanceId());
        add(key, control.object());
    };
    for (const auto* button : root_->object()->getAllInChildren<UI::UIButtonEx>(true)) enter(*button);
    for (const auto* list : root_->object()->getAllInChildren<engine::ScrollRect>(true)) enter(*list);
}

engine::Object* UICollecter::find(const std::string& key) const {
    auto it = items_.find(key);
    return it == items_.end() ? nullptr : it->second.get();
}

std::vector<std::string> UICollecter::Keys() const {
    std::vector<std::string> keys;
    for (const auto& [key, object] : items_) keys.push_back(key);
    return keys;
}

void UIController::created() {
    uiCollection_ = get<UICollecter>();
    eventSender_ = object()->add<UI::UIEventSender>();
}

UIController& UIController::setup(PageRoot* root) {
    if (uiCollection_) uiCollection_->setup(root);
    return *this;
}
UIController& UIController::refresh() {
    if (uiCollection_) uiCollection_->refresh();
    return *this;
}
UIController& UIController::clear() {
    if (uiCollection_) uiCollection_->clear();
    return *this;
}
UIController& UIController::add(const std::string& key, engine::Object* object) {
    if (uiCollection_) uiCollection_->add(key, object);
    return *this;
}

// Without a collecter or with an unknown label nothing happens and onComplete is dropped uncalled,
// so a caller can't rely on it to go on.
UIController& UIController::click(const std::string& label, std::function<void()> onComplete) {
    engine::Object* target = uiCollection_ ? uiCollection_->find(label) : nullptr;
    if (target) eventSender_->click(target, std::move(onComplete));
    return *this;
}
UIController& UIController::scroll(const std::string& label, engine::Vector2 delta, std::function<void()> onComplete) {
    engine::Object* target = uiCollection_ ? uiCollection_->find(label) : nullptr;
    if (target) eventSender_->scroll(target, delta, std::move(onComplete));
    return *this;
}

}

/*
 * Shows short messages one at a time, with one body for each mode. The static show either replaces
 * what is on screen at once or adds to a queue shared by all Roots. eachUpdate takes the next
 * message only when no body is visible, and plays it faster when many are waiting.
 */
#include "ui/windows/Toast.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "core/ServiceLocator.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "ui/text/UITextEx.h"
#include <deque>

COMPONENT(Common::Toast::Body)
COMPONENT(Common::Toast::Root)

namespace Common::Toast {

struct ShowInfo {
    Mode mode;
    std::string mes;
};
static std::deque<ShowInfo> schedule_g;

void Body::show(const std::string& text, float speed) {
    MessageBody::show(text);
    mainAnim_->speed = speed;
    // A text 20 high keeps the 40 of one line; one 62 high gives 72.
    constexpr float ofOneLine = 40, edges = 10; // as the templates are drawn
    if (auto* label = object()->getInChildren<::UI::UITextEx>())
        rectTransform()->setHeight(std::max(ofOneLine, label->calcPreferredSize().y + edges));
}

engine::Ref<Root> Root::Inst() { return ServiceLocator<Root>::InstanceOrNull(); }

void Root::fields(engine::Fields& f) {
    f("nmlPrefab_", nmlPrefab_);
    f("impPrefab_", impPrefab_);
    f("ggsPrefab_", ggsPrefab_);
}

void Root::created() {
    if (Inst()) Diagnostics::Error::warn("");
    if (ServiceLocator<Root>::Valid()) ServiceLocator<Root>::clear();
    ServiceLocator<Root>::set(this, false, [] { schedule_g.clear(); });
    // The order must follow the values of Mode, since showCore uses the mode as index.
    const engine::Ref<Body> templates[] = {nmlPrefab_, impPrefab_, ggsPrefab_};
    for (size_t i = 0; i < bodies_.size(); i++) {
        bodies_[i] = engine::instantiate(templates[i], transform());
        bodies_[i]->setup();
    }
}

void Root::show(Mode mode, std::string_view mes, bool withQueue) {
    if (withQueue)
        schedule_g.push_back({mode, std::string(mes)});
    else if (auto root = Inst())
        root->showCore(mode, std::string(mes), 1);
    else
        schedule_g.push_front({mode, std::string(mes)});
}

void Root::hideAll() {
    if (auto root = Inst())
        for (auto& body : root->bodies_) body->hide();
}

void Root::showCore(Mode mode, const std::string& mes, float speed) {
    // All are hidden first, as the last message may have used another mode's body.
    for (auto& body : bodies_) body->hide();
    bodies_[size_t(mode)]->show(mes, speed);
}

// 1 waiting gives 1, 2 to 8 give 2.5, 9 to 15 give 3.5, and 16 or more give 5.
float Root::getSpeed(size_t waiting) { return waiting > 15 ? 5 : waiting > 8 ? 3.5f : waiting < 2 ? 1 : 2.5f; }

void Root::eachUpdate() {
    for (auto& body : bodies_) body->update();
    const bool isFree = std::none_of(bodies_.begin(), bodies_.end(), [](auto& body) { return body->Visible(); });
    if (!isFree || schedule_g.empty()) return;
    // Measured before the pop, so the message about to be shown counts too.
    const float speed = getSpeed(schedule_g.size());
    const ShowInfo next = std::move(schedule_g.front());
    schedule_g.pop_front();
    showCore(next.mode, next.mes, speed);
}

void tell(std::string_view messageId) { Root::show(Mode::Normal, Configs::getMessageStr(messageId), false); }

}

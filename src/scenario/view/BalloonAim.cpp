/*
 * Moves a message balloon, its name plate and its tails sideways after the head of who speaks. aim
 * notes where the parts stand and chooses the head, each late update then places them while the
 * balloon is active, and release puts them back. The tail follows the head, balloon and plate
 * follow the tail, each with some slack, and they glide there unless the balloon has a new size.
 */
#include "scenario/view/BalloonAim.h"
#include "core/time/TimerStatics.h"
#include "engine/drawing/Camera.h"
#include "math/Statics.h"
#include "ui/input/RectTransTransformer.h"

namespace Scenario {

COMPONENT(BalloonAim)

using engine::Vector2, engine::Vector3;

constexpr float Edge = 20;                   // from the screen's
constexpr float PlateEdge = 14;              // of the name from the balloon's
constexpr float TailSlack = 14;              // a girl who breathes doesn't move it
constexpr float PlateSlack = 30, Slack = 50; // the name and the balloon follow the tail
constexpr float HalfLife = 0.1f;
constexpr float TailUp = 54, TailDown = -30; // above her name, or behind the balloon

void BalloonAim::fields(engine::Fields& f) {
    f("balloon_", balloon_);
    f("plate_", plate_);
    f("tails_", tails_);
}

std::vector<engine::RectTransform*> BalloonAim::parts() const {
    std::vector<engine::RectTransform*> parts{balloon_.get(), plate_.get()};
    for (const auto& tail : tails_) parts.push_back(tail.get());
    std::erase(parts, nullptr);
    return parts;
}

void BalloonAim::aim(engine::Transform* head) {
    // A second aim without a release between keeps the first notes; otherwise the moved positions
    // would be taken for those of the template.
    if (!std::exchange(isAimed_, true)) {
        rest_.clear();
        for (const auto* part : parts()) rest_.push_back(part->anchoredPosition());
    }
    head_ = head;
    // Makes the next place see a new size, so the parts jump to the new speaker and don't glide
    // over from the last one.
    size_ = {};
}

void BalloonAim::release() {
    if (!std::exchange(isAimed_, false)) return;
    const auto moved = parts();
    for (size_t i = 0; i < std::min(moved.size(), rest_.size()); i++) moved[i]->setAnchoredPosition(rest_[i]);
}

bool BalloonAim::findHead(float& x) const {
    if (!head_ || !head_->object()->isActiveInHierarchy()) return false;
    const Vector3 at = head_->position();
    for (const engine::Camera* camera : engine::Camera::all()) {
        if (camera->target() || !camera->mask().has(head_->object()->layer())) continue;
        const Vector3 screen = camera->worldToScreen(at);
        // The first camera without a target that draws her layer decides. If she is behind it or
        // outside its picture she counts as unseen, and no other camera is asked.
        if (screen.z <= 0 || !camera->pixelRect().contains(screen.xy())) return false;
        x = UI::RectTransTransformer(transform()->asRect()).screenToLocal(screen.xy()).x;
        return true;
    }
    return false;
}

// As near to `at` as the ends allow; where they leave no room, between them.
static float within(float at, float low, float high) {
    return low > high ? (low + high) / 2 : std::clamp(at, low, high);
}

void BalloonAim::eachLateUpdate() {
    if (isAimed_ && balloon_ && balloon_->object()->isActiveInHierarchy()) place();
}

void BalloonAim::place() {
    const engine::RectTransform& window = *transform()->asRect();
    const Vector2 size = balloon_->size();
    float head = 0;
    const bool isSeen = findHead(head), isNew = size != size_;
    size_ = size;
    // Unseen, she leaves the tail where it is; a new balloon goes to the middle of the window's
    // parent, written in the window's space.
    if (!isSeen) head = isNew ? -window.localPosition().x : tailX_;
    if (isNew) x_ = plateX_ = tailX_ = head;

    const float plate = plate_ ? plate_->size().x / 2 : 0;
    const engine::RectTransform* area = window.parent() ? window.parent()->asRect() : nullptr;
    // How far the balloon's centre may be from the parent's. A parent 1000 wide and a balloon of
    // 400 give 500 - 20 - 200 = 280; with the window at 50, x_ may run from -330 to 230.
    const float room = (area ? area->size().x : size.x) / 2 - Edge - size.x / 2, middle = window.localPosition().x;
    const float reach = size.x / 2 - PlateEdge - plate;
    // The share of the way that is still left after this frame; 0 jumps to the target.
    const float rest = isNew ? 0 : PMath::Statics::calcRateByHalfLife(HalfLife, Timer::Statics::fixedDeltaT(2, false));
    const auto move = [rest](float& at, float target) { at = target + (at - target) * rest; };
    // The target is the nearest point within the slack. With the tail at 100, a head at 110 moves
    // nothing, while one at 120 gives the target 106.
    move(tailX_, within(tailX_, head - TailSlack, head + TailSlack));
    move(x_, within(within(x_, tailX_ - Slack, tailX_ + Slack), -room - middle, room - middle));
    if (plate_)
        move(plateX_, within(plateX_, tailX_ - PlateSlack, tailX_ + PlateSlack));
    else
        plateX_ = tailX_;
    // These two limits come last and don't glide: the plate must stay on the balloon and the tail
    // at the plate, even while the balloon is held back by the screen's edge.
    plateX_ = within(plateX_, x_ - reach, x_ + reach);
    tailX_ = within(tailX_, plateX_ - plate / 2, plateX_ + plate / 2);

    // Brings the lower edges of balloon and window level: heights of 100 and 300 give -100.
    balloon_->setAnchoredPosition({x_, (size.y - window.size().y) / 2});
    // Plate and tails are placed from the balloon's left edge. A balloon 400 wide at 50 has it at
    // -150, so a tail at 80 gets 230.
    const float left = x_ - size.x / 2;
    if (plate_) plate_->setAnchoredPosition({plateX_ - left, plate_->anchoredPosition().y});
    for (const auto& tail : tails_)
        if (tail) tail->setAnchoredPosition({tailX_ - left, isSeen ? TailUp : TailDown});
}

}

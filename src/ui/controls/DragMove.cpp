#include "ui/controls/DragMove.h"
#include "app/Game.h"
#include "core/time/TimerStatics.h"
#include "engine/drawing/Camera.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/EventSystem.h"
#include "math/Statics.h"

namespace Common::UI::DragMove {

COMPONENT(ElemBase)
COMPONENT(ManagerBase)

using engine::Vector2;

void ElemBase::fields(engine::Fields& f) {
    f("target_", target_, 0);
    f("isAreaIgnore_", isAreaIgnore_);
}

void ManagerBase::fields(engine::Fields& f) {
    f("canvas_", canvas_);
    f("axisLock_", axisLock_);
    f("areaView_", areaView_);
    f("elemList_", elemList_, 3);
}

// --- the manager

void ManagerBase::created() {
    for (const engine::Ref<ElemBase>& elem : elemList_) addSlot(elem.get());
}

void ManagerBase::addSlot(ElemBase* elem) {
    elem->setup(this);
    const engine::RectTransform& target = *elem->Target();
    const Vector2 at = target.anchoredPosition(), size = target.sizeDelta();
    slotList_.push_back({{at.x, at.y, size.x, size.y}, elem});
}

std::vector<ElemBase*> ManagerBase::AllElemBase() const {
    std::vector<ElemBase*> all;
    for (const Slot& slot : slotList_) all.push_back(slot.elem.get());
    return all;
}

void ManagerBase::setup(engine::Canvas* canvas) {
    if (!canvas_) canvas_ = canvas ? canvas : Game::Instance()->get<engine::Canvas>();
    canvasRectTransform_ = canvas_->object()->rect();
    uiCamera_ = canvas_->worldCamera();
    measureArea();
}

void ManagerBase::measureArea() {
    if (!areaView_) return;
    const Vector2 at = areaView_->localPosition().xy(), half = areaView_->size() / 2;
    Area = engine::Vector4{at.x - half.x, at.y + half.y, at.x + half.x, at.y - half.y};
}

// Where something of this size lies whole, as near as can be. What is larger than the area lies at its right and below.
Vector2 ManagerBase::heldIn(engine::Vector4 area, Vector2 pos, Vector2 size) {
    const auto [left, top, right, bottom] = area;
    const Vector2 half = size * 0.5f;
    if (pos.x + half.x > right)
        pos.x = right - half.x;
    else if (pos.x - half.x < left)
        pos.x = left + half.x;
    if (pos.y - half.y < bottom)
        pos.y = bottom + half.y;
    else if (pos.y + half.y > top)
        pos.y = top - half.y;
    return pos;
}

Vector2 ManagerBase::getScreen2LocalPosition(Vector2 screen) const {
    Vector2 local;
    if (canvasRectTransform_) engine::screenToLocal(*canvasRectTransform_, screen, uiCamera_.get(), local);
    return local;
}

void ManagerBase::setViewEnabled(bool enabled) {
    if (areaView_) areaView_->object()->setActive(enabled);
}

static void tell(ManagerBase::Told callback, ElemBase* elem) {
    if (callback) callback(elem);
}
void ManagerBase::click(ElemBase* elem) { tell(ClickCallback, elem); }
void ManagerBase::down(ElemBase* elem) { tell(DownCallback, elem); }
void ManagerBase::up(ElemBase* elem) { tell(UpCallback, elem); }
void ManagerBase::dragEnd(ElemBase* elem, Vector2) { tell(DragEndCallback, elem); }
bool ManagerBase::dragStart(ElemBase* elem) {
    if (DragCheckCallback && !DragCheckCallback(elem)) return false;
    tell(DragBeginCallback, elem);
    return true;
}

// --- a thing and the finger

engine::RectTransform* ElemBase::Target() const {
    if (!target_) target_ = rectTransform();
    return target_.get();
}

void ElemBase::setup(ManagerBase* manager) {
    manager_ = manager;
    prePosition_ = destinationPosition_ = Target()->localPosition().xy();
}

void ElemBase::pointerDown(engine::PointerEvent&) {
    if (manager_ && !isDragging_) manager_->down(this);
}
void ElemBase::pointerUp(engine::PointerEvent&) {
    if (manager_ && !isDragging_) manager_->up(this);
}
void ElemBase::pointerClick(engine::PointerEvent&) {
    if (manager_ && !isDragging_) manager_->click(this);
}

Vector2 ElemBase::placeFor(const engine::PointerEvent& event) const {
    Vector2 at = dragPosDifference_ + manager_->getScreen2LocalPosition(event.position);
    if (manager_->AxisLock() == ManagerBase::AxisLockType::X) at.x = destinationPosition_.x;
    if (manager_->AxisLock() == ManagerBase::AxisLockType::Y) at.y = destinationPosition_.y;
    return calcInsidePos(at, Target()->sizeDelta(), Target()->localScale().xy());
}

Vector2 ElemBase::calcInsidePos(Vector2 pos, Vector2 size, Vector2 scale) const {
    if (isAreaIgnore_ || !manager_ || !manager_->Area) return pos;
    return ManagerBase::heldIn(*manager_->Area, pos, size * scale);
}

void ElemBase::beginDrag(engine::PointerEvent& event) {
    if (!manager_ || !manager_->dragStart(this)) return;
    manager_->measureArea();
    dragSrc_ = placeFor(event); // still with the last drag's grip
    dragPosDifference_ = Target()->localPosition().xy() - manager_->getScreen2LocalPosition(event.pressPosition);
    Target()->setLast();
    isDragging_ = true;
}

void ElemBase::drag(engine::PointerEvent& event) {
    if (!isDragging_) return;
    dragDes_ = placeFor(event);
    Target()->setLocalPosition(dragDes_);
    manager_->moveDragElem(this, dragDes_);
}

void ElemBase::endDrag(engine::PointerEvent& event) {
    if (!isDragging_) return;
    Target()->setLocalPosition(placeFor(event));
    letGo();
}

void ElemBase::letGo() {
    if (!isDragging_) return;
    if (auto* events = engine::EventSystem::current()) events->dropPress(*object()); // it isn't tapped either
    dragDes_ = prePosition_ = Target()->localPosition().xy();
    rate_ = 0;
    isDragging_ = false;
    isMove_ = true;
    manager_->dragEnd(this, dragDes_);
}

// --- gliding

void ElemBase::setupMovePosition(Vector2 destination) {
    prePosition_ = Target()->localPosition().xy();
    destinationPosition_ = destination;
    isMove_ = true;
    moveTime_ = 0;
}

void ElemBase::forceMovePosition(Vector2 destination) {
    setupMovePosition(destination);
    prePosition_ = destination;
}

void ElemBase::eachUpdate() {
    if (isDragging_ || !isMove_) {
        rate_ = 0;
        return;
    }
    moveTime_ += Timer::Statics::fixedDeltaT(2, false);
    rate_ = std::clamp(PMath::Statics::calcRateByHalfLife(MOVE_HALF_LIFE, moveTime_), 0.f, 1.f);
    if (rate_ < 0.001f) {
        rate_ = moveTime_ = 0;
        isMove_ = false;
    }
    Target()->setLocalPosition(prePosition_ * rate_ + destinationPosition_ * (1 - rate_));
}

}

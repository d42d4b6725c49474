#include "engine/widgets/EventSystem.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/drawing/Camera.h"
#include "engine/widgets/CanvasPainter.h"
#include "engine/widgets/Opening.h"
#include "engine/widgets/Selectable.h"

namespace engine {

COMPONENT(EventSystem)
COMPONENT(MouseInputModule)
COMPONENT(TouchInputModule)

namespace {

std::vector<EventSystem*>& systems() {
    static std::vector<EventSystem*> all;
    return all;
}

const World::System pointers{Phase::Input,
                             [] {
                                 Input::beginFrame(&Opening::holdsBack);
                                 EventSystem::processAll();
                             },
                             10};

std::vector<Ref<Object>> chainOf(Object* object) {
    std::vector<Ref<Object>> chain;
    for (Object* o = object; o; o = o->parent()) chain.push_back(o);
    return chain;
}

}

// --- sending

bool Events::has(Object* target, bool (*takes)(Component&)) {
    if (!target || !target->isActiveInHierarchy()) return false;
    for (Component* component : target->components()) {
        if (component->isEnabled() && takes(*component)) return true;
    }
    return false;
}

bool Events::run(Object* target, bool (*takes)(Component&), const std::function<void(Component&)>& call) {
    if (!target || !target->isActiveInHierarchy()) return false;
    std::vector<Ref<Component>> takers;
    for (Component* component : target->components()) {
        if (component->isEnabled() && takes(*component)) takers.push_back(component);
    }
    for (const Ref<Component>& taker : takers) {
        if (taker && taker->isEnabled()) guarded(taker->classInfo().name, [&] { call(*taker); });
    }
    return !takers.empty();
}

Camera* PointerEvent::pressCamera() const {
    return pressHit.graphic && pressHit.object && pressHit.graphic->canvas() ? pressHit.graphic->canvas()->worldCamera()
                                                                             : nullptr;
}

// --- the system

EventSystem* EventSystem::current() { return systems().empty() ? nullptr : systems().front(); }

EventSystem::Block::Block(EventSystem* system) : system_(system) {
    if (system && system->blocks_++ == 0) system->reset();
}
void EventSystem::Block::release() {
    Ref<EventSystem> system = std::exchange(system_, nullptr);
    if (system && --system->blocks_ == 0) system->modulesChanged();
}

void EventSystem::enabled() {
    systems().push_back(this);
    modulesChanged();
}
void EventSystem::disabled() {
    if (module_) module_->deactivate();
    module_ = nullptr;
    setSelected(nullptr);
    std::erase(systems(), this);
}
void EventSystem::fields(Fields& f) {
    f("sendNavigationEvents", navigates);
    f("dragThreshold", dragThreshold);
}

void EventSystem::reset() {
    if (Ref<BaseInputModule> module = module_) module->deactivate();
    module_ = nullptr;
    setSelected(nullptr);
}

void EventSystem::enterAnew() {
    if (module_) module_->leaveAll();
}

void EventSystem::modulesChanged() {
    if (module_ && !module_->isActiveAndEnabled()) module_ = nullptr;
}

void EventSystem::dropPress(const Object& widget) {
    if (module_) module_->dropPress(widget);
}

void EventSystem::setSelected(Object* object) {
    if (object == selected_ || selecting_) return;
    selecting_ = true;
    PointerEvent event;
    event.selected = object;
    Ref<Object> next = object;
    if (Ref<Object> before = selected_) Events::send(before.get(), &DeselectHandler::deselect, event);
    selected_ = next;
    selecting_ = false;
    if (next) Events::send(next.get(), &SelectHandler::select, event);
}

bool EventSystem::isOverUi(int pointer) const { return module_ && module_->isOverUi(pointer); }

void EventSystem::processAll() {
    if (EventSystem* system = current()) system->process();
}

void EventSystem::process() {
    Ref<EventSystem> self = this;
    if (isBlocked()) return;
    std::vector<Ref<BaseInputModule>> modules;
    for (BaseInputModule* module : object()->getAll<BaseInputModule>()) {
        if (module->isActiveAndEnabled()) modules.push_back(module);
    }
    Ref<BaseInputModule> wanted;
    for (const auto& module : modules) {
        if (!module || !module->isSupported() || !module->wantsToBeActive()) continue;
        wanted = module;
        break;
    }
    if (wanted && wanted != module_) {
        if (Ref<BaseInputModule> before = std::exchange(module_, wanted)) before->deactivate();
    }
    if (self && module_ && module_->isActiveAndEnabled())
        guarded(module_->classInfo().name, [&] { module_->process(); });
}

void EventSystem::hitAll(Vector2 screen, std::vector<Hit>& hits) const {
    hits.clear();
    if (isBlocked()) return;
    std::vector<Canvas*> canvases = Canvas::inOrder();
    static std::vector<CanvasPainter::Item> items;
    for (size_t c = canvases.size(); c-- > 0;) {
        Canvas* canvas = canvases[c];
        const Camera* camera = canvas->worldCamera();
        if (canvas->mode() == CanvasMode::World && !camera) camera = Camera::main();
        if (camera && camera->target()) continue; // it is no part of the screen
        if (camera && !camera->pixelRect().contains(screen)) continue;
        if (canvas->mode() == CanvasMode::Camera) canvas->refresh();
        items.clear();
        CanvasPainter::collect(*canvas, items);
        for (size_t i = items.size(); i-- > 0;) {
            const CanvasPainter::Item& item = items[i];
            Graphic* graphic = item.graphic;
            if (!graphic || item.kind == CanvasPainter::Item::EndMask || !item.takesHits || !graphic->takesHits())
                continue;
            if (camera && !camera->mask().has(graphic->object()->layer())) continue;
            RectTransform* rect = graphic->rectTransform();
            if (!rect || !isOnScreenIn(*rect, screen, camera) ||
                !CanvasPainter::letsThrough(items, item, screen, camera))
                continue;
            if (!graphic->isHit(screen, camera)) continue;
            Hit hit;
            hit.object = graphic->object();
            hit.graphic = graphic;
            hit.screen = screen;
            screenToWorld(*rect, screen, camera, hit.world);
            hit.index = int(hits.size());
            hits.push_back(std::move(hit));
        }
    }
}

Hit EventSystem::hitFirst(Vector2 screen) const {
    std::vector<Hit> hits;
    hitAll(screen, hits);
    return hits.empty() ? Hit{} : hits.front();
}

// --- modules

void BaseInputModule::enabled() {
    if (EventSystem* system = eventSystem()) system->modulesChanged();
}
void BaseInputModule::disabled() {
    if (EventSystem* system = eventSystem(); system && system->module() == this) system->modulesChanged();
}

void PointerInputModule::disabled() {
    deactivate();
    BaseInputModule::disabled();
}

bool PointerInputModule::isOverUi(int id) const {
    auto at = pointers_.find(id);
    return at != pointers_.end() && at->second->entered;
}

void PointerInputModule::dropPress(const Object& widget) {
    for (auto& [id, p] : pointers_) {
        if (p->pressed == &widget) p->pressed = nullptr, p->isEligibleForClick = false;
    }
}

PointerInputModule::Pointer PointerInputModule::pointer(int id) {
    auto at = pointers_.find(id);
    if (at != pointers_.end()) return at->second;
    auto made = std::make_shared<PointerEvent>();
    made->id = id;
    return pointers_[id] = made;
}

PointerInputModule::ButtonState PointerInputModule::touchState(const Touch& touch) {
    ButtonState state;
    bool isNew = !pointers_.contains(touch.fingerId);
    state.pointer = pointer(touch.fingerId);
    PointerEvent& p = *state.pointer;
    state.pressed = touch.phase == TouchPhase::Began;
    state.released = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
    state.isHeld = !state.released;
    p.movement = isNew || state.pressed ? Vector2{} : touch.position - p.position;
    p.position = touch.position;
    p.button = PointerButton::Left;
    if (touch.phase == TouchPhase::Cancelled) p.isEligibleForClick = false;
    EventSystem* system = eventSystem();
    p.hit = system && touch.phase != TouchPhase::Cancelled ? system->hitFirst(touch.position) : Hit{};
    return state;
}

PointerInputModule::ButtonState PointerInputModule::mouseState(int button) {
    ButtonState state;
    int id = -1 - button;
    bool isNew = !pointers_.contains(id);
    state.pointer = pointer(id);
    PointerEvent& p = *state.pointer;
    p.movement = isNew ? Vector2{} : Input::mousePosition() - p.position;
    p.position = Input::mousePosition();
    p.button = PointerButton(button);
    p.scroll = {0, Input::wheel()};
    state.pressed = Input::mouseButtonDown(button);
    state.released = Input::mouseButtonUp(button);
    state.isHeld = Input::mouseButton(button);
    if (EventSystem* system = eventSystem()) p.hit = system->hitFirst(p.position);
    return state;
}

// Leaves what lies outside of the new object's chain and enters what is new in it; what holds both keeps the pointer.
void PointerInputModule::enterAndExit(const Pointer& p, Object* now) {
    Pointer kept = p;
    std::vector<Ref<Object>> before = std::exchange(entered_[p->id], {}), after = chainOf(now);
    if (after.empty())
        entered_.erase(p->id);
    else
        entered_[p->id] = after;
    kept->entered = now;
    auto isIn = [](const std::vector<Ref<Object>>& list, const Ref<Object>& object) {
        return std::any_of(list.begin(), list.end(),
                           [&](const Ref<Object>& o) { return o.instanceId() == object.instanceId(); });
    };
    for (const Ref<Object>& object : before) {
        if (object && !isIn(after, object)) Events::send(object.get(), &PointerExitHandler::pointerExit, *kept);
    }
    for (const Ref<Object>& object : after) {
        if (object && !isIn(before, object)) Events::send(object.get(), &PointerEnterHandler::pointerEnter, *kept);
    }
}

void PointerInputModule::clearSelection() {
    std::map<int, Pointer> pointers = std::exchange(pointers_, {});
    for (auto& [id, p] : pointers) enterAndExit(p, nullptr);
    while (!entered_.empty()) {
        auto p = std::make_shared<PointerEvent>();
        p->id = entered_.begin()->first;
        enterAndExit(p, nullptr);
    }
    if (object()) {
        if (EventSystem* system = eventSystem()) system->setSelected(nullptr);
    }
}

void PointerInputModule::leaveAll() {
    const std::map<int, Pointer> pointers = pointers_;
    for (auto& [id, p] : pointers) enterAndExit(p, nullptr);
}

void PointerInputModule::deselectIfChanged(Object* pressed) {
    EventSystem* system = eventSystem();
    if (system && system->selected() && Events::handlerAt<SelectHandler>(pressed) != system->selected())
        system->setSelected(nullptr);
}

void PointerInputModule::processPress(const Pointer& pointer, bool pressed, bool released) {
    Pointer p = pointer; // a handler may reset this module or destroy it
    Ref<PointerInputModule> self = this;
    Ref<Object> over = p->hit.object;
    if (pressed) {
        p->isEligibleForClick = true;
        p->movement = {};
        p->isDragging = false;
        p->usesDragThreshold = true;
        p->pressPosition = p->position;
        p->pressHit = p->hit;
        deselectIfChanged(over);
        Ref<Object> target = Events::sendUp(over.get(), &PointerDownHandler::pointerDown, *p);
        if (!target) target = Events::handlerAt<PointerClickHandler>(over);
        float now = float(Time::unscaledTime());
        Click& last = clicks_[p->id];
        bool again = target && target == last.object && now - last.time < 0.3f;
        last = {target, now, again ? last.count + 1 : 1};
        p->clickCount = last.count;
        p->clickTime = now;
        p->pressed = target;
        p->rawPressed = over;
        p->dragged = Events::handlerAt<DragHandler>(over);
        if (p->dragged) Events::send(p->dragged.get(), &PotentialDragHandler::potentialDrag, *p);
    }
    if (!released) return;
    Ref<Object> target = p->pressed;
    Events::send(target.get(), &PointerUpHandler::pointerUp, *p);
    if (target && target == Events::handlerAt<PointerClickHandler>(over) && p->isEligibleForClick)
        Events::send(target.get(), &PointerClickHandler::pointerClick, *p);
    else if (p->dragged && p->isDragging)
        Events::sendUp(over.get(), &DropHandler::drop, *p);
    p->isEligibleForClick = false;
    p->pressed = p->rawPressed = nullptr;
    if (p->dragged && p->isDragging) Events::send(p->dragged.get(), &EndDragHandler::endDrag, *p);
    p->isDragging = false;
    p->dragged = nullptr;
}

void PointerInputModule::processMove(const Pointer& p) { enterAndExit(p, p->hit.object); }

void PointerInputModule::processDrag(const Pointer& pointer) {
    Pointer p = pointer;
    if (!p->dragged || (p->movement.x == 0 && p->movement.y == 0)) return;
    EventSystem* system = eventSystem();
    float threshold = p->usesDragThreshold && system ? system->dragThreshold : 0;
    if (!p->isDragging && distance(p->position, p->pressPosition) >= threshold) {
        Events::send(p->dragged.get(), &BeginDragHandler::beginDrag, *p);
        p->isDragging = true;
    }
    if (!p->isDragging) return;
    // What was pressed becomes dragged: it gets no click any more.
    if (p->pressed != p->dragged) {
        Events::send(p->pressed.get(), &PointerUpHandler::pointerUp, *p);
        p->isEligibleForClick = false;
        p->pressed = p->rawPressed = nullptr;
    }
    Events::send(p->dragged.get(), &DragHandler::drag, *p);
}

bool PointerInputModule::sendUpdateToSelected() {
    EventSystem* system = eventSystem();
    if (!system || !system->selected()) return false;
    PointerEvent event;
    Events::send(system->selected(), &UpdateSelectedHandler::updateSelected, event);
    return event.isUsed;
}

bool PointerInputModule::sendMoveToSelected() {
    EventSystem* system = eventSystem();
    MoveEvent event;
    event.direction = {Input::axis("Horizontal"), Input::axis("Vertical")};
    if (event.direction.x == 0 && event.direction.y == 0) {
        moveAgain_ = 0;
        return false;
    }
    double now = Time::unscaledTime();
    if (now < moveAgain_ || !system || !system->selected()) return false;
    moveAgain_ = now + (moveAgain_ == 0 ? 0.5 : 0.1);
    Events::send(system->selected(), &MoveHandler::move, event);
    return event.isUsed;
}

bool PointerInputModule::sendSubmitToSelected() {
    EventSystem* system = eventSystem();
    if (!system || !system->selected()) return false;
    PointerEvent event;
    if (Input::keyDown(Key::Return) || Input::keyDown(Key::KeypadEnter))
        Events::send(system->selected(), &SubmitHandler::submit, event);
    return event.isUsed;
}

// --- mouse

bool MouseInputModule::wantsToBeActive() { return isActiveAndEnabled() && (forcedActive || Input::mousePresent()); }
void MouseInputModule::fields(Fields& f) { f("forceModuleActive", forcedActive); }

void MouseInputModule::process() {
    Ref<MouseInputModule> self = this;
    bool used = sendUpdateToSelected();
    if (self && eventSystem() && eventSystem()->navigates) {
        if (!used) used = sendMoveToSelected();
        if (!used && self) sendSubmitToSelected();
    }
    if (self && isActiveAndEnabled()) processMouse();
}

void MouseInputModule::processMouse() {
    Ref<MouseInputModule> self = this;
    bool scrolls = Input::wheel() != 0;
    if (std::exchange(wasScrolling_, scrolls) && !scrolls) clearSelection();
    bool changed = false, moves = Input::mouseMovement().lengthSquared() > 0;
    for (int button = 0; button < 3; ++button)
        changed |= Input::mouseButtonDown(button) || Input::mouseButtonUp(button);
    if (!changed && !((Input::mouseButton(0) || Input::mouseButton(2)) && moves) && !scrolls) return;
    for (int button = 0; button < 3; ++button) {
        ButtonState state = mouseState(button);
        Pointer p = state.pointer;
        processPress(p, state.pressed, state.released);
        if (!self) return;
        if (state.released) {
            clearSelection();
            continue;
        }
        // In the frame of the press: an enter one frame later would end a hold.
        if (button == 0) processMove(p);
        if (!self) return;
        if (state.isHeld) processDrag(p);
        if (!self) return;
        if (button == 0 && scrolls && p->hit.object) {
            if (Ref<Object> target = Events::handlerAt<ScrollHandler>(p->hit.object))
                Events::sendUp(target.get(), &ScrollHandler::scroll, *p);
        }
    }
}

void MouseInputModule::processMove(const Pointer& p) {
    if (Input::mouseButton(0) || Input::mouseButton(2) || Input::wheel() != 0) PointerInputModule::processMove(p);
}

// --- fingers

bool TouchInputModule::wantsToBeActive() { return isActiveAndEnabled() && (forcedActive || Input::touchSupported()); }
void TouchInputModule::fields(Fields& f) { f("forceModuleActive", forcedActive); }

void TouchInputModule::process() {
    Ref<TouchInputModule> self = this;
    sendUpdateToSelected(); // Return doesn't press once more what a finger has pressed
    if (!self || !isActiveAndEnabled()) return;
    std::vector<Touch> touches = Input::touches();
    if (touches.empty() && (!pointers_.empty() || !entered_.empty())) {
        clearSelection();
    }
    for (const Touch& touch : touches) {
        ButtonState state = touchState(touch);
        Pointer p = state.pointer;
        processPress(p, state.pressed, state.released);
        if (!self) return;
        if (state.released) {
            enterAndExit(p, nullptr);
            forget(touch.fingerId);
            continue;
        }
        processMove(p);
        if (self) processDrag(p);
        if (!self) return;
    }
}

void TouchInputModule::processPress(const Pointer& p, bool pressed, bool released) {
    if (!released && p->entered != p->hit.object) {
        if (pressed) enterAndExit(p, nullptr);
        enterAndExit(p, p->hit.object);
    }
    PointerInputModule::processPress(p, pressed, released);
}

}

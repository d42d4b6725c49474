/*
 * Places the elements of the battle display from stored JSON, keeps them on the screen and lets
 * the player rearrange them. build() reads the present slot and records a wish for each element,
 * and holdInside() puts the element where the area allows. A wish keeps the wanted place apart
 * from the held one, so a change of screen or a save doesn't lose the player's choice. startEdit()
 * and endEdit() bracket the editing; apply() and reset() store the result.
 */
#include "battle/hud/editor/BuilderBody.h"
#include "app/OptionParameters.h"
#include "base/Json.h"
#include "battle/hud/editor/BuilderDragMove.h"
#include "battle/hud/editor/BuilderEditRect.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/files/Preferences.h"
#include "sound/Player.h"

COMPONENT(BattleUI::Builder::EditParam)
COMPONENT(BattleUI::Builder::Body)

namespace BattleUI::Builder {

using base::Value;
using engine::RectTransform, engine::Vector2, engine::Vector3;

void EditParam::fields(engine::Fields& f) {
    f("msgId_", msgId_);
    f("minScale_", minScale_);
    f("maxScale_", maxScale_);
}

void Body::fields(engine::Fields& f) {
    f("manager_", manager_);
    f("uiList_", uiList_);
    f("editList_", editList_);
    f("elemRectPrefab_", elemRectPrefab_);
}

void Body::setup() {
    isInit_ = true;
    isChanged_ = false;
    if (!manager_) return;
    manager_->setup(nullptr);
    using Elem = Common::UI::DragMove::ElemBase;
    manager_->DownCallback = [this](Elem* elem) {
        Sound::Player::playSE("option_battle_button_move_start");
        if (OnDragDown) OnDragDown(elem->Target());
    };
    manager_->UpCallback = [this](Elem* elem) {
        if (OnDragEnd) OnDragEnd(elem->Target());
    };
    manager_->DragBeginCallback = [this](Elem*) { isChanged_ = true; };
    manager_->DragEndCallback = [this](Elem* elem) {
        learnWishes();
        Sound::Player::playSE("option_battle_button_move_end");
        if (OnDragEnd) OnDragEnd(elem->Target());
    };
}

// --- one element

static Value placeOf(const RectTransform& element, Vector2 position) {
    const Vector3 scale = element.localScale();
    return Value::map({{"posX", position.x}, {"posY", position.y}, {"scaleX", scale.x}, {"scaleY", scale.y}});
}

static void place(RectTransform& element, const Value& stored) {
    const auto read = [&](const char* key, float absent) {
        const Value* value = stored.find(key);
        return value ? value->asFloat() : absent;
    };
    // A scale of 0 or below on either axis resets both to 1. It is checked again after the limits,
    // which may themselves bring it to 0.
    const auto checked = [](Vector3 scale) { return scale.x <= 0 || scale.y <= 0 ? Vector3::one() : scale; };
    Vector3 scale = checked({read("scaleX", 1), read("scaleY", 1), 1});
    if (const auto* limits = element.get<EditParam>()) {
        // A stored 3 with limits 0.5 and 2 becomes 2. If the limits cross, the lower one wins,
        // where std::clamp would be undefined.
        const auto limited = [&](float value) {
            return std::max(limits->MinScale(), std::min(value, limits->MaxScale()));
        };
        scale = checked({limited(scale.x), limited(scale.y), 1});
    }
    element.setLocalPosition({read("posX", 0), read("posY", 0), 0});
    element.setLocalScale(scale);
}

// --- all of them

static int presentSlot() { return Singleton<Config::OptionParameters>::Instance()->BattleUIArrangeIdx; }
static bool isSlot(int slot) { return slot >= 0 && slot < Body::SLOTS; }

void Body::build(bool useDefault) {
    if (!isInit_) Diagnostics::Error::warn("setupが呼ばれる前にbuildが呼ばれました。");
    // Local positions are read and written below, so the elements are sent home first and handed
    // back to the manager at the end.
    setupEditElem(true);
    const int slot = presentSlot();
    // A default build or an invalid slot works with an empty map, which gives each active element
    // position 0 and scale 1, within its limits.
    const Value places = useDefault || !isSlot(slot) ? Value::map() : loadJsonData()[size_t(slot)];
    for (const auto& element : uiList_) {
        if (!element || !element->object()->isActive()) continue;
        const Value* stored = places.find(element->name());
        place(*element, stored ? *stored : Value::map());
    }
    wishes_.clear();
    for (const auto& element : uiList_) {
        const Vector2 at = element ? element->localPosition().xy() : Vector2();
        // Null and inactive elements get an entry too, because wishes_ is matched to uiList_ by
        // index. The parent is noted while the element is at home; later conversions rely on it.
        wishes_.push_back({element ? element->parent() : nullptr, at, at});
    }
    isHeld_ = !useDefault || manager_;
    if (isHeld_) holdInside();
    for (const auto& frame : elemRect_)
        if (frame) frame->adjust();
    setupEditElem(false);
    isChanged_ = false;
}

// --- inside the screen

static Vector2 placeIn(const engine::Transform& parent, const RectTransform& element) {
    return parent.pointToLocal(element.position()).xy();
}

void Body::learnWishes() {
    constexpr float Moved = 0.5f;
    for (size_t i = 0; i < wishes_.size(); i++) {
        Wish& wish = wishes_[i];
        if (!uiList_[i] || !wish.parent) continue;
        const Vector2 now = placeIn(*wish.parent, *uiList_[i]);
        // Smaller shifts don't count as a move. With x 700 wanted and 600 held, an element at
        // 600.2 keeps its wish of 700, while one dragged to 580 now wants 580.
        if ((now - wish.held).length() > Moved) wish.wanted = wish.held = now;
    }
}

void Body::holdInside() {
    using Manager = Common::UI::DragMove::ManagerBase;
    const RectTransform* space = manager_ && manager_->Area ? manager_->object()->rect() : rectTransform();
    if (!space) return;
    const engine::Rect all = space->rect();
    const engine::Vector4 area =
        manager_ && manager_->Area ? *manager_->Area : engine::Vector4{all.x, all.max().y, all.max().x, all.y};
    for (size_t i = 0; i < wishes_.size(); i++) {
        Wish& wish = wishes_[i];
        if (!uiList_[i] || !uiList_[i]->object()->isActive() || !wish.parent) continue;
        RectTransform& element = *uiList_[i];
        const Vector2 size = element.sizeDelta() * DragMove::Elem::usualScale(element.localScale().xy());
        // The path goes from the wish's parent through world space into the space of the area and
        // back. wanted is only read, so an element pushed in by a narrow screen returns once there
        // is room.
        const Vector2 wanted = space->pointToLocal(wish.parent->pointToWorld(wish.wanted)).xy();
        const Vector3 held = space->pointToWorld(Manager::heldIn(area, wanted, size));
        element.setPosition(held);
        wish.held = placeIn(*wish.parent, element);
    }
    if (OnHeld) OnHeld();
}

void Body::eachUpdate() {
    const RectTransform* all = rectTransform();
    // The exchange stores the new version, so a layout change is handled once. isHeld_ is tested
    // before it, so the version isn't taken while nothing is held.
    if (!all || !isHeld_ || all->layoutVersion() == std::exchange(layoutVersion_, all->layoutVersion())) return;
    if (manager_) manager_->measureArea();
    holdInside();
}

// A text that can't be read counts as none.
Body::Slots Body::loadJsonData() {
    Slots slots;
    slots.fill(Value::map());
    const std::string text = Singleton<Config::OptionParameters>::Instance()->BattleUIArrange.value();
    if (text.empty()) return slots;
    try {
        const Value all = base::readJson(text);
        const auto stored = all["data"].asList();
        if (stored.size() > slots.size()) throw std::runtime_error("too many slots");
        // asFloat() is called just for its failure: a bad number must throw before the copy, so
        // the slots come back either as stored or all empty.
        for (const Value& slot : stored)
            for (const auto [name, place] : slot.asMap())
                for (const auto [key, number] : place.asMap()) (void)number.asFloat();
        std::ranges::copy(stored, slots.begin());
    } catch (const std::exception& error) {
        Diagnostics::Error::warn(std::string("セーブデータの読み込みに失敗\n") + error.what());
    }
    return slots;
}

// The other slots stay as they are stored.
void Body::saveJsonData() {
    if (!isSlot(presentSlot())) return;
    // Takes in moves not yet learnt. Below, the wanted place is stored rather than the held one,
    // so a small screen doesn't spoil the layout for a larger one.
    learnWishes();
    Value::Map places;
    for (size_t i = 0; i < uiList_.size(); i++)
        if (const auto& element = uiList_[i])
            places[element->name()] =
                placeOf(*element, i < wishes_.size() ? wishes_[i].wanted : element->localPosition().xy());
    Slots slots = loadJsonData();
    slots[size_t(presentSlot())] = Value(places);
    Singleton<Config::OptionParameters>::Instance()->BattleUIArrange =
        base::writeJson(Value::map({{"data", Value(std::vector<Value>(slots.begin(), slots.end()))}}));
    engine::Preferences::save(); // it was work
}

// --- in the editor

void Body::setupEditElem(bool isHome) {
    if (!manager_) return;
    for (auto* elem : manager_->AllElemBase())
        static_cast<DragMove::Elem*>(elem)->reset(isHome ? nullptr : manager_->transform());
}

void Body::startEdit() {
    // Clears an earlier edit, so that no frame or slot is doubled. Both methods need manager_ to
    // be set.
    endEdit();
    isEditing_ = true;
    isChanged_ = false;
    manager_->setViewEnabled(true);
    for (const Elements* list : {&uiList_, &editList_})
        for (const auto& element : *list)
            if (element && element->object()->isActive())
                manager_->addSlot(element->object()->getOrAdd<DragMove::Elem>());
    // Frames go only to uiList_, the elements that are stored; those of editList_ just become
    // slots of the manager.
    for (const auto& element : uiList_) {
        if (!elemRectPrefab_ || !element || !element->object()->isActive()) continue;
        EditRect* frame = engine::instantiate(elemRectPrefab_, element.get());
        frame->object()->setActive(true);
        frame->setup(element, [this] { isChanged_ = true; });
        elemRect_.push_back(frame);
    }
}

void Body::endEdit() {
    isEditing_ = false;
    setupEditElem(true);
    for (auto* elem : manager_->AllElemBase()) engine::destroy(elem);
    manager_->clearSlot();
    for (const auto& frame : std::exchange(elemRect_, {}))
        if (frame) engine::destroy(frame->object());
    manager_->setViewEnabled(false);
}

void Body::apply() {
    setupEditElem(true);
    saveJsonData();
    build(false);
}

void Body::reset() {
    build(true);
    // build() ends with the elements handed back to the manager, so they must come home again
    // before the save.
    setupEditElem(true);
    saveJsonData();
    setupEditElem(false);
}

}

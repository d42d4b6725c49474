#include "screens/quest/briefing/Mascot.h"
#include "engine/Random.h"
#include "engine/RectTransform.h"
#include "sound/Player.h"

namespace Pages::Frame::QuestTop::SubPages::StoryBriefing {

namespace DragMove {

COMPONENT(Elem)
COMPONENT(Manager)

using Common::UI::DragMove::ElemBase;
using engine::Vector2;

void Elem::fields(engine::Fields& f) {
    ElemBase::fields(f);
    f("type_", type_);
}

bool Manager::dragStart(ElemBase* elem) {
    lastHoverElem_ = nullptr;
    return ManagerBase::dragStart(elem);
}

void Manager::moveDragElem(ElemBase* elem, Vector2 position) {
    const Vector2 middle = elem->Target()->anchoredPosition() + elem->Target()->sizeDelta() / 2;
    bool isOwn = false;
    Elem* hovered = nullptr;
    for (const Slot& slot : slotList_) {
        const engine::Rect& r = slot.rect;
        if (slot.elem.get() == elem)
            isOwn = true;
        else if (middle.x >= r.x && middle.x < r.x + r.width && middle.y >= r.y && middle.y < r.y + r.height)
            hovered = dynamic_cast<Elem*>(slot.elem.get());
    }
    lastOverElem_ = nullptr;
    if (!isOwn || !hovered) {
        lastHoverElem_ = nullptr;
        return;
    }
    if (hovered != lastHoverElem_.get()) {
        lastHoverElem_ = hovered;
        if (DragBeginHoverCallback) DragBeginHoverCallback(hovered, position);
    }
    auto* carried = dynamic_cast<Elem*>(elem);
    if (carried && carried->Type() == Elem::ElemType::Mobile) lastOverElem_ = hovered;
}

void Manager::dragEnd(ElemBase* elem, Vector2 position) {
    ManagerBase::dragEnd(elem, position);
    if (DragOutCallback) DragOutCallback(lastOverElem_.get(), position);
    lastHoverElem_ = nullptr;
}

}

COMPONENT(MascotPluginCtrl)

using Mascot = MascotPluginCtrl::Mascot;
using State = Mascot::State;

// --- what it does

void Mascot::fields(engine::Fields& f) {
    f("root", root);
    f("collider", collider);
    f("idelMsgList", idelMsgList, 2);
    f("holdMsgList", holdMsgList, 2);
    f("hateMsgList", hateMsgList, 2);
}

static void close(const Mascot::Objects& objects) {
    for (const auto& each : objects)
        if (each) each->setActive(false);
}

int Mascot::build(const Objects& objects, int index) {
    if (index < 0 || index >= int(objects.size())) index = 0;
    if (!objects.empty() && objects[size_t(index)]) objects[size_t(index)]->setActive(true);
    return index;
}

int Mascot::buildRandom(const Objects& objects, int lastIndex) {
    if (objects.empty()) return lastIndex;
    const int count = int(objects.size());
    int index = engine::Random::range(0, count);
    if (index == lastIndex) index = (lastIndex + 1) % count;
    return build(objects, index);
}

void Mascot::reset(State state, bool forced) {
    static constexpr int changesAt[] = {50, 1, 1, -1}; // taps until it says something else
    for (const auto& each : {root, collider})
        if (each) each->setActive(state != State::Hide);
    if (!forced) {
        int& taps = transCount_[size_t(state)];
        taps++;
        if (taps <= 50) ::Sound::Player::playSE("p_quest_elephant_cry_00" + std::to_string((taps - 1) / 10 + 1));
        if (taps >= changesAt[size_t(state)]) {
            lastIdelActiveIdx_++;
            taps = 0;
        }
    }
    for (const Objects* all : {&idelMsgList, &holdMsgList, &hateMsgList}) close(*all);
    if (state == State::Idle) lastIdelActiveIdx_ = build(idelMsgList, lastIdelActiveIdx_);
    if (state == State::Hold) lastHoldActiveIdx_ = buildRandom(holdMsgList, lastHoldActiveIdx_);
    if (state == State::Hate) lastHateActiveIdx_ = buildRandom(hateMsgList, lastHateActiveIdx_);
}

void MascotPluginCtrl::Trash::fields(engine::Fields& f) {
    f("empty", empty);
    f("full", full);
}

void MascotPluginCtrl::Trash::reset(State next) {
    state = next;
    empty->setActive(state == State::Empty);
    full->setActive(state == State::Full);
}

// --- and what is done with it

void MascotPluginCtrl::fields(engine::Fields& f) {
    f("mascot_", mascot_);
    f("trash_", trash_);
    f("showTrashLength_", showTrashLength_);
    f("manager_", manager_);
    f("mascotElm_", mascotElm_);
    f("trashElm_", trashElm_);
}

void MascotPluginCtrl::setup() {
    using Elem = DragMove::Elem;
    defMascotState_ = State::Idle;
    mascot_.reset(State::Idle, true);
    trash_.reset(Trash::State::Hide);
    mascotDefPos_ = mascotElm_->Target()->anchoredPosition();
    manager_->setup(nullptr);
    manager_->addSlot(mascotElm_);
    manager_->addSlot(trashElm_);
    manager_->ClickCallback = [this](auto*) {
        mascot_.reset(State::Idle, false);
        defMascotState_ = State::Idle;
    };
    manager_->DragCheckCallback = [](auto* elem) {
        auto* own = dynamic_cast<Elem*>(elem);
        return own && own->Type() == Elem::ElemType::Mobile;
    };
    manager_->DragBeginCallback = [this](auto*) { mascot_.reset(State::Hold, true); };
    manager_->DragBeginHoverCallback = [this](Elem* elem, engine::Vector2) {
        if (elem && elem->Type() == Elem::ElemType::Trash && trash_.state != Trash::State::Hide)
            ::Sound::Player::playSE("p_quest_elephant_on_box");
    };
    manager_->DragOutCallback = [this](Elem* elem, engine::Vector2 position) { drop(elem, position); };
    isSetuped_ = true;
}

void MascotPluginCtrl::reset() {
    mascot_.reset(defMascotState_, true);
    trash_.reset(Trash::State::Hide);
    mascotElm_->forceMovePosition(mascotDefPos_);
}

void MascotPluginCtrl::drop(DragMove::Elem* under, engine::Vector2 position) {
    mascotElm_->setupMovePosition(position);
    if (trash_.state == Trash::State::Hide || !under) return mascot_.reset(defMascotState_, true);
    if (under != trashElm_.get()) return;
    ::Sound::Player::playSE("p_quest_elephant_in_box");
    mascot_.reset(State::Hide, true);
    trash_.reset(Trash::State::Full);
    defMascotState_ = State::Hate;
}

void MascotPluginCtrl::eachUpdate() {
    if (isSetuped_ && mascotElm_->IsDrag() && mascotElm_->MoveDistance() >= showTrashLength_ &&
        trash_.state == Trash::State::Hide)
        trash_.reset(Trash::State::Empty);
}

}

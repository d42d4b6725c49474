/*
 * Shows the chosen option alone in a middle slot, and while the finger drags spreads out a slot
 * for each option around it. eachUpdate() drives both states: at rest a drag on the middle slot
 * leads to open(), and when spread out a lift leads to close() with the slot under the finger. Raw
 * indices count slots, including the middle one; rawOf() and CurrentIndex() convert between them
 * and option indices. setupCore() has to run first, since without slots updates do nothing.
 */
#include "ui/controls/SliceSwitch.h"
#include "core/time/TimerStatics.h"
#include "engine/widgets/Canvas.h"
#include "gfx/effects/ButtonParticleManager.h"
#include "math/Statics.h"
#include "sound/Player.h"
#include "ui/UIImageEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/UITextEx.h"
#include <algorithm>

namespace Sub::UI::SliceSwitch {

COMPONENT(Elem)
COMPONENT(Simple)

using engine::Vector2;

// --- a slot

void ElemInfo::fields(engine::Fields& f) {
    f("canvasGroup", canvasGroup);
    f("singlePIC", singlePIC);
    f("label", label);
    f("bg", bg);
}

void Elem::fields(engine::Fields& f) { f("info", info); }

void Elem::setup(Base* parent, int index, const std::string& label) {
    parent_ = parent;
    index_ = index;
    info.label->setText(label);
    info.canvasGroup->setAlpha(0);
    sd_ = parent->ThisRect().size() / Vector2(float(parent->Parts()), 1);
    engine::RectTransform& rect = *rectTransform();
    rect.setAnchors(pos_, pos_);
    rect.setSizeDelta(sd_);
}

void Elem::refreshTrans(const Look& look, float dt) {
    // The share of the old distance that remains; a half-life of 0 leaves none, so the slot jumps
    // to its goal.
    const float kept = look.halfLife > 0 ? PMath::Statics::calcRateByHalfLife(look.halfLife, dt) : 0;
    const auto ease = [kept](auto from, auto to) { return to + (from - to) * kept; };
    alpha_ = ease(alpha_, look.alpha);
    info.canvasGroup->setAlpha(alpha_);
    // A slot that is less than half visible does not react to the pointer.
    info.singlePIC->setEnabled(alpha_ > 0.5f);

    const bool isSpecial = index_ == look.special;
    // The larger slot sticks out by half its extra width on each side. At scale 1.5 and five
    // parts, slot 2 covers 0.35 to 0.65, and slot 3 moves by a quarter part to begin at 0.65.
    float aside = isSpecial || look.special < 0 ? 0 : (look.scale - 1) / 2;
    if (index_ < look.special) aside = -aside;
    const float parts = float(parent_->Parts()), place = (float(index_) + aside + 0.5f) / parts;
    pos_ = {ease(pos_.x, 0.5f + (place - 0.5f) * alpha_), 0.5f}; // the unseen ones gather in the middle
    sd_ = ease(sd_, parent_->ThisRect().size() / Vector2(parts, 1) * (isSpecial ? look.scale : 1));
    rectTransform()->setAnchors(pos_, pos_);
    rectTransform()->setAnchoredPosition({});
    rectTransform()->setSizeDelta(sd_);
}

void Elem::copyPos(const Elem& from) {
    pos_ = from.pos_;
    sd_ = from.sd_;
    alpha_ = from.alpha_;
    info.label->setText(from.info.label->text());
    transform()->setLast();
}

// --- the switch

void Base::fields(engine::Fields& f) {
    f("elemInfo_", elemInfo_);
    f("selSprite_", selSprite_);
    f("unselSprite_", unselSprite_);
}

void Base::parentChanged() {
    if (!elems_.empty()) rtt_.reset(rectTransform());
}

void Base::setupCore(const std::vector<std::string>& labels, int currentIndex) {
    engine::Object* slot = elemInfo_.singlePIC->object();
    // The template gets its Elem before it is copied, so each slot comes with one.
    slot->add<Elem>()->info = elemInfo_;
    thisRect_ = rectTransform()->rect();
    // middle(), rawOf() and Parts() all depend on this size, so it is set before any of them is
    // used.
    elems_.resize(labels.size() + 1);
    curRawIndex_ = rawOf(currentIndex);
    for (int i = 0; i < int(elems_.size()); i++) {
        elems_[size_t(i)] = engine::instantiate(slot, transform())->get<Elem>();
        // With four options and option 1 chosen, the five slots show 0, 1, 1, 2, 3: the middle one
        // repeats the choice and those after it lag by one.
        const int option = i == middle() ? currentIndex : i < middle() ? i : i - 1;
        elems_[size_t(i)]->setup(this, i, labels.at(size_t(option)));
        mark(i, i == curRawIndex_);
    }
    elems_[size_t(middle())]->transform()->setLast();
    // These references point into the template, which is destroyed next.
    elemInfo_ = {};
    engine::destroy(slot);
    mainPIC_ = get<::UI::UIGraphicPointerInsideChecker>();
    rtt_.reset(rectTransform());
    place(true, 0);
}

void Base::mark(int rawIndex, bool isSelected) {
    elems_[size_t(rawIndex)]->info.bg->setSprite(isSelected ? selSprite_ : unselSprite_);
}

void Base::setCurrentIndex(int index) {
    if (elems_.empty() || index < 0 || index + 1 >= int(elems_.size())) return;
    mark(curRawIndex_, false);
    curRawIndex_ = rawOf(index);
    mark(curRawIndex_, true);
    // Brings the text over and puts the middle slot in front; place() then sets position, size and
    // alpha at once.
    elems_[size_t(middle())]->copyPos(*elems_[size_t(curRawIndex_)]);
    place(true, 0);
}

// As it rests: the chosen option alone.
void Base::place(bool isImmediate, float dt) {
    for (int i = 0; i < int(elems_.size()); i++) {
        const bool isShown = i == middle();
        // The other slots vanish at once, while the middle one eases back to its resting place.
        elems_[size_t(i)]->refreshTrans({.special = middle(),
                                         .scale = CENTER_SCALE_RATE,
                                         .alpha = isShown ? 1.f : 0.f,
                                         .halfLife = isShown && !isImmediate ? HL_OUT : 0},
                                        dt);
    }
}

void Base::eachUpdate() {
    if (elems_.empty()) return;
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    if (!isSelecting_) {
        fingerInput_.update(elems_[size_t(middle())]->info.singlePIC->IsPointerInside());
        if (fingerInput_.IsLastDragged) open();
        return place(false, dt);
    }
    fingerInput_.update(mainPIC_->IsPointerInsideLast());
    const Vector2 finger = fingerInput_.LastDraggedParam.dstPos;
    const int touched = touchedSlot(finger);
    // Ticks when the finger reaches another slot, but not when it leaves them all.
    if (std::exchange(lastSelIndex_, touched) != touched && touched >= 0) Sound::Player::playSE("common_slider_tick");
    for (const auto& elem : elems_)
        elem->refreshTrans({.special = touched, .scale = SELECT_SCALE_RATE, .alpha = 1, .halfLife = HL_IN}, dt);
    if (fingerInput_.IsLastTapped) close(touched, finger);
}

int Base::touchedSlot(Vector2 screen) const {
    const Vector2 at = (rtt_.screenToLocal(screen) - thisRect_.centre()) / thisRect_.size();
    // Counts in slots from the left edge: with five slots, a quarter of the width right of the
    // centre gives 2 + 1.25 + 0.5 = 3.75, so slot 3. An odd number of options leaves the last part
    // on the right empty, which yields -1.
    const float slot = float(middle()) + (float(middle()) + 0.5f) * at.x * 2 + 0.5f;
    // The test for slot >= 0 precedes the cast, which would turn -0.4 into slot 0.
    return std::abs(at.y) < 0.5f && slot >= 0 && slot < float(elems_.size()) ? int(slot) : -1;
}

// Above all else on the screen.
void Base::open() {
    // Lets the first slot touched tick as well.
    lastSelIndex_ = -1;
    isSelecting_ = true;
    mark(middle(), true);
    defaultParent_ = transform()->parent();
    if (engine::Canvas* canvas = elems_.front()->info.label->canvas()) transform()->setParent(canvas->transform());
}

void Base::close(int rawIndex, Vector2 screen) {
    isSelecting_ = false;
    if (defaultParent_) transform()->setParent(defaultParent_);
    mark(middle(), false);
    const auto play = [](const char* sound) { Sound::Player::playSE(sound); };
    // Lifted outside the slots, the choice stands and nobody is told.
    if (rawIndex < 0) return play("common_close");
    if (rawIndex == middle()) return play("common_cancel");
    // The middle slot takes the place and text of the one picked, and glides from there to the
    // centre.
    elems_[size_t(middle())]->copyPos(*elems_[size_t(rawIndex)]);
    place(false, 0);
    if (rawIndex == curRawIndex_) return play("common_cancel");
    mark(curRawIndex_, false);
    mark(rawIndex, true);
    curRawIndex_ = rawIndex;
    play("common_default");
    Fx::ButtonParticleManager::tryPlay(Fx::ButtonParticleManager::Type::Default, screen);
    // Told last, when CurrentIndex() already gives the new option: raw slot 3 of five is option 2.
    if (auto tell = onChanged) tell();
}

}

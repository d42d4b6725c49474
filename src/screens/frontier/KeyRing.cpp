/*
 * Shows how many keys of each colour the player has, and announces keys as they are found or used.
 * KeyRing passes amounts to its KeyElems and, in each frame, stacks them by the share of a row
 * that each takes up. A KeyElem is a small state machine: go enters a state and sets its starting
 * values, and update moves it on and leaves it when its time is over. TakenKeys keeps a separate
 * column of messages, each of which lives until its animation has ended.
 */
#include "screens/frontier/KeyRing.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "engine/Curve.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Canvas.h"
#include "math/Statics.h"
#include "screens/frontier/Shared.h"
#include "tables/frontier/Frontier_MapTableAccessor.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

COMPONENT(KeyElem)
COMPONENT(KeyRing)
COMPONENT(TakenKey)
COMPONENT(TakenKeys)

constexpr float FadeLength = 0.5f, JumpLength = 1, HalfLife = 0.1f, Aside = 10;

static float nearer(float now, float to, float dt) {
    return engine::lerp(to, now, PMath::Statics::calcRateByHalfLife(HalfLife, dt));
}

// --- a colour

void KeyElem::fields(engine::Fields& f) {
    f("count_", count_);
    f("group_", group_);
    f("glow_", glow_);
    f("scaleRoot_", scaleRoot_);
    f("more_", more_);
    f("moreAnim_", moreAnim_);
    f("width_", width_);
}

void KeyElem::setup(base::Hash map, size_t key) {
    value_ = 0;
    isWanted = false;
    count_->show(map, key, "0");
    go(State::Hidden);
}

void KeyElem::setValue(int64_t value) {
    if (value == value_) return;
    // Compared before value_ is overwritten. An element that is not wanted takes the new number
    // without a jump.
    if (isWanted) go(value > value_ ? State::Rise : State::Fall);
    value_ = value;
    count_->setText(std::to_string(value));
}

void KeyElem::tellMore(int64_t by) {
    more_->setText("+" + std::to_string(by));
    moreAnim_->setTrigger("Got");
}

void KeyElem::setRow(float row, bool isImmediate) {
    row_ = row;
    if (isImmediate) rectTransform()->setAnchoredPosition({rectTransform()->anchoredPosition().x, -row * width_});
}

// Scale and glow are put back on every change, so a jump that is cut short leaves no trace. Any
// state but Hidden takes a full row at once; only update makes the share shrink, during FadeOut.
void KeyElem::go(State next) {
    // Coming out of Hidden, the element starts beside its current row, since rows may have moved
    // while it could not be seen.
    if (state_ == State::Hidden) rectTransform()->setAnchoredPosition({Aside, -row_ * width_});
    scaleRoot_->setLocalScale({1, 1, 1});
    glow_->setAlpha(0);
    state_ = next;
    time_ = 0;
    share_ = next == State::Hidden ? 0.f : 1.f;
    if (next == State::Hidden) group_->setAlpha(0);
    // The fades keep the present alpha and position, which update then moves on from.
    if (next == State::FadeIn || next == State::FadeOut || next == State::Hidden) return;
    group_->setAlpha(1);
    // Idle keeps its y, so a move between rows goes on; a jump starts right in its row.
    rectTransform()->setAnchoredPosition(
        {0, next == State::Idle ? rectTransform()->anchoredPosition().y : -row_ * width_});
}

void KeyElem::update(float dt) {
    if (state_ == State::Hidden) {
        if (isWanted) go(State::FadeIn);
        return;
    }
    time_ += dt;
    engine::Vector2 at = rectTransform()->anchoredPosition();
    at.y = nearer(at.y, -row_ * width_, dt);
    if (state_ == State::FadeIn || state_ == State::FadeOut) {
        const bool comes = state_ == State::FadeIn;
        at.x = nearer(at.x, comes ? 0 : Aside, dt);
        group_->setAlpha(nearer(group_->alpha(), comes ? 1 : 0, dt));
    }
    rectTransform()->setAnchoredPosition(at);
    switch (state_) {
    case State::Hidden: break;
    case State::Idle:
        // A count that drops to 0 thus plays its whole Fall first, and only then fades out.
        if (!isWanted) go(State::FadeOut);
        break;
    case State::FadeIn:
        if (time_ > FadeLength) go(State::Idle);
        break;
    case State::FadeOut: {
        const float left = std::max(0.f, 1 - time_ / FadeLength);
        // After 0.25 s half of the time is left and the share is 0.25, so the rows below close the
        // gap bit by bit.
        share_ = left * left;
        if (time_ > FadeLength) go(State::Hidden);
        break;
    }
    case State::Rise:
    case State::Fall: {
        static const engine::Curve rise({{0, 1}, {0.12f, 1.35f}, {0.4f, 1}}), fall({{0, 1}, {0.12f, 0.75f}, {0.4f, 1}}),
            glow({{0, 0.9f}, {0.5f, 0}});
        // The scale is back at 1 after 0.4 of the length and the glow is gone after 0.5; the rest
        // of the jump is a pause before Idle.
        const float share = time_ / JumpLength, scale = (state_ == State::Rise ? rise : fall).evaluate(share);
        scaleRoot_->setLocalScale({scale, scale, scale});
        glow_->setAlpha(engine::clamp01(glow.evaluate(share)));
        if (time_ > JumpLength) go(State::Idle);
        break;
    }
    }
}

// --- all of them

void KeyRing::fields(engine::Fields& f) { f("elems_", elems_); }

void KeyRing::reset(base::Hash map) {
    const auto maps = Singleton<Frontier_MapTableAccessor>::Instance();
    for (size_t key = 0; key < elems_.size(); key++) {
        // A colour without a picture does not exist on this map, so its element is switched off.
        elems_[key]->object()->setActive(!maps->getKeyIcon(map, int(key)).empty());
        elems_[key]->setup(map, key);
    }
}

void KeyRing::show(const std::vector<int64_t>& owned, bool tellsMore) {
    for (size_t key = 0; key < elems_.size(); key++) {
        KeyElem& elem = *elems_[key];
        // Colours beyond the end of owned count as 0. The gain is taken before setValue replaces
        // the old number.
        const int64_t value = key < owned.size() ? owned[key] : 0, more = value - elem.value();
        if (isDue(key) && !elem.isWanted && value != 0) { // takes its place at once
            // Set before setValue, which then jumps out of Hidden with full alpha instead of
            // waiting for the fade. The rows are laid out anew right after, as this element now
            // takes one.
            elem.isWanted = true;
            elem.setValue(value);
            float row = 0;
            for (const auto& each : elems_) {
                each->setRow(row, true);
                row += each->share();
            }
        } else {
            elem.setValue(value);
        }
        if (isDue(key) && tellsMore && more > 0) elem.tellMore(more);
    }
}

void KeyRing::eachUpdate() {
    const float dt = engine::Time::delta();
    time_ += dt;
    float row = 0;
    for (size_t key = 0; key < elems_.size(); key++) {
        KeyElem& elem = *elems_[key];
        elem.setRow(row, false);
        // A colour that was not yet due when show came got its number silently; it fades in from
        // here once its turn has come.
        elem.isWanted = isDue(key) && elem.value() != 0;
        elem.update(dt);
        // Added after update, so the next row uses this frame's share. With shares 1 and 0.25
        // above it, an element stands at row 1.25, which is y = -65 for a width of 52.
        row += elem.share();
    }
}

// --- what was found

void TakenKey::fields(engine::Fields& f) {
    f("anim_", anim_);
    f("text_", text_);
}

void TakenKey::setup(base::Hash map, size_t key, int64_t amount) {
    // This is the key of a message, not the name itself; it is looked up below.
    const std::string name = Singleton<Frontier_MapTableAccessor>::Instance()->getKeyName(map, int(key));
    text_->show(map, key,
                base::format(Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_POPUP_TAKENKEY"),
                             Configs::getMessageStr(name), amount));
}

bool TakenKey::update(float dt, float y) {
    const engine::Vector2 at = rectTransform()->anchoredPosition();
    const float rate = PMath::Statics::calcRateByHalfLife(HalfLife, dt);
    rectTransform()->setAnchoredPosition({at.x, rate * y + (1 - rate) * at.y});
    // Once the animation has reached Hidden, the object destroys itself, and the caller must drop
    // its reference on false.
    if (!anim_->current().is(engine::NameId("Hidden"))) return true;
    engine::destroy(object());
    return false;
}

void TakenKeys::fields(engine::Fields& f) {
    f("elemTemplate_", elemTemplate_);
    f("elemWidth_", elemWidth_);
    f("fstElemPosYOfs_", fstElemPosYOfs_);
}

void TakenKeys::show(base::Hash map, size_t key, int64_t amount) {
    TakenKey* elem = engine::instantiate(elemTemplate_.get(), transform());
    elem->object()->setActive(true);
    elem->setup(map, key, amount);
    // With two messages present, the third starts at -2 * 50 - 30 = -130, which is 30 below its
    // row at -100. It joins elems_ afterwards, so that it does not count itself.
    elem->rectTransform()->setAnchoredPosition({0, -float(elems_.size()) * elemWidth_ - fstElemPosYOfs_});
    elems_.emplace_back(elem);
}

void TakenKeys::eachUpdate() {
    float y = 0;
    // y goes down only for messages that stay, so those after a vanished one move up to fill its
    // row.
    std::erase_if(elems_, [&](const engine::Ref<TakenKey>& elem) {
        if (!elem->update(engine::Time::delta(), y)) return true;
        y -= elemWidth_;
        return false;
    });
}

}

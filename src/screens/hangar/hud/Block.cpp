/*
 * Animates the decorative blocks of a display: dots on a grid, rows of boxes, lamps and a list
 * with marks. Staged gives each part a threshold for coming and one for going, so that a single
 * fade value t brings the parts on one after another. Base adds a place, texts, a random length of
 * stay and the pushing apart of blocks. The concrete blocks register their parts in setup(), draw
 * new random content in setHidden() and move it in update().
 */
#include "screens/hangar/hud/Block.h"
#include "base/Format.h"
#include "engine/Random.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "engine/widgets/Canvas.h"
#include "math/NTweener.h"
#include "math/Statics.h"
#include "ui/UIImageEx.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include <cmath>

namespace Pages::Frame::Hanger::FxHUD::Block {

COMPONENT(Base)
COMPONENT(NumBox)
COMPONENT(GridDotCore)
COMPONENT(GridDot1)
COMPONENT(GridDot2)
COMPONENT(BoxRow)
COMPONENT(BoxRows)
COMPONENT(Lamps)
COMPONENT(SelList)
COMPONENT(Memo1)
COMPONENT(Memo2)
COMPONENT(Notepad)
COMPONENT(VarView)

using engine::Random, engine::Vector2, engine::Vector3;
using PMath::NTweener;

// Whether `seconds` have gone by since the last time.
static bool isDue(double& last, double seconds) {
    const double now = engine::Time::fixedTime();
    if (now - last <= seconds) return false;
    // Counting restarts from now and not from the moment it was due, so a long pause yields one
    // event instead of a burst.
    last = now;
    return true;
}

// --- what all have

void Staged::fields(engine::Fields& f) {
    f("bg_", bg_, 0);
    f("otherFdbl_", otherFdbl_, 0);
}

void Staged::setup() {
    // Backgrounds enter first and leave last: the third comes at t above 0.1 and goes at 0.2.
    for (size_t i = 0; i < bg_.size(); ++i) add(*bg_[i], 0.05f * float(i), 0.05f * float(i) + 0.1f);
    // The other parts do the reverse, entering from 0.1 on and leaving from 0.
    for (size_t i = 0; i < otherFdbl_.size(); ++i) add(*otherFdbl_[i], 0.05f * float(i) + 0.1f, 0.05f * float(i));
    setupCore();
}

void Staged::setIdle() {
    for (const Stage& each : parts_) each.part->visible = true;
}
void Staged::setHidden() {
    for (const Stage& each : parts_) each.part->visible = false;
}
void Staged::fadeInProc(float t) {
    for (const Stage& each : parts_) each.part->visible = t > each.in;
}
void Staged::fadeOutProc(float t) {
    for (const Stage& each : parts_) each.part->visible = t < each.out;
}
void Staged::update(float dt) {
    // The block's own fade advances first, so its parts act on what it has just decided for them.
    Fadable::update(dt);
    for (const Stage& each : parts_) each.part->update(dt);
}

void Base::fields(engine::Fields& f) {
    f("TFAnim_", TFAnim_, 0);
    Staged::fields(f);
}

Base* Base::create(const Base& source, engine::Transform& parent, const Place& place) {
    Base* made = engine::instantiate(&source, &parent);
    made->setup(place);
    return made;
}

// place_ is stored ahead of the parts' setup, since update() and calcSeparation() depend on it.
void Base::setup(const Place& place) {
    place_ = place;
    Staged::setup();
}

void Base::setIdle() {
    Staged::setIdle();
    for (const auto& text : TFAnim_) text->setActive(true);
}
void Base::setHidden() {
    Staged::setHidden();
    for (const auto& text : TFAnim_) text->setActive(false);
    // Drawn anew at each hiding, so that repeated appearances differ in length.
    visTLen_ = Random::range(VisTLenMin(), VisTLenMax());
}
void Base::fadeInProc(float t) {
    Staged::fadeInProc(t);
    // The texts follow one by one: the first at t above 0.15, the third above 0.25.
    for (size_t i = 0; i < TFAnim_.size(); ++i) TFAnim_[i]->setActive(t > 0.05f * float(i) + 0.15f);
}

void Base::update(float dt) {
    Staged::update(dt);
    if (!visible) return;
    const float away = pos.length();
    // A block exactly in the middle has no direction to leave in, and the test above 0 also avoids
    // dividing by zero. At a distance of 50 with a radius of 100 and a rate of 0.5, the factor is
    // 1.5 and the block moves out to 75.
    if (away > 0 && away < place_.noEnterR) // out of the middle, where the character is
        pos = pos *
              engine::lerp(place_.noEnterR / away, 1.f, PMath::Statics::calcRateByHalfLife(place_.noEnterSepHl, dt));
    if (timeCnt_ > visTLen_) visible = false;
}

// Pushes two overlapping blocks apart, moving both by the same amount in opposite directions. Call
// it for each pair only once per step, as it changes the other block too.
void Base::calcSeparation(Base& other, float dt, float margin, float hl) {
    const Vector2 d = other.pos - pos;
    // Half the summed sizes is the distance at which the edges touch; posSizeRate brings sizes
    // into the units of pos.
    const Vector2 half = (other.rectTransform()->size() + rectTransform()->size()) * (0.5f / place_.posSizeRate) +
                         Vector2{margin, margin};
    if (std::abs(d.x) >= half.x || std::abs(d.y) >= half.y) return;
    // The overlap is removed along the axis that needs the shorter way. With d of 30, 10 and half
    // of 50, 40 the push is 20, 30, so y is cleared and x keeps 20.
    Vector2 push{std::copysign(half.x, d.x) - d.x, std::copysign(half.y, d.y) - d.y};
    (std::abs(push.x) < std::abs(push.y) ? push.y : push.x) = 0;
    // Only the share due for this step is taken, and half of it goes to each block.
    push = push * ((1 - PMath::Statics::calcRateByHalfLife(hl, dt)) * 0.5f);
    other.pos = other.pos + push;
    pos = pos - push;
}

// --- parts

void NumBox::fields(engine::Fields& f) {
    f("rootCG_", rootCG_);
    f("box_", box_);
    f("label_", label_);
}
void NumBox::look(float alpha, float degrees) const {
    rootCG_->setAlpha(alpha);
    box_->setLocalAngles({0, 0, degrees});
}
// The box turns from 45 degrees to upright while it becomes opaque.
void NumBox::fadeInProc(float t) { look(NTweener::easeOutCirc(0, 1, t), NTweener::easeOutCubic(45, 0, t)); }
void NumBox::update(float dt) {
    Fadable::update(dt);
    // Shows a new four-digit number about every 0.57 seconds, and rests when not visible.
    if (visible && isDue(lastTime_, 0.57)) label_->setValue(Random::range(1000, 10000));
}

void GridDotCore::fields(engine::Fields& f) {
    f("imgs_", imgs_, 4);
    f("sizeX_", sizeX_);
    f("sizeY_", sizeY_);
}

void GridDotCore::setup() {
    // Cleared first, so a second setup() does not double the dots. Each image's own alpha is
    // remembered because update() overwrites it.
    dots_.clear();
    for (const auto& img : imgs_) dots_.push_back({.img = img, .alpha = img->colour().a});
    setupCore();
}

bool GridDotCore::isTaken(int x, int y) const {
    return std::ranges::any_of(dots_, [=](const Dot& dot) { return dot.x == x && dot.y == y; });
}

void GridDotCore::putInCells() const {
    for (const Dot& dot : dots_) {
        // Cells become shares of the parent's size, with the outer ones on its edges: in 5
        // columns, x of 2 gives 0.5 and x of 4 gives 1.
        const Vector2 at{float(dot.x) / float(sizeX_ - 1), float(dot.y) / float(sizeY_ - 1)};
        dot.img->rectTransform()->setAnchorMin(at);
        dot.img->rectTransform()->setAnchorMax(at);
        dot.img->rectTransform()->setAnchoredPosition({});
    }
}

void GridDotCore::setIdle() {
    // Lights the dots that fading in has not reached and leaves running flashes alone.
    for (Dot& dot : dots_)
        if (dot.tCnt < 0) dot.tCnt = 0;
}
void GridDotCore::setHidden() {
    // All dots leave the grid before any is placed, or their old cells would still count as taken.
    for (Dot& dot : dots_) dot.x = dot.y = -1;
    const int cells = sizeX_ * sizeY_;
    for (Dot& dot : dots_) {
        // A negative count means dark; update() does not advance it.
        dot.tCnt = -9999;
        const int first = Random::range(0, sizeX_) + sizeY_ * Random::range(0, sizeY_);
        // Goes round the grid once at most, so the search ends even when every cell is taken; such
        // a dot keeps -1.
        for (int j = 0; j < cells; ++j) {
            const int number = first + j, x = number % sizeX_, y = number / sizeX_ % sizeY_;
            if (isTaken(x, y)) continue;
            dot.x = x;
            dot.y = y;
            break;
        }
    }
    putInCells();
}
void GridDotCore::fadeInProc(float t) {
    // Starts each dot once, at t above 0, 0.1, 0.2 and so on; the test for a negative count keeps
    // the flash from restarting.
    for (size_t i = 0; i < dots_.size(); ++i)
        if (dots_[i].tCnt < 0 && t > 0.1f * float(i)) dots_[i].tCnt = 0;
}
void GridDotCore::fadeOutProc(float t) {
    for (size_t i = 0; i < dots_.size(); ++i)
        if (t > 0.1f * float(i)) dots_[i].tCnt = -9999;
}

void GridDotCore::shuffle() {
    int moved = 0;
    // Moves up to three dots. The limit of ten attempts ends the loop when the cells drawn are
    // taken, and one dot may be drawn more than once.
    for (int attempt = 0; attempt < 10 && moved < 3 && !dots_.empty(); ++attempt) {
        Dot& dot = dots_[size_t(Random::range(0, int(dots_.size())))];
        const int x = (Random::range(0, 4) + sizeX_ - 1) % sizeX_, y = (Random::range(0, 4) + sizeY_ - 1) % sizeY_;
        if (isTaken(x, y)) continue;
        dot.x = x;
        dot.y = y;
        // Restarts the flash, which makes the move visible.
        dot.tCnt = 0;
        ++moved;
    }
    putInCells();
}

void GridDotCore::update(float dt) {
    Fadable::update(dt);
    if (visible && isDue(lastTime_, 0.3132)) shuffle();
    for (Dot& dot : dots_) {
        if (dot.tCnt >= 0) dot.tCnt += dt;
        // A dot flashes at 1.5 times its own alpha and settles to 1 within half a second, hence
        // the doubled count.
        const float bright = dot.tCnt < 0 ? 0 : dot.tCnt < 0.5f ? NTweener::easeOutCubic(1.5f, 1, dot.tCnt * 2) : 1;
        dot.img->setAlpha(dot.alpha * bright);
    }
}

// --- dots

void GridDot1::fields(engine::Fields& f) {
    Base::fields(f);
    f("core_", core_);
}
void GridDot1::setup(const Place& place) {
    add(*core_, 0.1f, 0.1f);
    Base::setup(place);
}

void GridDot2::fields(engine::Fields& f) {
    GridDot1::fields(f);
    f("numBox_", numBox_, 2);
}
void GridDot2::setup(const Place& place) {
    GridDot1::setup(place);
    // The number boxes follow the dots, the first at 0.12 and the second at 0.22, and they leave
    // at the same marks.
    for (size_t i = 0; i < numBox_.size(); ++i) add(*numBox_[i], 0.1f * float(i) + 0.12f, 0.1f * float(i) + 0.12f);
}

// --- rows of boxes

void BoxRow::fields(engine::Fields& f) {
    Staged::fields(f);
    f("numBox_", numBox_);
}
void BoxRow::setup() {
    add(*numBox_, 0.12f, 0);
    Staged::setup();
}

void BoxRows::fields(engine::Fields& f) {
    Base::fields(f);
    f("rowTemplate_", rowTemplate_);
    f("rowLength_", rowLength_);
    f("margin_", margin_);
}
void BoxRows::setup(const Place& place) {
    const Vector2 size = rowTemplate_->rectTransform()->sizeDelta();
    const float step = size.x + margin_;
    for (int i = 0; i < rowLength_; ++i) {
        BoxRow* row = engine::instantiate(rowTemplate_.get(), transform());
        row->object()->setActive(true);
        // A template 20 wide with a margin of 5 makes a step of 25, so three boxes stand at -25, 0
        // and 25.
        row->rectTransform()->setAnchoredPosition({step * float(i - (rowLength_ - 1) / 2), 0});
        add(*row, 0.05f * float(i), 0.05f * float(i) + 0.1f);
    }
    // There is one gap fewer than boxes, so the last margin comes off: three such boxes take 70.
    rectTransform()->setSizeDelta({step * float(rowLength_) - margin_, size.y});
    Base::setup(place);
}

// --- lamps

void Lamps::fields(engine::Fields& f) {
    Base::fields(f);
    f("lampImg_", lampImg_, 6);
    f("wCrv_", wCrv_);
    f("rotCrv_", rotCrv_);
    f("aCrv_", aCrv_);
    f("lightCrv_", lightCrv_);
    f("lightCol_", lightCol_);
    f("sp1st_", sp1st_);
    f("sp2nd_", sp2nd_);
    f("tDelayAll_", tDelayAll_);
    f("tDelaySep_", tDelaySep_);
    f("tSpd_", tSpd_);
}

void Lamps::setup(const Place& place) {
    // Offsets stagger the lamps by threes: the first two of a group share one, the third comes one
    // tDelaySep_ later and the next group two later. Lamps 0 to 5 get 0, 0, 1, 2, 2 and 3 steps.
    for (size_t k = 0; k < lampImg_.size(); ++k)
        lamps_.push_back({.img = lampImg_[k],
                          .colour = lampImg_[k]->colour(),
                          .offset = tDelayAll_ + tDelaySep_ * float(2 * (k / 3) + (k % 3 == 2))});
    Base::setup(place);
}

// In each three one of the first two may be lit; the third always is.
void Lamps::setHidden() {
    Base::setHidden();
    // The first of each group is handled together with the second, so the loop starts at 1 and has
    // no branch for it.
    for (size_t i = 1; i < lamps_.size(); ++i) {
        if (i % 3 == 1) {
            // 0 lights the first, 1 the second and 2 neither.
            const int lit = Random::range(0, 3);
            lamps_[i - 1].isLit = lit == 0;
            lamps_[i].isLit = lit == 1;
            lamps_[i - 1].tCnt = lamps_[i].tCnt = 0;
        } else if (i % 3 == 2) {
            lamps_[i].isLit = true;
            lamps_[i].tCnt = 0;
        }
    }
}

void Lamps::paint(Lamp& lamp) const {
    // Speed scales the time before the offset is taken off: at a speed of 2 and an offset of 0.5,
    // a lamp reaches 0.5 after half a second, where its sprite changes.
    const float t = lamp.tCnt * tSpd_ - lamp.offset, width = wCrv_.evaluate(t);
    lamp.img->rectTransform()->setSizeDelta({width, width});
    lamp.img->transform()->setLocalAngles({0, 0, rotCrv_.evaluate(t)});
    // Starts from the remembered colour, not the image's present one, so the fading does not build
    // up from frame to frame.
    engine::Colour colour = lamp.colour;
    colour.a *= aCrv_.evaluate(t);
    if (lamp.isLit) {
        const float light = lightCrv_.evaluate(t);
        colour = {engine::lerp(colour.r, lightCol_.r, light), engine::lerp(colour.g, lightCol_.g, light),
                  engine::lerp(colour.b, lightCol_.b, light), engine::lerp(colour.a, lightCol_.a, light)};
    }
    lamp.img->setColour(colour);
    lamp.img->setSprite((t < 0.5f ? sp1st_ : sp2nd_).get());
}

void Lamps::update(float dt) {
    Base::update(dt);
    // The counts stand still while hidden, so the lamps begin from the start when the block comes.
    if (IsHidden()) return;
    for (Lamp& lamp : lamps_) {
        lamp.tCnt += dt;
        paint(lamp);
    }
}

// --- a list in which something is chosen

void SelList::fields(engine::Fields& f) {
    Base::fields(f);
    f("lbl_", lbl_);
    f("selMkImg_", selMkImg_, 8);
}
void SelList::setup(const Place& place) {
    for (const auto& img : selMkImg_) selMk_.push_back({.img = img});
    Base::setup(place);
}

std::string SelList::anyLines() {
    std::string text;
    // Each line holds two columns, units 1 and 5 on the first and 4 and 8 on the last. About 65 in
    // 100 entries get a number, the rest read NULL.
    for (int line = 1; line <= 4; ++line) {
        for (const int unit : {line, line + 4})
            text += base::format("UNIT {0:00}\t", unit) + (Random::range(0, 100) < 65
                                                               ? base::format("OFS #{0:00}\t\t", Random::range(0, 100))
                                                               : std::string("NULL     \t\t"));
        text += "\n";
    }
    return text;
}

void SelList::setHidden() {
    Base::setHidden();
    lbl_->setText(anyLines());
    // A delay this long keeps a mark closed; only those drawn below get a real one.
    for (SelMk& mark : selMk_) mark.delay = 99999, mark.tCnt = 0;
    // The same mark can be drawn again and then keeps the later, shorter delay, so between one and
    // three marks open.
    for (const float delay : {1.f, 0.85f, 0.7f}) {
        if (selMk_.empty()) return;
        SelMk& mark = selMk_[size_t(Random::range(0, int(selMk_.size())))];
        mark.delay = delay;
        mark.tCnt = 0;
    }
}

void SelList::update(float dt) {
    constexpr float ANIM_T_LEN = 0.4f;
    Base::update(dt);
    for (SelMk& mark : selMk_) {
        mark.tCnt += dt;
        // Below 0 the mark is still waiting and from 1 on it is fully open. With a delay of 0.7 it
        // reaches 0.5 after 0.9 seconds and is done after 1.1.
        const float t = (mark.tCnt - mark.delay) / ANIM_T_LEN;
        // Only the x scale changes, so the mark unfolds sideways at full height.
        mark.img->transform()->setLocalScale({t <= 0 ? 0 : t < 1 ? NTweener::easeOutQuint(0, 1, t) : 1, 1, 1});
    }
}

}

/*
 * Keeps a light record for each entry of a scrolling list and binds pooled objects to those in
 * view. Adding or removing an entry changes records_, renumbers what follows, recalculates the
 * scroll range and ends in refreshShowElem, which hides what has left the view, shows what has
 * entered it and then places the objects. shown_ is the visible part of records_ in the same
 * order. Hooks of the rows run in between and may change the list, so the steps hold references
 * and compare changes_ before they go on.
 */
#include "ui/lists/FastScrollHolder.h"
#include "core/Diagnostics.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include <algorithm>

namespace Sub::UI::FastScrollHolder {

using engine::Ref;
using engine::Vector2;

// --- the object of an entry

void ElemBaseInnerTrick::setDontFree(bool dontFree) {
    if (dontFree == dontFree_) return;
    // Runs what changeVisible left to be done if the entry was hidden in the meantime. The action
    // is copied because it clears freeAction_ itself, which would destroy the function while it
    // runs.
    if (!dontFree)
        if (auto action = freeAction_) action();
    dontFree_ = dontFree;
}

void ElemBaseInnerTrick::reset(HolderBase& parent, const Entry& elemInfo) {
    parent_ = &parent;
    elemInfo_ = elemInfo;
    isHolded_ = false;
    const bool isVertical = parent.ScrollDirection() == HolderBase::ScrollDirectionType::Vertical;
    engine::RectTransform& rect = *rectTransform();
    // parent_ and elemInfo_ are set by now, so calcWidth can measure this entry. A negative answer
    // takes the length the rectangle has at present; any other, 0 too, is written to the
    // rectangle.
    width_ = calcWidth();
    if (width_ < 0)
        width_ = isVertical ? rect.sizeDelta().y : rect.sizeDelta().x;
    else if (isVertical)
        ::UI::RectTransTransformer::setRectHeight(rect, width_);
    else
        ::UI::RectTransTransformer::setRectWidth(rect, width_);
}

// --- the record of an entry

InnerElemData* InnerElemData::PrevElem() const { return parent_ ? parent_->elemDataAt(index_ - 1) : nullptr; }
InnerElemData* InnerElemData::NextElem() const { return parent_ ? parent_->elemDataAt(index_ + 1) : nullptr; }

void InnerElemData::activate(bool on) { elemObj_->object()->setActive(on); }

// Inserting before the first greater index keeps shown_ in list order: 7 goes between 6 and 8. It
// works through parent_, so a record has to be hidden before it is cut off from its list.
void InnerElemData::setVisible(bool visible) {
    isVisible_ = visible;
    auto& shown = parent_->shown_;
    const auto self = shared_from_this();
    if (visible)
        shown.insert(std::find_if(shown.begin(), shown.end(), [&](const auto& each) { return each->index_ > index_; }),
                     self);
    else
        std::erase(shown, self);
}

void InnerElemData::tryChangeVisible(bool visible, float visRate) {
    if (visible != isVisible_)
        changeVisible(visible, visRate);
    else if (visible)
        elemObj_->setPotisionVisRate(visRate);
}

// Hiding takes the record out of shown_ and then frees its object, or leaves that bound and
// waiting while DontFree is set. Showing takes up a waiting object again or allocates one. The
// local references keep the record alive and tell whether the holder was destroyed by a hook.
void InnerElemData::changeVisible(bool visible, float visRate) {
    if (visible == isVisible_) throw Diagnostics::SystemError();
    const auto self = shared_from_this();
    const Ref<HolderBase> holder = parent_;
    if (!visible) {
        setVisible(false);
        const Ref<ElemBaseInnerTrick> elem = elemObj_;
        if (!elem) return;
        if (!elem->DontFree()) {
            elemObj_ = nullptr;
            holder->freeElemObjCore(elem);
            return;
        }
        // The action holds the record, so one that was removed from the list lives on until its
        // object is freed. Clearing itself first ends that hold and prevents a second run.
        elem->setFreeAction([self, holder, elem] {
            elem->setFreeAction(nullptr);
            self->elemObj_ = nullptr;
            if (holder) holder->freeElemObjCore(elem);
        });
        activate(false);
        return;
    }
    if (elemObj_) {
        if (!elemObj_->DontFree()) throw Diagnostics::SystemError();
        // Otherwise a later setDontFree(false) would free the object of a visible entry.
        elemObj_->setFreeAction(nullptr);
    } else {
        ElemBaseInnerTrick* elem = holder->allocElemObj(info_);
        if (!holder) return;
        if (parent_ != holder || elemObj_) return holder->freeElemObjCore(elem); // its `reset` has changed the list
        elemObj_ = elem;
    }
    setVisible(true);
    elemObj_->setPotisionVisRate(visRate);
    // The hook above may have hidden the entry again, and its object is gone then.
    if (elemObj_) activate(true);
}

// --- adding and removing

InnerElemData* HolderBase::elemDataAt(int index) const {
    return index >= 0 && index < ElemNum() ? records_[size_t(index)].get() : nullptr;
}

InnerElemData* HolderBase::findElemData(const void* info) const {
    auto found = std::find_if(records_.begin(), records_.end(), [&](auto& each) { return each->info_.get() == info; });
    return found == records_.end() ? nullptr : found->get();
}

// defPos_ is a running sum of the widths: 40, 60 and 50 give 0, 40 and 100. The records before
// `from` are taken as right already.
void HolderBase::renumber(int from) {
    for (int i = from; i < ElemNum(); ++i) {
        InnerElemData& each = *records_[size_t(i)];
        each.index_ = i;
        each.defPos_ = i == 0 ? 0 : records_[size_t(i - 1)]->defPos_ + records_[size_t(i - 1)]->width_;
    }
}

InnerElemData* HolderBase::insertElemData(InnerElemData* before, const Entry& info, float width) {
    auto record = makeElemData();
    record->parent_ = this;
    record->info_ = info;
    record->width_ = width;
    const int index = before ? before->index_ + 1 : 0;
    records_.insert(records_.begin() + index, record);
    renumber(index);
    ++changes_;
    return record.get();
}

InnerElemData* HolderBase::pushAfterCore(InnerElemData* before, const Entry& info) {
    // Held while measuring runs the row's reset, so that parent_ can still be read if the entry
    // was removed there.
    const auto previous = before ? before->shared_from_this() : nullptr;
    ElemBaseInnerTrick* measure = allocElemObj(info);
    const float width = measure->Width() * DefaultElemLocalScale();
    freeElemObjCore(measure);
    if (previous && !previous->parent_) before = lastElemData(); // measuring has removed it
    const auto record = insertElemData(before, info, width)->shared_from_this();
    recalcRangeMovableRange(false);
    refreshShowElem();
    return record.get();
}

// The record leaves records_ before its object is freed, so onFreed already meets the list without
// it. parent_ is cleared only afterwards, because hiding reaches shown_ and the pool through it.
void HolderBase::remove(const void* info) {
    InnerElemData* found = findElemData(info);
    if (!found) throw std::out_of_range("no such entry in the list");
    const auto record = found->shared_from_this();
    records_.erase(records_.begin() + record->index_);
    renumber(record->index_);
    ++changes_;
    record->tryChangeVisible(false, 0);
    record->parent_ = nullptr;
    recalcRangeMovableRange(false);
    refreshShowElem();
}

void HolderBase::removeAll() {
    // Swapped out before the hooks run: they see an empty list, and the loop has records of its
    // own to walk.
    const auto all = std::exchange(records_, {});
    ++changes_;
    for (const auto& each : all) {
        if (each->isVisible_) each->changeVisible(false, 0);
        each->parent_ = nullptr;
    }
    recalcRangeMovableRange(false);
}

// --- objects

std::vector<ElemBaseInnerTrick*> HolderBase::AllActiveElemObj() const {
    std::vector<ElemBaseInnerTrick*> all;
    if (elemObjPool_)
        for (auto& each : elemObjPool_->Actives())
            if (each) all.push_back(each);
    return all;
}

HolderBase::ElemPool& HolderBase::elemObjPool() {
    if (elemObjPool_) return *elemObjPool_;
    elemObjPool_.emplace().setup(0, 10000, ElemObjTemplate()->object(), rectTransform());
    elemObjPool_->Transform()->asRect()->setPivot(rectTransform()->pivot()); // what stays in there has the same places
    return *elemObjPool_;
}

ElemBaseInnerTrick* HolderBase::takeElemObj() {
    return elemObjPool().forceAlloc(ElemObjTemplate()->object(), false,
                                    [this](ElemBaseInnerTrick& elem) { initializeElement(elem); });
}

void HolderBase::initializeElement(ElemBaseInnerTrick& elem) {
    // The pivot lies on the edge where an entry starts, top or right, since that edge is what
    // refreshShowElem places.
    elem.rectTransform()->setPivot(isVertical() ? Vector2(0.5f, 1) : Vector2(1, 0.5f));
    engine::Canvas* canvas = engine::Canvas::of(*this);
    if (elem.object()->isActiveInHierarchy() || !canvas) return elementFirstInitializerBody(elem);
    // Below a page that isn't shown yet it has to be created all the same.
    engine::Transform* parent = elem.transform()->parent();
    elem.transform()->setParent(canvas->root()->transform(), false);
    elementFirstInitializerBody(elem);
    elem.transform()->setParent(parent, false);
}

ElemBaseInnerTrick* HolderBase::allocElemObj(const Entry& info) {
    ElemBaseInnerTrick* elem = takeElemObj();
    if (elem->transform()->parent() != transform()) elem->transform()->setParent(transform(), false);
    elem->reset(*this, info);
    return elem;
}

void HolderBase::freeElemObjCore(ElemBaseInnerTrick* elem) {
    if (!elem) return;
    elemObjPool_->free(elem);
    elem->onFreed();
}

// --- layout

int HolderBase::columns() const { return std::max(1, int(LineCount() + 0.0001f)); }

static float along(Vector2 v, bool isVertical) { return isVertical ? v.y : v.x; }
static float across(Vector2 v, bool isVertical) { return isVertical ? v.x : v.y; }

// In list units: a rectangle of 600 at scale 2 shows 300 of the list.
float HolderBase::VisibleAreaWidth() const { return along(rectTransform()->size(), isVertical()) / scale_; }

// Leaves the scale out, which is multiplied in when objects are placed. 600 across with 3 entries
// in a line gives 200; at scale 1.5 there are 2 columns, and 2 * 200 * 1.5 fills the 600 again.
float HolderBase::DefaultElementHeight() const {
    return across(rectTransform()->size(), isVertical()) / (IsFixedWidth() ? DefaultLineCount() : 1);
}

float HolderBase::contentLength() const {
    if (records_.empty()) return 0;
    if (!IsFixedWidth()) return records_.back()->defPos_ + records_.back()->width_;
    // Counts started lines as whole ones: 7 entries in 3 columns take (7 - 1) / 3 + 1 = 3.
    return DefaultElementWidth() * DefaultElemLocalScale() * float((ElemNum() - 1) / columns() + 1);
}

// All that the places of the records follow from, asked once.
struct HolderBase::Layout {
    struct Cell {
        float pos, cross, width;
    };
    // A reference, while `last` and the view are fixed when the layout is made. After a change of
    // the list the two no longer match, so a layout must not be used beyond that.
    const std::vector<std::shared_ptr<InnerElemData>>& records;
    bool isFixed;
    BlanckElementAlignType align;
    int columns, last;
    float width, lineStep; // of a fixed entry; from one column to the next
    float view, begin, end;

    Cell cell(int index) const {
        const InnerElemData& record = *records[size_t(index)];
        if (!isFixed) return {record.defPos_, 0, record.width_};
        // With 7 entries in 3 columns rest is 0 and blanks is 2. TopXTopY moves all by 2, so entry
        // 0 takes slot 2 behind the blanks; TopXBottomY leaves it in slot 0 and moves the others,
        // with the blanks behind it. BottomXTopY moves only entry 6, to slot 8, and BottomXBottomY
        // leaves that in slot 6. The slot grows with the index in each case, which firstThat
        // relies on.
        const int rest = last % columns, blanks = columns - 1 - rest;
        int slot = index;
        switch (align) {
        case BlanckElementAlignType::TopXTopY: slot += blanks; break;
        case BlanckElementAlignType::TopXBottomY: slot += index > rest ? blanks : 0; break;
        case BlanckElementAlignType::BottomXTopY: slot += index > last - rest - 1 ? blanks : 0; break;
        case BlanckElementAlignType::BottomXBottomY: break;
        default: Diagnostics::Error::stop(""); slot = 0;
        }
        // Columns lie around the centre line: 3 of them with a step of 200 stand at -200, 0 and
        // 200.
        return {float(slot / columns) * width, (float(slot % columns) - float(columns - 1) / 2) * lineStep, width};
    }
    // Halves the range until it finds the first record that passes, or answers the number of
    // records when none does. A test must stay true from the first hit on.
    template <class Test>
    int firstThat(Test test) const { // places only grow along the list
        int low = 0, high = int(records.size());
        while (low < high) {
            const int middle = (low + high) / 2;
            if (test(cell(middle)))
                high = middle;
            else
                low = middle + 1;
        }
        return low;
    }
    float rate(const Cell& c) const {
        if (c.pos >= begin && c.pos + c.width <= end) return 1;
        // In a view from 0 to 300, an entry of 100 at 250 gives (300 - 250) / 100 = 0.5, and one
        // at -30 gives 70 / 100 = 0.7.
        return (c.pos >= begin ? end - c.pos : c.pos + c.width - begin) / c.width;
    }
};

HolderBase::Layout HolderBase::layout() const {
    // pos marks the far edge of the view: at 500, with a view of 300 and no offset, the list shows
    // from 200 to 500.
    const float view = VisibleAreaWidth(), end = rangeMovable_->pos + AdditionalOffsetPos();
    return {.records = records_,
            .isFixed = IsFixedWidth(),
            .align = BlankElementAlign(),
            .columns = columns(),
            .last = ElemNum() - 1,
            .width = DefaultElementWidth() * DefaultElemLocalScale(),
            .lineStep = DefaultElementHeight(),
            .view = view,
            .begin = end - view,
            .end = end};
}

void HolderBase::refreshShowElem() {
    if (records_.empty()) return;
    // A refresh called from a hook raises changes_ as well, so the outer one stops and leaves the
    // result of the inner one alone.
    const uint32_t version = ++changes_;
    auto isOver = [&] { return isDestroyed() || changes_ != version; }; // a hook has changed the list
    const Layout now = layout();
    // Both edges belong to the view, so an entry that just touches it is bound too, at a rate of
    // 0. `end` is the index behind the last one.
    const int first = now.firstThat([&](const auto& c) { return c.pos + c.width >= now.begin; });
    const int end = now.firstThat([&](const auto& c) { return c.pos > now.end; });

    // Hiding goes first, so that freed objects can serve the entries that come into view. After a
    // hide `i` stays, because changeVisible has taken the record out of shown_.
    for (size_t i = 0; i < shown_.size();) {
        const auto record = shown_[i];
        if (record->index_ >= first && record->index_ < end) {
            ++i;
            continue;
        }
        record->changeVisible(false, 0);
        if (isOver()) return;
    }
    for (int i = first; i < end; ++i) {
        const auto record = records_[size_t(i)];
        record->tryChangeVisible(true, now.rate(now.cell(i)));
        if (isOver()) return;
    }

    const bool vertical = isVertical();
    const Vector2 centre = rectTransform()->rect().centre();
    const float size = scale_ * DefaultElemLocalScale();
    for (const auto& record : shown_) {
        const Layout::Cell cell = now.cell(record->index_);
        // Turns list units into an offset from the centre that falls along the list. With pos 500,
        // a view of 300, scale 1 and no offset, an entry at 200 gets 500 - 200 - 150 = 150, the
        // near edge, and one at 500 gets -150.
        const float main = AdditionalOffsetPos() + scale_ * (rangeMovable_->pos - cell.pos - now.view / 2);
        const float cross = cell.cross * scale_;
        engine::Transform& place = *record->elemObj_->transform();
        place.setLocalPosition(centre + (vertical ? Vector2(cross, main) : Vector2(main, cross)));
        if (!(place.localScale() == engine::Vector3(size, size, 0))) place.setLocalScale({size, size, 0});
    }
    if (ScrollbarBase* bar = Scrollbar()) {
        const auto& range = rangeMovable_->Range();
        const float length = range.RangeTop() - range.RangeBottom();
        // In a range from 300 to 1000, pos 475 gives 525 / 700 = 0.75. A range without length
        // gives 0.
        bar->setValue(length > 0.001f ? (range.RangeTop() - rangeMovable_->pos) / length : 0);
    }
}

// Takes list units, with `across` measured from the centre line. On an edge shared by two entries
// the earlier one wins, as shown_ is in list order; margins and blank cells give null.
InnerElemData* HolderBase::elemDataIn(float position, float across) const {
    const Layout now = layout();
    const float half = DefaultElementHeight() / 2;
    for (const auto& record : shown_) {
        const Layout::Cell cell = now.cell(record->index_);
        if (cell.pos <= position && position <= cell.pos + cell.width && std::abs(across - cell.cross) <= half)
            return record.get();
    }
    return nullptr;
}

void HolderBase::recalcRangeMovableRange(bool forceKeepPosRate) {
    auto set = [this](float bottom, float top, float margin) {
        auto& range = rangeMovable_->Range();
        range.RangeBottom(bottom);
        range.RangeTop(top);
        range.OverLimitMarginBottom(margin);
        range.OverLimitMarginTop(margin);
    };
    // size_ holds the size of the last call, so `more` is the growth since then. From 600 to 700
    // at scale 2 both the view and pos gain 50, and the near edge keeps its place.
    const Vector2 size = rectTransform()->size(), more = size - std::exchange(size_, size);
    const bool isResized = !isFirstUpd_ && !forceKeepPosRate && more != Vector2();
    if (isResized && Pivot() != PivotType::Bottom)
        rangeMovable_->pos += (isVertical() ? more.y : more.x) / scale_; // the first row stays
    const float view = VisibleAreaWidth();
    // Limits for the far edge of the view. A view of 300, 1000 of content, marginBottom_ 10 and
    // marginTop_ 20 give a range from 290 to 1020.
    const float end = marginTop_ + contentLength(), begin = view - marginBottom_;
    if (records_.empty()) {
        set(0, 0, 0);
    } else if (end > begin) {
        const float bottom = rangeMovable_->Range().RangeBottom(), length = rangeMovable_->Range().RangeTop() - bottom;
        // Taken from the old range before it is overwritten: pos 475 in 300 to 1000 is 0.25, which
        // becomes 600 in 300 to 1500. A range without length is divided by 1 instead of 0.
        const float rate = (rangeMovable_->pos - bottom) / (std::abs(length) <= 0.0001f ? 1 : length);
        set(begin, end, ScrollOverLimitMargin());
        if (forceKeepPosRate) rangeMovable_->pos = rate * (end - begin) + begin;
        // Only a resize cuts pos back; otherwise a view pulled beyond the limits stays where it
        // is.
        if (isResized) rangeMovable_->pos = std::clamp(rangeMovable_->pos, begin, end);
    } else {
        float at = 0;
        // The range shrinks to one point. With a view of 300, 100 of content and no margins, Top
        // gives 300 and the rows sit at the start, Bottom gives 100 and they sit at the end, and
        // Center gives 200 with 100 free on both sides.
        switch (Pivot()) {
        case PivotType::Top: at = begin; break;
        case PivotType::Center: at = (end + begin) / 2; break;
        case PivotType::Bottom: at = end; break;
        default: throw Diagnostics::SystemError();
        }
        set(at, at, 0);
        rangeMovable_->pos = at;
    }
    resetScrollbarWidth();
}

void HolderBase::resetScrollbarWidth() {
    ScrollbarBase* bar = Scrollbar();
    if (!bar) return;
    const float all = records_.empty() ? 0 : marginTop_ + marginBottom_ + contentLength(), view = VisibleAreaWidth();
    const bool isNeeded = all > view;
    // The handle takes the visible share, margins included: a view of 300 in 1200 gives 0.25.
    bar->setHandleSize(isNeeded ? view / all : 1);
    engine::Object* handle = bar->Handle();
    (handle ? handle : bar->object())->setActive(isNeeded);
    if (isNeeded && !IsToggleVisScrollbarHandleOnly()) bar->object()->setActive(true);
}

// --- its life

void HolderBase::fields(engine::Fields& f) {
    f("marginTop_", marginTop_);
    f("marginBottom_", marginBottom_);
    f("ptrInChkr_", ptrInChkr_, 0);
    f("holderChainNext_", holderChainNext_, 0);
}

void HolderBase::created() {
    if (!PtrInChkr()) ptrInChkr_ = object()->add<::UI::UIGraphicPointerInsideChecker>();
    // Without something that takes hits no finger is ever inside.
    ::UI::UIGraphicHiddenCollider::ensure(*object());
    transformer_.reset(rectTransform());
    speedSampler_.fill(0);
    isInitialized_ = true;
    recalcRangeMovableRange(false);
    // fields lists only the next link, so the way back is set up here.
    if (holderChainNext_) holderChainNext_->holderChainPrev_ = this;
}

void HolderBase::started() {
    if (!holderChainNext_ && !holderChainPrev_) return;
    HolderBase* valid = getValidChainHolder();
    // Of a chain only the valid list stays active; a list without neighbours has returned above.
    for (Ref<HolderBase> each = getFirstChainHolder(); each; each = each->holderChainNext_)
        each->object()->setActive(each == valid);
    valid->resetScrollbarWidth();
}

void HolderBase::parentChanged() {
    // A change of parent can come before created, which binds the transformer itself.
    if (isInitialized_) transformer_.reset(rectTransform());
}

}

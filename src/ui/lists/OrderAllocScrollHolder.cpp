#include "ui/lists/OrderAllocScrollHolder.h"

namespace Common::PageLayout::BaseHolders {

// Its object is never switched off, which would lay the page out anew: it only moves away.
class OrderAllocScrollHolderCore::InnerElemDataEx : public InnerElemData {
public:
    void changeVisible(bool visible, float visRate) override {
        auto& list = static_cast<OrderAllocScrollHolderCore&>(*holder());
        if (!visible) return InnerElemData::changeVisible(false, visRate);
        if (list.allocCountOnFrame_ >= list.AllocPerFrameMax()) return; // in a later frame
        const engine::Ref<OrderAllocScrollHolderCore> self(&list);
        const int before = list.PoolCapacity();
        InnerElemData::changeVisible(true, visRate);
        if (self && list.PoolCapacity() != before) ++list.allocCountOnFrame_;
    }

protected:
    void activate(bool on) override {
        if (!on) ElemObj()->transform()->setLocalPosition({34242344, 12342432, 32423424});
    }
};

std::shared_ptr<InnerElemData> OrderAllocScrollHolderCore::makeElemData() const {
    return std::make_shared<InnerElemDataEx>();
}

int OrderAllocScrollHolderCore::PoolCapacity() const {
    return hasElemObjPool() ? const_cast<OrderAllocScrollHolderCore*>(this)->elemObjPool().Capacity() : 0;
}

float OrderAllocScrollHolderCore::getElemWidth(const Entry&) const {
    const auto* original = ElemObjTemplate();
    if (!original) return -1;
    const engine::Vector2 size = original->rectTransform()->size();
    return original->Width() > 0 ? original->Width() : isVertical() ? size.y : size.x;
}

InnerElemData* OrderAllocScrollHolderCore::pushAfterCore(InnerElemData* before, const Entry& info) {
    isPushed_ = true;
    return insertElemData(before, info, getElemWidth(info) * DefaultElemLocalScale());
}

Sub::UI::FastScrollHolder::ElemBaseInnerTrick* OrderAllocScrollHolderCore::allocElemObj(const Entry& info) {
    auto* elem = takeElemObj();
    resetElemObj(*elem, info);
    return elem;
}

void OrderAllocScrollHolderCore::refreshElems() {
    if (isPushed_) recalcRangeMovableRange(false);
    refreshShowElem();
}

void OrderAllocScrollHolderCore::resetViewPosCore(float posRate) {
    if (isPushed_) recalcRangeMovableRange(false);
    ScrollHolderCore::resetViewPosCore(posRate);
}

void OrderAllocScrollHolderCore::eachUpdate() {
    if (allocCountOnFrame_ > 0 || isPushed_) {
        allocCountOnFrame_ = 0;
        const engine::Ref<OrderAllocScrollHolderCore> self(this);
        refreshElems();
        if (!self) return;
        isPushed_ = false;
    }
    ScrollHolderCore::eachUpdate();
}

}

#pragma once
#include "ui/lists/ScrollHolder.h"

// A list for hundreds of rows: pushing one makes no object, and a view fills with one new object a frame.
namespace Common::PageLayout::BaseHolders {

class OrderAllocScrollHolderCore : public ScrollHolderCore {
public:
    virtual float getElemWidth(const Entry& info) const; // along the scroll axis, before scaling; -1 without a template
    virtual int AllocPerFrameMax() const { return 1; }
    int PoolCapacity() const; // objects made so far

    void resetViewPosCore(float posRate) override;
    void eachUpdate() override;

protected:
    class InnerElemDataEx;
    InnerElemData* pushAfterCore(InnerElemData* before, const Entry& info) override;
    std::shared_ptr<InnerElemData> makeElemData() const override;
    Sub::UI::FastScrollHolder::ElemBaseInnerTrick* allocElemObj(const Entry& info) override;

private:
    void refreshElems();

    int allocCountOnFrame_ = 0;
    bool isPushed_ = false; // since the last layout
};

template <class T>
using OrderAllocScrollHolder = ScrollHolder<T, OrderAllocScrollHolderCore>;

}

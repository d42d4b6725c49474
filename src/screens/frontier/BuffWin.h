#pragma once
#include "screens/frontier/BuffData.h"
#include "ui/lists/ScrollHolder.h"
#include "ui/windows/SimpleWindow.h"

namespace UI {
class UIButtonEx;
class UITextEx;
}

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

struct BuffLine : Common::PageLayout::BaseHolders::ElemInfo {
    BuffLine(std::string name, int reach) : name(std::move(name)), reach(reach) {}
    std::string name;
    int reach; // in steps; 0: it isn't told
};

class BuffRow : public Common::PageLayout::BaseHolders::Elem<BuffLine> {
public:
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& entry) override;

private:
    engine::Ref<::UI::UITextEx> text_, reach_;
};

// What buffs do, one below the other.
class BuffList : public Common::PageLayout::BaseHolders::RowList<BuffLine, BuffRow> {
public:
    void show(const BuffData& buffs, bool tellsReach);
    float rowHeight() const;

private:
    bool isSetUp_ = false;
};

// The same within a panel, as high as it needs to be. A button opens the window below.
class BuffSection : public ComponentEx {
public:
    bool show(const std::shared_ptr<const BuffData>& buffs, bool tellsReach); // false: there are none
    void started() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<BuffList> list_;
    engine::Ref<::UI::UIButtonEx> detailBtn_;
    float defaultHeight_ = 40, minHeight_ = 60, maxHeight_ = 100; // the first: without rows
    std::shared_ptr<const BuffData> buffs_;
};

class BuffWin : public Sub::UI::SimpleWindow::BodyBase {
public:
    static void create(std::shared_ptr<const BuffData> buffs);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<BuffList> holder_;
    engine::Ref<::UI::UIButtonEx> closeBtn_;
};

}

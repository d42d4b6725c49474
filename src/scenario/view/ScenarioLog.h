#pragma once
#include "scenario/view/WindowSetting.h"
#include "ui/lists/OrderAllocScrollHolder.h"

namespace UI {
class UITextEx;
}

namespace Scenario {

class MessageWindow;

namespace LogHolder {

namespace Lists = Common::PageLayout::BaseHolders;

struct ElemInfo : Lists::ElemInfo {
    ElemInfo(int sortIndex, LogData data) : sortIndex(sortIndex), data(std::move(data)) {}
    int sortIndex; // of the line
    LogData data;
};

// A line as it was shown, or a choice.
class Elem : public Lists::Elem<ElemInfo> {
public:
    engine::Vector2 sizeFor(const LogData& line) const; // also of a template
    void firstInitialize(Lists::SlidableDirectionType slidableDirection, Lists::TexManager* texManager) override;
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Lists::Entry& info) override;

private:
    engine::Ref<MessageWindow> message_;
    engine::Ref<engine::Object> selectorWindow_;
    engine::Ref<UI::UITextEx> selectorText_;
    engine::Vector2 margin_, minSize_; // around the text; the smallest row
    Lists::TexManager* texManager_ = nullptr;
};

// Thousands of lines cost records alone: rows exist for those that can be seen.
class ScrollHolder : public Lists::OrderAllocScrollHolder<ElemInfo> {
public:
    void setup(Lists::TexManager* texManager);
    void push(const std::shared_ptr<ElemInfo>& info); // by its index

    Lists::ScrollbarBase* Scrollbar() const override { return scrollbar_; }
    std::string SaveName() const override { return ""; }
    int AllocPerFrameMax() const override { return 20; }
    float getElemWidth(const Lists::Entry& info) const override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Elem> row_;
    engine::Ref<Lists::ScrollbarBase> scrollbar_;
};

}

// What has been said so far.
class ScenarioLog : public ComponentEx {
public:
    void initialize(TexClusterForImage::ManagerRoot* texManager);
    void resetupList(const std::vector<LogData>& logs, float viewPos, bool allClear); // adds what is new
    void setVisibled(bool visible); // a hidden one stays alive, far away
    bool IsVisibled() const { return isVisibled_; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<LogHolder::ScrollHolder> holder_;
    bool isVisibled_ = false;
    size_t logIndex_ = 0; // how many lines the list has
};

}

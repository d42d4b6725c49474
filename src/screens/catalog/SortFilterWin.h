/*
 * Declares the window's body, its two chunks and the buttons of the order chunk. Body owns neither
 * setting alone: it passes shared pointers on to SortChunk and FilterChunk, which work on the
 * caller's objects, and its getters ask the chunks for them again. Control comes in through button
 * listeners and, for filters, through eachUpdate, which follows the finger. A chunk's setup has to
 * run before its other methods, since they read the setting stored there.
 */
#pragma once
#include "screens/catalog/CatalogSortSetting.h"
#include "ui/input/FingerInput.h"
#include "ui/windows/SimpleWindow.h"

namespace Sub::UI {
class SelectionFrame;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UIFlipButton;
class UITextEx;
}

// The window in which the player chooses a list's order and what it hides. An order that is tapped stands at once in
// the setting that the page gave; filters wait until somebody asks for them.
namespace Common::SortFilterWin {

class Body;
class FilterButton;
class FilterCategoryBase;

class ChunkBase : public ComponentEx {
protected:
    // Set by the setup of either chunk.
    engine::Ref<Body> parent_;
};

class SortButton : public ComponentEx {
public:
    void setup(OrderBy order, const std::string& label);
    // Changes the label's colour along with the frame, whereas SortChunk::show reaches for the
    // frame alone through SelectionFrame().
    void setSetectionState(bool isSelected, bool isImmediate);
    ::UI::UIFlipButton* Btn() const { return btn_; }
    Sub::UI::SelectionFrame* SelectionFrame() const { return selectionFrame_; }
    OrderBy Order() const { return order_; }
    bool IsSelected() const { return isSelected_; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> label_;
    engine::Ref<Sub::UI::SelectionFrame> selectionFrame_;
    engine::Ref<::UI::UIFlipButton> btn_;
    bool isSelected_ = false;
    // What SortChunk::show compares with the setting's current order to decide whether this button
    // is marked.
    OrderBy order_ = OrderBy::Default;
};

class SelectBtn : public ComponentEx {
public:
    ::UI::UIButtonEx* Btn() const { return btn_; }
    Sub::UI::SelectionFrame* SelectFrame() const { return select_; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIButtonEx> btn_;
    engine::Ref<Sub::UI::SelectionFrame> select_;
};

class SortChunk : public ChunkBase {
public:
    using Setting = SortSetting;
    using OrderBy = SortFilterWin::OrderBy;
    // The chunk's height is the sum of the title, the lines of order buttons and the row with the
    // two direction buttons. OrdersInLine has to agree with how the list root lays out its
    // children.
    static constexpr int TITLE_HEIGHT = 40, ORDER_BTN_HEIGHT = 65, ASCDSC_BTNS_HEIGHT = 66, OrdersInLine = 4;

    // Throws std::invalid_argument where the order that is in force isn't one of the list's.
    void setup(std::shared_ptr<Setting> setting, Body* parent);
    // Needs no gathering step, unlike the one in FilterChunk, because each tap has already been
    // written into the setting.
    const std::shared_ptr<Setting>& getCurrentSetting() const { return setting_; }
    void resetSelection(OrderBy order, bool isAsc) const; // only checks
    static bool hasAscDesc(OrderBy) { return false; }
    static bool isAscFirst(OrderBy) { return true; }
    void fields(engine::Fields& f) override;

private:
    // Call it after every change to setting_; nothing else brings the frames up to date.
    void show();

    engine::Ref<engine::RectTransform> listRoot_;
    engine::Ref<SortButton> btnTmpl_;
    std::vector<engine::Ref<SelectBtn>> selectBtn_; // ascending, descending
    std::shared_ptr<Setting> setting_;
    // One for each entry of OrderByList, in the same order.
    std::vector<engine::Ref<SortButton>> sortList_;
};

class FilterChunk : public ChunkBase {
public:
    using Setting = FilterSetting;
    using CategorySetting = SortFilterWin::CategorySetting;
    using CategoryParam = SortFilterWin::CategoryParam;
    using TypeCategory = SortFilterWin::TypeCategory;
    using TypeLayout = SortFilterWin::TypeLayout;
    using TitleMean = SortFilterWin::TitleMean;
    // Added to the sum of the views' heights to get the height of the chunk.
    static constexpr int TITLE_HEIGHT = 40, UNDER_BLANK = 26;

    void setup(std::shared_ptr<Setting> setting, Body* parent, TexClusterForImage::ManagerRoot* texMngr);
    const std::shared_ptr<Setting>& getCurrentSetting() const; // with what the buttons say
    FilterCategoryBase* getCategoryObj(TypeCategory category) const;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    // What lies under a screen position. A null button means that nothing was hit; isAll tells the
    // button for the whole category from a single one, which paint treats differently.
    struct Target {
        FilterCategoryBase* view = nullptr;
        FilterButton* button = nullptr;
        bool isAll = false;
    };
    Target targetAt(engine::Vector2 screen) const;
    void paint(const Target& target);

    engine::Ref<engine::RectTransform> areaCategoryRoot_;
    std::shared_ptr<Setting> setting_;
    // Only the categories for which a view could be made, so an index here needn't match one in
    // categorySetting.
    std::vector<engine::Ref<FilterCategoryBase>> categories_;
    InputSystem::FingerInput fingerInput_{false};
    // isDragging_ says that the drag in progress began on a button, and only then does
    // selectionChangingType_, the state being painted, mean anything.
    bool isDragging_ = false, selectionChangingType_ = false;
};

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using Callback = std::function<void(Body* body)>;
    // Room above the first chunk. It comes on top of the TITLE_HEIGHT that each chunk counts into
    // its own height.
    static constexpr int TITLE_HIGHT = 98;
    // What is chosen has been saved when `onChosen` is called.
    static void create(engine::RectTransform* parent, TexClusterForImage::ManagerRoot* texMngr, const SaveData& saved,
                       std::function<void()> onChosen);
    // Either setting may be null, not both.
    static void create(engine::RectTransform* parent, TexClusterForImage::ManagerRoot* texMngr, Callback onSubmit,
                       Callback onBack, std::shared_ptr<FilterSetting> filter, std::shared_ptr<SortSetting> sort);
    using BodyBase::setup;
    // Takes over the part of the work that follows the creation of the window. A null setting
    // removes its chunk for good.
    void setup(TexClusterForImage::ManagerRoot* texMngr, Callback onSubmit, std::shared_ptr<FilterSetting> filter,
               std::shared_ptr<SortSetting> sort);
    // The objects that were handed in; null where the list has none.
    std::shared_ptr<FilterSetting> getCurrentFilter() const;
    std::shared_ptr<SortSetting> getCurrentSort() const;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIButtonEx> closeBtn_, submitBtn_;
    engine::Ref<engine::RectTransform> btnRoot_;
    // Either chunk may be null after setup, so test it before use.
    engine::Ref<FilterChunk> filterChunk_;
    engine::Ref<SortChunk> sortChunk_;
    engine::Ref<engine::RectTransform> rootTrans_;
};

}

/*
 * Shows one category of filters as buttons that can be selected, with words or with pictures, in a
 * grid or in groups. The base keeps the buttons, the setting and the link between them; a subclass
 * decides in setupCore() how the buttons are made and placed, and in getBtnByScreenPos() how a
 * position leads back to one. Both have to use the same measures. A view is created from a
 * template, then set up once, and only then asked for buttons or states.
 */
#pragma once
#include "engine/Math.h"
#include "engine/drawing/Texture.h"
#include "screens/catalog/SortFilterWin.h"
#include "ui/input/RectTransTransformer.h"

namespace TexClusterForImage {
// Declared here for the references below; the .cpp includes the full types.
class ImageWithTexCluster;
}
namespace UI {
class UIImageEx;
}
namespace engine {
class Material;
}

// One kind of filter in the window: a button for all, and one for each thing that can be hidden.
namespace Common::SortFilterWin {

// A button that shows a state but doesn't change it by itself: whoever handles the touch calls
// setSetectionState(). The parameter is noted just by a setup() that finds its part, be it label,
// icon or texture, and something to show in it.
class FilterButton : public ComponentEx {
public:
    void setup(CategoryParam param, const std::string& label);
    void setup(CategoryParam param, engine::Sprite* sprite); // none hides the icon
    // Without a manager or a name the picture is hidden.
    void setup(CategoryParam param, TexClusterForImage::ManagerRoot* texMngr, const std::string& textureName);
    // isImmediate is handed to the selection frame; colours, sprites and materials change at once
    // in either case.
    void setSetectionState(bool isSelected, bool isImmediate);
    bool IsSelected() const { return isSelected_; }
    // From here on the method hides the type of the same name, which is why the type is written
    // with its namespace.
    SortFilterWin::CategoryParam CategoryParam() const { return param_; }

    void created() override;
    void fields(engine::Fields& f) override;

private:
    // All may be missing.
    engine::Ref<::UI::UIImageEx> bg_, imageIcon_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> texIcon_;
    engine::Ref<::UI::UITextEx> label_;
    engine::Ref<Sub::UI::SelectionFrame> selectionFrame_;
    engine::Ref<engine::Sprite> nonSelectedBgSprite_, selectedBgSprite_;
    engine::Ref<engine::Material> disableImageMat_;
    engine::Colour nonSelectedColor_{65 / 255.f, 93 / 255.f, 239 / 255.f, 1}, selectedColor_ = engine::Colour::black(),
                                                                              disableColor_{0.7f, 0.7f, 0.7f, 1};
    // originMaterial_ is what the picture had at setup(), to be put back when the button is no
    // longer selected.
    engine::Ref<engine::Material> originMaterial_, disableTexMat_;
    bool isSelected_ = false;
    SortFilterWin::CategoryParam param_{};
};

// The selection lives in the buttons, and the setting is behind until getCurrentSetting() is
// called. The button for all isn't in buttons_, so the methods that go through them don't touch
// it.
class FilterCategoryBase : public ComponentEx {
public:
    void setup(FilterChunk* parent, CategorySetting* setting, TexClusterForImage::ManagerRoot* texMngr);
    // Takes a screen position, which is converted to the view's own space inside.
    virtual FilterButton* getBtnByScreenPos(engine::Vector2 screen) const = 0; // null: none is there
    FilterButton* getAllBtnByScreenPos(engine::Vector2 screen) const;
    CategorySetting* getCurrentSetting(); // with what the buttons say
    std::vector<bool> getButtonStates() const;
    void setSelectionState(bool isSelected);
    // Does nothing if the parameter has no button here.
    void setSelectionStateByParam(bool isSelected, CategoryParam param);
    void setAllBtnSelectionState(bool isSelected);
    bool IsAllBtnSelected() const { return allBtn_ && allBtn_->IsSelected(); }
    static std::string getLabelParamText(CategoryParam param);

    std::string CategoryName() const;
    bool IsVisibleCategoryName() const;
    TypeCategory Category() const { return category_; }
    engine::RectTransform* BtnRoot() const { return btnRoot_; }
    void fields(engine::Fields& f) override;

protected:
    using Params = std::vector<CategoryParam>;
    // Has to call make() in the order of `params` without leaving one out in between, since the
    // base applies states and btnIdMap_ by the button's index.
    virtual void setupCore(const Params& params) = 0; // makes `buttons_`
    // A cell includes the gap to the next button, so it can be wider than the button.
    struct Grid {
        engine::Vector2 cell;
        int columns = 1, rows = 1;
    };
    // Uses the whole of buttons_, so it comes after the last make().
    void layOut(const Grid& grid); // the buttons from the upper left on
    FilterButton* buttonIn(const Grid& grid, engine::Vector2 screen) const;
    FilterButton* make(const engine::Ref<FilterButton>& source, engine::RectTransform* place, float width);
    // Empty if the position is outside; y grows upwards.
    static std::optional<engine::Vector2> placeIn(engine::RectTransform* rect,
                                                  engine::Vector2 screen); // from its centre

    engine::Ref<::UI::UITextEx> categoryLabel_;
    engine::Ref<engine::RectTransform> btnRoot_;
    engine::Ref<FilterButton> allBtn_; // may be missing
    TypeCategory category_{};
    // Not owned, and written to by getCurrentSetting().
    CategorySetting* setting_ = nullptr; // belongs to the page
    TexClusterForImage::ManagerRoot* texMngr_ = nullptr;
    std::vector<engine::Ref<FilterButton>> buttons_;
    // Indices into categoryParams, with gaps where a parameter isn't offered.
    std::vector<int> btnIdMap_; // which parameter each of them is
};

// Buttons with words.
class FilterSimpleCategory : public FilterCategoryBase {
public:
    // Null if the template is missing. The rows come from the caller, the columns from the width.
    static FilterCategoryBase* createLayout(float btnWidth, int rowCount);
    FilterButton* getBtnByScreenPos(engine::Vector2 screen) const override { return buttonIn(grid_, screen); }
    void fields(engine::Fields& f) override;

protected:
    void setupCore(const Params& params) override;

private:
    engine::Ref<FilterButton> btnTmpl_;
    // A btnObjectWidth_ of 0 keeps the width of the template and makes four columns.
    float btnObjectWidth_ = 0, btnInterval_ = 0;
    int rowCount_ = 1;
    // Kept from setupCore() for the search by position, which has to use the same one.
    Grid grid_;
};

// Buttons with pictures, four in a line.
class FilterIconCategory : public FilterCategoryBase {
public:
    static FilterCategoryBase* createLayout();
    FilterButton* getBtnByScreenPos(engine::Vector2 screen) const override { return buttonIn(grid_, screen); }
    void fields(engine::Fields& f) override;

protected:
    void setupCore(const Params& params) override;
    // A subclass can choose by the button's index or by its parameter. Null hides the button.
    virtual engine::Sprite* spriteOf(size_t button, CategoryParam param) const; // null: none

    engine::Ref<FilterButton> imageBtnTmpl_;
    std::vector<engine::Ref<engine::Sprite>> sprites_;
    float btnInterval_ = 0;
    // A subclass that wants other columns sets them before it calls the setupCore() of this class.
    Grid grid_;
};

// The same in one line.
class FilterSubCategory : public FilterIconCategory {
public:
    void fields(engine::Fields& f) override;

protected:
    void setupCore(const Params& params) override;
    engine::Sprite* spriteOf(size_t button, CategoryParam param) const override;

private:
    engine::Ref<::UI::UITextEx> subCategoryText_;
};

// In groups beside each other.
class FilterUnitTypeCategory : public FilterCategoryBase {
public:
    static FilterCategoryBase* createLayout();
    FilterButton* getBtnByScreenPos(engine::Vector2 screen) const override;
    void fields(engine::Fields& f) override;

protected:
    void setupCore(const Params& params) override;

private:
    engine::Ref<FilterButton> imageBtnTmpl_;
    // The area in which getBtnByScreenPos() counts its slots, across the groups.
    engine::Ref<engine::RectTransform> allBtnArea_;
    std::vector<engine::Ref<engine::RectTransform>> subParents_;
    // By the button's index, which runs on from one group to the next.
    std::vector<engine::Ref<engine::Sprite>> iconSprites_;
    // The template's size with the gap added; known after setupCore().
    engine::Vector2 btnSize_;
};

// The view that a category asks for; null, and reported, for a layout that there isn't.
FilterCategoryBase* createLayout(const CategorySetting& setting);

}

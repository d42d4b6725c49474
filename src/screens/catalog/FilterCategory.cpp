/*
 * Builds the buttons of a filter category from its setting, shows which are selected, finds the
 * one under a screen position and writes the selection back. createLayout() picks and copies a
 * template, setup() passes the offered parameters to the view's own setupCore(), and that makes
 * and places the buttons. From then on the buttons hold the selection, and the setting learns of
 * it in getCurrentSetting(). Buttons, offered parameters and btnIdMap_ share one order, on which
 * the selection and the search by position both rely.
 */
#include "screens/catalog/FilterCategory.h"
#include "app/Configs.h"
#include "assets/SceneResources.h"
#include "base/Text.h"
#include "core/Diagnostics.h"
#include "engine/RectTransform.h"
#include "engine/drawing/Material.h"
#include "engine/widgets/Image.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "ui/UIImageEx.h"
#include "ui/lists/SelectionFrame.h"
#include "ui/text/UITextEx.h"

namespace Common::SortFilterWin {

COMPONENT(FilterButton)
COMPONENT(FilterSimpleCategory)
COMPONENT(FilterIconCategory)
COMPONENT(FilterSubCategory)
COMPONENT(FilterUnitTypeCategory)

using engine::Vector2;

// --- a button

void FilterButton::fields(engine::Fields& f) {
    f("bg_", bg_);
    f("imageIcon_", imageIcon_);
    f("texIcon_", texIcon_);
    f("label_", label_);
    f("selectionFrame_", selectionFrame_);
    f("nonSelectedBgSprite_", nonSelectedBgSprite_);
    f("selectedBgSprite_", selectedBgSprite_);
    f("disableImageMat_", disableImageMat_);
    f("nonSelectedColor_", nonSelectedColor_);
    f("selectedColor_", selectedColor_);
    f("disableColor_", disableColor_);
}

// Gives the frame and the label the look of a button that isn't selected, since
// setSetectionState(false) does nothing on a new button.
void FilterButton::created() {
    if (selectionFrame_) selectionFrame_->setVisible(false, true);
    if (label_) label_->setColour(nonSelectedColor_);
}

void FilterButton::setup(SortFilterWin::CategoryParam param, const std::string& label) {
    if (!label_) return;
    param_ = param;
    label_->setText(label);
    if (bg_) bg_->setSprite(nonSelectedBgSprite_.get());
}

// Without a sprite the icon is hidden and param_ stays as it was.
void FilterButton::setup(SortFilterWin::CategoryParam param, engine::Sprite* sprite) {
    if (!imageIcon_) return;
    imageIcon_->object()->setActive(sprite);
    if (!sprite) return;
    param_ = param;
    imageIcon_->setSprite(sprite);
    // Remembered here because setSetectionState() replaces the material and needs this one to put
    // back. So setup has to come before the first selection.
    originMaterial_ = imageIcon_->material();
}

void FilterButton::setup(SortFilterWin::CategoryParam param, TexClusterForImage::ManagerRoot* texMngr,
                         const std::string& textureName) {
    if (!texIcon_) return;
    texIcon_->object()->setActive(texMngr && !textureName.empty());
    // Nothing is loaded without both a manager and a name, and param_ is left alone as well.
    if (!texMngr || textureName.empty()) return;
    param_ = param;
    texIcon_->setup(texMngr);
    texIcon_->load(textureName, textureName);
    originMaterial_ = texIcon_->RawImage()->material();
}

void FilterButton::setSetectionState(bool isSelected, bool isImmediate) {
    // A repeated state changes nothing, so the frame isn't set again for it.
    if (isSelected == isSelected_) return;
    isSelected_ = isSelected;
    if (bg_) bg_->setSprite(isSelected ? selectedBgSprite_.get() : nonSelectedBgSprite_.get());
    if (label_) label_->setColour(isSelected ? selectedColor_ : nonSelectedColor_);
    // Material and colour of the picture change together: without a disableImageMat_ it keeps
    // both.
    if (imageIcon_ && disableImageMat_) {
        imageIcon_->setMaterial(isSelected ? disableImageMat_.get() : originMaterial_.get());
        imageIcon_->setColour(isSelected ? disableColor_ : engine::Colour::white());
    }
    if (texIcon_) texIcon_->RawImage()->setColour(isSelected ? engine::Colour::white() : disableColor_);
    if (selectionFrame_) selectionFrame_->setVisible(isSelected, isImmediate);
}

// --- a category

void FilterCategoryBase::fields(engine::Fields& f) {
    f("categoryLabel_", categoryLabel_);
    f("btnRoot_", btnRoot_);
    f("allBtn_", allBtn_);
}

// Meant to run once for each view: btnIdMap_ and buttons_ are added to and not emptied first. The
// setting is kept by pointer and has to outlive the view.
void FilterCategoryBase::setup(FilterChunk*, CategorySetting* setting, TexClusterForImage::ManagerRoot* texMngr) {
    setting_ = setting;
    category_ = setting->Category;
    texMngr_ = texMngr;
    Params params;
    std::vector<bool> states;
    for (size_t i = 0; i < setting->categoryParams.size(); i++) {
        const CategorySetting::Param& param = setting->categoryParams[i];
        if (!param.isOffered) continue;
        // Parameters that aren't offered get no button, so the two indices drift apart. With three
        // parameters of which the second isn't offered the map is {0, 2}, and button 1 stands for
        // parameter 2.
        btnIdMap_.push_back(int(i));
        params.push_back(param.param);
        states.push_back(param.isSelected);
    }
    // Nothing selected means no restriction, which the button for all shows. With no parameter
    // offered it is selected too.
    setAllBtnSelectionState(std::ranges::none_of(states, std::identity()));
    setupCore(params);
    // The states can be applied only after setupCore() has made the buttons and each has noted its
    // material. The loop runs over the buttons, as a view may make fewer than there are
    // parameters.
    for (size_t i = 0; i < buttons_.size(); i++)
        if (states[i]) buttons_[i]->setSetectionState(true, true);
}

CategorySetting* FilterCategoryBase::getCurrentSetting() {
    // Writes into the page's own setting. Parameters without a button keep the isSelected they
    // had.
    for (size_t i = 0; i < buttons_.size(); i++)
        setting_->categoryParams[size_t(btnIdMap_[i])].isSelected = buttons_[i]->IsSelected();
    return setting_;
}

// In the order of the buttons, so the index is not one into categoryParams.
std::vector<bool> FilterCategoryBase::getButtonStates() const {
    std::vector<bool> states;
    for (const auto& button : buttons_) states.push_back(button->IsSelected());
    return states;
}

// Leaves the button for all as it is; setAllBtnSelectionState() is separate, and the caller keeps
// the two in step.
void FilterCategoryBase::setSelectionState(bool isSelected) {
    for (const auto& button : buttons_) button->setSetectionState(isSelected, false);
}

void FilterCategoryBase::setSelectionStateByParam(bool isSelected, CategoryParam param) {
    for (size_t i = 0; i < buttons_.size(); i++)
        if (setting_->categoryParams[size_t(btnIdMap_[i])].param == param)
            buttons_[i]->setSetectionState(isSelected, false);
}

void FilterCategoryBase::setAllBtnSelectionState(bool isSelected) {
    if (allBtn_) allBtn_->setSetectionState(isSelected, false);
}

std::string FilterCategoryBase::getLabelParamText(CategoryParam param) {
    // Indexed by the value of the parameter, so the order here has to follow the enum, and a new
    // parameter needs its name at the same place. There is no check of the range.
    static constexpr const char* names[] = {"FAV",    "EVOL",     "MIRELGEAR",   "OTHERGEAR",  "RARE1",      "RARE2",
                                            "RARE3",  "RARE4",    "ATRNOTHING",  "ATRTHUNDER", "ATRGRAVITY", "ATRFIRE",
                                            "ATRICE", "ATRLIGHT", "ATRCOLLAPSE", "ATRTHEORY",  "QUEST",      "EVENT",
                                            "TRUST",  "FAN",      "MISSION"};
    return Configs::getMessageStr(std::string("SYSTEM_MSG_SORT_FLT_WIN_FLT_PARAM_") + names[size_t(param)]);
}

std::string FilterCategoryBase::CategoryName() const {
    // The qualified call goes straight to engine::Text, past any override in UITextEx.
    return categoryLabel_ ? categoryLabel_->engine::Text::text() : "";
}
bool FilterCategoryBase::IsVisibleCategoryName() const {
    return categoryLabel_ && categoryLabel_->object()->isActive();
}

// --- buttons in lines

std::optional<Vector2> FilterCategoryBase::placeIn(engine::RectTransform* rect, Vector2 screen) {
    ::UI::RectTransTransformer transformer(rect);
    // Subtracting the centre of the rectangle makes the result independent of its pivot.
    const Vector2 place = transformer.screenToLocal(screen) - rect->rect().centre();
    const Vector2 half = rect->size() * 0.5f;
    // The edges still count as inside, so callers that divide by a cell size have to expect a
    // place exactly on the far edge.
    if (std::abs(place.x) > half.x || std::abs(place.y) > half.y) return {};
    return place;
}

FilterButton* FilterCategoryBase::getAllBtnByScreenPos(Vector2 screen) const {
    return allBtn_ && placeIn(allBtn_->rectTransform(), screen) ? allBtn_.get() : nullptr;
}

// The new button goes to the end of buttons_, so the order of the calls decides its index
// everywhere else. A width of 0 keeps that of the source.
FilterButton* FilterCategoryBase::make(const engine::Ref<FilterButton>& source, engine::RectTransform* place,
                                       float width) {
    FilterButton* button = engine::instantiate(source.get(), place);
    button->object()->setActive(true);
    if (width > 0) button->rectTransform()->setWidth(width);
    buttons_.push_back(button);
    return button;
}

// Makes the view as high as the grid, narrows btnRoot_ to it if there is room to spare, and sets
// the buttons around its centre, line by line. With 4 columns of 100 and 2 rows of 40 the columns
// are at -150, -50, 50 and 150 and the rows at 20 and -20; button 5 is in column 1, row 1, at
// (-50, -20).
void FilterCategoryBase::layOut(const Grid& grid) {
    const float height = grid.cell.y * float(grid.rows), before = btnRoot_->size().x;
    const float width = std::min(grid.cell.x * float(grid.columns), before);
    rectTransform()->setHeight(height);
    btnRoot_->setSize({width, height});
    // Half of the lost width to the left, so that with a pivot in the middle the left edge stays:
    // from 400 to 320 it moves by -40.
    btnRoot_->setAnchoredPosition(btnRoot_->anchoredPosition() + Vector2{(before - width) * -0.5f, 0});
    for (size_t i = 0; i < buttons_.size(); i++) {
        const float column = float(int(i) % grid.columns), row = float(int(i) / grid.columns);
        buttons_[i]->transform()->setLocalPosition({grid.cell.x * (column - float(grid.columns - 1) * 0.5f),
                                                    grid.cell.y * (float(grid.rows - 1) * 0.5f - row), 0});
    }
}

// The way back from layOut(): with the same grid, (-50, -20) gives column int(150 / 100) = 1 and
// row int(60 / 40) = 1, so index 1 * 4 + 1 = 5. The last line may be incomplete, hence the check
// against the number of buttons.
FilterButton* FilterCategoryBase::buttonIn(const Grid& grid, Vector2 screen) const {
    const auto place = placeIn(btnRoot_, screen);
    if (!place) return nullptr;
    const Vector2 half = btnRoot_->size() * 0.5f;
    // On the right edge the division gives the number of columns, one too many; the clamp counts
    // it to the last. The same goes for the lower edge and the rows.
    const int column = std::clamp(int((place->x + half.x) / grid.cell.x), 0, grid.columns - 1);
    const int row = std::clamp(int((half.y - place->y) / grid.cell.y), 0, grid.rows - 1);
    const size_t index = size_t(row * grid.columns + column);
    return index < buttons_.size() ? buttons_[index].get() : nullptr;
}

// Null if the template can't be loaded, and the createLayout() methods hand that on.
static FilterCategoryBase* copyOf(const char* templateName) {
    const auto source = SceneResources::load<engine::Object>(templateName);
    return source ? engine::instantiate(source->get<FilterCategoryBase>()) : nullptr;
}

FilterCategoryBase* createLayout(const CategorySetting& setting) {
    // Only offered parameters get a button, so only they count for the rows. Rounded up to lines
    // of four: 5 buttons need (5 + 3) / 4 = 2.
    const auto offered = std::ranges::count_if(setting.categoryParams, &CategorySetting::Param::isOffered);
    switch (setting.LayoutType) {
    case TypeLayout::Icon: return FilterIconCategory::createLayout();
    case TypeLayout::Simple: return FilterSimpleCategory::createLayout(setting.SimpleBtnWidth, int(offered + 3) / 4);
    }
    Diagnostics::Error::stop("");
    return nullptr;
}

// --- words

void FilterSimpleCategory::fields(engine::Fields& f) {
    FilterCategoryBase::fields(f);
    f("btnTmpl_", btnTmpl_);
    f("btnObjectWidth_", btnObjectWidth_);
    f("btnInterval_", btnInterval_);
    f("rowCount_", rowCount_);
}

FilterCategoryBase* FilterSimpleCategory::createLayout(float btnWidth, int rowCount) {
    FilterCategoryBase* view = copyOf("filterSimpleCategory");
    // Width and rows have to be there before setup(), because setupCore() computes the grid from
    // them. The cast also lets a null view through.
    if (auto* simple = dynamic_cast<FilterSimpleCategory*>(view)) {
        simple->btnObjectWidth_ = btnWidth;
        simple->rowCount_ = rowCount;
    }
    return view;
}

void FilterSimpleCategory::setupCore(const Params& params) {
    const float width = btnRoot_->size().x, height = btnTmpl_->rectTransform()->size().y;
    // As many columns as the button's width fits into the root: 450 and 100 give 4. At least one,
    // since the grid divides by this number. Without a fixed width there are four that share the
    // root evenly.
    const int columns = btnObjectWidth_ > 0 ? std::max(1, int(width / btnObjectWidth_)) : 4;
    grid_ = {
        {btnObjectWidth_ > 0 ? btnObjectWidth_ + btnInterval_ : width / float(columns), height}, columns, rowCount_};
    for (const CategoryParam param : params)
        make(btnTmpl_, btnRoot_, btnObjectWidth_)->setup(param, getLabelParamText(param));
    layOut(grid_);
    // With a fixed width a cell is wider than its button by btnInterval_, half of it on each side.
    // Moving the root by that half brings the first button to the left edge: with an interval of
    // 20 it goes 10 to the left.
    btnRoot_->setLocalPosition(btnRoot_->localPosition() -
                               engine::Vector3{(grid_.cell.x - btnObjectWidth_) * 0.5f, 0, 0});
}

// --- pictures

void FilterIconCategory::fields(engine::Fields& f) {
    FilterCategoryBase::fields(f);
    f("imageBtnTmpl_", imageBtnTmpl_);
    f("sprites_", sprites_, 8);
    f("btnInterval_", btnInterval_);
}

FilterCategoryBase* FilterIconCategory::createLayout() { return copyOf("filterIconCategory"); }

engine::Sprite* FilterIconCategory::spriteOf(size_t, CategoryParam param) const {
    // Counted from AtrNothing, which has the first sprite. A parameter before it wraps round to a
    // huge unsigned number, fails the check below and gets no picture.
    const size_t at = size_t(param) - size_t(CategoryParam::AtrNothing);
    return at < sprites_.size() ? sprites_[at].get() : nullptr;
}

void FilterIconCategory::setupCore(const Params& params) {
    // A single column is the default and means that no subclass has chosen a grid; then it is four
    // columns and as many rows as needed.
    if (grid_.columns == 1) grid_ = {{}, 4, (int(params.size()) + 3) / 4};
    grid_.cell = imageBtnTmpl_->rectTransform()->size() + Vector2{btnInterval_, 0};
    for (size_t i = 0; i < params.size(); i++) {
        FilterButton* button = make(imageBtnTmpl_, btnRoot_, grid_.cell.x);
        engine::Sprite* sprite = spriteOf(i, params[i]);
        // A button without a picture is hidden but keeps its cell, so that the others stay at the
        // index that buttonIn() computes.
        button->object()->setActive(sprite);
        button->setup(params[i], sprite);
    }
    layOut(grid_);
}

void FilterSubCategory::fields(engine::Fields& f) {
    FilterIconCategory::fields(f);
    f("subCategoryText_", subCategoryText_);
}

// Goes by the place among the offered parameters and not by the parameter itself, so sprites_ has
// to be in that order.
engine::Sprite* FilterSubCategory::spriteOf(size_t button, CategoryParam) const {
    return button < sprites_.size() ? sprites_[button].get() : nullptr;
}

constexpr float SubInterval = 26;

void FilterSubCategory::setupCore(const Params& params) {
    // Interval and grid are set before the base runs, as it takes its cell from the one and keeps
    // the other if it has more than one column. The one column at least keeps the division in
    // layOut() from being one by zero.
    btnInterval_ = SubInterval;
    grid_ = {{}, std::max(1, int(params.size())), 1};
    FilterIconCategory::setupCore(params);
}

// --- groups

void FilterUnitTypeCategory::fields(engine::Fields& f) {
    FilterCategoryBase::fields(f);
    f("imageBtnTmpl_", imageBtnTmpl_);
    f("allBtnArea_", allBtnArea_);
    f("subParents_", subParents_, 2);
    f("iconSprites_", iconSprites_, 8);
}

FilterCategoryBase* FilterUnitTypeCategory::createLayout() { return copyOf("filterUnitTypeCategory"); }

// Shares the parameters out evenly, group after group: 6 in 2 groups are 0 to 2 and 3 to 5. What
// is left over in an uneven division gets no button, and without groups there are none at all.
void FilterUnitTypeCategory::setupCore(const Params& params) {
    if (subParents_.empty()) return;
    const size_t inGroup = params.size() / subParents_.size();
    btnSize_ = imageBtnTmpl_->rectTransform()->size() + Vector2{SubInterval, 0};
    // Same shift as in layOut(); the old width has to be read before the new size is set.
    const auto shrink = [](engine::RectTransform* rect, Vector2 size) {
        const float before = rect->size().x;
        rect->setSize(size);
        rect->setAnchoredPosition(rect->anchoredPosition() + Vector2{(before - size.x) * -0.5f, 0});
    };
    float total = 0;
    for (const auto& group : subParents_) {
        // Room for one cell more than the group has buttons, but never wider than the group was.
        const float width = std::min(btnSize_.x * float(inGroup + 1), group->size().x);
        shrink(group, {width, btnSize_.y});
        total += width;
    }
    shrink(rectTransform(), {total, btnSize_.y});
    for (const auto& group : subParents_)
        for (size_t k = 0; k < inGroup; k++) {
            // Read before make() adds the button, so it is the index of the new one, running on
            // across the groups.
            const size_t at = buttons_.size();
            FilterButton* button = make(imageBtnTmpl_, group, btnSize_.x);
            engine::Sprite* sprite = at < iconSprites_.size() ? iconSprites_[at].get() : nullptr;
            button->object()->setActive(sprite);
            button->setup(params[at], sprite);
            button->transform()->setLocalPosition({btnSize_.x * (float(k) - float(inGroup - 1) * 0.5f), 0, 0});
        }
}

// Divides allBtnArea_ into slots of one button's width, of which each group has one that belongs
// to no button. With 2 groups of 3 there are 8 slots: 0 and 4 give null, 1 to 3 are buttons 0 to
// 2, and 5 to 7 are buttons 3 to 5.
FilterButton* FilterUnitTypeCategory::getBtnByScreenPos(Vector2 screen) const {
    const auto place = placeIn(allBtnArea_, screen);
    // The later divisions need at least one group and a width, and setupCore() is what sets the
    // width.
    if (!place || subParents_.empty() || btnSize_.x <= 0) return nullptr;
    const int groups = int(subParents_.size()), slots = groups + int(buttons_.size());
    // The upper limit is slots and not slots - 1, so that a place beyond the last slot is told
    // apart and gives null below.
    const int slot = std::clamp(int((place->x + allBtnArea_->size().x * 0.5f) / btnSize_.x), 0, slots);
    const int inGroup = slots / groups;
    if (slot == 0 || slot == slots || slot == inGroup) return nullptr;
    // Takes off the empty slots passed so far: slot 6 is 6 - 6 / 4 - 1 = button 4.
    const size_t index = size_t(slot - slot / inGroup - 1);
    return index < buttons_.size() ? buttons_[index].get() : nullptr;
}

}

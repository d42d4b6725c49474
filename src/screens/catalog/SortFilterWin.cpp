/*
 * Builds and runs the window in which a list's order and filters are chosen. Body::create opens
 * it; Body::setup then hands each setting to its chunk, destroys the chunk that has none and
 * stacks what is left by height, so the chunks have to be sized first. SortChunk writes a tap
 * straight into the shared SortSetting and repaints from it. FilterChunk builds the category views
 * and lets a drag paint their buttons. Their states are gathered in getCurrentSetting, which has
 * to run before the filter is saved.
 */
#include "screens/catalog/SortFilterWin.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "engine/RectTransform.h"
#include "screens/catalog/CatalogSortList.h"
#include "screens/catalog/FilterCategory.h"
#include "sound/Player.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/lists/SelectionFrame.h"
#include "ui/text/UITextEx.h"

namespace Common::SortFilterWin {

COMPONENT(SortButton)
COMPONENT(SelectBtn)
COMPONENT(SortChunk)
COMPONENT(FilterChunk)
COMPONENT(Body)

using Sub::UI::SimpleWindow::SimpleWindow;

// --- an order

void SortButton::fields(engine::Fields& f) {
    f("label_", label_);
    f("selectionFrame_", selectionFrame_);
    f("btn_", btn_);
}

void SortButton::setup(OrderBy order, const std::string& label) {
    if (!label_) return;
    label_->setText(label);
    order_ = order;
}

// A call with the state that already holds does nothing. isSelected_ starts out false, so a first
// call with false leaves the colour and the frame as they are.
void SortButton::setSetectionState(bool isSelected, bool isImmediate) {
    if (isSelected == isSelected_) return;
    isSelected_ = isSelected;
    if (label_) label_->setColour(isSelected ? engine::Colour::black() : engine::Colour::white());
    selectionFrame_->setVisible(isSelected, isImmediate);
}

void SelectBtn::fields(engine::Fields& f) {
    f("btn_", btn_);
    f("select_", select_);
}

// Searches the enum's name table; a value without an entry gives an empty string, so the message
// in resetSelection can still be built.
static std::string nameOf(OrderBy order) {
    for (const base::EnumName& member : base::enumNames<OrderBy>())
        if (OrderBy(member.value) == order) return member.name;
    return "";
}

// --- the orders

void SortChunk::fields(engine::Fields& f) {
    f("listRoot_", listRoot_);
    f("btnTmpl_", btnTmpl_);
    f("selectBtn_", selectBtn_, 2);
}

void SortChunk::resetSelection(OrderBy order, bool) const {
    if (std::ranges::find(setting_->OrderByList(), order) == setting_->OrderByList().end())
        throw std::invalid_argument(nameOf(order) + " is not contained in elem info");
}

// Clones the template once for each order, wires the taps, checks the order in force, and only
// then paints and measures. Run it once: a second call would add more buttons and listeners to
// those already there.
void SortChunk::setup(std::shared_ptr<Setting> setting, Body* parent) {
    Diagnostics::Error::assert_(setting != nullptr, "no order");
    setting_ = std::move(setting);
    parent_ = parent;
    for (const OrderBy order : setting_->OrderByList()) {
        SortButton* button = engine::instantiate(btnTmpl_.get(), listRoot_.get());
        button->object()->setActive(true);
        button->setup(order, Configs::getMessageStr(SortList().getOrderLabel(order)));
        // The order is captured by value, because the loop variable is gone when the tap comes.
        button->Btn()->onClick.add([this, order] {
            setting_->currentOrder = order;
            show();
        });
        sortList_.push_back(button);
    }
    // Comes before show, since an order outside the list would leave no button marked. It reads
    // setting_, which therefore has to be stored by now.
    resetSelection(setting_->currentOrder, setting_->currentIsAsc);
    for (size_t i = 0; i < selectBtn_.size(); i++)
        selectBtn_[i]->Btn()->onClick.add([this, i] {
            // Index 0 is the ascending button; show relies on the same rule.
            setting_->currentIsAsc = i == 0;
            show();
        });
    show();

    // Rounds up to whole lines: 9 orders give (9 + 3) / 4 = 3 lines, so the list is 195 high, its
    // parent 195 + 66 = 261 and the chunk 261 + 40 = 301.
    const int lines = (int(sortList_.size()) + OrdersInLine - 1) / OrdersInLine;
    const float height = float(lines * ORDER_BTN_HEIGHT);
    listRoot_->setHeight(height);
    listRoot_->object()->parent()->rect()->setHeight(height + ASCDSC_BTNS_HEIGHT);
    rectTransform()->setHeight(height + ASCDSC_BTNS_HEIGHT + TITLE_HEIGHT);
}

// Derives every mark from setting_, so a caller changes the setting first and then calls this.
void SortChunk::show() {
    for (const auto& button : sortList_)
        button->SelectionFrame()->setVisible(button->Order() == setting_->currentOrder, false);
    // With currentIsAsc false, button 0 gives true == false and loses its frame, while button 1
    // gives false == false and gets it.
    for (size_t i = 0; i < selectBtn_.size(); i++)
        selectBtn_[i]->SelectFrame()->setVisible((i == 0) == setting_->currentIsAsc, false);
}

// --- the filters

void FilterChunk::fields(engine::Fields& f) { f("areaCategoryRoot_", areaCategoryRoot_); }

void FilterChunk::setup(std::shared_ptr<Setting> setting, Body* parent, TexClusterForImage::ManagerRoot* texMngr) {
    Diagnostics::Error::assert_(setting != nullptr, "no filter");
    setting_ = std::move(setting);
    parent_ = parent;
    // Indexed by the value of TypeCategory, so the order has to match the enum, and a new category
    // needs an entry here.
    static constexpr const char* names[] = {"Other", "Rarity", "AttrType", "Title"};
    float y = 0, total = 0;
    for (size_t i = 0; i < setting_->categorySetting.size(); i++) {
        CategorySetting& category = setting_->categorySetting[i];
        FilterCategoryBase* view = createLayout(category);
        // A category without a view takes up no room and isn't found by getCategoryObj.
        if (!view) continue;
        view->object()->setActive(true);
        view->transform()->setParent(areaCategoryRoot_.get(), false);
        // The view gets the address of its element, so categorySetting mustn't be resized while
        // the views are in use.
        view->setup(this, &category, texMngr);
        view->rectTransform()->setAnchoredPosition({0, -y});
        view->object()->setName(names[size_t(category.Category)]);
        categories_.push_back(view);
        // Read after the view's setup, which may change its size.
        const float height = view->rectTransform()->size().y;
        const bool isNextBeside =
            i + 1 < setting_->categorySetting.size() && setting_->categorySetting[i + 1].IsSidePut;
        // A neighbour put beside this view shares its y. With two views of height 100, the second
        // marked IsSidePut, both sit at 0 and the one after them at -100.
        if (!isNextBeside) y += height;
        total += height;
    }
    areaCategoryRoot_->setHeight(total);
    rectTransform()->setHeight(total + TITLE_HEIGHT + UNDER_BLANK);
}

// What the views return is dropped: they are called so that each brings its own category up to
// date, and setting_ then holds the whole result.
const std::shared_ptr<FilterSetting>& FilterChunk::getCurrentSetting() const {
    for (const auto& view : categories_) view->getCurrentSetting();
    return setting_;
}

FilterCategoryBase* FilterChunk::getCategoryObj(TypeCategory category) const {
    for (const auto& view : categories_)
        if (view->Category() == category) return view;
    return nullptr;
}

// --- a finger that runs over the buttons gives all of them the state that it gave the first one

FilterChunk::Target FilterChunk::targetAt(engine::Vector2 screen) const {
    // In each view the button for all is asked first, so it wins where a position would match
    // both. A position on no button gives null pointers.
    for (const auto& view : categories_) {
        if (FilterButton* all = view->getAllBtnByScreenPos(screen)) return {view, all, true};
        if (FilterButton* button = view->getBtnByScreenPos(screen)) return {view, button, false};
    }
    return {};
}

// The first report of a drag fixes the state to paint, the opposite of what the button under the
// finger has; later reports spread that state to the buttons they pass over.
void FilterChunk::eachUpdate() {
    fingerInput_.update(true);
    if (!fingerInput_.IsLastDragged) return;
    const auto& drag = fingerInput_.LastDraggedParam;
    // Ignores the rest of a drag that began off the buttons. The next first report sets
    // isDragging_ anew.
    if (!drag.isFirst && !isDragging_) return;
    const Target target = targetAt(drag.srcPos);
    if (drag.isFirst) {
        isDragging_ = target.button != nullptr;
        // Has to be read before paint below changes this button.
        if (isDragging_) selectionChangingType_ = !target.button->IsSelected();
    }
    if (target.button) paint(target);
}

// Keeps the button for all and the single ones in step. Where nothing would change it returns
// before the sound, so a finger that stays on one button doesn't tick again and again.
void FilterChunk::paint(const Target& target) {
    const bool isOn = selectionChangingType_;
    FilterCategoryBase& view = *target.view;
    if (target.isAll) {
        // Turning the button for all on turns the single ones off, and turning it off turns them
        // on. Both halves must already hold for the work to count as done.
        const std::vector<bool> states = view.getButtonStates();
        const bool isDone = target.button->IsSelected() == isOn &&
                            std::ranges::all_of(states, [isOn](bool state) { return state != isOn; });
        if (isDone) return;
        target.button->setSetectionState(isOn, false);
        view.setSelectionState(!isOn);
    } else {
        if (target.button->IsSelected() == isOn) return;
        target.button->setSetectionState(isOn, false);
        // Read after the change so that the new state counts: when the only lit button of {on,
        // off, off} goes off, none is lit and the button for all comes on.
        const std::vector<bool> states = view.getButtonStates();
        view.setAllBtnSelectionState(std::ranges::none_of(states, std::identity()));
    }
    ::Sound::Player::playSE("common_slider_tick");
}

// --- the window

void Body::fields(engine::Fields& f) {
    f("closeBtn_", closeBtn_);
    f("submitBtn_", submitBtn_);
    f("btnRoot_", btnRoot_);
    f("filterChunk_", filterChunk_);
    f("sortChunk_", sortChunk_);
    f("rootTrans_", rootTrans_);
}

void Body::create(engine::RectTransform* parent, TexClusterForImage::ManagerRoot* texMngr, const SaveData& saved,
                  std::function<void()> onChosen) {
    // With no back callback, leaving by the back or close button skips save(), yet an order tapped
    // meanwhile stays in the shared setting.
    const auto keep = [saved, onChosen](Body* window) {
        window->getCurrentFilter(); // takes over what its buttons say
        saved.save();
        onChosen();
    };
    create(parent, texMngr, keep, nullptr, saved.filterSetting, saved.sortSetting);
}

void Body::create(engine::RectTransform* parent, TexClusterForImage::ManagerRoot* texMngr, Callback onSubmit,
                  Callback onBack, std::shared_ptr<FilterSetting> filter, std::shared_ptr<SortSetting> sort) {
    if (!filter && !sort) return Diagnostics::Error::warn("");
    // onBack runs before close, so that it can still read the window's settings.
    const auto goBack = [onBack](SimpleWindow* window) {
        if (onBack) onBack(dynamic_cast<Body*>(window->Body()));
        window->close();
    };
    SimpleWindow::create<Body>(parent, "SortFilterWindow",
                               {.size = engine::Vector2{640, 650},
                                .backButtonCallback = goBack,
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(texMngr, onSubmit, filter, sort); });
}

template <class T>
static void drop(engine::Ref<T>& part) {
    // The reference is cleared too, because a null chunk is how the getters and the layout know
    // that there is none.
    if (part) engine::destroyNow(part->object());
    part = nullptr;
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, Callback onSubmit, std::shared_ptr<FilterSetting> filter,
                 std::shared_ptr<SortSetting> sort) {
    closeBtn_->onClick.add([this] { close(nullptr, false); });
    confirmBy(submitBtn_);
    submitBtn_->onClick.add([this, onSubmit] {
        // onSubmit may destroy the window, so this reference is asked before close touches it.
        const engine::Ref<Body> self(this);
        if (onSubmit) onSubmit(this);
        if (self) close(nullptr, false);
    });
    if (filter)
        filterChunk_->setup(std::move(filter), this, texMngr);
    else
        drop(filterChunk_);
    if (sort)
        sortChunk_->setup(std::move(sort), this);
    else
        drop(sortChunk_);

    // A dropped chunk counts as 0. With filters 300 and orders 236 high, the order chunk goes to
    // -98 - 300 = -398, and the root becomes 300 + 236 + 98 plus the height of btnRoot_.
    const auto heightOf = [](const auto& part) { return part ? part->object()->rect()->size().y : 0.f; };
    const float filters = heightOf(filterChunk_), orders = heightOf(sortChunk_);
    if (sortChunk_)
        sortChunk_->rectTransform()->setAnchoredPosition(
            {sortChunk_->rectTransform()->anchoredPosition().x, -float(TITLE_HIGHT) - filters});
    rootTrans_->setHeight(filters + orders + btnRoot_->size().y + TITLE_HIGHT);
}

std::shared_ptr<FilterSetting> Body::getCurrentFilter() const {
    return filterChunk_ ? filterChunk_->getCurrentSetting() : nullptr;
}
std::shared_ptr<SortSetting> Body::getCurrentSort() const {
    return sortChunk_ ? sortChunk_->getCurrentSetting() : nullptr;
}

}

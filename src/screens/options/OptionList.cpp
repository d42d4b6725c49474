/*
 * Shows the records of the option list through widgets built on demand. An element that gets a
 * record instantiates the prefab of the record's type, fills it and takes over its size, then
 * passes frame updates and finger holds on to it. The widget is destroyed when the element is
 * freed or gets another record, so whatever must outlast it has to be kept in the record.
 */
#include "screens/options/OptionList.h"
#include "engine/RectTransform.h"
#include "screens/options/OptionWidgets.h"

namespace Common::OptionWin::ScrollHolder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

using InputSystem::FingerInput;

// --- a row

void Elem::fields(engine::Fields& f) {
    Base::fields(f);
    // Same order as ElemInfo::Type, since reset() uses the type as the index: Slider is 3, and so
    // is "slider_". The assertion checks only the count, not the order.
    static constexpr const char* names[] = {
        "label_",         "folder_",       "blank_",        "slider_",       "sliderAndSwitch_",
        "switch_",        "pushButton_",   "selectButton_", "selectNumber_", "battleUiCustomButton_",
        "installButton_", "acountButton_", "titleButton_",  "restoreButton_"};
    static_assert(std::size(names) == std::tuple_size_v<decltype(prefabs_)>);
    for (size_t i = 0; i < prefabs_.size(); ++i) f(names[i], prefabs_[i]);
    f("indent_", indent_);
}

void Elem::dropWidget() {
    if (component_) engine::destroyNow(component_->object());
    component_ = nullptr;
}

// The widget comes first: the list places the row by the size that it gives.
void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) {
    dropWidget();
    const Row row = std::static_pointer_cast<ElemInfo>(info);
    component_ = engine::instantiate(prefabs_.at(size_t(row->type)).get(), rectTransform());
    // The indent goes in before reset(), which uses it to narrow a row in a folder. The size is
    // read afterwards, as reset() may make the widget taller.
    component_->setup(indent_);
    component_->rectTransform()->setAnchoredPosition({0, 0});
    component_->reset(*this, row);
    rectTransform()->setSize(component_->elemSize());
    Base::reset(parent, info);
}

void Elem::update(float dt) {
    Base::update(dt);
    if (component_) component_->update(dt);
}

void Elem::onHoldingBegin() {
    Base::onHoldingBegin();
    if (component_) component_->onHoldingBegin();
}
void Elem::onHolding(const FingerInput::DraggedParam& param) {
    Base::onHolding(param);
    if (component_) component_->onHolding(param);
}
void Elem::onHoldingEnd() {
    Base::onHoldingEnd();
    if (component_) component_->onHoldingEnd();
}
void Elem::onFreed() {
    Base::onFreed();
    dropWidget();
}

// --- the list

void ScrollHolder::setup(TexClusterForImage::ManagerRoot* texMngr) {
    using namespace PageLayout::BaseHolders;
    setupCore({.texMngr = texMngr,
               .elementPrefab = row_,
               .blankElementAlign = BlanckElementAlignType::BottomXBottomY,
               .minLineCount = 1,
               .holdingMode = HoldingModeType::NoChange,
               .slidableDirection = SlidableDirectionType::BothUpDown});
}

}

/*
 * Builds and drives the rows of a detail column. When a row receives an entry, Elem copies the
 * template for the entry's type, sets the copy up, fills it and takes over its size; when the row
 * is freed the copy is destroyed. Touches that the row is told of are passed on to the copy.
 */
#include "screens/catalog/detail/DetailList.h"
#include "engine/RectTransform.h"

namespace Common::DetailWin {

COMPONENT(DetailCompenent)

void DetailCompenent::grow(float height) { rectTransform()->setHeight(rectTransform()->size().y + height); }
engine::Vector2 DetailCompenent::elemSize() const { return rectTransform()->size(); }

void FramePieces::fields(engine::Fields& f) {
    f("centerBG_", centerBG_);
    f("bottomBG_", bottomBG_);
}

// Either piece may be absent from a template, hence the checks.
void FramePieces::show(bool isLast) {
    if (centerBG_) centerBG_->setActive(!isLast);
    if (bottomBG_) bottomBG_->setActive(isLast);
}

namespace ScrollHolder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

// --- a row

void Elem::fields(engine::Fields& f) {
    // The order has to match the enum Type, because reset picks the template by the number of the
    // type. PassiveSkill is 7 and names[7] is "passiveSkill_". A new type needs a name at the same
    // position and a larger templates_ array.
    static constexpr const char* names[] = {"skillBody_",
                                            "spLabel_",
                                            "longWeaponMiniSkillHeader_",
                                            "shortWeaponMiniSkillHeader_",
                                            "armEquipMiniSkillHeader_",
                                            "legEquipMiniSkillHeader_",
                                            "passiveLabel_",
                                            "passiveSkill_",
                                            "lockPassiveSkill_",
                                            "customLabel_",
                                            "customInfo_",
                                            "customInfoMini_",
                                            "weaponSpec_",
                                            "equipSpec_",
                                            "activeLabel_",
                                            "activeSkill_",
                                            "flavour_",
                                            "charaSpec_",
                                            "skillTopFrame_",
                                            "blank_",
                                            "evoTree_",
                                            "evoTreeLabel_"};
    PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    for (size_t i = 0; i < templates_.size(); i++) f(names[i], templates_[i]);
}

void Elem::clear() {
    // Destroys at once, so the old block is gone before reset puts a new one under the same row.
    if (component_) engine::destroyNow(component_->object());
    component_ = nullptr;
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Entry& entry) {
    const auto info = std::static_pointer_cast<ElemInfo>(entry);
    clear();
    // A type whose template is not bound leaves the row empty, with the size it had before.
    if (DetailCompenent* source = templates_.at(size_t(info->type)).get()) {
        component_ = engine::instantiate(source, rectTransform());
        component_->object()->setActive(true);
        component_->rectTransform()->setLocalScale({1, 1, 1});
        component_->rectTransform()->setAnchoredPosition({});
        // The order matters: setup hands over the texture manager that reset may load with, and
        // reset may change the height, so the size is read only after both.
        component_->setup(texClusterManager_, this);
        component_->reset(info);
        rectTransform()->setSize(component_->elemSize());
    }
    PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, entry);
}

// What the list calls width is the extent along its scrolling direction. The column moves up and
// down, so that is the height.
float Elem::calcWidth() { return rectTransform()->size().y; }

void Elem::onFreed() {
    PageLayout::BaseHolders::Elem<ElemInfo>::onFreed();
    clear();
}
void Elem::onHoldingBegin() {
    PageLayout::BaseHolders::Elem<ElemInfo>::onHoldingBegin();
    // A row may hold no block, either after clear or for want of a template.
    if (component_) component_->onHoldingBegin();
}
void Elem::onHolding(const InputSystem::FingerInput::DraggedParam& param) {
    PageLayout::BaseHolders::Elem<ElemInfo>::onHolding(param);
    if (component_) component_->onHolding(param);
}
void Elem::onHoldingEnd() {
    PageLayout::BaseHolders::Elem<ElemInfo>::onHoldingEnd();
    if (component_) component_->onHoldingEnd();
}

// --- the column

void ScrollHolder::setup(TexManager* texMngr, Mode mode) {
    setupCore({.texMngr = texMngr,
               .elementPrefab = row_,
               .blankElementAlign = BlanckElementAlignType::BottomXBottomY,
               .maxLineCount = 1,
               .minLineCount = 1,
               .holdingMode = PageLayout::BaseHolders::HoldingModeType::NoChange,
               .slidableDirection = SlidableDirectionType::BothUpDown});
    detailMode_ = mode;
}

void ScrollHolder::removeAll() {
    ScrollHolderSingle::removeAll();
    // The numbers of add start again from 0, so a refilled column is ordered like a new one.
    next_ = 0;
}

}

}

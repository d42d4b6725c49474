#include "screens/catalog/detail/EvoTree.h"
#include "app/Configs.h"
#include "base/Text.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/TimerStatics.h"
#include "engine/Canvas.h"
#include "engine/Image.h"
#include "engine/RectTransform.h"
#include "screens/catalog/CatalogIcon.h"
#include "tables/CatalogTableAccessor.h"
#include "tables/Evo_CompareTableAccessor.h"
#include "ui/NumericText.h"
#include "ui/SliderEx.h"
#include "ui/UIFlipButton.h"
#include "ui/UIImageEx.h"
#include "ui/UITextEx.h"
#include "user/BaseWithLvData.h"

namespace Common::DetailWin {

COMPONENT(EvoTree)

using base::Hash;

static std::string message(const std::string& key) { return key.empty() ? "" : Configs::getMessageStr(key); }
static auto compares() { return Singleton<Evo_CompareTableAccessor>::Instance(); }

// --- fields

void EvoTree::After::fields(engine::Fields& f) {
    f("obj_", obj_);
    f("btn_", btn_);
    f("icon_", icon_);
    f("type_", type_);
    f("phase_", phase_);
    f("name_", name_);
    f("selectionFrame_", selectionFrame_);
    f("notSelectionFrame_", notSelectionFrame_);
}
void EvoTree::Comp::fields(engine::Fields& f) {
    f("obj_", obj_);
    f("cg_", cg_);
    f("name_", name_);
    f("nameDeco_", nameDeco_);
    f("under100_", under100_);
    f("over100_", over100_);
    f("value_", value_);
}
void EvoTree::SelectArrow::fields(engine::Fields& f) {
    f("selectFrame_", selectFrame_);
    f("notSelectFrame_", notSelectFrame_);
}
void EvoTree::SelectArrows::fields(engine::Fields& f) {
    f("obj_", obj_);
    f("selecter_", selecter_, 3);
}
void EvoTree::fields(engine::Fields& f) {
    f("component_", component_);
    f("top_", top_);
    f("base_", base_);
    f("baseType_", baseType_);
    f("basePhase_", basePhase_);
    f("arrows_", arrows_, 3);
    f("after_", after_, 3);
    f("comp_", comp_, 6);
    f("desc_", desc_);
    f("normalCompCur_", normalCompCur_);
    f("specialCompCur_", specialCompCur_);
    f("normalCompColor_", normalCompColor_);
    f("specialCompColor_", specialCompColor_);
}

// --- the tree

void EvoTree::setup(ScrollHolder::TexManager* texMngr, ScrollHolder::Elem* parent) {
    DetailCompenent::setup(texMngr, parent);
    if (!base_->IsInitialized()) base_->setup(texMngr);
    for (const After& node : after_)
        if (!node.icon_->IsInitialized()) node.icon_->setup(texMngr);
}

void EvoTree::After::select(bool isSelected) const {
    selectionFrame_->setActive(isSelected);
    notSelectionFrame_->setActive(!isSelected);
}

void EvoTree::SelectArrows::select(int branch) const {
    if (branch >= int(selecter_.size())) return Diagnostics::Error::warn("矢印の指定がおかしい");
    for (int i = 0; i < int(selecter_.size()); i++) {
        selecter_[size_t(i)].selectFrame_->setActive(i == branch);
        selecter_[size_t(i)].notSelectFrame_->setActive(i != branch);
    }
}

void EvoTree::setEvoType(::UI::UITextEx& text, Hash id) {
    text.setText(compares()->containsKeyHash(id) ? message(compares()->getEvoType(id)) : "");
}

void EvoTree::setEvoPhase(::UI::NumericText::Root& number, Hash id) {
    if (const int phase = evoPhaseOf(id); phase >= 0) number.setValue(phase);
}

// Long names shrink.
static void showName(::UI::UITextEx& text, Hash id) {
    const auto* line = Singleton<CatalogTableAccessor>::Instance()->get(id);
    const std::string name = line ? Configs::getMessageStr(line->getName()) : "";
    const int length = int(base::toUtf16(name).size());
    const float a = float(14 - length) * 0.25f, scale = length > 10 ? a * 0.625f + (1 - a) * 0.45f : 1;
    text.setText(name);
    text.transform()->setLocalScale({scale, scale, 1});
}

void EvoTree::reset(const ScrollHolder::Info& info) {
    DetailCompenent::reset(info);
    const Hash baseId = info->data->Id();
    recipes_ = recipesOf(baseId);
    std::vector<Hash> targets;
    for (const Hash id : info->ids) {
        if (std::ranges::find(recipes_, id, &Recipe::remodelId) == recipes_.end())
            Diagnostics::Error::stop("進化レシピに載ってないのはおかしい");
        else if (std::ranges::find(targets, id) == targets.end())
            targets.push_back(id);
    }
    targets_ = std::min({targets.size(), after_.size(), arrows_.size()});
    object()->setActive(targets_ > 0);
    if (targets_ == 0) return;

    base_->load(baseId);
    setEvoType(*baseType_, baseId);
    setEvoPhase(*basePhase_, baseId);
    for (size_t i = 0; i < after_.size(); i++) {
        After& node = after_[i];
        node.obj_->setActive(i < targets_);
        if (i >= targets_) continue;
        node.id_ = targets[i];
        node.icon_->load(node.id_);
        setEvoType(*node.type_, node.id_);
        setEvoPhase(*node.phase_, node.id_);
        showName(*node.name_, node.id_);
        node.btn_->onClick.add([this, id = node.id_] { setAfterItems(id); });
        node.btn_->setInteractable(targets_ > 1);
    }
    for (size_t i = 0; i < arrows_.size(); i++) arrows_[i].obj_->setActive(i + 1 == targets_);
    for (size_t i = 0; i < targets_; i++) { // side by side in the middle
        engine::RectTransform& place = *after_[i].obj_->rect();
        const float x = float(i) - float(targets_ - 1) / 2;
        place.setAnchoredPosition({x * (place.size().x + NodeGap), place.anchoredPosition().y});
    }
    if (setDesc(targets[0]).empty()) {
        Diagnostics::Error::warn("説明がないのはおかしい");
        engine::Object* block = desc_->object()->parent();
        grow(-block->rect()->size().y);
        block->setActive(false);
    }
    setAfterItems(targets[0]);
}

void EvoTree::setAfterItems(Hash id) {
    setDesc(id);
    setCompItem(id, elemInfo_->data->Id());
    int branch = -1, rows = 0;
    for (size_t i = 0; i < targets_; i++) {
        after_[i].select(after_[i].id_ == id);
        if (after_[i].id_ == id) branch = int(i);
    }
    for (const Comp& row : comp_) rows += row.obj_->isActive();
    arrows_[targets_ - 1].select(branch);
    component_->setSize(
        top_->size() + engine::Vector2{component_->size().x - top_->size().x, DESC_HEIGHT + COMP_HEIGHT * float(rows)});
}

std::string EvoTree::setDesc(Hash id) {
    std::string key;
    for (const Recipe& recipe : recipes_)
        if (recipe.remodelId == id) key = recipe.evoDesc;
    if (key.empty() && compares()->containsKeyHash(id)) key = compares()->getEvoDesc(id);
    const std::string text = message(key);
    desc_->setText(text);
    return text;
}

// --- how they compare

void EvoTree::setCompItem(Hash id, Hash baseId) {
    const auto patterns = compares()->getItemPattern(id), specials = compares()->getSpecial(id);
    const auto values = compares()->getItemValue(id), before = compares()->getItemValue(baseId);
    const int count = patterns ? patterns.Count() : 0;
    for (int i = 0; i < int(comp_.size()); i++) {
        Comp& row = comp_[size_t(i)];
        row.obj_->setActive(i < count);
        if (i >= count) continue;
        bool isSpecial = false;
        for (int k = 0; specials && k < specials.Count(); k++) isSpecial |= specials[k] == patterns[i];
        const float now = values && i < values.Count() ? values[i] : 0;
        const float then = before && i < before.Count() ? before[i] : 0;
        row.cg_->setAlpha(1);
        row.name_->setText(message(patterns[i]));
        row.name_->setColour(isSpecial ? specialCompColor_ : normalCompColor_);
        row.nameDeco_->setSprite(isSpecial ? specialCompCur_.get() : normalCompCur_.get());
        row.begin(then != 0 ? now / then : 1);
    }
}

void EvoTree::Comp::begin(float value) {
    from = shown;
    to = value;
    time = 0;
}

void EvoTree::Comp::step(float dt) {
    if (time >= TIME) return;
    time += dt;
    const float k = time < TIME ? (1 - time) * (1 - time) * (1 - time) : 0;
    show(from * k + (1 - k) * to);
}

void EvoTree::Comp::show(float ratio) {
    shown = ratio;
    under100_->setValue(ratio);
    over100_->setValue(ratio);
    value_->setValue(ratio * 100);
}

void EvoTree::eachUpdate() {
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    for (Comp& row : comp_) row.step(dt);
}

// --- fingers

// The squared length is compared with a plain one: short drags count already.
bool EvoTree::isDrag(engine::Vector2 from, engine::Vector2 to) {
    const engine::Vector2 way = to - from;
    return way.x * way.x + way.y * way.y >= InputSystem::FingerInput::ShortTapMaxDragLengthScreen();
}

void EvoTree::onHolding(const InputSystem::FingerInput::DraggedParam& param) {
    if (isReset_ && param.isCompHoldFirst) return;
    if (!param.isCompHoldFirst && !isDrag(param.srcPos, param.dstPos)) return;
    isReset_ = true;
    for (const After& node : after_) node.btn_->pressReset();
}

}

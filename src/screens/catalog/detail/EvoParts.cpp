/*
 * Draws the pieces of a remodelling tree: nodes for the armaments it can lead to, arrows towards
 * them, and rows that compare values. Texts and numbers come from the tables, and an armament
 * without a row there gets an empty text or leaves the number alone. A node keeps the id it was
 * last shown with, so that its owner can tell which one is chosen. The value rows get their goals
 * from show and reach them through step, which has to be called on every update while they move.
 */
#include "screens/catalog/detail/EvoParts.h"
#include "app/Configs.h"
#include "base/Text.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/detail/DetailParts.h"
#include "screens/catalog/detail/Recipes.h"
#include "tables/gear/Evo_CompareTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/controls/SliderEx.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"

namespace Common::DetailWin {

using base::Hash;

static auto compares() { return Singleton<Evo_CompareTableAccessor>::Instance(); }

std::string evoTypeOf(Hash armament) {
    return compares()->containsKeyHash(armament) ? message(compares()->getEvoType(armament)) : "";
}

// A phase of 0 is a real one and is written; a negative answer means that there is none.
void showEvoPhase(::UI::NumericText::Root& number, Hash armament) {
    if (const int phase = evoPhaseOf(armament); phase >= 0) number.setValue(phase);
}

// --- nodes

void EvoNode::fields(engine::Fields& f) {
    f("obj_", obj_);
    f("btn_", btn_);
    f("icon_", icon_);
    f("type_", type_);
    f("phase_", phase_);
    f("name_", name_);
    f("selectionFrame_", selectionFrame_);
    f("notSelectionFrame_", notSelectionFrame_);
}

void EvoNode::setup(TexClusterForImage::ManagerRoot* texMngr) const {
    if (!icon_->IsInitialized()) icon_->setup(texMngr);
}

// Long names shrink.
void EvoNode::show(Hash id) {
    id_ = id;
    type_->setText(evoTypeOf(id));
    showEvoPhase(*phase_, id);
    const auto* line = CatalogTableAccessor::lineOf(id);
    const std::string name = line ? message(line->getName()) : "";
    // Counted in UTF-16 units and not in bytes, of which a Japanese letter takes several.
    const int length = int(base::toUtf16(name).size());
    // Up to 10 units keep the full size. From 11 on the scale falls by 0.04375 a unit: 11 gives a
    // = 0.75 and a scale of 0.58, 14 gives a = 0 and 0.45.
    const float a = float(14 - length) * 0.25f, scale = length > 10 ? a * 0.625f + (1 - a) * 0.45f : 1;
    name_->setText(name);
    name_->transform()->setLocalScale({scale, scale, 1});
}

void EvoNode::select(bool isSelected) const {
    selectionFrame_->setActive(isSelected);
    notSelectionFrame_->setActive(!isSelected);
}

void placeSideBySide(std::span<EvoNode> nodes, size_t count) {
    for (size_t i = 0; i < nodes.size(); i++) {
        nodes[i].obj_->setActive(i < count);
        engine::RectTransform& place = *nodes[i].obj_->rect();
        // Offsets lie evenly around 0: three nodes get -1, 0 and 1, two get -0.5 and 0.5, times
        // width plus gap. With a count of 0 the subtraction wraps, but then no node uses x.
        const float x = float(i) - float(count - 1) / 2;
        if (i < count) place.setAnchoredPosition({x * (place.size().x + EvoNode::Gap), place.anchoredPosition().y});
    }
}

// --- arrows

void EvoArrows::Arrow::fields(engine::Fields& f) {
    f("selectFrame_", selectFrame_);
    f("notSelectFrame_", notSelectFrame_);
}
void EvoArrows::fields(engine::Fields& f) {
    f("obj_", obj_);
    f("selecter_", selecter_, 3);
}

// A negative branch matches no index, so all arrows take their unselected look. One past the end
// is reported and changes nothing.
void EvoArrows::select(int branch) const {
    if (branch >= int(selecter_.size())) return Diagnostics::Error::warn("矢印の指定がおかしい");
    for (int i = 0; i < int(selecter_.size()); i++) {
        selecter_[size_t(i)].selectFrame_->setActive(i == branch);
        selecter_[size_t(i)].notSelectFrame_->setActive(i != branch);
    }
}

// --- values

void EvoValues::Row::fields(engine::Fields& f) {
    f("obj_", obj_);
    f("cg_", cg_);
    f("name_", name_);
    f("nameDeco_", nameDeco_);
    f("under100_", under100_);
    f("over100_", over100_);
    f("value_", value_);
}
void EvoValues::fields(engine::Fields& f) {
    f("comp_", comp_, 6);
    f("normalCompCur_", normalCompCur_);
    f("specialCompCur_", specialCompCur_);
    f("normalCompColor_", normalCompColor_);
    f("specialCompColor_", specialCompColor_);
}

int EvoValues::show(Hash id, Hash baseId) {
    const auto patterns = compares()->getItemPattern(id), specials = compares()->getSpecial(id);
    const auto values = compares()->getItemValue(id), before = compares()->getItemValue(baseId);
    // The number of row widgets is a limit too: further patterns are dropped, and spare rows are
    // hidden.
    const int count = std::min(patterns ? patterns.Count() : 0, int(comp_.size()));
    for (int i = 0; i < int(comp_.size()); i++) {
        Row& row = comp_[size_t(i)];
        row.obj_->setActive(i < count);
        if (i >= count) continue;
        bool isSpecial = false;
        for (int k = 0; specials && k < specials.Count(); k++) isSpecial |= specials[k] == patterns[i];
        // The value lists run parallel to the patterns. Where one is missing or too short, the
        // value counts as 0.
        const float now = values && i < values.Count() ? values[i] : 0;
        const float then = before && i < before.Count() ? before[i] : 0;
        row.cg_->setAlpha(1);
        row.name_->setText(message(patterns[i]));
        row.name_->setColour(isSpecial ? specialCompColor_ : normalCompColor_);
        row.nameDeco_->setSprite(isSpecial ? specialCompCur_.get() : normalCompCur_.get());
        // The base is the measure: 30 against 40 heads for 0.75. A base value of 0 can't be a
        // divisor, so the row then heads for 1.
        row.begin(then != 0 ? now / then : 1);
    }
    return count;
}

void EvoValues::step(float dt) {
    for (Row& row : comp_) row.step(dt);
}

void EvoValues::Row::begin(float value) {
    // Starting from what is on screen lets a choice made midway move on without a jump.
    from = shown;
    to = value;
    time = 0;
}

void EvoValues::Row::step(float dt) {
    if (time >= TIME) return;
    time += dt;
    // The share of the way still left, cubed so that the row starts fast and slows down: 0.125
    // after half a second. This relies on TIME being 1. At the end it is exactly 0, so the row
    // stops right on its goal.
    const float k = time < TIME ? (1 - time) * (1 - time) * (1 - time) : 0;
    show(from * k + (1 - k) * to);
}

void EvoValues::Row::show(float ratio) {
    shown = ratio;
    under100_->setValue(ratio);
    over100_->setValue(ratio);
    value_->setValue(ratio * 100);
}

}

/*
 * Shows what an armament can be remodelled into and how the chosen result compares with it. reset
 * picks the targets out of the given ids, fills a node for each and chooses the first. A click on
 * a node goes through setAfterItems, which brings description, frames, arrows, values and height
 * in line with the choice. eachUpdate moves the values, and onHolding takes back a press that has
 * become a drag or a long hold.
 */
#include "screens/catalog/detail/EvoTree.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "screens/catalog/CatalogIcon.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/BaseWithLvData.h"

namespace Common::DetailWin {

COMPONENT(EvoTree)

using base::Hash;

void EvoTree::fields(engine::Fields& f) {
    f("component_", component_);
    f("top_", top_);
    f("base_", base_);
    f("baseType_", baseType_);
    f("basePhase_", basePhase_);
    f("arrows_", arrows_, 3);
    f("after_", after_, 3);
    // These are listed beside the tree's own fields, not under a name of their own.
    values_.fields(f);
    f("desc_", desc_);
}

void EvoTree::setup(ScrollHolder::TexManager* texMngr, ScrollHolder::Elem* parent) {
    DetailCompenent::setup(texMngr, parent);
    if (!base_->IsInitialized()) base_->setup(texMngr);
    for (const EvoNode& node : after_) node.setup(texMngr);
}

void EvoTree::reset(const ScrollHolder::Info& info) {
    DetailCompenent::reset(info);
    const Hash baseId = info->data->Id();
    recipes_ = recipesOf(baseId);
    std::vector<Hash> targets;
    for (const Hash id : info->ids) {
        // The description is looked up in the recipe later, so an id without one is reported and
        // gets no node. A repeated id gets one node.
        if (std::ranges::find(recipes_, id, &Recipe::remodelId) == recipes_.end())
            Diagnostics::Error::stop("進化レシピに載ってないのはおかしい");
        else if (std::ranges::find(targets, id) == targets.end())
            targets.push_back(id);
    }
    // Bounded by all three, so that the loops below stay within after_ and targets_ - 1 is an
    // index into arrows_.
    targets_ = std::min({targets.size(), after_.size(), arrows_.size()});
    object()->setActive(targets_ > 0);
    if (targets_ == 0) return;

    base_->load(baseId);
    baseType_->setText(evoTypeOf(baseId));
    showEvoPhase(*basePhase_, baseId);
    placeSideBySide(after_, targets_);
    for (size_t i = 0; i < targets_; i++) {
        EvoNode& node = after_[i];
        node.show(targets[i]);
        node.icon_->load(node.id_);
        node.btn_->onClick.add([this, id = node.id_] { setAfterItems(id); });
        // With a single target there is nothing to choose.
        node.btn_->setInteractable(targets_ > 1);
    }
    // The sets of arrows are ordered by number of nodes: two targets show arrows_[1] alone.
    for (size_t i = 0; i < arrows_.size(); i++) arrows_[i].obj_->setActive(i + 1 == targets_);
    if (!setDesc(targets[0])) {
        Diagnostics::Error::warn("説明がないのはおかしい");
        engine::Object* block = desc_->object()->parent();
        grow(-block->rect()->size().y);
        block->setActive(false);
    }
    // Has to follow the loop, since the choice is matched against the ids that the nodes got
    // there.
    setAfterItems(targets[0]);
}

void EvoTree::setAfterItems(Hash id) {
    setDesc(id);
    int branch = -1;
    for (size_t i = 0; i < targets_; i++) {
        after_[i].select(after_[i].id_ == id);
        if (after_[i].id_ == id) branch = int(i);
    }
    arrows_[targets_ - 1].select(branch);
    // values_.show fills the rows and also tells how many there are: 4 rows give 165 + 4 * 32 =
    // 293 below top_.
    const float height = DESC_HEIGHT + COMP_HEIGHT * float(values_.show(id, elemInfo_->data->Id()));
    component_->setSize({component_->size().x, top_->size().y + height});
}

bool EvoTree::setDesc(Hash id) {
    const auto recipe = std::ranges::find(recipes_, id, &Recipe::remodelId);
    const std::string text = recipe == recipes_.end() ? "" : descriptionOf(*recipe);
    // Written even when empty, so that the text of an earlier choice doesn't stay.
    desc_->setText(text);
    return !text.empty();
}

void EvoTree::eachUpdate() { values_.step(Timer::Statics::fixedDeltaT(2, false)); }

// --- fingers

// The squared length is compared with a plain one: short drags count already.
bool EvoTree::isDrag(engine::Vector2 from, engine::Vector2 to) {
    const engine::Vector2 way = to - from;
    // With a limit of 25, a way of 5 is enough.
    return way.x * way.x + way.y * way.y >= InputSystem::FingerInput::ShortTapMaxDragLengthScreen();
}

void EvoTree::onHolding(const InputSystem::FingerInput::DraggedParam& param) {
    // A long hold resets the buttons once, and isReset_ then keeps it from doing so again during
    // this touch. A drag resets them on each call while it is past the limit.
    if (isReset_ && param.isCompHoldFirst) return;
    if (!param.isCompHoldFirst && !isDrag(param.srcPos, param.dstPos)) return;
    isReset_ = true;
    for (const EvoNode& node : after_) node.btn_->pressReset();
}

}

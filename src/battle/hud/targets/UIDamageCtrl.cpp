/*
 * Turns a hit into a pooled number: emit takes one from the pool, colours and scales it, starts it
 * and then shifts it clear of the others. The number calls back when it ends, and that returns it
 * to the pool. Before setup, or when the pool yields nothing, a hit shows no number.
 */
#include "battle/hud/targets/UIDamageCtrl.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/hud/targets/Resist.h"
#include "battle/hud/targets/UIDamage.h"
#include "core/Attribute.h"
#include "engine/Transform.h"
#include "ui/marks/Attributes.h"

namespace BattleUI {

void UIDamageCtrl::fields(engine::Fields& f) {
    f("template_", template_);
    f("colors_", colors_);
    f("attrParam_", attrParam_);
}

engine::Stream<engine::Unit> UIDamageCtrl::setup(engine::Transform* root) {
    if (const Battle* battle = Battle::Instance()) {
        noramlScale_ = battle->Defines()->getValue("normalDamageScale");
        // Both are relative to the normal scale: 1.2 for normal and 1.5 for weakness give 1.8.
        weaknessScale_ = battle->Defines()->getValue("weaknessDamageScale") * noramlScale_;
        toleranceScale_ = battle->Defines()->getValue("toleranceDamageScale") * noramlScale_;
    }
    if (!template_) return engine::unit();
    pool_ = std::make_shared<Container::GameObjPool<UIDamage>>();
    return pool_
        ->setupAsync(POOL_CAPACITY, template_->object(), root,
                     [this](UIDamage& number) { number.setup([this](UIDamage* done) { pool_->free(done); }); })
        .map([](const auto&) { return engine::Unit(); });
}

float UIDamageCtrl::scaleOf(ResistType resist) const {
    return resist == ResistType::Weakness    ? weaknessScale_
           : resist == ResistType::Tolerance ? toleranceScale_
                                             : noramlScale_;
}

void UIDamageCtrl::emit(const Emission& hit) {
    UIDamage* number = pool_ ? pool_->alloc() : nullptr;
    if (!number) return;
    if (size_t(hit.type) < colors_.size()) number->setColor(colors_[size_t(hit.type)]);
    const int element = hit.attribute ? Common::Attribute::getAttributeBase_0(*hit.attribute) : 0;
    // Runs after the colour by type so that an element overrides it, but only for hits with a
    // node.
    if (hit.node && element > 0 && attrParam_) number->setColor(attrParam_->getBattleTextColor(element));
    number->setIsOwn(hit.type == UIDamageType::Player);
    // Scaled before play and keepClear, since the room a number needs is measured from its local
    // scale.
    number->transform()->setLocalScale(engine::Vector3::one() * scaleOf(hit.resist));
    hit.node ? number->play(hit.node, hit.value, hit.seed) : number->play(hit.place, hit.value);
    number->keepClear(pool_->Array());
}

void UIDamageCtrl::onRevemo() {
    if (pool_) pool_->clear();
}

}

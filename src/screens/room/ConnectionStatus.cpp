/*
 * Shows the connection quality of room members as lamps, singly or in an overlay with one row for
 * each member. A Handler makes its Body from a prefab and passes it the slot, and the Body then
 * polls Synchronizer2 each frame. The overlay is reached through static calls on the scene's
 * registered Handler; show() and hide() just set flags that eachUpdate() turns into animation and,
 * if asked, destruction.
 */
#include "screens/room/ConnectionStatus.h"
#include "battle/sync/Synchronizer2.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Texture.h"
#include "ui/UIImageEx.h"
#include "ui/marks/HandlerBody.h"

namespace Common::ConnectionStatus {

COMPONENT(Body)
COMPONENT(Handler)
COMPONENT(Overlay::Body)
COMPONENT(Overlay::Handler)

void Body::fields(engine::Fields& f) {
    f("lamp_", lamp_);
    f("status_", status_);
}

void Body::created() {
    if (!status_.empty()) lamp_->setSprite(status_.front());
}

void Body::eachUpdate() {
    const auto* players = Synchronizer2::Instance();
    if (slotId < 0 || !players) return;
    const int stability = players->getNetworkStability(slotId);
    // The stability is an index into the sprites. With four of them, 0 to 3 change the lamp, while
    // -1 or 4 leaves it as it was.
    if (stability >= 0 && size_t(stability) < status_.size()) lamp_->setSprite(status_[size_t(stability)]);
}

void Handler::fields(engine::Fields& f) {
    f("prefab_", prefab_);
    f("slotId_", slotId_);
}

void Handler::started() {
    // setup() may come before or after this. Before, the slot waits in slotId_ and is handed over
    // here; after, setup() writes it to the body itself.
    body_ = makeBody(*this, prefab_);
    if (body_) body_->slotId = slotId_;
}

void Handler::setup(int slotId) {
    slotId_ = slotId;
    if (body_) body_->slotId = slotId;
}

namespace Overlay {

void Body::LoadStatus::fields(engine::Fields& f) {
    f("lamp", lamp);
    f("ready", ready);
    f("load", load);
}

void Body::LoadStatus::update(int slotId, bool isReady) {
    if (lamp) lamp->setup(slotId);
    if (ready && ready->isActive() != isReady) ready->setActive(isReady);
    if (load) load->setActive(false);
}

void Body::fields(engine::Fields& f) {
    f("anim_", anim_, "Panel");
    f("items_", items_, 4);
    f("loadStatus_", loadStatus_, 4);
}

void Body::show() {
    visible_ = true;
    const auto* players = Synchronizer2::Instance();
    const auto* members = players ? players->MemberList() : nullptr;
    // Rows are switched on by the number of members, not by slot; without a member list none is
    // shown.
    for (size_t i = 0; i < items_.size(); i++) items_[i]->setActive(members && i < members->size());
}

void Body::hide(bool destroy) {
    visible_ = false;
    destroy_ = destroy;
}

void Body::eachUpdate() {
    anim_->setFlag("Visible", visible_);
    const auto* players = Synchronizer2::Instance();
    size_t row = 0;
    // Slots count from 1 and rows from 0, and empty slots take no row. With players in slots 1 and
    // 3, they fill rows 0 and 1.
    for (int slot = 1; visible_ && players && slot <= 4 && row < loadStatus_.size(); slot++)
        if (!players->Slot2Id(slot).empty()) loadStatus_[row++].update(slot, players->IsSameProgress(slot));
    // Waits until the Hidden state has played to its end, so that the overlay can fade before it
    // is destroyed.
    if (destroy_ && anim_->current().is("Hidden") && anim_->current().time >= 1) engine::destroy(object());
}

void Handler::fields(engine::Fields& f) { f("prefab_", prefab_); }

void Handler::show(bool create) {
    if (!instance_g) return;
    engine::Ref<Body>& body = instance_g->body_;
    // Without create, a body that does not exist yet is not made, and the call has no effect.
    if (!body && create) body = makeBody(*instance_g, instance_g->prefab_);
    if (body) body->show();
}

void Handler::hide(bool destroy) {
    if (instance_g && instance_g->body_) instance_g->body_->hide(destroy);
}

}

}

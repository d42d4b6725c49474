/*
 * Marks a button with a picture for a pending announcement until the button is pressed. Root looks
 * up the user's announcement for its target, makes a Body from the prefab under itself and has it
 * pick the sprite for the message. While body_ is null, the calls that show, move or turn the mark
 * do nothing. A tap removes the mark at once, but the announcement leaves the user's data only
 * when the server has answered.
 */
#include "ui/marks/EventAnnounce.h"
#include "engine/RectTransform.h"
#include "engine/drawing/Texture.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/User.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/marks/HandlerBody.h"
#include "user/UserStatus.h"

namespace Common::EventAnnounce {

using AnnounceTarget = UserData::EventAnnouceInfo::Target;

COMPONENT(Body)
COMPONENT(Root)

void Body::Message2Sprite::fields(engine::Fields& f) {
    f("num_", num_);
    f("sprite_", sprite_);
}

void Body::fields(engine::Fields& f) {
    f("targetSprite_", targetSprite_);
    f("image_", image_);
    f("marginH", marginH);
    f("magrinV", magrinV);
}

void Body::setup(int messageId) {
    for (const Message2Sprite& each : targetSprite_) {
        engine::Sprite* sprite = each.conv(messageId);
        if (!sprite) continue;
        image_->setSprite(sprite);
        image_->rectTransform()->setSize(sprite->size());
        // The margins count on both sides: with 15 and 10, a picture of 100 by 40 gets a body of
        // 130 by 60.
        rectTransform()->setSize(sprite->size() + engine::Vector2{2 * float(marginH), 2 * float(magrinV)});
        return;
    }
}

void Body::movePosition(engine::Vector2 offset) {
    rectTransform()->setAnchoredPosition(rectTransform()->anchoredPosition() + offset);
}

void Root::fields(engine::Fields& f) {
    f("targetId_", targetId_);
    f("prefab_", prefab_);
}

void Root::setup(uint8_t targetId) {
    targetId_ = targetId;
    setupCore();
}

void Root::setupCore() {
    // Both setup() and started() come here, so with a mark in place the later call must not make
    // another or add a second listener.
    if (body_) return;
    const auto* announce = UserStatus::Instance()->findeEventAnnounce(AnnounceTarget(targetId_));
    if (!announce) return;
    setupBody(int(announce->messageId));
    if (!btn_) btn_ = get<::UI::UIButtonEx>();
    if (btn_) btn_->onClick.add([this] { onTapped(); });
}

void Root::setupBody(int messageId) {
    body_ = makeBody(*this, prefab_);
    if (body_) body_->setup(messageId);
}

void Root::setShown(bool isShown) {
    if (body_) body_->object()->setActive(isShown);
}

void Root::onTapped() {
    if (!body_) return; // the server has been told
    engine::destroy(body_->object());
    // The callback holds the target and not this object, which may be gone when the answer comes.
    const AnnounceTarget target = AnnounceTarget(targetId_);
    WebApi::Caller::api_user_set_event_announce_older({{"target_ids", base::Value::list({int64_t(targetId_)})}})
        .subscribe([target](const auto&) { UserStatus::Instance()->removeEventAnnounce(target); });
}

void Root::destroyed() {
    if (body_) engine::destroyNow(body_->object());
}

void Root::movePosition(engine::Vector2 offset) {
    if (body_) body_->movePosition(offset);
}
void Root::rotate(engine::Vector3 angles) {
    if (body_) body_->transform()->rotate(angles);
}

}

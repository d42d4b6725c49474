/*
 * Turns attribute and weapon numbers into sprites and colours. Icons go through a handler that
 * creates a body and passes its index on, colours are read from a data asset, and weapon sprites
 * are set straight on the handler's own image. Attribute lookups fall back to the first entry,
 * weapon lookups to null.
 */
#include "ui/marks/Attributes.h"
#include "engine/RectTransform.h"
#include "ui/UIImageEx.h"
#include "ui/marks/HandlerBody.h"

namespace Common {

// Out of range: reported, and the first one in its place.
static size_t checked(int index, size_t count) {
    // A negative index becomes 0 without a report: with 5 entries, -1 quietly gives 0, while 7
    // gives 0 and a warning. An empty table gives 0 too, which is then no valid position.
    if (index < 0) return 0;
    if (size_t(index) < count) return size_t(index);
    Diagnostics::Error::warn("invalid attr idx:" + std::to_string(index));
    return 0;
}

namespace AttrIcon {

COMPONENT(Body)
COMPONENT(Handler)

void Body::fields(engine::Fields& f) {
    f("img_", img_);
    f("icons_", icons_);
}

void Body::setIdx(int idx) {
    // Hidden by alpha alone, so the sprite stays; the white set below makes the image visible
    // again.
    if (idx < 0 || idx == 255) return img_->setColour({1, 1, 1, 0});
    const size_t at = checked(idx, icons_.size());
    // This test fails only for an empty list, where checked still returns 0.
    img_->setSprite(at < icons_.size() ? icons_[at].get() : nullptr);
    img_->setColour(engine::Colour::white());
}

void Handler::fields(engine::Fields& f) {
    f("prefab_", prefab_);
    f("idx_", idx_);
}

void Handler::started() {
    body_ = makeBody(*this, prefab_);
    // Applies the index from the fields or from a setIdx that came before the body existed.
    if (body_) body_->setIdx(idx_);
}

void Handler::setIdx(int idx) {
    idx_ = idx;
    if (body_) body_->setIdx(idx);
}

}

namespace AttrTextColor {

DATA_ASSET(AttrParam)
COMPONENT(Body)
COMPONENT(Handler)

constexpr engine::Colour NoColour{31 / 255.f, 31 / 255.f, 31 / 255.f, 1};

void AttrParam::Param::fields(engine::Fields& f) {
    f("sprite", sprite);
    f("textColor", textColor);
    f("battleColor", battleColor);
}
void AttrParam::fields(engine::Fields& f) { f("params_", params_); }

// With an empty table at(0) throws, as checked has no valid entry to offer.
const AttrParam::Param& AttrParam::getParam(int index) const { return params_.at(checked(index, params_.size())); }

void Body::fields(engine::Fields& f) { f("color_", color_); }
engine::Colour Body::getColor(int index) const { return color_.at(checked(index, color_.size())); }

void Handler::fields(engine::Fields& f) { f("param_", param_); }
engine::Colour Handler::getColor(int index) const { return param_ ? param_->getTextColor(index) : NoColour; }
engine::Colour Handler::getBattleColor(int index) const {
    return param_ ? param_->getBattleTextColor(index) : NoColour;
}

}

namespace StrongWeapon {

DATA_ASSET(Weapons)
COMPONENT(Handler)

void Weapons::fields(engine::Fields& f) {
    f("goodLWeapon_", goodLWeapon_);
    f("goodSWeapon_", goodSWeapon_);
}

engine::Sprite* Weapons::at(const Sprites& sprites, int index) {
    return index >= 0 && size_t(index) < sprites.size() ? sprites[size_t(index)].get() : nullptr;
}
engine::Vector2 Weapons::sizeOf(const engine::Sprite* sprite) { return sprite ? sprite->size() : engine::Vector2(); }

void Handler::fields(engine::Fields& f) { f("weapons_", weapons_); }

void Handler::setIcon(int longIndex, int shortIndex) {
    // The long index wins: (2, 5) shows long weapon 2. With (-1, -1) the short lookup gets -1 and
    // yields null, which clears the sprite.
    if (longIndex != -1)
        setLIcon(longIndex);
    else
        setSIcon(shortIndex);
}
void Handler::setLIcon(int index) { show(weapons_->getLWeapon(index), weapons_->getLWeaponSize(index)); }
void Handler::setSIcon(int index) { show(weapons_->getSWeapon(index), weapons_->getSWeaponSize(index)); }

void Handler::show(engine::Sprite* sprite, engine::Vector2 size) {
    if (auto* image = get<engine::Image>()) image->setSprite(sprite);
    // Takes on the sprite's own size, so icons of different shapes aren't stretched.
    if (rectTransform()) rectTransform()->setSize(size);
}

}

}

/*
 * Shows one of three pictures for how well an attack works. UIResistIconCtrl turns a ratio into a
 * type through Resist::getType and hands it to the icon at the given index.
 */
#include "battle/hud/targets/UIResistIcon.h"
#include "battle/hud/targets/Resist.h"
#include "engine/drawing/Texture.h"
#include "ui/UIImageEx.h"

COMPONENT(BattleUI::UIResistIcon)

namespace BattleUI {

void UIResistIcon::fields(engine::Fields& f) {
    f("img_", img_);
    f("weak_", weak_);
    f("normal_", normal_);
    f("strong_", strong_);
}

void UIResistIcon::set(ResistType type) {
    // Every type other than Weakness and Tolerance gets the normal picture.
    engine::Sprite* sprite = type == ResistType::Weakness    ? weak_.get()
                             : type == ResistType::Tolerance ? strong_.get()
                                                             : normal_.get();
    if (img_) img_->setSprite(sprite);
    object()->setActive(sprite);
}

void UIResistIcon::off() { object()->setActive(false); }

void UIResistIconCtrl::set(int index, float ratio) const {
    // An index out of range or an empty place is passed over silently.
    if (index >= 0 && size_t(index) < icons_.size() && icons_[size_t(index)])
        icons_[size_t(index)]->set(Resist::getType(ratio));
}
void UIResistIconCtrl::clear() const {
    for (const auto& icon : icons_)
        if (icon) icon->off();
}

}

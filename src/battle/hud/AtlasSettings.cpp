#include "battle/hud/AtlasSettings.h"
#include "math/CRC32.h"

DATA_ASSET(BattleUI::AtlasSettings)

namespace BattleUI {

void AtlasSettings::Icon::fields(engine::Fields& f) {
    f("name", name);
    f("sprite", sprite);
}
void AtlasSettings::fields(engine::Fields& f) { f("icons_", icons_); }

void AtlasSettings::loaded() {
    std::vector<engine::Texture2D*> textures;
    std::vector<Icon*> icons;
    for (Icon& icon : icons_)
        if (icon.sprite) {
            icons.push_back(&icon);
            textures.push_back(icon.sprite->texture());
        }
    if (icons.empty()) return;
    engine::Ref<engine::Texture2D> all = new engine::Texture2D(engine::Picture(1, 1), name(), true);
    all->setShared(true);
    const std::vector<engine::Rect> places = all->pack(textures, 4, 1024);
    const engine::Vector2 size(float(all->width()), float(all->height()));
    for (size_t i = 0; i < icons.size(); ++i) {
        const engine::Rect& place = places[i];
        engine::Ref<engine::Sprite> sprite = new engine::Sprite(
            all, engine::Rect{place.x * size.x, place.y * size.y, place.width * size.x, place.height * size.y});
        sprite->setShared(true);
        icons[i]->sprite = sprite;
        dic_[PMath::CRC32::compute(icons[i]->name)] = sprite;
    }
}

engine::Sprite* AtlasSettings::get(base::Hash name) const {
    const auto found = dic_.find(name);
    return found == dic_.end() ? nullptr : found->second.get();
}

}

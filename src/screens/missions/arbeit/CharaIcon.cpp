/*
 * Shows a character's icon with an aptitude badge. Handler makes one Body from its prefab in setup
 * and passes each load on to it, so setup has to come first: a load before it is dropped silently.
 */
#include "screens/missions/arbeit/CharaIcon.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/drawing/Texture.h"
#include "screens/catalog/CatalogIcon.h"
#include "tables/missions/Arbeit_Chara_AptitudeTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/marks/HandlerBody.h"

namespace Common::Arbeit::CharaIcon {

COMPONENT(Body)
COMPONENT(Handler)

void Body::fields(engine::Fields& f) {
    f("body_", body_);
    f("aptImg_", aptImg_);
    f("aptSprites_", aptSprites_);
}

void Body::setup(TexClusterForImage::ManagerRoot* texManager) { body_->setup(texManager); }

void Body::load(base::Hash charaId) {
    // A fresh Body holds id 0, so loading 0 into it does nothing either.
    if (charaId == charaId_) return;
    charaId_ = charaId;
    const size_t badge = Singleton<Arbeit_Chara_AptitudeTableAccessor>::Instance()->getCharaOvIcon(charaId);
    // An index past the sprites clears the badge: with three sprites, 3 gives nullptr.
    if (aptImg_) aptImg_->setSprite(badge < aptSprites_.size() ? aptSprites_[badge].get() : nullptr);
    body_->load(charaId);
}

void Handler::fields(engine::Fields& f) { f("prefab_", prefab_); }

void Handler::setup(TexClusterForImage::ManagerRoot* texManager) {
    if (body_) return Diagnostics::Error::warn("");
    body_ = makeBody(*this, prefab_);
    if (body_) body_->setup(texManager);
}

void Handler::load(base::Hash charaId) {
    if (body_) body_->load(charaId);
}

}

/*
 * Fills a picture of a place with the characters who help there, and looks up the picture's name
 * for a project in the catalog.
 */
#include "screens/missions/arbeit/PlaceView.h"
#include "core/Singleton.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"

namespace Common::Arbeit::PlaceView {

COMPONENT(Body)

void Body::fields(engine::Fields& f) {
    f("picture_", picture_);
    f("girls_", girls_, 4);
    f("everyone_", everyone_);
}

void Body::setup(TexClusterForImage::ManagerRoot* texManager, const std::string& picture,
                 const std::vector<base::Hash>& charaIds) {
    picture_->setup(texManager);
    picture_->load(picture, picture);
    if (everyone_) everyone_->setActive(charaIds.empty());
    // The slots set the limit: with four slots and two characters, slots 0 and 1 are loaded and 2
    // and 3 hidden, while a fifth character would not be shown.
    for (size_t i = 0; i < girls_.size(); i++) {
        girls_[i]->object()->setActive(i < charaIds.size());
        if (i >= charaIds.size()) continue;
        const std::string girl = Singleton<Chara_BaseTableAccessor>::Instance()->getImage(charaIds[i]);
        girls_[i]->setup(texManager);
        girls_[i]->load(girl, girl);
    }
}

std::string pictureOf(base::Hash prjId) {
    const auto* line = CatalogTableAccessor::lineOf(prjId);
    // An id without a catalog line gives an empty name, not an error.
    return line ? line->icon : "";
}

}

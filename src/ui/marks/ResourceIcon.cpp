/*
 * Shows the icon that belongs to a catalog id. Gold, energy and gems are drawn with materials held
 * by the Body, while other items get the name of their icon from the table of their category and
 * load it as a texture. Handler turns a mode or an id into a Body made from its prefab, and
 * replaces that Body when another id is asked for. Its default from the template is applied at
 * creation, unless a reset came earlier.
 */
#include "ui/marks/ResourceIcon.h"
#include "app/Game.h"
#include "engine/drawing/Material.h"
#include "engine/widgets/Image.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "tables/avatar/Accessory_BaseTableAccessor.h"
#include "tables/avatar/Costume_BaseTableAccessor.h"
#include "tables/festa/Festa_PointTableAccessor.h"
#include "tables/festa/Festa_ResourceTableAccessor.h"
#include "tables/items/Analyze_CubeTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/items/Item_Exchange_ResourceTableAccessor.h"
#include "tables/items/Item_ExpirationTableAccessor.h"
#include "tables/items/Item_TicketTableAccessor.h"
#include "tables/items/PresentTableAccessor.h"
#include "ui/marks/HandlerBody.h"

namespace Common::ResourceIcon {

using Diagnostics::Error;

COMPONENT(Body)
COMPONENT(Handler)

void Body::fields(engine::Fields& f) {
    f("goldIconMat_", goldIconMat_);
    f("energyIconMat_", energyIconMat_);
    f("gemIconMat_", gemIconMat_);
    f("image_", image_);
}

template <class Table>
static Body::IconData iconIn(base::Hash id) {
    // isFound says that the category has a table of icons; the name from it may still be empty.
    return {true, false, std::string(Table().getResourceIcon(id))};
}

Body::IconData Body::getIconData(base::Hash id) {
    // The currencies are answered before the catalog is asked, so they need no line in it.
    if (id == Static::GoldCatId() || id == Static::EnergyCatId() || id == Static::GemCatId()) return {true, true, ""};
    const auto* line = CatalogTableAccessor::lineOf(id);
    if (!line) return {};
    using enum CatalogTableAccessor::Category;
    switch (line->category) {
    case ExResource: return iconIn<Item_Exchange_ResourceTableAccessor>(id);
    case Costume: return iconIn<Costume_BaseTableAccessor>(id);
    case Accessory: return iconIn<Accessory_BaseTableAccessor>(id);
    case Present: return iconIn<PresentTableAccessor>(id);
    case Cube: return iconIn<Analyze_CubeTableAccessor>(id);
    case ExpTicket: return iconIn<Item_ExpirationTableAccessor>(id);
    case Ticket: return iconIn<Item_TicketTableAccessor>(id);
    case FestaPt: return iconIn<Festa_PointTableAccessor>(id);
    case FestaRsc: return iconIn<Festa_ResourceTableAccessor>(id);
    default: return {};
    }
}

void Body::setup(base::Hash id) {
    catId_ = id;
    const IconData icon = getIconData(id);
    if (icon.isSpecial) {
        auto* image = image_ ? image_->get<engine::RawImage>() : nullptr;
        if (!image) return;
        // isSpecial holds for just three ids, so what is neither gold nor energy must be gems.
        image->setMaterial(id == Static::GoldCatId()     ? goldIconMat_
                           : id == Static::EnergyCatId() ? energyIconMat_
                                                         : gemIconMat_);
        image->setColour(engine::Colour::white());
        return;
    }
    // An id that is unknown, one of a category without icons and one with an empty name all end
    // here. catId_ is set already, so a Handler asked for the same id again keeps this Body and
    // does not retry.
    if (icon.iconName.empty()) return Error::warn("invalid catId : " + std::to_string(id.value));
    image_->setup(Game::TexManager());
    image_->load(icon.iconName, icon.iconName);
}

void Handler::DefaultVisMode::fields(engine::Fields& f) {
    f("mode", mode);
    f("itemId", itemId);
}

void Handler::fields(engine::Fields& f) {
    f("bodyPrefab_", bodyPrefab_);
    f("defaultVisMode_", defaultVisMode_);
}

void Handler::created() {
    // Works on a copy, because reset() clears the field.
    const DefaultVisMode first = defaultVisMode_;
    if (first.mode == Mode::Item)
        reset(base::hashName(first.itemId));
    else if (first.mode != Mode::Hidden)
        reset(first.mode);
}

void Handler::reset(Mode mode) {
    switch (mode) {
    case Mode::Gold: return reset(Static::GoldCatId());
    case Mode::Energy: return reset(Static::EnergyCatId());
    case Mode::Gem: return reset(Static::GemCatId());
    // Hidden and Item end here: neither names an id by itself. An item has to come through the
    // other reset().
    default: Error::warn("invalid mode");
    }
}

void Handler::reset(base::Hash id) {
    // The same id keeps its Body, so repeated calls neither rebuild it nor load the texture again.
    if (body_ && body_->CatId() == id) return;
    // Destroyed at once, so that the old icon and the new one never stand under the handler
    // together.
    if (body_) engine::destroyNow(body_->object());
    body_ = makeBody(*this, bodyPrefab_);
    if (body_) body_->setup(id);
    // Without this, a created() that runs after the call would replace the icon with the default.
    defaultVisMode_ = {};
}

}

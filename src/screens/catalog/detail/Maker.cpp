/*
 * Shows a company's name and icon from its table, or clears the name and hides the icon where the
 * id is 0 or has no row.
 */
#include "screens/catalog/detail/Maker.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "engine/Object.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "tables/characters/CompanyTableAccessor.h"
#include "ui/text/UITextEx.h"

namespace Common::DetailWin {

void showMaker(base::Hash company, ::UI::UITextEx& name, TexClusterForImage::ImageWithTexCluster& icon,
               TexClusterForImage::ManagerRoot* texMngr) {
    const auto table = Singleton<CompanyTableAccessor>::Instance();
    const bool isKnown = company != base::Hash() && table->containsKeyHash(company);
    name.setText(isKnown ? Configs::getMessageStr(table->getName(company)) : "");
    icon.object()->setActive(isKnown);
    if (!isKnown) return;
    // Set up once, before the first load, so that the same icon can be passed again for another
    // company.
    if (!icon.IsInitiaized()) icon.setup(texMngr);
    icon.load(table->getIcon(company), table->getIcon(company));
}

}

/*
 * Shows one accessory or costume with its name, text, icon and maker. Body::create opens the
 * window and passes the id to Body::setup, which looks up the catalog line and fills the widgets
 * from it. The line's category decides both the height and the table that is asked for the maker.
 */
#include "screens/catalog/detail/AcsCosDetailWin.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/detail/Maker.h"
#include "tables/avatar/Accessory_BaseTableAccessor.h"
#include "tables/avatar/Costume_BaseTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"

namespace Common::DetailWin::AcsCos {

COMPONENT(Body)

using base::Hash;
using Sub::UI::SimpleWindow::SimpleWindow;

void Body::fields(engine::Fields& f) {
    f("resizeRoot_", resizeRoot_);
    f("devName_", devName_);
    f("devIcon_", devIcon_);
    f("title_", title_);
    f("icon_", icon_);
    f("detail_", detail_);
    f("closeBtn_", closeBtn_);
    f("heightWhenAcs_", heightWhenAcs_);
    f("heightWhenCos_", heightWhenCos_);
}

void Body::create(engine::RectTransform* parent, TexClusterForImage::ManagerRoot* texMngr, Hash id,
                  std::function<void()> onClose) {
    // Here onClose is handed to close as its callback, while the close button in setup calls
    // onClose first and closes afterwards. Code in onClose can't count on the window being there,
    // or being gone.
    const auto goBack = [onClose](SimpleWindow* window) {
        window->close(false, [onClose](SimpleWindow*) {
            if (onClose) onClose();
        });
    };
    SimpleWindow::create<Body>(parent, "AcsCosDetailWindow",
                               {.size = engine::Vector2{680, 600},
                                .backButtonCallback = goBack,
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(texMngr, id, onClose); });
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, Hash id, std::function<void()> onClose) {
    // Wired before the lookup, so that the window can be closed even when the id is unknown.
    closeBtn_->onClick.add([this, onClose] {
        if (onClose) onClose();
        close(nullptr, false);
    });
    const CatalogTableAccessor::Line* line = CatalogTableAccessor::lineOf(id);
    // Without a catalog line the widgets keep what they held.
    if (!line) return;
    // Whatever isn't an accessory is treated as a costume, so callers should pass ids of these two
    // kinds only.
    const bool isAccessory = line->category == CatalogTableAccessor::Category::Accessory;
    resizeRoot_->setHeight(isAccessory ? heightWhenAcs_ : heightWhenCos_);
    title_->setText(Configs::getMessageStr(line->getName()));
    detail_->setText(Configs::getMessageStr(line->getDesc()));
    // The icon needs the texture manager before it can load.
    icon_->setup(texMngr);
    icon_->load(id);
    // Only the table that fits the kind is asked for the company.
    showMaker(Hash(isAccessory ? Singleton<Accessory_BaseTableAccessor>::Instance()->getCompany(id)
                               : Singleton<Costume_BaseTableAccessor>::Instance()->getCompany(id)),
              *devName_, *devIcon_, texMngr);
}

}

#pragma once
#include "ui/FullscreenWindow.h"

namespace TexClusterForImage {
class ManagerRoot;
}

namespace Common::ItemWin {

// All that the player owns beside characters and armaments.
class ItemWindow : public FullscreenWindow::BodyBaseT<ItemWindow, engine::Unit> {
public:
    static FullscreenWindow::RootFrame* create(TexClusterForImage::ManagerRoot* texMngr,
                                               std::function<void(ItemWindow*)> onClose = nullptr);
};

}

#pragma once
#include "ui/FullscreenWindow.h"

namespace TexClusterForImage {
class ManagerRoot;
}

// The window in which the player sets up the game.
namespace Common::OptionWin {

class Body : public FullscreenWindow::BodyBaseT<Body, engine::Unit> {
public:
    enum class Mode { All, Battle };
    using TexMngr = TexClusterForImage::ManagerRoot;
    using Action = std::function<void()>;

    static FullscreenWindow::RootFrame* show(TexMngr* texMngr, Action onClose) {
        return show(texMngr, std::move(onClose), Mode::All);
    }
    static FullscreenWindow::RootFrame* showFromBattle(TexMngr* texMngr, Action onClose) {
        return show(texMngr, std::move(onClose), Mode::Battle);
    }
    static FullscreenWindow::RootFrame* show(TexMngr* texMngr, Action onClose, Mode mode);
};

}

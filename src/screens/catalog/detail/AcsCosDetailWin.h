/*
 * Declares the body of the detail window for accessories and costumes; create is the way in, and
 * it calls setup once the body exists.
 */
#pragma once
#include "base/Hash.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UITextEx;
}

namespace Common::DetailWin::AcsCos {

// What an accessory or a costume is, and who made it.
class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    // onClose may be empty; it is tested before each call.
    static void create(engine::RectTransform* parent, TexClusterForImage::ManagerRoot* texMngr, base::Hash id,
                       std::function<void()> onClose);
    using BodyBase::setup;
    // Fills the window for one id and adds a listener to the close button, so call it once.
    void setup(TexClusterForImage::ManagerRoot* texMngr, base::Hash id, std::function<void()> onClose);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::RectTransform> resizeRoot_;
    engine::Ref<::UI::UITextEx> devName_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> devIcon_;
    engine::Ref<::UI::UITextEx> title_;
    engine::Ref<CatalogIcon::AutoHandler> icon_;
    engine::Ref<::UI::UITextEx> detail_;
    engine::Ref<::UI::UIButtonEx> closeBtn_;
    // Heights for resizeRoot_, one for each kind. The defaults equal the window height of 600 that
    // create asks for.
    float heightWhenAcs_ = 600, heightWhenCos_ = 600;
};

}

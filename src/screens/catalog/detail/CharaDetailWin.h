/*
 * Declares the body of the character window, which callers open through the static create calls;
 * these lead to setup on the new body. The layout has to supply each of the refs, because setup
 * uses them without a null check.
 */
#pragma once
#include "ui/windows/SimpleWindow.h"

namespace Common::CatalogName {
class Handler;
}
namespace Common::DetailWin::ScrollHolder {
class ScrollHolder;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UITextEx;
namespace NumericText {
class Root;
}
}
namespace UserData {
class Chara;
}

namespace Common::DetailWin::Chara {

using CharaPtr = std::shared_ptr<UserData::Chara>;

// All about a character: her figures, what she wears and what she can. Of the player's own also the points.
class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    static void create(engine::RectTransform* parent, CharaPtr chara, std::function<void()> onClose, bool isMine);
    static void create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent, CharaPtr chara,
                       bool isMine, std::function<void()> onClose);
    using BodyBase::setup;
    // Copies onClose into the button's listener, so the callback outlives this call.
    void setup(TexClusterForImage::ManagerRoot* texMngr, CharaPtr chara, bool isMine, std::function<void()> onClose);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<CatalogName::Handler> name_;
    engine::Ref<::UI::UITextEx> ruby_;
    // Both stay without a value unless the character is the player's own and the actress is in the
    // user's list.
    engine::Ref<::UI::NumericText::Root> actressPts_, trustPts_;
    engine::Ref<ScrollHolder::ScrollHolder> holder_;
    engine::Ref<::UI::UIButtonEx> closeBtn_;
};

}

/*
 * Declares a window for one project, named by its id, with a picture, texts and a close button
 * that are bound through fields.
 */
#pragma once
#include "base/Hash.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::Arbeit::PlaceView {
class Body;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UITextEx;
}

namespace Common::DetailWin::Arbeit::Project {

// What a project is about, and how far its tasks have brought it.
class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    static void create(TexClusterForImage::ManagerRoot* texManager, engine::RectTransform* parent, base::Hash prjId);
    using BodyBase::setup;
    // Needs the using above, as a setup of this name would otherwise hide those of BodyBase.
    void setup(TexClusterForImage::ManagerRoot* texManager, base::Hash prjId);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Common::Arbeit::PlaceView::Body> place_;
    engine::Ref<::UI::UITextEx> name_, sdesc_, desc_, score_;
    engine::Ref<::UI::UIButtonEx> closeBtn_;
};

}

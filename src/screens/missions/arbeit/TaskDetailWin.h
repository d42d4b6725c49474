/*
 * Declares the window that shows one task of the list with its characters; create opens it and
 * hands a TaskInfo to setup.
 */
#pragma once
#include "ui/windows/SimpleWindow.h"

namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UITextEx;
}
namespace Common::Arbeit::PlaceView {
class Body;
}
namespace Common::Arbeit::Window::SubPages::TaskList::TaskHolder {
// A forward declaration suffices, as it is used here by reference only.
struct ElemInfo;
}

namespace Common::Arbeit::Window::TaskDetailWin {

// What a task asks for, and what its characters say of it.
class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using TaskInfo = SubPages::TaskList::TaskHolder::ElemInfo;
    static void create(TexClusterForImage::ManagerRoot* texManager, engine::RectTransform* parent,
                       const TaskInfo& task);
    using BodyBase::setup;
    // Fills the window from the task as it is now; later changes aren't followed.
    void setup(TexClusterForImage::ManagerRoot* texManager, const TaskInfo& task);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<PlaceView::Body> place_;
    engine::Ref<::UI::UITextEx> name_, desc_, aptitude_, actress_, hand_;
    engine::Ref<engine::Object> nobody_; // nobody is to go yet
    engine::Ref<::UI::UIButtonEx> closeBtn_;
};

}

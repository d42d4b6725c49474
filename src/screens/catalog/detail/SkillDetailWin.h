#pragma once
#include "base/Hash.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::DetailWin::ScrollHolder {
class ScrollHolder;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UserData {
class Chara;
}

namespace Common::DetailWin::Skill {

// All that a character can, and another special skill for her. The server learns of that when the window goes.
class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using CharaPtr = std::shared_ptr<UserData::Chara>;
    using OnClose = std::function<void(bool isChanged)>;
    static void create(engine::RectTransform* parent, CharaPtr chara, OnClose onClose);
    static void create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent, CharaPtr chara,
                       OnClose onClose);
    using BodyBase::setup;
    void setup(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent, CharaPtr chara,
               OnClose onClose);
    void rebuildHolder();
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    void send() const;

    engine::Ref<ScrollHolder::ScrollHolder> holder_;
    engine::Ref<::UI::UIButtonEx> closeBtn_;
    OnClose onClose_;
    engine::Ref<engine::RectTransform> parentTrans_;
    CharaPtr data_;
    base::Hash spSkl_; // as it was at first
};

}

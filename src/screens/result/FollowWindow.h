/*
 * A window body with two ways out, following or not, which both end in leave(). create() is the
 * entrance: it passes the data on to setup() and, if a character was lent, to show(). The name is
 * kept because the result window needs it after the server's answer.
 */
#pragma once
#include "ui/windows/SimpleWindow.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace UI {
class UITextEx;
}
namespace UserData {
class Chara;
}

namespace Pages::Frame::StageResult::SubPages::Reward {

// Offers to follow the player whose character has helped.
class FollowWindow : public Sub::UI::SimpleWindow::BodyBase {
public:
    using SimpleWindow = Sub::UI::SimpleWindow::SimpleWindow;
    using CloseCallback = std::function<void(SimpleWindow*)>;
    // Compared directly with the status in the server's answer, so the numbers are fixed by that
    // and can't be reordered.
    enum FollowResult { Success = 1, MyOverFlow = 2, OtherOverFlow = 3 };

    static SimpleWindow* create(CloseCallback closeCallback, uint32_t supporterId, const std::string& supporterName,
                                std::shared_ptr<UserData::Chara> lent = nullptr);

    using BodyBase::setup;
    void setup(uint32_t supporterId, const std::string& supporterName, CloseCallback closeCallback);
    void show(const UserData::Chara& lent); // in place of anybody
    void fields(engine::Fields& f) override;

private:
    void follow();
    void refuse(const char* reason);
    void leave();

    engine::Ref<::UI::UIButtonEx> closeButton_;
    engine::Ref<::UI::UITextEx> title_, name_;
    engine::Ref<::UI::UIButtonEx> followButton_;
    engine::Ref<Common::CatalogIcon::AutoHandler> icon_;
    engine::Ref<engine::Object> anybody_;
    // May be empty; leave() checks before it calls.
    CloseCallback closeCallback_;
    uint32_t supporterId_ = 0;
    std::string supporterName_;
};

}

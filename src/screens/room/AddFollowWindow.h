#pragma once
#include "screens/room/FollowList.h"
#include "ui/covers/LoadingMark.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::UI {
class InputBox;
}

namespace Common::FollowWin {

// Players whom the player could follow: some that the server names, and those of a name.
class AddFollowWindow : public Sub::UI::SimpleWindow::BodyBase {
public:
    static void create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent,
                       std::function<void()> closeAction); // not for the back key
    void fields(engine::Fields& f) override;

private:
    static constexpr float WAIT_MIN_SEC_LOADING = 1;

    using BodyBase::setup;
    void setup(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* detailParent,
               std::function<void()> closeAction);
    void resetRecommendUser();
    void resetSearchUser(const std::string& name);
    template <class Answer>
    void fill(const engine::Stream<Answer>& call);

    engine::Ref<ScrollHolder> holder_;
    engine::Ref<::UI::UIButtonEx> searchBtn_, changeInfoBtn_, closeBtn_;
    LoadingMarkPtr iconHandle_; // while the server is asked
};

// Asks whom to look for.
class NameSearchWindow : public Sub::UI::SimpleWindow::BodyBase {
public:
    using Submit = std::function<void(const std::string& name)>;
    static void create(engine::RectTransform* parent, const std::string& name, Submit submit);
    void fields(engine::Fields& f) override;

private:
    using BodyBase::setup;
    void setup(const std::string& name, const Submit& submit);

    engine::Ref<UI::InputBox> entry_;
    engine::Ref<::UI::UIButtonEx> submitBtn_, cancelBtn_;
};

}

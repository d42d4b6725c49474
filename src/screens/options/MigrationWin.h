/*
 * Declares the migration window and the statuses with which the server can refuse a number. create
 * is the way in; after that the window changes its own mode as the answers come.
 */
#pragma once
#include "ui/windows/SimpleWindow.h"

namespace Common::UI {
class InputBox;
}
namespace UI {
class UITextEx;
}

// The number with which the account goes to another device. An account without one gets it for a password.
namespace Common::MigrationWin {

struct CreateMigrationStatus {
    // The underlying type is fixed, so casting any status the server sends is well defined, even
    // one without a name here.
    enum class State : int64_t {
        Success = 0,
        InvalidStr = -1,
        FailedPassWordCheck = -2,
        PassWordIsShorter = -3,
        PassWordIsLonger = -4,
        PassWordIsEasy = -5,
        IssueWaitInterval = -10,
        InternalError = -100
    };
    static void openErrorWin(int64_t status, std::function<void()> onClose, engine::RectTransform* parent);
};

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    enum class Mode { Hidden, Show, Issue };

    // onClose may be empty. Without a parent the window goes to the root of the frame pages.
    static void create(std::function<void()> onClose, engine::RectTransform* parent = nullptr);

    void fields(engine::Fields& f) override;

private:
    struct ModeChange { // what is seen in one mode only
        Mode mode{};
        engine::Ref<engine::Object> obj;
        void fields(engine::Fields& f);
    };
    using BodyBase::setup;
    void setup(std::function<void()> onClose, engine::RectTransform* parent);
    void setupByMode(Mode mode);
    void onIssue();
    // Leads to Show on status 0 and calls onRefused on any other. Defined in the source file, so
    // it can be used only there.
    template <class Answer>
    void ask(const engine::Stream<Answer>& call, std::function<void(const Answer& answer)> onRefused);
    template <class Result>
    void updateShowParam(const Result& result);

    engine::Ref<::UI::UITextEx> migrationCode_, expire_, available_;
    engine::Ref<UI::InputBox> passEntry_, confEntry_;
    engine::Ref<::UI::UIButtonEx> closeBtn_, submitBtn_;
    std::vector<ModeChange> modeChangeObj_;
    // Where the error dialogs are opened; set first thing in setup.
    engine::Ref<engine::RectTransform> dialogRoot_;
    engine::Serial apiDisp_;
};
// The numbers have to follow the order of the enumerators in Mode.
ENUM_NAMES(Body::Mode, {"Hidden", 0}, {"Show", 1}, {"Issue", 2})

}

#pragma once
#include "boot/ResourcesSimpleWindow.h"
#include "platform/CloudSaveData.h"

namespace Common {
class LoadingMark;
}
namespace engine {
class Button;
}
namespace UI {
class UITextEx;
}

namespace Title {

// Takes over another account, by number or from the platform's saved game, or leads to the support.
class AccountMenuWindow : public ResourcesSimpleWindow::BodyBase {
public:
    using Action = std::function<void()>;
    using ShowTerms = std::function<void(Action agree, Action cancel)>;

    // `closeAction` when the player is back at the title, `migrateAction` when there is another account.
    static void create(engine::RectTransform* parent, Action closeAction, Action migrateAction, ShowTerms showTerms);
    using BodyBase::setup;
    void setup(engine::RectTransform* parent, Action closeAction, Action migrateAction, ShowTerms showTerms);
    void platformAccountProcess();

    void fields(engine::Fields& f) override;

private:
    using LoadingMarkPtr = std::shared_ptr<Common::LoadingMark>;
    void warn(const std::string& text);
    void takeResult(Common::Network::CloudSaveData::LoadResult result, LoadingMarkPtr connecting);
    void takeOver(LoadingMarkPtr connecting);

    engine::Ref<engine::RectTransform> rectRoot_;
    engine::Ref<engine::Button> mirelAccountBtn_, platformAccountBtn_, inquiryBtn_, closeBtn_;
    engine::Ref<UI::UITextEx> platformBtnLbl_;

    engine::Ref<engine::RectTransform> parent_;
    Action closeCallback_, migrateCallback_;
    std::string loginfailed_, success_, failedInvalid_, failedNoData_, failedOther_, connectError_, dialogTitleWarn_,
        dialogTitleCheck_;
};

// Logs in with credentials that have just been stored: those of the session before, and their copy outside the
// preferences, no longer count.
engine::Stream<bool> loginAsNewAccount();

}

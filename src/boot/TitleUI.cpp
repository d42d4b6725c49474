#include "boot/TitleUI.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "app/OptionParameters.h"
#include "app/SessionKeeper.h"
#include "base/Format.h"
#include "boot/AccountMenuWindow.h"
#include "boot/Install.h"
#include "boot/ResourcesSimpleDialog.h"
#include "boot/ResourcesSound.h"
#include "boot/TermsWindow.h"
#include "core/time/TimerStatics.h"
#include "engine/machine/Device.h"
#include "engine/widgets/Image.h"
#include "platform/LinkOpener.h"
#include "platform/Native.h"
#include "tables/PregameDefinesTableAccessor.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/covers/LoadingMark.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/UITextEx.h"

namespace Title {

using engine::Ref;

COMPONENT(TitleUI)

static constexpr float blinkDelay_g = 1.2f; // seconds after the start

static std::string message(const char* id) { return ResourcesSimpleDialog::getMessageStr(id); }

void TitleUI::fields(engine::Fields& f) {
    f("bgParent_", bgParent_);
    f("verShadowLbl_", verShadowLbl_);
    f("verLbl_", verLbl_);
    f("nextArea_", nextArea_);
    f("indicator_", indicator_);
    f("indicatorGo_", indicatorGo_);
    f("cacheClearBtn_", cacheClearBtn_);
    f("accountBtn_", accountBtn_);
    f("inquiryBtn_", inquiryBtn_);
    f("dialogRoot_", dialogRoot_);
    f("curtain_", curtain_);
    f("sysBtnListener_", sysBtnListener_);
}

void TitleUI::setup(Action toNext) {
    std::string version = AppInfo::Version();
    std::erase_if(version, [](char c) { return c == '\r' || c == '\n'; });
    for (auto& label : {verLbl_, verShadowLbl_}) label->setText(base::format("VER.{0}", version));
    toNext_ = std::move(toNext);

    curtainFader_ = std::make_unique<Sub::UI::FaderBase>([this](bool isOn) { curtain_->setAlpha(isOn ? 1 : 0); },
                                                         [this](float rate, bool) { curtain_->setAlpha(1 - rate); },
                                                         [this](float rate, bool) { curtain_->setAlpha(rate); },
                                                         nullptr, [this] { curtain_->setAlpha(1); });
    using Param = Sub::ActionRepeater::Param;
    repeater_ = std::make_unique<Sub::ActionRepeater>(
        CYCLE, std::vector{Param(1.0f, [this](float rate) { indicator_->setAlpha(rate); }),
                           Param(0.6f, [this](float rate) { indicator_->setAlpha(1 - rate); }),
                           Param(0.3f, [this](float) { indicator_->setAlpha(0); })});
    repeater_->update(1.0f); // fully shown

    const bool isMigratable = ServiceLocator<Config::SessionKeeper>::Instance()->IsMigratable;
    if (!isMigratable) accountBtn_->object()->setActive(false);
    inquiryBtn_->object()->setActive(!isMigratable);
}

void TitleUI::start() {
    isStart_ = true;
    indicatorGo_->setActive(true);
    closeCache_ = [self = Ref<TitleUI>(this)] {
        if (self) {
            self->curtainFader_->setVisible(false);
            self->repeater_->addCycle(CYCLE);
        }
        return true;
    };
    cacheClearBtn_->onClick.add([this] { askCacheClear(); });
    accountBtn_->onClick.add([this] { openAccountMenu(); });
    inquiryBtn_->onClick.add([this] { askInquiry(); });
}

void TitleUI::end() {
    for (auto& button : {cacheClearBtn_, accountBtn_, inquiryBtn_}) button->onClick.removeAll();
    isStart_ = false;
}

void TitleUI::eachUpdate() {
    if (!isStart_) return;
    input_.update(nextArea_->IsPointerInside());
    const bool isTapped = input_.IsLastTapped && input_.LastTappedParam.isShortTap;
    if ((isTapped || InputSystem::SystemButtonListener::isNextKeyTapped(*nextArea_->object())) && toNext_) toNext_();
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    curtainFader_->update(dt);
    if (deltaTime_ <= blinkDelay_g)
        deltaTime_ += dt;
    else
        repeater_->update(dt);
    if (sysBtnListener_->IsEscapeKeyTapped(false)) Native::applicationQuit();
}

// --- the background

void TitleUI::setBG(engine::Object* backgroundTemplate) {
    if (bgTrans_) engine::destroy(bgTrans_->object());
    bgTrans_ = nullptr;
    if (!backgroundTemplate) return createDummy();
    auto* background = engine::instantiate(backgroundTemplate, bgParent_);
    bgTrans_ = background->rect();
    if (bgTrans_) return;
    engine::destroy(background);
    createDummy();
}

void TitleUI::createDummy() {
    auto* object = engine::Object::createRect("failed", bgParent_);
    bgTrans_ = object->rect();
    bgTrans_->stretch();
    object->add<engine::Image>()->setColour({0.5f, 0.5f, 0.5f, 1});
}

// --- dialogs

void TitleUI::dim() {
    curtainFader_->setVisible(true);
    repeater_->addCycle(-CYCLE);
}

void TitleUI::processTerms(Action agree, Action cancel) {
    dim();
    TermsWindow::create(dialogRoot_, [=, close = closeCache_](bool isAgreed) {
        if (isAgreed) {
            if (agree) agree();
            return;
        }
        if (cancel) cancel();
        close();
    });
}

void TitleUI::askNewAccount(Action begin) {
    dim();
    auto close = [this](Dialog*) { return closeCache_(); };
    ResourcesSimpleDialog::createYesNo(
        dialogRoot_, message("PREGAME_DIALOG_TITLE_WARNING"), message("TITLE_ACCOUNT_REFUSED"), false,
        [this, begin](Dialog*) {
            closeCache_();
            begin();
            return true;
        },
        close, close);
}

void TitleUI::createNotificationWarning(Action next) {
    auto ok = [=, root = dialogRoot_](Dialog*) {
        engine::timer(0.5).bindTo(root->object()).subscribe([next](int64_t) { next(); });
        return true;
    };
    ResourcesSimpleDialog::createOk(dialogRoot_, message("PREGAME_DIALOG_TITLE_WARNING"),
                                    message("TITLE_NOTIFICATION_WARNING_ANDROID"), false, ok, ok);
}

void TitleUI::askCacheClear() {
    dim();
    ResourcesSound::playSe("positive");
    ResourcesSimpleDialog::createYesNo(
        dialogRoot_, message("TITLE_CACHE_CLEAR_TITLE"), message("TITLE_CACHE_CLEAR_DESC"), false,
        [this](Dialog*) { return clearCache(), true; }, [this](Dialog*) { return askOptionClear(), true; },
        [this](Dialog*) { return closeCache_(); });
}

void TitleUI::clearCache() {
    auto loading = Common::showLoading(Common::LoadingEffect::Type::Loading);
    auto isCleared = [=, this](int64_t) {
        loading->end();
        auto ok = [this](Dialog*) { return askOptionClear(), true; };
        ResourcesSimpleDialog::createOk(dialogRoot_, message("PREGAME_DIALOG_TITLE_CHECK"),
                                        message("TITLE_CACHE_CLEAR_CONFIRM"), false, ok, ok);
    };
    Install::uninstallAsync().bindTo(this).subscribe(
        [=, this](engine::Unit) { engine::timer(0.5).bindTo(this).subscribe(isCleared); },
        [=, this](std::exception_ptr) {
            loading->end();
            closeCache_();
        });
}

void TitleUI::askOptionClear() {
    auto clear = [this](Dialog*) {
        Config::OptionParameters::deleteAll();
        auto ok = [this](Dialog*) { return closeCache_(); };
        ResourcesSimpleDialog::createOk(dialogRoot_, message("PREGAME_DIALOG_TITLE_CHECK"),
                                        message("TITLE_OPTION_CLEAR_CONFIRM"), false, ok, ok);
        return true;
    };
    auto close = [this](Dialog*) { return closeCache_(); };
    ResourcesSimpleDialog::createYesNo(dialogRoot_, message("TITLE_OPTION_CLEAR_TITLE"),
                                       message("TITLE_OPTION_CLEAR_DESC"), false, clear, close, close);
}

void TitleUI::openAccountMenu() {
    dim();
    ResourcesSound::playSe("positive");
    AccountMenuWindow::create(
        dialogRoot_, closeCache_, [this] { accountBtn_->object()->setActive(false); },
        [this](Action agree, Action cancel) { processTerms(std::move(agree), std::move(cancel)); });
}

void TitleUI::askInquiry() {
    ResourcesSound::playSe("positive");
    ResourcesSimpleDialog::createYesNo(
        dialogRoot_, message("PREGAME_DIALOG_TITLE_WARNING"), message("TITLE_MIGRATE_INQUIRY_RUN_MAILER"), false,
        [this](Dialog*) { return runInquiryMailer(), true; }, [this](Dialog*) { return closeCache_(); }, nullptr);
}

void TitleUI::runInquiryMailer() const {
    LinkOpener::writeMail(
        PregameDefinesTableAccessor().getString("inquiry_url").value_or(""),
        base::format(message("TITLE_INQUIRY_NORMAL_MAIL_SUBJECT"), Configs::UserId()),
        base::format(message("TITLE_INQUIRY_NORMAL_MAIL_BODY"), AppInfo::VersionNumber(), engine::device().model));
}

}

#include "boot/VersionupWindow.h"
#include "app/AccountHolder.h"
#include "boot/ResourcesSimpleDialog.h"
#include "core/Singleton.h"
#include "engine/widgets/Button.h"
#include "platform/Native.h"
#include "ui/text/UITextEx.h"

namespace Title {

COMPONENT(VersionupWindow)

void VersionupWindow::fields(engine::Fields& f) {
    f("storeBtn_", storeBtn_);
    f("cancelBtn_", cancelBtn_);
    f("msgLbl_", msgLbl_);
}

void VersionupWindow::create(engine::RectTransform* parent, const char* messageId, Action cancelCallback,
                             Action toStoreCallback, bool isEnableCancel) {
    ResourcesSimpleWindow::create(parent, "jp/title/VersionupWindow", {}, nullptr, false, false, [=](BodyBase* body) {
        static_cast<VersionupWindow*>(body)->setup(cancelCallback, toStoreCallback,
                                                   ResourcesSimpleDialog::getMessageStr(messageId), isEnableCancel);
    });
}

void VersionupWindow::createRecommend(engine::RectTransform* parent, Action cancelCallback, Action toStoreCallback) {
    create(parent, "VERSIONUP_DESC", std::move(cancelCallback), std::move(toStoreCallback), true);
}
void VersionupWindow::createForce(engine::RectTransform* parent, Action toStoreCallback) {
    create(parent, "VERSIONUP_FORCE_DESC", nullptr, std::move(toStoreCallback), false);
}
void VersionupWindow::createMultiDeviceForce(engine::RectTransform* parent, Action toStoreCallback) {
    create(parent, "VERSIONUP_MULTI_DEVICE_DESC", nullptr, std::move(toStoreCallback), false);
}

void VersionupWindow::setup(Action cancelCallback, Action toStoreCallback, const std::string& msg,
                            bool isEnableCancel) {
    msgLbl_->setText(msg);
    storeBtn_->onClick.add([this, toStoreCallback] {
        auto account = Singleton<Config::AccountHolder>::Instance();
        if (account->HashAccount) account->save();
        Native::launchMyselfMarket();
        if (toStoreCallback) toStoreCallback();
        close(nullptr, true);
    });
    if (isEnableCancel) {
        cancelBtn_->onClick.add([this, cancelCallback] {
            if (cancelCallback) cancelCallback();
            close(nullptr, true);
        });
        return;
    }
    cancelBtn_->object()->setActive(false);
    engine::RectTransform& store = *storeBtn_->object()->rect();
    store.setAnchoredPosition({0, store.anchoredPosition().y});
}

}

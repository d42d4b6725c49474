#pragma once
#include "boot/ResourcesSimpleWindow.h"

namespace engine {
class Button;
}
namespace UI {
class UITextEx;
}

namespace Title {

// Sends the player to the store: for a newer client, if wanted or by force, or because the account is in use on another
// device. Its opener decides what comes after it.
class VersionupWindow : public ResourcesSimpleWindow::BodyBase {
public:
    using Action = std::function<void()>;
    static void createRecommend(engine::RectTransform* parent, Action cancelCallback, Action toStoreCallback);
    static void createForce(engine::RectTransform* parent, Action toStoreCallback);
    static void createMultiDeviceForce(engine::RectTransform* parent, Action toStoreCallback);
    using BodyBase::setup;
    void setup(Action cancelCallback, Action toStoreCallback, const std::string& msg, bool isEnableCancel);

    void fields(engine::Fields& f) override;

private:
    static void create(engine::RectTransform* parent, const char* messageId, Action cancelCallback,
                       Action toStoreCallback, bool isEnableCancel);

    engine::Ref<engine::Button> storeBtn_, cancelBtn_;
    engine::Ref<UI::UITextEx> msgLbl_;
};

}

/*
 * Declares the body of the maintenance notice: a static create() that opens it, and a setup() that
 * fills it once its template has loaded.
 */
#pragma once
#include "base/DateTime.h"
#include "boot/ResourcesSimpleWindow.h"

namespace engine {
class Button;
}
namespace UI {
class UITextEx;
}

namespace Title {

// Tells from when to when the whole service is under maintenance, in Japan time.
class MaintenanceWindow : public ResourcesSimpleWindow::BodyBase {
public:
    static void create(engine::RectTransform* parent, std::function<void()> closeCallback, int64_t startUnixTime,
                       int64_t endUnixTime, const std::string& addMsg);
    using BodyBase::setup;
    // Needs BodyBase::setup(window) to have run, since the close button closes through that
    // window.
    void setup(std::function<void()> closeCallback, int64_t startUnixTime, int64_t endUnixTime, std::string addMsg);
    static base::DateTime convertTime(int64_t unixTime);

    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Button> closeBtn_;
    engine::Ref<UI::UITextEx> termLbl_, addMsgLbl_;
};

}

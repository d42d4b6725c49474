/*
 * Fills a loaded window body with the maintenance term, an extra message and a close button.
 * create() hands times and text to ResourcesSimpleWindow, which loads the body template and then
 * runs setup() on it. setup() turns both Unix times into Japan time, writes the labels, makes room
 * for the message and wires the button.
 */
#include "boot/MaintenanceWindow.h"
#include "base/Format.h"
#include "boot/ResourcesSimpleDialog.h"
#include "core/time/TimerStatics.h"
#include "engine/widgets/Button.h"
#include "ui/text/UITextEx.h"

namespace Title {

COMPONENT(MaintenanceWindow)

void MaintenanceWindow::fields(engine::Fields& f) {
    f("closeBtn_", closeBtn_);
    f("termLbl_", termLbl_);
    f("addMsgLbl_", addMsgLbl_);
}

base::DateTime MaintenanceWindow::convertTime(int64_t unixTime) { return Timer::Statics::uts2JPTime(unixTime); }

void MaintenanceWindow::create(engine::RectTransform* parent, std::function<void()> closeCallback,
                               int64_t startUnixTime, int64_t endUnixTime, const std::string& addMsg) {
    // Without a back callback the back key and a tap beside the window do nothing. The arguments
    // are copied, as the body may load frames later.
    ResourcesSimpleWindow::create(parent, "jp/title/MaintenanceWindow", {}, nullptr, false, false, [=](BodyBase* body) {
        static_cast<MaintenanceWindow*>(body)->setup(closeCallback, startUnixTime, endUnixTime, addMsg);
    });
}

void MaintenanceWindow::setup(std::function<void()> closeCallback, int64_t startUnixTime, int64_t endUnixTime,
                              std::string addMsg) {
    auto clock = [](const base::DateTime& at) { return base::format("{0}:{1}", at.hour(), at.minute()); };
    const auto start = convertTime(startUnixTime), end = convertTime(endUnixTime);
    // {0} to {2} take the start date, {3} its clock, {4} to {6} the end date and {7} its clock.
    termLbl_->setText(base::format(ResourcesSimpleDialog::getMessageStr("MAINTENANCE_TERM"), start.year(),
                                   start.month(), start.day(), clock(start), end.year(), end.month(), end.day(),
                                   clock(end)));

    const float height = addMsgLbl_->calcPreferredSize(addMsg).y;
    addMsgLbl_->setText(addMsg);
    // Grows by the height of the extra text, so 600 with a text of 48 becomes 648; a second run
    // would add it again.
    rectTransform()->setHeight(rectTransform()->size().y + height);
    closeWith(*closeBtn_, std::move(closeCallback));
    confirmBy(closeBtn_);
}

}

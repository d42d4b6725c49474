/*
 * Shows a window in which the player picks one of three download sizes, and hands the pick to the
 * callback. create loads the window's resource, and once its body is there setup wires the buttons
 * and writes the labels. Each button gives its own number, and the sizes are matched to the labels
 * by position.
 */
#include "boot/InstallSelectDialog.h"
#include "base/Format.h"
#include "boot/ResourcesSound.h"
#include "core/Singleton.h"
#include "tables/PregameMessageTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"
#include <cmath>

COMPONENT(InstallSelectDialog)

using Title::ResourcesSimpleWindow;

static std::string messageOf(const char* key) {
    return Singleton<PregameMessageTableAccessor>::Instance()->getMessage(key);
}

void InstallSelectDialog::fields(engine::Fields& f) {
    f("minBtn_", minBtn_);
    f("middleBtn_", middleBtn_);
    f("maxBtn_", maxBtn_);
    f("closeBtn_", closeBtn_);
    f("minText_", minText_);
    f("middleText_", middleText_);
    f("maxText_", maxText_);
}

std::function<void()> InstallSelectDialog::create(engine::RectTransform* parent, const Sizes& sizes,
                                                  Callback callback) {
    engine::Ref<engine::RectTransform> place = parent;
    auto onLoaded = [=](BodyBase* body) { dynamic_cast<InstallSelectDialog*>(body)->setup(place, callback, sizes); };
    auto onBack = [](ResourcesSimpleWindow*) {}; // takes the back key, and does nothing with it
    engine::Ref<ResourcesSimpleWindow> window =
        ResourcesSimpleWindow::create(parent, "jp/Install/InstallSelectDialog", {}, onBack, false, false, onLoaded);
    // The window may be gone by the time the caller uses this, hence the test.
    return [window] {
        if (window) window->close(false, nullptr, true);
    };
}

double InstallSelectDialog::toRoundUp(double value, int digits) {
    // With 3 digits the scale is 1000: 1.2341 becomes 1234.1, then 1235, then 1.235. Negative
    // values go down, so -1.2341 gives -1.235.
    const double scale = std::pow(10., digits);
    return (value > 0 ? std::ceil(value * scale) : std::floor(value * scale)) / scale;
}

std::string InstallSelectDialog::getSizeText(int64_t bytes) {
    const double megabytes = double(bytes) / (1 << 20);
    // From 1024 MB on the size is given in GB: 1,610,612,736 bytes are 1536 MB and so 1.5 GB.
    // Below that it is whole megabytes, rounded up, so a single byte counts as 1 MB.
    if (megabytes >= 1024) return base::format(messageOf("INSTALL_DIALOG_GB_SIZE"), toRoundUp(megabytes / 1024, 3));
    return base::format(messageOf("INSTALL_DIALOG_MB_SIZE"), std::ceil(megabytes));
}

void InstallSelectDialog::setup(engine::RectTransform*, const Callback& callback, const Sizes& sizes) {
    auto wire = [=, this](UI::UIButtonEx& button, int answer) {
        button.onClick.add([=, this] {
            Title::ResourcesSound::playSe(answer < 0 ? "negative" : "positive");
            close(nullptr, false);
            if (callback) callback(answer);
        });
    };
    wire(*minBtn_, 0);
    wire(*middleBtn_, 1);
    wire(*maxBtn_, 2);
    wire(*closeBtn_, -1);

    auto label = [&](UI::UITextEx& text, const char* key, size_t index) {
        // A list shorter than three leaves the label without a size instead of reading past its
        // end.
        text.setText(messageOf(key) + " " + (index < sizes.size() ? getSizeText(sizes[index]) : ""));
    };
    label(*minText_, "INSTALL_DIALOG_MIN_LABEL", 0);
    label(*middleText_, "INSTALL_DIALOG_MID_LABEL", 1);
    label(*maxText_, "INSTALL_DIALOG_MAX_LABEL", 2);
}

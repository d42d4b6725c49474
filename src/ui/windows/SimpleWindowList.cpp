/*
 * Opens queued windows one at a time and calls the finish callback once the queue has run dry.
 */
#include "ui/windows/SimpleWindowList.h"
#include "ui/windows/SimpleWindow.h"

namespace Sub::UI::SimpleWindow {

void SimpleWindowList::finish() {
    // Emptied before the call, so the callback fires once and may set a new one.
    if (auto callback = std::exchange(callback_, nullptr)) callback();
}

void SimpleWindowList::closeWindow() {
    if (const auto window = std::exchange(window_, nullptr)) window->close();
}

void SimpleWindowList::update() {
    if (!isPlaying_ || window_) return;
    if (list_.empty()) {
        isPlaying_ = false;
        return finish();
    }
    // Taken out before the call, so an opener can add to the list.
    const Opener opener = std::move(list_.front());
    list_.pop_front();
    if (opener) window_ = opener();
}

void SimpleWindowList::forceClose(bool doCallback) {
    isPlaying_ = false;
    closeWindow();
    if (doCallback) finish();
}

void SimpleWindowList::forceClear() {
    if (isPlaying_) return;
    closeWindow();
    list_.clear();
}

void SimpleWindowList::Dispose() {
    isPlaying_ = false;
    list_.clear();
    forceClose();
}

}

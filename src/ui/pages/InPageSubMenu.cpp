/*
 * Runs the background of a menu and remembers which body is the current one. setupCore has to come
 * first: showCore and hide stop with an error until it has run.
 */
#include "ui/pages/InPageSubMenu.h"
#include "core/Diagnostics.h"
#include "ui/motion/ImageVisibleScaleFader.h"

namespace Common::PageLayout::InPageSubMenu {

using Diagnostics::Error;

void RootBase::fields(engine::Fields& f) { f("bgFader_", bgFader_); }

void RootBase::setupCore() {
    if (isInitialized_) return Error::stop("");
    isInitialized_ = true;
    for (BodyBase* body : Bodies()) body->hide(true, true);
    bgFader_->FadeInTimeLength(0.15f);
    bgFader_->FadeOutTimeLength(0.15f);
    bgFader_->FadeInSrcScale(0.5f);
    bgFader_->FadeOutDstScale(0.75f);
    bgFader_->setVisible(false, true);
    Visible = false;
}

void RootBase::showCore(BodyBase* newBody, bool isImmediate) {
    if (!isInitialized_) return Error::stop("");
    // The old body goes at once, without its fade, so it doesn't overlap the new one. Showing the
    // current body again leaves it alone.
    if (currentBody_ && currentBody_ != newBody) currentBody_->hide(true, true);
    currentBody_ = newBody;
    bgFader_->setVisible(true, isImmediate);
}

void RootBase::hide(bool isImmediate) {
    if (!isInitialized_) return Error::stop("");
    bgFader_->setVisible(false, isImmediate);
}

// Background and body fade separately, so both must have ended; before any body was shown the
// background decides alone.
bool RootBase::IsCompletelyHidden() const {
    return bgFader_->IsCompletelyHidden() &&
           (!currentBody_ || currentBody_->CurrentFadingState() == FadeIORootBase::FadingState::Hidden);
}

}

/*
 * Opens a small window in which the player types a name or a comment. Both ways of opening it end
 * in one setup, which picks the texts, the length limit and the font size by mode and wires the
 * two buttons. After that the update gives the field the focus once and keeps submit pressable
 * only while something is typed. The typed text goes back to the caller by way of the window's
 * close, which carries the submit action along.
 */
#include "screens/home/profile/TextEntry.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "base/Text.h"
#include "core/Singleton.h"
#include "engine/widgets/InputField.h"
#include "tables/DefinesTableAccessor.h"
#include "ui/controls/InputBox.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::HomeTop::CfgMenu::TextEntry {

COMPONENT(Body)

using Sub::UI::SimpleWindow::SimpleWindow, Sub::UI::SimpleWindow::WindowOptions;

void Body::fields(engine::Fields& f) {
    f("title_", title_);
    f("entry_", entry_);
    f("previewText_", previewText_);
    f("submitBtn_", submitBtn_);
    f("cancelBtn_", cancelBtn_);
    f("window_", window_);
    f("caution_", caution_);
    f("nameFontSize_", nameFontSize_);
    f("CommentFontSize_", CommentFontSize_);
}

bool Body::isBlank(const std::string& text) {
    // An empty text counts as blank too, since all_of holds for an empty range. The first test
    // takes tabs and line breaks along with the space. In UTF-16 the other two blanks are single
    // units that can be compared, while in UTF-8 they take several bytes.
    return std::ranges::all_of(base::toUtf16(text),
                               [](char16_t c) { return c <= u' ' || c == u'\u00a0' || c == u'\u3000'; });
}

static WindowOptions options(SimpleWindow::Callback onBack) {
    return {.size = engine::Vector2(678, 320),
            .backButtonCallback = std::move(onBack),
            .showCloseButton = false,
            .showBodyFrame = false};
}

void Body::create(Mode mode, const std::string& text, Submit onSubmit) {
    // The lambda holds copies of the mode, the text and the action, so it doesn't need the
    // caller's string to be there still when the body is set up.
    SimpleWindow::create<Body>(FramePageController::WindowRoot(), "TextEntryWindow", options(SimpleWindow::closing()),
                               [=](Body* body) { body->setup(mode, text, onSubmit, true, false); });
}

void Body::createForTutorial(engine::RectTransform* parent, Mode mode, const std::string& text, Submit onSubmit) {
    SimpleWindow::create<Body>(parent, "TextEntryWindow", options(nullptr),
                               [=](Body* body) { body->setup(mode, text, onSubmit, false, true); });
}

void Body::setup(Mode mode, const std::string& text, const Submit& submitAction, bool useCancel, bool isTutorial) {
    const auto message = [](const char* key) { return Configs::getMessageStr(key); };
    const auto defines = Singleton<DefinesTableAccessor>::Instance();
    auto* shown = entry_->CoreInputField()->textComponent();
    if (mode == Mode::Comment) {
        title_->setText(message("P_CFG_MSG_MENU_COMMENT_EDIT_TTL"));
        caution_->setText(
            base::format(message("P_CFG_MSG_MENU_COMMENT_EDIT_CAUTION"), defines->playerCommentMaxLength));
        entry_->CharacterLimit(defines->playerCommentMaxLength);
        shown->setFontSize(CommentFontSize_);
        shown->setAlignment(engine::TextAlignment::MiddleLeft);
    } else {
        title_->setText(message(isTutorial ? "P_CFG_MSG_MENU_NAME_ENTRY_TTL" : "P_CFG_MSG_MENU_NAME_EDIT_TTL"));
        caution_->setText(base::format(
            message(isTutorial ? "P_CFG_MSG_MENU_NAME_EDIT_CAUTION1" : "P_CFG_MSG_MENU_NAME_EDIT_CAUTION2"),
            defines->playerNameMaxLength));
        entry_->CharacterLimit(defines->playerNameMaxLength);
        shown->setFontSize(nameFontSize_);
    }
    entry_->setText(text);
    if (previewText_) previewText_->object()->setActive(false); // for keyboards on the screen
    // The text is read at the click, while the field is still there, and moves into the inner
    // lambda. The action therefore needs nothing of the window when it runs.
    submitBtn_->onClick.add(
        [this, submitAction] { close([submitAction, typed = entry_->Text()] { submitAction(typed); }, false); });
    confirmBy(submitBtn_);
    cancelBtn_->onClick.add([this] {
        entry_->close();
        // No action is handed on here, so the caller hears nothing of a cancel.
        close(nullptr, false);
    });
    cancelBtn_->object()->setActive(useCancel);
    engine::RectTransform& submit = *submitBtn_->rectTransform();
    if (!useCancel) submit.setAnchoredPosition({0, submit.anchoredPosition().y}); // alone in the middle
}

void Body::eachUpdate() {
    // exchange returns the old value, so the focus is set in the first update and not again;
    // otherwise the player could never leave the field.
    if (!std::exchange(isFocused_, true)) entry_->forcus();
    // Asked anew in each update: emptying the field turns the button off again.
    submitBtn_->setInteractable(!entry_->Text().empty());
}

}

/*
 * Queues a line of text and shows it when its turn comes. The text travels inside the request, and
 * play puts it on the banner.
 */
#include "battle/hud/banners/UIMessage.h"
#include "ui/text/UITextEx.h"

COMPONENT(BattleUI::CutIn::UIMessage)

namespace BattleUI::CutIn {

void UIMessage::playMessage(const std::string& text) {
    auto info = std::make_shared<Info>();
    // Copied, since the request may wait longer than the caller's string lives.
    info->text = text;
    if (auto* queue = UICutInCtrl::Instance()) queue->insert(std::move(info));
}

void UIMessage::fields(engine::Fields& f) {
    UICutInBase::fields(f);
    f("text_", text_);
}

bool UIMessage::play(const InfoBase& info) {
    const auto* message = dynamic_cast<const Info*>(&info);
    if (!message) return false;
    if (text_) text_->setText(message->text);
    object()->setActive(true);
    return true;
}

}

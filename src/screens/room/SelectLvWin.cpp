/*
 * Lets the player choose a chapter and then a section, and hands the result to the caller once.
 * Opening the window leads through setup to loadChapters; tapping a chapter leads to showSections,
 * and tapping a section to choose. The field questType_ doubles as the current step: null while
 * chapters are offered, set while sections are. The close button reads it too, to decide between
 * going back and closing.
 */
#include "screens/room/SelectLvWin.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "net/webapi/caller/Quest.h"
#include "net/webapi/records/Quest.h"
#include "sound/Player.h"
#include "tables/quest/Update_Quest_PartTableAccessor.h"
#include "ui/covers/LoadingMark.h"
#include "ui/windows/Toast.h"

namespace Pages::Frame::BattleRoom::SelectLvWin {

COMPONENT(Block)
COMPONENT(Body)

using base::Value;
using namespace WebApi::Decoder::Api::Quest;

void Body::fields(engine::Fields& f) {
    f("chapBlock_", chapBlock_);
    f("secBlock_", secBlock_);
    f("chapters_", chapters_);
    f("sections_", sections_);
}

// The callbacks are copied into the lambdas, but texMngr stays a bare pointer and must still be
// valid when setup runs. An empty onClose is allowed.
Common::FullscreenWindow::RootFrame* Body::show(TexClusterForImage::ManagerRoot* texMngr, Submit onSubmit,
                                                std::function<void()> onClose) {
    return showCore(
        "BtlRoom_SelectLvWin", Configs::getMessageStr("P_QUESTTOP_MSG_MULTI_ROOM_SELLVWIN_TTL"), {},
        [=](Body* body, const engine::Unit&) { body->setup(texMngr, onSubmit); },
        [=](Body*) {
            if (onClose) onClose();
        },
        true);
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, Submit onSubmit) {
    onSubmit_ = std::move(onSubmit);
    chapters_->setup(texMngr, [this](const Chapters::Info& chapter) {
        Sound::Player::playSE("button_positive");
        if (chapter->IsNotStart()) return Common::Toast::tell("P_QUESTTOP_MSG_MULTI_NOT_START");
        // The first accepted tap sets questType_, so further chapter taps are ignored until
        // onCloseBtn clears it. Otherwise a second chapter could be loaded over the first.
        if (!questType_) showSections(chapter);
    });
    sections_->setup(texMngr, [this](const Sections::Info& section) { choose(section); });
    chapBlock_->show(true);
    secBlock_->hide(true, true);
    loadChapters();
}

// Two requests in a row: the first gets the parts of both multiplayer quest types, the second the
// chapters of those parts.
void Body::loadChapters() {
    const auto typed = [](const QuestType* type) { return Value::map({{"quest_type", type->Index()}}); };
    const auto chapters =
        WebApi::Caller::api_quest_get_parts(
            {{"conditions", Value::list({typed(QuestType::MultiQuest()), typed(QuestType::MultiEvent())})}})
            .flatMap([](const GetParts& answer) {
                const auto& known = *Singleton<Update_Quest_PartTableAccessor>::Instance();
                std::vector<Value> conditions;
                for (const auto part : answer.Result().Parts()) {
                    const std::string id = part.PartId().value_or("");
                    const auto type = part.QuestType();
                    // Parts that the local table lacks are left out: of three parts with two
                    // known, two conditions are sent. If none is known, the request still goes out
                    // with an empty list.
                    if (known.containsKey(id))
                        conditions.push_back(
                            Value::map({{"quest_type", type ? Value(*type) : Value()}, {"part_id", id}}));
                }
                return WebApi::Caller::api_quest_get_chapters({{"conditions", conditions}});
            });
    engine::track<GetChapters>(apiDisp_, chapters, [this](const GetChapters& answer) {
        chapters_->pushAll(answer.Result().Chapters(), {});
        chapters_->resetViewPos(0);
    });
}

// The type is set before anything is loaded, so the close button already goes back while the
// answer is awaited. The old sections are removed first, or those of the previous chapter would
// show until then.
void Body::showSections(const Chapters::Info& chapter) {
    questType_ = chapter->questType;
    sections_->removeAll();
    chapBlock_->hide(false, true);
    secBlock_->show(true);
    engine::track<GetSections>(
        apiDisp_, QuestTop::SubPages::SectionList::load(*questType_, chapter->partId, chapter->id),
        [this](const GetSections& answer) {
            const auto sections = answer.Result().Sections();
            sections_->refresh({sections.begin(), sections.end()}, QuestTop::Difficulty::Normal, 0);
        });
}

// Without a chosen chapter nothing is submitted, which covers a section tapped just after going
// back. The callback runs before the window is told to close.
void Body::choose(const Sections::Info& section) {
    if (!questType_ || !onSubmit_) return;
    const Submit submit = std::exchange(onSubmit_, nullptr); // once: the window takes taps until it is gone
    Sound::Player::playSE("button_positive");
    submit(questType_, section->id);
    Parent()->close();
}

void Body::onCloseBtn() {
    if (!questType_) return BodyBaseT::onCloseBtn();
    questType_ = nullptr;
    // The request for sections is dropped along with the chapter it was made for.
    apiDisp_.dispose();
    secBlock_->hide(false, false);
    chapBlock_->show(false);
}

}

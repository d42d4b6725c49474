#include "screens/quest/lists/Guide.h"
#include "core/Singleton.h"
#include "screens/quest/QuestType.h"
#include "sound/Player.h"
#include "tables/home/Tutorial_ProgressTableAccessor.h"
#include "tables/quest/Quest_SectionTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "user/Lessons.h"

namespace Pages::Frame::QuestTop::SubPages::Guide {

using Common::TutorialMask::Target;
using engine::Routine;

std::optional<Section> section() {
    for (const char* step : {"main_3rdBtl", "main_1stQuest"}) {
        if (!Lessons::isAt(step)) continue;
        const base::Hash id = Singleton<Tutorial_ProgressTableAccessor>::Instance()->getSectionId(step);
        const auto sections = QuestType::SingleQuest()->SecTbl();
        if (id != base::Hash()) return Section{id, sections->getChapterId(id), sections->getPartId(id)};
    }
    return std::nullopt;
}

Routine point(List list, FindRow find, std::string messageId, std::function<void()> act) {
    Mask* mask = Mask::Instance();
    if (!mask) co_return;
    const Common::TutorialMask::Explanation explanation;
    co_await mask->blockWaitSt(1.0)({});
    if (!list) co_return;
    const auto rows = list->AllActiveElemObj();
    if (rows.empty()) co_return;
    auto* row = find();
    co_await mask->showArrow(row ? row : rows.front(), messageId, true, Mask::Mode::BlockAndNotTellTgt);
    if (!list) co_return;
    ::Sound::Player::playSE("button_positive"); // the lesson has taken the row's tap
    act();
}

Routine sayAndPoint(std::string chara, Mask::Texts words, std::string footerButton, std::string messageId) {
    Mask* mask = Mask::Instance();
    if (!mask) co_return;
    const Common::TutorialMask::Explanation explanation;
    co_await mask->blockWaitSt(1.0)({});
    if (!words.empty()) {
        co_await mask->showHitokoe_OLD(chara, words);
        co_await mask->blockWaitSt(0.5)({});
    }
    const auto button = Target::find<::UI::UIButtonEx>(footerButton); // pictures have such names, too
    if (button.GameObj()) co_await mask->showArrow(button, messageId, true, Mask::Mode::Block);
}

}

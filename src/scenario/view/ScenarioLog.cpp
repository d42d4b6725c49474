/*
 * Shows the lines said so far as a scrolling list. ScenarioLog wraps each new line in a numbered
 * record and pushes it to the holder, which keeps the records in order and measures them with the
 * template row. A row takes on a record in reset, where it shows either a message window or a
 * choice and sizes itself. The holder must be set up through initialize before resetupList fills
 * it.
 */
#include "scenario/view/ScenarioLog.h"
#include "scenario/Util.h"
#include "scenario/view/MessageWindow.h"
#include "ui/text/StoryTextPlayer.h"
#include "ui/text/UITextEx.h"

namespace Scenario {

COMPONENT(ScenarioLog)

namespace LogHolder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

using engine::Vector2;

// --- a row

void Elem::fields(engine::Fields& f) {
    Lists::Elem<ElemInfo>::fields(f);
    f("message_", message_);
    f("selectorWindow_", selectorWindow_);
    f("selectorText_", selectorText_);
    f("margin_", margin_);
    f("minSize_", minSize_);
}

void Elem::firstInitialize(Lists::SlidableDirectionType slidableDirection, Lists::TexManager* texManager) {
    Lists::Elem<ElemInfo>::firstInitialize(slidableDirection, texManager);
    texManager_ = texManager;
}

// Changes nothing that is shown, so the holder can ask its template about any record. A choice
// measures no text and gets the margin or the minimum, whichever is larger. For a text of 300 x
// 80, a margin of 40 x 20 and a minimum of 400 x 90, the row is 400 x 100.
Vector2 Elem::sizeFor(const LogData& line) const {
    Vector2 wanted;
    if (line.isMessage) {
        std::string text = ::UI::StoryTextPlayer::convertRubyTag(line.rawMessage);
        EffectiveText::convMsg(text);
        text = Util::convColorTag(text);
        // Drops one line break at the end, so that it adds no empty line to the height. Of "\r\n"
        // the first step takes the "\n" and the second the "\r".
        if (text.ends_with("\r\n")) text.pop_back();
        if (text.ends_with('\n') || text.ends_with('\r')) text.pop_back();
        wanted = message_->Text()->calcPreferredSize(text);
    }
    return {std::max(wanted.x + margin_.x, minSize_.x), std::max(wanted.y + margin_.y, minSize_.y)};
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Lists::Entry& info) {
    const LogData& line = std::static_pointer_cast<ElemInfo>(info)->data;
    message_->setWindowActive(line.isMessage);
    selectorWindow_->setActive(!line.isMessage);
    if (line.isMessage) {
        message_->initialize(texManager_, [] { return engine::Routine(); }, [] { return false; }, true);
        message_->setting(line.setting, false, nullptr);
        std::string text = line.rawMessage;
        EffectiveText::convMsg(text);
        message_->Text()->setText(text);
    } else {
        selectorText_->setText(line.rawMessage);
    }
    rectTransform()->setSize(sizeFor(line));
    Lists::Elem<ElemInfo>::reset(parent, info);
}

// --- the list

void ScrollHolder::fields(engine::Fields& f) {
    Lists::OrderAllocScrollHolder<ElemInfo>::fields(f);
    f("row_", row_);
    f("scrollbar_", scrollbar_);
}

void ScrollHolder::setup(Lists::TexManager* texManager) {
    setupCore({.texMngr = texManager,
               .elementPrefab = row_,
               .blankElementAlign = BlanckElementAlignType::BottomXBottomY,
               .holdingMode = Lists::HoldingModeType::NoChange,
               .slidableDirection = Lists::SlidableDirectionType::BothUpDown});
}

void ScrollHolder::push(const std::shared_ptr<ElemInfo>& info) {
    // Walks back from the end: with 0, 1 and 3 listed, 2 goes after 1. An equal index goes behind
    // the one already there, and before is null if the list is empty or holds only greater ones.
    auto* before = lastElemData(); // nearly always its place
    while (before && infoOf(before)->sortIndex > info->sortIndex) before = before->PrevElem();
    pushAfter(before, info);
}

// The list slides up and down, so the extent asked for here is the row's height.
float ScrollHolder::getElemWidth(const Lists::Entry& info) const {
    return row_->sizeFor(std::static_pointer_cast<ElemInfo>(info)->data).y;
}

}

// --- the view

void ScenarioLog::fields(engine::Fields& f) { f("holder_", holder_); }

void ScenarioLog::initialize(TexClusterForImage::ManagerRoot* texManager) {
    holder_->setup(texManager);
    logIndex_ = 0;
}

// Without allClear, logs must be the earlier lines with new ones appended, as those before
// logIndex_ aren't looked at again. With 3 listed and 5 given, only 3 and 4 are pushed.
void ScenarioLog::resetupList(const std::vector<LogData>& logs, float viewPos, bool allClear) {
    if (allClear) {
        logIndex_ = 0;
        holder_->removeAll();
    }
    for (; logIndex_ < logs.size(); logIndex_++)
        holder_->push(std::make_shared<LogHolder::ElemInfo>(int(logIndex_), logs[logIndex_]));
    holder_->resetViewPos(viewPos);
}

void ScenarioLog::setVisibled(bool visible) {
    isVisibled_ = visible;
    transform()->setLocalPosition(visible ? engine::Vector3() : engine::Vector3(10000, 10000, 10000));
}

}

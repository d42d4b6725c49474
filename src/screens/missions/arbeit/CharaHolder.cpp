/*
 * Fills the area below the task list: characters to pick for a task, or a view with an abort
 * button once the task is under way. The outer Root chooses between the two by the task's status.
 * The task goes down through CharaHolder::Root into ScrollHolder::Task, where the elements read it
 * to decide on highlight and holding. In the other direction a held element is noted in
 * CurrentHolding, and the next update() passes it to the aptitude list. setup() must come before
 * show(), as it hands over textures and callbacks and leaves the area hidden.
 */
#include "screens/missions/arbeit/CharaHolder.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Canvas.h"
#include "screens/missions/arbeit/CharaIcon.h"
#include "tables/missions/Arbeit_AptitudeTableAccessor.h"
#include "tables/missions/Arbeit_Chara_AptitudeTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/lists/SelectionFrame.h"
#include "ui/text/UITextEx.h"
#include <algorithm>

namespace Common::Arbeit::Window::SubPages::TaskList::BtmArea {

using base::Hash;
using PageLayout::BaseHolders::HoldingModeType;

// Zero alpha alone would leave an invisible group that still takes taps, so both are switched
// together.
static void setVisible(engine::CanvasGroup& group, bool visible) {
    group.setAlpha(visible ? 1 : 0);
    group.setTakesHits(visible);
}

// --- a character

namespace CharaHolder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)
COMPONENT(AptitudeList)
COMPONENT(Root)

ElemInfo::ElemInfo(Hash id) : id(id) {
    if (IsAutoBtn()) return;
    const auto& names = *Singleton<Arbeit_AptitudeTableAccessor>::Instance();
    const auto aptitudes = Singleton<Arbeit_Chara_AptitudeTableAccessor>::Instance()->getAptitudes(id);
    for (int i = 0; aptitudes && i < aptitudes.Count(); i++)
        aptitudeMsgs.push_back(Configs::getMessageStr(names.getName(aptitudes[i])));
}

void Elem::fields(engine::Fields& f) {
    PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("charaIcon_", charaIcon_);
    f("highLightFrame_", highLightFrame_);
    f("isUsedRoot_", isUsedRoot_);
    f("autoBtnRoot_", autoBtnRoot_);
}

void Elem::firstInitialize(PageLayout::BaseHolders::SlidableDirectionType slidableDirection, TexManager* texManager) {
    PageLayout::BaseHolders::Elem<ElemInfo>::firstInitialize(slidableDirection, texManager);
    charaIcon_->setup(texManager);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) {
    PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, info);
    const bool isAuto = Info()->IsAutoBtn();
    // Icon and auto button are set both ways, so that nothing stays from an entry shown before.
    // The auto button has no character to load.
    charaIcon_->object()->setActive(!isAuto);
    autoBtnRoot_->setActive(isAuto);
    if (!isAuto) charaIcon_->load(Info()->id);
    isUsedRoot_->setActive(Info()->isUsed);
    refreshHighLight(true);
}

TaskInfo Elem::task() const {
    // Null when the parent is another kind of list or has no task; then the element is neither
    // highlighted nor selectable by holding.
    const auto* list = dynamic_cast<const ScrollHolder*>(Parent());
    return list ? list->Task : nullptr;
}

void Elem::refreshHighLight(bool isImmediate) {
    aptChkCnt_ = 0;
    const TaskInfo wanted = task();
    const bool isGood = wanted && !Info()->IsAutoBtn() && wanted->checkCharaApt(Info()->id) != 0;
    highLightFrame_->setVisible(isGood, isImmediate);
}

void Elem::update(float dt) {
    constexpr int CheckedEvery = 11; // frames
    PageLayout::BaseHolders::Elem<ElemInfo>::update(dt);
    if (!Info()) return;
    // Counting from 0, the eleventh update reaches 11 and checks again, so a changed task shows in
    // the highlight within 11 updates without a check per frame.
    if (++aptChkCnt_ >= CheckedEvery) refreshHighLight(false);
    isUsedRoot_->setActive(Info()->isUsed);
}

HoldingModeType Elem::HoldingMode() const {
    return Info() && task() && !Info()->isUsed ? HoldingModeType::Select : HoldingModeType::NoChange;
}

// --- all of them

void ScrollHolder::setup(TexManager* texManager, std::function<void(const Info&)> onTapped) {
    setupCore({.texMngr = texManager,
               .elementPrefab = row_,
               .scrollDirection = ScrollDirectionType::Horizontal,
               .pivot = PivotType::Center,
               .defaultElemLocalScale = 0.75f,
               .defaultElementWidth = 140,
               .defaultLineCount = 2,
               .slidableDirection = PageLayout::BaseHolders::SlidableDirectionType::BothUpDown,
               .onShortTapped = std::move(onTapped)});
}

void ScrollHolder::onHoldingBegin(PageLayout::BaseHolders::InnerElemData* elem) {
    ScrollHolderSingle::onHoldingBegin(elem);
    CurrentHolding = infoOf(elem);
}
void ScrollHolder::onHoldingEnd(PageLayout::BaseHolders::InnerElemData* elem) {
    ScrollHolderSingle::onHoldingEnd(elem);
    // Null makes the next Root::update() hide the aptitude list.
    CurrentHolding = nullptr;
}

void AptitudeList::fields(engine::Fields& f) {
    f("label_", label_);
    f("mainAnim_", mainAnim_, "Panel");
}

void AptitudeList::update(const ScrollHolder::Info& info) {
    // Called on each update while the characters are visible, so text and animation are touched
    // just when the held entry changes.
    if (info == current_) return;
    current_ = info;
    if (!info || info->IsAutoBtn()) return hide(false);
    std::string text;
    // Names A, B and C become "A / B / C"; the first gets no separator because text is still
    // empty.
    for (const std::string& name : info->aptitudeMsgs) text += (text.empty() ? "" : " / ") + name;
    label_->setText(text);
    mainAnim_->setFlag("Visible", true);
}

void AptitudeList::hide(bool isImmediate) {
    mainAnim_->setFlag("Visible", false);
    // Jumps to the state without waiting for the transition; the flag is cleared as well, so that
    // flag and state agree.
    if (isImmediate) mainAnim_->play("Hidden");
}

void Root::fields(engine::Fields& f) {
    f("rootCG_", rootCG_);
    f("holder_", holder_);
    f("aptitudeList_", aptitudeList_);
}

void Root::setup(TexManager* texManager, const std::vector<Hash>& charaIds,
                 std::function<void(const ScrollHolder::Info&)> onTapped) {
    holder_->setup(texManager, std::move(onTapped));
    aptitudeList_->hide(true);
    reset(charaIds);
}

void Root::reset(const std::vector<Hash>& charaIds) {
    holder_->removeAll();
    for (Hash id : charaIds) holder_->pushBack(std::make_shared<ElemInfo>(id));
    // The empty hash makes the auto button, last in the row. Three ids give four entries, no ids
    // give none.
    if (!charaIds.empty()) holder_->pushBack(std::make_shared<ElemInfo>(Hash()));
    holder_->resetViewPos(0);
}

void Root::show(const TaskInfo& task) {
    Visible = true;
    setVisible(*rootCG_, true);
    holder_->Task = taskInfo_ = task;
}

void Root::hide() {
    Visible = false;
    setVisible(*rootCG_, false);
}

void Root::update() {
    if (!Visible) return;
    holder_->Task = taskInfo_;
    aptitudeList_->update(holder_->CurrentHolding);
}

void Root::onUnassignedChara(Hash charaId) {
    const auto all = Elements();
    const auto found = std::ranges::find_if(all, [&](const auto& info) { return info->id == charaId; });
    // An id that is not listed is passed over. Elem::update() takes up the cleared mark on its
    // next run.
    if (found != all.end()) (*found)->isUsed = false;
}

}

// --- a task that is under way

COMPONENT(OnGoingView)
COMPONENT(Root)

void OnGoingView::fields(engine::Fields& f) {
    f("rootCG_", rootCG_);
    f("abortBtn_", abortBtn_);
}

void OnGoingView::setup(std::function<void(int64_t)> onAbort) {
    abortBtn_->onClick.add([this, onAbort] {
        // Read at the tap, so the abort goes to the task shown last; before the first show() there
        // is none and nothing happens.
        if (taskInfo_) onAbort(taskInfo_->data.dataId);
    });
}

void OnGoingView::show(const TaskInfo& task) {
    setVisible(*rootCG_, true);
    taskInfo_ = task;
}
void OnGoingView::hide() { setVisible(*rootCG_, false); }

// --- the area below the tasks

void Root::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_, "Panel");
    f("holder_", holder_);
    f("onGoingView_", onGoingView_);
}

void Root::setup(TexManager* texManager, const std::vector<Hash>& charaIds, Acts acts) {
    holder_->setup(texManager, charaIds, std::move(acts.onCharaTapped));
    onGoingView_->setup(std::move(acts.onAbort));
    hide(true);
}

void Root::show(const TaskInfo& task, bool isImmediate) {
    Visible = true;
    taskInfo_ = task;
    // No task counts like a Ready one: the characters are shown, though without a task none is
    // highlighted or selectable by holding.
    if (task && task->data.Status() != TaskHolder::Task::StatusType::Ready) {
        holder_->hide();
        onGoingView_->show(task);
    } else {
        holder_->show(task);
        onGoingView_->hide();
    }
    mainAnim_->setFlag("Visible", true);
    if (isImmediate) mainAnim_->play("Idle");
}

void Root::hide(bool isImmediate) {
    Visible = false;
    mainAnim_->setFlag("Visible", false);
    if (isImmediate) mainAnim_->play("Hidden");
}

void Root::update() {
    // The inner Root tests its own Visible too, so its update does nothing while the ongoing view
    // has replaced it.
    if (Visible) holder_->update();
}

}

/*
 * Runs the page on which characters are assigned to a project's tasks and sent off. Taps in the
 * task list open the bottom area, taps there assign or free characters, and these choices stay in
 * the list until beginTasks sends them. An answer to a start or an abort first updates the shared
 * progress, and reset then rebuilds both areas from it. Each update refreshes the state text and
 * the buttons from that progress and, once the working time is over, calls the callback for task
 * results.
 */
#include "screens/missions/arbeit/TaskListPage.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "net/webapi/caller/Arbeit.h"
#include "net/webapi/records/Arbeit.h"
#include "screens/missions/arbeit/ProjectDetailWin.h"
#include "screens/missions/arbeit/ResultPages.h"
#include "screens/missions/arbeit/TaskDetailWin.h"
#include "sound/Player.h"
#include "tables/MessageTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/missions/Arbeit_ProjectTableAccessor.h"
#include "tables/missions/Arbeit_TaskTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/input/FingerInput.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include <algorithm>

namespace Common::Arbeit::Window::SubPages::TaskList {

COMPONENT(Main)

using base::Hash;
using base::Value;
using Pages::FramePageController;
using Sub::UI::SimpleWindow::SimpleDialog;
using Status = TaskHolder::Task::StatusType;
namespace Answer = WebApi::Decoder::Api::Arbeit;

static UserData::ArbeitData::ProgressData& progress() { return data().progressData; }
static void playTap() { ::Sound::Player::playSE("button_positive"); }

// --- what can be done

void CtrlStateDescLbl::fields(engine::Fields& f) { f("lbl_", lbl_); }

void CtrlStateDescLbl::setup() {
    lbl_->setText("");
    // Forgets the last state, so that the next update writes a text whatever the state is.
    lastCtrlState_.reset();
}

void CtrlStateDescLbl::update(bool isSelected) {
    // Indexed by CtrlState, so the rows must keep the order of its values.
    static constexpr const char* texts[][2] = {{"ARBEIT_MSG_STATE_WAIT", "*終了時間待機中・・・"},
                                               {"ARBEIT_MSG_STATE_TASK", "*タスクを選択してください"},
                                               {"ARBEIT_MSG_STATE_CHARA", "*キャラを選択してアサインしましょう"},
                                               {"ARBEIT_MSG_STATE_MID", "*中間報酬を受け取れます"},
                                               {"ARBEIT_MSG_STATE_COMP", "*コンプ報酬を受け取れます"}};
    // The first match wins: work under way goes before all else, and with a task selected the hint
    // to choose characters shows even if a reward is ready.
    const CtrlState now = progress().IsWorking()         ? CtrlState::Wait
                          : isSelected                   ? CtrlState::SelectChara
                          : progress().IsEnableMidRwd()  ? CtrlState::EnableMidResult
                          : progress().IsEnableCompRwd() ? CtrlState::EnableCompResult
                                                         : CtrlState::SelectTask;
    if (std::exchange(lastCtrlState_, now) == now) return;
    const auto [key, own] = texts[size_t(now)];
    lbl_->setText(MessageTableAccessor::getMessageOr(key, own));
}

void SubmitBtn::fields(engine::Fields& f) {
    f("beginTaskBtn_", beginTaskBtn_);
    f("getMidRwdBtn_", getMidRwdBtn_);
    f("getCompRwdBtn_", getCompRwdBtn_);
}

void SubmitBtn::setup(std::function<void()> onBeginTask, std::function<void()> onMidRwd,
                      std::function<void()> onCompRwd) {
    beginTaskBtn_->onClick.add(std::move(onBeginTask));
    beginTaskBtn_->setInteractable(false);
    getMidRwdBtn_->onClick.add(std::move(onMidRwd));
    getCompRwdBtn_->onClick.add(std::move(onCompRwd));
}

void SubmitBtn::update() {
    const bool hasMid = progress().IsEnableMidRwd(), hasComp = progress().IsEnableCompRwd();
    beginTaskBtn_->object()->setActive(!hasMid && !hasComp);
    beginTaskBtn_->setInteractable(isTaskModified);
    getMidRwdBtn_->object()->setActive(hasMid);
    // The middle reward goes before the complete one. With both ready only getMidRwdBtn_ shows,
    // with neither only beginTaskBtn_, so one of the three is active at a time.
    getCompRwdBtn_->object()->setActive(hasComp && !hasMid);
}

// --- the page

void Main::fields(engine::Fields& f) {
    f("titleLbl_", titleLbl_);
    f("ctrlStateDescLbl_", ctrlStateDescLbl_);
    f("infoBtn_", infoBtn_);
    f("dbgEndTskBtn_", dbgEndTskBtn_);
    f("taskHolder_", taskHolder_);
    f("btmArea_", btmArea_);
    f("autoBtn_", autoBtn_);
    f("submitBtn_", submitBtn_);
}

void Main::setup(TexManager* texManager, OnResult onResult) {
    // Kept, as both the debug button and update call it; the other two go straight to submitBtn_.
    onResultTask_ = std::move(onResult.task);
    const Hash prjId = progress().PrjId();
    titleLbl_->setText(Configs::getMessageStr(Singleton<Arbeit_ProjectTableAccessor>::Instance()->getName(prjId)));
    ctrlStateDescLbl_.setup();
    infoBtn_->onClick.add(
        [=] { DetailWin::Arbeit::Project::Body::create(texManager, FramePageController::WindowRoot(), prjId); });
    dbgEndTskBtn_->onClick.add([this] {
        // Set before the callback, since the result page reads it when it sends its request.
        ResultTask::Main::debugForceEndTask_g = true;
        onResultTask_();
    });
    taskHolder_->setup(texManager, {.onTapped = [this](const TaskInfo& task) { onTaskTapped(task); },
                                    .onHolded =
                                        [texManager](const TaskInfo& task) {
                                            playTap();
                                            TaskDetailWin::Body::create(texManager, FramePageController::WindowRoot(),
                                                                        *task);
                                        },
                                    .onCharaUnassigned = [this](Hash id) { btmArea_->onUnassignedChara(id); }});
    btmArea_->setup(texManager, calcCharaInHolderIds(),
                    {.onCharaTapped = [this](const CharaInfo& chara) { onCharaTapped(chara); },
                     .onAbort = [this](int64_t dataId) { askAbort(dataId); }});
    submitBtn_.setup([this] { beginTasks(); }, std::move(onResult.mid), std::move(onResult.comp));
    autoBtn_->onClick.add([this] { autoAssign(nullptr); });
    taskHolder_->reset(progress());
    if (taskHolder_->Selected) btmArea_->show(taskHolder_->Selected, true);
}

// The pool without everyone who is assigned in a task of the progress: from A, B, C with B in a
// task, A and C remain. Choices not yet sent don't count, as they live in the list.
std::vector<Hash> Main::calcCharaInHolderIds() const {
    std::vector<Hash> free = progress().PooledUnitIds();
    for (const auto& [id, task] : progress().Tasks())
        std::erase_if(free, [&](Hash chara) { return std::ranges::count(task.AssignedUnitIds(), chara) > 0; });
    return free;
}

// As the server has it now. What wasn't begun is forgotten.
void Main::reset() {
    btmArea_->hide(false);
    btmArea_->reset(calcCharaInHolderIds());
    taskHolder_->reset(progress());
    // Reads Selected, so it comes after the list has been rebuilt.
    btmArea_->show(taskHolder_->Selected, true);
    submitBtn_.isTaskModified = false;
}

bool Main::update(float dt) {
    if (!SubPageBaseT::update(dt)) return false;
    btmArea_->update();
    ctrlStateDescLbl_.update(taskHolder_->Selected != nullptr);
    submitBtn_.update();
    // Strictly later than the end: with EndAt 1000 the page still waits at 1000 and goes on at
    // 1001.
    const bool isOver = progress().IsWorking() && progress().EndAt() < Timer::ServerClock::CurrentUTS();
    // While a finger is down the result is put off to a later update, so that a touch isn't cut
    // short.
    if (!isOver || InputSystem::FingerInput::isPressedGlobal()) return true;
    onResultTask_();
    return false;
}

// --- who does what

void Main::onTaskTapped(const TaskInfo& task) {
    // A tap on the task already open does nothing, unless its area has been hidden.
    if (btmArea_->Visible && btmArea_->ForcusingTaskId() == task->infoId) return;
    if (task->data.Status() == Status::Finished) return;
    playTap();
    btmArea_->show(task, false);
}

void Main::onCharaTapped(const CharaInfo& chara) {
    const TaskInfo task = taskHolder_->Selected;
    if (!task) return;
    if (chara->IsAutoBtn()) return autoAssign(task);
    if (chara->isUsed) {
        for (const TaskInfo& each : taskHolder_->Elements()) each->unassign(chara->id); // the list doesn't say where
        chara->isUsed = false;
        return;
    }
    // assign can refuse; the character then stays free and nothing counts as changed.
    if (!task->assign(chara->id)) return;
    playTap();
    chara->isUsed = submitBtn_.isTaskModified = true;
}

// A null target means all tasks, served in list order, so earlier ones get the first pick of the
// free characters.
void Main::autoAssign(const TaskInfo& target) {
    const std::vector<CharaInfo> charas = btmArea_->Elements();
    auto fill = [&](TaskHolder::ElemInfo& task) {
        if (task.data.Status() != Status::Ready) return false;
        bool isAnyAssigned = false;
        for (const CharaInfo& chara : charas) {
            // Judged by the last slot alone, which relies on slots being filled from the front: A,
            // B, empty has room, A, B, C has none. A task without slots counts as full too.
            const bool isFull = task.assignedChara.empty() || task.assignedChara.back() != Hash();
            // Stops once the score reaches the border and so leaves the rest for other tasks: with
            // a border of 30 and scores of 20, then 35, the third character isn't tried.
            if (isFull || task.score() >= task.vGoodScoreBorder) break;
            if (chara->IsAutoBtn() || chara->isUsed || task.checkCharaApt(chara->id) == 0) continue;
            chara->isUsed = true;
            isAnyAssigned |= task.assign(chara->id);
        }
        return isAnyAssigned;
    };
    bool isModified = false;
    if (target)
        isModified = fill(*target);
    else
        for (const TaskInfo& task : taskHolder_->Elements()) isModified |= fill(*task);
    // Never cleared here, since an earlier change by hand must still count.
    if (isModified) submitBtn_.isTaskModified = true;
}

// --- they begin, and may be called back

template <class Answered>
static std::function<void(const Answered&)> takes(LoadingMarkPtr mark, std::function<void()> then) {
    // The progress is updated first because then rebuilds the page from it. That update happens
    // even if the page has closed, as the callers guard only then; mark may be null.
    return [mark, then](const Answered& answer) {
        progress().update(answer.Result().ArbeitProgress());
        if (mark) mark->end();
        then();
    };
}

void Main::beginTasks() {
    std::vector<Value> elements;
    for (const TaskInfo& task : taskHolder_->Elements()) {
        const std::vector<Hash> charas = task->assigned();
        // Only tasks that are Ready and have someone assigned go out; those under way or finished
        // are left alone.
        if (task->data.Status() != Status::Ready || charas.empty()) continue;
        std::vector<Value> ids;
        // The request carries string keys, not hashes; an id without a key gives an empty string.
        for (Hash id : charas)
            ids.emplace_back(Singleton<Chara_BaseTableAccessor>::Instance()->getKeyFromHash(id).value_or(""));
        elements.push_back(
            Value::map({{"task_work_id", task->data.dataId},
                        {"arbeit_task_id",
                         Singleton<Arbeit_TaskTableAccessor>::Instance()->getKeyFromHash(task->infoId).value_or("")},
                        {"unit_ids", ids}}));
    }
    WebApi::Caller::api_arbeit_start_task({{"arbeit_task_elements", elements}},
                                          takes<Answer::StartTask>(showLoading(LoadingEffect::Type::Connecting),
                                                                   engine::whileAlive(*this, [this] { reset(); })));
}

void Main::askAbort(int64_t dataId) {
    SimpleDialog::onYes(*this,
                        {.text = MessageTableAccessor::getMessageOr("ARBEIT_MSG_ASK_ABORT",
                                                                    "*実行中のタスクを破棄します。\nよろしいですか"),
                         .isOkCancel = true,
                         .isFinal = true},
                        [this, dataId] { abort(dataId); });
}

void Main::abort(int64_t dataId) {
    const TaskHolder::Task* task = progress().Tasks().find(dataId);
    // Asked again here, because the task may have ended or vanished while the dialog was open.
    if (!task || task->Status() != Status::Ongoing) return;
    WebApi::Caller::api_arbeit_abort_task(
        {{"task_work_ids", Value::list({dataId})}},
        takes<Answer::AbortTask>(nullptr, engine::whileAlive(*this, [this] { reset(); })));
}

}

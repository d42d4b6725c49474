#pragma once
#include "screens/missions/arbeit/ArbeitSubPage.h"
#include "screens/missions/arbeit/CharaHolder.h"

namespace Common::Arbeit::Window::SubPages::TaskList {

// Says what the player can do now.
class CtrlStateDescLbl {
public:
    enum class CtrlState { Wait, SelectTask, SelectChara, EnableMidResult, EnableCompResult };
    void setup();
    void update(bool isSelected);
    void fields(engine::Fields& f);

private:
    engine::Ref<::UI::UITextEx> lbl_;
    std::optional<CtrlState> lastCtrlState_;
};

class SubmitBtn {
public:
    bool isTaskModified = false; // somebody was given a task that hasn't begun
    void setup(std::function<void()> onBeginTask, std::function<void()> onMidRwd, std::function<void()> onCompRwd);
    void update();
    void fields(engine::Fields& f);

private:
    engine::Ref<::UI::UIButtonEx> beginTaskBtn_, getMidRwdBtn_, getCompRwdBtn_;
};

// The tasks of the project that runs, and who does them.
class Main : public SubPageBaseT<Main> {
public:
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "ArbeitWin_SubPage_TaskList"; }
    };
    struct OnResult {
        std::function<void()> task, mid, comp; // each leads to its page
    };
    void setup(TexManager* texManager, OnResult onResult);
    void fields(engine::Fields& f) override;

protected:
    bool update(float dt) override;

private:
    using TaskInfo = BtmArea::TaskInfo;
    using CharaInfo = BtmArea::CharaHolder::ScrollHolder::Info;
    void reset();
    std::vector<base::Hash> calcCharaInHolderIds() const; // those who have nothing to do
    void onTaskTapped(const TaskInfo& task);
    void onCharaTapped(const CharaInfo& chara);
    void autoAssign(const TaskInfo& target); // none: every task
    void beginTasks();
    void askAbort(int64_t dataId);
    void abort(int64_t dataId);

    engine::Ref<::UI::UITextEx> titleLbl_;
    CtrlStateDescLbl ctrlStateDescLbl_;
    engine::Ref<::UI::UIButtonEx> infoBtn_, dbgEndTskBtn_, autoBtn_;
    engine::Ref<TaskHolder::ScrollHolder> taskHolder_;
    engine::Ref<BtmArea::Root> btmArea_;
    SubmitBtn submitBtn_;
    std::function<void()> onResultTask_;
};

}

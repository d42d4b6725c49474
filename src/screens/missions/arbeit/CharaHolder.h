/*
 * Declares the area below the task rows, which lets the player act on the selected task. Root
 * takes a TaskInfo and owns two views, a scrolling list of characters to choose from and a view
 * for a task that is under way. TaskInfo is a shared pointer, so whichever class stores one keeps
 * that row's info alive, and several classes here hold their own copy. What the player does goes
 * back out through the callbacks given to setup.
 */
#pragma once
#include "screens/missions/arbeit/TaskRows.h"

namespace Sub::UI {
class SelectionFrame;
}
namespace engine {
class Animator;
class CanvasGroup;
}

namespace Common::Arbeit::Window::SubPages::TaskList::BtmArea {

using TaskInfo = std::shared_ptr<TaskHolder::ElemInfo>;
using TexManager = TexClusterForImage::ManagerRoot;

// The characters that have no task yet. One that is held says what she is good at.
namespace CharaHolder {

struct ElemInfo : PageLayout::BaseHolders::ElemInfo {
    explicit ElemInfo(base::Hash id);
    // The zero id is reserved for the button, so the same list can carry it beside the characters
    // and no character may have that id.
    bool IsAutoBtn() const { return id == base::Hash(); }
    base::Hash id; // 0: the button that chooses for the player
    std::vector<std::string> aptitudeMsgs;
    bool isUsed = false; // she stands in a row above
};

class Elem : public PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void firstInitialize(PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                         TexManager* texManager) override;
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) override;
    void update(float dt) override;
    PageLayout::BaseHolders::HoldingModeType HoldingMode() const override;

private:
    // Elem has no field for the task, while the ScrollHolder that it is reset with has one that
    // can change.
    TaskInfo task() const;
    void refreshHighLight(bool isImmediate);

    engine::Ref<CharaIcon::Handler> charaIcon_;
    engine::Ref<Sub::UI::SelectionFrame> highLightFrame_; // she would be good at the task
    engine::Ref<engine::Object> isUsedRoot_, autoBtnRoot_;
    int aptChkCnt_ = 0;
};

class ScrollHolder : public PageLayout::BaseHolders::RowList<ElemInfo, Elem> {
public:
    Info CurrentHolding;
    TaskInfo Task; // the one that somebody is chosen for
    void setup(TexManager* texManager, std::function<void(const Info&)> onTapped);

protected:
    void onHoldingBegin(PageLayout::BaseHolders::InnerElemData* elem) override;
    void onHoldingEnd(PageLayout::BaseHolders::InnerElemData* elem) override;
};

class AptitudeList : public ComponentEx {
public:
    void update(const ScrollHolder::Info& info);
    void hide(bool isImmediate);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> label_;
    engine::Ref<engine::Animator> mainAnim_;
    ScrollHolder::Info current_;
};

class Root : public ComponentEx {
public:
    // Starts true, while the flag of the outer Root starts false.
    bool Visible = true;
    void setup(TexManager* texManager, const std::vector<base::Hash>& charaIds,
               std::function<void(const ScrollHolder::Info&)> onTapped);
    void reset(const std::vector<base::Hash>& charaIds);
    void show(const TaskInfo& task);
    void hide();
    void update();
    void onUnassignedChara(base::Hash charaId);
    std::vector<ScrollHolder::Info> Elements() const { return holder_->Elements(); }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::CanvasGroup> rootCG_;
    engine::Ref<ScrollHolder> holder_;
    engine::Ref<AptitudeList> aptitudeList_;
    TaskInfo taskInfo_;
};

}

// In place of the characters, for a task that is under way.
class OnGoingView : public ComponentEx {
public:
    // The callback gets a 64-bit data id, not the Hash that ForcusingTaskId() returns; the two
    // must not be mixed.
    void setup(std::function<void(int64_t dataId)> onAbort);
    void show(const TaskInfo& task);
    void hide();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::CanvasGroup> rootCG_;
    engine::Ref<::UI::UIButtonEx> abortBtn_;
    TaskInfo taskInfo_;
};

// What the player can do for the selected task.
class Root : public ComponentEx {
public:
    // One callback for each of the two views, so the owner hands over both in a single setup call.
    struct Acts {
        std::function<void(const CharaHolder::ScrollHolder::Info&)> onCharaTapped;
        std::function<void(int64_t dataId)> onAbort;
    };
    bool Visible = false;
    void setup(TexManager* texManager, const std::vector<base::Hash>& charaIds, Acts acts);
    void show(const TaskInfo& task, bool isImmediate);
    void hide(bool isImmediate);
    void update();
    // This and the next two go straight to holder_ without a null check, so the reference has to
    // be linked before they are called.
    void reset(const std::vector<base::Hash>& charaIds) { holder_->reset(charaIds); }
    void onUnassignedChara(base::Hash charaId) { holder_->onUnassignedChara(charaId); }
    std::vector<CharaHolder::ScrollHolder::Info> Elements() const { return holder_->Elements(); }
    // With no task held this gives the zero hash, so callers need not check for null. Zero means
    // the automatic button in ElemInfo, but here it means that no task is selected.
    base::Hash ForcusingTaskId() const { return taskInfo_ ? taskInfo_->infoId : base::Hash(); }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<CharaHolder::Root> holder_;
    engine::Ref<OnGoingView> onGoingView_;
    TaskInfo taskInfo_;
};

}

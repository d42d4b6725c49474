/*
 * Defines how the view of one kind of gacha is loaded, shown and replaced. Handler holds the
 * loaded Base and passes show() and update() on to it; Base ties the stage, the monitor and the
 * state machine together; a subclass supplies FirstChara() and the idle state. The states load
 * through their target, so they share loadingHbl_, entryInfo_ and stageBldr_ with it.
 */
#pragma once
#include "core/SimpleHFSM.h"
#include "screens/gacha/GachaManager.h"
#include "screens/gacha/view/Stage.h"

namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UIButtonEx;
}
namespace Pages::Frame::GachaTop::SubPages::GachaView {
class Main;
namespace MonitorUI {
class Base;
}
}

// What the view shows of a gacha is a template of its own, which the table names; its component says of what kind it
// is.
namespace Pages::Frame::GachaTop::SubPages::GachaView::CategoryRoot {

class Base : public ComponentEx {
public:
    using CostType = GachaManager::CostType;
    using TexManager = TexClusterForImage::ManagerRoot;

    engine::Ref<GachaView::Main> Parent;
    bool followCurEntry = true; // else it waits to be replaced
    const std::shared_ptr<GachaManager>& GachaMngr() const;
    MonitorUI::Base* Monitor() const;

    virtual void show(GachaView::Main* parent, TexManager* texMngr);
    virtual void update(float dt);
    // Measured in fractions of the screen when stageArea_ is used. It is asked for when the stage
    // is built and again from update(), so the stage follows a layout that moves.
    virtual engine::Rect StageVpRect() const;
    virtual float StageCamShift() const { return 0; }
    // Can be called more than once per load, and Costume also notes its selection in it, so it is
    // no plain getter.
    virtual std::shared_ptr<UserData::Chara> FirstChara() = 0; // null: no stage
    // Also drops the state machine, so update() does nothing until show() is called again.
    void releaseStage();

    void destroyed() override { releaseStage(); }
    void fields(engine::Fields& f) override;

    class StateMachine : public StateMachineBase::SimpleHFSM::SimpleMachine<StateMachine, Base> {
    public:
        using SignalEnter = StateMachineBase::SimpleHFSM::SignalEnter;
        using SignalTick = StateMachineBase::SimpleHFSM::SignalTick;
        using Event = StateMachineBase::SimpleHFSM::Event;

        explicit StateMachine(Base& target);

        // Below, the door of the monitor is open, and another gacha closes it.
        struct StateCheckGacha : State<StateCheckGacha> {
            using State::State;
            void handle(const Event& event) override;
            void onEnter(const SignalEnter&);
            void onTick(const SignalTick& signal);
            float tCnt_ = 0;
        };
        // What the category does while it shows somebody, and until another one has come.
        struct StateIdle : State<StateIdle, StateCheckGacha> {
            using State::State;
            void handle(const Event& event) override;
            virtual void enter() {}
            virtual void tick() {}
            float timeCnt_ = 0;

        private:
            void onEnter(const SignalEnter&) { enter(); }
            void onTick(const SignalTick& signal);
        };
        // Does nothing by itself. Whoever moves here has to lead back to Idle() as well: Featuring
        // does so in the callback of changeModel(), Costume in the tick of its own state.
        struct StateWaitModel : StateIdle {
            using StateIdle::StateIdle;
        };
        StateIdle& Idle() const { return *stateIdle_; }
        StateWaitModel& WaitModel() const { return *stateWaitModel_; }

    private:
        struct StateWaitBeginLoadStage : State<StateWaitBeginLoadStage> {
            using State::State;
            void handle(const Event& event) override;
            void onEnter(const SignalEnter&);
            void onTick(const SignalTick& signal);
            float timeCnt_ = 0;
        };
        struct StateWaitStage : State<StateWaitStage> {
            using State::State;
            void handle(const Event& event) override;
            void onEnter(const SignalEnter&);
            void onTick(const SignalTick& signal);
            void load();
            float tCnt_ = 0;
            bool hasFailed_ = false; // then not before the gacha changes
        };
        StateWaitBeginLoadStage stateWaitBeginLoadStage_{*this};
        StateWaitStage stateWaitStage_{*this};
        // Must stay above the next two: members are built in this order, and the constructor hands
        // this one to the target as the parent of their states.
        StateCheckGacha stateCheckGacha_{*this};
        std::unique_ptr<StateIdle> stateIdle_;
        std::unique_ptr<StateWaitModel> stateWaitModel_;
    };

protected:
    friend class StateMachine;
    // Called while Base::show() runs, so what a subclass sets up after Base::show() isn't there
    // yet. The machine owns the result.
    virtual std::unique_ptr<StateMachine::StateIdle> getStateIdle(StateMachine::StateCheckGacha& parent) = 0;
    virtual std::unique_ptr<StateMachine::StateWaitModel> getStateWaitModel(StateMachine::StateCheckGacha& parent);

    bool IsLoadingNow() const { return bool(loadingHbl_); }
    // Also false while changeModel() is loading, although the stage stands.
    bool IsLoaded() const { return !IsLoadingNow() && stageBldr_.Stage(); }
    // A null chara leaves no stage, and onComplete isn't called.
    void createStage(std::shared_ptr<UserData::Chara> chara, std::function<void()> onComplete);
    void changeModel(std::shared_ptr<UserData::Chara> chara, bool waitEndAnim, std::function<void()> onComplete);
    void refreshMonitor();
    std::string getGachaPlayWarnMsg(CostType costType) const;
    void onClickDetail();

    engine::Ref<::UI::UIButtonEx> gachaDetailBtn_;
    engine::Ref<MonitorUI::Base> monitorUI_;
    engine::Ref<engine::RectTransform> stageArea_; // where the stage shows through; else stageVpRect_
    engine::Rect stageVpRect_;
    TexManager* texMngr_ = nullptr;
    // Null before show() and after releaseStage().
    std::unique_ptr<StateMachine> stateMachine_;
    // Shared by createStage() and changeModel(), so the later call replaces the load of the
    // earlier one.
    engine::Serial loadingHbl_;
    StageBuilder stageBldr_;
    GachaManager::EntryPtr entryInfo_; // that the stage was built for
};

// Puts the template of a category into the view.
class Handler : public ComponentEx {
public:
    void setup(GachaView::Main* parent, TexClusterForImage::ManagerRoot* texMngr);
    void load(const std::string& templateName);
    void update(float dt);
    CategoryRoot::Base* Body() const { return body_; } // null while it loads
    void fields(engine::Fields& f) override;

private:
    void loadNext();

    engine::Ref<engine::RectTransform> root_;
    engine::Ref<engine::Object> blackCurtain_;
    // They differ while a load is still to be started: load() sets them apart, and the next
    // update() acts on it.
    std::string templateNameCur_, templateNameNext_;
    engine::Serial loadingHdl_;
    engine::Ref<GachaView::Main> parent_;
    TexClusterForImage::ManagerRoot* texMngr_ = nullptr;
    engine::Ref<CategoryRoot::Base> body_;
};

}

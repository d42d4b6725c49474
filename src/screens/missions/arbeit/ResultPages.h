/*
 * Declares the pages that show the outcome of tasks and projects, built in layers. ResultCore
 * holds the picture, texts, button and delayed rewards, FinishedTasksCore adds a list of finished
 * tasks, and the three Main classes differ in prefab, request and what they add. Each Main loads
 * its Answer in preLoadingProcess and takes it in setup.
 */
#pragma once
#include "base/Hash.h"
#include "net/webapi/records/Arbeit.h"
#include "screens/missions/arbeit/ArbeitSubPage.h"
#include "user/ArbeitData.h"

namespace Common::Arbeit::PlaceView {
class Body;
}
namespace UI {
class UIButtonEx;
class UITextEx;
}

// What side jobs have brought. The player has it already when one of these pages is shown; some seconds later she also
// sees it, or as soon as she goes on.
namespace Common::Arbeit::Window::SubPages {

// "スコア 20　大成功！"
std::string outcomeOf(const UserData::ArbeitData::TaskData& task);

// Left by its own button only.
class ResultCore : public SubPageCore {
public:
    bool IsVisibleBackBtn() const override { return false; }
    void fields(engine::Fields& f) override;

protected:
    using TexManager = TexClusterForImage::ManagerRoot;
    using Rewards = WebApi::Records<WebApi::Decoder::CommonRewardType>;
    bool onTappedBackBtnCore() override { return false; }
    // To be called from a page's setup, once the answer is in the player's state; charaIds may be
    // empty, and empty rewards mean no window.
    void show(TexManager* texManager, base::Hash prjId, const std::vector<base::Hash>& charaIds, const Rewards& rewards,
              std::function<void()> onSubmit);

    engine::Ref<PlaceView::Body> place_;
    engine::Ref<::UI::UITextEx> name_, desc_;
    engine::Ref<::UI::UIButtonEx> submitBtn_;

private:
    // Set while the rewards wait to be shown; empty before, after, and when there are none.
    engine::Serial untilRewards_;
};

// Lists the tasks that were finished.
class FinishedTasksCore : public ResultCore {
public:
    void fields(engine::Fields& f) override;

protected:
    // Compares the tasks kept from before the answer with the present ones, so it relies on
    // preLoadingProcess having run.
    void showTasks(TexManager* texManager, const Rewards& rewards, std::function<void()> onSubmit);

private:
    engine::Ref<::UI::UITextEx> result_;
};

namespace ResultTask {

class Main : public SubPageBaseT<Main, WebApi::Decoder::Api::Arbeit::EndTask, FinishedTasksCore> {
public:
    using Answer = WebApi::Decoder::Api::Arbeit::EndTask;
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "ArbeitWin_SubPage_ResultTask"; }
        engine::Stream<Answer> preLoadingProcess(const engine::Unit&) override;
    };
    // Static because the task list sets it before this page exists.
    static inline bool debugForceEndTask_g = false; // the next time the server shall end them at once
    void setup(TexManager* texManager, const Answer& answer, std::function<void()> onSubmit);
};

}

namespace ResultMid {

class Main : public SubPageBaseT<Main, WebApi::Decoder::Api::Arbeit::InspectProject, FinishedTasksCore> {
public:
    using Answer = WebApi::Decoder::Api::Arbeit::InspectProject;
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "ArbeitWin_SubPage_ResultMid"; }
        engine::Stream<Answer> preLoadingProcess(const engine::Unit&) override;
    };
    void setup(TexManager* texManager, const Answer& answer, std::function<void()> onSubmit);
};

}

namespace ResultComp {

// Builds on ResultCore directly, since it counts results over the whole project instead of listing
// tasks.
class Main : public SubPageBaseT<Main, WebApi::Decoder::Api::Arbeit::EndProject, ResultCore> {
public:
    using Answer = WebApi::Decoder::Api::Arbeit::EndProject;
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "ArbeitWin_SubPage_ResultComp"; }
        engine::Stream<Answer> preLoadingProcess(const engine::Unit&) override;
    };
    // prjId must be the project just ended, as it decides the page's picture and texts.
    void setup(TexManager* texManager, base::Hash prjId, const Answer& answer, std::function<void()> onSubmit);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> veryGood_, good_, failure_, score_;
};

}

}

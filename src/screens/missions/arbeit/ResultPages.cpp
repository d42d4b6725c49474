/*
 * Fetches what finished tasks, an inspection or a finished project have brought, and shows it on a
 * page. Each page's preLoadingProcess sends its request through taken, which keeps the old tasks
 * in oldTasks_g, writes the answer into the player's state and then passes it on. setup afterwards
 * compares or counts those old tasks. ResultCore::show sums the rewards and opens their window
 * after a delay, or at the first press of the button if that comes sooner.
 */
#include "screens/missions/arbeit/ResultPages.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "net/webapi/caller/Arbeit.h"
#include "screens/missions/arbeit/PlaceView.h"
#include "screens/shop/RewardWin.h"
#include "tables/MessageTableAccessor.h"
#include "tables/missions/Arbeit_ProjectTableAccessor.h"
#include "tables/missions/Arbeit_TaskTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingEffect.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Common::Arbeit::Window::SubPages {

using base::Hash;
using engine::Stream;
using engine::Unit;
using Task = UserData::ArbeitData::TaskData;

// In seconds; the text in provisional() names the same number, so both change together.
constexpr float RewardDelay = 5;

static std::string words(const char* key, const char* own) { return MessageTableAccessor::getMessageOr(key, own); }
static std::string provisional() {
    return words("ARBEIT_MSG_RESULT_NOTE", "*5秒後に報酬ウィンドウを表示しますが、仮の演出です");
}

// The tasks as they were before the last answer. One page is open at a time, and fills it first.
static base::OrderedMap<int64_t, Task> oldTasks_g;

// The answer reaches the player's state although she leaves meanwhile.
template <class Answer>
static Stream<Answer> taken(std::function<void(std::function<void(const Answer&)>)> call) {
    // Must be copied before the call, since the answer's update changes the very tasks that the
    // pages compare with.
    oldTasks_g = data().progressData.Tasks();
    engine::OneShotSubject<Answer> told;
    // The callback holds its own copy of told, as it may run after this function has returned.
    call([told](const Answer& answer) {
        const auto result = answer.Result();
        UserStatus::Instance()->updateUserParams(result.Inventory(), result.Resource(),
                                                 WebApi::Decoder::CommonMaxResourceType());
        data().progressData.update(result.ArbeitProgress());
        // Last, so that whoever builds a page from the answer finds the state already updated.
        told.next(answer);
        told.complete();
    });
    return LoadingEffect::playWithStream(told.stream(), LoadingEffect::Type::Connecting, 0.3f);
}

// Each task pays by itself; of what can be counted one sees the sum.
static RewardWin::Rwd added(const RewardWin::Rwd& rewards) {
    RewardWin::Rwd sum;
    for (const auto& reward : rewards.entries) {
        // Only entries without a uniqId merge: 3 and 2 of one catalogue id become 5, while two
        // entries with a uniqId stay two.
        const auto same = std::ranges::find_if(sum.entries, [&](const auto& entry) {
            return !entry.uniqId && !reward.uniqId && entry.catalogId == reward.catalogId;
        });
        // push_back gives void, so the addition is cast to void to let both branches have one
        // type.
        same == sum.entries.end() ? sum.entries.push_back(reward) : void(same->amount += reward.amount);
    }
    return sum;
}

// --- what they have in common

void ResultCore::fields(engine::Fields& f) {
    f("place_", place_);
    f("name_", name_);
    f("desc_", desc_);
    f("submitBtn_", submitBtn_);
}

void ResultCore::show(TexManager* texManager, Hash prjId, const std::vector<Hash>& charaIds, const Rewards& rewards,
                      std::function<void()> onSubmit) {
    place_->setup(texManager, PlaceView::pictureOf(prjId), charaIds);
    const auto& projects = *Singleton<Arbeit_ProjectTableAccessor>::Instance();
    name_->setText(Configs::getMessageStr(projects.getName(prjId)));
    desc_->setText(Configs::getMessageStr(projects.getDesc(prjId)));
    const RewardWin::Rwd brought = added(RewardWin::Rwd(rewards));
    const auto tell = [=](std::function<void()> onClose) {
        RewardWin::Body::create(Configs::getMessageStr("ITEM_SHOP_MSG_REWARD_WIN_TITLE"), texManager, brought,
                                {.onClose = std::move(onClose)});
    };
    if (!brought.entries.empty())
        untilRewards_ = engine::timer(RewardDelay).bindTo(*this).subscribe([=, this](int64_t) {
            // Cleared first, so that a press after the window has opened goes on instead of
            // opening it again.
            untilRewards_ = nullptr;
            tell({});
        });
    submitBtn_->onClick.add([=, this] {
        // Empty when there was nothing to show or the window has opened already.
        if (!untilRewards_) return onSubmit();
        untilRewards_ = nullptr; // who doesn't wait sees them now, and goes on after that
        // The page may be gone by the time the window closes; onSubmit then isn't called.
        tell(engine::whileAlive(*this, onSubmit));
    });
    confirmBy(submitBtn_);
}

void FinishedTasksCore::fields(engine::Fields& f) {
    ResultCore::fields(f);
    f("result_", result_);
}

// Whatever is neither VeryGood nor Good counts as a failure here.
static std::string ratingOf(Task::ResultType result) {
    switch (result) {
    case Task::ResultType::VeryGood: return words("ARBEIT_MSG_RATING_GREAT", "*評価 VeryGood");
    case Task::ResultType::Good: return words("ARBEIT_MSG_RATING_GOOD", "*評価 Good");
    default: return words("ARBEIT_MSG_RATING_FAILURE", "*評価 Failer");
    }
}

std::string outcomeOf(const Task& task) {
    return base::format(words("ARBEIT_MSG_SCORE", "*スコア {0}"), task.Score()) + "　" + ratingOf(task.Result());
}

void FinishedTasksCore::showTasks(TexManager* texManager, const Rewards& rewards, std::function<void()> onSubmit) {
    const auto& tasks = *Singleton<Arbeit_TaskTableAccessor>::Instance();
    std::string text;
    std::vector<Hash> back;
    for (const auto& [id, old] : oldTasks_g) {
        const Task* task = data().progressData.Tasks().find(id);
        // Listed are just the tasks that this answer ended: Ongoing before and Finished now. One
        // that was Finished already, is still Ongoing or has vanished is passed over.
        if (old.Status() != Task::StatusType::Ongoing || !task || task->Status() != Task::StatusType::Finished)
            continue;
        // These are the characters as assigned before the answer; they are shown in the picture.
        back.insert(back.end(), old.AssignedUnitIds().begin(), old.AssignedUnitIds().end());
        text += "<b>" + Configs::getMessageStr(tasks.getName(task->infoId)) + "</b>\n" + outcomeOf(*task) + "\n";
    }
    if (text.empty()) text = words("ARBEIT_MSG_RESULT_NONE", "");
    result_->setText(text + provisional());
    show(texManager, data().progressData.PrjId(), back, rewards, std::move(onSubmit));
}

// --- the pages

namespace ResultTask {

COMPONENT(Main)

Stream<Main::Answer> Main::StaticParameters::preLoadingProcess(const Unit&) {
    return taken<Answer>([](std::function<void(const Answer&)> take) {
        const base::Value::Map forced{{"is_force_end", true}};
        // The flag is read when the request is sent and cleared when its answer comes, so without
        // an answer the next request is forced too.
        WebApi::Caller::api_arbeit_end_task(debugForceEndTask_g ? forced : base::Value::Map(),
                                            [take](const Answer& answer) {
                                                debugForceEndTask_g = false;
                                                take(answer);
                                            });
    });
}

void Main::setup(TexManager* texManager, const Answer& answer, std::function<void()> onSubmit) {
    showTasks(texManager, answer.Result().Rewards(), std::move(onSubmit));
}

}

namespace ResultMid {

COMPONENT(Main)

Stream<Main::Answer> Main::StaticParameters::preLoadingProcess(const Unit&) {
    return taken<Answer>([](std::function<void(const Answer&)> take) {
        WebApi::Caller::api_arbeit_inspect_project({}, std::move(take));
    });
}

void Main::setup(TexManager* texManager, const Answer& answer, std::function<void()> onSubmit) {
    showTasks(texManager, answer.Result().Rewards(), std::move(onSubmit));
}

}

namespace ResultComp {

COMPONENT(Main)

void Main::fields(engine::Fields& f) {
    ResultCore::fields(f);
    f("veryGood_", veryGood_);
    f("good_", good_);
    f("failure_", failure_);
    f("score_", score_);
}

Stream<Main::Answer> Main::StaticParameters::preLoadingProcess(const Unit&) {
    return taken<Answer>(
        [](std::function<void(const Answer&)> take) { WebApi::Caller::api_arbeit_end_project({}, std::move(take)); });
}

void Main::setup(TexManager* texManager, Hash prjId, const Answer& answer, std::function<void()> onSubmit) {
    // The id is given by the caller, because progressData has taken the answer already and needn't
    // name this project any more.
    show(texManager, prjId, {}, answer.Result().Rewards(), std::move(onSubmit));
    int64_t counts[3] = {}, score = 0;
    for (const auto& [id, task] : oldTasks_g) {
        // A result outside the three counted ones adds to no count, yet its score goes into the
        // total. VeryGood 20, VeryGood 30 and Good 10 give counts of 2, 1 and 0 and a total of 60.
        if (const size_t result = size_t(task.Result()); result < std::size(counts)) counts[result]++;
        score += task.Score();
    }
    veryGood_->setText(
        base::format(words("ARBEIT_MSG_COUNT_GREAT", "*大成功 {0}"), counts[size_t(Task::ResultType::VeryGood)]));
    good_->setText(base::format(words("ARBEIT_MSG_COUNT_GOOD", "*成功 {0}"), counts[size_t(Task::ResultType::Good)]));
    failure_->setText(
        base::format(words("ARBEIT_MSG_COUNT_FAILURE", "*失敗 {0}"), counts[size_t(Task::ResultType::Failer)]));
    score_->setText(base::format(words("ARBEIT_MSG_TOTAL", "*トータルスコア {0}"), score) + "\n\n" + provisional());
}

}

}

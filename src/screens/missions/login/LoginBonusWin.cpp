/*
 * Plays the login bonus as one sequence: a countdown if there is one, then for each event that is
 * due its sheet, followed by the notes of its rewards. `show` checks that there are records at
 * all, loads the root template and starts `play` on a new instance of it. `play` is a coroutine
 * that waits on a callback handed to each window, so a window that never calls it holds up all
 * that follows. `onClose` gives control back to the caller, also where nothing is shown or the
 * template can't be had.
 */
#include "screens/missions/login/LoginBonusWin.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "assets/SceneResources.h"
#include "core/Diagnostics.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "engine/Report.h"
#include "net/webapi/records/CommonMission.h"
#include "net/webapi/records/CommonReward.h"
#include "screens/missions/login/CountDown.h"
#include "screens/missions/login/LoginBonusSheet.h"
#include "screens/shop/RewardWin.h"
#include "tables/missions/Event_LoginTableAccessor.h"
#include "ui/covers/LoadingMark.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/pages/FramePageController.h"
#include <algorithm>

namespace Common::LoginBonusWin {

COMPONENT(Root)

using engine::Object;
using engine::Ref;
using engine::Stream;
using Bonus = WebApi::Decoder::CommonEventLoginBonusType;

void Root::fields(engine::Fields& f) { f("windowRoot_", windowRoot_); }

// A path that the converter doesn't know gives an empty string, which sends `loadPrefab` to the
// scene resources instead of a bundle.
std::string Root::getAbName(const std::string& name) {
    const IO::AssetPathConverterBase* paths = Configs::AssetPathConverter();
    return paths->checkAssetPath(name) ? paths->convertAssetBundlePath(name) : "";
}

Stream<Ref<Object>> Root::loadPrefab(const std::string& name, std::function<bool(Object&)> isValid) {
    const auto none = Stream<Ref<Object>>::value(nullptr);
    const std::string path = getAbName(name);
    auto load = path.empty() ? SceneResources::loadAsync<Object>(name).value_or(none)
                             : IO::AsyncAssetLoader::loadAssetBundleAssetAsync<Object>(path, name);
    // The error is caught before the check, so a failed load becomes null and takes the same way
    // as a template without the wanted component. Subscribers get a null, not an error, and have
    // to test for it.
    return load
        .catchError([none](std::exception_ptr error) {
            engine::report(error, "a login bonus");
            return none;
        })
        .map([name, isValid](const Ref<Object>& prefab) -> Ref<Object> {
            if (prefab && isValid(*prefab)) return prefab;
            Diagnostics::Error::stop("there is no template for the login bonus: " + name);
            return nullptr;
        });
}

void Root::show(TexMngr* texMngr, const Progresses& progresses, const CountDownRecord& countDown, bool isReplay,
                Action onClose) {
    // Counts records, not events that are due. A list in which no event is due still creates the
    // root; `play` then finds nothing to show, calls `onClose` and removes it.
    const bool hasAny = countDown || (progresses && !progresses.empty());
    if (!hasAny) {
        if (onClose) onClose();
        return;
    }
    // Captures copies, since the load may finish after the caller's references have gone.
    loadPrefab<Root>("LoginBonusRoot").subscribe(connecting([=](const Ref<Root>& prefab) {
        if (prefab) {
            Root* root = engine::instantiate(prefab, Pages::FramePageController::WindowRoot());
            root->start(root->play(texMngr, progresses, countDown, isReplay, onClose));
        } else if (onClose) {
            onClose(); // whoever waits for it goes on
        }
    }));
}

// Those that have something to show today, the most important first.
static std::vector<Bonus> dueOnes(const Root::Progresses& progresses) {
    std::vector<Bonus> due;
    if (!progresses) return due;
    for (const Bonus bonus : progresses) {
        const auto progress = bonus.EventProgress();
        // Looked up in the raw JSON: an event whose key is missing or null is left out.
        const base::Value* rewards = bonus.CoreJson().find("event_rewards");
        if (progress && progress.Status() == 0 && progress.Detail() && rewards && !rewards->isNull())
            due.push_back(bonus);
    }
    const auto& events = *Singleton<Event_LoginTableAccessor>::Instance();
    auto priority = [&](const Bonus& bonus) {
        return events.getSortPriority(StrId::cnv(bonus.EventProgress().Detail().EventLoginId()));
    };
    // Ascending and stable, so the lowest number comes first and equal ones keep the order of the
    // records: A, B, C with priorities 2, 1, 1 become B, C, A.
    std::ranges::stable_sort(due, {}, priority);
    return due;
}

// Takes its arguments by value because the coroutine lives on after the call that started it;
// references could dangle after the first wait.
engine::Routine Root::play(TexMngr* texMngr, Progresses progresses, CountDownRecord countDown, bool isReplay,
                           Action onClose) {
    using InputSystem::SystemButtonListener; // between two sheets the page behind doesn't hear the back key
    SystemButtonListener::create(transform(), SystemButtonListener::Priority::Normal, 0.1f);
    if (countDown)
        co_await RxEx::makeFromCB(
            [=, this](Action done) { CountDown::Body::create(texMngr, windowRoot_, countDown, std::move(done)); });
    // At most one sheet has the title: of three events the first gets true and the others false,
    // and in a replay all get false.
    bool isTitleShown = !isReplay;
    for (const Bonus& bonus : dueOnes(progresses)) {
        co_await RxEx::makeFromCB([=, this](Action done) {
            Body::create(Game::TexManager(), windowRoot_, bonus.EventProgress().Detail(), {isTitleShown, isReplay},
                         std::move(done));
        });
        isTitleShown = false;
        // Lives in the coroutine's frame until the wait below is over, which is why the lambda may
        // capture it by reference.
        const std::vector<std::string> notes = Common::RewardWin::Rwd(bonus.EventRewards()).notes;
        co_await RxEx::makeFromCB([&notes, this](Action done) {
            Common::RewardWin::Body::tellNotes(notes, std::move(done), windowRoot_.get());
        });
    }
    // The object goes last, as this routine runs on it; nothing of it may be used after that.
    if (onClose) onClose();
    if (Object* own = object()) engine::destroy(own);
}

}

#include "screens/home/SocialServiceUpdater.h"
#include "app/Configs.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "net/webapi/caller/Mission.h"
#include "net/webapi/records/Mission.h"
#include "platform/Native.h"
#include "platform/NativeDialog.h"
#include "platform/NetworkNative.h"
#include "platform/SocialServiceUtility.h"
#include "screens/shop/GemShopWin.h"
#include "tables/missions/Achievement_MissionTableAccessor.h"
#include "user/UserStatus.h"

namespace Common {

using engine::Unit;
using Done = SocialServiceUpdater::Done;

static Done once(std::function<void()> act) {
    return Done::defer([act = std::move(act)] {
        act();
        return Done::value({});
    });
}

std::string SocialServiceUpdater::getAchievementId(const std::string& missionId) {
    return Singleton<Achievement_MissionTableAccessor>::Instance()->getPlatformId(base::hashName(missionId));
}

Done SocialServiceUpdater::login() {
    return Done::create([](engine::Observer<Unit> observer) {
        Configs::SocialServiceUtility()->login([observer](bool ok) {
            if (ok) return observer.yield({});
            observer.fail(std::runtime_error("login faild"));
        });
        return engine::Subscription();
    });
}

Done SocialServiceUpdater::logout() {
    return Done::defer([] {
        Configs::SocialServiceUtility()->logout();
        return engine::timer(2).asUnit();
    });
}

// --- achievements

static Done unlock(const std::vector<std::string>& ids) {
    Done all = Done::value({});
    for (const std::string& id : ids)
        all = all.concat(Done::defer([id] {
            Configs::SocialServiceUtility()->updateAchievement(id, 100, nullptr);
            return engine::oneFrame();
        }));
    return all;
}

Done SocialServiceUpdater::update() {
    using WebApi::Decoder::Api::Achievement::GetMissions;
    return WebApi::Caller::api_achievement_get_missions()
        .then([](const GetMissions* answer) {
            std::vector<std::string> ids;
            if (answer)
                for (const auto mission : answer->Result().Missions()) {
                    const std::string id = getAchievementId(mission.MissionId().value_or(""));
                    if (mission.RewardStatus() >= 2 && !id.empty()) ids.push_back(id);
                }
            return unlock(ids);
        })
        .then([] { return engine::timer(0.5).asUnit(); });
}

Done SocialServiceUpdater::showAchievements() {
    return login().then([] { return update(); }).then([] {
        return once([] { Configs::SocialServiceUtility()->showAchievements(); });
    });
}

// --- the store

Done SocialServiceUpdater::restorePurchase() {
    const Done isReady = NetworkNative::IsGooglePlayServicesAvailable() ? login() : Done::value({});
    return isReady.delayFrames(1).then([] {
        return once([] {
            GemShopWin::Body::setReprocceingPurchasing(true);
            NetworkNative::setHost(Configs::WebApiHostName());
            NetworkNative::setSidToken(Configs::PlayerToken());
            Native::RestorePurchasedItem(true);
        });
    });
}

Done SocialServiceUpdater::launchReview(bool isFlagSet) {
    return Done::defer([isFlagSet] {
        static constexpr const char *Asked = "os_not_review", *Answered = "os_set_review";
        if (!Singleton<UserStatus>::Valid()) return Done::value({});
        const auto& lessons = UserStatus::Instance()->tutorialData;
        if (isFlagSet && !(lessons.isFinishedFlag(Asked) && lessons.isFinishedFlag(Answered))) return Done::value({});
        return engine::oneFrame().then([isFlagSet] {
            return RxEx::makeFromCB([isFlagSet](std::function<void()> done) {
                const auto text = [](const char* id) { return Configs::getMessageStr(id); };
                const auto onAnswer = [=](int answer) {
                    if (isFlagSet && answer != int(AppCoreInfoAppReview::AgreeState::Later))
                        UserStatus::Instance()->tutorialData.finishFlag(Answered);
                    done();
                };
                const bool isOpen =
                    AppCoreInfoAppReview::show(0, 0, 3,
                                               {Configs::BundleIdentifier(), text("SYSTEM_MSG_SYS_REVIEW_TITLE"),
                                                text("SYSTEM_MSG_SYS_REVIEW_DESC"), text("SYSTEM_MSG_SYS_REVIEW_OK"),
                                                text("SYSTEM_MSG_SYS_REVIEW_NG"), text("SYSTEM_MSG_SYS_REVIEW_DEFER")},
                                               onAnswer, false);
                if (!isOpen) done();
            });
        });
    });
}

}

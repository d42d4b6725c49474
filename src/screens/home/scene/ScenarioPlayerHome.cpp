/*
 * Carries one visit to home from opening to closing, with the stage, the taps and the ways to
 * other pages. open() clears what the last visit left. createStage() takes the stage from the
 * manager's cache or loads it, then starts the stage's own script on a second player linked to
 * this one. That player reaches the places and sets events through root(), so both scripts work on
 * one state. touch() and the focus methods write eventId_, where a new event replaces the one
 * before. close() drops what belongs to the visit, but a cached stage is only hidden.
 */
#include "screens/home/scene/ScenarioPlayerHome.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "avatar/AvatarBuilder.h"
#include "avatar/MirelAvatarProvider.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "engine/drawing/Camera.h"
#include "engine/physics/Collider.h"
#include "scenario/Loads.h"
#include "screens/home/MainPage.h"
#include "screens/home/scene/AnimTrigger.h"
#include "screens/home/scene/HomePlayers.h"
#include "screens/home/scene/HomeStage.h"
#include "screens/home/scene/HomeStageManager.h"
#include "script/ScrArg.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/home/BannerTableAccessor.h"
#include "tables/home/Home_StageTableAccessor.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/Toast.h"
#include "user/Lessons.h"

namespace Scenario {

COMPONENT(ScenarioPlayerHome)

using base::Hash, base::hashName;
using Diagnostics::Error;
using engine::Routine;
using EventId = ScenarioPlayerHome::EventId;

// Defaulted here because the header only declares the types behind several of the Refs.
ScenarioPlayerHome::ScenarioPlayerHome() = default;
ScenarioPlayerHome::~ScenarioPlayerHome() = default;

// --- whose it is

void ScenarioPlayerHome::setManager(Home::HomeStageManager* manager) { manager_ = manager; }

void ScenarioPlayerHome::setHomeTopPage(Pages::Frame::HomeTop::MainPage* page, bool isDresserView) {
    homeTopPage_ = page;
    isDresserView_ = isDresserView;
}

// Null without a parent, and also when the parent is another kind of player.
ScenarioPlayerHome* ScenarioPlayerHome::homeParent() const { return dynamic_cast<ScenarioPlayerHome*>(linkedParent()); }

// Climbs until a player has no home parent. From the stage's player that leads to the page's
// player, which createStage() passes as parent; a player without a parent is its own root. The
// links must not form a circle, or the loop wouldn't end.
const ScenarioPlayerHome& ScenarioPlayerHome::root() const {
    const ScenarioPlayerHome* player = this;
    while (const ScenarioPlayerHome* parent = player->homeParent()) player = parent;
    return *player;
}

void ScenarioPlayerHome::reportLinked() const {
    if (linkedParent()) Error::stop(" リンク先プレイヤーはサポートしていません。");
}

// Falls back on the registered player when there is no manager, or when the manager has no player
// of that kind.
static ScenarioPlayer* serviceOr(ScenarioPlayer* player) {
    return player ? player : ServiceLocator<ScenarioPlayer>::Instance().get();
}
ScenarioPlayer* ScenarioPlayerHome::Player() const {
    return serviceOr(manager_ ? manager_->ScenarioPlayer() : nullptr);
}
ScenarioPlayer* ScenarioPlayerHome::HomeGame() const {
    return serviceOr(manager_ ? manager_->HomeGamePlayer() : nullptr);
}

// --- a visit

Routine ScenarioPlayerHome::open() {
    linkReady_ = false;
    scriptEventEnabled_ = true;
    dressPreAvatar_ = dressNewAvatar_ = nullptr;
    focusAvatarCtrl_ = std::make_unique<HomeCtrl>(*this);
    // The places outlive a visit, so they must be emptied when the number of characters changes.
    // updateForceReset() has to follow, or the next visit would empty them and show the toast
    // again.
    if (manager_ && manager_->isForceReset()) {
        resetNodeCache();
        isDresserView_ = false;
        Common::Toast::tell("TOAST_MSG_HOME_CACHE_RESET");
        manager_->updateForceReset();
    }
    evalCollaboration();
    co_await ScenarioPlayer::open();
}

Routine ScenarioPlayerHome::close(bool forceClose) {
    if (!isOpen()) co_return;
    if (dressNewAvatar_) dressNewAvatar_->destroy(); // nobody else knows her yet
    dressPreAvatar_ = dressNewAvatar_ = nullptr;
    focusAvatarCtrl_ = nullptr;
    if (bannerManager_) bannerManager_->release();
    bannerId_ = {};
    collaboNM_ = nullptr;
    // The stage may be used again, so its triggers are reset now, or the next visit would find
    // them as this one left them.
    if (auto* triggers = onStage<Home::AnimTrigger::Manager>()) triggers->reset();
    co_await ScenarioPlayer::close(forceClose);
}

// The stage is only hidden: the next visit begins on it.
void ScenarioPlayerHome::destroyModels() {
    // With no manager or no cached stage there is nothing to keep, and the base class does the
    // clearing.
    if (!manager_ || !manager_->HomeCache().isExistCache()) return ScenarioPlayer::destroyModels();
    resetModelList();
    theater_.deactivate();
    resetLayouter();
}

void ScenarioPlayerHome::unloadResources() { Game::gcCollect(); }

void ScenarioPlayerHome::eachUpdate() {
    ScenarioPlayer::eachUpdate();
    if (focusAvatarCtrl_) focusAvatarCtrl_->update();
    fadeNeighbours();
}

// --- the stage

// By day or by night, from the hours that its row names.
static bool isDay(const Home_StageTableAccessor& stages, Hash stage) {
    // The clocks in the table are compared with Japanese time, whatever the zone of the device.
    const base::DateTime now = Timer::ServerClock::CurrentJP();
    const auto begins = [now](const std::string& clock) {
        const base::DateTime at = base::DateTime::parse(clock, now);
        // Only the time of day counts, set on today's date. The comparison is strict: at the very
        // second of the start it hasn't begun yet.
        return (now.date() + at.timeOfDay()).unixSeconds() < now.unixSeconds();
    };
    // With day from 06:00 and night from 18:00, 12:00 is day, 19:00 is night since night has
    // begun, and 03:00 is night since day hasn't. Day must therefore start before night within one
    // date; a night start of 01:00 would leave no day at all.
    return !begins(stages.getNightStartClock(stage)) && begins(stages.getDayStartClock(stage));
}

// setupStage() gets no argument, so theater_.stage must be set first.
void ScenarioPlayerHome::takeStage(PageCommon::TheaterStage* stage) {
    theater_.stage = stage;
    setupStage();
    gimmick_.setup(stage, &otherModels_);
}

// Without the new stage the old one stays.
Routine ScenarioPlayerHome::createStage(ScrArg name) {
    reportLinked();
    const Hash stageId = hashName(name.Str().value_or(""));
    const auto stages = Singleton<Home_StageTableAccessor>::Instance();
    const bool day = isDay(*stages, stageId);
    const std::string model = day ? stages->getDaytimeModel(stageId) : stages->getNighttimeModel(stageId);
    const std::string script = day ? stages->getDaytimeSubScript(stageId) : stages->getNighttimeSubScript(stageId);
    // The cache goes by model, not by stage id: the same stage is loaded anew when night brings
    // another model, and kept when both share one.
    const Hash modelId = hashName(model);

    auto* cache = manager_ ? &manager_->HomeCache() : nullptr;
    if (cache && cache->isMatchedCache(modelId)) {
        takeStage(cache->Stage());
    } else {
        using Template = engine::Ref<engine::Object>;
        // Shared with the callback, which fills it while this routine waits, so the result doesn't
        // hang on a local variable of either.
        const auto arrived = std::make_shared<engine::Ref<PageCommon::TheaterStage>>();
        keepLoad<Template>(theater_.disp, loadAsset<engine::Object>(model), "ステージの生成に失敗",
                           [arrived, model](const Template& source) {
                               engine::Object* copy = engine::instantiate(source.get());
                               copy->setActive(false); // until it is set up
                               *arrived = copy->get<PageCommon::TheaterStage>();
                               if (*arrived) return;
                               engine::destroy(copy);
                               Error::stop("\"" + model + "\" has no TheaterStage");
                           });
        while (theater_.disp) co_await engine::nextFrame();
        PageCommon::TheaterStage* made = *arrived;
        // Nothing is replaced before the new stage has arrived. A failed load leaves `made` null,
        // and both the old stage and the cache as they were.
        if (made) {
            if (theater_.stage) engine::destroy(theater_.stage->object());
            if (cache) cache->setCache(modelId, made);
        }
        // After a failed load the old stage is set up again. If there is none either, the
        // onStage() lookups below give null.
        if (made || theater_.stage) takeStage(made ? made : theater_.stage.get());
    }
    theater_.stageId = stageId;
    theater_.stageName = cache ? cache->Name() : modelId;

    // These components sit on the stage, so each new stage needs a new lookup. It must precede
    // changeBanner(), which gets the kept id again because it may have been chosen before this
    // stage existed.
    bannerManager_ = onStage<Home::BannerManager>();
    changeBanner(bannerId_);
    collaboNM_ = onStage<Home::CollaboNodeManager>();
    if (collaboNM_) collaboNM_->setup();
    setupStageScript(script, request_->layouterParent, this);
}

void ScenarioPlayerHome::setupStageScript(const std::string& scriptName, engine::Object* layoutParent,
                                          ScenarioPlayerHome* parent) {
    // Both are required even for an empty script name, which otherwise just means that the stage
    // has no script.
    if (!stagePlayer_ || !manager_) return Error::stop(" ステージ制御プレイヤーがnullです");
    if (!scriptName.empty()) manager_->request(*stagePlayer_, scriptName, layoutParent, parent);
}

// The id is remembered even while no stage can show it. Zero, or an id that the table lacks, takes
// the banner down.
void ScenarioPlayerHome::changeBanner(Hash bannerId) {
    bannerId_ = bannerId;
    if (!bannerManager_) return;
    const auto banners = Singleton<BannerTableAccessor>::Instance();
    if (bannerId.value && banners->containsKeyHash(bannerId))
        bannerManager_->setup(banners->getImage(bannerId));
    else
        bannerManager_->release();
}

// --- the page

std::optional<ScenarioPlayerHome::Ids> ScenarioPlayerHome::UnreadScenarioActress() const {
    return homeTopPage_ ? homeTopPage_->UnreadScenarioActress() : std::nullopt;
}

void ScenarioPlayerHome::curtainCtrl(bool open) {
    if (!homeTopPage_) return;
    homeTopPage_->curtainCtrl(open);
    homeTopPage_->loadingIcon(!open);
}

bool ScenarioPlayerHome::transPage(const std::string& page) {
    using Controller = Pages::FramePageController;
    using Pages::Frame::ArmamentTop::BackPage;
    // These two pages are about one character, so somebody must be in front; a hash of 0 means
    // nobody.
    if (page == "scenario" || page == "hanger") {
        const Hash focused = getFocusCbaseId();
        if (!focused.value) return false;
        if (page == "scenario")
            Controller::transScenaListPage(focused, BackPage::Home);
        else
            Controller::transHangerPage(focused, Pages::Frame::Hanger::PageBackType::Home);
    } else if (page == "story" || page == "update") {
        Controller::transQuestPage(page == "update", false);
    } else if (page == "chara") {
        Controller::transCharaListPage(false, BackPage::Home);
    } else if (page == "party") {
        Controller::transPartyTopPage();
    } else if (page == "gacha") {
        Controller::transGachaPage({}, false);
    } else if (page == "config") {
        Controller::transConfigPage();
    } else {
        Error::stop("transPage leads to no page called \"" + page + "\"");
    }
    return true;
}

// --- what the player touches

static std::optional<EventId> eventOf(Home::TouchCollision::EventId touched) {
    using Touched = Home::TouchCollision::EventId;
    // The two enums number differently, so a cast would go wrong: HomeSwitch is 2000 here, but
    // 2000 is HomeTap0 for scripts, and CharaSwitch is 3000.
    switch (touched) {
    case Touched::HomeTap0: return EventId::HomeTap0;
    case Touched::HomeTap1: return EventId::HomeTap1;
    case Touched::HomeTap2: return EventId::HomeTap2;
    case Touched::HomeSwitch: return EventId::CharaSwitch;
    case Touched::DressTap0: return EventId::DressTap0;
    case Touched::DressTap1: return EventId::DressTap1;
    case Touched::DressTap2: return EventId::DressTap2;
    default: return std::nullopt;
    }
}

void ScenarioPlayerHome::touch() {
    constexpr float Reach = 10;
    const auto* control = TheaterStage() ? TheaterStage()->cameraCtrl() : nullptr;
    if (!scriptEventEnabled_ || !control || !fingerInput_.IsLastTapped || !fingerInput_.LastTappedParam.isShortTap)
        return;
    const engine::Ray ray = control->Camera()->screenRay(fingerInput_.LastTappedParam.lastPos);
    engine::RayHit hit;
    // The nearest hit alone counts, so whatever stands before a character takes the tap. Hitting
    // nothing within reach is an event, too.
    if (!engine::Contacts::nearest(ray.origin, ray.direction, Reach, engine::LayerMask{-1}, hit)) {
        eventId_ = EventId::InvelidTap;
        return;
    }
    const engine::Object& touched = *hit.collider->object();
    if (const auto* part = touched.get<Home::TouchCollision>()) {
        const bool isSwitch = part->Event() == Home::TouchCollision::EventId::HomeSwitch;
        // Leaves before the event and the target are set, so the script doesn't learn of the tap.
        if (isSwitch && Lessons::isLearning()) return; // the lessons are about who is in front
        if (const auto event = eventOf(part->Event())) eventId_ = *event;
        // CharaSwitch doesn't tell who was tapped; the index of her place is kept beside it.
        if (isSwitch) switchTarget_ = part->Info();
        return;
    }
    // Playing the trigger doesn't use up the tap: the same object can also raise an event below.
    if (auto* trigger = touched.get<Home::TouchAnimTrigger>()) trigger->play();
    // The numbers are cast unchecked, so those set on responders and banners must be values of
    // EventId. A responder goes before a banner.
    if (const auto* responder = touched.get<TouchResponder>())
        eventId_ = EventId(responder->EventId());
    else if (const auto* banner = touched.get<Home::Banner>())
        eventId_ = EventId(banner->EventId);
}

// --- events

void ScenarioPlayerHome::setEvent(EventId event) { root().eventId_ = event; }

// The given event stands unless one is kept for her, which is used once. With PutonDress kept,
// Focus0 first yields 6000, and the next time 7000.
void ScenarioPlayerHome::setFocusEvent(EventId event) {
    eventId_ = event;
    const Hash focused = getFocusCbaseId();
    if (!focused.value || actressMood_.empty()) return;
    const auto mood = actressMood_.find(Singleton<Chara_BaseTableAccessor>::Instance()->getExActressId(focused));
    if (mood == actressMood_.end()) return;
    eventId_ = mood->second;
    actressMood_.erase(mood);
}

// A second call for the same actress replaces the event that was waiting.
void ScenarioPlayerHome::setOverrideFocusEvent(Hash exActressId, EventId mood) { actressMood_[exActressId] = mood; }

// Asks the direct parent, so a linked player's own flag has no effect here.
bool ScenarioPlayerHome::isScriptEventEnabled() const {
    const ScenarioPlayerHome* parent = homeParent();
    return parent ? parent->scriptEventEnabled_ : scriptEventEnabled_;
}

// A dresser avatar on either side means that a change is under way. The place in front may also
// have no finished avatar yet, so her model is looked up and must be present and active.
bool ScenarioPlayerHome::isAllowOperation() const {
    if (dressPreAvatar_ || dressNewAvatar_ || !focusNodeInfo_ || !pageEventEnabled_) return false;
    const auto avatar = getLinkedAvatarModels(focusNodeInfo_->avatarHandle);
    if (!avatar || avatar->dispose || avatar->addAnimDisp) return false;
    return avatar->provider() && avatar->provider()->object()->isActive();
}

}

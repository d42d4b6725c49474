// What the scripts of home can call.
#include "app/Game.h"
#include "app/OptionParameters.h"
#include "app/Suppression.h"
#include "avatar/AvatarBuilder.h"
#include "avatar/MirelAvatar.h"
#include "avatar/MirelAvatarProvider.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "net/webapi/records/Home.h"
#include "scenario/DateTimeBinder.h"
#include "scenario/ScriptFunctions.h"
#include "screens/home/MainPage.h"
#include "screens/home/scene/AnimTrigger.h"
#include "screens/home/scene/ScenarioPlayerHome.h"
#include "screens/minigames/shooting/Shooting.h"
#include "sound/Player.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/TableExType.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/characters/Ex_ActressTableAccessor.h"
#include "tables/scenario/Home_ScenarioTableAccessor.h"
#include "user/UserStatus.h"

namespace Scenario {

using base::Hash, base::hashName;
using Diagnostics::Error;
using engine::nextFrame, engine::Routine;
using Home::NodeInfo;

// A function may be called after its player has gone, so they hold a Ref.
struct HomeFunctions {
    using Binder = FunctionUtil::FunctionBinder;
    using Player = engine::Ref<ScenarioPlayerHome>;
    using EventId = ScenarioPlayerHome::EventId;

    static Hash id(const ScrArg& arg) { return Util::convArgtoHash(arg); }
    // An argument without a string becomes an empty one, so callers needn't test for it.
    static std::string text(const ScrArg& arg) { return arg.Str().value_or(""); }
    // That of the page where the script belongs to the stage or to a scene.
    static ScenarioPlayerHome& parentOr(Player p) { return p->homeParent() ? *p->homeParent() : *p; }

    static void bindQuestions(Binder& binder, Player p);
    static void bindPage(Binder& binder, Player p);
    static void bindPlaces(Binder& binder, Player p);
    static void bindCharacters(Binder& binder, Player p);
    static void bindScenes(Binder& binder, Player p);

    static bool isBirthday(const ScenarioPlayerHome& player, const std::string& whose);
    static int badgeCount(Pages::Frame::HomeTop::MainPage* page, int64_t category);
    static float cameraPos(const ScenarioPlayerHome& player, const std::string& axis);
    // These routines take their arguments by value because they go on after the call that made
    // them has returned; a reference to a script's argument could dangle by then.
    static Routine playForcusHomeScenario(Player p, std::string label, bool isWaiting);
    static Routine playHomeGame(Player p, std::string script, std::string label);
    static Routine startShootingGame(Player p, engine::Ref<engine::Object> cameraNode);
};

// Adds the functions of home to those of the base player. The questions are a group of their own
// because the scenes and games started further down bind them again for their scripts, without the
// functions that change the page.
void ScenarioPlayerHome::bind(FunctionUtil::FunctionBinder& binder) {
    ScenarioPlayer::bind(binder);
    HomeFunctions::bindQuestions(binder, this);
    HomeFunctions::bindPage(binder, this);
    HomeFunctions::bindPlaces(binder, this);
    HomeFunctions::bindCharacters(binder, this);
    HomeFunctions::bindScenes(binder, this);
}

// --- also for the scenes that home begins

static std::string charaKey(const NodeInfo* place) {
    // Without a place, or with nobody standing there, the key is an empty string.
    return place && place->avatar ? Singleton<Chara_BaseTableAccessor>::Instance()->getId(place->avatar->cbaseId) : "";
}

// Turns a script's index into a place, or null when it is out of range. With two places, 0 and 1
// are found, while -1 and 2 give null, so callers have to test the result.
static const NodeInfo* placeAt(const std::vector<NodeInfo*>& places, int index) {
    return index >= 0 && size_t(index) < places.size() ? places[size_t(index)] : nullptr;
}

// Answers for "user", for "focus", or for a character whose name is hashed to find her row. Only
// month and day are compared, against the current day in Japan, so the year of birth plays no part
// and a date of 29 February matches only in leap years.
bool HomeFunctions::isBirthday(const ScenarioPlayerHome& player, const std::string& whose) {
    // The clock is read once, so month and day belong to the same moment even around midnight.
    const base::DateTime today = Timer::ServerClock::CurrentJP();
    const auto isToday = [today](base::DateTime date) {
        return date.month() == today.month() && date.day() == today.day();
    };
    if (whose == "user") { // the standard one is nobody's
        const base::DateTime own = UserStatus::Instance()->userData.getFreeBirthday();
        const std::string& standard = Singleton<DefinesTableAccessor>::Instance()->cfgDefaultBirthday;
        return own != Timer::Statics::getJPTimeFromTableStr(standard) && isToday(own);
    }
    const NodeInfo* focused = player.getLinkedFocusNodeInfo();
    // "focus" with nobody in focus leaves an empty hash instead of falling back to another
    // character.
    const Hash row = whose != "focus"             ? hashName(whose)
                     : focused && focused->avatar ? focused->avatar->exActressId
                                                  : Hash();
    const std::string birthday = Singleton<Ex_ActressTableAccessor>::Instance()->getBirthday(row);
    // The text is tested before it is converted; a birthday that can't be parsed simply answers
    // no.
    return TableExType::isParse(birthday) && isToday(Timer::Statics::getJPTimeFromTableStr(birthday));
}

void HomeFunctions::bindQuestions(Binder& binder, Player p) {
    binder.bindSA("isBirthday", [p](const ScrArg& whose) { return ScrArg::ret(isBirthday(*p, text(whose))); });
    binder.bindSA("isFocusInMotion", [p] {
        // A missing avatar or model counts as not moving, so a script waiting for her motion to
        // end isn't held up by a figure that isn't there.
        const auto avatar = p->getLinkedAvatarModels(p->getFocusAvatarHandle());
        return ScrArg::ret(avatar && avatar->model() && avatar->model()->IsInMotion());
    });
    binder.bindSA("isDresserView", [p] { return ScrArg::ret(p->isDresserView()); });
    binder.bindSA("isScriptEventEnabled", [p] { return ScrArg::ret(p->isScriptEventEnabled()); });
    binder.bindSA("getFocusCharaId", [p] { return ScrArg::ret(charaKey(p->getLinkedFocusNodeInfo())); });
    binder.bindSA("getSubCharaId", [p](const ScrArg& index) {
        const NodeInfo* place = placeAt(p->root().otherPlaces(true), index.I32());
        // An empty place gives the number 0 here, whereas getFocusCharaId and getCharaId give an
        // empty string. Scripts that compare the result depend on that difference.
        return place && place->avatar ? ScrArg::ret(charaKey(place)) : ScrArg::ret(0);
    });
    binder.bindSA("getCharaId", [p](const ScrArg& index) {
        const auto& places = p->getLinkedNodeInfo();
        // The range is tested here because this list holds smart pointers, while placeAt takes a
        // list of plain ones. An index outside it gives an empty string.
        const bool isOne = index.I32() >= 0 && size_t(index.I32()) < places.size();
        return ScrArg::ret(isOne ? charaKey(places[size_t(index.I32())].get()) : "");
    });
    binder.bindSA("isOtherCamMode", [p] { return ScrArg::ret(p->IsOtherCamMode); });
    binder.bindSA("isClosedCaption", [] {
        return ScrArg::ret(Singleton<Config::OptionParameters>::Instance()->HomeClosedCaption.value());
    });
}

// --- the page, its events and its links

static Routine waitHomeTop(engine::Ref<Pages::Frame::HomeTop::MainPage> page) {
    while (page && page->IsWindowStrm()) co_await nextFrame();
}

// Returns the value of the first badge in the category. -1 means that the page, its info or the
// category is missing, which keeps it apart from a badge whose value is 0.
int HomeFunctions::badgeCount(Pages::Frame::HomeTop::MainPage* page, int64_t category) {
    if (!page || !page->HomeInfo()) return -1;
    for (const auto badge : page->HomeInfo().Badges())
        if (badge.Category() == category) return int(badge.Value());
    return -1;
}

// Asks once per frame until the answer is yes. If it is yes at the first call, the routine ends
// without losing a frame.
static Routine waitParentReady(std::function<bool()> isReady) {
    while (!isReady()) co_await nextFrame();
}

// Waits until take has an event and yields its number as the result for the script. take must also
// clear what it returns, or the next call would deliver the same event again.
static Routine getEvent(std::function<std::optional<int>()> take) {
    for (;;) {
        if (const auto event = take()) {
            co_yield base::Value(int32_t(*event));
            co_return;
        }
        co_await nextFrame();
    }
}

// Functions bound with bindSA do their work within the call. Those bound with bindSAE return a
// routine that can last for several frames, which is how a script waits for the page, its parent
// or an event.
void HomeFunctions::bindPage(Binder& binder, Player p) {
    // Empties the list that addHomeAvatarAnimState appends to; without this, a second setup would
    // add its states after those of the first.
    binder.bindSA("homeMainInit", [p] { p->avatarAnimStateList_.clear(); });
    binder.bindSA("homeSubInit", [p] { p->eventId_ = EventId::Invelid; });
    binder.bindSAE("waitHomeTop", [p] { return waitHomeTop(p->homeTopPage_); });
    // Sets the flag on this player only. Players that have it as their parent wait for it in
    // waitParentReady, and startShootingGame refuses to begin before it is set.
    binder.bindSA("linkReady", [p] { p->linkReady_ = true; });
    binder.bindSAE("waitParentReady", [p] {
        // The parent is looked up once and held as a Ref. Having no parent counts as ready, and so
        // does a parent that goes away during the wait, so the routine can't hang on it.
        return waitParentReady([parent = Player(p->homeParent())] { return !parent || parent->linkReady_; });
    });
    binder.bindSAE("getEvent", [p] {
        return getEvent([p]() -> std::optional<int> {
            if (!p || p->eventId_ == EventId::Invelid) return std::nullopt;
            // Reading and clearing are one step, so an event is handed out once. There is a single
            // slot, not a queue: homeSubInit and resetEvent drop whatever is still waiting in it.
            return int(std::exchange(p->eventId_, EventId::Invelid));
        });
    });
    binder.bindSA("resetEvent", [p] { p->eventId_ = EventId::Invelid; });
    binder.bindSA("setPageEventEnabled", [p](const ScrArg& enabled) { p->pageEventEnabled_ = enabled.Bool(); });
    binder.bindSA("curtainOpen", [p] { p->curtainCtrl(true); });
    binder.bindSA("curtainClose", [p] { p->curtainCtrl(false); });
    binder.bindSA("transPage",
                  [p](const ScrArg& page, const ScrArg&) { return ScrArg::ret(p->transPage(text(page))); });
    binder.bindSA("getBadgeCount",
                  [p](const ScrArg& category) { return ScrArg::ret(badgeCount(p->homeTopPage_, category.I64())); });
    binder.bindSA("setAnimTrigger", [p](const ScrArg& key, const ScrArg& trigger) {
        // Without a trigger manager on the stage the call does nothing.
        if (auto* triggers = parentOr(p).template onStage<Home::AnimTrigger::Manager>())
            triggers->setTrigger(text(key), text(trigger));
    });
}

// --- places and cameras

float HomeFunctions::cameraPos(const ScenarioPlayerHome& player, const std::string& axis) {
    // The camera control hangs on the stage, so either can be missing; the message tells which,
    // and the script gets 0.
    const auto* control = player.TheaterStage() ? player.TheaterStage()->cameraCtrl() : nullptr;
    if (!control) {
        Error::stop(player.TheaterStage() ? " 有効なカメラが見つかりません。" : " ステージが存在しません。");
        return 0;
    }
    const engine::Vector3 at = control->transform()->position();
    // Either case of the letter is accepted. Any other axis gives 0, which can't be told from a
    // real coordinate of 0.
    return axis == "x" || axis == "X"   ? at.x
           : axis == "y" || axis == "Y" ? at.y
           : axis == "z" || axis == "Z" ? at.z
                                        : 0;
}

void HomeFunctions::bindPlaces(Binder& binder, Player p) {
    binder.bindSA("addNodeInfo", [p](const ScrArg& avatar, const ScrArg& collider, const ScrArg& camera,
                                     const ScrArg& type, const ScrArg& node) {
        auto place = std::make_unique<NodeInfo>();
        // The index is the size before the place is added, so the first place gets 0 and the
        // second 1, and idx equals the position in the list. Taking it after push_back would shift
        // it by one. Scripts get this number back from getNodeInfoFocusIdx and getNodeInfoSubIdx.
        place->idx = int(p->nodeInfolList_.size());
        place->avatarHandle = hashName(text(avatar));
        place->colliderHandle = hashName(text(collider));
        place->cameraIdx = camera.I32();
        place->type = NodeInfo::Type(type.I32());
        place->nodeId = hashName(text(node));
        p->nodeInfolList_.push_back(std::move(place));
    });
    binder.bindSA("isEmptyNodeInfo", [p] { return ScrArg::ret(p->nodeInfolList_.empty()); });
    binder.bindSA("focusNodeInfo", [p](const ScrArg& index) { p->focusNodeInfo(index.I32()); });
    binder.bindSA("switchNodeInfo", [p] { p->switchNodeInfo(); });
    binder.bindSA("getNodeInfoFocusIdx", [p] {
        const NodeInfo* focused = p->getLinkedFocusNodeInfo();
        // 0 is the answer when nothing is focused, and also the index of the first place.
        return ScrArg::ret(focused ? focused->idx : 0);
    });
    binder.bindSA("getNodeInfoSubIdx", [p](const ScrArg& position) {
        const NodeInfo* place = placeAt(p->root().otherPlaces(false), position.I32());
        // A position out of range is reported as an error here, while getSubAvatarHandle and
        // getSubCharaId quietly answer 0.
        if (!place) Error::stop(" argIdxが配列外です。:" + std::to_string(position.I32()));
        return ScrArg::ret(place ? place->idx : 0);
    });
    binder.bindSA("resetCameraCtrl", [p] { p->resetCameraCtrl(); });
    binder.bindSA("setHomeCameraActive", [p](const ScrArg& camera) {
        // The mode changes only if the stage did switch the camera. As long as it is set, HomeCtrl
        // doesn't count the camera as low, so she neither enters the low-camera state nor stays in
        // it while being updated.
        if (p->TheaterStage() && p->TheaterStage()->setCameraActive(camera.I32())) p->IsOtherCamMode = true;
    });
    binder.bindSA("getCameraPos", [p](const ScrArg& axis) { return ScrArg::ret(cameraPos(*p, text(axis))); });
}

// --- characters

void HomeFunctions::bindCharacters(Binder& binder, Player p) {
    binder.bindSA("getAvatarMax", [] {
        return ScrArg::ret(Singleton<Config::OptionParameters>::Instance()->HomeAvatarCapacity.value());
    });
    // States are kept in the order of the calls, and a repeated one is added again.
    binder.bindSA("addHomeAvatarAnimState",
                  [p](const ScrArg& state) { p->avatarAnimStateList_.push_back(text(state)); });
    binder.bindSA("setupHomeAvatar", [p](const ScrArg& place, const ScrArg& party, const ScrArg& slot) {
        p->setupHomeAvatar(place.I32(), party.I32(), slot.I32());
    });
    binder.bindSA("setHomeAvatarAnim", [p](const ScrArg& motion, const ScrArg& state) {
        // Goes to the figure in focus on the page, so a focus has to exist first; without one the
        // call is ignored. HomeCtrl only stores the state here and plays it when the motion is
        // next entered.
        if (auto* control = parentOr(p).FocusAvatarCtrl()) control->setMotion(text(motion), text(state));
    });
    binder.bindSA("setCheckAvatarInMotion",
                  [p](const ScrArg& enabled) { parentOr(p).checkAvatarInMotion_ = enabled.Bool(); });
    binder.bindSA("getAvatarLookAtCamera", [p](const ScrArg& handle) {
        // No stage is an ordinary no, but on a stage an unknown handle is reported as an error
        // before the answer is no as well.
        if (!p->TheaterStage()) return ScrArg::ret(false);
        const auto avatar = p->getLinkedAvatarModels(id(handle));
        if (!avatar) Error::stop(" 存在しないhandleIdのキャラ視線を取得しようとしました。");
        return ScrArg::ret(avatar && avatar->model() && avatar->model()->IsIkLookAt());
    });
    binder.bindSA("setAvatarLookAtCamera", [p](const ScrArg& handle, const ScrArg& enabled) {
        p->setAvatarLookAtCamera(id(handle), enabled.Bool());
    });
    binder.bindSA("getFocusAvatarHandle", [p] {
        const NodeInfo* focused = p->getLinkedFocusNodeInfo();
        // A place knows its handle from addNodeInfo on, before anyone stands there. The avatar is
        // tested so that a script gets 0 instead of a handle with no figure behind it.
        return ScrArg::ret(focused && focused->avatar ? focused->avatarHandle.value : 0);
    });
    binder.bindSA("getSubAvatarHandle", [p](const ScrArg& position) {
        const NodeInfo* place = placeAt(p->root().otherPlaces(true), position.I32());
        return ScrArg::ret(place && place->avatar ? place->avatarHandle.value : 0);
    });
    binder.bindSA("getSwitchHandle", [p] {
        const auto& places = p->nodeInfolList_;
        // -1 stands for no target and fails the range test below, so it gives 0 just as an index
        // past the end does.
        const int touched = p->switchTarget_ ? p->switchTarget_->Idx : -1;
        return ScrArg::ret(touched >= 0 && size_t(touched) < places.size() ? places[size_t(touched)]->avatarHandle.value
                                                                           : 0);
    });

    // Her voices.
    const auto withFocus = [p](void (ScenarioPlayerHome::*act)(Hash id)) {
        // Having no focus is quietly ignored, but a focused place whose avatar can't be found is
        // an error. Both voice functions share these tests and pass in only the member to call
        // with her CharaBaseId.
        if (!p->focusNodeInfo_) return;
        const auto avatar = p->getLinkedAvatarModels(p->focusNodeInfo_->avatarHandle);
        if (!avatar) return Error::stop(" フォーカスが設定されていません。");
        (p.get()->*act)(avatar->CharaBaseId);
    };
    binder.bindSA("loadVoiceFocusAsync", [withFocus] { withFocus(&ScenarioPlayerHome::loadVoiceAsync); });
    binder.bindSA("removeVoiceFocus", [withFocus] { withFocus(&ScenarioPlayerHome::removeVoice); });
}

// --- scenes and games

static engine::Object* objectOf(engine::RectTransform* place) { return place ? place->object() : nullptr; }

// Plays the home scene of the focused character from the given label. Most missing pieces end it
// quietly, so a script that waits for it simply goes on; only a focused handle without an avatar
// is reported.
Routine HomeFunctions::playForcusHomeScenario(Player p, std::string label, bool isWaiting) {
    // A player with a parent hands the call up until it reaches one without, so the focus, the
    // avatars and the scene player used below are those of the topmost player.
    if (ScenarioPlayerHome* parent = p->homeParent()) {
        co_await playForcusHomeScenario(parent, label, isWaiting);
        co_return;
    }
    if (!p->focusNodeInfo_) co_return;
    const Hash handle = p->focusNodeInfo_->avatarHandle;
    const auto* avatar = p->avatarModels_.find(handle);
    if (!avatar) {
        Error::stop(" " + std::to_string(handle.value) + " は未定義です。");
        co_return;
    }
    const auto charas = Singleton<Chara_BaseTableAccessor>::Instance();
    const Hash chara = (*avatar)->CharaBaseId;
    const auto voices = Sound::MirelVoicePlayer::Instance();
    // The scene needs her home voices loaded. It is skipped when they aren't, not put off, so
    // loading has to be finished before this call.
    if (!charas->containsKeyHash(chara) || !voices ||
        !voices->isLoadedVoiceAsset(charas->getExActressId(chara), ScenarioPlayer::VoiceAsset::Home))
        co_return;
    // The script is found by her actress id, unlike the voices, which go by her ex-actress id.
    // Characters with the same actress id therefore share a script.
    const std::string script =
        Singleton<Home_ScenarioTableAccessor>::Instance()->getScriptName(charas->getActressId(chara));
    if (script.empty()) co_return;

    // untilEnded makes the request's onFinish something a routine can wait for. The lambda copies
    // what it uses, and the handle goes to the script as a constant, so the scene keeps the
    // character it began with even if the focus moves.
    Routine playing = ScriptFunctions::untilEnded([=](ScriptFunctions::Ended ended) {
        p->Player()->request({.scriptId = script,
                              .labelId = label,
                              .onFinish = std::move(ended),
                              .isFrameVisible = true,
                              .texManager = Game::TexManager(),
                              .additionalBinder = [p](Binder& binder) { bindQuestions(binder, p); },
                              .layouterParent = objectOf(p->homeTopPage_ ? p->homeTopPage_->ComuRoot() : nullptr),
                              .parent = p.get(),
                              .constValue = {{"FOCUS_AVATAR_HANDLE", int64_t(handle.value)}}});
        // If she was looking at a low camera, leaving that state brings back her standing
        // animation and her gaze for the scene.
        if (p->focusAvatarCtrl_) p->focusAvatarCtrl_->reset();
    });
    // Without waiting, a single step sends the request and this routine ends while the scene goes
    // on; otherwise it lasts until onFinish is called.
    if (isWaiting)
        co_await std::move(playing);
    else
        playing.step();
}

// Runs a game on its own player, HomeGame, and always waits for its end. The scene player is
// stopped first, so a running scene and the game don't go on side by side.
Routine HomeFunctions::playHomeGame(Player p, std::string script, std::string label) {
    p->Player()->stopAndRequestClear(false);
    co_await ScriptFunctions::untilEnded([=](ScriptFunctions::Ended ended) {
        p->HomeGame()->request({.scriptId = script,
                                .labelId = label,
                                .onFinish = std::move(ended),
                                .isFrameVisible = true,
                                .texManager = Game::TexManager(),
                                .additionalBinder = [p](Binder& binder) { bindQuestions(binder, p); },
                                .layouterParent = objectOf(p->homeTopPage_ ? p->homeTopPage_->HomegameRoot() : nullptr),
                                .parent = p.get(),
                                .isComeback = true});
    });
}

// The room isn't drawn behind it.
Routine HomeFunctions::startShootingGame(Player p, engine::Ref<engine::Object> cameraNode) {
    // Puts the next loading effect into loadHdl_ and only then disposes of the one before. Passing
    // null just takes the current one away.
    const auto cover = [p](std::shared_ptr<Common::LoadingEffect::Handle> next) {
        if (auto shown = std::exchange(p->loadHdl_, std::move(next))) shown->Dispose();
    };
    cover(Common::LoadingEffect::play(Common::LoadingEffect::Type::SetupBattle));
    p->curtainCtrl(false);
    // Gives the curtain half a second to close before the camera goes off, so the room doesn't
    // vanish in view.
    co_await engine::seconds(0.5f);
    if (cameraNode) cameraNode->setActive(false);
    // The music is noted before the game can change it. An empty id means there is nothing to
    // bring back.
    const std::string music = ::Sound::Player::BgmId();
    co_await ScriptFunctions::untilEnded(
        [](ScriptFunctions::Ended ended) { ::Shooting::Shooting::create(std::move(ended), nullptr); });
    if (!music.empty()) ::Sound::Player::playBGM(music);
    // The camera comes back on before the curtain opens, and the loading effect goes last, so the
    // room is drawn again by the time it can be seen. The node is tested anew because it may have
    // gone during the game.
    if (cameraNode) cameraNode->setActive(true);
    p->curtainCtrl(true);
    cover(nullptr);
}

void HomeFunctions::bindScenes(Binder& binder, Player p) {
    binder.bindSAE("playForcusHomeScenario", [p](ScrArg label, ScrArg isWaiting) {
        return playForcusHomeScenario(p, text(label), isWaiting.Bool());
    });
    binder.bindSA("isPlayScript", [p] { return ScrArg::ret(p->Player()->IsPlaying()); });
    binder.bindSAE("playHomeGame",
                   [p](ScrArg script, ScrArg label) { return playHomeGame(p, text(script), text(label)); });
    binder.bindSA("isPlayHomeGame", [p] { return ScrArg::ret(p->HomeGame()->IsPlaying()); });
    // The script doesn't wait for this one: the routine is handed to the player and the call
    // returns.
    binder.bindSA("startShootingGame", [p] {
        using Common::Suppression;
        const bool isAllowed = p->linkReady_ && Suppression::Instance()->isEnable(Suppression::Mode::AprilFool);
        // A game that already exists blocks a second one, and a focus is needed because it names
        // the camera to switch off.
        if (!isAllowed || ::Shooting::Shooting::Instance() || !p->focusNodeInfo_) return;
        // The node's name ends in the camera index of the focused place: index 2 looks for
        // "camera_node2". With a null node the game still runs, and only the switching of the
        // camera is left out.
        engine::Object* camera = p->findNode(hashName("camera_node" + std::to_string(p->focusNodeInfo_->cameraIdx)));
        p->start(startShootingGame(p, camera));
    });
}

}

/*
 * Runs the stage on which a gacha's character is shown, and loads both. The builder frees memory,
 * loads the stage's template, loads a character into it and then begins the shots, which the stage
 * picks by weighted chance. Clip events come back through two callbacks: one passes motions on to
 * the avatars, the other lets waiting characters take their place after a shot. The builder and
 * its streams share one State, and its stage pointer tells late steps whether there is still a
 * stage to work on.
 */
#include "screens/gacha/view/Stage.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "app/RegularGarbageCollector.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "avatar/AvatarAssetsCache.h"
#include "avatar/AvatarBuilder.h"
#include "avatar/MirelAvatarProvider.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/Random.h"
#include "engine/Report.h"
#include "engine/animation/Animator.h"
#include "gfx/textures/TexClusterForImage.h"
#include "screens/home/cameras/MirrorCamera.h"
#include "tables/characters/Ex_ActressTableAccessor.h"
#include "user/Chara.h"
#include <cmath>
#include <numbers>

namespace Pages::Frame::GachaTop {

using base::Hash;
using Diagnostics::Error;
using engine::Stream;
using engine::Unit;

// --- the camera's turn

namespace SubPages::GachaView {

COMPONENT(CameraShifter)

engine::Matrix4 CameraShifter::getRotMatrix(bool isMirror) const {
    // The mirrored picture turns the other way, hence the opposite sign for the same value.
    const float angle = (isMirror ? -value : value) * std::numbers::pi_v<float> / 180;
    engine::Matrix4 turned;
    turned(0, 0) = turned(2, 2) = std::cos(angle);
    turned(0, 2) = std::sin(angle);
    turned(2, 0) = -std::sin(angle);
    return turned;
}

void CameraShifter::beforeCulling() {
    if (!cam_) cam_ = get<engine::Camera>();
    cam_->resetView(); // so that the turn doesn't add up
    // The turn stands on the left of the view matrix, so it acts after the world has been brought
    // into the camera's space. The picture turns about the camera's own position, which stays as
    // it is.
    const engine::Matrix4 turn = getRotMatrix(false), view = cam_->view();
    engine::Matrix4 both;
    for (int row = 0; row < 4; row++)
        for (int column = 0; column < 4; column++) {
            both(row, column) = 0;
            for (int i = 0; i < 4; i++) both(row, column) += turn(row, i) * view(i, column);
        }
    cam_->setView(both);
}

}

// --- the stage

COMPONENT(Stage)

constexpr int MostShots = 50;

void Stage::AnimShotInfo::fields(engine::Fields& f) {
    f("playWeight", playWeight);
    f("hiddenTime", hiddenTime);
}

void Stage::fields(engine::Fields& f) {
    f("cameraRoot_", cameraRoot_);
    f("camera_", camera_);
    f("subCamera_", subCamera_);
    f("camModelHRate_", camModelHRate_);
    f("mainAnim_", mainAnim_, "Shot{0..49}(AnimEventEndAnimShot)");
    f("animShotInfos_", animShotInfos_);
    f("avatarMotions_", avatarMotions_);
    f("avatarRoot_", avatarRoot_);
    f.operation<&Stage::AnimEventChangeMotion>("AnimEventChangeMotion", this);
    f.operation<&Stage::AnimEventChangeMotionCF>("AnimEventChangeMotionCF", this);
    f.operation<&Stage::AnimEventEndAnimShot>("AnimEventEndAnimShot", this);
}

void Stage::begin(OnChangeMotion onChangeMotion, std::function<void()> onEndAnimShot) {
    onChangeMotion_ = std::move(onChangeMotion);
    onEndAnimShot_ = std::move(onEndAnimShot);
    playAnimShot();
}

// Picks the next shot by weight among those that are open, which leaves out the one just played.
// With weights 1, 2, 1 and shot 1 just played, the total is 2; a draw of 1.5 leaves 0.5 after shot
// 0 and -0.5 after shot 2, so shot 2 is chosen. If none is open, it is shot 0, even twice in a
// row.
void Stage::playAnimShot() {
    auto isOpen = [this](int i) { return i != lastAnimShot_ && timeCnt_ >= animShotInfos_[size_t(i)].hiddenTime; };
    // Infos past the fiftieth are ignored, as the animator's field names no states beyond Shot49.
    const int count = std::min(int(animShotInfos_.size()), MostShots);
    float total = 0;
    for (int i = 0; i < count; i++)
        if (isOpen(i)) total += animShotInfos_[size_t(i)].playWeight;
    float left = engine::Random::range(0.f, total);
    int chosen = 0;
    for (int i = 0; i < count; i++) {
        // A closed shot must take nothing from `left`, because its weight isn't in the total
        // either.
        if (!isOpen(i) || (left -= animShotInfos_[size_t(i)].playWeight) > 0) continue;
        chosen = i;
        break;
    }
    lastAnimShot_ = chosen;
    mainAnim_->play("Shot" + std::to_string(chosen));
}

// The next shot is already playing when the callback is told that the last one has ended.
void Stage::AnimEventEndAnimShot() {
    playAnimShot();
    if (onEndAnimShot_) onEndAnimShot_();
}

// The height from the table is scaled by camModelHRate_: 1.6 at a rate of 0.85 puts the camera
// root at 1.36.
void Stage::changeActress(Hash exActressId) {
    cameraRoot_->setLocalPosition(
        {0, Singleton<Ex_ActressTableAccessor>::Instance()->getModelHeight(exActressId) * camModelHRate_, 0});
}

void Stage::changeMotion(const std::string& name, float seconds) {
    // The builder loads characters with just the motions of this list, so a clip event can't ask
    // for another one.
    if (!std::ranges::count(avatarMotions_, name)) return Error::warn("invalid motion name:" + name);
    if (onChangeMotion_) onChangeMotion_(name, seconds);
}

void Stage::update(float dt, engine::Rect viewport) {
    timeCnt_ += dt;
    // The cameras are touched only when the rectangle differs from the last one.
    if (!(viewport == viewportRect_)) setupRect(viewport);
}

void Stage::setupRect(engine::Rect viewport) {
    viewportRect_ = viewport;
    camera_->setViewport(viewport);
    for (const auto& camera : subCamera_) camera->setViewport(viewport);
}

void Stage::setCameraShift(float rate) {
    if (!camShifter_) {
        // Without a shift no shifter is made. Once there is one, a rate of 0 has to get through to
        // the line below, or the old turn would stay.
        if (std::abs(rate) < 0.001f) return;
        camShifter_ = camera_->object()->add<CameraShifter>();
        if (auto* mirror = getInChildren<HomeTop::CameraCtrl::MirrorCamera>(true))
            mirror->setCamShifter(camShifter_.get());
    }
    // Field of view times aspect serves as the picture's width in degrees: 40 * 1.5 at a rate of
    // 0.1 gives 6 degrees.
    camShifter_->value = camera_->fieldOfView() * camera_->aspect() * rate;
}

// --- its builder

namespace SubPages::GachaView {

using Common::Avatar::AvatarAssetsCache;
using Common::Avatar::AvatarBuilder;
using Common::Avatar::AvatarSetting;
using Common::Avatar::MirelAvatarProvider;

constexpr float Unset = -std::numeric_limits<float>::infinity();
constexpr float OutlineWidth = 1.2f;
constexpr engine::Colour OutlineColour{54 / 255.f, 36 / 255.f, 28 / 255.f, 1};

StageBuilder::Avatar::Avatar(Hash actressId) : actressId(actressId), builder(std::make_shared<AvatarBuilder>()) {}
// An avatar is shared by the list, its load and its subscription. The builder is disposed when the
// last of them lets go, so erasing it from the list is enough to end a placed one that nobody else
// holds.
StageBuilder::Avatar::~Avatar() { builder->Dispose(); }

// Lives apart from the builder so that streams can hold it, while the stage's callbacks hold it
// weakly and don't prolong its life.
struct StageBuilder::State : std::enable_shared_from_this<State> {
    engine::Ref<GachaTop::Stage> stage;
    std::vector<AvatarPtr> avatars;
    std::vector<std::shared_ptr<std::function<void()>>> onEndStgAnim; // swaps that wait for the end of a shot

    void endOfShot() {
        const auto waiting = std::exchange(onEndStgAnim, {}); // they may ask for more
        // This copy still calls a swap that is disposed of during the loop; such a swap returns by
        // itself when it sees that its observer is gone.
        for (const auto& swap : waiting) (*swap)();
    }
    void changeMotion(const std::string& name, float seconds) {
        for (const AvatarPtr& avatar : avatars) {
            MirelAvatarProvider* provider = avatar->builder->AvatarProvider();
            if (!provider) continue;
            if (seconds < 0.0001f)
                provider->playAnimation(name, nullptr, Unset);
            else
                provider->playAnimationCrossFade(name, seconds, nullptr, Unset);
        }
    }
    void take(const std::string& name, const engine::Ref<engine::Object>& prefab, engine::Rect viewport);
    void place(const AvatarPtr& avatar, const UserData::Chara& chara);
};

StageBuilder::StageBuilder() : state_(std::make_shared<State>()) {}

GachaTop::Stage* StageBuilder::Stage() const { return state_->stage; }
const std::vector<StageBuilder::AvatarPtr>& StageBuilder::Avatars() const { return state_->avatars; }

// Clearing the stage pointer is also the sign for loads under way: they find no stage and put
// nothing in place.
void StageBuilder::release() {
    if (state_->stage) engine::destroy(state_->stage->object());
    state_->stage = nullptr;
    state_->onEndStgAnim.clear();
    removeModel(nullptr);
}

void StageBuilder::update(float dt, engine::Rect viewport) {
    if (state_->stage) state_->stage->update(dt, viewport);
}

void StageBuilder::removeModel(const AvatarPtr& avatar) {
    if (avatar)
        std::erase(state_->avatars, avatar);
    else
        state_->avatars.clear();
}

// --- a stage

void StageBuilder::State::take(const std::string& name, const engine::Ref<engine::Object>& prefab,
                               engine::Rect viewport) {
    // A failed load arrives here as a null prefab, so both cases get the same report. `stage`
    // stays null, and the later steps of createStage check it.
    if (!prefab) return Error::stop("stage file is not found:" + name);
    if (stage) Error::warn("");
    engine::Object* made = engine::instantiate(prefab.get());
    made->setActive(true);
    stage = made->get<GachaTop::Stage>();
    if (stage) return stage->setupRect(viewport);
    Error::stop("invalid stage asset:" + name);
    // An object without a Stage component would otherwise stay in the scene with nobody to remove
    // it.
    engine::destroy(made);
}

static Stream<Unit> freeMemory() {
    if (auto* cache = Singleton<AvatarAssetsCache>::InstanceOrNull()) cache->release2ndCache();
    if (auto* textures = Game::TexManager()) textures->unloadUnused();
    return RegularGarbageCollector::unloadResources();
}

Stream<Unit> StageBuilder::createStage(const std::string& name, std::shared_ptr<UserData::Chara> chara,
                                       engine::Rect viewport) {
    // Nothing happens before somebody subscribes. The chain keeps the state alive but not the
    // builder, whose own methods it calls, so the builder has to outlast the load.
    return Stream<Unit>::defer([=, this, state = state_] {
        if (state->stage) {
            Error::warn("");
            release();
        }
        const std::string path = Configs::AssetPathConverter()->convertAssetBundlePath(name);
        return freeMemory()
            .then([=] {
                return IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::Object>(path, name)
                    .catchError([](std::exception_ptr) { return Stream<engine::Ref<engine::Object>>::value(nullptr); });
            })
            .map([=](const engine::Ref<engine::Object>& prefab) { state->take(name, prefab, viewport); })
            .flatMap([=, this](Unit) {
                // No shot is running yet whose end could be awaited, so the character is placed at
                // once.
                return state->stage ? createModel(chara, false) : Stream<AvatarPtr>::value(nullptr);
            })
            .map([=](const AvatarPtr&) {
                // Only a missing stage ends it here. When the character's load has failed, the
                // shots begin all the same.
                if (!state->stage) return;
                std::weak_ptr<State> weak = state;
                state->stage->begin(
                    [weak](const std::string& motion, float seconds) {
                        if (auto self = weak.lock()) self->changeMotion(motion, seconds);
                    },
                    [weak] {
                        auto self = weak.lock();
                        if (!self || !self->stage) return;
                        // The swaps run at the end of the frame in which the shot ended, and not
                        // at all if the stage goes before that.
                        engine::frameEnd().bindTo(*self->stage).subscribe([weak](Unit) {
                            if (auto self = weak.lock()) self->endOfShot();
                        });
                    });
                state->stage->changeActress(chara->ExActressId());
            });
    });
}

// --- a character

void StageBuilder::State::place(const AvatarPtr& avatar, const UserData::Chara& chara) {
    // Dropping the old avatar and showing the new one happen in the same call, so no frame is left
    // without a character.
    avatars.clear();
    avatar->builder->setVisible(true, true, false);
    if (MirelAvatarProvider* provider = avatar->builder->AvatarProvider()) {
        // The motion has been running since prepare, and the wait for a shot's end may have been
        // long. It starts anew so that she appears at its beginning.
        if (!stage->AvatarMotions().empty()) provider->playAnimation(stage->AvatarMotions().front(), nullptr, Unset);
        provider->updateAnimation();
        provider->setAvatarAlpha(1);
    }
    avatars.push_back(avatar);
    stage->changeActress(chara.ExActressId());
}

// Sets a loaded figure up under the stage's avatar root while she is still hidden; State::place
// shows her later. The local position and rotation are cleared, so she stands exactly at the root.
static void prepare(AvatarBuilder& builder, GachaTop::Stage& stage) {
    MirelAvatarProvider* provider = builder.AvatarProvider();
    if (!provider) return;
    provider->transform()->setParent(stage.AvatarRoot(), false);
    provider->transform()->setLocalPosition({});
    provider->transform()->setLocalRotation({});
    if (!stage.AvatarMotions().empty()) provider->playAnimation(stage.AvatarMotions().front(), nullptr, Unset);
    provider->setOutLineWidth(OutlineWidth);
    provider->setLineColor(OutlineColour);
    builder.setVisible(false, true, false);
}

// Yields the avatar once she is in place, or null if she can't be had. Failure comes as a value
// and not as an error, so a caller's chain goes on.
Stream<StageBuilder::AvatarPtr> StageBuilder::createModel(std::shared_ptr<UserData::Chara> chara, bool waitEndAnim) {
    if (!chara || !state_->stage) {
        Error::warn("");
        return Stream<AvatarPtr>::value(nullptr);
    }
    return Stream<AvatarPtr>::create([=, state = state_](engine::Observer<AvatarPtr> observer) {
        auto avatar = std::make_shared<Avatar>(chara->ActressId());
        // The function sits in a shared pointer so that the disposer can find this very swap in
        // the list again. It holds the avatar weakly, so a waiting entry doesn't keep her alive.
        auto swap = std::make_shared<std::function<void()>>([=, weak = std::weak_ptr<Avatar>(avatar)] {
            const AvatarPtr own = weak.lock();
            if (observer.isDisposed() || !own || !state->stage) return;
            state->place(own, *chara);
            observer.yield(own);
        });
        auto fail = [observer](std::exception_ptr error) {
            Error::stop("a gacha's character didn't arrive" + (error ? ": " + engine::textOf(error) : ""));
            observer.yield(nullptr);
        };
        const auto setting = AvatarSetting::create(Common::Avatar::AvatarModelMode::NoAlpha_Home);
        const engine::Subscription load = avatar->builder->load(chara, setting, state->stage->AvatarMotions())
                                              .subscribe(
                                                  [=](const engine::Ref<engine::Object>& figure) {
                                                      if (!state->stage || !figure) return fail(nullptr);
                                                      prepare(*avatar->builder, *state->stage);
                                                      if (waitEndAnim)
                                                          state->onEndStgAnim.push_back(swap);
                                                      else
                                                          (*swap)();
                                                  },
                                                  fail);
        // Up to the swap this closure and the load hold the avatar, and afterwards the state's
        // list does too. Ending the subscription early therefore drops her, while one already
        // placed stays.
        return engine::Subscription::onDispose([state, load, swap, avatar] { // before the swap she goes with it
            load.dispose();
            std::erase(state->onEndStgAnim, swap);
        });
    });
}

}

}

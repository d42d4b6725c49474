/*
 * Presents a prize in a place of its own, with an intro before it and a character in it.
 * Stage::setup picks the intro and creates the avatar, so it has to come first; load then fetches
 * background, body and character, and play puts them in place of the previous ones. playCore
 * decides which parts of the show run, and the body's AnimState tells how far it is. The stage's
 * update passes each frame on to intro, body and avatar, but only once there is a body.
 */
#include "screens/gacha/movie/MovieStage.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "app/RegularGarbageCollector.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "avatar/AvatarAssetsCache.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/Random.h"
#include "engine/Transform.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Texture.h"
#include "math/Statics.h"
#include "screens/gacha/movie/Intro.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/characters/Ex_ActressTableAccessor.h"
#include "user/Chara.h"

namespace Pages::Frame::GachaTop::SubPages::Movie {

COMPONENT(Stage)
COMPONENT(StageBody)

using Diagnostics::Error;
using engine::Ref;
using engine::Stream;
using engine::Unit;

// --- the place of a prize

constexpr float ToldFieldOfView = 31.43617f, PitchPerMetre = 20;

void StageBody::fields(engine::Fields& f) {
    f("mainCamera_", mainCamera_);
    // play passes these state names to the animator and update looks for End, so a renamed state
    // has to change in all three places.
    f("mainAnim_", mainAnim_, "BeginWait*; Main(animEvPlayCaptureSE@0.5, animEvPlayCaptureVoice@0.6) > End*");
    f("avatarRoot_", avatarRoot_);
    f("held_", held_);
    f("bgMesh_", bgMesh_);
    f("avtMdlHRoot_", avtMdlHRoot_);
    f("avtMdlHRate_", avtMdlHRate_);
    f("avtMdlHFadeHL_", avtMdlHFadeHL_);
    f.operation<&StageBody::animEvPlayMotFade>("animEvPlayMotFade", this);
    f.operation<&StageBody::animEvPlayMotImd>("animEvPlayMotImd", this);
    f.operation<&StageBody::animEvPlayCaptureSE>("animEvPlayCaptureSE", this);
    f.operation<&StageBody::animEvPlayCaptureVoice>("animEvPlayCaptureVoice", this);
}

void StageBody::setup(engine::Texture2D* background, SetMotion setAvtMot, std::function<void()> playCapSE,
                      std::function<void()> playCapVoice) {
    setAvtMot_ = std::move(setAvtMot);
    playCapSE_ = std::move(playCapSE);
    playCapVoice_ = std::move(playCapVoice);
    if (bgMesh_ && background) bgMesh_->material()->setMainTexture(background);
    // FAHORate reads the camera without a check, so setup has to run before update or
    // setAvtMdlHImd.
    if (!mainCamera_) mainCamera_ = getInChildren<engine::Camera>(true);
}

// 1 at the told angle and 2 at twice that angle: a wider view makes the height offset and the
// pitch larger in proportion.
float StageBody::FAHORate() const { return mainCamera_->fieldOfView() / ToldFieldOfView; }

void StageBody::placeHeight(float height, float pitch) {
    if (!avtMdlHRoot_) return;
    avtMdlHRoot_->setLocalPosition({0, height, 0});
    avtMdlHRoot_->setLocalRotation(engine::Quaternion::euler({pitch, 0, 0}));
}

void StageBody::play(AnimState state, base::Hash charaId, bool fade) {
    // Indexed by the value of AnimState, so the order here must follow the enum.
    static constexpr const char* states[] = {"BeginWait", "Main", "End"};
    mainAnim_->play(states[int(state)]);
    CurAnimState = state;
    CharaId = charaId;
    curAvtMdlH_ = Singleton<Ex_ActressTableAccessor>::Instance()->getModelHeight(
        Singleton<Chara_BaseTableAccessor>::Instance()->getExActressId(charaId));
    if (!fade) placeHeight(forceAvtHOfs, forceAvtHOfs * PitchPerMetre);
}

void StageBody::skipToPrize() {
    play(AnimState::Main);
    // Not each body has this state. Where it is missing, Main plays from its start; CurAnimState
    // is Main in both cases.
    if (mainAnim_->hasState("Skipped")) mainAnim_->play("Skipped");
}

void StageBody::update(float dt) {
    const float rate = PMath::Statics::calcRateByHalfLife(avtMdlHFadeHL_, dt), pitch = forceAvtHOfs * PitchPerMetre;
    // rate is the part of the gap that remains. With forceAvtHOfs 0.1, a start at 0 and a rate of
    // 0.5, the offset becomes 0.05 and the pitch, heading for 0.1 * 20 = 2 degrees, becomes 1.
    curAvtHPos_ = forceAvtHOfs + (curAvtHPos_ - forceAvtHOfs) * rate;
    curAvtHRot_ = pitch + (curAvtHRot_ - pitch) * rate;
    placeHeight(curAvtHPos_ * FAHORate() + curAvtMdlH_ * avtMdlHRate_, curAvtHRot_ * FAHORate());
    // The animator gets from Main to End by itself, without play being called, so the state is
    // read back here.
    if (CurAnimState != AnimState::End && mainAnim_->current(0).is("End")) CurAnimState = AnimState::End;
}

void StageBody::setAvtMdlHImd() {
    // Puts the eased values on their targets, so that the next update finds no gap to close.
    curAvtHPos_ = forceAvtHOfs;
    curAvtHRot_ = forceAvtHOfs * PitchPerMetre;
    placeHeight(curAvtHPos_ * FAHORate() + curAvtMdlH_ * avtMdlHRate_, curAvtHRot_ * FAHORate());
}

void StageBody::putIntoHerHand() {
    if (!held_ || !avatarRoot_) return;
    // She has to hang under avatarRoot_ already, which is why Stage::play switches the model
    // before it calls this.
    engine::Object* hand = avatarRoot_->object()->findBroad("wep_L");
    if (hand) held_->setParent(hand->transform(), false);
    held_->object()->setActive(hand); // the show goes on without her, but not with her fist alone
}

// --- the stage

void Stage::IntroTemplates::fields(engine::Fields& f) {
    f("nmlNormal", nmlNormal);
    f("nmlRare", nmlRare);
    f("acsNormal", acsNormal);
    f("ssnOld", ssnOld);
    f("ssnNormal", ssnNormal);
}

void Stage::fields(engine::Fields& f) {
    f("introTemplates_", introTemplates_);
    f("forceAvtHOfs", forceAvtHOfs);
}

// The intro, and whether its special effect comes: both hint at what was won, not always.
std::pair<Ref<Intro::Root>, bool> Stage::chooseIntro(const GachaManager& gachaMngr) const {
    using Mode = GachaManager::GachaInfo::Mode;
    const auto gacha = gachaMngr.CurGacha();
    // Normal stands in for a missing gacha, so the Season and Box branch below can use the pointer
    // without a check.
    const Mode mode = gacha ? gacha->mode : Mode::Normal;
    if (mode == Mode::Accessory) return {introTemplates_.acsNormal, false};
    if (mode == Mode::Season || mode == Mode::Box) {
        const bool isOld = gacha->snglLI && gacha->snglLI->tktId == base::hashName("ticket_011_01");
        return {isOld ? introTemplates_.ssnOld : introTemplates_.ssnNormal, false};
    }
    int highest = 0;
    // Only main prizes count, not their extras, and a prize without a catalogue line is passed
    // over.
    for (const ResultInfo& result : *directions_.results)
        if (auto* line = CatalogTableAccessor::lineOf(result.prizeInfo.mainCat.cId))
            highest = std::max<int>(highest, line->rarity);
    // With a highest rarity of 4 the rare intro comes if the draw is below 70, with 3 if it is
    // below 30, and with less it never comes. The special effect has a draw of its own and needs
    // rarity 4, so it can also go with the normal intro.
    const int chance = highest >= 4 ? 70 : highest == 3 ? 30 : 0;
    const bool isRare = chance && engine::Random::range(0, 100) < chance;
    const bool withVice = highest >= 4 && engine::Random::range(0, 100) < 30;
    return {isRare ? introTemplates_.nmlRare : introTemplates_.nmlNormal, withVice};
}

void Stage::setup(const GachaManager& gachaMngr, Directions directions) {
    // Stored first because chooseIntro reads the results from directions_.
    directions_ = std::move(directions);
    const auto [intro, withVice] = chooseIntro(gachaMngr);
    withViceFx_ = withVice;
    // One intro serves the whole stage; bodies are replaced, the intro stays.
    intro_ = engine::instantiate(intro.get(), transform());
    intro_->object()->setActive(true);
    avatar_ = std::make_unique<Avatar>();
}

void Stage::destroyed() {
    // The load is dropped before the avatar it works with.
    ldStgHdl_ = nullptr;
    avatar_ = nullptr;
}

template <class T>
static Stream<Ref<T>> loadAsset(const std::string& name) {
    return IO::AsyncAssetLoader::loadAssetBundleAssetAsync<T>(
               Configs::AssetPathConverter()->convertAssetBundlePath(name), name)
        .catchError([name](std::exception_ptr) {
            Error::stop("\"" + name + "\" didn't arrive");
            // A null instead of an error lets the other loads finish; load and play deal with the
            // missing asset.
            return Stream<Ref<T>>::value(nullptr);
        });
}

static Stream<Unit> freeMemory() {
    // Memory is freed only on devices of the size Low or below; on others the stream completes
    // without doing anything.
    if (AppInfo::SystemMemorySizeType() > AppInfo::MemorySizeType::Low) return engine::unit();
    if (auto* cache = Singleton<Common::Avatar::AvatarAssetsCache>::InstanceOrNull()) cache->release2ndCache();
    return RegularGarbageCollector::unloadResources();
}

void Stage::load(const std::string& stageName, const std::string& bgImgName, std::shared_ptr<UserData::Chara> chara,
                 std::function<void()> completion) {
    chara_ = chara;
    // Wraps the avatar's callback in a stream, so that whenAll can wait for it. The empty
    // subscription stops nothing: the avatar keeps the handle of its own load.
    auto character = Stream<Unit>::create([this, chara](engine::Observer<Unit> observer) {
        avatar_->load(chara, [observer] { observer.yield({}); }, directions_.motList);
        return engine::Subscription();
    });
    auto all = engine::whenAll(loadAsset<engine::Texture2D>(bgImgName), loadAsset<engine::Object>(stageName), character)
                   .flatMap([this, stageName](const auto& loaded) {
                       bgTex_ = std::get<0>(loaded);
                       const auto& prefab = std::get<1>(loaded);
                       // Without a usable prefab the template stays null, and play goes on with
                       // the body that is there already.
                       bodyTemplate_ = prefab ? prefab->template get<StageBody>() : nullptr;
                       if (prefab && !bodyTemplate_) Error::warn("invalid body asset:" + stageName);
                       return freeMemory();
                   })
                   .delayFrames(1);
    engine::track<Unit>(ldStgHdl_, all.bindTo(*this), [this, completion](Unit) {
        // Cleared before completion, which may start the next load; clearing it afterwards would
        // drop that one.
        ldStgHdl_ = nullptr;
        if (completion) completion();
    });
}

// --- showing it

void Stage::play(AnimType type) {
    if (!IsLoaded()) return Error::warn("");
    // Turns false only when an earlier body is replaced. playCore hands it on as fade, and with
    // false StageBody::play sets the height at once.
    bool isFirst = true;
    if (bodyTemplate_) {
        if (body_) {
            isFirst = false;
            engine::destroy(body_->object());
        }
        body_ = engine::instantiate(bodyTemplate_.get(), transform());
        body_->object()->setActive(true);
        body_->setup(
            bgTex_.get(), [this](const std::string& motion, bool fade) { avatar_->setMotion(motion, fade); },
            directions_.playCapSE, directions_.playCapVoice);
        // The template is used up, so another play without a load keeps this body instead of
        // making it anew.
        bodyTemplate_ = nullptr;
        bgTex_ = nullptr;
    }
    if (!body_) return Error::warn("there is no stage to present a prize on");
    // Comes after the new body is made, since its AvatarRoot is her parent. If no one is waiting,
    // the character who is seen stays.
    if (avatar_->CurLoadingState() == Avatar::LoadingState::Loaded) avatar_->switchModel(body_->AvatarRoot());
    body_->putIntoHerHand();
    // For someone just built the avatar only notes the name and starts the motion a few frames
    // later.
    if (!directions_.motList.empty()) avatar_->setMotion(directions_.motList.front(), false);
    playCore(type, isFirst);
}

void Stage::playCore(AnimType type, bool fade) {
    using State = StageBody::AnimState;
    // Shared by two cases: End calls it at once, IntroOnly hands it to the intro to run on
    // completion.
    auto end = [this, fade] {
        body_->play(State::End, chara_->Id(), fade);
        avatar_->setMotion(directions_.endMotName, false);
    };
    switch (type) {
    case AnimType::Full:
        // The body waits in this state while the intro runs; the intro's callback then moves it on
        // to Main.
        body_->play(State::BeginWait, chara_->Id(), fade);
        return intro_->play(directions_.results, [this] { body_->play(State::Main); }, withViceFx_);
    case AnimType::IntroOnly:
        body_->play(State::BeginWait, chara_->Id(), fade);
        return intro_->play(directions_.results, end, withViceFx_);
    case AnimType::MainOnly: intro_->end(); return body_->play(State::Main, chara_->Id(), fade);
    case AnimType::End: intro_->end(); return end();
    }
    Error::stop("");
}

// Already true once the intro gives way to Main, not only at End. It is also true without a body,
// so nobody waits for a show that can't start.
bool Stage::IsPlayEnded() const { return !body_ || body_->CurAnimState != StageBody::AnimState::BeginWait; }

void Stage::forceIntroEnd() {
    // Nothing is left to skip at End, and starting Main again would replay the prize.
    if (!body_ || body_->CurAnimState == StageBody::AnimState::End) return;
    intro_->end();
    body_->skipToPrize(); // the list of prizes would lie over her face else
}

void Stage::update(float dt) {
    if (!body_) return;
    intro_->update();
    // Copied each frame, so that a change of the stage's own field reaches the body, which eases
    // towards it.
    body_->forceAvtHOfs = forceAvtHOfs;
    body_->update(dt);
    avatar_->update();
}

void Stage::setAvtMdlHImd() {
    if (!body_) return;
    // The body still has the value of the last update, so the current one is handed over first.
    body_->forceAvtHOfs = forceAvtHOfs;
    body_->setAvtMdlHImd();
}

void Stage::playLipSync(const std::string& text) {
    // avatar_ is null before setup and after destroyed.
    if (avatar_) avatar_->playLipSync(text);
}

}

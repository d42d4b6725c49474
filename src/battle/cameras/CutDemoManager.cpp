/*
 * Loads the cuts of a stage and its areas, and plays them one after the other as routines. Loading
 * fills one slot for each CutType; playing hangs the players under the cut's nodes, starts its
 * animator and waits until a clip reports the end through isAnimationEnd_g. Boss scenes take
 * routines of their own and use no slot. isRunning_ keeps the cuts in line, and nowType_ and
 * nowCut_ tell what stop() has to undo. Stage data must be set up before area data, because the
 * cuts' copies hang under the stage's base object.
 */
#include "battle/cameras/CutDemoManager.h"
#include "app/AppInfo.h"
#include "app/RegularGarbageCollector.h"
#include "base/Format.h"
#include "battle/Battle.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/LoadTemplate.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/CutDemoPause.h"
#include "battle/control/StopDisposable.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/hud/banners/BattleFxCtrl.h"
#include "battle/hud/banners/BattleFxFader.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "sound/Player.h"
#include "tables/battle/Actress_Start_Stage_DemoTableAccessor.h"
#include "tables/battle/MapTableAccessor.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "ui/OffScreenRenderer.h"
#include "ui/covers/TransitionFade.h"
#include "ui/covers/UniversalFader.h"

COMPONENT(CutDemoManager)

using BattleUI::Fx::BattleFxCtrl;
using engine::nextFrame, engine::Object, engine::Ref, engine::Routine, engine::Vector3;

CutDemoManager::CutDemoManager()
    : pushPauseData_(std::make_unique<PushPauseData>()), avatarFlashStopHandle_(std::make_shared<StopDisposable>()) {}
// Stands here because the header just declares PushPauseData, and unique_ptr needs the full type
// to delete it.
CutDemoManager::~CutDemoManager() = default;

void CutDemoManager::created() {
    // The flag is static and is not cleared here, so it outlives this manager.
    if (AppInfo::SystemMemorySizeType() == AppInfo::MemorySizeType::VeryLow) isSavingMemory_ = true;
    CutDemoEvent::receiver_g = this;
}

void CutDemoManager::destroyed() {
    reset();
    // Time may still be stopped if the manager goes in the middle of a cut; this gives it its old
    // speed back.
    freeze(false);
    if (CutDemoEvent::receiver_g == this) CutDemoEvent::receiver_g = nullptr;
}

// --- loaded

static const Stage_Data_TableAccessor::Line* stageLine() {
    return Battle::Instance() ? Battle::Instance()->NowStageDataLine() : nullptr;
}

bool CutDemoManager::IsSpecialDemo() const {
    return Battle::Instance() && Battle::Instance()->ActressDemoTable().isSpecialDemo(vActressHash_);
}

void CutDemoManager::setupStageData(const std::string&, base::Hash, base::Hash exActressId) {
    // Must be set before IsSpecialDemo(), which looks it up.
    vActressHash_ = exActressId;
    if (!baseObject_) {
        baseObject_ = Object::create("cuts");
        baseObject_->transform()->setParent(transform(), false);
    }
    const auto* line = stageLine();
    std::string start = "cut_StageStart_001";
    if (IsSpecialDemo()) {
        const auto& demos = Battle::Instance()->ActressDemoTable();
        start = demos.getCutFile(vActressHash_);
        stageStartDemoId_ = demos.getAnimStateName(vActressHash_);
        stageStartCamId_ = demos.getCamStateName(vActressHash_);
    } else {
        // Numbers other than 2 to 4, or no stage line, give the first variant, which has no
        // ending. A 3 gives the state "cut_StageStart_001_root_anim_03".
        const int variant = line && line->startDemoNum >= 2 && line->startDemoNum <= 4 ? line->startDemoNum : 1;
        const std::string ending = variant == 1 ? "" : base::format("_anim_{0:D2}", variant);
        stageStartDemoId_ = start + "_root" + ending;
        stageStartCamId_ = start + "_cam" + ending;
    }
    const int result = line && line->areaResultNum >= 1 && line->areaResultNum <= 8 ? line->areaResultNum : 1;
    const std::string areaResult = base::format("cut_AreaResult_{0:D3}", result);
    areaResultDemoId_ = areaResult + "_root";
    areaResultDemoId2_ = areaResult + "_root_anim_02";

    // Set up does not yet mean ready: IsReadyStage() also waits until loadingStage_ is back at 0.
    isSetupStage_ = true;
    load(CutType::StageStart, start, &CutDemoManager::loadingStage_);
    load(CutType::StageEnd, "cut_StageEnd_002", &CutDemoManager::loadingStage_);
    load(CutType::AreaResult, areaResult, &CutDemoManager::loadingStage_);
}

void CutDemoManager::clearStageData() {
    clearAreaData();
    for (const CutType type : {CutType::StageStart, CutType::StageEnd, CutType::AreaResult}) remove(cutOf(type));
    // The reference is emptied before the object is destroyed. From then on makeLive() does
    // nothing, which playMain() takes as the stage having been left.
    if (baseObject_) engine::destroy(std::exchange(baseObject_, nullptr).get());
    isSetupStage_ = false;
}

void CutDemoManager::setupAreaData(int areaNumber) {
    clearAreaData();
    // Clears the place of AreaStart too, so setAreaStartDemoFinishPosition() has to be called
    // after this. AreaResult gets no place and plays at the origin.
    places_ = {};
    const auto* line = stageLine();
    // Areas count from 1, so area 1 reads index 0. A number out of range leaves the places at the
    // origin.
    if (line && areaNumber >= 1 && size_t(areaNumber) <= line->areas.size()) {
        const auto maps = Singleton<MapTableAccessor>::Instance();
        const auto& map = line->areas[size_t(areaNumber) - 1].map;
        const auto place = [](const std::vector<float>& at, float turn) {
            // Fewer than three numbers give the origin, but the turn is kept.
            return at.size() < 3 ? Place{{}, turn} : Place{{at[0], at[1], at[2]}, turn};
        };
        places_[size_t(CutType::StageStart)] =
            place(maps->getStageStartDemoPos(map).toArray(), maps->getStageStartDemoRot(map));
        places_[size_t(CutType::StageEnd)] =
            place(maps->getStageClearDemoPos(map).toArray(), maps->getStageClearDemoRot(map));
        places_[size_t(CutType::AreaEnd)] =
            place(maps->getAreaClearDemoPos(map).toArray(), maps->getAreaClearDemoRot(map));
    }
    isSetupArea_ = true;
    load(CutType::AreaStart, "cut_AreaStart_001", &CutDemoManager::loadingArea_);
    load(CutType::AreaEnd, "cut_AreaEnd_001", &CutDemoManager::loadingArea_);
}

void CutDemoManager::clearAreaData() {
    for (const CutType type : {CutType::AreaStart, CutType::AreaEnd}) remove(cutOf(type));
    isPlayEnemyDemo_ = isFinishBossWarning_ = isSetupArea_ = false;
}

void CutDemoManager::setAreaStartDemoFinishPosition(Vector3 position, float yaw) {
    places_[size_t(CutType::AreaStart)] = {position, yaw};
}

// One that nobody has is reported. In its place the players stand for half a second.
void CutDemoManager::load(CutType type, const std::string& name, Loading loading) {
    remove(cutOf(type));
    cutOf(type).name = name;
    ++(this->*loading);
    LoadTemplate::fromOwnBundle(this, name, [=, this](Object* source) {
        // Counts down before the check below, since an outdated load must also be counted off;
        // otherwise the stage or area would never be ready.
        --(this->*loading);
        Cut& cut = cutOf(type);
        // The slot may have been cleared or given another name meanwhile, or its copy may already
        // exist.
        if (cut.name != name || cut.live) return;
        cut.base = source;
        // With little memory just the template is kept, and playMain() makes the copy.
        if (!isSavingMemory_) makeLive(cut);
    });
}

void CutDemoManager::makeLive(Cut& cut) {
    if (!baseObject_) return;
    // Without a template an empty object takes its place. It has no animator, so
    // changeAnimationPlay() ends it by time.
    cut.live = cut.base ? engine::instantiate(cut.base, baseObject_->transform()) : Object::create(cut.name);
    cut.live->setActive(false);
    cut.live->transform()->setParent(baseObject_->transform(), false);
}

void CutDemoManager::remove(Cut& cut) {
    if (cut.live) engine::destroy(cut.live);
    // Clearing the name also makes a load that is still under way drop its result.
    cut = {};
}

// --- played

void CutDemoManager::play(CutType cut, bool isFix, UnitBase* unit, bool isEnd, Callback completion) {
    // The completion is dropped here, so a caller must not count on it during a retry.
    if (!Battle::Instance() || Battle::Instance()->IsRetry()) return;
    isAnimationPlayReady_ = false;
    isAnimationPlayTiming_ = false;
    targetUnit_ = unit;
    UnitManager::Instance()->instantlyChangePlayer();
    const Ref<engine::Transform> target = unit ? unit->transform() : nullptr;
    if (cut == CutType::BossWarning)
        start(requestEmergencyAlert(target, std::move(completion)));
    else if (cut == CutType::BossDefeated || cut == CutType::BossEscaped)
        start(targetDestruction(target, std::move(completion), cut == CutType::BossEscaped));
    else
        start(playMain(cut, isFix, isEnd, std::move(completion)));
}

// The arguments are taken by value because the routine lives on after play() has returned.
Routine CutDemoManager::playMain(CutType type, bool isFix, bool isEnd, Callback completion) {
    while (isRunning_) co_await nextFrame();
    // Set right after the wait, with no pause between, so of several waiting cuts one goes on and
    // the others keep waiting.
    isRunning_ = true;
    Sound::Player::stopAllSE();
    auto* units = UnitManager::Instance();
    units->abortPlayerUnitAction();
    const bool isAreaStart = type == CutType::AreaStart;
    Battle::Instance()->setTextureResolutionType(isAreaStart);
    if (auto* camera = BattleCameraCtrl::Instance()) {
        if (isAreaStart) camera->setCameraEnable(true);
        camera->enableSpeedParticle(false);
    }

    Cut& cut = cutOf(type);
    if (!cut.live) makeLive(cut);
    nowType_ = type;
    nowCut_ = cut.live;
    if (!nowCut_) co_return finish(completion); // the stage has been left
    // Must be cleared before the cut starts; a true left over from the last one would end it at
    // once.
    isAnimationEnd_g = false;
    pushPauseAny(nullptr, isAreaStart);
    const Units players = makeIndexList(type == CutType::StageStart && isFix);
    isPlayerUse_ = true;
    const Place& place = places_[size_t(type)];
    // All cuts hang under this one object, so moving it puts the present cut at its place in the
    // area.
    baseObject_->transform()->setAngles({0, place.turn, 0});
    baseObject_->transform()->setLocalPosition(place.position);
    isAnimationPlayReady_ = true;

    if (type == CutType::StageStart) {
        auto& tips = Common::UniversalFader::Tips::Instance();
        while (tips.Fader() && tips.Fader()->IsRunning()) co_await nextFrame();
        while (!tips.IsUniversalFadeCtrlSetupFinish()) co_await nextFrame();
        co_await RegularGarbageCollector::unloadResources().run();
        // The stage can be cleared during the waits above. The callback is still made, so the
        // caller does not wait forever.
        if (!nowCut_) co_return finish(completion); // left while it loaded
    }
    placePlayers(type, cut, players);

    // They take their poses before anything moves.
    freeze(true);
    // Active while time stands still: the players get one frame to take their poses before the cut
    // moves.
    nowCut_->setActive(true);
    if (auto* lens = nowCut_->getInChildren<Core::Fx::OffScreenRenderer>())
        lens->started(); // else it begins a frame later, and the fight is seen once more
    co_await nextFrame();
    isAnimationPlayTiming_ = true;
    freeze(false);
    // Indexed by CutType, so the order here must follow the enum: StageStart first, AreaResult
    // last.
    const std::string states[] = {stageStartDemoId_, cut.name + "_root", cut.name + "_root", cut.name + "_root",
                                  areaResultDemoId_};
    changeAnimationPlay(states[size_t(type)]);

    if (type == CutType::StageStart)
        playStartFuncStageStart(cut);
    else if (type == CutType::StageEnd)
        co_await playStartFuncStageEnd();
    else if (type == CutType::AreaStart)
        co_await playStartFuncAreaStart();
    else if (type == CutType::AreaEnd)
        playStartFuncAreaEnd();
    else
        playStartFuncAreaResult();
    // These two also wait for the banner effects; the others end with their clip alone.
    const bool hasEffects = type == CutType::StageStart || type == CutType::AreaEnd;
    const auto* effects = BattleFxCtrl::Instance();
    while (!isAnimationEnd_g || (hasEffects && effects && !effects->isFinishFx())) co_await nextFrame();

    for (const Ref<UnitBase>& unit : players)
        if (unit && unit->AvatarCtrl()) unit->AvatarCtrl()->setEnableVernierTrail(type, false);
    // Without isEnd the cut stays up with the players in it and the pause goes on, until stop() or
    // stopAll() is called.
    if (isEnd) stop();
    // Lets a frame pass after stop() has destroyed the copy, before the callback can ask for more.
    if (isSavingMemory_) co_await nextFrame();
    finish(completion);
}

void CutDemoManager::placePlayers(CutType type, const Cut& cut, const Units& players) {
    static constexpr const char* MOTIONS[] = {"b{0:D2}", "b{0:D2}", "a02", "b37", "b37"};
    // Added to the player's index for the motion's number: at StageStart the first two play "b23"
    // and "b24", at StageEnd "b27" and "b28". The other motions have no place for a number.
    static constexpr int FIRST[] = {23, 27, 0, 0, 0};
    for (size_t i = 0; i < players.size(); ++i) {
        UnitBase* unit = players[i];
        engine::Transform* node = cut.live->transform()->find(base::format("chr_position_{0:D2}", int(i) + 1));
        // A skipped player still uses up the index, so the others keep their own node and motion.
        if (!unit || !node) continue;
        CutDemoUnit::resetMove(*unit);
        CutDemoUnit::setLookAt(*unit, {0, 0, 1});
        CutDemoUnit::setEnable(*unit, false);
        if (CutDemoUnit::isOther(*unit)) CutDemoUnit::setVisible(*unit, true);
        UnitAvatarCtrl* avatar = unit->AvatarCtrl();
        const float height = avatar && type != CutType::AreaStart ? -avatar->offsetHeight : 0;
        // Hung under the node with no offset but the height, the player follows it wherever the
        // clip moves it.
        unit->transform()->setParent(node);
        unit->transform()->setLocalPosition({0, height, 0});
        unit->transform()->setLocalRotation({});
        if (!avatar) continue;
        // No fade, because the pose has to be there within the single frozen frame.
        avatar->requestAnim(
            {.id = base::format(MOTIONS[size_t(type)], FIRST[size_t(type)] + int(i)), .force = true, .fadeTime = 0});
        CutDemoUnit::setFace(*unit, type, i);
        if (type == CutType::StageEnd)
            avatar->changeWeaponMode(AvatarWeaponMode::Long, true); // those motions are made for a gun
        avatar->setEnableVernierTrail(type, true);
        avatar->resetCenterScale();
        avatar->resetEquipScale();
    }
}

bool CutDemoManager::changeAnimationPlay(const std::string& stateName) {
    // Raises the end flag and returns false, so a routine waiting for the end does not hang.
    if (!nowCut_) return !(isAnimationEnd_g = true); // nobody else would tell it
    auto* animator = nowCut_->get<engine::Animator>();
    const bool isKnown = animator && animator->hasState(stateName, 0);
    if (isKnown)
        animator->play(stateName, 0, 0);
    else
        start(endBareCut());
    return true;
}
Routine CutDemoManager::endBareCut() {
    co_await engine::seconds(0.5);
    // The same call a clip makes at its end, so the waiting routine needs no second way out.
    endAnimation();
}

void CutDemoManager::finish(const Callback& completion) {
    // The flags are cleared before the callback, so a cut started from it does not have to wait
    // for this one.
    isRunning_ = isRunningBossWarning_ = isPlayEnemyDemo_ = false;
    isAnimationPlayReady_ = false;
    isAnimationPlayTiming_ = false;
    if (completion) completion();
}

void CutDemoManager::freeze(bool isFrozen) {
    // A second freeze would store 0 as the old speed, and time would then never start again.
    // Releasing without a freeze does nothing.
    if (isFrozen == isTimeScaleChange_) return;
    isTimeScaleChange_ = isFrozen;
    if (isFrozen) lastTimeScale_ = engine::Time::timeScale();
    engine::Time::setTimeScale(isFrozen ? 0 : lastTimeScale_);
}

// --- ended

void CutDemoManager::stop() {
    if (nowType_ == CutType::None) return;
    popPauseAny();
    // The players hang under the cut's nodes, so they are reset before the cut is hidden or
    // destroyed.
    resetPlayer(true);
    if (auto* camera = BattleCameraCtrl::Instance()) camera->setCameraEnable(true);
    if (nowCut_) nowCut_->setActive(false);
    // Otherwise the copy stays hidden and is used again the next time.
    if (isSavingMemory_ && nowCut_) engine::destroy(nowCut_);
    nowType_ = CutType::None;
    nowCut_ = nullptr;
}

void CutDemoManager::stopAll() {
    if (nowType_ == CutType::None) return;
    // The routines can no longer clean up after themselves, so the lines below do it: time, cut,
    // players and flags.
    stopRoutines();
    freeze(false);
    stop();
    finish(nullptr);
}

void CutDemoManager::stopFade() {
    auto* effects = BattleFxCtrl::Instance();
    if (effects && effects->Fader()) effects->Fader()->stop(BattleUI::Fx::BattleFxFader::DEFAULT_FADE_TIME);
}

// Hides these copies and resets the players, but leaves routines, the pause and the present cut's
// record alone.
void CutDemoManager::reset() {
    for (const CutType type : {CutType::StageStart, CutType::StageEnd, CutType::AreaEnd})
        if (cutOf(type).live) cutOf(type).live->setActive(false);
    isPlayEnemyDemo_ = isFinishBossWarning_ = false;
    resetPlayer(true);
}

void CutDemoManager::setPlayDemoStatus(bool status) {
    isPlayEnemyDemo_ = status;
    // Applies under the same two flags for which IsWaitTargetDestruction() is true.
    if (status && isFinishBossWarning_) Battle::Instance()->AreaMan()->setAllPlayerEnableDamage(false);
}

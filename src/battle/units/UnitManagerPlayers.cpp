// The player's characters: how they are made, take turns, come back, and what areas and retries tell them.
#include "assets/SceneResources.h"
#include "battle/Battle.h"
#include "battle/BattleDivisionSetting.h"
#include "battle/Collabo.h"
#include "battle/UnitVoiceManager.h"
#include "battle/Util.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/control/BarrierEffectCtrl.h"
#include "battle/control/CircleHitEffectCtrl.h"
#include "battle/control/MouseCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/control/UnitSupportCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/banners/BattleFxCtrl.h"
#include "battle/hud/party/UIHPBar.h"
#include "battle/hud/party/UIUnitIcons.h"
#include "battle/shots/AttackCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/sync/SynchronizedObject2.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitAnimId.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "gfx/effects/EffectBody.h"
#include "tables/battle/Npc_AiTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "user/Arma.h"
#include "user/Unit.h"

using BattleUI::BattleUICtrl;
using BattleUI::Fx::BattleFxCtrl;
using Common::AppTime;
using engine::Routine;
using engine::Transform;

// --- takes turns

void UnitManager::requestChangePlayer(int slot, bool isDead) {
    // While one change runs, further requests are dropped, not queued. The slot is kept so that
    // instantlyChangePlayer can finish a change it cuts short.
    if (isExecChangePlayer_ || !getPlayer(slot)) return;
    isExecChangePlayer_ = true;
    nextChangePlayerId_ = slot;
    changePlayerRun_ = start(changePlayerMain(slot, isDead));
}

// Until her last motion is over. One that never plays is waited for, too, but not for long.
Routine UnitManager::waitExitMotion() {
    const std::string motion(UnitAnimId::CHANGE_BACK_ID);
    for (float timer = 0; timer < changePlayerTimeOut_; timer += AppTime::DeltaTime()) {
        // A unit that is gone or has no avatar control ends the wait at once. It is tested anew
        // each round, since it may go between two frames.
        if (!prevPlayer_ || !prevPlayer_->AvatarCtrl() || prevPlayer_->AvatarCtrl()->isAnimEnd(motion, 1)) break;
        co_await engine::nextFrame();
    }
}

// Runs a change in one of two orders. A living player is replaced at once, and the old unit plays
// its exit motion while the new one is already in front; a dead one is replaced only after the
// motion and an optional pause. After the waits the old unit is reached through prevPlayer_ again,
// because it may be gone by then.
Routine UnitManager::changePlayerMain(int slot, bool isDead) {
    BattleUICtrl* ui = BattleUICtrl::Instance();
    if (ui) ui->UnitIcons()->onPushUnitButton();
    prevPlayer_ = currentPlayer_;
    const int prevIndex = prevPlayer_ ? getPlayerIndex(prevPlayer_) : -1;
    UnitMainCtrl* prevMain = prevPlayer_ ? prevPlayer_->MainCtrl() : nullptr;
    if (prevMain) {
        prevMain->setDisableBodyCollider(1);
        if (!isDead) prevMain->readySetReserve();
    }
    if (auto* voices = UnitVoiceManager::Instance()) voices->unitChangeOut(isDead);

    // isSkipReserve is true, as the old unit still has to play its motion; it goes into reserve
    // after waitExitMotion.
    if (!isDead) changePlayer(slot, false, true);
    co_await waitExitMotion();
    const bool isWaiting = isDead && onDeadChangePlayerWait_ > 0;
    // Puts the old unit into reserve here unless changePlayer is going to. Dead with a wait of 2:
    // reserved here, two seconds pass, then changePlayer skips that step. Dead with a wait of 0:
    // isWaiting is false, so this is passed over and changePlayer does it.
    if (prevPlayer_ && prevPlayer_->MainCtrl() && (!isDead || isWaiting)) prevPlayer_->MainCtrl()->setReserve(false);
    if (isWaiting) co_await engine::seconds(onDeadChangePlayerWait_);
    if (isDead) changePlayer(slot, false, isWaiting);

    using Type = BattleFxCtrl::FxType;
    if (auto* fx = BattleFxCtrl::Instance()) fx->startFx(isDead ? Type::DeadChange : Type::ChangePlayer);
    if (ui && currentPlayer_) {
        const Battle* battle = Battle::Instance();
        const base::Hash actressId =
            Singleton<Chara_BaseTableAccessor>::Instance()->getActressId(currentPlayer_->charaBaseId);
        battle && battle->Setting() && battle->IsEnableCautionVexil(actressId) ? ui->showInvActWarn()
                                                                               : ui->hideInvActWarn();
    }
    changePlayerNextUnitSetup(prevIndex, slot);
    if (auto* voices = UnitVoiceManager::Instance()) voices->unitChangeIn();
    // Cleared last, so requestChangePlayer refuses new requests until the HUD has been set up for
    // the new player.
    isExecChangePlayer_ = false;
    changePlayerRun_ = {};
}

// Makes the unit in this slot the current one. An empty slot, or the one already current, changes
// nothing. isSkipReserve leaves it to the caller to put the old unit into reserve.
void UnitManager::changePlayer(int slot, bool isImmediate, bool isSkipReserve) {
    UnitBase* next = getPlayer(slot);
    if (!next || isCurrentPlayer(next)) return;
    if (!isSkipReserve && currentPlayer_ && currentPlayer_->MainCtrl())
        currentPlayer_->MainCtrl()->setReserve(isImmediate);
    // Is given the old player, so it has to come before currentPlayer_ is overwritten.
    if (next->MainCtrl()) next->MainCtrl()->setFront(currentPlayer_, isImmediate);
    currentPlayer_ = next;
    if (auto* camera = BattleCameraCtrl::Instance()) camera->setOwner(next->transform());
    if (auto* cameras = BattleCameraSwitcher::Instance()) cameras->setLiveCameraOwner(next);
}

// Call it after changePlayer: skills and the switch target are taken from currentPlayer_, which
// must be the new one by then. prevIndex is -1 if there was no previous player.
void UnitManager::changePlayerNextUnitSetup(int prevIndex, int slot) {
    BattleUICtrl* ui = BattleUICtrl::Instance();
    if (!ui || !currentPlayer_) return;
    ui->onPlayerChange(slot, prevIndex);
    if (currentPlayer_->SkillCtrl()) currentPlayer_->SkillCtrl()->applySkillButton();
    if (!currentPlayer_->ActionCtrl()) return;
    // The HUD may call this after yet another change, so it acts only while its unit is still the
    // current player.
    ui->setSwitchTarget([this, unit = currentPlayer_] {
        if (unit && isCurrentPlayer(unit) && unit->MainCtrl()) unit->MainCtrl()->pressCombat();
    });
}

void UnitManager::instantlyChangePlayer() {
    if (isExecChangePlayer_) {
        // Stopped first, or the routine would go on changing units after this call has finished
        // the job.
        std::exchange(changePlayerRun_, {}).stop();
        // For a living player the routine has already switched, so this returns early and the old
        // unit is not yet in reserve; the next lines see to that. For a dead one whose change was
        // still pending, the switch happens here.
        changePlayer(nextChangePlayerId_, true, false);
        if (prevPlayer_ && !isCurrentPlayer(prevPlayer_) && prevPlayer_->MainCtrl())
            prevPlayer_->MainCtrl()->setReserve(true);
        changePlayerNextUnitSetup(prevPlayer_ ? getPlayerIndex(prevPlayer_) : -1, nextChangePlayerId_);
        isExecChangePlayer_ = false;
    }
    // Runs even when no change was under way, so effects still active from an earlier one end too.
    if (auto* fx = BattleFxCtrl::Instance())
        for (auto type : {BattleFxCtrl::FxType::DeadChange, BattleFxCtrl::FxType::ChangePlayer})
            if (auto* effect = fx->getFxBase(type); effect && effect->IsActive()) effect->forceEnd();
    if (currentPlayer_ && currentPlayer_->MainCtrl()) currentPlayer_->MainCtrl()->instantlyChangePlayer();
}

// A negative slot brings back everyone, any other just that slot: -1 means all, 2 only slot 2.
void UnitManager::resurrectPlayer(int slot) {
    for (const auto& [at, unit] : playerList_)
        if (unit && (slot < 0 || slot == at)) unit->resurrection();
    // Read after the resurrection, so that the bar starts from the points the current player has
    // now.
    if (BattleUICtrl::Instance() && currentPlayer_)
        BattleUICtrl::Instance()->HpBar()->reset(currentPlayer_->getHitPoint(), currentPlayer_->getHitPointRatio());
}

// --- the supporter

static UnitSupportCtrl* supportOf(const UnitBase* unit) {
    // Null for a missing unit, main control or support control alike, so the callers below need
    // just one test.
    return unit && unit->MainCtrl() ? unit->MainCtrl()->getSupportCtrl() : nullptr;
}

void UnitManager::enableSupportUnit() {
    if (auto* support = supportOf(supportUnit_)) support->start();
}
bool UnitManager::isResidentSupport() const {
    auto* support = supportOf(supportUnit_);
    return support && support->isResident();
}
const SupportInfo* UnitManager::getSupportInfo() const {
    auto* support = supportOf(supportUnit_);
    return support ? &support->getSupportInfo() : nullptr;
}
// Searches playerList_ by the Supporter flag and does not look at supportUnit_, unlike the calls
// above. Null if nobody has the flag.
UnitBase* UnitManager::getSupporter() const {
    for (const auto& [slot, unit] : playerList_)
        if (unit && unit->MainCtrl() && unit->MainCtrl()->Supporter) return unit;
    return nullptr;
}

// --- all of them

void UnitManager::eachPlayer(auto&& action) {
    for (const auto& unit : getPlayerList())
        if (unit) action(*unit);
}
// Units without a main control are passed over silently, so the calls below can use the reference
// untested.
void UnitManager::eachMainCtrl(auto&& action) {
    eachPlayer([&](UnitBase& unit) {
        if (unit.MainCtrl()) action(*unit.MainCtrl());
    });
}

void UnitManager::setActivePlayerObjects(bool active) {
    eachPlayer([=](UnitBase& unit) { unit.object()->setActive(active); });
}
// Control is taken away before the startup settings and is not given back here;
// enableCtrlPlayerUnit is the counterpart.
void UnitManager::startupPlayerUnits() {
    disableCtrlPlayerUnit();
    eachMainCtrl([](UnitMainCtrl& main) { main.startupSetting(); });
}
void UnitManager::disableCtrlPlayerUnit() {
    eachMainCtrl([](UnitMainCtrl& main) { main.disableCtrl(false, false); });
}
void UnitManager::enableCtrlPlayerUnit() {
    eachMainCtrl([](UnitMainCtrl& main) { main.enableCtrl(false, false); });
}
void UnitManager::onClearAreaPlayerUnit() {
    eachMainCtrl([](UnitMainCtrl& main) { main.onClearArea(); });
}
void UnitManager::onFinishAreaEnd() {
    eachMainCtrl([](UnitMainCtrl& main) { main.onFinishAreaEnd(); });
}
void UnitManager::resetAreaChangePlayerUnit() {
    eachMainCtrl([](UnitMainCtrl& main) { main.resetAreaChange(); });
}

void UnitManager::onSingleModeContinue() {
    eachPlayer([](UnitBase& unit) {
        if (unit.SkillCtrl()) unit.SkillCtrl()->onContinueReset();
        if (unit.AvatarCtrl()) unit.AvatarCtrl()->IsResetOptionPartsNextUpdate = true;
    });
}

void UnitManager::abortPlayerUnitAction() {
    eachPlayer([](UnitBase& unit) {
        unit.resetKnockBackParams();
        if (unit.ActionCtrl()) unit.ActionCtrl()->reset(true);
    });
    // Once, outside the loop, as the units share one bullet manager.
    if (auto* bullets = BulletManager::Instance()) bullets->freeAll(true);
}

void UnitManager::resetGameRetryPlayerUnit() {
    const Battle* battle = Battle::Instance();
    // Online, the player's number is one higher than the slot: number 3 gives slot 2. Offline it
    // is slot 0.
    const int slot = battle && battle->IsOnlineMode() ? Synchronizer2::BattlePlayerSlotNum() - 1 : 0;
    if (!isCurrentPlayer(getPlayer(slot))) {
        // Must precede changePlayer, which overwrites currentPlayer_; afterwards the unit that
        // leaves could not be reached this way.
        if (currentPlayer_ && currentPlayer_->SkillCtrl()) currentPlayer_->SkillCtrl()->onCurrentPlayerExit();
        changePlayer(slot, true, false);
    }
    eachMainCtrl([](UnitMainCtrl& main) { main.resetGameRetry(); });
}

// --- made

void UnitManager::generatePlayer(const GeneratePlayerInfo& info, GeneratePlayerCallback callback) {
    // Without a playerSetting nothing starts and the callback is not called; the setup steps
    // dereference it untested.
    if (info.playerSetting) start(generatePlayerMain(info, std::move(callback)));
}

// Makes a player over several frames and hands it to the callback, or null if a step throws. info
// and callback are taken by value, since the routine outlives the call that starts it. The order
// counts: setupPlayer sets the id that the avatar loading is given, and setupPlayerBody needs a
// node of the loaded figure. That last step also enters the unit in the manager's lists, so a
// failed load leaves no entry there.
Routine UnitManager::generatePlayerMain(GeneratePlayerInfo info, GeneratePlayerCallback callback) {
    engine::Ref<UnitBase> unit;
    try {
        engine::Ref<engine::Object> source;
        if (auto loading = SceneResources::loadAsync<engine::Object>("PlayerBase")) {
            auto run = loading->run();
            co_await run;
            if (run.result()) source = *run.result();
        }
        if (!source) throw std::runtime_error("there is no PlayerBase");
        unit = engine::instantiate(source.get())->get<UnitBase>();
        if (!unit) throw std::runtime_error("PlayerBase is no unit");
        unit->transform()->setPlace(info.position, info.rotation);
        co_await engine::nextFrame();

        setupPlayer(*unit, info);
        if (!unit->AvatarCtrl()) throw std::runtime_error("PlayerBase has no UnitAvatarCtrl");
        auto isThere = std::make_shared<std::optional<bool>>(); // the loading may outlast this
        unit->AvatarCtrl()->setup(info.playerSetting, unit->objId, [isThere](bool result) { *isThere = result; });
        // Waits for an answer, not for a good one: an empty optional means still loading, while
        // true and false both end the wait. It also ends if the unit disappears meanwhile.
        co_await engine::until([&] { return *isThere || !unit; });
        // The unit is tested first, because without it the answer may still be empty and must not
        // be read.
        if (!unit || !**isThere) throw std::runtime_error("her figure can't be loaded");
        setupPlayerParams(*unit, info);
        setupPlayerGear(*unit, info);
        setupPlayerBody(*unit, info);
    } catch (const std::exception& e) {
        Diagnostics::Error::stop("player " + info.objId + ": " + e.what());
        // Cleared after the destroy, so the callback gets null instead of a unit on its way out.
        if (unit) engine::destroy(unit->object());
        unit = nullptr;
    }
    if (callback) callback(unit);
}

// Sets what needs no figure. objId has to be set here, as the avatar loading and setupPlayerBody
// read it.
void UnitManager::setupPlayer(UnitBase& unit, const GeneratePlayerInfo& info) {
    const UserData::Chara& chara = *info.playerSetting->Character();
    unit.transform()->setParent(transform(), false);
    unit.charaBaseId = chara.Id();
    unit.setLevel(chara.LvData().Lv());
    unit.objId = ObjId(info.objId);
    unit.EnableDestroy(false);
    if (UnitMainCtrl* main = unit.MainCtrl()) {
        main->setupFromActressId(chara.ActressId());
        main->ExActressId = chara.ExActressId();
    }
}

void UnitManager::setupPlayerParams(UnitBase& unit, const GeneratePlayerInfo& info) {
    Util::ChangeLayer(unit.object(), engine::Layers::named("Player"),
                      engine::Layers::mask({"Player", "PlayerBullet", "PlayerGimmick", "PlayerPushBack"}));
    unit.setBattleParam(info.playerSetting->GetBattleParam());
    unit.resetHitPoint();
    UnitMainCtrl* main = unit.MainCtrl();
    if (!main) return;
    main->resetResurrectParams();
    const bool isAi = info.playerSetting->IsAi();
    if (isAi) {
        const UserData::Chara& chara = *info.playerSetting->Character();
        const std::string key = Singleton<SkillactiveTableAccessor>::Instance()->getNpcAI(chara.SpSklId());
        auto npcs = Singleton<Npc_AiTableAccessor>::Instance();
        main->setSupporter(npcs->getAiType(key), Singleton<Chara_BaseTableAccessor>::Instance()->getAiTime(chara.Id()),
                           Util::arrayToVector3(npcs->getAiPos(key).toArray()));
    }
    if (info.isLocal) {
        // An AI unit is kept out of reserve even if it is not current: not current and no AI gives
        // true, not current but AI gives false.
        main->Reserve = !info.isCurrent && !isAi;
        return;
    }
    // Local units have returned above, so death and movement are switched off only for the others.
    unit.EnableDead(false);
    main->Receiver = Battle::isOnline();
    if (unit.MoveCtrl()) unit.MoveCtrl()->EnableMove(false);
}

// Hands the gear's data to those controls the unit has and skips the missing ones. The character
// must have both weapons and leg gear, since their ids are read at once.
void UnitManager::setupPlayerGear(UnitBase& unit, const GeneratePlayerInfo& info) {
    const UserData::Chara& chara = *info.playerSetting->Character();
    const base::Hash longId = chara.WepLong()->Id(), shortId = chara.WepShort()->Id(), legId = chara.LegEquip()->Id();
    auto charas = Singleton<Chara_BaseTableAccessor>::Instance();
    auto weapons = Singleton<Weapon_BaseTableAccessor>::Instance();
    unit.setLongWepAttribute(weapons->getAttribute1st(longId), weapons->getAttribute2nd(longId));
    unit.setShortWepAttribute(weapons->getAttribute1st(shortId), weapons->getAttribute2nd(shortId));
    if (PlayerActionCtrl* action = unit.ActionCtrl()) {
        action->setupShotEvents(weapons->getShotId(longId));
        action->setupAttackCtrl(&unit);
        action->getAttackCtrl()->setupNormal(weapons->getAttackId(shortId), weapons->getComboId(shortId),
                                             weapons->getType(shortId));
        // A favourite of 0 means none, so it does not match even type 0: 3 and 3 is good, 0 and 0
        // is not.
        auto isGood = [](uint8_t favourite, uint8_t type) { return favourite != 0 && favourite == type; };
        action->setEquipGoodWeaponFlag(isGood(charas->getGoodLWeapon(chara.Id()), weapons->getType(longId)),
                                       isGood(charas->getGoodSWeapon(chara.Id()), weapons->getType(shortId)));
    }
    const uint8_t legType = Singleton<Equipment_BaseTableAccessor>::Instance()->getType(legId);
    // Depends on the leg gear's type alone. Movement and main control get the same value, so the
    // two agree.
    const auto division = BattleDivisionSetting::getDivisionSetting(legType);
    if (unit.MoveCtrl())
        unit.MoveCtrl()->setupDivisionSetting(division, weapons->getType(shortId), legType,
                                              Collabo::getLegListIndex(legId));
    if (unit.MainCtrl()) {
        unit.MainCtrl()->setupDivisionSetting(division);
        unit.MainCtrl()->setGoodAttribute(charas->getGoodAttr(chara.Id()));
    }
    if (unit.SkillCtrl()) {
        unit.SkillCtrl()->initialize();
        unit.SkillCtrl()->setupSkills(chara, Singleton<SkillactiveTableAccessor>::Instance()->getId(chara.SpSklId()),
                                      chara.ArmEquip().get(), chara.LegEquip().get(), chara.WepLong().get(),
                                      chara.WepShort().get());
    }
    if (unit.ChargeCtrl()) unit.ChargeCtrl()->setup();
}

// Needs the loaded avatar, since the chest node comes from it. setTargetBase has to run before the
// targets are copied into playerTargetList_, and the slot for addUnitBase comes from the objId set
// in setupPlayer.
void UnitManager::setupPlayerBody(UnitBase& unit, const GeneratePlayerInfo& info) {
    constexpr float radius = 0.5f;
    Transform* chest = unit.AvatarCtrl()->getCollectNode("Body_3_bust");
    unit.setBodyCollider(chest, radius);
    unit.setPushCollider(unit.transform(), radius);
    unit.setTargetBase(chest);
    playerTargetList_.insert(playerTargetList_.end(), unit.getTargetBase().begin(), unit.getTargetBase().end());
    addUnitBase(Type::Player, &unit, unit.objId.PlayerSlot());
    // Made unseen; setActivePlayerObjects(true) is one way to bring the unit out.
    unit.object()->setActive(false);
    setupBarrier(unit, *info.playerSetting);

    if (auto* synchronized = unit.get<SynchronizedObject2>())
        synchronized->setup(info.isLocal, unit.objId, info.playerSetting->Character()->CharaBaseId(), true);
    unit.object()->setName("Player_" + unit.objId.Id());
    if (unit.MainCtrl()) unit.MainCtrl()->setAssistMode(info.isAssistance);
    if (info.isTutorial) unit.setupTutorialComponent();
    auto* mouse = unit.object()->add<MouseCtrl>();
    mouse->setParentUnit(&unit);
    unit.setMouseCtrl(mouse);
}

// Chooses one of two hit effects. If hitBarrierEffectLoadRequest yields something, CircleEff takes
// it and no Barrier is built; otherwise Barrier gets two effects of its own. Without a main
// control, which holds either, nothing is made.
void UnitManager::setupBarrier(UnitBase& unit, const UserData::Unit& setting) {
    if (!unit.MainCtrl()) return;
    if (auto effects = Collabo::hitBarrierEffectLoadRequest(setting)) {
        unit.MainCtrl()->CircleEff = std::make_shared<UnitCtrl::CircleHitEffectCtrl>();
        unit.MainCtrl()->CircleEff->setup(std::move(*effects));
        return;
    }
    auto make = [&](const char* id) -> Common::EffectBody* { // one of her own, which no pool takes back
        auto* pooled = EffectManager::Instance() ? EffectManager::Instance()->create(id, unit.getCenterTransform(), {},
                                                                                     {}, engine::Vector3::one() * 0.5f)
                                                 : nullptr;
        if (!pooled) return nullptr;
        // Cloned before the release, since the pooled effect may be used elsewhere once it is
        // given back.
        Common::EffectBody* own = pooled->cloneInstantiate();
        pooled->release();
        return own;
    };
    auto* barrier = make("eff1_0146_01");
    auto* flash = make("eff1_0199_01");
    unit.MainCtrl()->Barrier = std::make_shared<UnitCtrl::BarrierEffectCtrl>();
    unit.MainCtrl()->Barrier->setup(barrier, flash, {0.6f, 0.2f}, 0.3f);
}

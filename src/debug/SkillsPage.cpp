#include "debug/SkillsPage.h"
#include "base/Format.h"
#include "battle/TemplatePoolManager.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/hud/buttons/BattleInput.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/BadStatusBase.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/skills/SkillValueRange.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/skills/UnitSpSkillCtrl.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/BattleParamEn.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "core/RxEx.h"
#include "core/time/AppTime.h"
#include "debug/Thing.h"
#include "engine/Random.h"
#include "engine/Stream.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/widgets/Gui.h"
#include "engine/widgets/Text.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/User.h"
#include "net/webapi/wire/Schema.h"
#include "sound/Player.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

COMPONENT(Debug::SkillsPage)

namespace Debug {

using namespace engine;
using BattleUI::SkillType;
using WebApi::Decoder::Api::User::GetProperty;

static constexpr const char* ills[] = {"stun", "poison", "rust", "blow"};

void SkillsPage::fields(Fields& f) { f("report_", report_); }

void SkillsPage::started() {
    Random::seed(1); // each run is like the last one
    Common::AppTime::Instance()->init();
    ServiceLocator<Common::TemplatePoolManager>::create();
    Object* managers = Object::create("Managers");
    managers->add<EffectManager>();
    managers->add<BulletManager>();
    managers->add<Synchronizer2>();
    units_ = managers->add<UnitManager>();
    UnitCtrl::Skill::SkillValueRange::setupSheetData();
    BattleUI::BattleInput::isEnableInput_g = true; // each unit has a finger of her own here
    makeField();
    makeTarget();
    start(setup());
}

void SkillsPage::makeField() {
    Transform* field = Object::create("Field")->transform();
    for (int x = -3; x < 4; ++x)
        for (int z = -2; z < 6; ++z) {
            const float shade = (x + z) % 2 ? 0.2f : 0.24f;
            thing("Tile", Mesh::cube(), field, {float(x) * 4, -1.4f, float(z) * 4}, {4, 0.2f, 4},
                  {shade, shade, shade * 1.5f, 1});
        }
    auto* camera = Object::create("Eye")->add<Camera>();
    camera->setDepth(-1);
    camera->setClearMode(ClearMode::Colour);
    camera->setBackgroundColour({0.28f, 0.3f, 0.42f, 1});
    camera->setFieldOfView(50);
    eye_ = camera->transform();
}

// What shoots needs somebody to aim at.
void SkillsPage::makeTarget() {
    Object* figure = Object::create("Target");
    figure->transform()->setPosition({0, 0, 14});
    target_ = figure->add<UnitBase>();
    target_->objId = ObjId("g_1_0");
    target_->setBattleParam(BattleParamEn());
    target_->recoverHitPoint();
    target_->setTargetBase(figure->transform());
}

// The party is that of the account.
static Stream<GetProperty> property() {
    WebApi::Caller::Map flags;
    for (const std::string& block : WebApi::Schema::argumentsOf("api/v2/user/get_property")) flags.set(block, true);
    return WebApi::Caller::api_user_get_property(flags);
}

Routine SkillsPage::setup() {
    UserStatus::Instance()->updateUserParams((co_await property()).Result());
    co_await Sound::Player::setupAsObservable();
    co_await units_->setup();
    int slot = 0;
    for (const auto& [id, chara] : UserStatus::Instance()->characterList) {
        if (slot == 3) break;
        UnitManager::GeneratePlayerInfo info;
        info.playerSetting = std::make_shared<UserData::Unit>(chara, false);
        info.isCurrent = slot == 0;
        info.objId = ObjId::generateId(ObjId::ManagedType::Player, slot++);
        co_await RxEx::makeFromCB<UnitBase*>(
            [=, this](UnitManager::GeneratePlayerCallback made) { units_->generatePlayer(info, std::move(made)); });
    }
    units_->setActivePlayerObjects(true);
    units_->startupPlayerUnits();
    units_->enableCtrlPlayerUnit();
    for (UnitBase* unit : units_->getPlayerList()) {
        unit->SkillCtrl()->activatePassiveskillOneTimeCheck();
        unit->SkillCtrl()->VisualEffector().IsEnableUpdate = true;
    }
    for (const char* ill : ills)
        EffectManager::Instance()->requestCreateEffectTemplate(UnitBadStatusCtrl::getBadStatusParam(ill)->effectId, 2);
    isReady_ = true;
}

void SkillsPage::eachUpdate() {
    const UnitBase* unit = units_ ? units_->getCurrentPlayer() : nullptr;
    if (!isReady_ || !unit) return;
    if (hasTarget_ && !unit->LockCtrl()->isLockOn())
        unit->LockCtrl()->setLockTarget(target_->getTargetBaseFirst(), false);
    const Vector3 middle = unit->transform()->position();
    eye_->setPosition(middle + Vector3(1.6f, 1.4f, 4.5f));
    eye_->setRotation(Quaternion::look(middle - eye_->position()));
    report_->setText(describe(*unit));
}

// --- what its buttons do

void SkillsPage::immediateGui() {
    UnitBase* unit = units_ ? units_->getCurrentPlayer() : nullptr;
    if (!isReady_ || !unit) return;
    float y = 20, x = 20;
    const auto button = [&](const std::string& text) {
        const bool isPressed = Gui::button({x, y, 160, 52}, text);
        y += 58;
        return isPressed;
    };
    const auto use = [&](SkillType type) {
        if (auto* skill = unit->SkillCtrl()->getActiveSkill(type)) skill->execute();
    };
    if (button("Special")) use(SkillType::Special);
    if (button("Arm")) use(SkillType::First);
    if (button("Leg")) use(SkillType::Second);
    if (button("Hit somebody")) unit->SkillCtrl()->onDamageAddSkillPoint(50, 1, 1, 0, 1);
    if (button("Next"))
        units_->requestChangePlayer((unit->objId.PlayerSlot() + 1) % units_->getPlayerListCount(), false);
    if (button("Retry")) unit->MainCtrl()->resetGameRetry();
    if (button("Aim")) {
        hasTarget_ = !hasTarget_;
        unit->LockCtrl()->reset();
    }
    x = 540;
    y = 20;
    for (const char* ill : ills)
        if (button(ill)) hit(ill);
    if (button("Damage")) unit->addDamage({.damage = unit->getMaxHitPoint() * 0.3f});
    if (button("Heal")) unit->recoverHitPoint();
}

void SkillsPage::hit(const std::string& statusId) {
    UnitBadStatusCtrl& ills = *units_->getCurrentPlayer()->BadStatusCtrl();
    if (statusId == "blow")
        ills.forceActivateBadStatus(statusId, {.blowTime = 0.5f, .blowForce = 0.1f, .blowVector = {0, 0, -1}});
    else
        ills.addWreakValue(statusId, 30);
}

// --- what it writes

std::string SkillsPage::describe(const UnitBase& unit) const {
    std::string text = base::format("{0} {1:0}/{2:0}\n", unit.objId.Id(), unit.getHitPoint(), unit.getMaxHitPoint());
    const auto& buffs = *unit.getBattleParam()->buffParams;
    for (const auto& [name, value] :
         std::initializer_list<std::pair<const char*, float>>{{"long attack %", buffs.longAttackPct},
                                                              {"long attack +", buffs.longAttackAdd},
                                                              {"short attack %", buffs.shortAttackPct},
                                                              {"defence %", buffs.defencePct},
                                                              {"move speed %", buffs.moveSpeedPct},
                                                              {"received damage %", buffs.finallyReceiveDamagePct}})
        if (value != 0) text += base::format("{0} {1:0.###}\n", name, value);
    constexpr const char* states[] = {"ready", "runs", "charges", "used up"};
    constexpr const char* names[] = {"special", "arm", "leg"};
    for (const auto& skill : unit.SkillCtrl()->ActiveSkills())
        text += base::format(
            "{0} {1} {2:0.0}, uses {3}\n", names[int(skill->ButtonType)], states[int(skill->getState())],
            skill->getState() == UnitCtrl::Skill::ActiveSkill::State::Execute ? skill->EffectTimeNormalizedRatio()
                                                                              : skill->ChargeNormalizedRatio(),
            skill->ActivateLimit() == -1 ? -1 : skill->ReminingActivateCount());
    for (const char* ill : ills)
        if (unit.BadStatusCtrl()->isActiveBadStatus(ill))
            text += base::format("{0} {1:0.0}\n", ill, unit.BadStatusCtrl()->getActiveBadStatusTime(ill));
    if (unit.SkillCtrl()->IsExecSpSkill())
        text += base::format("form {0}\n", unit.SkillCtrl()->getSpSkillCtrl()->getCurrentRegistId());
    if (!unit.EnableDamage()) text += "unhurt\n";
    if (!unit.MoveCtrl()->EnableMove()) text += "taken over\n";
    return text;
}

}

/*
 * Gives ailments their common course: setup() copies the parameters and shows the icons, update()
 * counts the time down and keeps the lasting effect at the unit's centre, and remove() clears
 * everything away. Sounds and effects aren't started by setup() itself; subclasses call the
 * helpers for them afterwards, since these read the ids that setup() stores. reset() stops sound
 * and effect but leaves the time and the icons, which only remove() ends.
 */
#include "battle/skills/BadStatusBase.h"
#include "battle/bullets/EffectManager.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/TargetBase.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "gfx/effects/EffectBody.h"

using engine::Vector3;

void BadStatusBase::setup(UnitBase* unit, const BadStatusParam& param, IconCtrl* iconCtrl) {
    category_ = param.category;
    type_ = param.type;
    priority_ = param.priority;
    time_ = param.time;
    effectId_ = param.effectId;
    iconIds_ = param.iconIds;
    seId_ = param.seId;
    iconCtrl_ = iconCtrl;
    // The ids and iconCtrl_ have to be stored by now, because activeIcon() reads both.
    activeIcon(unit, false);
    if (unit->isPlayerUnit() && unit->AvatarCtrl()) unit->AvatarCtrl()->requestAnimSpeed(1);
}

void BadStatusBase::update(UnitBase* unit) {
    if (isActive()) time_ -= Common::AppTime::DeltaTime();
    updateLoopEffectPosition(unit);
}

void BadStatusBase::reset(UnitBase* unit) {
    loopEffectActive(false, unit);
    stopSe(unit);
}

void BadStatusBase::remove(UnitBase* unit) {
    time_ = 0;
    removeIcon();
    // The qualified call runs this class's reset() even if a subclass overrides it. A subclass
    // with more to undo therefore has to do so in its own remove(), as ApplySkill does.
    BadStatusBase::reset(unit);
}

void BadStatusBase::cutActions(UnitBase* unit) {
    UnitMoveCtrl* move = unit->MoveCtrl();
    if (move) move->finishMove();
    if (unit->ActionCtrl()) unit->ActionCtrl()->reset(false);
    if (unit->ChargeCtrl()) unit->ChargeCtrl()->setChargeState(ChargeState::Reset);
    // Movement, actions and charging are cut in any case; running skills and freezes only if the
    // unit's ailment control asks for it.
    if (!unit->BadStatusCtrl() || !unit->BadStatusCtrl()->BadStatusSkillReset()) return;
    if (unit->SkillCtrl())
        for (const auto& skill : std::vector(unit->SkillCtrl()->ActiveSkills()))
            if (skill->ButtonType != BattleUI::SkillType::Special && skill->IsCancellationPermitted() &&
                skill->getState() == UnitCtrl::Skill::ActiveSkill::State::Execute)
                skill->immediateTermination();
    if (!unit->isPlayerUnit()) return;
    if (move) move->resetEventMove();
    unit->MainCtrl()->requestFreezeOw(0, false);
    unit->MainCtrl()->requestActionFreezeOw(0);
}

// --- heard

void BadStatusBase::playSe(UnitBase* unit) {
    if (!seId_.empty()) seHandle_ = unit->playSE(seId_, true);
}
void BadStatusBase::stopSe(UnitBase* unit) {
    if (seHandle_ != -1) unit->stopSE(seHandle_);
}

// --- seen

static Vector3 centreIn(const UnitBase* unit) { return unit->transform()->pointToLocal(unit->getCenter()); }

void BadStatusBase::loopEffectActive(bool on, UnitBase* unit) {
    if (!on) {
        if (loopEffectObj_) loopEffectObj_->stop();
        loopEffectObj_ = nullptr;
    } else if (!loopEffectObj_ && !effectId_.empty() && EffectManager::Instance()) {
        loopEffectObj_ =
            EffectManager::Instance()->create(effectId_, unit->transform(), centreIn(unit), {}, Vector3::one());
        if (loopEffectObj_) loopEffectObj_->play();
    }
}
void BadStatusBase::updateLoopEffectPosition(UnitBase* unit) {
    // The place is reckoned from the initial position each time, so the offset doesn't add up over
    // the updates.
    if (loopEffectObj_) loopEffectObj_->LocalPosition(loopEffectObj_->InitLocalPosition() + centreIn(unit));
}
void BadStatusBase::updateLoopEffectVisible(UnitBase* unit) {
    if (!unit->AvatarCtrl()) return;
    const engine::Object* figure = unit->AvatarCtrl()->getAvatarObj();
    // Hiding the figure drops the effect altogether, and showing it again creates a new one with
    // its initial scale.
    loopEffectActive(figure && figure->isActive(), unit);
}
void BadStatusBase::setLoopEffectScale(Vector3 scale) {
    // It multiplies the initial scale, so calling it twice with 2 still doubles the size. Without
    // an effect the call is lost, so the effect has to be started first.
    if (loopEffectObj_) loopEffectObj_->LocalScale(loopEffectObj_->InitLocalScale() * scale);
}

// Upright, and before an enemy rather than inside of it.
void BadStatusBase::playOneshotEffect(UnitBase* unit, float offset) {
    if (effectId_.empty() || !EffectManager::Instance()) return;
    engine::Transform* node = unit->getCenterTransform() ? unit->getCenterTransform() : unit->transform();
    const Vector3 position =
        unit->EnemyBase() ? node->pointToLocal(unit->calcWorldPosFromCameraPosOffsetVector(node->position(), offset))
                          : Vector3();
    // The inverse rotation cancels that of the node: on a node turned by 90 degrees the effect is
    // turned back by 90.
    EffectManager::Instance()->playOneShot(effectId_, node, position, node->rotation().inverse(), Vector3::one());
}

float BadStatusBase::getEnemyCollisionRadius(const UnitBase* unit) {
    if (!unit->EnemyBase()) return 0;
    // 5 is the upper bound and also the result without targets: radii of 3 and 8 give 3, while 7
    // and 9 give 5.
    float radius = 5;
    for (const auto& target : unit->getTargetBase())
        if (target) radius = std::min(radius, target->radius);
    return radius;
}

void BadStatusBase::activeIcon(UnitBase* unit, bool force) {
    auto show = [this](IconCtrl& icons) {
        for (base::Hash id : iconIds_)
            if (auto handle = icons.add(id)) iconHandleList_.push_back(std::move(handle));
    };
    if (iconCtrl_) show(*iconCtrl_);
    auto* display = BattleUI::BattleUICtrl::Instance();
    if (display && (force || unit->isCurrentPlayer())) show(*display->StatusCtrl());
}
void BadStatusBase::removeIcon() {
    for (const auto& handle : iconHandleList_) handle->stop();
    iconHandleList_.clear();
}

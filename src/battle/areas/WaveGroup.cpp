#include "battle/areas/WaveGroup.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/targets/BossStatus.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"

float WaveGroup::getTime() { return Common::AppTime::Instance()->AreaPlayTime(); }

WaveGroup::WaveGroup(std::string id, base::Hash hash)
    : groupId(std::move(id)), groupIdHash(hash.value ? hash : base::hashName(groupId)), beginTime_(getTime()) {}

void WaveGroup::addMember(UnitBase* unit) {
    Data member;
    member.unit = unit;
    member.index = Count() + 1;
    list_.push_back(member);
}

void WaveGroup::add(UnitBase* unit) {
    const EnemyBase* enemy = unit->EnemyBase();
    const EnemyParams* params = enemy ? enemy->enemyParams() : nullptr;
    if (kind_ == Kind::Nothing) {
        const bool isBoss = params && EnemyParams::isBossBodyTypeNotHumanoid(params->type);
        kind_ = params && params->isGimmick() ? Kind::Gimmicks : isBoss ? Kind::Boss : Kind::Enemies;
    }
    if (kind_ != Kind::Boss) return addMember(unit);

    Data body;
    body.unit = unit;
    bodyUnit_ = body;
    if (params && EnemyParams::isBossBodyTypeNotHumanoid(params->type))
        if (auto* display = BattleUI::BattleUICtrl::Instance()) display->BossStatus()->set(unit->EnemyBase());
    if (!enemy) return;
    for (const engine::Ref<UnitBase>& part : enemy->childUnits) {
        const EnemyBase* partEnemy = part ? part->EnemyBase() : nullptr;
        if (partEnemy && partEnemy->enemyParams() && EnemyParams::isBossPartsType(partEnemy->enemyParams()->type))
            addMember(part);
    }
}

const WaveGroup::Data* WaveGroup::remove(UnitBase* unit, EnemyDestroyMode mode, bool isContact) {
    Data* member = nullptr;
    if (bodyUnit_ && unit && bodyUnit_->unit == unit) {
        member = &*bodyUnit_;
        auto* display = BattleUI::BattleUICtrl::Instance();
        auto* panel = display ? display->BossStatus() : nullptr;
        if (panel && panel->Enemy() == unit->EnemyBase()) panel->off(); // another boss may be in it
    }
    for (Data& each : list_)
        if (!member && unit && each.unit == unit) member = &each;
    if (member) {
        member->mode = mode;
        member->isContact = isContact;
        member->aliveTime = unit->AliveTime();
        member->unit = nullptr;
    }
    if (IsAllRemove()) endTime_ = getTime();
    return member;
}

int WaveGroup::UnitCount() const { return kind_ == Kind::Boss ? 1 : Count(); }

std::vector<engine::Ref<UnitBase>> WaveGroup::UnitArray() const {
    if (bodyUnit_) return {bodyUnit_->unit};
    std::vector<engine::Ref<UnitBase>> units;
    for (const Data& member : list_) units.push_back(member.unit);
    return units;
}

bool WaveGroup::areAllGone() const {
    if (kind_ == Kind::Gimmicks) return true;
    if (bodyUnit_ && bodyUnit_->unit) return false;
    return std::none_of(list_.begin(), list_.end(), [](const Data& member) { return bool(member.unit); });
}

bool WaveGroup::IsAllRemove() const { return isCreatedAll_ && kind_ != Kind::Nothing && areAllGone(); }

bool WaveGroup::IsAllDestroy() const {
    const auto isBeaten = [](const Data& member) { return !member.unit && member.mode == EnemyDestroyMode::Normal; };
    if (kind_ == Kind::Boss) return isBeaten(*bodyUnit_);
    return kind_ != Kind::Enemies || std::all_of(list_.begin(), list_.end(), isBeaten);
}

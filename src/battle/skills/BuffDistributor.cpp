/*
 * Works out, as an area begins, which enemies can leave buffs and which defeats will win, then
 * pays the buffs out as those enemies fall. makeBuffData widens the list of enemies by their
 * parts, reads each one's buff and fills its lotList from one random stream. defeatEnemy later
 * looks up the count of defeats in that list and draws nothing itself. In a room this keeps the
 * machines in step, as long as they share the seed, the enemies and their order.
 */
#include "battle/skills/BuffDistributor.h"
#include "app/Configs.h"
#include "battle/Battle.h"
#include "battle/BattleLogManager.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/WaveManager.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/hud/banners/UIMessage.h"
#include "battle/skills/PassiveSkill.h"
#include "battle/skills/SkillDetailType.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/sync/SkillCommandPacket.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/Random.h"
#include "tables/battle/EnemyparameterTableAccessor.h"
#include "tables/skills/Battle_Buff_ObjectTableAccessor.h"
#include "tables/skills/SkilldetailTableAccessor.h"
#include "tables/skills/SkillpassiveTableAccessor.h"

using UnitCtrl::Skill::PassiveSkill;
using UnitCtrl::Skill::SkillDetail;
using UnitCtrl::Skill::SkillDetailType;

static Battle_Buff_ObjectTableAccessor& objects() { return *Singleton<Battle_Buff_ObjectTableAccessor>::Instance(); }
static EnemyparameterTableAccessor& enemyRows() { return *Singleton<EnemyparameterTableAccessor>::Instance(); }

// --- what an area has

// What an enemy's row leaves out, the rows say that it is based on.
static auto inherited(base::Hash enemyId, auto read, auto isMissing) {
    // Follows the chain of bases until a value is found: if A lacks one and its base B has it, B's
    // is used. If the chain ends or 16 bases pass, the last value read comes back, still missing,
    // so callers must test it.
    auto value = read(enemyId);
    constexpr int mostBases = 16; // a row can be based on itself
    for (int i = 0; i < mostBases && isMissing(value); ++i) {
        const std::string base = enemyRows().getBaseId(enemyId);
        if (base.empty()) break;
        enemyId = base::hashName(base);
        value = read(enemyId);
    }
    return value;
}

// The parts that it brings along. One can bring its own kind.
static void collectEnemyId(base::OrderedMap<base::Hash, int>& enemies, base::Hash enemyId, int count, int depth) {
    // The depth limit is what ends the recursion when a part lists itself or its parent.
    if (depth >= UnitManager::ENEMY_DEPTH_MAX) return;
    const auto childIds = inherited(
        enemyId, [](base::Hash id) { return enemyRows().getChildIds(id); },
        [](const auto& ids) { return ids.Count() == 0; });
    for (const std::string& childId : childIds) {
        const base::Hash child = enemyRows().getHashFromKey(childId);
        if (child == base::Hash()) continue;
        // Each mention adds the full count of the parent: 3 enemies that list a part twice add 6
        // of it. Parts met by several ways are summed.
        enemies[child] += count;
        collectEnemyId(enemies, child, count, depth + 1);
    }
}

void BuffDistributor::makeBuffData(const base::OrderedMap<base::Hash, int>& enemies) {
    // Done before the check for an empty list, so that an area without enemies does not keep the
    // buffs of the last one.
    buffDatas_.clear();
    if (enemies.empty()) return;
    // A copy, because the loop below adds to it while it walks the original. A count below 1 is
    // raised to 1 for the parts only; the enemy's own entry keeps its number.
    auto all = enemies;
    for (const auto& [id, count] : enemies) collectEnemyId(all, id, std::max(1, count), 0);
    // One stream serves all the enemies, so each one's draws depend on how many were made before.
    // Changing the order or skipping an entry shifts the results of those that follow.
    randomObj_.Seed(getRandomSeed());
    for (const auto& [id, count] : all) {
        const base::Hash buffId = inherited(
            id, [](base::Hash row) { return enemyRows().getBonusBuffId(row); },
            [](base::Hash buff) { return buff == base::Hash(); });
        if (buffId == base::Hash() || !objects().containsKeyHash(buffId)) continue;
        DistributeData data;
        data.Timing = objects().getTiming(buffId);
        data.MessageId = objects().getMessageId(buffId);
        data.DefeatNum = objects().getDefeatNum(buffId);
        data.IncidenceNum = objects().getIncidenceNum(buffId);
        data.ActivateLimit = objects().getActivateLimit(buffId);
        data.Probability = objects().getProbability(buffId);
        data.AddTime = objects().getAddQuestTime(buffId);
        for (base::Hash skill : objects().getBuffs(buffId)) {
            data.skillInfos.push_back(analyzeSkill(skill));
            data.isOverallBuff |= data.skillInfos.back().isOverall;
        }
        // Has to come after DefeatNum, IncidenceNum and Probability are filled in, since they
        // decide how many draws are made and how.
        data.preRandomLot(count, randomObj_);
        buffDatas_.set(id, std::move(data));
    }
}

uint32_t BuffDistributor::getRandomSeed() {
    const Battle* battle = Battle::Instance();
    if (!battle || !battle->IsOnlineMode()) return uint32_t(engine::Random::value() * 1000000);
    const int area = WaveManager::Instance() ? WaveManager::Instance()->NowArea() : 1;
    // Each machine in the room can work this out for itself from the game id. Area 1 adds 0 and
    // area 3 adds 2, so each area gets other draws.
    return StrId::cnv(battle->GameId()).value + uint32_t(area) - 1;
}

BuffDistributor::SkillInfo BuffDistributor::analyzeSkill(base::Hash passiveSkillId) {
    SkillInfo info{.psvId = passiveSkillId};
    const auto details = Singleton<SkillpassiveTableAccessor>::Instance()->getDetailList(passiveSkillId);
    const auto rows = Singleton<SkilldetailTableAccessor>::Instance();
    // Starts true only if there are details at all; one detail with targets that is not of a
    // one-time type makes it false. Details without targets have no say.
    info.isOneTime = details.Count() > 0;
    for (base::Hash detail : details) {
        const auto targets = rows->getTarget(detail);
        if (targets.Count() == 0) continue;
        const uint8_t flags = SkillDetail::convToRangeTargetValue(targets);
        info.syncTargetFlgs |= flags;
        info.isOverall |= SkillDetail::isSyncRangeTarget(flags);
        info.isOneTime &= SkillDetail::ParamEffect::isOneTimeExecuteType(SkillDetailType(rows->getType(detail)));
    }
    return info;
}

// --- draws

void BuffDistributor::DistributeData::preRandomLot(int count, PMath::Xorshift& random) {
    if (count <= 0 || !HasLots()) return;
    // With a probability there is one draw for each full DefeatNum: 10 enemies at 3 make 3 draws.
    // A DefeatNum of 0 means a draw for each enemy.
    if (!IsDefeatLot()) {
        for (int i = 0; i < (DefeatNum != 0 ? count / DefeatNum : count); ++i)
            lotList.push_back(random.range(0.f, 1.f) <= Probability);
        return;
    }
    if (DefeatNum <= 0) return;
    // The first run is cut to the number of enemies, so its wins still fit in: with 3 enemies, 2
    // wins in 5 become 2 wins in 3.
    int left = std::min(DefeatNum, count), wins = IncidenceNum; // of this run
    for (int i = 0; i < count; ++i) {
        // Draws without putting back: for 2 wins in 5 the first chance is 2/5, after a loss 2/4,
        // after another 2/3. Once as many defeats are left as wins, the rest win for certain, so a
        // full run gives its exact number. Certain results take no number from the stream.
        const bool isWon = wins >= 1 && (left <= wins || random.range(0.f, 1.f) <= float(wins) / float(left));
        lotList.push_back(isWon);
        wins -= isWon;
        if (--left > 0) continue;
        left = DefeatNum;
        wins = IncidenceNum;
    }
}

// Finds the draw that belongs to the count of defeats, starting from 1. With a probability and a
// DefeatNum of 3, the sixth defeat reads draw 2, at index 1. Defeats beyond the prepared list win
// nothing, while data without lots passes.
bool BuffDistributor::DistributeData::checkElectedNumber(int count) const {
    if (!HasLots() || (IsDefeatLot() && DefeatNum <= 0)) return true;
    const int draws = !IsDefeatLot() && DefeatNum != 0 ? count / DefeatNum : count;
    return draws >= 1 && draws <= int(lotList.size()) && lotList[size_t(draws - 1)];
}

// --- an enemy falls

bool BuffDistributor::defeatEnemy(base::Hash enemyId, UnitBase* perpetrator) {
    DistributeData* data = buffDatas_.find(enemyId);
    // A defeat without a perpetrator is let through; one by a unit that is not a player's is not.
    if (enemyId == base::Hash() || !data || data->IsInvalid() || (perpetrator && !perpetrator->isPlayerUnit()))
        return false;
    BattleLogManager* logs = Battle::Instance() ? Battle::Instance()->LogMan() : nullptr;
    const int count = logs ? logs->PlayerLog().getEnemyDefeatCount(enemyId) : 0;
    // With a DefeatNum of 3 the checks fall at 3, 6 and 9. Defeat lots skip this, because they
    // have a draw for each single defeat.
    if (!data->IsDefeatLot() && count < data->DefeatCheckNum + data->DefeatNum) return false;
    // Set before the draw is looked at, so a lost draw also uses up its defeats.
    data->DefeatCheckNum = count;
    if (!data->checkElectedNumber(count)) return false;
    ++data->activateCount;
    // makeBuffData clears the map, and the pointer into it would then dangle; from here on only
    // the copy may be used.
    const DistributeData won = *data; // what follows can lead to the next area
    AreaManager* area = Battle::Instance()->AreaMan();
    // Only the host adds the time, so that a room does not add it once for each player.
    if (won.AddTime != 0 && Battle::Instance()->IsHost() && area)
        area->FinishCondition().setAdditionalTime(won.AddTime);
    executeBuff(won, perpetrator);
    showBuffMessage(won, perpetrator);
    return true;
}

static bool isSupporter(const UnitBase* unit) { return unit && unit->MainCtrl() && unit->MainCtrl()->Supporter; }

// Sends the buff as a packet without adding it to the unit here. The target slots carry the empty
// ids, and the target flags tell whom it reaches.
static void sendToRoom(UnitBase& unit, const BuffDistributor::SkillInfo& skill, float effectTime) {
    const auto& nobody = UnitSkillCtrl::emptySyncObjIdTargets();
    unit.SkillCtrl()->sendPassiveSkill(
        {.uid = unit.objId,
         .targetId0 = nobody[0],
         .targetId1 = nobody[1],
         .targetId2 = nobody[2],
         .targetId3 = nobody[3],
         .param = Singleton<SkillpassiveTableAccessor>::Instance()->getKeyFromHash(skill.psvId).value_or(""),
         .effTime = effectTime,
         .info = SkillInfoTypes::Begin | SkillInfoTypes::IsStageBuff,
         .target = skill.syncTargetFlgs});
}

// What reaches the whole party goes out from the host's current character.
void BuffDistributor::executeBuff(const DistributeData& data, UnitBase* perpetrator) {
    UnitBase* current = UnitManager::Instance() ? UnitManager::Instance()->getCurrentPlayer() : nullptr;
    for (const SkillInfo& skill : data.skillInfos) {
        // Each machine may come through here for the same defeat; leaving it to the host keeps a
        // party buff from being given several times.
        if (skill.isOverall && !Battle::Instance()->IsHost()) continue;
        // A supporter's buff goes to the current character, as does one for the party. Otherwise
        // the unit that made the defeat gets it, and without one nobody does.
        UnitBase* receiver = skill.isOverall || isSupporter(perpetrator) ? current : perpetrator;
        if (!receiver || !receiver->SkillCtrl()) continue;
        const float effectTime = skill.isOneTime ? 0 : -1;
        // A fallen character takes no buff herself, yet the others should still get it, so only
        // the packet goes out.
        if (skill.isOverall && !receiver->isAlive)
            sendToRoom(*receiver, skill, effectTime);
        else
            receiver->SkillCtrl()->addBuff(skill.psvId, effectTime, false, SkillInfoTypes::IsStageBuff);
    }
}

void BuffDistributor::showBuffMessage(const DistributeData& data, const UnitBase* perpetrator) {
    // A buff for one unit is announced only where the current player or a supporter earned it; one
    // that reaches others is announced whoever did.
    const bool isOurs = (perpetrator && perpetrator->isCurrentPlayer()) || isSupporter(perpetrator);
    if (!data.MessageId.empty() && (isOurs || data.isOverallBuff))
        BattleUI::CutIn::UIMessage::playMessage(Configs::getMessageStr(data.MessageId));
}

// Loads the effects of each skill in the buff ahead of use; an empty id is passed over.
void BuffDistributor::loadBuffEffect(base::Hash buffId) {
    if (buffId == base::Hash()) return;
    for (base::Hash skill : objects().getBuffs(buffId)) PassiveSkill::loadEffect(skill);
}

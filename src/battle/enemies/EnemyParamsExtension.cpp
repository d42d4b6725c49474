/*
 * Builds an enemy from its table row by following the bases up to the root and then merging the
 * rows from the root down, so that a row nearer to the requested one wins. convert does this for
 * the whole record and settles the icon for unknown enemies once all rows are in;
 * getMaxHPAndRisingHPRecursion does it for two hit point values alone. Apart from the list of
 * resistances, a zero or empty cell means "not set", so a row can't bring an inherited value back
 * to zero.
 */
#include "battle/enemies/EnemyParamsExtension.h"
#include "app/Configs.h"
#include "base/Convert.h"
#include "battle/enemies/EnemyParams.h"
#include "battle/units/BattleParamEn.h"
#include "core/Diagnostics.h"
#include "tables/battle/EnemyparameterTableAccessor.h"

using Table = EnemyparameterTableAccessor;

namespace {

// What a row sets itself goes over what its base has; 0 and nothing never do.
void assignIfValid(std::string& result, std::string value) {
    if (!value.empty()) result = std::move(value);
}
// `invalid` is the value that counts as not set: 0 for numbers, an empty hash for ids.
template <class T>
void assignIfValid(T& result, T value, T invalid = {}) {
    if (value != invalid) result = value;
}
// Whatever converts to 0 leaves the result alone. A row whose base is an LZako (1) therefore can't
// turn it back into an SZako (0).
template <class T>
void assignWhole(T& result, float value) { // an enumeration or a count
    if (const int whole = base::toInteger<int>(value)) result = T(whole);
}
// A list replaces the inherited one as a whole: a base with the shots {a, b} and a row with {c}
// give {c}, not {a, b, c}.
template <class T>
void assignIfValid(std::vector<T>& result, const ParameterTable::IArray<T>& value) {
    if (value && value.Count() > 0) result = value.toArray();
}

// The rows that an enemy is made of, the one without a base first.
std::vector<base::Hash> chainOf(const Table& table, base::Hash row) {
    std::vector<base::Hash> chain{row};
    for (;;) {
        const std::string base = table.getBaseId(chain.back());
        if (base.empty()) break;
        const base::Hash next = table.getHashFromKey(base);
        // If A is based on B and B on A, the search meets A again. Without this test the loop
        // would add the two for ever.
        if (std::find(chain.begin(), chain.end(), next) != chain.end()) {
            Diagnostics::Error::stop("enemyParameter: the row \"" + base + "\" is its own base");
            break;
        }
        // A base that has no row comes in as an empty hash; convert looks for that before it
        // merges.
        chain.push_back(next);
    }
    // The walk collects C, B, A when C is based on B and B on A. Merging needs A first, since
    // later rows overwrite earlier ones.
    std::reverse(chain.begin(), chain.end());
    return chain;
}

// Changes `result` in place. `own` has to come from getBattleParam, which leaves the resistances
// empty if the row sets none, so that the inherited ones survive.
void mergeParam(BattleParamEn& result, const BattleParamEn& own) {
    // A row with any resistance has them all: those that its list lacks are 0.
    for (const auto& [attribute, value] : own.attrResistList) result.attrResistList[attribute] = value;
    // A float that isn't listed here keeps the value of the first row, whatever the later rows
    // say.
    for (float BattleParamEn::* value :
         {&BattleParamEn::attrAttack, &BattleParamEn::baseAttack, &BattleParamEn::baseDefence,
          &BattleParamEn::maxHitPoint, &BattleParamEn::maxChargeHitPoint, &BattleParamEn::risingAttack,
          &BattleParamEn::risingAttrAttack, &BattleParamEn::risingDefence, &BattleParamEn::risingHitPoint,
          &BattleParamEn::risingChargeHitPoint, &BattleParamEn::shortWepResist, &BattleParamEn::longWepResist})
        assignIfValid(result.*value, own.*value);
    assignIfValid(result.shortWepResistType, own.shortWepResistType);
    assignIfValid(result.longWepResistType, own.longWepResistType);
}

// The first call for a record must have isFirst set: result.param is null until then, and the
// later calls merge into it.
void mergeRow(EnemyParams& result, const Table& table, base::Hash row, bool isFirst) {
    // Set without a test, so the record ends with the id of the last row, the one that was asked
    // for.
    result.enemyId = table.getId(row);
    assignIfValid(result.icon, table.getIcon(row));
    assignIfValid(result.udIcon, table.getUdIcon(row));
    assignIfValid(result.model, table.getModel(row));
    assignWhole(result.category, table.getCategory(row));
    assignWhole(result.type, table.getType(row));
    assignIfValid<int>(result.attribute1st, table.getAttribute1st(row));
    assignIfValid<int>(result.attribute2nd, table.getAttribute2nd(row));
    // Here Attribute::Nothing means not set, instead of 0. The first row stores even that, as the
    // field's initial 0 would otherwise stand for a weakness that no row has given.
    const int weak = table.getWeakAttr(row).rawData;
    if (isFirst || weak != Common::Attribute::Nothing) result.weakAttr = weak;
    assignIfValid(result.mass, table.getMass(row));
    assignIfValid(result.skillPointRatio, table.getSkillPointRatio(row));
    const auto own = EnemyParamsExtension::getBattleParam(table, row);
    // getBattleParam makes a new object on each call, so the record can keep the first one and
    // change it.
    isFirst ? void(result.param = own) : mergeParam(*result.param, *own);
    assignIfValid(result.correct, table.getCorrect(row));
    assignIfValid(result.shotList, table.getShot(row));
    assignIfValid(result.actionSpawn, table.getActionSpawn(row));
    assignIfValid(result.actionLeave, table.getActionLeave(row));
    assignIfValid(result.actionMain, table.getActionMain(row));
    assignIfValid(result.actionPath, table.getActionPath(row));
    assignIfValid(result.logicIds, table.getLogic(row));
    assignIfValid(result.targetNodes, table.getTargetNode(row));
    assignIfValid(result.targetRadius, table.getTargetRadius(row));
    assignIfValid(result.childIds, table.getChildIds(row));
    assignIfValid(result.childNodes, table.getChildNodes(row));
    assignWhole(result.link, table.getLink(row));
    assignWhole(result.childChain, table.getChildChain(row));
    assignWhole(result.spawnLimit, table.getSpawnLimit(row));
    assignIfValid(result.effectNode, table.getEffectNode(row));
    assignWhole(result.shieldType, table.getShieldType(row));
    assignIfValid(result.shieldAngle, table.getShieldAngle(row));
    assignIfValid(result.cameraDist, table.getCameraDist(row));
    assignIfValid(result.cameraStart, table.getCameraStart(row));
    assignIfValid(result.cameraFix, table.getCameraFix(row));
    assignIfValid(result.demoCameras, table.getDemoCameras(row));
    assignIfValid(result.badStatusResist, table.getBadStatusResist(row));
    assignIfValid(result.registIcons, table.getRegistIcons(row));
    assignIfValid(result.overrideMaskId, table.getOverrideMaskId(row));
    assignIfValid(result.bonusBuffId, table.getBonusBuffId(row));
    // The table holds message keys, and the record gets the text. Without a key in the whole chain
    // limitBreakName stays without a value.
    if (const std::string name = table.getLimitAttackName(row); !name.empty())
        result.limitBreakName = Configs::getMessageStr(name);
    if (const std::string name = table.getName(row); !name.empty()) result.dispName = Configs::getMessageStr(name);
}

}

// Also throws if a base somewhere in the chain has no row. The half-merged record is dropped then.
std::shared_ptr<EnemyParams> EnemyParamsExtension::convert(const Table& table, const std::string& id) {
    const base::Hash row = table.getHashFromKey(id);
    if (row == base::Hash()) throw std::invalid_argument("there is no enemy \"" + id + "\"");
    auto params = std::make_shared<EnemyParams>();
    bool isFirst = true;
    for (base::Hash each : chainOf(table, row)) {
        if (each == base::Hash()) throw std::invalid_argument("a base of the enemy \"" + id + "\" doesn't exist");
        mergeRow(*params, table, each, std::exchange(isFirst, false));
    }
    // Has to come after the last merge, so that an inherited icon counts, and before the copy
    // below, which would make the test true for nearly every enemy.
    params->hasUdIcon = !params->udIcon.empty();
    if (!params->hasUdIcon) params->udIcon = params->icon;
    return params;
}

// Reads one row as it stands, without its bases. Zeros stay in the result as "not set" for
// mergeParam to skip.
std::shared_ptr<BattleParamEn> EnemyParamsExtension::getBattleParam(const Table& table, base::Hash row) {
    auto param = std::make_shared<BattleParamEn>();
    param->maxHitPoint = table.getHp(row);
    param->maxChargeHitPoint = table.getChargeHp(row);
    param->baseAttack = table.getAttack(row);
    param->baseDefence = table.getDefence(row);
    param->attrAttack = table.getAttrAttack(row);
    param->shortWepResistType = table.getShortWepResistType(row);
    param->shortWepResist = table.getShortWepResist(row);
    param->longWepResistType = table.getLongWepResistType(row);
    param->longWepResist = table.getLongWepResist(row);
    param->risingHitPoint = table.getRisingHp(row);
    param->risingChargeHitPoint = table.getRisingChargeHp(row);
    param->risingAttack = table.getRisingAttack(row);
    param->risingDefence = table.getRisingDefence(row);
    param->risingAttrAttack = table.getRisingAttrAttack(row);
    // At most twelve are read, as many as OverrideAttributeMask has bits for (4 << 0 to 4 << 11).
    // A list of 14 fills the keys 0 to 11 and drops the last two.
    const auto resists = table.getRegistAry(row);
    if (!resists || resists.Count() == 0)
        param->attrResistList.clear();
    else
        for (int attribute = 0; attribute < std::min(12, resists.Count()); ++attribute)
            param->attrResistList[uint8_t(attribute)] = resists[attribute];
    return param;
}

// Follows the same inheritance as convert without building a record. A base with 1000 hit points
// rising by 50, under a row with 1500 and 0, gives 1500 and 50. A value that no row sets is 0.
void EnemyParamsExtension::getMaxHPAndRisingHPRecursion(const Table& table, base::Hash row, float& maxHp,
                                                        float& risHp) {
    maxHp = risHp = 0;
    for (base::Hash each : chainOf(table, row)) {
        assignIfValid(maxHp, table.getHp(each));
        assignIfValid(risHp, table.getRisingHp(each));
    }
}

/*
 * Flattens the table rows behind one bullet id into a single object that is const once it is
 * handed out. getBulletParams reads the bullet's own row, then setupBallisticsParams adds the
 * flight from a second table, and overrideBulletEffectSet lays the look of one attribute over the
 * result. The order matters, because the last step replaces values that the first one wrote. An
 * attribute travels as one packed number, which convAttribute builds and the header's two helpers
 * take apart.
 */
#include "battle/bullets/BulletParams.h"
#include "base/Convert.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "tables/battle/BallisticsparameterTableAccessor.h"
#include "tables/battle/BulleteffectsetTableAccessor.h"
#include "tables/battle/BulletparameterTableAccessor.h"
#include "tables/skills/Attack_AttributeTableAccessor.h"

using engine::Vector3;
using Floats = ParameterTable::IArray<float>;

// Lists in a row may be shorter than asked for, and what is absent counts as 0.
static float numberAt(const Floats& values, int index) { return index < values.Count() ? values[index] : 0; }
// One number gives (x, 0, 0). An empty list gives the zero vector, which also replaces a default
// of ones from the header.
static Vector3 vector(const Floats& values) { return {numberAt(values, 0), numberAt(values, 1), numberAt(values, 2)}; }

// Attributes 3 and 2 give 3002, while 3 and the plain 4 give 3255. A second attribute that is
// already 255 passes unchanged, so a converted value can be put in again.
int BulletParams::convAttribute(int first, int second) {
    constexpr int plain = 4, nothing = 255;
    if (second == plain) second = nothing;
    // The limit of 255 keeps the second part within three digits, so it can't spill into the
    // first, and lets it fit the uint8_t that it ends up in.
    if (first < 0 || second < 0 || second > nothing) return 0;
    return first < Singleton<Attack_AttributeTableAccessor>::Instance()->Count() ? first * 1000 + second : 0;
}

std::shared_ptr<const BulletParams> BulletParams::getBulletParams(const std::string& id, int attribute) {
    const auto table = Singleton<BulletparameterTableAccessor>::Instance();
    if (!table->containsKey(id)) return nullptr;
    const base::Hash row = table->getHashFromKey(id);
    // Filled through a mutable reference here and returned as a pointer to const, so whatever
    // needs setting has to be set before the return.
    auto params = std::make_shared<BulletParams>();
    BulletParams& p = *params;
    p.bulletId = id;
    p.usage = table->getUsage(row);
    p.groupId = GroupType(table->getGroupId(row));
    p.contactAttack = table->getContactAttack(row) != 0;
    p.effectId = table->getEffectId(row);
    p.muzzleEffectId = table->getMuzzleEffectId(row);
    p.endLifeTimeEffectId = table->getEndLifeTimeEffectId(row);
    p.hitEffectId = table->getHitEffectId(row);
    p.effectScale = vector(table->getEffectScale(row));
    p.muzzleEffectScale = vector(table->getMuzzleEffectScale(row));
    p.endLifeTimeEffectScale = vector(table->getEndLifeTimeEffectScale(row));
    p.hitEffectScale = vector(table->getHitEffectScale(row));
    p.hitSeIds = table->getHitSeIds(row).toArray();
    p.collisionRadius2 = table->getCollisionRadius2(row);
    p.angle = table->getAngle(row);

    p.damageRatio = table->getDamageRatio(row);
    p.knockBackType = KnockBackType(table->getKnockBackType(row));
    p.knockBackForce = table->getKnockBackForce(row);
    p.blowOutTime = table->getBlowOutTime(row);
    p.blowOutForce = table->getBlowOutForce(row);
    const int hitDelete = table->getHitDelete(row); // a digit for each
    // The last digit ends the bullet at a hit and the tens digit keeps its hits out of the count:
    // 1 sets the first flag, 10 the second, 11 both. A digit other than 1 counts as no.
    p.hitDelete = hitDelete > 0 && hitDelete % 10 == 1;
    p.hitCountExclusion = hitDelete > 0 && hitDelete / 10 % 10 == 1;
    p.hitDelay = table->getHitDelay(row);
    p.hitCountMax = base::toInteger<int>(table->getHitCountMax(row));
    p.hitStop = table->getHitStop(row).toArray();
    p.spDampRatio = table->getSpDampRatio(row);
    p.spDampResetTime = table->getSpDampResetTime(row);
    p.shakeParams = table->getShakeParams(row).toArray();

    p.eventType = BulletEventType(table->getEventType(row));
    p.eventDirType = EventDirType(table->getEventDirType(row));
    p.eventBulletId = table->getEventBulletId(row);
    p.eventBulletSeId = table->getEventBulletSeId(row);
    p.skillEventType = table->getSkillEventType(row);
    p.skillEventIds = table->getSkillEventIds(row).toArray();
    p.attribute1st = table->getAttribute1st(row);
    p.attribute2nd = table->getAttribute2nd(row);
    p.badStatusWreak = table->getBadStatusWreak(row);

    p.scaleEaseTime = table->getScaleEaseTime(row);
    p.scaleEaseType = MathUtil::intToEaseType(table->getScaleEaseType(row));
    p.scaleEaseValue = vector(table->getScaleEaseValue(row));
    p.scaleEaseStartValue = vector(table->getScaleEaseStartValue(row));
    p.scaleEaseEndValue = vector(table->getScaleEaseEndValue(row));
    p.setoffType_ = SetoffType(table->getSetoffType(row));
    // The values are read as three numbers and the third is dropped.
    p.setoffValues_ = vector(table->getSetoffValues(row)).xy();
    p.setoffDeleteType_ = SetoffDeleteType(table->getSetoffDeleteType(row));
    p.cartridgeType = CartridgeType(table->getShellEffectType(row));
    p.cartridgeParams = table->getShellEffectParams(row).toArray();

    // An unknown ballistics row doesn't fail the bullet, which then keeps the header's flight
    // defaults, such as a speedMax and rangeMax of 999.
    setupBallisticsParams(table->getBallisticsId(row), p);
    // Has to follow the reads of effects, sounds and attributes above, or the row's own values
    // would overwrite the set's.
    overrideBulletEffectSet(table->getOverrideEffectSet(row), attribute, p);
    return params;
}

void BulletParams::setupBallisticsParams(base::Hash row, BulletParams& p) {
    const auto table = Singleton<BallisticsparameterTableAccessor>::Instance();
    if (!table->containsKeyHash(row)) return;
    // Ids outside 1 to 5 become Simple, so a table can't select Custom.
    p.typeId = BulletTypeHelper::parseTypeId(base::toInteger<int>(table->getTypeId(row)));
    p.speed = table->getSpeed(row);
    p.accel = table->getAccel(row);
    p.accelStart = table->getAccelStart(row);
    p.speedMax = table->getSpeedMax(row);
    p.lifeTime = table->getLifeTime(row);
    p.rangeMax = table->getRangeMax(row);
    p.rangeMin = table->getRangeMin(row);
    p.correctRatio = table->getCorrectRatio(row);
    p.correctAdd = table->getCorrectAdd(row);
    p.correctMax = table->getCorrectMax(row);
    p.correctStart = table->getCorrectStart(row);
    p.correctTime = table->getCorrectTime(row);
    p.correctEndRange = table->getCorrectEndRange(row);
    p.correctAngleMax = table->getCorrectAngleMax(row);
    p.decayStartRatio = table->getDecayStartRatio(row);
    p.decayMaxRatio = table->getDecayMaxRatio(row);
    p.decayBSTStartRatio = table->getDecayBSTStartRatio(row);
    p.decayBSTEndRatio = table->getDecayBSTEndRatio(row);
    p.decayBSTMaxRatio = table->getDecayBSTMaxRatio(row);
    p.satelliteAttach = table->getSatelliteAttach(row);
    p.satelliteNode = table->getSatelliteNode(row);
    p.satelliteOffset = vector(table->getSatelliteOffset(row));
    p.satelliteAxis = vector(table->getSatelliteAxis(row));
    p.satelliteRadius = table->getSatelliteRadius(row);
    p.satelliteAngleStart = table->getSatelliteAngleStart(row);
}

// Replaces just what the set fills in. An empty id, attribute 0 or a key without a row leaves the
// params as they are.
void BulletParams::overrideBulletEffectSet(const std::string& effectSetId, int attribute, BulletParams& p) {
    if (effectSetId.empty() || attribute == 0) return;
    const auto table = Singleton<BulleteffectsetTableAccessor>::Instance();
    // The set's id is itself a format pattern that receives the attribute padded to five digits,
    // so 3255 goes in as 03255.
    const std::string key = base::format(effectSetId, base::format("{0:D5}", attribute));
    if (!table->containsKey(key)) return;
    const auto text = [](std::string& value, std::string own) {
        if (!own.empty()) value = std::move(own);
    };
    const auto list = [](std::vector<base::Hash>& value, std::vector<base::Hash> own) {
        if (!own.empty()) value = std::move(own);
    };
    text(p.effectId, table->getEffectId(key));
    text(p.muzzleEffectId, table->getMuzzleEffectId(key));
    text(p.endLifeTimeEffectId, table->getEndLifeTimeEffectId(key));
    text(p.hitEffectId, table->getHitEffectId(key));
    text(p.badStatusWreak, table->getBadStatusWreak(key));
    // Muzzle sounds have no column in the bullet's own row as read above. Without a matching set
    // the list stays empty.
    list(p.muzzleSeIds, table->getMuzzleSeIds(key).toArray());
    list(p.hitSeIds, table->getHitSeIds(key).toArray());
    // A default hash stands for no sound, so the row's own one stays.
    if (const base::Hash se = table->getEventBulletSeId(key); se != base::Hash()) p.eventBulletSeId = se;
    // 3255 splits into 3 and 255, so a plain second attribute is stored here as 255 and not as 4.
    // A part that is 0 keeps the row's value.
    if (const int first = convAttribute1st(attribute)) p.attribute1st = uint8_t(first);
    if (const int second = convAttribute2nd(attribute)) p.attribute2nd = uint8_t(second);
}

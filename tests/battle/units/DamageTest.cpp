/*
 * Checks what a blow is worth and what it does to the unit it strikes. The table in the first test
 * feeds attack and defence values straight into UnitBattleParam; the next two check where these
 * values come from, by level and by kind of attack. The Struck tests then send one reused bullet
 * through hit() and look at hit points, death, linked parts, knock-back and a shield.
 */
#include "battle/bullets/AdditionalInfo.h"
#include "battle/bullets/BulletBase.h"
#include "battle/control/ShieldCtrl.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/units/BattleParamEn.h"
#include "battle/units/BulletAttackParams.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBattleParam.h"
#include "core/Attribute.h"
#include "engine/Transform.h"
#include "tests/battle/Field.h"

using Common::Attribute;
using engine::Vector3;
using Resist = UnitBattleParam::WeaponTypeResist;

namespace {

struct Case {
    // The defaults are a plain hit of 100 against a defence of 50, so a row names only what
    // differs from that.
    const char* name;
    float attack = 100;
    uint8_t first = Attribute::Bullet;
    // The bullet's ratio lowers the damage but not the expected damage; the link ratio lowers
    // both.
    float ratio = 1, bulletRatio = 1, link = 1;
    std::pair<uint8_t, float> second{0, 0};
    uint8_t weapon = 0;
    float finallyGivenPct = 0, finallyGivenAdd = 0, givenAttribute = 0;

    float defence = 50;
    std::pair<uint8_t, float> resist{0, 0};
    float buffResist = 0; // to the first attribute
    std::pair<uint8_t, float> weaponResist{0, 0};
    float finallyReceivedPct = 0, finallyReceivedAdd = 0, receivedAttribute = 0;

    // The expected damage leaves out resistances and the bullet's ratio, but includes the final
    // buffs.
    float damage = 0, expected = 0;
};

class Hits : public Field {};

TEST_F(Hits, AreWorthWhatTheAttackLeavesOfTheDefence) {
    // The numbers fit attack less 0.4 times defence, not below 0, plus 1: 100 - 20 + 1 = 81, and 1
    // for an attack of 10 or 20. The ratio multiplies all of that, so 0 gives 0. Resistances of
    // one attribute are added: 81 * (1 - 0.3) = 56.7. An element skips the defence: 81 + 30 * 0.5
    // = 96. Final percentages are each taken from 81 and do not build on one another.
    for (const Case& c : std::initializer_list<Case>{
             {.name = "plain", .damage = 81, .expected = 81},
             {.name = "weak", .attack = 10, .damage = 1, .expected = 1},
             {.name = "as strong as the defence", .attack = 20, .damage = 1, .expected = 1},
             {.name = "far away", .bulletRatio = 0.5f, .damage = 40.5f, .expected = 81},
             {.name = "a charged shot", .ratio = 2, .damage = 162, .expected = 162},
             {.name = "without damage", .ratio = 0, .damage = 0, .expected = 0},
             {.name = "the second of a volley", .link = 0.5f, .damage = 40.5f, .expected = 40.5f},
             {.name = "resisted",
              .resist = {Attribute::Bullet, 0.2f},
              .buffResist = 0.1f,
              .damage = 56.7f,
              .expected = 81},
             {.name = "an element",
              .second = {Attribute::Fire, 30},
              .resist = {Attribute::Fire, 0.5f},
              .damage = 96,
              .expected = 111},
             {.name = "its weapon is resisted",
              .weapon = 3,
              .weaponResist = {3, 0.5f},
              .damage = 40.5f,
              .expected = 81},
             {.name = "another weapon is", .weapon = 3, .weaponResist = {4, 0.5f}, .damage = 81, .expected = 81},
             {.name = "buffs at last",
              .finallyGivenPct = 0.5f,
              .finallyGivenAdd = 10,
              .finallyReceivedPct = -0.25f,
              .finallyReceivedAdd = -1,
              .damage = 81 + 40.5f + 10 - 20.25f - 1,
              .expected = 81 + 40.5f + 10 - 20.25f - 1},
             {.name = "never below 0", .finallyReceivedAdd = -500, .damage = 0, .expected = -419},
             {.name = "an element cancelled",
              .second = {Attribute::Ice, 30},
              .receivedAttribute = -2,
              .damage = 81,
              .expected = 111},
             {.name = "an element stressed",
              .second = {Attribute::Ice, 30},
              .givenAttribute = 0.5f,
              .damage = 126,
              .expected = 111},
         }) {
        SCOPED_TRACE(c.name);
        BulletAttackParams attack;
        attack.atk = c.attack;
        attack.attr1st = c.first;
        attack.ratio = c.ratio;
        attack.weaponType = c.weapon;
        attack.finallyDamagePct = c.finallyGivenPct;
        attack.finallyDamageAdd = c.finallyGivenAdd;
        if (c.second.second) attack.attr2nd[c.second.first] = c.second.second;
        if (c.givenAttribute) {
            // The list has to be created before at() can reach a place in it.
            attack.finallyAttributeDamagePct = UnitBattleParam::createAttackAttributeResistList();
            attack.finallyAttributeDamagePct.at(c.second.first) = c.givenAttribute;
        }

        UnitBattleParam target;
        target.baseDefence = c.defence;
        if (c.resist.second) target.attrResistList[c.resist.first] = c.resist.second;
        target.LongWepResist = Resist::createWeaponTypeResist(false, c.weaponResist.first, c.weaponResist.second);
        auto& buffs = *target.buffParams;
        // Twelve places, one for each attribute index, so that the line below writes inside the
        // list.
        buffs.attackAttributeResistList.assign(12, 0);
        buffs.attackAttributeResistList[c.first] = c.buffResist;
        buffs.finallyReceiveDamagePct = c.finallyReceivedPct;
        buffs.finallyReceiveDamageAdd = c.finallyReceivedAdd;
        // The value goes to every attribute, the first one included, yet "an element cancelled"
        // keeps its 81: only the second attributes are touched. Their part stops at 0, as 30 * (1
        // - 2) would otherwise take 30 away.
        if (c.receivedAttribute) buffs.finallyAttributeReceiveDamagePct.assign(12, c.receivedAttribute);
        // Comes after defence, resistances and buffs are set, and before the damage is asked for.
        target.calcFixedParams();

        AdditionalInfo info(nullptr, {});
        info.linkDamageRatio = c.link;
        EXPECT_FLOAT_EQ(target.calcDamage(attack, c.bulletRatio, info), c.damage);
        EXPECT_FLOAT_EQ(target.calcExpectedDamage(attack, info), c.expected);
    }
}

TEST(BattleParam, OfAnEnemyGrowsWithItsLevel) {
    engine::World world;
    BattleParamEn rows;
    rows.maxHitPoint = 100, rows.risingHitPoint = 10;
    rows.baseAttack = 5, rows.risingAttack = 1;
    rows.baseDefence = 7, rows.risingDefence = 2;
    // Each level above the first adds the rising value once: at level 11 the hit points are 100 +
    // 10 * 10 = 200. Level 0 counts as level 1.
    for (auto [level, hitPoint, attack, defence] : {std::tuple{0, 100, 5, 7}, {1, 100, 5, 7}, {11, 200, 15, 27}}) {
        UnitBattleParam params;
        params.setup(rows, level);
        EXPECT_EQ(params.maxHitPoint, hitPoint) << level;
        EXPECT_EQ(params.attackParamsEn.atk, attack) << level;
        EXPECT_EQ(params.baseDefence, defence) << level;
    }
}

TEST(BattleParam, OfACharacterIsSwitchedByWhatStrikes) {
    engine::World world;
    UnitAttackParams character;
    character.longAtk = 10, character.shortAtk = 20;
    character.longAttr[Attribute::Fire] = 3, character.shortAttr[Attribute::Ice] = 4;
    // Whether it is a shot matters only for Default; Long and Short decide for themselves, even
    // against it.
    for (auto [type, isShot, isLong] : {std::tuple{AttackParamType::Default, true, true},
                                        {AttackParamType::Default, false, false},
                                        {AttackParamType::Long, false, true},
                                        {AttackParamType::Short, true, false}}) {
        character.attackParamType = type;
        BulletAttackParams attack;
        attack.setupBulletAttackParams({isShot, Attribute::Beam, 1}, character, nullptr, 2);
        // The ratio of 2 doubles the attack, 10 to 20 and 20 to 40, but not the elements, which
        // stay at 3 and 4.
        EXPECT_EQ(attack.atk, isLong ? 20 : 40);
        EXPECT_EQ(attack.attr2nd.get(Attribute::Fire), isLong ? 3 : 0);
        EXPECT_EQ(attack.attr2nd.get(Attribute::Ice), isLong ? 0 : 4);
    }
}

// One bullet serves for all the blows of a test, so set() writes owner, ratio and attack anew each
// time.
struct Blow {
    BulletBase* bullet;
    void set(UnitBase* owner, float attack, float ratio = 1) {
        bullet->setOwnerUnit(owner);
        bullet->setDamageRatio(ratio);
        bullet->bulletAttackParams.atk = attack;
        bullet->bulletAttackParams.ratio = ratio;
        bullet->bulletAttackParams.attr1st = Attribute::Bullet;
    }
    // Gives the bullet parameters that push whoever it strikes; without this call a blow deals
    // damage only.
    void push(KnockBackType type, float force) {
        auto params = std::make_shared<BulletParams>();
        params->knockBackType = type;
        params->knockBackForce = force;
        bullet->setup(params);
    }
};

struct Struck : Field {
    Struck() {
        player = addPlayer(0);
        enemy = addEnemy({0, 0, 5}, 50);
        // Uses the real formula with a bullet ratio of 1, so that distance plays no part in these
        // tests.
        enemy->calcDamage = [this](BulletBase* bullet, const AdditionalInfo& info) {
            return enemy->getBattleParam()->calcDamage(bullet->getBulletAttackParams(), 1, info);
        };
        enemy->onDeadCallback = [this](BulletBase*, Vector3) { ++deaths; };
        blow.bullet = engine::Object::create("blow")->add<BulletBase>();
        frames(0.1f);
    }
    void hit(float attack, float ratio = 1) {
        blow.set(player, attack, ratio);
        AdditionalInfo info(enemy, enemy->getCenter());
        enemy->hit(blow.bullet, info);
    }
    UnitBase *player, *enemy;
    Blow blow;
    int deaths = 0;
};

TEST_F(Struck, RoundsUpAndDiesOnce) {
    // 12.01 is rounded up to 13.
    hit(11.01f); // and 1 for the blow itself
    EXPECT_EQ(enemy->getHitPoint(), 50 - 13);
    hit(1000, 0); // only pushes
    EXPECT_EQ(enemy->getHitPoint(), 50 - 13);
    // A blow without damage still counts as a hit.
    EXPECT_EQ(player->TotalAttackHitCount(), 2);
    hit(1000);
    EXPECT_FALSE(enemy->isAlive);
    EXPECT_EQ(enemy->getHitPoint(), 0);
    // Striking the dead again must not call onDeadCallback a second time.
    hit(1000);
    EXPECT_EQ(deaths, 1);
}

TEST_F(Struck, KeepsALastPointWhereItMayNotDie) {
    enemy->EnableDead(false);
    hit(1000);
    EXPECT_EQ(enemy->getHitPoint(), 1);
    EXPECT_TRUE(enemy->isAlive);
    EXPECT_EQ(deaths, 0);
}

TEST_F(Struck, TakesNothingWhileItIsSwitchedOff) {
    enemy->EnableBulletDamage(false);
    // This would take 21 points if the switch were on.
    hit(20);
    EXPECT_EQ(enemy->getHitPoint(), 50);
}

TEST_F(Struck, HandsDamageToTheRootOfItsChain) {
    UnitBase* part = addEnemy({0, 0, 6}, 10);
    part->setLinkUnit(enemy);
    // A flat 20, which is more than the part's own 10 points. The root loses exactly that, so it
    // is the part's calculation that counts; the root's own would have added 1.
    part->calcDamage = [](BulletBase*, const AdditionalInfo&) { return 20.f; };
    blow.set(player, 20);
    AdditionalInfo info(part, {});
    part->hit(blow.bullet, info);
    EXPECT_EQ(enemy->getHitPoint(), 30);
    EXPECT_EQ(part->getHitPoint(), 30); // reads the root's
    EXPECT_TRUE(part->isAlive);
}

TEST_F(Struck, PushesCharactersApartFromWhoStruckThem) {
    blow.set(enemy, 1);
    blow.push(KnockBackType::Position, 1);
    AdditionalInfo info(player, {});
    player->hit(blow.bullet, info);
    EXPECT_EQ(player->getKnockBackForce(), 0.5f); // their masses are equal
    // Within this second the force runs out, and she ends up further from the enemy at z = 5.
    frames(1);
    EXPECT_EQ(player->getKnockBackForce(), 0);
    EXPECT_NEAR(player->transform()->position().z, -2, 0.05f);
    EXPECT_EQ(enemy->transform()->position().z, 5); // enemies stand
}

TEST_F(Struck, CoversHerWithAShieldThatHealsHerUntilItBreaks) {
    player->getBattleParam()->maxHitPoint = 100;
    // Starts low, so that the healing is not cut off at the maximum of 100.
    player->setHitPoint(10);
    auto* shield = engine::Object::create("shield")->add<UnitCtrl::ShieldCtrl>();
    shield->setup(player, "shield_001");
    frames(0.1f);
    // Strikes the shield itself, not her. The result tells whether there was still something to
    // hit.
    auto strike = [&](float attack) {
        blow.set(enemy, attack);
        AdditionalInfo info(shield, {});
        return shield->hit(blow.bullet, info);
    };
    // Raising the shield puts it among the targets that are checked for her; breaking it takes it
    // out again.
    shield->protectShield();
    EXPECT_EQ(player->CollidedCheckTargets().size(), 1);

    EXPECT_TRUE(strike(119)); // 120, half of which comes through
    EXPECT_FALSE(shield->IsBroken());
    // Each blow of 120 heals her by 15, an eighth of it. The second one breaks the shield but
    // still heals.
    EXPECT_EQ(player->getHitPoint(), 10 + 15);
    EXPECT_TRUE(strike(119));
    EXPECT_TRUE(shield->IsBroken());
    EXPECT_EQ(player->getHitPoint(), 10 + 30);
    EXPECT_TRUE(player->CollidedCheckTargets().empty());
    EXPECT_FALSE(strike(119)); // nothing is left that could be hit

    // A broken shield has to be repaired before it is raised again; then it takes blows as before.
    shield->repairShield();
    shield->protectShield();
    EXPECT_FALSE(shield->IsBroken());
    EXPECT_TRUE(strike(1));
}

}

/*
 * Checks how battle units find and choose their targets: by distance, by the player's view, from
 * the edges of the picture, by weighted draws and in turn among the players. Enemies and players
 * are placed at chosen coordinates, and the expected target follows from their distances and
 * angles. Where a camera or an arrow is involved, frames have to run after units are placed or
 * die, since visibility is worked out there. The last test covers decoys, which get numbers and
 * join the players' targets.
 */
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/hud/targets/UITargetArrows.h"
#include "battle/units/BattleLockonInterest.h"
#include "battle/units/BattleLockonInterestService.h"
#include "battle/units/DecoyManager.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBattleParam.h"
#include "core/Attribute.h"
#include "core/GearType.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "tests/battle/Field.h"

using engine::Vector3;
using Interest = BattleLockonInterestType;

namespace {

struct Targets : Field {
    engine::Camera* look(Vector3 from) {
        auto* eye = engine::Object::create("Eye");
        eye->transform()->setPosition(from);
        auto* camera = eye->add<engine::Camera>();
        eye->add<BattleCameraCtrl>(); // keeps still without an owner
        return camera;
    }
};

TEST_F(Targets, AreFoundWithinTheLimitOnly) {
    float distance = 0;
    // The first argument is the side that searches, so Player finds enemies. The distance comes
    // back as infinity when there is no enemy at all.
    EXPECT_EQ(units->findTargetNear(UnitType::Player, {}, 10, distance, {}), nullptr);
    EXPECT_EQ(distance, std::numeric_limits<float>::infinity());
    UnitBase* far = addEnemy({0, 0, 10});
    // The limit itself is excluded: an enemy at exactly 10 isn't taken, though its distance is
    // still reported, and a limit of 10.1 takes it.
    EXPECT_EQ(units->findTargetNear(UnitType::Player, {}, 10, distance, {}), nullptr);
    EXPECT_EQ(distance, 10);
    EXPECT_EQ(units->findTargetNear(UnitType::Player, {}, 10.1f, distance, {}), far->getTargetBaseFirst());

    UnitBase* near = addEnemy({0, 0, 4});
    EXPECT_EQ(units->findTargetNear(UnitType::Player, {}, 20, distance, {}), near->getTargetBaseFirst());
    EXPECT_EQ(distance, 4);
    near->EnableLock(false);
    // An enemy that can't be locked is passed over only when the caller asks for it with
    // checkLockable. A dead one is passed over without asking, as the check further down shows.
    EXPECT_EQ(units->findTargetNear(UnitType::Player, {}, 20, distance, {.checkLockable = true}),
              far->getTargetBaseFirst());
    near->EnableLock(true);
    near->isAlive = false;
    EXPECT_EQ(units->findTargetNear(UnitType::Player, {}, 20, distance, {}), far->getTargetBaseFirst());
    EXPECT_EQ(units->findEnemyTarget(""), nullptr);
    EXPECT_EQ(units->findEnemyTarget(far->getTargetBaseFirst()->id), far->getTargetBaseFirst());
}

TEST_F(Targets, OfThePlayerAreThoseSheMeans) {
    addPlayer(0);
    engine::Camera* camera = look({0, 1, -8});
    UnitBase* left = addEnemy({-6, 1, 20});
    UnitBase* middle = addEnemy({0.5f, 3, 21});
    UnitBase* behind = addEnemy({0, 1, -30});
    frames(0.1f);
    EXPECT_TRUE(left->HasInnerCameraTarget());
    EXPECT_FALSE(behind->HasInnerCameraTarget());

    float distance = 0;
    UnitManager::PlayerSearch search{.limit = 100};
    auto find = [&] { return units->findTargetForPlayer(*camera, search, distance, {})->getUnitBase(); };
    // Left is slightly nearer to her, about 20.9 against 21.2, yet middle wins because it lies
    // closer to the centre of the view.
    EXPECT_EQ(find(), middle); // nobody is near: whom she looks at
    addEnemy({-1, 0, 8});
    UnitBase* ahead = addEnemy({2, 0, 5});
    addEnemy({0, 4, 4}); // nearer, but above her
    frames(0.1f);
    // With enemies close by, distance counts more than the view: ahead is about 5.4 away and beats
    // the one at (-1, 0, 8), about 8.1 away, which lies nearer the centre of the picture.
    EXPECT_EQ(find(), ahead);
    search.limit = 3;
    EXPECT_EQ(units->findTargetForPlayer(*camera, search, distance, {}), nullptr);
}

TEST_F(Targets, OutOfSightAreLockedFromThePicturesEdge) {
    using Zone = BattleUI::UITargetArrows::Zone;
    UnitBase* player = addPlayer(0);
    look({0, 1, -8});
    BattleCameraCtrl::Instance()->setOwner(player->transform());
    BattleUI::UITargetArrows arrows;
    // Clears the old lock before each click, so that a lock found afterwards comes from this
    // click. The result of onClick has to agree with the lock, and null stands for an edge that
    // offers nobody.
    auto click = [&](Zone zone) {
        player->LockCtrl()->reset();
        player->LockCtrl()->setLockTarget(nullptr, false);
        arrows.updateTarget();
        const bool isThere = arrows.onClick(zone);
        EXPECT_EQ(isThere, player->LockCtrl()->isLockOn());
        return isThere ? player->LockCtrl()->getLockTarget()->getUnitBase() : nullptr;
    };
    addEnemy({0, 0, 20});
    UnitBase* left = addEnemy({-30, 0, -20});
    addEnemy({40, 0, -20});
    UnitBase* right = addEnemy({20, 0, -20});
    addEnemy({10, 0, -20})->EnableLock(false);
    frames(0.1f);
    // All five enemies but the first are behind the camera. To the right, the one at x = 10 can't
    // be locked, so the one at 20 wins over the one at 40. None counts as straight behind, so Back
    // gives nobody.
    EXPECT_EQ(click(Zone::Left), left);
    EXPECT_EQ(click(Zone::Right), right);
    EXPECT_EQ(click(Zone::Back), nullptr);
    right->isAlive = false;
    frames(0.1f);
    EXPECT_NE(click(Zone::Right), right);
    player->isAlive = false;
    EXPECT_EQ(click(Zone::Left), nullptr);
}

TEST_F(Targets, DrawEnemiesByTheirTrend) {
    PMath::Xorshift random{1};
    std::vector<float> weights;
    UnitManager::getTrendIndex(3, 0.5f, random, weights);
    // Each weight is the trend raised to the place, plus 0.0005: 0.5, 0.25 and 0.125 become
    // 0.5005, 0.2505 and 0.1255.
    EXPECT_FLOAT_EQ(weights[0], 0.5005f);
    EXPECT_FLOAT_EQ(weights[1], 0.2505f);
    EXPECT_FLOAT_EQ(weights[2], 0.1255f);
    // The ends of the range leave nothing to chance: 1 gives the first place and -1 the last, in
    // each of twenty draws.
    for (int i = 0; i < 20; i++) {
        EXPECT_EQ(UnitManager::getTrendIndex(3, 1, random, weights), 0);
        EXPECT_EQ(UnitManager::getTrendIndex(3, -1, random, weights), 2);
    }
}

TEST_F(Targets, DrawEnemiesByWhatTheyLike) {
    UnitBase* near = addPlayer(0, {0, 0, 2});
    UnitBase* weak = addPlayer(1, {0, 0, 9});
    weak->setHitPoint(10);
    weak->getBattleParam()->weaponParams.setup(WeaponPart::Long, {.place = WeaponPart::Long, .weaponType = 4});
    frames(0.1f);
    // Draws fifty times with a single interest of huge weight and returns the player who came up
    // more than 45 times, or null when neither did. A few stray draws are allowed because the
    // weight makes the other player unlikely, not impossible. In count, place 1 is for weak and
    // place 0 for near.
    auto drawn = [&](BattleLockonInterestItem item) {
        auto interest = std::make_shared<BattleLockonInterest>();
        item.weight = 1000000;
        interest->items.push_back(item);
        float distance = 0;
        int count[2]{};
        for (int i = 0; i < 50; i++) {
            TargetBase* target =
                units->findTargetNear({UnitType::Enemy, {}, 50, Common::Attribute::Fire, interest}, distance, {});
            ++count[target->getUnitBase() == weak];
        }
        return count[0] > 45 ? near : count[1] > 45 ? weak : nullptr;
    };
    EXPECT_EQ(drawn({Interest::DIST_MIN}), near);
    EXPECT_EQ(drawn({Interest::DIST_MAX}), weak);
    EXPECT_EQ(drawn({Interest::HPR_MIN}), weak);
    EXPECT_EQ(drawn({Interest::HPR_MAX}), near);
    // Only weak was given a weapon above, with type 4 in the Long place, and this interest finds
    // her by it.
    EXPECT_EQ(drawn({Interest::GEAR_TYPE, int(Common::GearType::WS_SNP)}), weak);
    EXPECT_EQ(drawn({Interest::ACTRESS}), nullptr); // means nothing yet
}

TEST_F(Targets, AreSharedOutAmongThePlayers) {
    std::vector<UnitBase*> players;
    for (int slot = 0; slot < 4; slot++) players.push_back(addPlayer(slot));
    UnitManager::Targets targets;
    // Each call begins with the next player and wraps round, so five calls over four players give
    // the slots 0, 1, 2, 3 and 0.
    for (int i = 0; i < 5; i++)
        EXPECT_EQ(units->findAlivePlayerTargetsWithShuffle(targets).front()->getUnitBase(), players[size_t(i) % 4]);
    players[1]->isAlive = false;
    players[2]->MainCtrl()->Reserve = true;
    // The dead player and the one in reserve are left out, so two of four remain.
    EXPECT_EQ(units->findAlivePlayerTargets(targets).size(), 2u);
}

TEST_F(Targets, MayBeDecoys) {
    UnitBase* owner = addPlayer(2);
    std::vector<TargetBase*> decoys;
    for (int i = 0; i < 5; i++) decoys.push_back(engine::Object::create("decoy")->add<TargetBase>());
    DecoyManager& manager = *units->DecoyMan();
    // The owner in slot 2 gets 21, 22 and 23. A return of 0 means that the decoy was refused.
    for (int i = 0; i < 3; i++) EXPECT_EQ(units->addDecoy(owner, decoys[size_t(i)]), 21 + i);
    EXPECT_EQ(units->addDecoy(owner, decoys[3]), 0); // three at a time
    EXPECT_EQ(units->findDecoy(owner), decoys[0]);
    // The numbers come round, but never onto a decoy that stands.
    for (int i = 0; i < 20; i++) {
        units->removeDecoy(owner, 22, decoys[1]);
        units->removeDecoy(owner, 23, decoys[2]);
        // Goes through the whole range instead of keeping track of which number decoys[4] was
        // given last.
        for (int id = 24; id <= 29; id++) units->removeDecoy(owner, id, decoys[4]);
        EXPECT_NE(units->addDecoy(owner, decoys[4]), 21);
        EXPECT_EQ(manager.getDecoy(21), decoys[0]);
    }
    units->removeDecoy(addPlayer(0), 21, decoys[0]); // not hers
    EXPECT_EQ(manager.getDecoy(21), decoys[0]);
    frames(0.1f);
    const auto& targets = units->getPlayerTargetList();
    // A decoy is listed beside the players themselves, which is how enemies come to aim at it.
    EXPECT_TRUE(std::ranges::any_of(targets, [&](const auto& target) { return target == decoys[0]; }));
}

}

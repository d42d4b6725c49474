#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/CollidedAngleCheck.h"
#include <gtest/gtest.h>

using engine::Vector3;

// Rows ask, columns are the other body.
TEST(CollisionAttribute, SaysWhoHitsWhom) {
    const char* rows[] = {
        //              common      player      enemy    defence
        //            bullet thing unit bullet thing unit bullet thing
        "...........", // None
        "..xx.xx.x..", // CommonBullet
        ".x..x..x...", // CommonGimmick
        ".x.....x...", // Player
        "..x...x.x..", // PlayerBullet
        ".x.....x...", // PlayerGimmick
        ".x..x......", // Enemy
        "..xx.x.....", // EnemyBullet
        ".x..x......", // EnemyGimmick
        ".x..x..x...", // Defense: no bullet asks for it
        "...........", // Stage
    };
    for (int asks = 0; asks <= 11; asks++) {
        std::string row;
        for (int other = 0; other <= 10; other++)
            row += CollisionAttribute::isHit(CollisionAttributeType(asks), CollisionAttributeType(other)) ? 'x' : '.';
        EXPECT_EQ(row, asks < 11 ? rows[asks] : rows[0]) << asks;
    }
}

TEST(CollidedAngleCheck, TurnsAwayWhatComesFromAGuardedSide) {
    using Check = CollidedAngleCheck::CheckData;
    const auto ahead = std::make_shared<Check>(45, Check::OriginType::Sheld, Vector3());
    const auto right = std::make_shared<Check>(10, Check::OriginType::Sheld, Vector3::right(), false);
    const auto turned = engine::Quaternion::euler(0, 90, 0);
    struct Case {
        Vector3 from;
        engine::Quaternion rotation;
        bool isTurnedAway;
    };
    for (const Case& c : {Case{{0, 0, 3}, {}, true},
                          {{2.9f, 0, 3}, {}, true},
                          {{3.1f, 0, 3}, {}, false},
                          {{3, 0, 0}, {}, false}, // that guard is down
                          {{3, 0, 0}, turned, true},
                          {{0, 0, 3}, turned, false},
                          {{}, {}, true}}) // from the very middle
        EXPECT_EQ(CollidedAngleCheck::innerAngles(c.rotation, Vector3::up(), c.from, {ahead, right}), c.isTurnedAway)
            << c.from.x << " " << c.from.z;
}

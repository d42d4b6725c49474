#include "battle/bullets/CollisionAttribute.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "engine/SphereCollider.h"
#include "tests/battle/Field.h"

namespace {

struct Funnels : Field {
    FunnelCtrl* launch(UnitBase* owner, int funnelId) {
        auto* funnel = instantiate("FunnelBase")->get<FunnelCtrl>();
        FunnelLaunch by;
        by.owner = owner;
        by.params = FunnelParams::getFunnelParams(funnelId);
        funnel->setup(by);
        funnel->setupComplete();
        return funnel;
    }
};

TEST_F(Funnels, AreDecoysWhileTheirOwnerHasFewerThanThree) {
    setTable("funnelParams", R"({"fun_007": {"time": 5.0, "count": 2.9, "decoyType": 1, "decoyHpType": 1,
                                             "decoyValue": 3.0}})");
    EXPECT_EQ(FunnelParams::getFunnelParams(1), nullptr);
    UnitBase* owner = addPlayer(0);
    frames(0.1f);
    std::vector<FunnelCtrl*> funnels;
    for (int i = 0; i < 4; ++i) {
        funnels.push_back(launch(owner, 7));
        const auto attribute = funnels.back()->get<CollisionAttribute>()->attribute;
        EXPECT_EQ(attribute, i < 3 ? CollisionAttributeType::PlayerGimmick : CollisionAttributeType::PlayerBullet);
        EXPECT_EQ(funnels.back()->get<engine::SphereCollider>()->isEnabled(), i < 3);
    }
    EXPECT_EQ(funnels.front()->getParams().count, 2);
    // The third hit of a decoy that counts them ends it, and makes room for another one.
    UnitBase& decoy = *funnels.front()->FunnelUnit();
    for (int hits = 1; hits <= 3; ++hits) {
        EXPECT_NE(units->findDecoy(owner), nullptr) << hits;
        EXPECT_EQ(owner->ActionCtrl()->getFunnelCtrlHashList().size(), 4u);
        decoy.addDamage({.damage = 1});
    }
    EXPECT_EQ(owner->ActionCtrl()->getFunnelCtrlHashList().size(), 3u);
    EXPECT_EQ(launch(owner, 7)->get<CollisionAttribute>()->attribute, CollisionAttributeType::PlayerGimmick);
}

// One that was taken away while it fired must still be able to leave after its next launch.
TEST_F(Funnels, ForgetTheShotThatTheyWereFiring) {
    setTable("funnelParams", R"({"fun_001": {"time": 0.2, "shotId": "pshot_slow", "chaseType": 7}})");
    setTable("playerShotEvent", R"({"pshot_slow_0_1": {"id": "pshot_slow_0_1", "eventType": 1, "eventTiming": 9.0}})");
    FunnelCtrl* funnel = launch(addPlayer(0), 1);
    funnel->executeShotEvent();
    EXPECT_TRUE(funnel->isExecuteShotEvent());
    frames(0.4f);
    EXPECT_EQ(funnel->getState(), FunnelState::Open); // it waits for its shot
    funnel->freePoolCallback();
    EXPECT_FALSE(funnel->isExecuteShotEvent());
    frames(0.1f);
    EXPECT_EQ(funnel->getState(), FunnelState::Exit);
}

}

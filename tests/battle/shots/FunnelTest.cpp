/*
 * Checks funnels, small companions of a unit, as decoys, as shooters and as copies led by a host.
 * Each test writes its parameters into a table and launches funnels from the FunnelBase object.
 * Time then runs in short steps while state, collision attribute and the owner's list are
 * compared. The parameters have to be in the table before a launch, because the launch looks them
 * up by number.
 */
#include "battle/BattleStartSetting.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/sync/DecoyCommandPacket.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/DecoyManager.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "engine/physics/SphereCollider.h"
#include "tests/battle/BattleField.h"

namespace {

// The object must already carry a FunnelCtrl. setup takes owner and parameters, and setupComplete
// follows it as the second step of every launch.
FunnelCtrl* launch(engine::Object* base, UnitBase* owner, int funnelId) {
    auto* funnel = base->get<FunnelCtrl>();
    FunnelLaunch by;
    by.owner = owner;
    by.params = FunnelParams::getFunnelParams(funnelId);
    funnel->setup(by);
    funnel->setupComplete();
    return funnel;
}

struct Funnels : Field {
    // The prefix :: is needed, since inside the struct this method hides the free function of the
    // same name.
    FunnelCtrl* launch(UnitBase* owner, int funnelId) { return ::launch(instantiate("FunnelBase"), owner, funnelId); }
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
        // The fourth finds three decoys already there. It is launched all the same, but as a
        // bullet with its collider off, so nothing can hit it.
        EXPECT_EQ(attribute, i < 3 ? CollisionAttributeType::PlayerGimmick : CollisionAttributeType::PlayerBullet);
        EXPECT_EQ(funnels.back()->get<engine::SphereCollider>()->isEnabled(), i < 3);
    }
    // The table holds 2.9, and the fraction is cut off rather than rounded.
    EXPECT_EQ(funnels.front()->getParams().count, 2);
    // The third hit of a decoy that counts them ends it, and makes room for another one.
    UnitBase& decoy = *funnels.front()->FunnelUnit();
    // Both checks come before the hit, so they still hold ahead of the third. That one uses up the
    // value of 3, and the owner's list drops from four to three.
    for (int hits = 1; hits <= 3; ++hits) {
        EXPECT_NE(units->findDecoy(owner), nullptr) << hits;
        EXPECT_EQ(owner->ActionCtrl()->getFunnelCtrlHashList().size(), 4u);
        decoy.addDamage({.damage = 1});
    }
    EXPECT_EQ(owner->ActionCtrl()->getFunnelCtrlHashList().size(), 3u);
    // Two decoys are left now, so the new funnel is the third and becomes one again.
    EXPECT_EQ(launch(owner, 7)->get<CollisionAttribute>()->attribute, CollisionAttributeType::PlayerGimmick);
}

// One that was taken away while it fired must still be able to leave after its next launch.
TEST_F(Funnels, ForgetTheShotThatTheyWereFiring) {
    setTable("funnelParams", R"({"fun_001": {"time": 0.2, "shotId": "pshot_slow", "chaseType": 7}})");
    // The event is due only after 9 seconds, far beyond the funnel's time of 0.2, so the shot is
    // surely still running at 0.4.
    setTable("playerShotEvent", R"({"pshot_slow_0_1": {"id": "pshot_slow_0_1", "eventType": 1, "eventTiming": 9.0}})");
    FunnelCtrl* funnel = launch(addPlayer(0), 1);
    funnel->executeShotEvent();
    EXPECT_TRUE(funnel->isExecuteShotEvent());
    frames(0.4f);
    EXPECT_EQ(funnel->getState(), FunnelState::Open); // it waits for its shot
    funnel->freePoolCallback();
    EXPECT_FALSE(funnel->isExecuteShotEvent());
    // The time was up long ago and only the shot held it back. Once that is forgotten, it leaves
    // within a tenth of a second.
    frames(0.1f);
    EXPECT_EQ(funnel->getState(), FunnelState::Exit);
}

// Of shared decoys the host says where they are and what they do.
TEST_F(BattleField, LeadsDecoysAsTheHostDoes) {
    setTable("funnelParams", R"({"fun_007": {"time": 9.0, "count": 9.0, "decoyType": 1, "decoyValue": 50.0,
        "openValues": [0.1, 0.1, 0.0], "chaseType": 1, "chaseValues": [0.1, 0.0, 0.5, 0.1, 1.0],
        "exitType": 1, "exitValues": [0.4, 0.1]}})");
    setting->isOnlineMode = true;
    setting->questType = 140; // a kind of quest that begins without a room
    begin();
    setting->questInfo = BattleStartSetting::QuestFroInfo();
    // Must come after begin. Without the synchronizer this device isn't the host, which the next
    // line makes sure of.
    engine::destroyNow(Synchronizer2::Instance()->object());
    ASSERT_FALSE(battle->IsHost());
    UnitBase* owner = addPlayer(0);
    frames(0.1f);
    FunnelCtrl* funnel = launch(instantiate("FunnelBase"), owner, 7);
    // The id has two leading characters before the number, and packets carry only the number.
    const int id = std::stoi(units->findDecoy(owner)->id.substr(2));
    // Plays the host for a tenth of a second. With a state it reports this decoy; without one it
    // sends an empty list, as if the decoy were gone there. {} also means no state.
    const auto hear = [&](std::optional<FunnelState> state, engine::Vector3 at = {}) {
        std::vector<Common::Network::DecoyCommandPacket> packets;
        if (state) packets.push_back({uint8_t(id), uint8_t(*state), at});
        units->DecoyMan()->receiveDecoyPacket(packets);
        frames(0.1f);
        return funnel->getState();
    };
    frames(0.5f);
    EXPECT_EQ(funnel->getState(), FunnelState::Open); // it waits for the host
    EXPECT_EQ(hear(FunnelState::Chase, {3, 0, 3}), FunnelState::Chase);
    for (int i = 0; i < 10; ++i) hear(FunnelState::Chase, {3, 0, 3});
    // One report leaves the funnel on its way, and ten more give it over a second to arrive.
    EXPECT_LT(distance(funnel->transform()->position(), engine::Vector3(3, 0, 3)), 0.2f);
    EXPECT_EQ(funnel->getState(), FunnelState::Chase);
    funnel->FunnelUnit()->addDamage({.damage = 99});
    EXPECT_EQ(funnel->FunnelUnit()->getHitPoint(), 50); // the host counts its hits

    // Gone there: a while later it leaves here too, and nothing holds it up any more.
    for (int i = 0; i < 4; ++i) EXPECT_EQ(hear({}), FunnelState::Chase);
    // The even turns are silent and the odd ones report it again, yet it leaves: once it has begun
    // to go, late reports don't call it back. Only 2.9 seconds have passed since its launch, so
    // its own time of 9 can't be the cause.
    for (int i = 0; i < 9; ++i) hear(i % 2 ? std::optional(FunnelState::Chase) : std::nullopt);
    EXPECT_EQ(funnel->getState(), FunnelState::Exit);
    EXPECT_TRUE(owner->ActionCtrl()->getFunnelCtrlHashList().empty());
}

}

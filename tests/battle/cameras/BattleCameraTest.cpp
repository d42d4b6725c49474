#include "app/OptionParameters.h"
#include "battle/areas/MapSetting.h"
#include "battle/bullets/BulletManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/cameras/LiveCameraCtrl.h"
#include "battle/cameras/LiveCameraManager.h"
#include "battle/cameras/LiveCameraStrike.h"
#include "battle/control/UnitLockCtrl.h"
#include "core/ServiceLocator.h"
#include "core/ServiceLocatorRoot.h"
#include "core/Singleton.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Screen.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include "tests/Errors.h"
#include "tests/battle/BattleField.h"

using engine::Vector3;

class BattleCamera : public BattleField {
protected:
    BattleCamera() {
        engine::Screen::setResolution(720, 1280);
        begin();
        player = addPlayer(0);
        camera = BattleCameraCtrl::Instance();
        camera->setOwner(player->transform());
        camera->resetCamera({});
        frames(0.1f);
    }
    void lock(UnitBase* unit) { player->LockCtrl()->setLockTarget(unit->getTargetBase().front(), false); }
    bool isSeen(const UnitBase* unit) const {
        const Vector3 place =
            camera->getCameraComponent()->worldToViewport(unit->transform()->position() + Vector3(0, 1, 0));
        return place.z > 0 && place.x > 0 && place.x < 1 && place.y > 0 && place.y < 1;
    }
    float distance() const { return engine::distance(camera->transform()->position(), camera->getLookAtPosition()); }

    UnitBase* player = nullptr;
    BattleCameraCtrl* camera = nullptr;
};

TEST_F(BattleCamera, ShowsThePlayerAndWhatSheAimsAt) {
    for (const float away : {2.f, 12.f, 40.f})
        for (const Vector3 side : {Vector3(0, 0, 1), Vector3(1, 0, 0), Vector3(-0.8f, 0, -0.6f)}) {
            UnitBase* target = addEnemy(side * away);
            lock(target);
            frames(4);
            EXPECT_TRUE(isSeen(player)) << away;
            EXPECT_TRUE(isSeen(target)) << away;
            remove(target);
        }
}

// Steps in a narrow window, with an enemy near. In its lowest fifth she would run behind the buttons.
TEST_F(BattleCamera, GoesAlongBeforeSheLeavesThePicture) {
    lock(addEnemy({0, 0, 4}));
    frames(4);
    for (const Vector3 way : {Vector3(1, 0, 0), Vector3(0, 0, -1), Vector3(-1, 0, 0), Vector3(0, 0, 1)}) {
        for (int i = 0; i < 24; i++) {
            player->transform()->setPosition(player->transform()->position() + way * 0.25f);
            world.frame();
            EXPECT_TRUE(isSeen(player)) << way.x << ", " << way.z << ", frame " << i;
            EXPECT_GT(camera->getCameraComponent()->worldToViewport(player->transform()->position()).y, 0.2f)
                << way.x << ", " << way.z << ", frame " << i;
        }
        frames(0.5f);
    }
}

TEST_F(BattleCamera, StandsAsHighInEachShapeOfTheWindow) {
    frames(6); // it has begun near her
    for (const auto& [width, height] : {std::pair(720, 1280), {1080, 2520}, {1000, 1000}, {1920, 1080}, {2560, 1080}}) {
        engine::Screen::setResolution(width, height);
        frames(2);
        EXPECT_NEAR(camera->getLookAtPosition().y - player->transform()->position().y, 1.4f, 0.01f) << width;
    }
}

TEST_F(BattleCamera, StaysAboveTheGroundBesideAGiant) {
    UnitBase* heart = addEnemy({0, 7, 9});
    lock(heart);
    frames(4);
    EXPECT_GT(camera->transform()->position().y, MapSetting::Ground + 0.5f);
    EXPECT_TRUE(isSeen(heart));
}

TEST_F(BattleCamera, WaitsBeforeItTurnsToANewTarget) {
    UnitBase *ahead = addEnemy({0, 0, 20}), *beside = addEnemy({20, 0, 0});
    lock(ahead);
    frames(4);
    const auto turned = [&, from = camera->transform()->forward()] {
        return angle(from, camera->transform()->forward());
    };
    lock(beside);
    frames(0.4f);
    EXPECT_LT(turned(), 1);
    frames(0.6f);
    EXPECT_GT(turned(), 10);
    frames(4);
    EXPECT_NEAR(turned(), 90, 5);
}

TEST_F(BattleCamera, StandsAsFarAsThePlayerWants) {
    Singleton<Config::OptionParameters>::Instance()->BattleCameraSetting = 2;
    frames(3);
    EXPECT_NEAR(distance(), 4.6, 0.1) << "not before a battle lets it";
    camera->setEnableOptionCameraDist(true);
    frames(5);
    EXPECT_NEAR(distance(), 9, 0.1);
    camera->resetOptionCameraDist();
    frames(5);
    EXPECT_NEAR(distance(), 4.6, 0.1);
}

// A special attack that was broken off never told it to.
TEST_F(BattleCamera, FollowsAsBeforeAfterTwoSpecialAttacks) {
    const float usual = camera->getPositionLerpScale();
    camera->setTempLerpScale(0.5f, 0.5f, 0.33f);
    camera->setTempLerpScale(0.5f, 0.5f, 0.33f);
    EXPECT_FLOAT_EQ(camera->getPositionLerpScale(), 0.33f);
    camera->resetTempLerpScale();
    EXPECT_FLOAT_EQ(camera->getPositionLerpScale(), usual);
}

TEST_F(BattleCamera, ASpecialAttackHoldsItUntilToldToGoOn) {
    auto* switcher = BattleCameraSwitcher::Instance();
    const engine::Camera* own = camera->getCameraComponent();
    const engine::Camera* special = switcher->getLiveCameraManager()->LiveCamera();
    setTable("liveCamera", R"({"special": {"liveCamera1": "[1,1,3,0,30,0,1,0,1,0,0,0,0,5,0,1]", "liveCamera2": "[oops]",
             "liveCamera3": "[0,2,5,0,30,0,1,0,1,0,1,0,0,5,0,1]", "liveCamera4": "[0,2,-5,0,30,0,1,0,1,0,2,0,0,5,0,1]"}})");
    switcher->setLiveCameraOwner(player);
    expectError("oops");
    switcher->liveCameraOn("special", {});
    frames(0.4f);
    EXPECT_EQ(switcher->CurrentCamera(), special);
    EXPECT_FALSE(own->isEnabled());
    frames(10);
    EXPECT_EQ(switcher->CurrentCamera(), special);
    EXPECT_NEAR(engine::distance(special->transform()->position(), {0, 2, 5}), 0, 0.01);
    switcher->getLiveCameraManager()->loopWaitEndRequest();
    frames(0.4f);
    EXPECT_EQ(switcher->CurrentCamera(), special);
    frames(0.2f);
    EXPECT_EQ(switcher->CurrentCamera(), own);
    EXPECT_TRUE(own->isEnabled());
    EXPECT_FALSE(special->isEnabled());
}

TEST_F(BattleCamera, AFilmThatFollowsAnotherGoesOnFromWhereThatStood) {
    auto* switcher = BattleCameraSwitcher::Instance();
    const engine::Camera* special = switcher->getLiveCameraManager()->LiveCamera();
    setTable("liveCamera", R"({"first": {"liveCamera1": "[-1,1,-3,0,0,0,1,0,1,0,1,0,0,0,0,0]"},
                               "second": {"liveCamera1": "[-1,1,-3,0,0,0,1,0,1,0,1,0,0,0,0,0]"}})");
    switcher->setLiveCameraOwner(player);
    switcher->liveCameraOn("first", {});
    frames(0.2f);
    switcher->forceEndLiveCamera();
    switcher->liveCameraOn("second", {});
    for (int i = 0; i < 5; i++) {
        EXPECT_NEAR(engine::distance(special->transform()->position(), {-1, 1, -3}), 0, 0.01) << "frame " << i;
        world.frame();
    }
}

// Her attack has felled whom she aimed at: she has turned to the next one, and the film with her, while the battle's
// camera waits. A film that is broken off may stand before her face.
TEST_F(BattleCamera, GoesOnFromWhereAFilmHasEndedBehindHer) {
    auto* switcher = BattleCameraSwitcher::Instance();
    setTable("liveCamera", R"({"film": {"liveCamera1": "[0,1,3,0,0,0,1,0,1,0,1,0,0,0,0,0]",
                                        "liveCamera2": "[0,2.04,-4.56,0,0,12,1,0,1.4,0,2,0,0,0,0,0]"}})");
    switcher->setLiveCameraOwner(player);
    UnitBase *felled = addEnemy({0, 0, 20}), *next = addEnemy({20, 0, 0});
    const auto film = [&] {
        lock(felled);
        frames(4);
        switcher->liveCameraOn("film", {});
        frames(1);
    };
    film();
    const Vector3 usual = camera->transform()->position();
    switcher->forceEndLiveCamera();
    EXPECT_EQ(camera->transform()->position(), usual);
    for (const auto& [width, height] : {std::pair(720, 1280), {1920, 1080}}) {
        engine::Screen::setResolution(width, height);
        film();
        lock(next);
        switcher->getLiveCameraManager()->loopWaitEndRequest();
        int shown = 0;
        float left = 180;
        for (int i = 0; i < 90; i++) {
            const engine::Transform* before = switcher->CurrentCamera()->transform();
            const Vector3 place = before->position(), ahead = before->forward();
            world.frame();
            if (switcher->CurrentCamera() != camera->getCameraComponent()) continue;
            const engine::Transform* now = camera->transform();
            EXPECT_LT(angle(ahead, now->forward()), 3) << width << ", frame " << shown;
            EXPECT_LT(engine::distance(place, now->position()), 0.3f) << width << ", frame " << shown;
            const float stillLeft = angle(now->forward(), next->transform()->position() - now->position());
            EXPECT_LT(stillLeft, left + 0.5f) << width << ", frame " << shown;
            left = stillLeft;
            ++shown;
        }
        EXPECT_GT(shown, 60);
    }
}

// She looks up at him, and the film stands as she does.
TEST_F(BattleCamera, AFilmBesideAGiantEndsAboveTheGround) {
    auto* switcher = BattleCameraSwitcher::Instance();
    setTable("liveCamera", R"({"film": {"liveCamera1": "[0,2.04,-4.56,0,0,30,1,0,1.4,0,2,0,0,0,0,0]"}})");
    switcher->setLiveCameraOwner(player);
    lock(addEnemy({0, 9, 4}));
    frames(4);
    switcher->liveCameraOn("film", {});
    frames(0.3f);
    ASSERT_NE(switcher->CurrentCamera(), camera->getCameraComponent());
    EXPECT_GT(switcher->CurrentCamera()->transform()->position().y, MapSetting::Ground + 0.5f);
}

// Moves an enemy as his own components do, and remembers from where; and where bullets would aim.
class Drift : public engine::Component {
public:
    static constexpr int UpdateOrder = BulletManager::UpdateOrder;
    void eachUpdate() override {
        seen = transform()->position();
        transform()->setPosition(seen + Vector3(0.02f, 0, 0));
    }
    void eachLateUpdate() override {
        mostMissed = std::max(mostMissed, std::abs(transform()->position().x - seen.x - 0.02f));
    }
    Vector3 seen;
    float mostMissed = 0;
};
COMPONENT(Drift)

TEST_F(BattleCamera, ABlowIsFilmedAtTheNearestEnemyWhileTheBattleGoesOn) {
    auto* switcher = BattleCameraSwitcher::Instance();
    LiveCameraManager* film = switcher->getLiveCameraManager();
    setTable("liveCamera", R"({"blow": {"liveCamera1": "[3,1,3,0,0,0,1,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,Strike,0,90]",
             "liveCamera2": "[3,1,2,0,20,0,1,0,0,0,1,0,0,0,0,0]", "liveCamera3": "[0,2,-5,0,20,0,1,0,1,0,2,0,0,0,0,0]"}})");
    const auto begin = [&] {
        auto* strike = engine::Object::create("Strike")->add<LiveCameraStrike>();
        strike->setup(nullptr);
        switcher->setLiveCameraOwner(player);
        film->registUIObject({strike});
        switcher->liveCameraOn("blow", {});
        frames(0.3f);
    };
    begin();
    EXPECT_FALSE(film->LiveCamtrl()->IsStaged()); // nobody is there: she strikes where she is
    film->liveCameraManagerEnd();

    addEnemy({0, 0, 40});
    addEnemy({0, 0, 6})->EnableLock(false); // he is still on his way in
    addEnemy({0, 0, 8})->object()->setActive(false);
    UnitBase* near = addEnemy({0, -1.2f, 20});
    auto* drift = near->object()->add<Drift>();
    begin();
    EXPECT_TRUE(film->LiveCamtrl()->IsStaged());
    const Vector3 hers = film->LiveCamtrl()->FigurePosition();
    EXPECT_NEAR(hers.z, 18.5f, 1.5f);
    EXPECT_GT(hers.y, MapSetting::Ground + 1);
    EXPECT_LT(near->transform()->position().x, 0.1f); // he stands still in the picture
    EXPECT_LT(near->transform()->forward().x, -0.7f); // and shows his face, whichever way he looked
    EXPECT_EQ(player->transform()->position(), Vector3());
    EXPECT_GT(drift->seen.x, 0.3f);            // and has gone on in the battle
    EXPECT_NEAR(drift->mostMissed, 0, 0.001f); // where bullets find him
    near->object()->setLayer(engine::Layers::named("Enemy"));
    near->object()->add<engine::SphereCollider>()->setRadius(0.5f);
    auto* there = engine::Object::create("Way");
    there->transform()->setPosition({drift->seen.x + 2, -1.2f, 20});
    there->add<engine::RigidBody>();
    auto* sensor = there->add<engine::SphereCollider>();
    sensor->isTrigger = true;
    there->setLayer(engine::Layers::named("PlayerBullet"));
    int passed = 0;
    sensor->onTriggerBegins().subscribe([&](engine::Collider*) { ++passed; });
    world.frames(150, 1 / 240.0); // a fast display
    EXPECT_TRUE(film->LiveCamtrl()->IsStaged());
    EXPECT_EQ(passed, 1);
    const auto shown = [&] { return near->transform()->position().x; };
    const float still = shown(), before = drift->seen.x;
    ServiceLocator<ServiceLocatorRoot>::Instance()->pause(); // a message
    world.frames(10);
    EXPECT_EQ(shown(), still);
    ServiceLocator<ServiceLocatorRoot>::Instance()->play();
    world.frame();
    EXPECT_EQ(shown(), still);
    EXPECT_NEAR(drift->seen.x, before + 0.02f, 0.001f);
    film->loopWaitEndRequest();
    frames(0.1f);
    EXPECT_FALSE(film->LiveCamtrl()->IsStaged());
    EXPECT_GT(near->transform()->position().x, 0.4f);
}

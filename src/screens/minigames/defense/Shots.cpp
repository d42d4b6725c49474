#include "screens/minigames/defense/Shots.h"
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/physics/Collider.h"
#include "screens/minigames/defense/Defense.h"
#include "screens/minigames/defense/GameManager.h"
#include "screens/minigames/defense/Ground.h"
#include "screens/minigames/defense/View.h"
#include <cmath>

COMPONENT(Defense::Shot)
COMPONENT(Defense::Tail)
COMPONENT(Defense::InputManager)

namespace Defense {

using engine::Vector2, engine::Vector3;

// --- a shot

void Shot::fields(engine::Fields& f) {
    f("tailName_", tailName_);
    f("tailGain_", tailGain_);
    f("createSec_", createSec_);
}

void Shot::setup(ObjectId id, bool isStrong, Vector2 speed, const engine::Camera* camera) {
    speed_ = {speed.x, speed.y, 0};
    cam_ = camera;
    if (auto* info = object()->getInChildren<BlastInfo>(true)) info->setup(info->combo, id, id);
    if (isStrong) return;
    if (auto* collider = object()->getInChildren<engine::Collider>(true))
        collider->onContactBegins().bindTo(*this).subscribe(
            [this](const engine::Contact&) { engine::destroy(object()); });
}

void Shot::eachUpdate() {
    if (cam_) {
        const Vector3 at = cam_->screenToViewport(cam_->worldToScreen(transform()->position()));
        if (at.x < 0 || at.x > 1 || at.y < 0 || at.y > 1) engine::destroy(object());
    }
    const float dt = Defense::DeltaTime();
    createTimer_ += dt;
    if (createTimer_ >= createSec_ && !tailName_.empty()) {
        createTimer_ = 0;
        if (auto* source = Defense::Instance()->assetData->getResource(tailName_)) {
            engine::Object* tail = engine::instantiate(source, transform()->parent());
            tail->transform()->setPosition(transform()->position());
            if (auto* moves = tail->get<Tail>()) moves->setup(speed_ * tailGain_);
        }
    }
    transform()->setPosition(transform()->position() + speed_ * dt);
}

void Tail::fields(engine::Fields& f) {
    f("activeTime_", activeTime_);
    f("firstScale_", firstScale_);
    f("lastScale_", lastScale_);
    f("firstColor_", firstColor_);
    f("lastColor_", lastColor_);
    f("gainCurve_", gainCurve_);
}
void Tail::eachUpdate() {
    nowTime_ += Defense::DeltaTime();
    const float rate = activeTime_ > 0 ? nowTime_ / activeTime_ : 2;
    if (rate > 1) return engine::destroy(object());
    const float gain = gainCurve_.evaluate(rate), size = firstScale_ + (lastScale_ - firstScale_) * rate;
    transform()->setLocalPosition(transform()->localPosition() + firstVec_ * (gain / 60));
    transform()->setLocalScale({size, size, size});
    if (auto* sprite = get<engine::SpriteRenderer>())
        sprite->setColour(engine::lerp(firstColor_, lastColor_, 1 - gain));
}

// --- flicks

bool InputManager::IsQuitGame() const { return GameManager::Instance()->GameUi().QuitBtn()->update(fInput_); }
void InputManager::clear() {
    for (engine::Transform* shot : std::vector(transform()->children())) engine::destroy(shot->object());
}

void InputManager::eachUpdate() {
    fInput_.update(true);
    if (!isEnable || GameManager::Instance()->BulletMan().getGunnerCount() == 0) return;
    const double now = engine::Time::fixedTime();
    if (fInput_.IsLastDragged) {
        const auto& drag = fInput_.LastDraggedParam;
        if (drag.isFirst) beginPos_ = drag.srcPos;
        if (drag.isFirst || (drag.srcPos - beginPos_).lengthSquared() < 5) beginT_ = now;
    }
    if (!fInput_.IsLastTapped) return;
    const auto& [from, to, isShort] = fInput_.LastTappedParam;
    if (now - beginT_ <= 0.25 && (to - from).lengthSquared() > 10) fire(from, to - from, now - beginT_);
}

// The faster and longer, the faster; a very strong one goes through all.
void InputManager::fire(Vector2 from, Vector2 way, double seconds) {
    GameManager& game = *GameManager::Instance();
    Vector3 at = camera_->screenToWorld({from.x, from.y, 0});
    at.z = game.transform()->position().z;
    Gunner* gunner = game.BulletMan().getNearGunner(at);
    if (!gunner) return;
    const float length = way.length(), power = std::max(float(0.25 - seconds) / 0.1f, 0.1f) + length / 100;
    const bool isStrong = power >= 5;
    auto* source = Defense::Instance()->assetData->getResource(isStrong ? "shot_0002" : "shot_0001");
    auto* shot = source ? engine::instantiate(source, transform())->get<Shot>() : nullptr;
    if (!shot) return;
    shot->transform()->setPosition(gunner->transform()->position());
    shot->setup(game.createObjectId(), isStrong, way * (std::floor(power * 60) / length), camera_);
    gunner->shot();
    Defense::playSE(Defense::Instance()->assetData->seList.playerShot);
}

}

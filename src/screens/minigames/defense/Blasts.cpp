#include "screens/minigames/defense/Blasts.h"
#include "engine/Stream.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Renderer.h"
#include "engine/physics/SphereCollider.h"
#include "screens/minigames/defense/Defense.h"
#include "screens/minigames/defense/GameManager.h"
#include <cmath>

COMPONENT(Defense::BlastInfo)
COMPONENT(Defense::BlastWind)
COMPONENT(Defense::BlastWindManager)

namespace Defense {

using engine::Vector2;

BlastInfo* BlastInfo::of(const engine::Collider& collider) {
    const engine::Transform* at = collider.transform();
    return (at->parent() ? at->parent() : at)->object()->getInChildren<BlastInfo>(true);
}

// --- a wind

void BlastWind::fields(engine::Fields& f) {
    f("maxTime", maxTime);
    f("deadTime", deadTime);
    f("color", color);
}

// It begins as nothing, or it would hit at its full size what it never reaches.
void BlastWind::setup(bool flipX, bool flipY) {
    if (auto* picture = object()->getInChildren<engine::SpriteRenderer>(true)) {
        picture->flipX = flipX;
        picture->flipY = flipY;
        picture->setColour(color);
    }
    collider_ = object()->getInChildren<engine::SphereCollider>(true);
    if (!collider_) return;
    maxRadius_ = collider_->radius();
    collider_->setRadius(0);
}

void BlastWind::eachUpdate() {
    if (animEndTime_ < 0) { // to the end of the round in which its time is over
        animEndTime_ = deadTime;
        auto* animator = object()->getInChildren<engine::Animator>(true);
        const engine::StateInfo now = animator ? animator->current() : engine::StateInfo();
        if (now.length > 0)
            animEndTime_ =
                std::ceil(deadTime / float(now.length)) * float(now.length) - float(now.time) * float(now.length);
    }
    aliveTime_ += Defense::DeltaTime();
    if (collider_) collider_->setRadius(maxRadius_ * (maxTime > 0 ? std::min(1.f, aliveTime_ / maxTime) : 1));
    if (aliveTime_ >= animEndTime_) engine::destroy(object());
}

// --- all of them

BlastWind* BlastWindManager::create(Vector2 position, int step, ObjectId group, const BlastSequence::BlastDisp& look) {
    const std::string kind = step < 0 ? "nohit" : step < 2 ? "001" : "002";
    auto* source = Defense::Instance()->assetData->getResource((look.isBig ? "blast_wind_big_" : "blast_wind_") + kind);
    if (!source) return nullptr;
    engine::Object* made = engine::instantiate(source, transform());
    made->transform()->setLocalPosition({position.x, position.y, 0});
    made->setLayerOfBranch(engine::Layers::named("PlayerBullet"));
    if (auto* info = made->getInChildren<BlastInfo>(true))
        info->setup(step, GameManager::Instance()->createObjectId(), group);
    auto* wind = made->get<BlastWind>();
    if (wind) wind->setup(look.filpX, look.filpY);
    return wind;
}

// By the clock of the device: a fast game doesn't hurry its bursts.
void BlastWindManager::createSequense(Vector2 position, int step, ObjectId group, const BlastSequence* sequence) {
    if (!sequence) return;
    for (const BlastSequence::Item& item : sequence->items)
        engine::timer(item.time).bindTo(*GameManager::Instance()).subscribe([=, this, infos = item.infos](int64_t) {
            for (const auto& look : infos) create(position + look.position, step, group, look);
        });
}
void BlastWindManager::clear() {
    for (engine::Transform* wind : std::vector(transform()->children())) engine::destroy(wind->object());
}
int BlastWindManager::BlastCount() const { return int(transform()->children().size()); }

}

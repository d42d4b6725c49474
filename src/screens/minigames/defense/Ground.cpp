#include "screens/minigames/defense/Ground.h"
#include "engine/Stream.h"
#include "engine/drawing/Renderer.h"
#include "engine/physics/BoxCollider.h"
#include "screens/minigames/defense/Defense.h"
#include "screens/minigames/defense/GameManager.h"
#include <algorithm>

COMPONENT(Defense::Finger)
COMPONENT(Defense::Gunner)
COMPONENT(Defense::City)
COMPONENT(Defense::BulletManager)

namespace Defense {

using engine::Colour, engine::Vector2, engine::Vector3;

static constexpr Colour White{1, 1, 1, 1}, Gray{0.35f, 0.35f, 0.35f, 1};

static void renew(BlastInfo* info, int step) {
    if (!info) return;
    const ObjectId id = GameManager::Instance()->createObjectId();
    info->setup(step, id, id);
}

// --- the finger

void Finger::fields(engine::Fields& f) {
    f("startPos_", startPos_);
    f("lastPos_", lastPos_);
    f("moveTime_", moveTime_);
    f("eraseTime_", eraseTime_);
    f("curve_", curve_);
}
void Finger::init() {
    nowTime_ = 0;
    render_ = get<engine::Renderer>();
    if (render_) render_->setEnabled(true);
}
void Finger::eachUpdate() {
    const bool isMoving = nowTime_ <= moveTime_;
    const float share = isMoving && moveTime_ > 0 ? curve_.evaluate(nowTime_ / moveTime_) : 0;
    transform()->setLocalPosition(startPos_ + (lastPos_ - startPos_) * share);
    if (render_) render_->setEnabled(isMoving);
    nowTime_ += Defense::DeltaTime();
    if (nowTime_ >= moveTime_ + eraseTime_) nowTime_ = 0;
}

// --- a gunner

void Gunner::fields(engine::Fields& f) {
    f("ammoMax_", ammoMax_);
    f("gainAmmoTime_", gainAmmoTime_);
    f("renderer_", renderer_);
    f("collider_", collider_);
    f("ammoX_", ammoX_);
    f("ammoPosY_", ammoPosY_);
    f("gaugePosY_", gaugePosY_);
    f("gaugeScale_", gaugeScale_);
    f("finger_", finger_);
    f("allow_", allow_);
    f("allowAliveTime_", allowAliveTime_);
}

void Gunner::started() {
    const AssetData& assets = *Defense::Instance()->assetData;
    if (auto* source = assets.getResource("ammo"))
        for (int i = 0; i < ammoMax_; ++i) {
            engine::Object* made = engine::instantiate(source, transform()->parent());
            made->transform()->setLocalPosition({(float(i) - float(ammoMax_ - 1) / 2) * ammoX_, ammoPosY_, 0});
            ammoGauge_.emplace_back(made->get<engine::SpriteRenderer>());
            changeGaugeState(i, i < ammo_);
        }
    if (auto* source = assets.getResource("gauge")) {
        gainGauge_ = engine::instantiate(source, transform()->parent())->transform();
        gainGauge_->setLocalScale(gaugeScale_);
    }
    if (collider_) collider_->onContactBegins().bindTo(*this).subscribe([this](const engine::Contact&) { Dead(); });
}

void Gunner::setup() {
    Reborn();
    renew(object()->getInChildren<BlastInfo>(true), -1);
    allowTime_ = allowAliveTime_;
    setAllowDispStatus(true);
    if (finger_) finger_->init();
}
void Gunner::Reborn() {
    isBreak = false;
    if (renderer_) renderer_->setColour(White);
    ammo_ = ammoMax_;
    for (int i = 0; i < int(ammoGauge_.size()); ++i) changeGaugeState(i, true);
    if (collider_) collider_->setEnabled(true);
}
void Gunner::Dead() {
    isBreak = true;
    if (renderer_) renderer_->setColour({0, 0, 0, 1});
    if (collider_) collider_->setEnabled(false);
}
bool Gunner::shot() {
    if (ammo_ <= 0) return false;
    changeGaugeState(--ammo_, false);
    return true;
}
void Gunner::changeGaugeState(int index, bool isOn) {
    if (index < int(ammoGauge_.size()) && ammoGauge_[size_t(index)])
        ammoGauge_[size_t(index)]->setColour(isOn ? White : Gray);
}
void Gunner::setAllowDispStatus(bool isShown) {
    if (allow_) allow_->setActive(isShown);
    if (finger_) finger_->object()->setActive(isShown);
}

void Gunner::eachUpdate() {
    const float dt = Defense::DeltaTime();
    if ((allowTime_ -= dt) < 0) setAllowDispStatus(false);
    if (isBreak || !GameManager::Instance()->isRunning) return;
    elapsedAmmoTime_ = ammo_ < ammoMax_ ? elapsedAmmoTime_ + dt : 0;
    if (elapsedAmmoTime_ >= gainAmmoTime_) {
        elapsedAmmoTime_ -= gainAmmoTime_;
        changeGaugeState(ammo_++, true);
    }
    if (!gainGauge_) return;
    const float width = gaugeScale_.x * (ammo_ < ammoMax_ ? elapsedAmmoTime_ / gainAmmoTime_ : 1);
    gainGauge_->setLocalScale({width, gaugeScale_.y, gaugeScale_.z});
    gainGauge_->setLocalPosition({(width - gaugeScale_.x) / 2, gaugePosY_, 0});
}

// --- a city

void City::fields(engine::Fields& f) {
    f("standup", standup);
    f("bronken", bronken);
    f("sprite_", sprite_);
    f("collider_", collider_);
    f("blast_", blast_);
    f("blastSequence_", blastSequence_);
}
void City::started() {
    if (!sprite_) sprite_ = object()->getInChildren<engine::SpriteRenderer>(true);
    if (!collider_) collider_ = object()->getInChildren<engine::BoxCollider>(true);
    if (collider_) collider_->onContactBegins().bindTo(*this).subscribe([this](const engine::Contact&) { onHit(); });
    setup();
}
void City::setup() {
    Reborn();
    renew(blast_, -1);
}
void City::Reborn() {
    isBreak = false;
    if (sprite_) sprite_->setSprite(standup);
    if (collider_) collider_->setEnabled(true);
}
void City::Dead() {
    isBreak = true;
    if (sprite_) sprite_->setSprite(bronken);
    if (collider_) collider_->setEnabled(false);
}
void City::onHit() {
    if (isBreak) return;
    Dead();
    const Vector3 at = transform()->position() - GameManager::Instance()->transform()->position();
    GameManager::Instance()->BlastMan().createSequense({at.x, at.y}, -2, blast_ ? blast_->objectId : ObjectId(),
                                                       blastSequence_);
    Defense::playSE(Defense::Instance()->assetData->seList.baseBroken);
}

// --- all of them

void BulletManager::fields(engine::Fields& f) {
    f("gunnerList_", gunnerList_);
    f("cityList_", cityList_);
    f("plane_", plane_);
}
void BulletManager::init() {
    for (Gunner* gunner : gunnerList_) gunner->setup();
    for (City* city : cityList_) city->setup();
    renew(plane_, -1);
}
Gunner* BulletManager::getNearGunner(Vector3 position) const {
    const auto nearest = std::ranges::min_element(gunnerList_, {}, [position](const auto& gunner) {
        return (gunner->transform()->position() - position).lengthSquared();
    });
    const bool canFire = nearest != gunnerList_.end() && !(*nearest)->isBreak && (*nearest)->getAmmoCount() > 0;
    return canFire ? nearest->get() : nullptr;
}
int BulletManager::getGunnerCount() const {
    return int(std::ranges::count_if(gunnerList_, [](const auto& gunner) { return !gunner->isBreak; }));
}
int BulletManager::geCitiesCount() const {
    return int(std::ranges::count_if(cityList_, [](const auto& city) { return !city->isBreak; }));
}
void BulletManager::AllGunnerReborn() {
    for (Gunner* gunner : gunnerList_) gunner->Reborn();
}
void BulletManager::AllCityReborn() {
    for (City* city : cityList_) city->Reborn();
}

}

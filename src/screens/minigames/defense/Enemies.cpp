#include "screens/minigames/defense/Enemies.h"
#include "core/Diagnostics.h"
#include "engine/Stream.h"
#include "engine/drawing/Renderer.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/SphereCollider.h"
#include "screens/minigames/defense/Defense.h"
#include "screens/minigames/defense/GameManager.h"
#include "screens/minigames/defense/View.h"
#include <cmath>

COMPONENT(Defense::Enemy)
COMPONENT(Defense::EnemySpawner)

namespace Defense {

using engine::Vector2, engine::Vector3;

static GameManager& game() { return *GameManager::Instance(); }
static const AssetData& assets() { return *Defense::Instance()->assetData; }
static Vector2 placeOf(const engine::Component& it) {
    const Vector3 at = it.transform()->localPosition();
    return {at.x, at.y};
}
static void moveTo(engine::Component& it, Vector2 at) { it.transform()->setLocalPosition({at.x, at.y, 0}); }

// --- an enemy

void Enemy::setup(ObjectId id, int splits, Vector2 direction, const Enemy*, int wave, float speed) {
    objectId = id;
    hp_ = std::max(1.f, data.hp); // with none it would stay where it is for ever
    direction_ = direction;
    spawnRestCount_ = splits;
    setupOption(speed);
    moveSpeed_ = speed;
    wave_ = wave;
    renderer_ = object()->getInChildren<engine::Renderer>(true);
    startPos_ = placeOf(*this);
    downStartTime_ = game().Random().range(20.f, 40.f) / speed;
    if (auto* collider = object()->getInChildren<engine::Collider>(true))
        collider->onContactBegins().bindTo(*this).subscribe([this](const engine::Contact& contact) { onHit(contact); });
}
void Enemy::setupOption(float speed) {
    speed_ = speed;
    spawnStartTime_ = game().Random().range(50.f, 100.f) / speed;
    spawnInterval_ = game().Random().range(10.f, 50.f) / speed;
}

Vector2 Enemy::getVisibleSize() const {
    const auto* collider = object()->getInChildren<engine::Collider>(true);
    if (!collider) return {};
    const Vector3 scale = collider->transform()->localScale();
    if (const auto* ball = dynamic_cast<const engine::SphereCollider*>(collider))
        return Vector2(scale.x, scale.y) * (2 * ball->radius());
    if (const auto* box = dynamic_cast<const engine::BoxCollider*>(collider))
        return {box->size().x * scale.x, box->size().y * scale.y};
    return {};
}

void Enemy::eachUpdate() {
    const float dt = Defense::DeltaTime();
    time_ += dt;
    paint();
    if (damageTime_ > 0) damageTime_ -= dt;
    if (hp_ <= 0) return;
    move(dt);
    split(dt);
}

void Enemy::paint() {
    engine::Colour colour = Defense::Instance()->nowBaseColor();
    if (data.enemyId.starts_with("ene_001_") && spawnRestCount_ >= 1) colour = {1, 0.92f, 0.016f, 1};
    if (damageTime_ > 0) colour = engine::lerp(colour, assets().enemyDamageColor, assets().enemyDamageColorRatio);
    if (auto* sprite = dynamic_cast<engine::SpriteRenderer*>(renderer_.get())) sprite->setColour(colour);
}

// --- how it moves

void Enemy::move(float dt) {
    if (data.curveData) return curve(dt);
    if (data.type == EnemyType::UFO) return fly(dt);
    if (data.type == EnemyType::Boss) return sway(dt);
    fall(dt);
}
void Enemy::leaveBelow() {
    if (placeOf(*this).y <= game().ScreenRect().y) engine::destroy(object());
}
// Straight on, and later straight down, unless it is one that keeps its way.
void Enemy::fall(float dt) {
    moveTo(*this, placeOf(*this) + direction_ * (speed_ * (1 + 0.15f * float(wave_)) * dt));
    if (data.type != EnemyType::Straight && time_ >= downStartTime_) direction_ = {0, -1};
    leaveBelow();
}
void Enemy::fly(float) { // to the other side
    const float way = std::abs(startPos_.x) * 2,
                share = way > 0 ? (time_ - Defense::DeltaTime()) * moveSpeed_ / way : 1;
    moveTo(*this, {startPos_.x * (1 - 2 * engine::clamp01(share)), startPos_.y});
    if (share >= 1) engine::destroy(object());
}
void Enemy::sway(float dt) {
    Vector2 at = placeOf(*this) + direction_ * (speed_ * dt);
    at.x += (std::sin(time_) - std::sin(time_ - dt)) * 20;
    moveTo(*this, at);
    leaveBelow();
}
void Enemy::curve(float dt) {
    const EnemyCurveData& way = *data.curveData;
    const float t = (time_ - dt) * way.timeScale * speed_;
    const bool isMirrored = way.invertX != (way.invertXIfRightPosition && startPos_.x > 0);
    moveTo(*this, startPos_ + Vector2(way.curveX.evaluate(t) * (isMirrored ? -1.f : 1.f),
                                      way.curveY.evaluate(t) * (way.invertY ? -1.f : 1.f)));
    if (t >= way.duration) engine::destroy(object());
}

void Enemy::split(float dt) {
    if (spawnRestCount_ > 0 && spentTime_ >= spawnStartTime_) {
        if (spawnIntervalTime_ <= 0) {
            const Vector2 side{float(2 * game().Random().range(0, 1) - 1), 0};
            spawnIntervalTime_ += spawnInterval_;
            if (Enemy* child = game().EnemySpawn().createEnemy(data.enemyId, placeOf(*this), side, this, wave_, 0))
                child->setupOption(speed_);
            --spawnRestCount_;
        }
        spawnIntervalTime_ -= dt;
    }
    spentTime_ += dt;
}

// --- how it ends

void Enemy::onHit(const engine::Contact& contact) {
    if (!contact.other || hp_ <= 0) return;
    const BlastInfo* info = BlastInfo::of(*contact.other);
    if (info) {
        if (!hitIdList_.insert(info->groupId).second) return;
        if (info->combo < 0) hp_ = 1;
    }
    --hp_;
    damageTime_ = assets().enemyDamageTime;
    if (hp_ <= 0) return die(info ? info->combo + 1 : 0);
    const Vector3 way = contact.position - transform()->position();
    game().EffectMan().createEffect(data.hitEffect, contact.position,
                                    {0, 0, std::atan2(way.y, way.x) * 57.29578f + 90});
    Defense::playSE(assets().seList.hitShot);
}

void Enemy::die(int step) {
    Defense::playSE(assets().seList.blast);
    game().BlastMan().createSequense(placeOf(*this), step, objectId, data.blastSequence);
    if (step >= 0) {
        game().addScore(step * data.score);
        game().GameUi().createCombo(transform()->position(), step, step * data.score);
    }
    game().EffectMan().createEffect(data.destroyEffect, transform()->position(), {});
    if (auto* line = object()->getInChildren<MissileLineRenderer>(true)) line->setEnabled(false);
    engine::timer(data.debris).bindTo(*this).subscribe([this](int64_t) { engine::destroy(object()); });
}

// --- the spawner

void EnemySpawner::init(StageData* stage) {
    stageData_ = stage;
    waveIndex_ = -1;
    isRunning_ = false;
    lineIndex_ = 0;
    clear();
}
void EnemySpawner::clear() {
    for (engine::Transform* enemy : std::vector(transform()->children())) engine::destroy(enemy->object());
}
int EnemySpawner::EnemyCount() const { return int(transform()->children().size()); }

bool EnemySpawner::requestStart() {
    if (isRunning_) return false;
    waveIndex_ = std::min(waveIndex_ + 1, WaveMax());
    if (waveIndex_ == WaveMax()) return true;
    lineIndex_ = 0;
    waveTime_ = 0;
    isRunning_ = true;
    clear();
    return true;
}

void EnemySpawner::eachUpdate() {
    if (game().isGameOver || game().isFastLoop || !game().isRunning) isRunning_ = false;
    if (!isRunning_ || !stageData_) return;
    waveTime_ += Defense::DeltaTime();
    const WaveData* wave = stageData_->waveList_[size_t(waveIndex_)];
    const size_t count = wave ? wave->lineData_.size() : 0;
    for (; lineIndex_ < count && wave->lineData_[lineIndex_].startAt <= waveTime_; ++lineIndex_)
        spawn(wave->lineData_[lineIndex_]);
    if (lineIndex_ >= count) isRunning_ = false;
}

// A line that can send nobody is told and passed.
void EnemySpawner::spawn(const WaveData::Line& line) {
    if (line.enemyType < 0) return;
    const bool isOne = line.enemyType < int(stageData_->enemyList_.size());
    const std::string id = isOne ? stageData_->enemyList_[size_t(line.enemyType)] : "";
    if (id.empty()) return Diagnostics::Error::stop("no enemy has the number " + std::to_string(line.enemyType));
    const engine::Object* source = assets().getResource(id);
    const Enemy* model = source ? source->get<Enemy>() : nullptr;
    if (!model) return;
    Defense::playSE(assets().seList.missileAppear);
    const Vector2 size = model->getVisibleSize();
    const engine::Rect screen = game().ScreenRect(), around = game().EnemyRect();
    PMath::Xorshift& random = game().Random();
    Vector2 at;
    if (model->data.type == EnemyType::UFO) {
        at.y = random.range(screen.y + assets().spawnUfoMinY, screen.y + assets().spawnUfoMaxY);
        if (line.xpos != -1) at.y = line.xpos;
        at.x = random.range(0, 1) == 1 ? around.max().x + size.x : around.x - size.x;
    } else {
        at.x = line.xpos != -1 ? line.xpos : random.range(-0.3f * screen.width, 0.3f * screen.width);
        at.y = around.max().y + size.y / 2;
    }
    Enemy* enemy = createEnemy(id, at, line.dir, nullptr, 0, model->data.spawnCount);
    if (enemy) enemy->setupOption(line.speed);
}

Enemy* EnemySpawner::createEnemy(const std::string& id, Vector2 position, Vector2 direction, const Enemy* parent,
                                 int wave, int splits) {
    const engine::Object* source = assets().getResource(id);
    auto* enemy = source ? engine::instantiate(source, transform())->get<Enemy>() : nullptr;
    if (!enemy) return nullptr;
    moveTo(*enemy, position);
    if (enemy->data.type != EnemyType::Fall || parent) splits = 0;
    enemy->setup(game().createObjectId(), splits, direction, parent, wave, enemy->data.speed);
    return enemy;
}

}

/*
 * Starts and moves the short-lived things of the shooter: sparks, shots, explosions and items.
 * Each manager's spawn asks spawnCore for a node, gives up quietly on null, and otherwise fills in
 * the fields which that node's update reads. From then on update moves or animates the node and
 * returns whether it lives on. SpawnInfo and DropInfo sit above the managers and turn a single
 * event into a random number of such nodes.
 */
#include "screens/minigames/shooting/Pools.h"
#include "engine/Random.h"
#include "math/Statics.h"
#include "screens/minigames/shooting/GameManager.h"
#include "screens/minigames/shooting/Shooting.h"
#include <cmath>
#include <numbers>
#include <numeric>

DATA_ASSET(Shooting::FxParticle::ModelInfo)
DATA_ASSET(Shooting::FxParticle::SpawnInfo)
DATA_ASSET(Shooting::Bullet::ModelInfo)
DATA_ASSET(Shooting::Effect::ModelInfo)
DATA_ASSET(Shooting::Item::ModelInfo)
COMPONENT(Shooting::FxParticle::Manager)
COMPONENT(Shooting::Bullet::Manager)
COMPONENT(Shooting::Effect::Manager)
COMPONENT(Shooting::Item::Manager)

namespace Shooting {

using engine::Random, engine::Vector2;
using ParticleBase::ElemNode;
using PMath::Statics;

const Vector2 culSize{6, 10};
constexpr float Pi = std::numbers::pi_v<float>;

// The radius is drawn by its square, because area grows with the square; a plain draw would crowd
// the middle. From 0 to 2 the square lies between 0 and 4, so half of the spots fall beyond 1.41.
static Vector2 onRing(float rMin, float rMax, float angle) { // every spot of it alike
    const float r = std::sqrt(Random::range(rMin * rMin, rMax * rMax));
    return {std::cos(angle) * r, std::sin(angle) * r};
}

// --- sparks

namespace FxParticle {

void ModelInfo::fields(engine::Fields& f) {
    ParticleBase::ModelInfo::fields(f);
    f("sprite_", sprite_);
    f("vHL_", vHL_);
    f("lifeTimeMin_", lifeTimeMin_);
    f("lifeTimeMax_", lifeTimeMax_);
}
void SpawnInfo::fields(engine::Fields& f) {
    f("ptcList_", ptcList_);
    f("ptcWeight_", ptcWeight_);
    f("amountMin_", amountMin_);
    f("amountMax_", amountMax_);
    f("rMin_", rMin_);
    f("rMax_", rMax_);
    f("v0Rate_", v0Rate_);
}

// A number below the sum of the weights is counted down by one weight after another until it falls
// under zero. With weights 3 and 1, a draw of 0 to 2 gives the first kind and 3 the second. Null
// means that no listed kind was hit, and spawn then leaves out that spark.
ModelInfo* SpawnInfo::draw() const {
    int left = Random::range(0, std::accumulate(ptcWeight_.begin(), ptcWeight_.end(), 0));
    for (size_t i = 0; i < ptcList_.size() && i < ptcWeight_.size(); ++i)
        if ((left -= ptcWeight_[i]) < 0) return ptcList_[i];
    return nullptr;
}
void SpawnInfo::spawn(Manager& manager, Vector2 pos, float angMin, float angMax) const {
    for (int n = Random::range(amountMin_, amountMax_); n > 0; --n) {
        // The offset serves twice, as the place and, times v0Rate_, as the speed. Sparks thus fly
        // straight outwards, the outer ones faster: 0.5 away at a rate of 4 makes 2 units a
        // second.
        const Vector2 offset = onRing(rMin_, rMax_, Random::range(angMin, angMax));
        if (ModelInfo* kind = draw()) manager.spawn(*kind, pos + offset, offset * v0Rate_);
    }
}
void SpawnInfo::spawn(Manager& manager, Vector2 pos, Vector2 dir, float angR) const {
    // Only the direction of dir counts, not its length. A zero vector gives the angle 0, which is
    // to the right.
    const float centre = std::atan2(dir.y, dir.x);
    spawn(manager, pos, centre - angR, centre + angR);
}

struct Spark : ElemNode {
    using ElemNode::ElemNode;
    ModelInfo* info = nullptr;
    Vector2 v;
    float lifeTEnd_ = 0, lifeTCnt_ = 0;

    bool update(float dt) override {
        pos = pos + v * dt;
        v = v * Statics::calcRateByHalfLife(info->vHL_, dt);
        lifeTCnt_ += dt;
        // A spark ends by age or by leaving the box, whichever comes first.
        return lifeTCnt_ < lifeTEnd_ && Manager::isIn(*this, culSize, false);
    }
};

std::unique_ptr<ElemNode> Manager::newElemNode() { return std::make_unique<Spark>(*this); }
void Manager::spawn(ModelInfo& model, Vector2 pos, Vector2 v) {
    auto* spark = static_cast<Spark*>(spawnCore(model));
    if (!spark) return;
    spark->info = &model;
    spark->renderImage = &model.sprite();
    spark->pos = pos;
    spark->v = v;
    // update only ever adds to this count, so it has to start from zero here.
    spark->lifeTCnt_ = 0;
    spark->lifeTEnd_ = Random::range(model.lifeTimeMin_, model.lifeTimeMax_);
}
void Manager::spawn(const SpawnInfo& info, Vector2 pos) { info.spawn(*this, pos, 0, 2 * Pi); }

}

// --- shots

namespace Bullet {

void ModelInfo::fields(engine::Fields& f) {
    ParticleBase::ModelInfo::fields(f);
    f("sprite_", sprite_);
    f("speed_", speed_);
    f("power_", power_);
    f("colFx_", colFx_);
    f("seName", seName);
}

bool ElemNode::update(float dt) {
    pos = pos + v * dt;
    // A shot has no age. As far as its own update goes, only leaving the box ends it.
    return Manager::isIn(*this, culSize, false);
}

void Manager::spawn(ModelInfo& model, Vector2 pos, Vector2 v, const Unit::ControllerBase* parent) {
    auto* bullet = static_cast<ElemNode*>(spawnCore(model));
    if (!bullet) return;
    bullet->info = &model;
    bullet->renderImage = &model.sprite();
    bullet->pos = pos;
    bullet->v = v;
    // The cast gives null for a parent of another type and for no parent at all, so both count as
    // the enemies' side.
    bullet->isPlayers = dynamic_cast<const Unit::ControllerPlayer*>(parent);
    if (!model.seName.empty()) ::Shooting::Shooting::playSE(model.seName);
}

}

// --- explosions

namespace Effect {

void ModelInfo::fields(engine::Fields& f) {
    ParticleBase::ModelInfo::fields(f);
    f("sprite_", sprite_);
    f("animSpd", animSpd);
    f("seName", seName);
}

namespace {
struct Blast : ElemNode {
    using ElemNode::ElemNode;
    ModelInfo* info = nullptr;
    float t_ = 0;

    bool update(float dt) override {
        t_ += dt;
        // Time times speed, rounded down, picks the picture. Four pictures at 10 a second show 0
        // to 3 and end the blast at 0.4 seconds; an empty list ends it at the first update.
        const size_t frame = size_t(t_ * info->animSpd);
        if (frame >= info->sprite().size()) return false;
        renderImage = &info->sprite()[frame];
        return true;
    }
};
}

std::unique_ptr<ElemNode> Manager::newElemNode() { return std::make_unique<Blast>(*this); }
void Manager::spawn(ModelInfo& model, Vector2 pos) {
    auto* blast = static_cast<Blast*>(spawnCore(model));
    if (!blast) return;
    blast->info = &model;
    blast->renderImage = model.sprite().empty() ? nullptr : model.sprite().data();
    blast->t_ = 0;
    blast->pos = pos;
    if (!model.seName.empty()) ::Shooting::Shooting::playSE(model.seName);
}

}

// --- items

namespace Item {

void ModelInfo::fields(engine::Fields& f) {
    ParticleBase::ModelInfo::fields(f);
    f("score", score);
    f("seName", seName);
    f("sprite_", sprite_);
    f("mode_", mode_);
    f("vHL_", vHL_);
    f("attractR_", attractR_);
    f("attractA_", attractA_);
    f("pickFx_", pickFx_);
}
void DropInfo::Element::fields(engine::Fields& f) {
    f("item", item);
    f("dropRate", dropRate);
    f("minAmount", minAmount);
    f("maxAmount", maxAmount);
}
void DropInfo::fields(engine::Fields& f) {
    f("elemList_", elemList_);
    f("r_", r_);
    f("v0Rate_", v0Rate_);
}

void DropInfo::spawn(Manager& manager, Vector2 pos) const {
    for (const Element& element : elemList_) {
        // Each element rolls for itself, so one drop can hold several kinds or nothing.
        if (!element.item || Random::value() > element.dropRate) continue;
        // The added 1 makes maxAmount reachable, unlike amountMax_ of the sparks. The defaults 0
        // and 1 give no item or one.
        for (int n = Random::range(element.minAmount, element.maxAmount + 1); n > 0; --n) {
            const Vector2 offset = onRing(0, r_, Random::range(0.f, 2 * Pi));
            manager.spawn(*element.item, pos + offset, offset * v0Rate_);
        }
    }
}

// The player draws it on: not at all at the edge of its reach, and the more the nearer it is.
static Vector2 pull(const ModelInfo& info, Vector2 way, float dt) {
    const float s = way.lengthSquared(), reach = info.AttractR() * info.AttractR();
    // Besides cutting off at the reach, this keeps s = 0 out of the divisions below.
    if (s >= reach || s <= 0) return {};
    // Multiplied out, the gain in speed is 6 * AttractA * (1/distance - 1/reach) a second. With
    // both values at 3 that is 12 at distance 1, 3 at distance 2 and nothing at 3.
    return way * (info.AttractA() * (1 / s - 1 / std::sqrt(s * reach)) * 6 * dt);
}

bool ElemNode::update(float dt) {
    static constexpr Vector2 scroll{0, -1};
    const auto* player = GameManager::Instance()->Player();
    if (player && !player->IsWaiting()) v = v + pull(*info, player->Pos() - pos, dt);
    // The scroll is added to the move but not to v, so the drift down the screen stays while the
    // item's own speed fades.
    pos = pos + (scroll + v) * Statics::calcRateIntegralByHalfLife(info->VHalfLife(), dt);
    v = v * Statics::calcRateByHalfLife(info->VHalfLife(), dt);
    return Manager::isIn(*this, culSize, true);
}

void Manager::spawn(ModelInfo& model, Vector2 pos, Vector2 v) {
    auto* item = static_cast<ElemNode*>(spawnCore(model));
    if (!item) return;
    item->info = &model;
    item->renderImage = &model.sprite();
    item->pos = pos;
    item->v = v;
}

}
}

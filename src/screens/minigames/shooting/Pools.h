/*
 * Declares the four kinds of short-lived sprites and the data they are made from. In each
 * namespace a ModelInfo describes one kind, and a Manager makes nodes of its own type and starts
 * them through spawn. Models turn their sprites into drawable data in prepare, and nodes then
 * point at that data instead of copying it. SpawnInfo and DropInfo choose kinds and amounts and
 * feed the managers, while shots and items can name a SpawnInfo for sparks of their own.
 */
#pragma once
#include "screens/minigames/shooting/Sprites.h"

namespace Shooting::Unit {
// Pointers are enough here. The dynamic_cast in Bullet::Manager::spawn needs the whole type, which
// the .cpp brings in.
class ControllerBase;
}

namespace Shooting {

// Explosions don't test against it, as they end with their last picture.
extern const engine::Vector2 culSize; // half of the box in which shots, sparks and items live

// --- sparks

namespace FxParticle {

class ModelInfo : public ParticleBase::ModelInfo {
public:
    float vHL_ = 0.1f; // seconds in which it loses half its speed
    // Each spark draws its own lifetime between these two, in seconds.
    float lifeTimeMin_ = 1, lifeTimeMax_ = 1;
    // Must return a reference: a spawned node keeps the address of this data as its renderImage,
    // so the model has to stay alive while a node shows it.
    const ParticleBase::SpriteData& sprite() const { return data_; }
    void fields(engine::Fields& f) override;

private:
    // Has to run before the first spawn, and again after a change of sprite_, or nodes show the
    // old data.
    void prepare() override { data_ = dataOf(sprite_); }
    engine::Ref<engine::Sprite> sprite_;
    ParticleBase::SpriteData data_;
};

class Manager;

// Some of several kinds, in a ring around a point.
class SpawnInfo : public engine::DataAsset {
public:
    // Radians, from the right to the left.
    void spawn(Manager& manager, engine::Vector2 pos, float angMin, float angMax) const;
    void spawn(Manager& manager, engine::Vector2 pos, engine::Vector2 dir, float angR) const; // so far to either side
    void fields(engine::Fields& f) override;

private:
    ModelInfo* draw() const;

    std::vector<engine::Ref<ModelInfo>> ptcList_;
    // Runs parallel to ptcList_: weight i belongs to kind i. A kind without a weight is never
    // drawn.
    std::vector<int> ptcWeight_;
    // 2 and 5 thus give two to four sparks.
    int amountMin_ = 0, amountMax_ = 0; // the latter excluded
    // v0Rate_ is speed per unit of distance from the centre, so sparks that start right on the
    // point stand still.
    float rMin_ = 0, rMax_ = 0, v0Rate_ = 0;
};

class Manager : public ParticleBase::Manager {
public:
    void spawn(ModelInfo& model, engine::Vector2 pos, engine::Vector2 v);
    void spawn(const SpawnInfo& info, engine::Vector2 pos);

private:
    std::unique_ptr<ParticleBase::ElemNode> newElemNode() override;
    friend struct Spark;
};

}

// --- shots

namespace Bullet {

class ModelInfo : public ParticleBase::ModelInfo {
public:
    float Speed() const { return speed_; }
    float Power() const { return power_; }
    const FxParticle::SpawnInfo* ColFx() const { return colFx_; }
    std::string seName;
    const ParticleBase::SpriteData& sprite() const { return data_; }
    void fields(engine::Fields& f) override;

private:
    void prepare() override { data_ = dataOf(sprite_); }
    engine::Ref<engine::Sprite> sprite_;
    ParticleBase::SpriteData data_;
    float speed_ = 10, power_ = 1;
    engine::Ref<FxParticle::SpawnInfo> colFx_;
};

class ElemNode : public ParticleBase::ElemNode {
public:
    using ParticleBase::ElemNode::ElemNode;
    ModelInfo* info = nullptr;
    bool isPlayers = false; // it hurts enemies, else the player
    engine::Vector2 v;

    // The cast holds because newElemNode of this Manager makes nothing but this type.
    ElemNode* next() const { return static_cast<ElemNode*>(ParticleBase::ElemNode::next()); }
    bool update(float dt) override;
};

class Manager : public ParticleBase::Manager {
public:
    // The parent only decides whose shot it is and isn't kept, so it may be gone before the shot
    // is.
    void spawn(ModelInfo& model, engine::Vector2 pos, engine::Vector2 v, const Unit::ControllerBase* parent);
    ElemNode* ActiveNodes() const { return ParticleBase::Manager::ActiveNodes<ElemNode>(); }

private:
    std::unique_ptr<ParticleBase::ElemNode> newElemNode() override { return std::make_unique<ElemNode>(*this); }
    friend class ElemNode;
};

}

// --- explosions

namespace Effect {

class ModelInfo : public ParticleBase::ModelInfo {
public:
    float animSpd = 10; // pictures a second
    std::string seName;
    // Blasts point at single elements of this list, so it mustn't be rebuilt while one is on the
    // screen.
    const ParticleBase::Frames& sprite() const { return data_; }
    void fields(engine::Fields& f) override;

private:
    void prepare() override { data_ = framesOf(sprite_); }
    std::vector<engine::Ref<engine::Sprite>> sprite_;
    ParticleBase::Frames data_;
};

class Manager : public ParticleBase::Manager {
public:
    void spawn(ModelInfo& model, engine::Vector2 pos);

private:
    std::unique_ptr<ParticleBase::ElemNode> newElemNode() override;
};

}

// --- what enemies leave behind

namespace Item {

class ModelInfo : public ParticleBase::ModelInfo {
public:
    enum class ModeType { Score, PowUp, SpdUp };

    uint32_t score = 100;
    std::string seName;
    ModeType Mode() const { return mode_; }
    float VHalfLife() const { return vHL_; }
    float AttractR() const { return attractR_; }
    float AttractA() const { return attractA_; }
    const FxParticle::SpawnInfo* PickFx() const { return pickFx_; }
    const ParticleBase::SpriteData& sprite() const { return data_; }
    void fields(engine::Fields& f) override;

private:
    void prepare() override { data_ = dataOf(sprite_); }
    engine::Ref<engine::Sprite> sprite_;
    ParticleBase::SpriteData data_;
    ModeType mode_ = ModeType::Score;
    float vHL_ = 0.1f, attractR_ = 3, attractA_ = 3; // the player draws it on from so far, so strongly
    engine::Ref<FxParticle::SpawnInfo> pickFx_;
};
// These numbers follow the order of the enum, so a new mode has to be added in both places.
ENUM_NAMES(ModelInfo::ModeType, {"Score", 0}, {"PowUp", 1}, {"SpdUp", 2})

class ElemNode : public ParticleBase::ElemNode {
public:
    using ParticleBase::ElemNode::ElemNode;
    // Read at every update for the half-life and the pull, so it must be set before the first one
    // and stay valid.
    ModelInfo* info = nullptr;
    engine::Vector2 v;

    ElemNode* next() const { return static_cast<ElemNode*>(ParticleBase::ElemNode::next()); }
    bool update(float dt) override;
};

class Manager;

struct DropInfo {
    struct Element {
        engine::Ref<ModelInfo> item;
        // Compared with a fresh random value at each drop; a greater value skips the element.
        float dropRate = 1;
        int minAmount = 0, maxAmount = 1;
        void fields(engine::Fields& f);
    };
    std::vector<Element> elemList_;
    // Items start anywhere within r_ of the spot, and v0Rate_ times that offset is their first
    // speed.
    float r_ = 0, v0Rate_ = 0;

    void spawn(Manager& manager, engine::Vector2 pos) const;
    void fields(engine::Fields& f);
};

class Manager : public ParticleBase::Manager {
public:
    void spawn(ModelInfo& model, engine::Vector2 pos, engine::Vector2 v);
    ElemNode* ActiveNodes() const { return ParticleBase::Manager::ActiveNodes<ElemNode>(); }

private:
    std::unique_ptr<ParticleBase::ElemNode> newElemNode() override { return std::make_unique<ElemNode>(*this); }
    friend class ElemNode;
};

}
}

#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Texture.h"
#include "engine/files/DataAsset.h"
#include <array>

namespace engine {
class Material;
class Mesh;
}

// Everything that flies is a picture out of one sheet: a pool draws all of its own at once, and never allocates while
// the game runs.
namespace Shooting::ParticleBase {

// A picture as a pool draws it.
struct SpriteData {
    std::array<engine::Vector2, 4> vertAry, uvAry; // lower left, lower right, upper left, upper right
};
using Frames = std::vector<SpriteData>;

class ModelInfo : public engine::DataAsset {
public:
    float colRadius = 0.25f;

    bool trySetup(); // makes its pictures, the first time
    void fields(engine::Fields& f) override;

protected:
    virtual void prepare() = 0;
    SpriteData dataOf(const engine::Ref<engine::Sprite>& sprite) const;
    Frames framesOf(const std::vector<engine::Ref<engine::Sprite>>& sprites) const;

private:
    float spScale_ = 0.06f;
    bool isInit_ = false;
};

class Manager;

class ElemNode {
public:
    explicit ElemNode(Manager& pool);
    virtual ~ElemNode() = default;

    engine::Vector2 pos;
    const SpriteData* renderImage = nullptr;
    bool visible = true;

    ElemNode* next() const { return next_; }
    virtual bool update(float dt) = 0; // false: it is over
    virtual void attachMeFree();

private:
    friend class Manager;
    void attach(ElemNode*& head);
    void removeMe();

    Manager& parent_;
    ElemNode *prev_ = nullptr, *next_ = nullptr;
};

class Manager : public ComponentEx {
public:
    void setup();
    void update(float dt);
    void removeAll();
    template <class T>
    T* ActiveNodes() const {
        return static_cast<T*>(poolAct_);
    }
    void destroyed() override;
    void fields(engine::Fields& f) override;

protected:
    virtual std::unique_ptr<ElemNode> newElemNode() = 0;
    ElemNode* spawnCore(ModelInfo& info); // null: all are in use
    // Whether its picture lies in the box in which things live: all of it, or any of it.
    static bool isIn(const ElemNode& node, engine::Vector2 half, bool isWhole);

private:
    friend class ElemNode;
    void rebuildVert(bool render);

    int maxNum_ = 100;
    engine::Ref<engine::Material> mat_;
    std::vector<std::unique_ptr<ElemNode>> all_;
    ElemNode *poolFree_ = nullptr, *poolAct_ = nullptr;
    engine::Ref<engine::Mesh> mesh_;
    std::vector<engine::Vector3> posAry_;
    std::vector<engine::Vector2> uvAry_;
};

}

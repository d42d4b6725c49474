#pragma once
#include "engine/Component.h"
#include "engine/Transform.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"

namespace engine {

class Camera;
class Sprite;

// Base of what cameras draw.
class Renderer : public Component {
public:
    static constexpr bool Scripted = false;

    // Shared materials are compared by identity and replaced whole; empty slots draw nothing.
    const std::vector<Ref<Material>>& sharedMaterials() const { return materials_; }
    Material* sharedMaterial() const { return materials_.empty() ? nullptr : materials_[0].get(); }
    void setSharedMaterials(std::vector<Ref<Material>> materials);
    void setSharedMaterial(Material* material);
    // Its own: copied once, and the copies stand in the list. They bear " (Instance)" behind their names.
    std::vector<Ref<Material>> materials();
    static std::string nameOfOriginal(const Material& material); // the same for all copies
    Material* material();
    void setMaterial(Material* material) { setSharedMaterial(material); }

    void apply(const PropertyBlock& block) { block_ = block; } // replaces the earlier one whole
    void clearBlock() { block_.clear(); }
    const PropertyBlock& block() const { return block_; }

    virtual Bounds localBounds() const { return {}; }
    virtual Bounds bounds() const; // in the world
    bool isVisible() const;        // a camera has drawn it in the last frame

    int sortingOrder() const { return sortingOrder_; }

    virtual int partCount() const { return 1; }
    virtual void draw(int part, const Material::Space& space, Material& material) = 0;
    virtual void prepare() {} // once a frame, before the first camera that sees it
    virtual bool isShown() const { return true; }
    virtual Matrix4 modelMatrix() const;
    void fields(Fields& f) override;

    static const std::vector<Renderer*>& all(); // templates and inactive ones too

protected:
    Renderer();
    ~Renderer() override;
    std::vector<Ref<Material>> materials_;
    PropertyBlock block_;

private:
    friend class Camera;
    std::vector<Ref<Material>> own_;
    size_t place_ = 0; // in the list of all
    int sortingOrder_ = 0;
    int64_t seenFrame_ = -2, preparedFrame_ = -1;
};

class MeshFilter final : public Component { // final: it is looked up thousands of times a frame
public:
    static constexpr bool Scripted = false;
    Mesh* sharedMesh() const { return mesh_; }
    void setSharedMesh(Mesh* mesh) { mesh_ = mesh; }
    void fields(Fields& f) override;

private:
    Ref<Mesh> mesh_;
};

class MeshRenderer : public Renderer {
public:
    Bounds localBounds() const override;
    int partCount() const override;
    bool isShown() const override;
    void draw(int part, const Material::Space& space, Material& material) override;

private:
    Mesh* mesh() const;
};

class SkinnedMeshRenderer : public Renderer {
public:
    Mesh* sharedMesh() const { return mesh_; }
    void setSharedMesh(Mesh* mesh);
    const std::vector<Ref<Transform>>& bones() const { return bones_; }
    void setBones(std::vector<Ref<Transform>> bones) { bones_ = std::move(bones); }
    Transform* rootBone() const { return rootBone_; }
    void setRootBone(Transform* bone) { rootBone_ = bone; }
    float blendShapeWeight(int index) const; // 0 to 100
    void setBlendShapeWeight(int index, float weight);
    void setLocalBounds(const Bounds& bounds) { bounds_ = bounds, ownBounds_ = true; }
    // The present pose in the renderer's own space: its whole matrix, scale included, leads to the world.
    void bake(Mesh& into) const;

    Bounds localBounds() const override;
    Bounds bounds() const override; // unless set by hand, of the present pose
    int partCount() const override { return mesh_ ? mesh_->partCount() : 0; }
    bool isShown() const override { return mesh_ != nullptr; }
    void prepare() override;
    void draw(int part, const Material::Space& space, Material& material) override;
    Matrix4 modelMatrix() const override;
    void fields(Fields& f) override;

private:
    void pose(Mesh& into, const Matrix4& fromWorld) const;
    void poseNow() const; // once a frame
    Ref<Mesh> mesh_;
    mutable Ref<Mesh> posed_;
    std::vector<Ref<Transform>> bones_;
    Ref<Transform> rootBone_;
    std::vector<float> weights_;
    Bounds bounds_;
    bool ownBounds_ = false;
    mutable uint32_t posedVersion_ = 0;
    mutable int64_t posedFrame_ = -1;
};

class SpriteRenderer : public Renderer {
public:
    void setSprite(Sprite* sprite) { sprite_ = sprite; }
    void setColour(Colour colour) { color_ = colour; }
    bool flipX = false, flipY = false;

    Bounds localBounds() const override;
    bool isShown() const override { return sprite_ != nullptr; }
    void draw(int part, const Material::Space& space, Material& material) override;
    void fields(Fields& f) override;

private:
    Ref<Sprite> sprite_;
    Colour color_{1, 1, 1, 1};
};

}

#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/Math.h"

namespace engine {
class Material;
class Mesh;
class Renderer;
}

namespace Pages::Frame::QuestTop::SubPages::FrontierMap::Ground {

// Collects shapes. Each material gets a part of the mesh, in the order in which they are first used.
class RawMeshBuilder {
public:
    struct Corner {
        engine::Vector3 offset; // from the shape's middle, at size 1
        engine::Vector2 uv;
    };
    void add(engine::Material* material, engine::Vector3 middle, float size, std::span<const Corner> corners,
             std::span<const int> triangles, const engine::Vector2* uv1 = nullptr); // of all its corners, or of none
    void flash(engine::Mesh& mesh, engine::Renderer& renderer);                     // and begins anew

private:
    struct Part {
        engine::Ref<engine::Material> material;
        std::vector<int> triangles;
    };
    Part& partOf(engine::Material* material);

    std::vector<engine::Vector3> places_;
    std::vector<engine::Vector2> uvs_, uvs1_;
    std::vector<Part> parts_; // the first `used_` ones; the others only keep their memory
    size_t used_ = 0, last_ = 0;
};

// A mesh on an object of its own. What is added shows after `flash`, in place of what was there.
class MeshBase : public ComponentEx {
public:
    void flash();
    engine::Renderer* Renderer() const;

protected:
    virtual bool isPoints() const { return false; } // which shaders spread over the screen
    RawMeshBuilder builder_;

private:
    engine::Ref<engine::Mesh> body_;
};

// How a cell looks: plates above each other.
struct VisInfo {
    struct Layer {
        engine::Ref<engine::Material> mat_;
        float posY_ = 0;
        bool isDecal_ = false; // a square in place of a hexagon
        bool isAnim_ = false;
        engine::Curve posYAnim_; // is added then
        float getPosY(float t) const { return isAnim_ ? posYAnim_.evaluate(t) + posY_ : posY_; }
        void fields(engine::Fields& f);
    };
    std::vector<Layer> layers_;
    void fields(engine::Fields& f) { f("layers_", layers_); }
};

class CellMesh : public MeshBase {
public:
    void add(engine::Vector3 middle, float radius, const VisInfo& look);
};

// One picture for each cell, which stands upright whatever the camera does.
class LabelMesh : public MeshBase {
public:
    void add(engine::Vector3 place, engine::Material* material);
    void fields(engine::Fields& f) override;

private:
    bool isPoints() const override { return true; }
    float offsetY_ = 0; // as widgets count, like all that follows
};

// Which buffs act on a cell, side by side.
class StIconMesh : public MeshBase {
public:
    enum class Status { PowUpEne, PowDwnEne, PowUpAct, PowDwnAct, PowUpRwd, PowDwnRwd };
    void add(engine::Vector3 place, std::span<const Status> icons);
    void fields(engine::Fields& f) override;

private:
    bool isPoints() const override { return true; }
    float offsetY_ = 0, marginX_ = 20;
    std::vector<engine::Ref<engine::Material>> statusMatLst_;
};

// Thin lines between points that lie as the cells do. It covers only what is seen and moves along.
class NetMesh : public MeshBase {
public:
    void rebuild(float width); // of a triangle
    void follow(const engine::Transform& eye, float width);
    void fields(engine::Fields& f) override;

private:
    int triNumR_ = 10;
    float lineW_ = 0.015f; // of a triangle's width
    engine::Ref<engine::Material> matLine_, matPlane_;
};

}

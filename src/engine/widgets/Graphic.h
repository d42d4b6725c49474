#pragma once
#include "engine/Subscription.h"
#include "engine/widgets/Canvas.h"

namespace engine {

class Texture;

struct UiVertex {
    Vector3 position;
    Colour32 colour{255, 255, 255, 255};
    Vector2 uv;
};

// What a graphic fills: vertices, and triangles by index. Both sides are seen.
class MeshFill {
public:
    std::vector<UiVertex> vertices;
    std::vector<int> indices;

    void clear() { vertices.clear(), indices.clear(); }
    int add(Vector3 position, Colour32 colour, Vector2 uv = {}) {
        vertices.push_back({position, colour, uv});
        return int(vertices.size()) - 1;
    }
    void triangle(int a, int b, int c) { indices.insert(indices.end(), {a, b, c}); }
    void quad(Rect rect, Rect uv, Colour32 colour);
    void triangles(std::vector<UiVertex>& all) const; // three vertices for each
};

// Shows a mesh on a canvas. Every graphic has one beside it; code may also use it alone, with any mesh and as many
// materials as that has parts.
class CanvasRenderer : public Component {
public:
    static constexpr bool Scripted = false;

    void setMesh(class Mesh* mesh);
    void clear();
    bool isEmpty() const { return triangles_.empty() && !mesh_; }
    int materialCount() const { return int(materials_.size()); }
    void setMaterialCount(int count) { materials_.resize(size_t(count)); }
    void setMaterial(Material* material, int index = 0);
    Material* material(int index = 0) const;
    void setTexture(Texture* texture);
    void setColour(Colour colour) { colour_ = colour; }
    Colour colour() const { return colour_; }
    void setAlpha(float alpha) { colour_.a = alpha; }

    const std::vector<UiVertex>& triangles() const { return triangles_; }

private:
    friend class CanvasPainter;
    std::vector<UiVertex> triangles_;
    Ref<Mesh> mesh_;
    std::vector<Ref<Material>> materials_;
    Ref<Texture> texture_;
    Colour colour_{1, 1, 1, 1};
};

// Base of all that draws on a canvas. Layout, vertices and material are marked apart; what is marked is built once,
// just before drawing. A setter that is given the present value marks nothing.
class Graphic : public Component {
public:
    using Requires = Needs<RectTransform, CanvasRenderer>;

    Graphic();
    ~Graphic() override;

    RectTransform* rectTransform() const;
    Canvas* canvas() const { return Canvas::of(*this); } // the nearest
    CanvasRenderer* canvasRenderer() const;              // null where it was destroyed by hand

    Colour colour() const { return colour_; }
    virtual void setColour(Colour colour);
    void setAlpha(float alpha) { setColour(colour_.withAlpha(alpha)); }
    Material* material() const; // of its slot; without one the default
    bool hasOwnMaterial() const { return material_ != nullptr; }
    virtual void setMaterial(Material* material);
    Material* drawnMaterial() const; // what the material modifiers made of it
    static Material* defaultMaterial();
    virtual Texture* mainTexture() const { return nullptr; } // none = white

    bool takesHits() const { return takesHits_; }
    void setTakesHits(bool on) { takesHits_ = on; }
    // Asked with each point that lies in the rectangle.
    virtual bool isHit(Vector2 screen, const Camera* camera) const;
    bool isMaskable() const { return maskable_; }
    void setMaskable(bool on);

    virtual Vector2 nativeSize() const;
    void setNativeSize();           // joins the anchors first
    Rect pixelAdjustedRect() const; // on a pixel-perfect canvas, snapped

    virtual void markVertices();
    virtual void markMaterial();
    virtual void markLayout();
    void markAll();
    // Called at each mark of the vertices, as long as the subscription lives.
    Subscription onVerticesMarked(std::function<void()> call);

    // Builds what is marked now; drawing does it by itself.
    void rebuild();

    void enabled() override;
    void disabled() override;
    void destroyed() override;
    void parentChanged() override;
    void animationApplied() override;
    void fields(Fields& f) override;

    static int meshesBuilt(); // since the start; for tests

protected:
    virtual void fillMesh(MeshFill& fill); // a rectangle of its colour, unless told otherwise
    virtual void updateGeometry();         // fills, lets the mesh effects change it, and shows it
    virtual void updateMaterial();

private:
    friend class CanvasPainter;
    Colour colour_{1, 1, 1, 1};
    Ref<Material> material_;
    std::vector<std::pair<int, std::function<void()>>> callbacks_;
    int nextCallback_ = 0;
    bool needsBuilding(int glyphs, const CanvasRenderer* renderer) const;

    uint32_t builtLayout_ = 0;
    int builtGlyphs_ = 0;   // generation of the glyph atlas
    int builtRenderer_ = 0; // code may put another one in its place
    bool takesHits_ = true, maskable_ = true;
    bool verticesMarked_ = true, materialMarked_ = true;
};

// Beside a graphic: changes, or only reads, its mesh after it was filled. Three vertices for each triangle.
class MeshEffect : public Component {
public:
    virtual void changeMesh(std::vector<UiVertex>& triangles) = 0;
    Graphic* graphic() const;

    void enabled() override;
    void disabled() override;
    void animationApplied() override;
};

// A component beside a graphic that draws it with another material, asked whenever that is marked.
struct MaterialModifier {
    virtual Material* modifiedMaterial(Material* base) = 0;

protected:
    ~MaterialModifier() = default;
};

}

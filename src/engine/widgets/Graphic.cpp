/*
 * Turns a widget's rectangle into triangles and hands them, with a material and a texture, to the
 * CanvasRenderer beside it. Setters and component events only set marks. rebuild() then compares
 * layout version, renderer id and glyph generation with those of the last build and redoes what
 * differs, the material before the geometry. The geometry runs from fillMesh() through MeshFill,
 * which expands indexed vertices into a flat list, then through the mesh effects in component
 * order, and ends in the renderer.
 */
#include "engine/widgets/Graphic.h"
#include "engine/Object.h"
#include "engine/Report.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/widgets/CanvasPainter.h"
#include "engine/widgets/CanvasPart.h"
#include "engine/widgets/GlyphAtlas.h"
#include <cmath>

namespace engine {

COMPONENT(CanvasRenderer)
COMPONENT(Graphic)

namespace {
int built = 0;
}

// The corners run from top left around to bottom left, with y growing upwards. Indices count from
// the vertices already there, so several quads can share one fill: the second one, with first = 4,
// adds 4, 5, 6, 6, 7, 4.
void MeshFill::quad(Rect rect, Rect uv, Colour32 colour) {
    const int first = int(vertices.size());
    const float right = rect.x + rect.width, top = rect.y + rect.height;
    const float uvRight = uv.x + uv.width, uvTop = uv.y + uv.height;
    const UiVertex corners[] = {{{rect.x, top}, colour, {uv.x, uvTop}},
                                {{right, top}, colour, {uvRight, uvTop}},
                                {{right, rect.y}, colour, {uvRight, uv.y}},
                                {{rect.x, rect.y}, colour, {uv.x, uv.y}}};
    vertices.insert(vertices.end(), std::begin(corners), std::end(corners));
    indices.insert(indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
}

// Undoes the indexing: a quad of 4 vertices and 6 indices becomes 6 vertices. What `all` held is
// overwritten but its memory is reused. Indices must lie within `vertices`, for nothing checks
// them here.
void MeshFill::triangles(std::vector<UiVertex>& all) const {
    all.resize(indices.size());
    for (size_t i = 0; i < all.size(); ++i) all[i] = vertices[size_t(indices[i])];
}

// --- renderer

void CanvasRenderer::setMesh(Mesh* mesh) {
    mesh_ = mesh;
    // Mesh and triangles exclude each other, so a new mesh drops the old triangles. clear() relies
    // on this: with a null mesh both are gone and isEmpty() holds, while materials and texture
    // stay.
    triangles_.clear();
}
void CanvasRenderer::setTexture(Texture* texture) { texture_ = texture; }
void CanvasRenderer::clear() { setMesh(nullptr); }
void CanvasRenderer::setMaterial(Material* material, int index) {
    // The list only grows here. Index 2 on a renderer with one material makes three slots, the
    // middle one without a material.
    if (index >= materialCount()) setMaterialCount(index + 1);
    materials_[size_t(index)] = material;
}
Material* CanvasRenderer::material(int index) const {
    return index >= 0 && index < materialCount() ? materials_[size_t(index)].get() : nullptr;
}

// --- graphic

Graphic::Graphic() = default;
Graphic::~Graphic() = default;

RectTransform* Graphic::rectTransform() const {
    Transform* transform = object()->transform();
    return transform->isRect() ? static_cast<RectTransform*>(transform) : nullptr;
}
CanvasRenderer* Graphic::canvasRenderer() const {
    for (Component* component : object()->components())
        if (canvasPartOf(*component) & IsRenderer) return static_cast<CanvasRenderer*>(component);
    return nullptr;
}
int Graphic::meshesBuilt() { return built; }

void Graphic::setColour(Colour colour) {
    if (colour.r == colour_.r && colour.g == colour_.g && colour.b == colour_.b && colour.a == colour_.a) return;
    colour_ = colour;
    markVertices();
}

Material* Graphic::defaultMaterial() {
    // The Ref lives on the heap and is never deleted, so no destructor touches the material while
    // the program shuts down.
    static auto* material = new Ref<Material>(Material::named("Engine/Widget"));
    return *material;
}

Material* Graphic::material() const { return material_ ? material_.get() : defaultMaterial(); }

void Graphic::setMaterial(Material* material) {
    if (material == material_) return;
    material_ = material;
    markMaterial();
}

// Modifiers form a chain: each gets what the one before it returned, in component order. The cast
// is dynamic because MaterialModifier does not derive from Component. The loop goes by index and
// reads the size anew, so a modifier that changes the component list leaves no dangling iterator.
Material* Graphic::drawnMaterial() const {
    Material* drawn = material();
    for (size_t i = 0; i < object()->components().size(); ++i) {
        Component* component = object()->components()[i];
        if (canvasPartOf(*component) & IsMaterialModifier && component->isEnabled())
            drawn = dynamic_cast<MaterialModifier*>(component)->modifiedMaterial(drawn);
    }
    return drawn;
}

void Graphic::setMaskable(bool on) { maskable_ = on; }

bool Graphic::isHit(Vector2, const Camera*) const { return true; }

Vector2 Graphic::nativeSize() const { return rectTransform()->size(); }

void Graphic::setNativeSize() {
    RectTransform* rect = rectTransform();
    // Read before the anchors move, since the base nativeSize() answers with the present size of
    // the rectangle.
    Vector2 size = nativeSize();
    rect->setAnchors(rect->anchorMin(), rect->anchorMin());
    rect->setSizeDelta(size);
    markAll();
}

Rect Graphic::pixelAdjustedRect() const {
    RectTransform* rect = rectTransform();
    Rect r = rect->rect();
    if (!isAnyPixelPerfect_g) return r;
    Canvas* canvas = this->canvas();
    if (!canvas || !canvas->isPixelPerfect()) return r;
    canvas = canvas->root();
    RectTransform* whole = canvas->object()->rect();
    Vector2 size = whole->size();
    if (size.x <= 0 || size.y <= 0) return r;
    float pixels = canvas->pixels().x / size.x;
    Matrix4 toCanvas = whole->toLocal() * rect->toWorld(), back = toCanvas.inverse();
    auto snap = [&](Vector2 corner) {
        Vector3 at = toCanvas.point(corner);
        // Rounds in pixels counted from the canvas's own edge, not from its origin. With 800 units
        // on 1600 pixels there are 2 pixels per unit, so a corner 10.3 units from the edge is at
        // 20.6, rounds to 21 and lands at 10.5. The ratio of the widths serves both axes.
        at.x = std::round((at.x - whole->rect().x) * pixels) / pixels + whole->rect().x;
        at.y = std::round((at.y - whole->rect().y) * pixels) / pixels + whole->rect().y;
        return back.point(at).xy();
    };
    return Rect::between(snap(r.min()), snap(r.max()));
}

void Graphic::markVertices() {
    verticesMarked_ = true;
    // Runs over a copy, because a call may subscribe or drop a subscription and so change the
    // list. One dropped during the round can still be called in it.
    for (auto& [id, call] : std::vector(callbacks_)) call();
}
void Graphic::markMaterial() { materialMarked_ = true; }
void Graphic::markLayout() {}
void Graphic::markAll() {
    markLayout();
    markVertices();
    markMaterial();
}

Subscription Graphic::onVerticesMarked(std::function<void()> call) {
    int id = ++nextCallback_;
    callbacks_.emplace_back(id, std::move(call));
    return Subscription::onDispose(
        whileAlive(*this, [this, id] { std::erase_if(callbacks_, [id](auto& entry) { return entry.first == id; }); }));
}

// Asks the same questions as rebuild() without changing anything, so a new reason to build belongs
// in both. A new glyph generation concerns only graphics whose texture is the atlas.
bool Graphic::needsBuilding(int glyphs, const CanvasRenderer* renderer) const {
    return verticesMarked_ || materialMarked_ || rectTransform()->layoutVersion() != builtLayout_ ||
           (renderer && renderer->instanceId() != builtRenderer_) ||
           (glyphs != builtGlyphs_ && mainTexture() == GlyphAtlas::asTexture());
}

void Graphic::rebuild() {
    if (!object() || !rectTransform()) return;
    int glyphs = GlyphAtlas::instance().generation();
    if (CanvasRenderer* renderer = canvasRenderer(); renderer && renderer->instanceId() != builtRenderer_) {
        builtRenderer_ = renderer->instanceId();
        // Set directly, so a new renderer alone does not run the callbacks of onVerticesMarked().
        verticesMarked_ = materialMarked_ = true;
    }
    // Another size counts as a change of the vertices, which a fitted text answers by fitting itself.
    if (!verticesMarked_ && rectTransform()->layoutVersion() != builtLayout_) markVertices();
    if (materialMarked_) {
        // Cleared before the work, so that a mark made during updateMaterial() survives until the
        // next build.
        materialMarked_ = false;
        updateMaterial();
    }
    if (!verticesMarked_ && (glyphs == builtGlyphs_ || mainTexture() != GlyphAtlas::asTexture())) return;
    verticesMarked_ = false;
    // Noted before the geometry is filled: if filling changes the layout, the versions differ
    // again and the next rebuild() notices.
    builtLayout_ = rectTransform()->layoutVersion();
    builtGlyphs_ = glyphs;
    ++built;
    updateGeometry();
    // Looked up again, as filling or an effect may have removed the renderer. The texture is set
    // here too, since vertices are often built without the material.
    if (CanvasRenderer* renderer = canvasRenderer()) renderer->setTexture(mainTexture());
}

void Graphic::fillMesh(MeshFill& fill) { fill.quad(pixelAdjustedRect(), {0, 0, 1, 1}, colour_); }

void Graphic::updateGeometry() {
    static MeshFill spare; // its memory serves all graphics, since some move in every frame
    // Taking the spare leaves an empty one behind, so a graphic that is built from within
    // fillMesh() does not write into this fill.
    MeshFill fill = std::exchange(spare, {});
    fill.clear();
    fillMesh(fill);
    const Ref<CanvasRenderer> renderer = canvasRenderer(); // an effect may do anything
    std::vector<UiVertex> triangles;
    if (renderer) CanvasPainter::swapTriangles(*renderer, triangles);
    fill.triangles(triangles);
    spare = std::move(fill);
    for (size_t i = 0; i < object()->components().size(); ++i) {
        Component* component = object()->components()[i];
        if (!(canvasPartOf(*component) & IsMeshEffect) || !component->isEnabled()) continue;
        guarded(component->classInfo().name, [&] { static_cast<MeshEffect*>(component)->changeMesh(triangles); });
    }
    if (renderer) CanvasPainter::swapTriangles(*renderer, triangles);
}

void Graphic::updateMaterial() {
    CanvasRenderer* renderer = canvasRenderer();
    if (!renderer) return;
    // Drops further slots that code may have added, as a graphic draws with one material.
    renderer->setMaterialCount(1);
    renderer->setMaterial(drawnMaterial());
    renderer->setTexture(mainTexture());
}

void Graphic::enabled() { markAll(); }
// Empties the renderer at once instead of waiting for a build. enabled() marks all, which brings
// the mesh back at the next rebuild().
void Graphic::disabled() {
    if (CanvasRenderer* renderer = canvasRenderer()) renderer->clear();
}
void Graphic::destroyed() { callbacks_.clear(); }
void Graphic::parentChanged() { markAll(); }
void Graphic::animationApplied() { markAll(); }

void Graphic::fields(Fields& f) {
    f("color", colour_);
    f("material", material_);
    f("raycastTarget", takesHits_);
    f("maskable", maskable_);
}

// --- effects

Graphic* MeshEffect::graphic() const { return get<Graphic>(); }
void MeshEffect::enabled() {
    if (Graphic* g = graphic()) g->markVertices(), g->markMaterial();
}
// The qualified name keeps a derived class's override of enabled() from running when the effect is
// switched off.
void MeshEffect::disabled() { MeshEffect::enabled(); }
void MeshEffect::animationApplied() { MeshEffect::enabled(); }

}

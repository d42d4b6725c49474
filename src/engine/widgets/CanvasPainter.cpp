#include "engine/widgets/CanvasPainter.h"
#include "engine/Object.h"
#include "engine/Report.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/GpuRead.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/ShaderText.h"
#include "engine/machine/Memory.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/CanvasPart.h"
#include "engine/widgets/GlyphAtlas.h"
#include "engine/widgets/Text.h"
#include <cmath>
#include <span>

namespace engine {

uint8_t learnCanvasPart(const Component& component) {
    const auto number = size_t(component.classInfo().number);
    if (number >= canvasParts_g.size()) canvasParts_g.resize(number + 1);
    return canvasParts_g[number] =
               uint8_t(IsKnown | (dynamic_cast<const CanvasRenderer*>(&component) ? IsRenderer : 0) |
                       (dynamic_cast<const Graphic*>(&component) ? IsGraphic : 0) |
                       (dynamic_cast<const CanvasGroup*>(&component) ? IsGroup : 0) |
                       (dynamic_cast<const Mask*>(&component) ? IsMask : 0) |
                       (dynamic_cast<const Canvas*>(&component) ? IsCanvas : 0) |
                       (dynamic_cast<const MeshEffect*>(&component) ? IsMeshEffect : 0) |
                       (dynamic_cast<const MaterialModifier*>(&component) ? IsMaterialModifier : 0));
}

namespace {

struct Walker {
    std::vector<CanvasPainter::Item>& items;
    const Canvas* root;

    // What holds for the object and all below it is copied only where a component changes it.
    void visit(Object& object, const CanvasPainter::Item& above) {
        const CanvasPainter::Item* state = &above;
        std::optional<CanvasPainter::Item> own;
        const auto change = [&]() -> CanvasPainter::Item& {
            if (!own) state = &own.emplace(above);
            return *own;
        };
        CanvasRenderer* renderer = nullptr;
        Graphic* graphic = nullptr;
        Mask* mask = nullptr;
        const auto& components = object.components();
        for (size_t i = 1; i < components.size(); ++i) { // behind the transform
            Component* component = components[i];
            const uint8_t part = canvasPartOf(*component);
            if (part == IsKnown) continue;
            if (part & IsRenderer) renderer = static_cast<CanvasRenderer*>(component);
            if (!component->isEnabled()) {
                if (part & IsCanvas && component != root) return; // a canvas that is off hides what hangs below
                continue;
            }
            if (part & IsGraphic) graphic = static_cast<Graphic*>(component);
            if (part & IsMask) mask = static_cast<Mask*>(component);
            if (part & IsGroup) {
                auto* group = static_cast<CanvasGroup*>(component);
                if (group->ignoresGroupsAbove()) change().alpha = 1, change().takesHits = true;
                change().alpha *= group->alpha();
                change().takesHits &= group->takesHits();
            }
            if (part & IsCanvas && component != root) {
                if (int order = static_cast<Canvas*>(component)->sortOrder()) {
                    change().sort = order; // in front of or behind its surroundings, out of their masks
                    change().masks = 0;
                    change().mask = -1;
                }
            }
        }
        if (renderer || graphic) {
            CanvasPainter::Item& item = items.emplace_back(*state);
            item.renderer = renderer;
            item.graphic = graphic;
            if (graphic && !graphic->isMaskable()) item.masks = 0, item.mask = -1;
            if (mask && graphic) beginMask(*mask, change());
        }
        for (Transform* child : object.transform()->children()) {
            Object& below = *child->object();
            if (below.isActiveInHierarchy() && !below.isDying()) visit(below, *state);
        }
        if (mask && graphic) {
            CanvasPainter::Item end = items[size_t(state->mask)];
            end.kind = CanvasPainter::Item::EndMask;
            items.push_back(end);
        }
    }

    // The last item clips what comes below it. Where it is to be seen as well, it is there twice.
    void beginMask(const Mask& mask, CanvasPainter::Item& below) {
        CanvasPainter::Item clip = items.back();
        clip.kind = CanvasPainter::Item::BeginMask;
        if (mask.showsGraphic()) {
            clip.takesHits = false;
            items.push_back(clip);
        } else {
            items.back() = clip;
        }
        below.mask = int(items.size()) - 1;
        below.masks = uint8_t(clip.masks + 1);
    }
};

bool isBuilding = false, isDrawing = false;

// A part of the picture, in the device's own measure: -1 to 1.
struct Box {
    float left, bottom, right, top;
    bool touches(const Box& other) const {
        return left <= other.right && other.left <= right && bottom <= other.top && other.bottom <= top;
    }
    void add(const Box& other) {
        left = std::min(left, other.left);
        bottom = std::min(bottom, other.bottom);
        right = std::max(right, other.right);
        top = std::max(top, other.top);
    }
};
constexpr Box Everywhere{-INFINITY, -INFINITY, INFINITY, INFINITY};

// Shapes that share texture, material and clipping are drawn in one call. One may also join those that came earlier, as
// long as nothing between them lies where it does: each point of the picture is covered in the same order as ever.
struct Batch {
    struct Group {
        Ref<Material> material;
        gpu::Texture texture = 0;
        std::vector<gpu::Vertex> vertices;
        std::vector<Box> boxes;

        void cover(const Box& box) {
            constexpr size_t most = 32; // more would take longer to look through than they save
            if (boxes.size() < most)
                boxes.push_back(box);
            else
                boxes.back().add(box);
        }
        bool isUnder(const Box& box) const {
            return std::ranges::any_of(boxes, [&](const Box& own) { return own.touches(box); });
        }
    };

    const Matrix4 &view, &projection, &both;
    Vector3 eye;
    Vector2 picture;
    bool inWorld = false;
    uint8_t masks = 0;
    size_t count = 0; // of the groups that hold something
    std::vector<Group> groups = std::exchange(spare(), {});

    Batch(const Matrix4& view, const Matrix4& projection, const Matrix4& both, Vector3 eye, Vector2 picture,
          bool inWorld)
        : view(view), projection(projection), both(both), eye(eye), picture(picture), inWorld(inWorld) {}
    ~Batch() { spare().swap(groups); } // the next canvas needs the same memory
    Batch(const Batch&) = delete;
    Batch& operator=(const Batch&) = delete;

    static std::vector<Group>& spare() {
        static auto* groups = new std::vector<Group>;
        return *groups;
    }

    static Material& worldMaterial() {
        static auto* material = new Ref<Material>(Material::named("Engine/Sprite"));
        return **material;
    }

    Material::Space space(const Matrix4& model) const {
        Material::Space space{&model, &view, &projection, &both, eye, picture};
        space.stencil = masks;
        return space;
    }

    void flush() {
        static const Matrix4 one;
        const size_t all = std::exchange(count, 0);
        for (size_t i = 0; i < all; ++i) {
            Group& group = groups[i];
            if (!group.vertices.empty()) {
                Material::Space space = this->space(one);
                space.mainDevice = group.texture ? group.texture : GlyphAtlas::instance().texture();
                group.material->eachPass(space,
                                         [&] { gpu::drawVertices(group.vertices.data(), int(group.vertices.size())); });
            }
            group.vertices.clear();
            group.boxes.clear();
            group.material = nullptr;
        }
    }

    // Where the shape can be seen, and a little more. Everywhere, if that can't be told.
    Box boxOf(const std::vector<UiVertex>& triangles, const Matrix4& model, const Material& material) const {
        const auto movesCorners = [](const ShaderText::Pass& pass) { return !pass.vertex.empty(); };
        if (inWorld || triangles.empty() || std::ranges::any_of(material.shader()->text().passes, movesCorners))
            return Everywhere;
        Vector3 low = triangles[0].position, high = low;
        for (const UiVertex& vertex : triangles) {
            const Vector3 at = vertex.position;
            low = {std::min(low.x, at.x), std::min(low.y, at.y), std::min(low.z, at.z)};
            high = {std::max(high.x, at.x), std::max(high.y, at.y), std::max(high.z, at.z)};
        }
        const Matrix4 toPicture = both * model;
        Box box{INFINITY, INFINITY, -INFINITY, -INFINITY};
        for (int corner = 0; corner < (low.z == high.z ? 4 : 8); ++corner) {
            const Vector3 at{corner & 1 ? high.x : low.x, corner & 2 ? high.y : low.y, corner & 4 ? high.z : low.z};
            const float* m = toPicture.m;
            const float w = m[3] * at.x + m[7] * at.y + m[11] * at.z + m[15];
            if (!(w > 1e-6f)) return Everywhere; // behind the camera
            const Vector3 seen = toPicture.projected(at);
            box.add({seen.x, seen.y, seen.x, seen.y});
        }
        const Vector2 edge{1 / picture.x, 1 / picture.y}; // half a pixel
        const Box wide{box.left - edge.x, box.bottom - edge.y, box.right + edge.x, box.top + edge.y};
        return wide.left <= wide.right && wide.bottom <= wide.top ? wide : Everywhere; // also of what is no number
    }

    Group& groupFor(Material* material, gpu::Texture texture, const Box& box) {
        constexpr size_t farthest = 24;
        for (size_t i = count; i > 0 && i + farthest > count; --i) {
            Group& group = groups[i - 1];
            if (group.material == material && group.texture == texture) return group;
            if (group.isUnder(box)) break;
        }
        if (count == groups.size()) groups.emplace_back();
        Group& made = groups[count++];
        made.material = material;
        made.texture = texture;
        return made;
    }

    struct Look {
        Material* material;
        gpu::Texture texture; // 0: the glyphs'
        Colour tint{1, 1, 1, 1};
        bool isPlainWhite = false;
        bool skipsClear = false; // blended by its alpha: what has none needn't be drawn
    };
    void add(const std::vector<UiVertex>& triangles, const Matrix4& model, const Look& look, uint8_t clips) {
        const auto isClear = [](const UiVertex& vertex) { return vertex.colour.a == 0; };
        if (look.skipsClear && std::ranges::all_of(triangles, isClear)) return; // only there to be pressed
        if (clips != masks) flush();
        masks = clips;
        const Box box = boxOf(triangles, model, *look.material);
        Group& group = groupFor(look.material, look.texture, box);
        group.cover(box);
        write(triangles, model, look, group.vertices);
    }

    static void write(const std::vector<UiVertex>& triangles, const Matrix4& model, const Look& look,
                      std::vector<gpu::Vertex>& vertices) {
        const Colour tint = look.tint;
        float u = 0, v = 0;
        if (look.isPlainWhite) GlyphAtlas::instance().whiteTexel(u, v);
        size_t first = vertices.size();
        vertices.resize(first + triangles.size());
        gpu::Vertex* to = vertices.data() + first;
        bool tinted = !(tint.r == 1 && tint.g == 1 && tint.b == 1 && tint.a == 1);
        for (size_t i = 0; i < triangles.size(); ++i) {
            const UiVertex& from = triangles[i];
            if (look.skipsClear && i % 3 == 0 && i + 2 < triangles.size() &&
                !(from.colour.a | triangles[i + 1].colour.a | triangles[i + 2].colour.a)) {
                i += 2;
                continue;
            }
            Vector3 at = model.point(from.position);
            Colour32 colour = tinted ? Colour32(Colour(from.colour) * tint) : from.colour;
            *to++ = {at.x,
                     at.y,
                     at.z,
                     colour.packed(),
                     look.isPlainWhite ? u : from.uv.x,
                     look.isPlainWhite ? v : from.uv.y};
        }
        vertices.resize(size_t(to - vertices.data()));
    }

    // Counts the stencil up or down where the shape covers.
    void clip(const CanvasPainter::Item& item, const Matrix4& model, gpu::Texture shape, int step) {
        flush();
        static auto* shader = new Ref<Material>(Material::named("Engine/Mask"));
        static const Matrix4 one;
        masks = uint8_t(step > 0 ? item.masks : item.masks + 1);
        std::vector<gpu::Vertex> vertices;
        write(item.renderer->triangles(), model, {.material = *shader, .texture = shape, .isPlainWhite = !shape},
              vertices);
        Material::Space space = this->space(one);
        space.mainDevice = shape ? shape : GlyphAtlas::instance().texture();
        space.stencilStep = int8_t(step);
        if ((*shader)->use(0, space)) gpu::drawVertices(vertices.data(), int(vertices.size()));
    }
};

const Spares freeGroups{[] { std::exchange(Batch::spare(), {}); }};

// Two triangles that make a rectangle around the whole picture, between the nearest and the farthest place that is
// seen. A little may be missing at its edges: less than lies between an edge and the first sample of its pixels.
bool enclose(const std::vector<UiVertex>& triangles, const Matrix4& toPicture, Vector2 picture) {
    constexpr float Missing = 0.05f; // pixels
    if (triangles.size() != 6) return false;
    enum { LeftBottom = 1, RightBottom = 2, LeftTop = 4, RightTop = 8 };
    int corners[2] = {};
    Vector3 places[9];
    for (size_t i = 0; i < triangles.size(); ++i) {
        const Vector3 place = triangles[i].position, at = toPicture.projected(place);
        if (!(std::abs(at.x) >= 1 - 2 * Missing / picture.x && std::abs(at.y) >= 1 - 2 * Missing / picture.y &&
              std::abs(at.z) < 1))
            return false;
        const int corner = at.y < 0 ? (at.x < 0 ? LeftBottom : RightBottom) : (at.x < 0 ? LeftTop : RightTop);
        if (corners[i / 3] & corner || (corners[0] & corner && places[corner] != place)) return false;
        corners[i / 3] |= corner;
        places[corner] = place;
    }
    const int shared = corners[0] & corners[1];
    return shared == (LeftBottom | RightTop) || shared == (RightBottom | LeftTop);
}

}

void CanvasPainter::collect(Canvas& root, std::vector<Item>& items) {
    size_t first = items.size();
    Item state;
    state.sort = root.sortOrder();
    if (root.object()->isDying()) return;
    if (const Transform* parent = root.transform()->parent()) {
        CanvasGroup::Sum above = CanvasGroup::above(*parent);
        state.alpha = above.alpha;
        state.takesHits = above.takesHits;
    }
    if (root.object()->isActiveInHierarchy()) Walker{items, &root}.visit(*root.object(), state);
    bool mixed =
        std::any_of(items.begin() + ptrdiff_t(first), items.end(), [&](const Item& i) { return i.sort != state.sort; });
    if (!mixed) return;
    // Masks are named by place, which sorting changes.
    std::vector<int> order(items.size());
    for (size_t i = 0; i < order.size(); ++i) order[i] = int(i);
    std::stable_sort(order.begin() + ptrdiff_t(first), order.end(),
                     [&](int a, int b) { return items[size_t(a)].sort < items[size_t(b)].sort; });
    std::vector<int> place(items.size());
    for (size_t i = 0; i < order.size(); ++i) place[size_t(order[i])] = int(i);
    std::vector<Item> sorted;
    for (int i : order) sorted.push_back(items[size_t(i)]);
    for (Item& item : sorted) {
        if (item.mask >= 0) item.mask = place[size_t(item.mask)];
    }
    items = std::move(sorted);
}

void CanvasPainter::swapTriangles(CanvasRenderer& renderer, std::vector<UiVertex>& triangles) {
    renderer.triangles_.swap(triangles);
    renderer.mesh_ = nullptr;
}

void CanvasPainter::buildAll() {
    if (isBuilding || isDrawing || Camera::current()) return; // what is marked while cameras draw waits
    isBuilding = true;
    Canvas::refreshAll();
    // A hook may mark others, and the atlas may begin anew while texts are built.
    for (int round = 0; round < 4; ++round) {
        static std::vector<Ref<Graphic>> marked;
        static std::vector<Item> items;
        marked.clear();
        items.clear();
        for (Canvas* canvas : Canvas::inOrder()) collect(*canvas, items);
        int generation = GlyphAtlas::instance().generation();
        for (const Item& item : items) {
            if (item.graphic && item.kind != Item::EndMask && item.graphic->needsBuilding(generation, item.renderer))
                marked.push_back(item.graphic);
        }
        if (marked.empty()) break;
        for (const auto& graphic : marked) {
            if (graphic) guarded(graphic->classInfo().name, [&] { graphic->rebuild(); });
        }
        if (generation == GlyphAtlas::instance().generation()) break;
    }
    isBuilding = false;
}

std::optional<size_t> CanvasPainter::findCover(const std::vector<Item>& items, const Matrix4& toPicture, Vector2 size,
                                               LayerMask mask) {
    int open = 0; // masks that begin below: without their beginning, nothing in them would be seen
    for (size_t i = items.size(); i-- > 0;) {
        const Item& item = items[i];
        if (item.kind != Item::Shape) open += item.kind == Item::EndMask ? 1 : -1;
        const CanvasRenderer* renderer = item.renderer;
        if (item.kind != Item::Shape || open > 0 || !renderer || renderer->mesh_ || renderer->triangles_.size() != 6 ||
            !(item.alpha * renderer->colour_.a >= 1) || !mask.has(renderer->object()->layer()))
            continue;
        const Material* material = renderer->material();
        if (material && material != Graphic::defaultMaterial()) continue;
        if (std::ranges::any_of(renderer->triangles_, [](const UiVertex& v) { return v.colour.a != 255; })) continue;
        if (!enclose(renderer->triangles_, toPicture * renderer->transform()->toWorld(), size)) continue;
        const auto* picture = dynamic_cast<const Texture2D*>(renderer->texture_.get());
        if (!renderer->texture_ || (picture && gpu::isSolid(picture->device()))) return i;
    }
    return {};
}

bool CanvasPainter::isCovered(const Camera& camera) {
    static std::vector<Item> items; // keeps its memory
    return std::ranges::any_of(Canvas::inOrder(), [&](Canvas* canvas) {
        if (canvas->mode() != CanvasMode::Camera || canvas->worldCamera() != &camera) return false;
        items.clear();
        collect(*canvas, items);
        return findCover(items, camera.projection() * camera.view(), camera.pixelRect().size(), camera.mask())
            .has_value();
    });
}

void CanvasPainter::draw(Canvas& canvas, const Matrix4& view, const Matrix4& projection, Vector3 eye, Vector2 picture,
                         LayerMask mask) {
    std::vector<Item> items; // its own: a texture may be drawn on the way, with canvases in it
    collect(canvas, items);
    Matrix4 both = projection * view;
    bool inWorld = canvas.mode() == CanvasMode::World;
    Batch batch(view, projection, both, eye, picture, inWorld);
    bool wasDrawing = std::exchange(isDrawing, true);
    const size_t first = inWorld ? 0 : findCover(items, both, picture, mask).value_or(0);
    for (const Item& item : std::span(items).subspan(first)) {
        CanvasRenderer* renderer = item.renderer;
        if (!renderer || renderer->isEmpty() || !mask.has(renderer->object()->layer())) continue;
        const Matrix4& model = renderer->transform()->toWorld();
        Texture* texture = renderer->texture_;
        gpu::Texture device = texture && texture != GlyphAtlas::asTexture() ? texture->device() : 0;
        if (item.kind != Item::Shape) {
            if (!renderer->triangles_.empty()) batch.clip(item, model, device, item.kind == Item::BeginMask ? 1 : -1);
            continue;
        }
        Colour tint = renderer->colour_;
        tint.a *= item.alpha;
        if (tint.a <= 0) continue;
        if (renderer->mesh_) {
            batch.flush();
            batch.masks = item.masks;
            PropertyBlock block;
            for (int part = 0; part < renderer->mesh_->partCount(); ++part) {
                Material* material = renderer->material(std::min(part, renderer->materialCount() - 1));
                if (!material) continue;
                Material::Space space = batch.space(model);
                space.mainTexture = texture;
                block.setColour("_Color", material->colour() * tint);
                space.block = &block;
                material->eachPass(space, [&] { renderer->mesh_->draw(part); });
            }
            continue;
        }
        Material* material = renderer->material();
        if (!material) material = Graphic::defaultMaterial();
        bool isDefault = material == Graphic::defaultMaterial();
        if (isDefault && inWorld) material = &Batch::worldMaterial();
        bool plainWhite = !texture && isDefault;
        if (!texture && !isDefault && material->mainTexture()) device = material->mainTexture()->device(); // a movie
        const gpu::Texture shown = plainWhite || texture == GlyphAtlas::asTexture() ? 0
                                   : device                                         ? device
                                                                                    : Material::whiteTexture();
        batch.add(renderer->triangles_, model, {material, shown, tint, plainWhite, isDefault}, item.masks);
    }
    batch.flush();
    isDrawing = wasDrawing;
}

void CanvasPainter::drawOverlays(Vector2 screen) {
    Matrix4 view, projection = Matrix4::orthographic(0, screen.x, 0, screen.y, -10000, 10000);
    for (Canvas* canvas : Canvas::inOrder()) {
        if (!canvas->worldCamera() && canvas->mode() != CanvasMode::World)
            draw(*canvas, view, projection, {}, screen, LayerMask{-1});
    }
}

bool CanvasPainter::letsThrough(const std::vector<Item>& items, const Item& item, Vector2 screen,
                                const Camera* camera) {
    for (int mask = item.mask; mask >= 0; mask = items[size_t(mask)].mask) {
        if (!isOnScreenIn(*items[size_t(mask)].graphic->rectTransform(), screen, camera)) return false;
    }
    return true;
}

}

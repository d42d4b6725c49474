/*
 * Fits outermost canvases to the screen or to their camera's picture, and lists them in the order
 * in which they are drawn. Enabled canvases stand in one shared list, which refreshAll() and
 * inOrder() walk; changes of mode, camera, distance or parent lead to refresh(), which does the
 * fitting. Canvas groups add up what holds for a component by walking up its parents, and tell the
 * widgets below when they begin or cease to forbid input. The free functions at the end turn
 * screen points into points on a rectangle's plane and back.
 */
#include "engine/widgets/Canvas.h"
#include "engine/Report.h"
#include "engine/World.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/CanvasPart.h"
#include "engine/widgets/Selectable.h"
#include <cmath>

namespace engine {

COMPONENT(Canvas)
COMPONENT(CanvasGroup)

namespace {

// The enabled canvases, nested ones included, in the order in which they were enabled.
std::vector<Canvas*>& canvases() {
    static std::vector<Canvas*> all;
    return all;
}

Canvas* canvasOn(const Object& object) {
    // The cast relies on IsCanvas being set for nothing but a Canvas.
    for (Component* component : object.components())
        if (canvasPartOf(*component) & IsCanvas) return static_cast<Canvas*>(component);
    return nullptr;
}

}

// An overlay ignores a camera that is still set; a Camera canvas without one gives null too and is
// then treated like an overlay.
Camera* Canvas::cameraNow() const { return mode_ == CanvasMode::Overlay ? nullptr : camera_.get(); }

bool Canvas::isRoot() const { return root() == this; }

// Goes on to the very top, so the last canvas found is the outermost. Disabled ones count as well:
// a canvas below one is no root.
Canvas* Canvas::root() const {
    auto* root = const_cast<Canvas*>(this);
    for (const Object* o = object()->parent(); o; o = o->parent()) {
        if (Canvas* canvas = canvasOn(*o)) root = canvas;
    }
    return root;
}

Canvas* Canvas::of(const Component& component) {
    for (const Object* o = component.object(); o; o = o->parent()) {
        if (Canvas* canvas = canvasOn(*o)) return canvas;
    }
    return nullptr;
}

Camera* Canvas::worldCamera() const { return root()->cameraNow(); }

void Canvas::setMode(CanvasMode mode) {
    if (mode == mode_) return;
    mode_ = mode;
    refresh();
}
void Canvas::setWorldCamera(Camera* camera) {
    if (camera == camera_) return;
    camera_ = camera;
    refresh();
}
void Canvas::setDistance(float distance) {
    distance_ = distance;
    refresh();
}
bool Canvas::isPixelPerfect() const { return root()->pixelPerfect_ && mode_ != CanvasMode::World; }

Vector2 Canvas::pixels() const {
    Camera* camera = worldCamera();
    return camera ? camera->pixelRect().size() : Screen::size();
}

void Canvas::refresh() {
    // Stands before the returns, so that nested and world canvases count too; it is never taken
    // back here.
    isAnyPixelPerfect_g |= pixelPerfect_;
    RectTransform* rect = object() ? object()->rect() : nullptr;
    // A world canvas stays where its object was put, and a nested one is laid out within its
    // parent.
    if (!rect || mode_ == CanvasMode::World || !isRoot()) return;
    Vector2 picture = pixels();
    // With an empty picture the last layout stays; the divisions below need a size above zero.
    if (picture.x <= 0 || picture.y <= 0) return;
    float scale = scaleFactor;
    if (scaleMode == ScaleMode::WithScreen && referenceResolution.x > 0 && referenceResolution.y > 0) {
        float across = picture.x / referenceResolution.x, up = picture.y / referenceResolution.y;
        // With a reference of 720 x 1280 and a picture of 1440 x 1920, across is 2 and up is 1.5.
        // Expand takes 1.5, which makes the canvas 960 x 1280; Shrink takes 2, which makes it 720
        // x 960; a match of 0.5 gives their geometric mean, about 1.73.
        scale = matchMode == MatchMode::Expand   ? std::min(across, up)
                : matchMode == MatchMode::Shrink ? std::max(across, up)
                                                 : std::pow(across, 1 - clamp01(match)) * std::pow(up, clamp01(match));
    }
    if (scale <= 0) scale = 1;
    Vector3 place{picture * 0.5f};
    Quaternion turn;
    float unit = 1; // of the world, for one pixel
    if (Camera* camera = cameraNow()) {
        // Height of what the camera sees at that distance. The factor turns degrees into radians
        // and halves the angle: 60 degrees at distance 100 give 2 * 100 * tan(30°), about 115.5,
        // so with 1280 pixels one pixel is about 0.09 units.
        float height = camera->isOrthographic() ? 2 * camera->orthographicSize()
                                                : 2 * distance_ * std::tan(camera->fieldOfView() * 0.00872664626f);
        unit = height / picture.y;
        turn = camera->transform()->rotation();
        place = camera->transform()->position() + turn * Vector3(0, 0, distance_);
    }
    // With anchors and pivot in the middle, the position set below is the centre of the picture.
    rect->setAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    rect->setPivot({0.5f, 0.5f});
    Vector3 grown = Vector3::one() * (scale * unit);
    // Scale, size and place are each set only when they differ, so a refresh without a change
    // leaves them alone.
    if (rect->localScale() != grown) rect->setLocalScale(grown);
    Vector2 size = picture / scale;
    if (rect->sizeDelta().x != size.x || rect->sizeDelta().y != size.y) rect->setSizeDelta(size);
    if (rect->position() != place || !(rect->rotation() == turn)) rect->setPlace(place, turn);
}

void Canvas::refreshAll() {
    // Walks a copy, so that the loop holds even if the list changes meanwhile.
    for (Canvas* canvas : std::vector(canvases())) canvas->refresh();
}

std::vector<Canvas*> Canvas::inOrder() {
    struct Placed {
        float depth;
        std::vector<int> place;
        Canvas* canvas;
    };
    std::vector<Placed> all;
    for (Canvas* canvas : canvases()) {
        if (!canvas->isRoot() || canvas->object()->isDying()) continue;
        Camera* camera = canvas->cameraNow();
        // What its camera doesn't draw now can't be seen; a world canvas is kept regardless of its
        // camera.
        if (canvas->mode_ == CanvasMode::Camera && camera && !camera->isActiveAndEnabled()) continue;
        std::vector<int> place{canvas->sortOrder_};
        // Puts each ancestor's index in front of those below it, right behind the sort order.
        // Order 5, child 2 of the top object 1, gives {5, 1, 2}, which comes after {5, 0, 7}.
        for (Transform* t = canvas->transform(); t; t = t->parent()) place.insert(place.begin() + 1, t->siblingIndex());
        bool over = canvas->mode_ == CanvasMode::Overlay || (!camera && canvas->mode_ == CanvasMode::Camera);
        // Infinity puts overlays in front of every camera's canvases, whatever the depth; a world
        // canvas without a camera counts as depth 0.
        all.push_back({over ? INFINITY : camera ? camera->depth() : 0, std::move(place), canvas});
    }
    // Sort order decides only among equal depths, then the place in the hierarchy; full ties keep
    // the order of enabling.
    std::stable_sort(all.begin(), all.end(), [](const Placed& a, const Placed& b) {
        return a.depth != b.depth ? a.depth < b.depth : a.place < b.place;
    });
    std::vector<Canvas*> result;
    for (Placed& placed : all) result.push_back(placed.canvas);
    return result;
}

void Canvas::created() { refresh(); }
void Canvas::loaded() { refresh(); }
// Refreshes too, because refreshAll() passes over a canvas while it is disabled.
void Canvas::enabled() {
    canvases().push_back(this);
    refresh();
}
void Canvas::disabled() { std::erase(canvases(), this); }
void Canvas::parentChanged() { refresh(); }

void Canvas::fields(Fields& f) {
    f("mode", mode_);
    f("worldCamera", camera_);
    f("distance", distance_);
    f("sortOrder", sortOrder_);
    f("pixelPerfect", pixelPerfect_);
    f("scaleMode", scaleMode);
    f("matchMode", matchMode);
    f("referenceResolution", referenceResolution);
    f("match", match);
    f("scaleFactor", scaleFactor);
    f("referencePixelsPerUnit", referencePixelsPerUnit);
}

// --- groups

void CanvasGroup::setInteractable(bool on) {
    interactable_ = on;
    animationApplied();
}

// Alphas multiply, so 0.5 within 0.5 gives 0.25, while a single group that says no settles the
// other two. Disabled groups are skipped, along with their wish to ignore parents.
CanvasGroup::Sum CanvasGroup::above(const Component& component) {
    Sum sum;
    for (const Object* o = component.object(); o; o = o->parent()) {
        auto* group = o->get<CanvasGroup>();
        if (!group || !group->isEnabled()) continue;
        sum.alpha *= group->alpha_;
        sum.interactable &= group->interactable_;
        sum.takesHits &= group->blocksRaycasts_;
        // Only after its own values went in: the group itself counts, those above it don't.
        if (group->ignoreParentGroups_) break;
    }
    return sum;
}

void CanvasGroup::enabled() { animationApplied(); }
void CanvasGroup::disabled() { animationApplied(); }
void CanvasGroup::animationApplied() {
    bool forbids = isEnabled() && !interactable_;
    // While inactive forbids_ keeps its old value, so a later call still sees the difference and
    // tells the widgets.
    if (forbids == forbids_ || !object()->isActiveInHierarchy()) return;
    forbids_ = forbids;
    for (Selectable* widget : object()->getAllInChildren<Selectable>()) widget->groupsChanged();
}

void CanvasGroup::fields(Fields& f) {
    f("alpha", alpha_);
    f("interactable", interactable_);
    f("blocksRaycasts", blocksRaycasts_);
    f("ignoreParentGroups", ignoreParentGroups_);
}

// --- spaces

bool screenToWorld(const RectTransform& rect, Vector2 screen, const Camera* camera, Vector3& world) {
    world = {};
    // Without a camera the ray starts far in front of the screen plane and runs straight along z
    // through the pixel.
    Ray ray = camera ? camera->screenRay(screen) : Ray{{screen.x, screen.y, -100000}, {0, 0, 1}};
    Vector3 normal = rect.forward();
    float along = dot(ray.direction, normal);
    // The ray runs along the plane and never meets it at one point.
    if (std::abs(along) < 1e-7f) return false;
    float distance = dot(rect.position() - ray.origin, normal) / along;
    // Written as a negation so that NaN fails too, as does a plane behind the ray's origin.
    if (!(distance >= 0) || !std::isfinite(distance)) return false;
    world = ray.at(distance);
    if (!camera) world.x = screen.x, world.y = screen.y; // exact
    return true;
}

bool screenToLocal(const RectTransform& rect, Vector2 screen, const Camera* camera, Vector2& local) {
    local = {};
    Vector3 world;
    if (!screenToWorld(rect, screen, camera, world)) return false;
    local = rect.pointToLocal(world).xy();
    return true;
}

Vector2 worldToScreen(Vector3 world, const Camera* camera) {
    return camera ? camera->worldToScreen(world).xy() : world.xy();
}

bool isOnScreenIn(const RectTransform& rect, Vector2 screen, const Camera* camera) {
    Vector2 local;
    // A rectangle scaled to zero covers nothing, and points on it can't be turned back into local
    // ones.
    if (rect.scale().x == 0 || rect.scale().y == 0) return false;
    return screenToLocal(rect, screen, camera, local) && rect.rect().contains(local);
}

}

#include "engine/drawing/Camera.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/drawing/ImageFilter.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/OnePass.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/ShaderText.h"
#include "engine/machine/Memory.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/CanvasPainter.h"
#include <cmath>
#include <map>

namespace engine {

COMPONENT(Camera)

namespace {

std::vector<Camera*>& cameras() {
    static std::vector<Camera*> all;
    return all;
}
int64_t switchedOn = 0;
bool culling = false;
Camera* drawing = nullptr;
Ref<Material>& skyMaterial() {
    static auto* sky = new Ref<Material>;
    return *sky;
}

// What a camera with filters draws into: its edges are as smooth as those of what it draws for.
class Unfiltered {
public:
    static Ref<RenderTexture> take(Vector2 size, int samples) {
        const int width = int(size.x), height = int(size.y);
        if (samples <= 1) return RenderTexture::temporary(width, height, 24);
        Ref<RenderTexture> last = std::exchange(smooth(), nullptr); // none while another camera draws within this one
        if (last && last->width() == width && last->height() == height && last->samples() == samples) {
            last->setFilter(TextureFilter::Bilinear); // a camera's filter may have chosen another
            return last;
        }
        return new RenderTexture(width, height, 24, RenderTextureFormat::Colour32, samples);
    }
    static void giveBack(Ref<RenderTexture> texture) {
        if (texture && texture->samples() > 1)
            smooth() = texture;
        else
            RenderTexture::giveBack(texture);
    }
    static void free() { smooth() = nullptr; }

private:
    static Ref<RenderTexture>& smooth() {
        static auto* kept = new Ref<RenderTexture>;
        return *kept;
    }
};
const Spares freeUnfiltered{Unfiltered::free};

// Components of an object that take part in drawing; which classes do is looked up once.
template <class T>
std::vector<T*> hooksOf(const Object& object) {
    static std::unordered_map<const ClassInfo*, bool> known;
    std::vector<T*> found;
    for (Component* component : object.components()) {
        auto [at, isNew] = known.try_emplace(&component->classInfo());
        if (isNew) at->second = dynamic_cast<T*>(component) != nullptr;
        if (at->second && component->isEnabled()) found.push_back(dynamic_cast<T*>(component));
    }
    return found;
}

template <class T>
void callHooks(const Object& object, void (T::*call)()) {
    for (T* hook : hooksOf<T>(object)) {
        guarded("a camera's hook", [&] { (hook->*call)(); });
    }
}

// It hides nothing, and what is before it hides it.
bool onlyBlends(const Material& material) {
    return !material.writesDepth() &&
           std::ranges::all_of(material.shader()->text().passes, [&](const ShaderText::Pass& pass) {
               const ShaderText::Setting& test = pass.depthTest;
               const int compare = test.property.empty() ? int(test.number) : material.integer(test.property);
               return compare == int(gpu::Compare::LessEqual) || compare == int(gpu::Compare::Less);
           });
}

// The next one clears and fills all that this one draws into.
bool isHiddenBy(const Camera& camera, const Camera& next) {
    const bool isCleared = next.clearMode() == ClearMode::Sky || next.clearMode() == ClearMode::Colour;
    return isCleared && next.viewport() == Rect(0, 0, 1, 1) && next.target() == camera.target() &&
           next.isActiveAndEnabled() && !next.object()->isDying();
}

bool keepsPicture(const Camera& camera) {
    return std::ranges::any_of(hooksOf<ImageFilter>(*camera.object()),
                               [](const ImageFilter* filter) { return !filter->isIdle() && filter->keepsPicture(); }) ||
           std::ranges::any_of(hooksOf<CameraHooks>(*camera.object()), &CameraHooks::keepsPicture);
}

// The first camera whose picture can be seen: widgets of that one cover all that was drawn onto the screen before.
// Where somebody keeps an earlier picture, all are seen.
size_t firstSeen(const std::vector<Camera*>& cameras) {
    const auto draws = [](const Camera* camera) {
        return !camera->target() && camera->isActiveAndEnabled() && !camera->object()->isDying();
    };
    const auto covers = [&](const Camera* camera) {
        return draws(camera) && camera->viewport() == Rect(0, 0, 1, 1) &&
               camera->clearMode() != ClearMode::Nothing && // it goes on with the depth of those before
               hooksOf<ImageFilter>(*camera->object()).empty() && hooksOf<CameraHooks>(*camera->object()).empty() &&
               CanvasPainter::isCovered(*camera);
    };
    const auto last = std::find_if(cameras.rbegin(), cameras.rend(), covers);
    if (last == cameras.rend()) return 0;
    const auto isKept = [&](const Camera* camera) { return draws(camera) && keepsPicture(*camera); };
    return std::any_of(last, cameras.rend(), isKept) ? 0 : size_t(cameras.rend() - last) - 1;
}

bool isSeen(const Bounds& bounds, const Matrix4& both) {
    if (bounds.isEndless()) return true;
    int outside[6] = {};
    for (int i = 0; i < 8; ++i) {
        Vector3 p =
            bounds.centre + bounds.extents * Vector3(i & 1 ? 1.f : -1.f, i & 2 ? 1.f : -1.f, i & 4 ? 1.f : -1.f);
        float c[4];
        for (int row = 0; row < 4; ++row)
            c[row] = both(row, 0) * p.x + both(row, 1) * p.y + both(row, 2) * p.z + both(row, 3);
        for (int axis = 0; axis < 3; ++axis) {
            outside[axis * 2] += c[axis] < -c[3];
            outside[axis * 2 + 1] += c[axis] > c[3];
        }
    }
    return std::none_of(std::begin(outside), std::end(outside), [](int count) { return count == 8; });
}

}

// --- fields

void Camera::setViewport(Rect rect) { rect_ = rect, Canvas::refreshAll(); }
void Camera::setFieldOfView(float degrees) { fieldOfView_ = degrees, Canvas::refreshAll(); }
void Camera::setOrthographic(bool on) { orthographic_ = on, Canvas::refreshAll(); }
void Camera::setOrthographicSize(float size) { orthographicSize_ = size, Canvas::refreshAll(); }
void Camera::setNearPlane(float distance) { near_ = distance; }
void Camera::setFarPlane(float distance) { far_ = distance; }
void Camera::setTarget(RenderTexture* texture) { targetTexture_ = texture, Canvas::refreshAll(); }

void Camera::copyFrom(const Camera& o) {
    depth_ = o.depth_, cullingMask_ = o.cullingMask_, clearFlags_ = o.clearFlags_,
    backgroundColor_ = o.backgroundColor_;
    rect_ = o.rect_, fieldOfView_ = o.fieldOfView_, orthographicSize_ = o.orthographicSize_, near_ = o.near_;
    far_ = o.far_, orthographic_ = o.orthographic_, ownView_ = o.ownView_;
    ownProjection_ = o.ownProjection_, view_ = o.view_, projection_ = o.projection_;
    highDynamicRange = o.highDynamicRange, multisampling = o.multisampling, renderingPath = o.renderingPath,
    display = o.display, leastAspect = o.leastAspect;
    transform()->setPlace(o.transform()->position(), o.transform()->rotation());
    setTarget(o.targetTexture_);
}

void Camera::fields(Fields& f) {
    f("depth", depth_);
    f("cullingMask", cullingMask_);
    f("clearFlags", clearFlags_);
    f("backgroundColor", backgroundColor_);
    f("rect", rect_);
    f("fieldOfView", fieldOfView_);
    f("orthographic", orthographic_);
    f("orthographicSize", orthographicSize_);
    f("leastAspect", leastAspect);
    f("near", near_);
    f("far", far_);
    f("targetTexture", targetTexture_);
}

void Camera::enabled() {
    order_ = ++switchedOn;
    cameras().push_back(this);
}
void Camera::disabled() { std::erase(cameras(), this); }

const std::vector<Camera*>& Camera::inOrder() {
    std::sort(cameras().begin(), cameras().end(), [](Camera* a, Camera* b) {
        return a->depth_ != b->depth_ ? a->depth_ < b->depth_ : a->order_ < b->order_;
    });
    return cameras();
}
std::vector<Camera*> Camera::all() { return inOrder(); }

Camera* Camera::main() {
    for (Camera* camera : all()) {
        if (!camera->targetTexture_) return camera;
    }
    return nullptr;
}
Camera* Camera::current() { return drawing; }
void Camera::setInvertCulling(bool on) { culling = on; }
void Camera::setSky(Material* material) { skyMaterial() = material; }
Material* Camera::sky() { return skyMaterial(); }

// --- spaces

Rect Camera::pixelRect() const {
    Vector2 size =
        targetTexture_ ? Vector2{float(targetTexture_->width()), float(targetTexture_->height())} : Screen::size();
    return {rect_.x * size.x, rect_.y * size.y, rect_.width * size.x, rect_.height * size.y};
}

float Camera::aspect() const {
    Rect pixels = pixelRect();
    return pixels.height > 0 ? pixels.width / pixels.height : 1;
}

Matrix4 Camera::view() const {
    if (ownView_) return view_;
    if (const uint32_t place = transform()->version(); place != kept_.place) {
        Matrix4 turned;
        turned(2, 2) = -1;
        kept_.view =
            turned * Matrix4::placed(transform()->position(), transform()->rotation(), Vector3::one()).inverse();
        kept_.place = place;
    }
    return kept_.view;
}

Matrix4 Camera::projection() const {
    if (ownProjection_) return projection_;
    const std::array lens{orthographic_ ? -orthographicSize_ : fieldOfView_, aspect(), near_, far_, leastAspect};
    if (lens == kept_.lens) return kept_.projection;
    kept_.lens = lens;
    Matrix4 turned; // those matrices look along z
    turned(2, 2) = -1;
    turned(0, 0) = turned(1, 1) = 1 / std::max(1.f, leastAspect / aspect());
    float height = orthographicSize_, width = height * aspect();
    kept_.projection = (orthographic_ ? Matrix4::orthographic(-width, width, -height, height, near_, far_)
                                      : Matrix4::perspective(fieldOfView_, aspect(), near_, far_)) *
                       turned;
    return kept_.projection;
}

Vector3 Camera::worldToViewport(Vector3 world) const {
    Vector3 seen = view().point(world), clip = projection().projected(seen);
    return {clip.x * 0.5f + 0.5f, clip.y * 0.5f + 0.5f, -seen.z};
}

Vector3 Camera::viewportToWorld(Vector3 point) const {
    Matrix4 back = projection().inverse();
    Vector3 near = back.projected({point.x * 2 - 1, point.y * 2 - 1, -1});
    Vector3 far = back.projected({point.x * 2 - 1, point.y * 2 - 1, 1});
    float depth = far.z - near.z;
    float t = depth != 0 ? (-point.z - near.z) / depth : 0;
    return view().inverse().point(near + (far - near) * t);
}

Vector3 Camera::screenToViewport(Vector3 point) const {
    Rect pixels = pixelRect();
    return {(point.x - pixels.x) / pixels.width, (point.y - pixels.y) / pixels.height, point.z};
}
Vector3 Camera::viewportToScreen(Vector3 point) const {
    Rect pixels = pixelRect();
    return {pixels.x + point.x * pixels.width, pixels.y + point.y * pixels.height, point.z};
}
Vector3 Camera::worldToScreen(Vector3 world) const { return viewportToScreen(worldToViewport(world)); }
Vector3 Camera::screenToWorld(Vector3 point) const { return viewportToWorld(screenToViewport(point)); }
Ray Camera::viewportRay(Vector2 point) const {
    Vector3 from = viewportToWorld({point.x, point.y, near_});
    return {from, (viewportToWorld({point.x, point.y, near_ + 1}) - from).normalized()};
}
Ray Camera::screenRay(Vector2 screen) const { return viewportRay(screenToViewport(screen).xy()); }

// --- drawing

void Camera::drawScene() {
    struct Entry {
        int queue, order;
        float distance;
        Renderer* renderer;
        Canvas* canvas;
        Material* material;
        int part;
    };
    Matrix4 view = this->view(), projection = this->projection(), both = projection * view;
    Vector3 eye = transform()->position();
    Rect pixels = pixelRect();
    Vector2 picture = pixels.size();
    std::vector<Entry> entries;
    for (Renderer* renderer : std::vector(Renderer::all())) {
        Object* object = renderer->object();
        if (!object || !renderer->isActiveAndEnabled() || !cullingMask_.has(object->layer()) || object->isDying() ||
            !renderer->isShown())
            continue;
        Bounds bounds = renderer->bounds();
        if (!isSeen(bounds, both)) continue;
        for (WillBeDrawn* hook : hooksOf<WillBeDrawn>(*object))
            guarded("a renderer's hook", [&] { hook->willBeDrawn(*this); });
        if (renderer->preparedFrame_ != Time::frame()) {
            renderer->preparedFrame_ = Time::frame();
            renderer->prepare();
        }
        renderer->seenFrame_ = Time::frame();
        float distance = -view.point(bounds.isEndless() ? object->transform()->position() : bounds.centre).z;
        const auto& materials = renderer->sharedMaterials();
        for (int part = 0; part < renderer->partCount(); ++part) {
            Material* material = size_t(part) < materials.size() ? materials[size_t(part)].get() : nullptr;
            if (material)
                entries.push_back(
                    {material->queue(), renderer->sortingOrder(), distance, renderer, nullptr, material, part});
        }
    }
    for (Canvas* canvas : Canvas::inOrder()) {
        bool isMine = canvas->mode() == CanvasMode::World ||
                      (canvas->mode() == CanvasMode::Camera && canvas->worldCamera() == this);
        if (!isMine) continue;
        entries.push_back(
            {3000, canvas->sortOrder(), -view.point(canvas->transform()->position()).z, nullptr, canvas, nullptr, 0});
    }
    std::stable_sort(entries.begin(), entries.end(), [](const Entry& a, const Entry& b) {
        bool solidA = a.queue <= 2500, solidB = b.queue <= 2500;
        if (solidA != solidB) return solidA;
        if (a.order != b.order) return a.order < b.order;
        if (a.queue != b.queue) return a.queue < b.queue;
        return solidA ? a.distance < b.distance : a.distance > b.distance;
    });

    // What stands behind all else waits for the solid things, so that it is drawn only where it is seen.
    const auto isBackground = [](const Entry& e) { return e.queue < 2000 && !e.canvas && !e.material->writesDepth(); };
    const auto isSolid = [](const Entry& e) { return e.queue <= 2500 && !e.canvas && e.material->isSolid(); };
    const auto background = std::find_if_not(entries.begin(), entries.end(), isBackground);
    // So does what only blends: one girl's cheeks would part those before her from all behind her.
    const Entry* waiting = nullptr;
    const auto last = std::find_if(background, entries.end(), [&](const Entry& e) {
        if (waiting && e.order != waiting->order) return true;
        if (isSolid(e)) return false;
        waiting = &e;
        return e.queue > 2500 || e.canvas || !onlyBlends(*e.material);
    });
    const auto solid = std::stable_partition(background, last, isSolid);
    const auto behind = std::rotate(entries.begin(), background, solid);
    const auto drawSky = [&] {
        if (clearFlags_ != ClearMode::Sky || !sky()) return;
        Matrix4 model = Matrix4::placed(eye, {}, Vector3::one() * (near_ * 4));
        Material::Space space{&model, &view, &projection, &both, eye, picture};
        space.mirrored = true; // seen from within
        space.behind = true;
        if (sky()->use(0, space)) Mesh::cube()->draw(0);
    };

    const auto drawRenderer = [&](const Entry& entry, bool isBehind) {
        Matrix4 model = entry.renderer->modelMatrix();
        Vector3 x = model.direction({1, 0, 0}), y = model.direction({0, 1, 0}), z = model.direction({0, 0, 1});
        Material::Space space{&model, &view, &projection, &both, eye, picture};
        space.mirrored = (dot(cross(x, y), z) < 0) != culling;
        space.block = entry.renderer->block().isEmpty() ? nullptr : &entry.renderer->block();
        space.behind = isBehind;
        guarded(entry.renderer->classInfo().name, [&] { entry.renderer->draw(entry.part, space, *entry.material); });
    };

    // Solid things may come in any order. Those of a material come together, one pass after the other: each change of
    // what the device draws with takes as long as many corners.
    std::map<std::pair<int, const Material*>, size_t> firsts;
    std::vector<std::pair<size_t, const Entry*>> solids;
    for (auto at = entries.begin(); at != behind; ++at)
        solids.emplace_back(firsts.try_emplace({at->order, at->material}, solids.size()).first->second, &*at);
    std::ranges::stable_sort(solids, {}, &std::pair<size_t, const Entry*>::first);
    for (int pass = 0, passes = 1; pass < passes; ++pass) {
        const OnePass only(pass);
        for (const auto& [first, entry] : solids) {
            const int count = entry->material->shader()->passCount();
            passes = std::max(passes, count);
            if (pass < count) drawRenderer(*entry, false);
        }
    }
    drawSky();
    for (auto at = behind; at != entries.end(); ++at) {
        if (at->canvas)
            CanvasPainter::draw(*at->canvas, view, projection, eye, picture, cullingMask_);
        else
            drawRenderer(*at, at < solid);
    }
}

void Camera::render() {
    CanvasPainter::buildAll();
    renderNow(true);
}

void Camera::renderNow(bool draws) {
    Ref<Camera> self = this;
    Camera* before = std::exchange(drawing, this);
    Ref<RenderTexture> active = RenderTexture::active();
    const bool quiet = quiet_, isMirrored = culling; // what is drawn late may come within a mirror
    if (!quiet) callHooks<CameraHooks>(*object(), &CameraHooks::beforeCulling);
    std::vector<ImageFilter*> filters = hooksOf<ImageFilter>(*object());
    std::erase_if(filters, [](const ImageFilter* filter) { return filter->isIdle(); });
    std::vector<CameraHooks*> hooks = hooksOf<CameraHooks>(*object());
    for (ImageFilter* filter : filters) draws |= filter->keepsPicture();
    for (CameraHooks* hook : hooks) draws |= hook->keepsPicture();

    Ref<RenderTexture> source;
    if (draws) {
        Rect pixels = pixelRect();
        if (!filters.empty()) {
            Vector2 size = targetTexture_ ? Vector2{float(targetTexture_->width()), float(targetTexture_->height())}
                                          : Screen::size();
            const int samples = targetTexture_ ? targetTexture_->samples() : Screen::antiAliasing();
            source =
                Unfiltered::take(size, cullingMask_ == LayerMask() ? 1 : samples); // some draw nothing of their own
            // Filters look beyond the camera's own part of the picture.
            bool isWhole = rect_ == Rect(0, 0, 1, 1);
            if (!isWhole || clearFlags_ == ClearMode::Depth || clearFlags_ == ClearMode::Nothing) {
                const gpu::Target& from = targetTexture_ ? targetTexture_->target() : Screen::target();
                gpu::resolve(from);
                Paint::copy(from.colour, source->target());
            }
        }
        RenderTexture* into = source ? source.get() : targetTexture_.get();
        RenderTexture::setActive(into);
        gpu::bind(into ? into->target() : Screen::target());
        gpu::setViewport(int(pixels.x + 0.5f), int(pixels.y + 0.5f), int(pixels.width + 0.5f),
                         int(pixels.height + 0.5f));
        float colour[4] = {backgroundColor_.r, backgroundColor_.g, backgroundColor_.b, backgroundColor_.a};
        if (clearFlags_ != ClearMode::Nothing) gpu::clear(clearFlags_ != ClearMode::Depth, true, colour);
    }
    if (quiet)
        setInvertCulling(projection()(0, 0) < 0); // as the hook of a mirror does
    else
        callHooks<CameraHooks>(*object(), &CameraHooks::beforeRender);
    if (draws) {
        drawScene();
        drawnFrame_ = Time::frame();
        const RenderTexture* into = source ? source.get() : targetTexture_.get();
        gpu::resolve(into ? into->target() : Screen::target()); // for hooks and filters
    }
    if (quiet) setInvertCulling(isMirrored);
    if (self && !quiet) callHooks<CameraHooks>(*object(), &CameraHooks::afterRender);
    for (size_t i = 0; draws && i < filters.size() && self; ++i) {
        bool last = i + 1 == filters.size();
        Ref<RenderTexture> next =
            last ? targetTexture_ : RenderTexture::temporary(source->width(), source->height(), 24);
        guarded(filters[i]->classInfo().name, [&] { filters[i]->filter(*source, next); });
        Unfiltered::giveBack(std::exchange(source, last ? nullptr : next));
    }
    if (draws && self) gpu::resolve(targetTexture_ ? targetTexture_->target() : Screen::target());
    RenderTexture::setActive(active);
    drawing = before;
}

void Camera::drawAll(bool draws) {
    static std::vector<Camera*> now; // keeps its memory
    now = inOrder();
    const size_t first = draws ? firstSeen(now) : 0;
    for (size_t i = 0; i < now.size(); ++i) {
        Ref<Camera> kept = now[i];
        if (!kept || !kept->isActiveAndEnabled() || kept->object()->isDying()) continue;
        const Ref<Camera> next = i + 1 < now.size() ? now[i + 1] : nullptr;
        if (draws && ((i < first && !kept->targetTexture_) || (next && isHiddenBy(*kept, *next)))) {
            kept->renderNow(false);
            continue;
        }
        if (!draws && kept->targetTexture_) {
            // Drawn when somebody looks at it.
            kept->renderNow(false);
            if (!kept || !kept->targetTexture_ || kept->drawnFrame_ == Time::frame()) continue; // a hook keeps it
            kept->targetTexture_->drawLater([kept] {
                if (kept) kept->renderQuietly();
            });
            continue;
        }
        kept->renderNow(draws);
    }
}

void Camera::renderQuietly() {
    if (targetTexture_) targetTexture_->target();               // who draws into it before this one comes first
    if (targetTexture_ && drawnFrame_ == Time::frame()) return; // its picture is there already
    quiet_ = true;
    renderNow(true);
    quiet_ = false;
}

}

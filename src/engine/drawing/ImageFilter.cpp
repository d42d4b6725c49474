#include "engine/drawing/ImageFilter.h"
#include "base/Log.h"
#include "engine/Time.h"
#include "engine/machine/Screen.h"
#include <cmath>

namespace engine {

COMPONENT(Bloom)
COMPONENT(Blur)
COMPONENT(Vignette)
COMPONENT(Sepia)
COMPONENT(NoiseAndScratches)
COMPONENT(NoiseAndGrain)
COMPONENT(MotionBlur)

namespace {

const gpu::Target& targetOf(RenderTexture* texture) {
    // A filter's last destination is null: then the camera's own target.
    if (!texture && Camera::current()) texture = Camera::current()->target();
    return texture ? texture->target() : Screen::target();
}

Material::Space flat(Vector2 picture) {
    static const Matrix4 one;
    return {&one, &one, &one, &one, {}, picture};
}

void drawWhole(gpu::Texture source, const gpu::Target& to, Material& material, int pass) {
    const Camera* camera = Camera::current();
    if (camera && &to != &targetOf(nullptr)) camera = nullptr;
    gpu::bind(to);
    Material::Space space = flat({float(to.width), float(to.height)});
    space.mainDevice = source;
    if (!material.use(pass, space)) return;
    if (camera) {
        const Rect own = camera->pixelRect(); // what lies around it belongs to others
        gpu::clip(int(own.x + 0.5f), int(own.y + 0.5f), int(own.width + 0.5f), int(own.height + 0.5f));
    }
    static const gpu::Vertex WHOLE[6] = {{-1, -1, 0, ~0u, 0, 0}, {-1, 1, 0, ~0u, 0, 1}, {1, 1, 0, ~0u, 1, 1},
                                         {-1, -1, 0, ~0u, 0, 0}, {1, 1, 0, ~0u, 1, 1},  {1, -1, 0, ~0u, 1, 0}};
    gpu::drawVertices(WHOLE, 6);
    gpu::resolve(to);
}

Material& copying() {
    static auto* material = new Ref<Material>(Material::named("Hvc/Copy"));
    return **material;
}

struct Hand {
    Paint::Shape shape = Paint::Shape::Triangles;
    Ref<Material> material;
    int pass = 0;
    uint32_t colour = ~0u;
    Vector2 uv;
    std::vector<gpu::Vertex> vertices;
    Matrix4 projection, view;
    std::vector<std::pair<Matrix4, Matrix4>> kept;
};
Hand& hand() {
    static Hand hand;
    return hand;
}

Vector2 activeSize() {
    RenderTexture* active = RenderTexture::active();
    return active ? Vector2{float(active->width()), float(active->height())} : Screen::size();
}

}

bool ImageFilter::check(Ref<Material>& material, std::string_view shader) {
    if (material) return true;
    Shader* found = Shader::find(shader);
    if (!found || !found->isSupported()) {
        base::logError(classInfo().name + " lacks the shader \"" + std::string(shader) + "\" and is switched off");
        setEnabled(false);
        return false;
    }
    material = new Material(found);
    return true;
}

bool ImageFilter::check(Ref<Material>& material, Shader* shader) {
    if (!shader) return false;
    if (!material || material->shader() != shader) material = shader->isSupported() ? new Material(shader) : nullptr;
    if (material) return true;
    base::logError(classInfo().name + " can't be drawn here and is switched off");
    setEnabled(false);
    return false;
}

void Paint::copy(gpu::Texture source, const gpu::Target& destination) { drawWhole(source, destination, copying(), 0); }
void Paint::copy(Texture* source, RenderTexture* destination) { copy(source, destination, copying()); }
void Paint::copy(Texture* source, RenderTexture* destination, Material& material, int pass) {
    gpu::Texture device = source ? source->device() : 0;
    const gpu::Target& to = targetOf(destination);
    int passes = material.shader() ? material.shader()->passCount() : 0;
    for (int p = std::max(0, pass); p < (pass < 0 ? passes : pass + 1); ++p) drawWhole(device, to, material, p);
}

void Paint::begin(Shape shape, Material& material, int pass) {
    Hand& h = hand();
    h.shape = shape;
    h.material = &material;
    h.pass = pass;
    h.colour = ~0u;
    h.uv = {};
    h.vertices.clear();
}
void Paint::uv(Vector2 uv) { hand().uv = uv; }
void Paint::vertex(Vector3 at) {
    Hand& h = hand();
    h.vertices.push_back({at.x, at.y, at.z, h.colour, h.uv.x, h.uv.y});
}
void Paint::end() {
    Hand& h = hand();
    Ref<Material> material = std::exchange(h.material, nullptr);
    if (!material || h.vertices.empty()) return;
    std::vector<gpu::Vertex> drawn = std::move(h.vertices);
    h.vertices = {};
    if (h.shape == Shape::Quads) {
        std::vector<gpu::Vertex> triangles;
        for (size_t i = 0; i + 3 < drawn.size(); i += 4)
            triangles.insert(triangles.end(),
                             {drawn[i], drawn[i + 1], drawn[i + 2], drawn[i], drawn[i + 2], drawn[i + 3]});
        drawn = std::move(triangles);
    }
    gpu::bind(targetOf(RenderTexture::active()));
    static const Matrix4 one;
    Matrix4 both = h.projection * h.view;
    Material::Space space{&one, &h.view, &h.projection, &both, {}, activeSize()};
    if (material->use(h.pass, space)) gpu::drawVertices(drawn.data(), int(drawn.size()), h.shape == Shape::Lines);
}
void Paint::push() { hand().kept.emplace_back(hand().projection, hand().view); }
void Paint::pop() {
    Hand& h = hand();
    if (h.kept.empty()) return;
    h.projection = h.kept.back().first;
    h.view = h.kept.back().second;
    h.kept.pop_back();
}
void Paint::setProjection(const Matrix4& projection) { hand().projection = projection; }
void Paint::setView(const Matrix4& view) { hand().view = view; }
void Paint::setUnitSpace() {
    setView({});
    setProjection(Matrix4::orthographic(0, 1, 0, 1, -100, 100));
}
void Paint::clear(bool depth, bool colour, Colour to) {
    gpu::bind(targetOf(RenderTexture::active()));
    float rgba[4] = {to.r, to.g, to.b, to.a};
    gpu::clear(colour, depth, rgba);
}

// --- ready-made ones

namespace {
Ref<RenderTexture> blurred(Ref<RenderTexture> picture, Material& material, float size, int rounds) {
    for (int i = 0; i < rounds; ++i) {
        for (bool across : {true, false}) {
            Ref<RenderTexture> next = RenderTexture::temporary(picture->width(), picture->height());
            float step = size * (1 + float(i)) / 3;
            material.setVector("_Step", {across ? step / float(picture->width()) : 0,
                                         across ? 0 : step / float(picture->height()), 0, 0});
            Paint::copy(picture, next, material);
            RenderTexture::giveBack(std::exchange(picture, next));
        }
    }
    return picture;
}
}

void Blur::filter(RenderTexture& source, RenderTexture* destination) {
    if (!check(material_, "Engine/Filter/Blur")) return Paint::copy(&source, destination);
    int shift = std::clamp(downsample, 0, 2);
    Ref<RenderTexture> small =
        RenderTexture::temporary(std::max(1, source.width() >> shift), std::max(1, source.height() >> shift));
    Paint::copy(&source, small);
    small = blurred(small, *material_, std::clamp(size, 0.f, 10.f), std::clamp(iterations, 1, 4));
    Paint::copy(small, destination);
    RenderTexture::giveBack(small);
}
void Blur::fields(Fields& f) {
    f("downsample", downsample);
    f("blurSize", size);
    f("blurIterations", iterations);
}

void Bloom::filter(RenderTexture& source, RenderTexture* destination) {
    if (!check(material_, "Engine/Filter/Bloom") || !check(blur_, "Engine/Filter/Blur"))
        return Paint::copy(&source, destination);
    material_->setNumber("_Threshold", threshold);
    material_->setNumber("_Intensity", intensity);
    Ref<RenderTexture> bright =
        RenderTexture::temporary(std::max(1, source.width() / 4), std::max(1, source.height() / 4));
    Paint::copy(&source, bright, *material_, 0);
    bright = blurred(bright, *blur_, blurSize * 3, std::clamp(iterations, 1, 4));
    material_->setTexture("_Bloom", bright);
    Paint::copy(&source, destination, *material_, 1);
    material_->setTexture("_Bloom", nullptr);
    RenderTexture::giveBack(bright);
}
void Bloom::fields(Fields& f) {
    f("threshold", threshold);
    f("intensity", intensity);
    f("blurSize", blurSize);
    f("blurIterations", iterations);
}

void Vignette::filter(RenderTexture& source, RenderTexture* destination) {
    if (!check(material_, "Engine/Filter/Vignette")) return Paint::copy(&source, destination);
    material_->setNumber("_Intensity", intensity);
    material_->setNumber("_Aberration", chromaticAberration);
    Paint::copy(&source, destination, *material_);
}
void Vignette::fields(Fields& f) {
    f("intensity", intensity);
    f("chromaticAberration", chromaticAberration);
}

void Sepia::filter(RenderTexture& source, RenderTexture* destination) {
    if (!check(material_, "Engine/Filter/Sepia")) return Paint::copy(&source, destination);
    Paint::copy(&source, destination, *material_);
}

void NoiseAndScratches::filter(RenderTexture& source, RenderTexture* destination) {
    if (!check(material_, "Engine/Filter/Noise")) return Paint::copy(&source, destination);
    material_->setNumber("_Intensity", grain);
    material_->setNumber("_Scratch", scratches);
    material_->setNumber("_Seed", float(Time::frame() % 1000));
    Paint::copy(&source, destination, *material_);
}
void NoiseAndScratches::fields(Fields& f) {
    f("grain", grain);
    f("scratches", scratches);
}

void NoiseAndGrain::filter(RenderTexture& source, RenderTexture* destination) {
    if (!check(material_, "Engine/Filter/Noise")) return Paint::copy(&source, destination);
    material_->setNumber("_Intensity", intensity);
    material_->setNumber("_Seed", float(Time::frame() % 1000));
    Paint::copy(&source, destination, *material_);
}
void NoiseAndGrain::fields(Fields& f) { f("intensityMultiplier", intensity); }

void MotionBlur::beforeCulling() {
    const Camera& camera = *Camera::current();
    const Matrix4 view = camera.view(), projection = camera.projection();
    isMoving_ = false;
    if (const auto last = std::exchange(last_, view); last && amount > 0 && !camera.isOrthographic()) {
        const Matrix4 was = projection * *last * view.inverse();
        const auto column = [&](int i, float by) { return Vector4{was(0, i), was(1, i), was(3, i), 0} * by; };
        alongX_ = column(0, distance / projection(0, 0));
        alongY_ = column(1, distance / projection(1, 1));
        before_ = column(2, -distance) + column(3, 1);
        float way = 0; // in halves of the picture
        bool isCut = false;
        for (const Vector2 corner : {Vector2{0, 0}, {-1, -1}, {1, 1}}) {
            const Vector4 from = alongX_ * corner.x + alongY_ * corner.y + before_;
            const Vector2 gone = corner - Vector2{from.x, from.y} * (1 / from.z);
            isCut |= from.z <= 0 || gone.length() > 0.6f;
            way = std::max(way, gone.length());
        }
        isMoving_ = !isCut && way * amount > 0.005f;
    }
}
void MotionBlur::filter(RenderTexture& source, RenderTexture* destination) {
    if (!check(material_, "Engine/Filter/MotionBlur")) return Paint::copy(&source, destination);
    material_->setVector("_AlongX", alongX_);
    material_->setVector("_AlongY", alongY_);
    material_->setVector("_Before", before_);
    material_->setNumber("_Amount", amount);
    Paint::copy(&source, destination, *material_);
}
void MotionBlur::fields(Fields& f) {
    f("amount", amount);
    f("distance", distance);
}

}

#include "engine/drawing/LensFlare.h"
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include <cmath>

namespace engine {

COMPONENT(FlareLayer)
COMPONENT(LensFlare)

namespace {

// On the line from the star (0) through the middle of the picture (1). Sizes are shares of the picture's height.
struct Ghost {
    enum class Shape { Glow, Disc, Streak };
    float at, size;
    Shape shape;
    Colour colour;
};
constexpr Ghost GHOSTS[] = {
    {0, 0.62f, Ghost::Shape::Glow, {1, 1, 1, 0.5f}},
    {0, 0.9f, Ghost::Shape::Streak, {0.8f, 0.9f, 1, 0.4f}},
    {0.45f, 0.05f, Ghost::Shape::Disc, {1, 0.7f, 0.4f, 0.22f}},
    {0.7f, 0.1f, Ghost::Shape::Disc, {0.5f, 0.9f, 0.8f, 0.12f}},
    {1.25f, 0.035f, Ghost::Shape::Disc, {0.7f, 0.8f, 1, 0.25f}},
    {1.5f, 0.16f, Ghost::Shape::Disc, {0.9f, 0.5f, 0.7f, 0.12f}},
    {1.85f, 0.26f, Ghost::Shape::Disc, {0.4f, 0.6f, 1, 0.1f}},
};
constexpr float Farthest = 0.999999f;
constexpr float FadeTime = 0.15f;

void addSquare(std::vector<gpu::Vertex>& to, Vector2 middle, Vector2 half, uint32_t colour, float kind) {
    for (const auto& [x, y] : {std::pair(-1, -1), {-1, 1}, {1, 1}, {-1, -1}, {1, 1}, {1, -1}})
        to.push_back({middle.x + half.x * float(x), middle.y + half.y * float(y), Farthest, colour,
                      kind * 2 + float(x + 1) / 2, float(y + 1) / 2});
}

}

LensFlare::LensFlare() { setSharedMaterial(Material::named("Engine/Flare")); }

void LensFlare::fields(Fields& f) {
    Renderer::fields(f);
    f("direction", direction);
    f("colour", colour);
    f("strength", strength);
}

Bounds LensFlare::localBounds() const { return {{}, {INFINITY, INFINITY, INFINITY}}; }

bool LensFlare::isShown() const {
    const Camera* camera = Camera::current();
    const auto* layer = camera ? camera->get<FlareLayer>() : nullptr;
    return layer && layer->isEnabled();
}

void LensFlare::draw(int, const Material::Space& space, Material& material) {
    const Matrix4& both = *space.viewProjection;
    const auto seenAlong = [&](int row) {
        return both(row, 0) * direction.x + both(row, 1) * direction.y + both(row, 2) * direction.z;
    };
    const float ahead = seenAlong(3);
    const Vector2 star = Vector2{seenAlong(0), seenAlong(1)} * (1 / std::max(ahead, 1e-6f));
    if (ahead <= 0 || std::abs(star.x) > 1 || std::abs(star.y) > 1) return;
    static const Matrix4 one;
    Material::Space flat = space;
    flat.model = flat.view = flat.projection = flat.viewProjection = &one;
    flat.mirrored = false;
    const Vector2 unit{space.screen.y / space.screen.x, 1};

    enum Pass { Ask, Show };
    static std::vector<gpu::Vertex> vertices;
    vertices.clear();
    addSquare(vertices, star, unit * 0.02f, ~0u, 0);
    const bool isNew = std::exchange(lastFrame_, Time::frame()) < Time::frame() - 1;
    if (isNew) sight_.emplace();
    if (material.use(Ask, flat)) sight_->ask(vertices.data(), int(vertices.size()));
    seen_ = moveTowards(seen_, sight_->isSeen() ? 1.f : 0.f, isNew ? 1 : Time::delta() / FadeTime);

    // Towards the picture's edge it goes, before it has left.
    const float inside = clamp01((1 - std::max(std::abs(star.x), std::abs(star.y))) / 0.15f);
    const float power = seen_ * inside * strength;
    if (power <= 0) return;
    vertices.clear();
    for (const Ghost& ghost : GHOSTS) {
        Colour light = ghost.colour * colour;
        light.a *= power;
        addSquare(vertices, star * (1 - ghost.at), unit * ghost.size, Colour32(light).packed(), float(ghost.shape));
    }
    if (material.use(Show, flat)) gpu::drawVertices(vertices.data(), int(vertices.size()));
}

}

/*
 * Builds two triangles in world space for each living particle of the system on the same object,
 * and draws them all in one call per pass of the material. draw takes the system for granted, so
 * it may only be called while isShown holds.
 */
#include "engine/drawing/ParticleRenderer.h"
#include "engine/Object.h"
#include "engine/drawing/ParticleSystem.h"
#include <cmath>

namespace engine {

COMPONENT(ParticleRenderer)

ParticleRenderer::ParticleRenderer() { setSharedMaterial(Material::named("Engine/Sprite")); }

// Particles go where they like.
Bounds ParticleRenderer::localBounds() const { return {{}, {INFINITY, INFINITY, INFINITY}}; }

// Paused and stopped systems are still shown as long as particles live.
bool ParticleRenderer::isShown() const {
    const auto* system = get<ParticleSystem>();
    return system && !system->particles.living().empty();
}

void ParticleRenderer::draw(int, const Material::Space& space, Material& material) {
    const Particles& particles = get<ParticleSystem>()->particles;
    const Matrix4 &view = *space.view, &place = transform()->toWorld();
    // The first two rows of the view are the camera's right and up in the world.
    const Vector3 right{view(0, 0), view(0, 1), view(0, 2)}, up{view(1, 0), view(1, 1), view(1, 2)};
    // World particles were placed when emitted. For the others the x scale counts for both sides,
    // so squares stay square.
    const float scale = particles.settings.world ? 1 : place.scale().x;
    // Shared by all renderers to keep its memory between calls, so two draws must not overlap.
    static std::vector<gpu::Vertex> vertices;
    vertices.clear();
    for (const Particle& particle : particles.living()) {
        const Vector3 at = particles.settings.world ? particle.position : place.point(particle.position);
        const float half = particles.size(particle) * scale / 2, turn = particle.rotation * float(M_PI) / 180;
        const Vector3 x = (right * std::cos(turn) + up * std::sin(turn)) * half;
        const Vector3 y = (up * std::cos(turn) - right * std::sin(turn)) * half;
        const uint32_t colour = Colour32(particles.colour(particle)).packed();
        // Both triangles run clockwise on the screen, as front faces do: top left, top right,
        // bottom right, then bottom right, bottom left, top left.
        for (const auto& [u, v] : {std::pair(0, 1), {1, 1}, {1, 0}, {1, 0}, {0, 0}, {0, 1}}) {
            const Vector3 corner = at + x * float(u * 2 - 1) + y * float(v * 2 - 1);
            vertices.push_back({corner.x, corner.y, corner.z, colour, float(u), float(v)});
        }
    }
    static const Matrix4 one;
    Material::Space world = space;
    world.model = &one;
    material.eachPass(world, [&] { gpu::drawVertices(vertices.data(), int(vertices.size())); });
}

}

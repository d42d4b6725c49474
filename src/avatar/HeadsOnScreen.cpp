/*
 * Finds the rectangles that heads take up on the screen, and tells what spoils the view of them.
 * Face meshes are projected through the camera that shows them, painted heads come with their
 * boxes ready, and troubleWithHeads checks both kinds against the screen's edges and the texts on
 * it.
 */
#include "avatar/HeadsOnScreen.h"
#include "base/Format.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/machine/Screen.h"
#include "engine/machine/ScreenLook.h"

namespace Common::Avatar {

using engine::Rect, engine::Vector2, engine::Vector3;

// The last camera that shows it, be it on the screen or in a picture that fills the screen.
static const engine::Camera* cameraOf(const engine::Renderer& renderer) {
    const engine::Camera* last = nullptr;
    for (const engine::Camera* camera : engine::Camera::all())
        if (camera->isActiveAndEnabled() && camera->mask().has(renderer.object()->layer())) last = camera;
    return last;
}

static Rect boxOf(const engine::Bounds& bounds, const engine::Camera& camera) {
    // Turned inside out, so that the first corner sets both ends.
    Vector2 min{1e30f, 1e30f}, max{-1e30f, -1e30f};
    const Rect part = camera.viewport();
    for (int corner = 0; corner < 8; ++corner) {
        // The three bits of the number choose the signs: 5 is 101 in binary and gives (1, -1, 1).
        const Vector3 way{corner & 1 ? 1.f : -1.f, corner & 2 ? 1.f : -1.f, corner & 4 ? 1.f : -1.f};
        const Vector3 at = camera.worldToViewport(bounds.centre + bounds.extents * way);
        // One corner behind the camera is enough to give up the whole box, as its projection would
        // make no sense. The caller passes over empty boxes.
        if (at.z <= 0) return {}; // behind it
        // From the camera's part of the screen to pixels: 0.5 in a part that starts at 0.5 and is
        // 0.5 wide is 0.75, or 750 of 1000.
        const Vector2 here = (part.min() + Vector2(at.x, at.y) * part.size()) * engine::Screen::size();
        min = {std::min(min.x, here.x), std::min(min.y, here.y)};
        max = {std::max(max.x, here.x), std::max(max.y, here.y)};
    }
    return Rect::between(min, max);
}

std::vector<Rect> headsOnScreen() {
    std::vector<Rect> heads;
    const Rect screen{0, 0, float(engine::Screen::width()), float(engine::Screen::height())};
    for (const engine::Renderer* renderer : engine::Renderer::all()) {
        if (!renderer->name().starts_with("mesh_face") || !renderer->isActiveAndEnabled() || !renderer->isShown())
            continue;
        const engine::Camera* camera = cameraOf(*renderer);
        const Rect box = camera ? boxOf(renderer->bounds(), *camera) : Rect();
        // The centre decides, so a head that the edge cuts still counts and can be reported below.
        if (box.width > 0 && screen.contains(box.centre())) heads.push_back(box);
    }
    for (const Rect& box : engine::boxesOnScreen("PaintedHead"))
        if (box.width > 0 && screen.contains(box.centre())) heads.push_back(box);
    return heads;
}

// Returns the first trouble found, or an empty string if there is none. More heads than least are
// fine.
std::string troubleWithHeads(size_t least) {
    const std::vector<Rect> heads = headsOnScreen();
    const Vector2 screen = engine::Screen::size();
    if (heads.size() < least) return base::format("there are {0} heads on the screen, not {1}", heads.size(), least);
    const auto written = engine::writtenOnScreen();
    for (const Rect& head : heads) {
        // A box that just touches the edge is not cut.
        if (head.x < 0 || head.y < 0 || head.max().x > screen.x || head.max().y > screen.y)
            return "the screen's edge cuts a head";
        for (const engine::Written& each : written)
            if (each.box.overlaps(head)) return "\"" + each.name + "\" covers a head";
    }
    return "";
}

}

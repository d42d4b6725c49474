#include "engine/machine/ScreenLook.h"
#include "base/Text.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/CanvasPainter.h"
#include "engine/widgets/Gui.h"
#include "engine/widgets/Selectable.h"
#include "engine/widgets/Text.h"
#include <unordered_set>

// What a player could name on the screen.
namespace engine {
namespace {

struct Seen {
    const CanvasPainter::Item* item;
    const std::vector<CanvasPainter::Item>* canvas;
    const Camera* camera;
    Rect box; // on the screen, all of it
    bool solid;
};

bool isSolid(const CanvasPainter::Item& item) {
    Graphic* graphic = item.graphic;
    if (item.kind != CanvasPainter::Item::Shape || item.alpha * graphic->colour().a < 0.98f ||
        graphic->hasOwnMaterial())
        return false;
    CanvasRenderer* renderer = graphic->canvasRenderer();
    if (!renderer || renderer->isEmpty()) return false;
    if (auto* image = dynamic_cast<Image*>(graphic))
        return image->type() != ImageType::Filled || image->fillAmount() >= 1;
    auto* raw = dynamic_cast<RawImage*>(graphic);
    return raw && (!raw->texture() || dynamic_cast<RenderTexture*>(raw->texture()));
}

bool covers(const Seen& seen, Vector2 at) {
    if (!seen.solid || !seen.box.contains(at)) return false;
    RectTransform* rect = seen.item->graphic->rectTransform();
    Vector2 local;
    if (!screenToLocal(*rect, at, seen.camera, local) || !rect->rect().contains(local)) return false;
    if (!CanvasPainter::letsThrough(*seen.canvas, *seen.item, at, seen.camera)) return false;
    auto* image = dynamic_cast<Image*>(seen.item->graphic);
    if (!image || !image->sprite() || !image->sprite()->texture()) return true;
    Rect part = image->sprite()->rect();
    Vector2 texel = part.min() + part.size() * ((local - rect->rect().min()) / rect->size());
    return image->sprite()->texture()->texel(int(texel.x), int(texel.y)).a > 0.98f;
}

Rect screenBox(const RectTransform& rect, const Camera* camera) {
    Vector3 corners[4];
    rect.corners(corners);
    Vector2 min{1e30f, 1e30f}, max{-1e30f, -1e30f};
    for (Vector3 corner : corners) {
        Vector2 at = worldToScreen(corner, camera);
        min = {std::min(min.x, at.x), std::min(min.y, at.y)};
        max = {std::max(max.x, at.x), std::max(max.y, at.y)};
    }
    return Rect::between(min, max);
}

std::string withoutMarkup(const Text& text) {
    std::string shown = text.text();
    if (!text.hasMarkup() || shown.find('<') == shown.npos) return shown;
    TextLayout layout;
    TextSettings settings = text.settings();
    settings.wrap = false;
    std::u16string all = base::toUtf16(shown), result;
    layout.set(all, settings);
    for (size_t i = 0; i < all.size(); ++i) {
        bool secondHalf = all[i] >= 0xdc00 && all[i] < 0xe000;
        if (layout.units[i].character || layout.units[i].advance > 0 || all[i] == '\n' || secondHalf) result += all[i];
    }
    return base::toUtf8(result);
}

// All that canvases show, from back to front. The lists keep it.
std::vector<Seen> collect(std::vector<std::vector<CanvasPainter::Item>>& lists) {
    const std::vector<Canvas*> canvases = Canvas::inOrder();
    lists.resize(canvases.size());
    std::vector<Seen> all;
    for (size_t c = 0; c < canvases.size(); ++c) {
        const Camera* camera = canvases[c]->worldCamera();
        if (camera && (camera->target() || !camera->isActiveAndEnabled())) continue;
        CanvasPainter::collect(*canvases[c], lists[c]);
        for (const CanvasPainter::Item& item : lists[c]) {
            if (!item.graphic || item.alpha < 0.05f || item.kind == CanvasPainter::Item::EndMask) continue;
            if (camera && !camera->mask().has(item.graphic->object()->layer())) continue;
            all.push_back({&item, &lists[c], camera, screenBox(*item.graphic->rectTransform(), camera), isSolid(item)});
        }
    }
    return all;
}

// What is drawn of it, which may be less than its rectangle.
Rect drawnBox(const Seen& seen) {
    const auto& drawn = seen.item->graphic->canvasRenderer()->triangles();
    const Matrix4 place = seen.item->graphic->transform()->toWorld();
    Vector2 min{1e30f, 1e30f}, max{-1e30f, -1e30f};
    for (const UiVertex& vertex : drawn) {
        const Vector2 at = worldToScreen(place.point(vertex.position), seen.camera);
        min = {std::min(min.x, at.x), std::min(min.y, at.y)};
        max = {std::max(max.x, at.x), std::max(max.y, at.y)};
    }
    return drawn.empty() ? Rect() : Rect::between(min, max);
}

bool isOfButton(const Graphic& graphic) {
    for (const Object* o = graphic.object(); o; o = o->parent())
        if (const auto* button = o->get<Selectable>()) return button->targetGraphic() == &graphic;
    return false;
}

}

std::vector<Written> writtenOnScreen() {
    std::vector<Written> found;
    CanvasPainter::buildAll();
    std::vector<std::vector<CanvasPainter::Item>> lists;
    for (const Seen& seen : collect(lists)) {
        const Graphic* graphic = seen.item->graphic;
        if (seen.item->kind != CanvasPainter::Item::Shape || seen.item->alpha * graphic->colour().a < 0.3f) continue;
        const auto* text = dynamic_cast<const Text*>(graphic);
        if (!graphic->canvasRenderer() || (!text && !isOfButton(*graphic))) continue;
        const Rect box = drawnBox(seen);
        if (box.width > 0 && CanvasPainter::letsThrough(*seen.canvas, *seen.item, box.centre(), seen.camera))
            found.push_back({text ? text->text() : graphic->object()->name(), box});
    }
    return found;
}

std::vector<Rect> boxesOnScreen(std::string_view name) {
    std::vector<Rect> boxes;
    CanvasPainter::buildAll();
    std::vector<std::vector<CanvasPainter::Item>> lists;
    for (const Seen& seen : collect(lists))
        if (seen.item->kind == CanvasPainter::Item::Shape && seen.item->graphic->object()->name() == name)
            boxes.push_back(seen.box);
    return boxes;
}

std::vector<Screen::Sight> Screen::look() {
    std::vector<Sight> sights;
    std::unordered_set<std::string> names;
    Rect screen{0, 0, float(width()), float(height())};
    CanvasPainter::buildAll();
    for (const Gui::Shown& shown : Gui::shown()) {
        Vector2 middle{shown.rect.centre().x, screen.height - shown.rect.centre().y};
        if (!shown.text.empty()) sights.push_back({shown.text, false, middle});
        if (shown.by && shown.button && names.insert(shown.by->name()).second)
            sights.push_back({shown.by->name(), true, middle});
    }

    std::vector<std::vector<CanvasPainter::Item>> lists;
    const std::vector<Seen> all = collect(lists);
    // The frontmost come first, as a player would take them.
    for (size_t i = all.size(); i-- > 0;) {
        const Seen& seen = all[i];
        Vector2 middle = seen.box.centre();
        auto* text = dynamic_cast<Text*>(seen.item->graphic);
        if (text && text->canvasRenderer() && !screen.contains(middle)) // short words in a wide rectangle
            middle = drawnBox(seen).centre();
        if (!screen.contains(middle) || !CanvasPainter::letsThrough(*seen.canvas, *seen.item, middle, seen.camera))
            continue;
        if (text && text->colour().a > 0.05f && !text->text().empty()) {
            bool hidden = std::any_of(all.begin() + ptrdiff_t(i) + 1, all.end(),
                                      [&](const Seen& other) { return covers(other, middle); });
            if (!hidden) sights.push_back({withoutMarkup(*text), false, middle});
        }
        for (const Object* o = seen.item->graphic->object(); o && !o->get<Canvas>(); o = o->parent()) {
            if (o->rect() && names.insert(o->name()).second)
                sights.push_back({o->name(), true, screenBox(*o->rect(), seen.camera).centre()});
        }
    }
    return sights;
}

}

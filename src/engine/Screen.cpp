/*
 * Draws frames into an off-screen target that is made when first needed, hands it out as a picture
 * or a PNG file, and works out which texts and names can be seen on it. The two systems draw
 * cameras, canvases and the GUI while drawing is wanted; otherwise the picture is left undone and
 * picture() makes up for it through catchUp(). `State` holds what they share, such as the target,
 * which a change of resolution or samples frees. Files are written by threads that
 * finishPictures() waits for.
 */
#include "engine/Screen.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/Camera.h"
#include "engine/CanvasPainter.h"
#include "engine/Device.h"
#include "engine/Gui.h"
#include "engine/Text.h"
#include "engine/World.h"
#include <fstream>
#include <thread>

namespace engine {
namespace {

struct State {
    gpu::Target target;
    int samples = 1;
    bool drawn = false, wanted = false; // this frame's picture is there; every frame is wanted
    Orientation orientation = Orientation::Portrait;
    bool verticalSync = true;
    std::vector<std::thread> writers;
};
State& state() {
    // Never deleted: destroying a thread that hasn't been joined would end the program.
    static auto* state = new State;
    return *state;
}

void clearScreen() {
    gpu::bind(Screen::target());
    const float black[4] = {0, 0, 0, 1};
    gpu::clear(true, true, black);
}

const World::System drawing{Phase::Draw, [] {
                                State& s = state();
                                CanvasPainter::buildAll();
                                // Read by catchUp(): false means that picture() still has to draw
                                // this frame.
                                s.drawn = s.wanted;
                                if (s.wanted) clearScreen();
                                Camera::drawAll(s.wanted);
                                if (!s.wanted) return;
                                gpu::bind(Screen::target());
                                CanvasPainter::drawOverlays(Screen::size());
                            }};
const World::System gui{Phase::Gui, [] {
                            Gui::runFrame(Screen::size());
                            if (!state().wanted) return;
                            gpu::bind(Screen::target());
                            Gui::draw();
                        }};

// A frame that was passed over is drawn when somebody looks after all.
void catchUp() {
    State& s = state();
    if (s.drawn || !World::InstanceOrNull()) return;
    // Set before drawing, so that a request for the picture from within it doesn't start over.
    s.drawn = true;
    CanvasPainter::buildAll();
    clearScreen();
    // Cameras with a texture go first, so that those for the screen can show what is in it.
    for (bool toTextures : {true, false}) {
        for (Camera* camera : Camera::all()) {
            if (camera->isActiveAndEnabled() && !camera->object()->isDying() &&
                (camera->target() != nullptr) == toTextures)
                camera->renderQuietly();
        }
    }
    gpu::bind(Screen::target());
    CanvasPainter::drawOverlays(Screen::size());
    Gui::draw();
}

}

int Screen::width() { return device().width; }
int Screen::height() { return device().height; }

void Screen::setResolution(int width, int height) {
    width = std::clamp(width, 1, 8192);
    height = std::clamp(height, 1, 8192);
    Device& d = device();
    if (width == d.width && height == d.height) return;
    // A screen of 1080 by 1920 with an equal safe area becomes 720 by 1280 with an equal one; a
    // safe area that was smaller is left as set.
    bool wholeIsSafe = d.safeArea.width == d.width && d.safeArea.height == d.height;
    d.width = width;
    d.height = height;
    if (wholeIsSafe) d.safeArea = {0, 0, width, height};
    gpu::freeTarget(state().target);
    state().drawn = false;
    if (!World::InstanceOrNull()) return;
    Canvas::refreshAll();
    for (Component* graphic : Object::findComponents(typeid(Graphic))) static_cast<Graphic*>(graphic)->markVertices();
}

Orientation Screen::orientation() { return state().orientation; }
void Screen::setOrientation(Orientation orientation) { state().orientation = orientation; }
bool Screen::verticalSync() { return state().verticalSync; }
void Screen::setVerticalSync(bool on) { state().verticalSync = on; }
int Screen::antiAliasing() { return state().samples > 1 ? state().samples : 0; }
void Screen::setAntiAliasing(int samples) {
    // Rounds down to what is offered: 8 gives 4, 3 gives 2, and 1 or less turns it off.
    samples = samples >= 4 ? 4 : samples >= 2 ? 2 : 1;
    if (samples == state().samples) return;
    state().samples = samples;
    gpu::freeTarget(state().target);
}

void Screen::setDrawn(bool drawn) { state().wanted = drawn; }
bool Screen::isDrawn() { return state().wanted; }

const gpu::Target& Screen::target() {
    State& s = state();
    if (!s.target.framebuffer) s.target = gpu::makeTarget(width(), height(), gpu::Format::Rgba8, true, s.samples);
    return s.target;
}

Picture Screen::picture() {
    catchUp();
    Picture picture(width(), height());
    gpu::readBack(target(), 0, 0, picture.width, picture.height, picture.rgba.data());
    for (size_t i = 3; i < picture.rgba.size(); i += 4) picture.rgba[i] = 255;
    return picture;
}

Ref<Texture2D> Screen::capture() { return new Texture2D(picture(), "screen"); }

void Screen::savePicture(const std::string& file) {
    // The capture reads the screen here, on the caller's thread; just the encoding and writing go
    // to the new one.
    state().writers.emplace_back([picture = picture(), file] {
        auto png = writePng(picture);
        std::ofstream out(file, std::ios::binary);
        out.write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
        if (!out) base::logError("can't write the picture " + file);
    });
}
void Screen::finishPictures() {
    for (std::thread& writer : std::exchange(state().writers, {})) writer.join();
}

// --- what can be seen

namespace {

// Whether something solid lies over the point, further in front.
bool covers(const CanvasPainter::Item& item, Vector2 at, const Camera* camera) {
    // Cases that can't be told cheaply, such as text or an own material, answer no, so look() may
    // report a text that is hidden by them. An item alpha of 1 times a colour alpha of 0.9 is
    // below 0.98 and covers nothing.
    Graphic* graphic = item.graphic;
    if (!graphic || item.kind != CanvasPainter::Item::Shape || item.alpha * graphic->colour().a < 0.98f) return false;
    if (dynamic_cast<Text*>(graphic) || graphic->hasOwnMaterial() || !graphic->canvasRenderer() ||
        graphic->canvasRenderer()->isEmpty())
        return false;
    Vector2 local;
    Rect rect = graphic->rectTransform()->rect();
    if (!screenToLocal(*graphic->rectTransform(), at, camera, local) || !rect.contains(local)) return false;
    if (auto* image = dynamic_cast<Image*>(graphic)) {
        if (image->type() == ImageType::Filled && image->fillAmount() < 1) return false;
        if (!image->sprite() || !image->sprite()->texture()) return true;
        // The point's share of the graphic's rect picks the texel: a sprite that begins at x 64
        // and is 32 wide gives texel 72 for a share of 0.25.
        Rect part = image->sprite()->rect();
        Vector2 share = (local - rect.min()) / rect.size();
        return image->sprite()
                   ->texture()
                   ->texel(int(part.x + part.width * share.x), int(part.y + part.height * share.y))
                   .a > 0.98f;
    }
    // An ordinary texture isn't looked into and never covers; a render texture is taken as solid.
    auto* raw = dynamic_cast<RawImage*>(graphic);
    return raw && (!raw->texture() || dynamic_cast<RenderTexture*>(raw->texture()));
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
        // Units without a character or an advance in the layout drop out, as markup does. The
        // second half of a surrogate pair must stay whatever the layout says: a character beyond
        // 0xFFFF takes two units, and the first alone is no valid text.
        bool secondHalf = all[i] >= 0xdc00 && all[i] < 0xe000;
        if (layout.units[i].character || layout.units[i].advance > 0 || all[i] == '\n' || secondHalf) result += all[i];
    }
    return base::toUtf8(result);
}

}

std::vector<Screen::Sight> Screen::look() {
    std::vector<Sight> sights;
    Rect screen{0, 0, float(width()), float(height())};
    CanvasPainter::buildAll();
    for (const Gui::Shown& shown : Gui::shown()) {
        Vector2 middle = shown.rect.centre();
        // Gui counts y from the top, the sights from the bottom: 100 on a screen 1920 high becomes
        // 1820.
        middle.y = screen.height - middle.y;
        if (!shown.text.empty()) sights.push_back({shown.text, false, middle});
        if (shown.by) sights.push_back({shown.by->name(), true, middle});
    }
    std::vector<Canvas*> canvases = Canvas::inOrder();
    std::vector<std::pair<CanvasPainter::Item, const Camera*>> all;
    std::vector<std::vector<CanvasPainter::Item>> lists(canvases.size());
    // For each entry of `all` its canvas and its index there, because letsThrough() needs the list
    // the item came from.
    std::vector<std::pair<size_t, size_t>> places;
    for (size_t c = 0; c < canvases.size(); ++c) {
        const Camera* camera = canvases[c]->worldCamera();
        // A canvas without a camera is always taken; one whose camera draws to a texture or is off
        // isn't on the screen.
        if (camera && (camera->target() || !camera->isActiveAndEnabled())) continue;
        CanvasPainter::collect(*canvases[c], lists[c]);
        for (size_t i = 0; i < lists[c].size(); ++i) {
            if (camera && !camera->mask().has(lists[c][i].graphic ? lists[c][i].graphic->object()->layer() : 0))
                continue;
            all.emplace_back(lists[c][i], camera);
            places.emplace_back(c, i);
        }
    }
    // The frontmost come first, as a player would take them.
    for (size_t i = all.size(); i-- > 0;) {
        const auto& [item, camera] = all[i];
        if (!item.graphic || item.kind == CanvasPainter::Item::EndMask) continue;
        RectTransform* rect = item.graphic->rectTransform();
        // One point stands for the whole graphic: if its middle is off the screen it is left out,
        // though an edge may show.
        Vector2 middle = worldToScreen(rect->pointToWorld(rect->rect().centre()), camera);
        if (!screen.contains(middle) || item.alpha < 0.05f) continue;
        if (!CanvasPainter::letsThrough(lists[places[i].first], item, middle, camera)) continue;
        if (auto* text = dynamic_cast<Text*>(item.graphic); text && text->colour().a > 0.05f && !text->text().empty()) {
            // Later entries lie in front. One of them hides the text only if it is solid at the
            // middle and letsThrough() passes it there within its own canvas.
            bool hidden = false;
            for (size_t k = i + 1; k < all.size() && !hidden; ++k)
                hidden = covers(all[k].first, middle, all[k].second) &&
                         CanvasPainter::letsThrough(lists[places[k].first], all[k].first, middle, all[k].second);
            if (!hidden) sights.push_back({withoutMarkup(*text), false, middle});
        }
        // Goes up from the graphic to the nearest canvas, which isn't named itself. A name is
        // listed once, where it is first met, and unlike a text it isn't checked for being
        // covered.
        for (const Object* o = item.graphic->object(); o; o = o->parent()) {
            if (o->get<Canvas>()) break;
            if (o->rect() && std::none_of(sights.begin(), sights.end(),
                                          [&](const Sight& s) { return s.isName && s.text == o->name(); }))
                sights.push_back(
                    {o->name(), true, worldToScreen(o->rect()->pointToWorld(o->rect()->rect().centre()), camera)});
        }
    }
    return sights;
}

}

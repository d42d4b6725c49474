#include "engine/machine/Screen.h"
#include "base/Log.h"
#include "engine/World.h"
#include "engine/drawing/Camera.h"
#include "engine/files/Files.h"
#include "engine/machine/Device.h"
#include "engine/widgets/CanvasPainter.h"
#include "engine/widgets/Gui.h"
#include <thread>

namespace engine {
namespace {

constexpr int Largest = 8192;

struct State {
    int width = device().width, height = device().height;
    bool isDeviceNew = false;
    gpu::Target target;
    int samples = 1;
    bool drawn = false, wanted = false; // this frame's picture is there; every frame is wanted
    Orientation orientation = Orientation::Portrait;
    bool verticalSync = true;
    std::vector<std::thread> writers;
};
State& state() {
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

const World::AtEnd forget{[] { state().drawn = false; }};

// A frame that was passed over is drawn when somebody looks after all.
void catchUp() {
    State& s = state();
    if (s.drawn || !World::InstanceOrNull()) return;
    s.drawn = true;
    CanvasPainter::buildAll();
    clearScreen();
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

int Screen::width() { return state().width; }
int Screen::height() { return state().height; }

void Screen::setResolution(int width, int height) {
    State& s = state();
    width = std::clamp(width, 1, Largest);
    height = std::clamp(height, 1, Largest);
    s.isDeviceNew = false;
    if (width == s.width && height == s.height) return;
    s.width = width;
    s.height = height;
    gpu::freeTarget(s.target);
    s.drawn = false;
    if (!World::InstanceOrNull()) return;
    Canvas::refreshAll();
    for (Component* graphic : Object::findComponents(typeid(Graphic))) static_cast<Graphic*>(graphic)->markVertices();
}

void Screen::setDeviceSize(int width, int height) {
    Device& d = device();
    width = std::clamp(width, 1, Largest);
    height = std::clamp(height, 1, Largest);
    if (width == d.width && height == d.height) return;
    const bool wholeIsSafe = d.safeArea.width == d.width && d.safeArea.height == d.height;
    d.width = width;
    d.height = height;
    if (wholeIsSafe) d.safeArea = {0, 0, width, height};
    state().isDeviceNew = true;
}
bool Screen::isDeviceNew() { return state().isDeviceNew; }

Orientation Screen::orientation() { return state().orientation; }
void Screen::setOrientation(Orientation orientation) { state().orientation = orientation; }
bool Screen::verticalSync() { return state().verticalSync; }
void Screen::setVerticalSync(bool on) { state().verticalSync = on; }
int Screen::antiAliasing() { return state().samples > 1 ? state().samples : 0; }
void Screen::setAntiAliasing(int samples) {
    samples = samples >= 4 ? 4 : samples >= 2 ? 2 : 1;
    if (samples == state().samples) return;
    state().samples = samples;
    gpu::freeTarget(state().target);
    state().drawn = false;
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
    state().writers.emplace_back([picture = picture(), file] {
        try {
            Files::write(file, writePng(picture));
        } catch (const std::exception& error) {
            base::logError(std::string("the picture: ") + error.what());
        }
    });
}
void Screen::finishPictures() {
    for (std::thread& writer : std::exchange(state().writers, {})) writer.join();
}

}

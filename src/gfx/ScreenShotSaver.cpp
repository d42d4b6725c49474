/*
 * Takes the screen's picture, makes it opaque unless alpha is wanted, and writes it as PNG.
 * capture() does so within the call, saveAsObservable() when the end of a frame arrives.
 */
#include "gfx/ScreenShotSaver.h"
#include "engine/drawing/Picture.h"
#include "engine/files/Files.h"
#include "engine/machine/Screen.h"

namespace Fx {

using engine::Unit;

std::string ScreenShotSaver::pathOf(const std::string& name) {
    // Without a separator, npos + 1 is 0 and the whole name stays.
    return engine::Files::persistentPath() + "/pictures/" + name.substr(name.find_last_of("/\\") + 1);
}

static void save(const std::string& name, bool isAlpha) {
    engine::Picture picture = engine::Screen::picture();
    // Bytes 3, 7, 11 and so on hold the alpha.
    for (size_t i = 3; !isAlpha && i < picture.rgba.size(); i += 4) picture.rgba[i] = 255;
    engine::Files::write(ScreenShotSaver::pathOf(name), engine::writePng(picture));
}

void ScreenShotSaver::capture(const std::string& name) { save(name, true); }

engine::Stream<Unit> ScreenShotSaver::saveAsObservable(const std::string& filename, bool isAlpha) {
    const auto complete =
        isAlpha ? engine::oneFrame().flatMap([](Unit) { return engine::frameEnd(); }) : engine::frameEnd();
    return complete.map([=](Unit) {
        save(filename, isAlpha);
        return Unit();
    });
}

}

/*
 * Keeps the screen size and the uncovered area in two optionals that are filled on first use. A
 * reset reads both again, size first, because the area falls back on it.
 */
#include "platform/SafeAreaPlugin.h"
#include "platform/AppCoreInfo.h"
#include "platform/Bridge.h"
#include <optional>

namespace {

std::optional<engine::Vector2> resolution_g;
std::optional<engine::Rect> safeArea_g;

void readSafeArea() {
    // The whole screen stands unless the platform answers with a list of exactly four numbers.
    engine::Rect area{0, 0, resolution_g->x, resolution_g->y};
    base::Value told = Platform::attempt<base::Value>(
        [] {
            return Platform::Bridge::Instance().call("net.inc.halvec.appinfo.DeviceInformation", "getSafeAreaPlugin");
        },
        {}, true);
    if (told.isList() && told.size() == 4)
        area = {told[0].asFloat(), told[1].asFloat(), told[2].asFloat(), told[3].asFloat()};
    safeArea_g = area;
}

}

engine::Vector2 SafeAreaPlugin::Resolution() {
    if (!resolution_g) reset();
    return *resolution_g;
}

void SafeAreaPlugin::reset() {
    resolution_g = Hvc::AppCoreInfo::getRealScreenSize();
    readSafeArea();
}

engine::Rect SafeAreaPlugin::getRect() {
    // Must come before readSafeArea, which dereferences the size; a forced size is kept.
    if (!resolution_g) resolution_g = Hvc::AppCoreInfo::getRealScreenSize();
    if (!safeArea_g) readSafeArea();
    return *safeArea_g;
}

void SafeAreaPlugin::forceSetResolution(float width, float height) { resolution_g = engine::Vector2{width, height}; }

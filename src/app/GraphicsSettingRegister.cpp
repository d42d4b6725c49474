/*
 * Turns the player's options or a device name into rows of the performance table, builds three
 * settings from them and hands one to the engine. `setQuality` only prepares the presets; `apply`
 * picks one by mode and room connection and sets anti-aliasing, textures, frame rate and
 * resolution. `setQuality` therefore has to come before `apply`, and it forgets the applied mode
 * so that the next `apply` takes effect. A new screen size enters through the system registered
 * near the end, which renews limits and widths but leaves the other engine settings alone.
 */
#include "app/GraphicsSettingRegister.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "base/Convert.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/machine/Device.h"
#include "engine/machine/Screen.h"
#include "net/realtime/ZrqWebSocket3.h"
#include "tables/quest/Performance_AssessmentTableAccessor.h"
#include "ui/AutoSafeAreaRectTransform.h"
#include "ui/OffScreenRenderer.h"

namespace Config {

using Quality = GraphicsSettingRegister::Quality;
using TableSingleton = Singleton<Performance_AssessmentTableAccessor>;

static const std::string defaultQuality_g = "Mid";

// The three fixed levels are themselves names of table rows. Auto, like any number outside the
// enumeration, gives the device's name, which `findGPU` then resolves to a row.
static std::string nameOf(Quality level) {
    switch (level) {
    case Quality::Low: return "Low";
    case Quality::Mid: return "Mid";
    case Quality::Hi: return "Hi";
    default: return GraphicsSettingRegister::GraphicsDeviceName();
    }
}

// --- presets

GraphicsSettingRegister::GPUSetting::GPUSetting(int maxWidth, int outMinWidth, int inMinWidth)
    : MaxWidth(maxWidth), OutMinWidth(outMinWidth), InMinWidth(inMinWidth) {
    set(GraphicsDeviceName());
    // The object keeps no pointer to the table, so each `set` asks for the instance again, even
    // right after this.
    TableSingleton::clear();
}

std::string GraphicsSettingRegister::GPUSetting::findGPU(const std::string& name) {
    if (name.empty()) return defaultQuality_g;
    auto table = TableSingleton::Instance();
    if (table->containsKey(name)) return name;
    // The first hit in the order of `Keys()` counts, not the longest: with "GX 6" ahead of "GX
    // 64", the name "GX 640" gets "GX 6". An empty key is passed over because every name contains
    // it.
    for (const std::string& key : table->Keys())
        if (!key.empty() && name.find(key) != std::string::npos) return key;
    return defaultQuality_g;
}

// The page width comes first because it caps the other two. The minimum is applied last and so
// wins over the cap. With a maximum of 1080 and minimums of 720 outside and 540 inside, an outside
// width of 1440 becomes 1080, an inside width of 1200 becomes 1080, and one of 480 becomes 540.
void GraphicsSettingRegister::GPUSetting::clampWidths(int outWidth, int inWidth, int onlineWidth) {
    OutGame.widthOrg = outWidth;
    InGame.widthOrg = inWidth;
    OnlineGame.widthOrg = onlineWidth;
    OutGame.width = std::max(std::min(MaxWidth, outWidth), OutMinWidth);
    InGame.width = std::max(std::min(OutGame.width, inWidth), InMinWidth);
    OnlineGame.width = std::max(std::min(OutGame.width, onlineWidth), InMinWidth);
}

void GraphicsSettingRegister::GPUSetting::set(const std::string& name) {
    // `GpuName` holds the row that was found, not the name asked for. A device name that matched
    // only by a part is therefore looked up again.
    if (name == GpuName) return;
    const std::string row = findGPU(name);
    auto t = TableSingleton::Instance();
    GpuName = row;
    IsAutoScaleDown = t->getIsAutoScaleDown(row);
    const int effect = t->getEffect_quality(row);
    // The widths stay 0 until `clampWidths` fills them. The 16-bit flag is off here without asking
    // the table; only the overload for fifteen names reads it.
    OutGame = {t->getOut_width_ratio(row), 0,     0,      t->getOut_postFill(row), t->getOut_fps(row),
               t->getOut_quality(row),     false, effect, t->getOut_tex_res(row)};
    InGame = {t->getIn_width_ratio(row), 0,     0,      t->getIn_postFill(row), t->getIn_fps(row),
              t->getIn_quality(row),     false, effect, t->getIn_tex_res(row)};
    OnlineGame = {t->getOnline_width_ratio(row), 0,     0,      t->getOnline_postFill(row), t->getOnline_fps(row),
                  t->getOnline_quality(row),     false, effect, t->getOnline_tex_res(row)};
    clampWidths(t->getOut_width(row), t->getIn_width(row), t->getOnline_width(row));
}

// Each name is resolved on its own, so one setting can mix rows: "Low" for resolution and "Hi" for
// frame rate take the width from one row and the rate from the other. `IsAutoScaleDown` is not
// touched and stays as the device's row left it.
void GraphicsSettingRegister::GPUSetting::set(const std::array<std::string, 15>& names) {
    std::array<std::string, 15> rows;
    std::transform(names.begin(), names.end(), rows.begin(), findGPU);
    // A mixture of rows has no single name. Were the old one kept, a later `set` with that name
    // would return early and leave the mixture in place.
    GpuName.clear();
    auto t = TableSingleton::Instance();
    const std::string *in = &rows[0], *out = &rows[5], *online = &rows[10];
    // All three settings share the effect quality of the outside group; the quality chosen for
    // battle has no say in it.
    const int effect = t->getEffect_quality(out[3]);
    // The values stand in the field order of `Setting_`, not in that of the names, so the post
    // filter [2] comes before the frame rate [1]. The 16-bit flag follows the resolution row [0].
    InGame = {t->getIn_width_ratio(in[0]),
              0,
              0,
              t->getIn_postFill(in[2]),
              t->getIn_fps(in[1]),
              t->getIn_quality(in[3]),
              t->getIn_16bitFBO(in[0]) == 1,
              effect,
              t->getIn_tex_res(in[4])};
    OutGame = {t->getOut_width_ratio(out[0]),
               0,
               0,
               t->getOut_postFill(out[2]),
               t->getOut_fps(out[1]),
               t->getOut_quality(out[3]),
               t->getOut_16bitFBO(out[0]) == 1,
               effect,
               t->getOut_tex_res(out[4])};
    OnlineGame = {t->getOnline_width_ratio(online[0]),
                  0,
                  0,
                  t->getOnline_postFill(online[2]),
                  t->getOnline_fps(online[1]),
                  t->getOnline_quality(online[3]),
                  t->getOnline_16bitFBO(online[0]) == 1,
                  effect,
                  t->getOnline_tex_res(online[4])};
    clampWidths(t->getOut_width(out[0]), t->getIn_width(in[0]), t->getOnline_width(online[0]));
}

// --- which presets

GraphicsSettingRegister::GraphicsSettingRegister() { readLimits(); }

// The minimums are capped by the screen too, since `clampWidths` lets them win. With a minimum of
// 720 on a screen 640 wide, pages would otherwise be widened to 720. Presets that exist already
// keep the limits they were made with.
void GraphicsSettingRegister::readLimits() {
    auto table = TableSingleton::Instance();
    const int screen = base::toInteger<int>(ResolutionAdjuster::DefaultResolution::Instance().Size().x);
    maxWidth_ = std::min<int>(table->getOut_width("MaxLimit"), screen);
    inMinWidth_ = std::min<int>(table->getIn_width("MinLimit"), screen);
    outMinWidth_ = std::min<int>(table->getOut_width("MinLimit"), screen);
}

void GraphicsSettingRegister::setQuality(const OptionParameters& o) {
    // The cast relies on both enumerations listing Low, Mid, Hi and Auto in the same order.
    auto level = [](const OptionParameters::Quality& option) { return Quality(option.value()); };
    // One post filter option serves all three groups, and the online group borrows frame rate and
    // textures from battle.
    setQuality(std::array<Quality, 15>{
        level(o.BattleResolutionType), level(o.BattleFpsType), level(o.PostFilterType), level(o.BattleQuality),
        level(o.BattleTextureResolutionType), //
        level(o.HomeResolutionType), level(o.HomeFpsType), level(o.PostFilterType), level(o.HomeQuality),
        level(o.HomeTextureResolutionType), //
        level(o.OnlineResolutionType), level(o.BattleFpsType), level(o.PostFilterType), level(o.OnlineQuality),
        level(o.BattleTextureResolutionType)});
}

void GraphicsSettingRegister::setQuality(const std::array<Quality, 15>& levels) {
    std::array<std::string, 15> names;
    std::transform(levels.begin(), levels.end(), names.begin(), nameOf);
    isInGameSetting_.reset(); // the next `apply` counts, whatever its mode
    // The constructor loads the device's row first, which supplies `IsAutoScaleDown`; the names
    // then replace the three settings.
    gpuSetting_ = std::make_unique<GPUSetting>(maxWidth_, outMinWidth_, inMinWidth_);
    gpuSetting_->set(names);
}

void GraphicsSettingRegister::setQuality(Quality level) { setQuality(nameOf(level)); }

// An existing preset object is reused with its old limits. The mode is forgotten even if the row
// is already loaded, so the next `apply` runs in any case.
void GraphicsSettingRegister::setQuality(const std::string& gpuName) {
    if (!gpuSetting_) gpuSetting_ = std::make_unique<GPUSetting>(maxWidth_, outMinWidth_, inMinWidth_);
    isInGameSetting_.reset();
    gpuSetting_->set(gpuName);
}

// --- what the engine gets

static bool isInRoom() {
    using RoomConnection = Singleton<::Trevok::ZrqWebSocket::ZrqWebSocket3>;
    return RoomConnection::Valid() && RoomConnection::Instance()->IsConnected();
}

// Needs presets. The connection is looked at on each call, so the same mode can give another
// preset once a room is joined or left.
const GraphicsSettingRegister::Setting_& GraphicsSettingRegister::chosen() const {
    return !IsInGameSetting() ? gpuSetting_->OutGame : isInRoom() ? gpuSetting_->OnlineGame : gpuSetting_->InGame;
}

void GraphicsSettingRegister::apply(bool isInGame, bool offScreen) {
    if (!gpuSetting_) return Diagnostics::Error::stop("");
    // An empty optional equals neither true nor false, so the first call after `setQuality` gets
    // past this. Only the mode is compared; a different `offScreen` alone changes nothing.
    if (isInGameSetting_ == isInGame) return;
    using ::Core::Fx::OffScreenRenderer;
    // Stored before `chosen()` is called, which reads the mode back through `IsInGameSetting()`.
    isInGameSetting_ = isInGame;
    isOffScreen_ = offScreen;
    resolutionAdjuster_.reset();
    const Setting_ setting = chosen();
    auto options = Singleton<OptionParameters>::Instance();

    // Quality 0, 1 and 2 give 0, 2 and 4 samples; anything higher stays at 4. When the scene is
    // drawn aside, the samples go to its renderer and the screen itself gets 0.
    const int samples = std::min(setting.quality, 2) * 2;
    if (offScreen) OffScreenRenderer::PresetAntiAliasing = samples;
    engine::Screen::setAntiAliasing(offScreen ? 0 : samples);
    CurrentAntiAliasing = samples;

    int fps = setting.fps;
    if (options->IsUseDeviceFrameRate.value()) fps = base::toNearest<int>(Configs::TargetFrameRate());
    setTextureResolutionType(OptionParameters::QualityType(setting.texRes));
    engine::Screen::setVerticalSync(false);
    // Anything below 60 becomes 40, so 30 is raised and 50 is lowered. With the device's own rate,
    // this number only helps to decide on the 16-bit buffer, and `Configs` gets -1 instead.
    if (fps < 60) fps = 40;
    OffScreenRenderer::IsUse16BitFBO = gpuSetting_->IsAutoScaleDown && (setting.isUse16BitFBO || isInRoom() ||
                                                                        AppInfo::BatteryLevel() < 65 || fps < 60);
    Configs::setTargetFrameRate(options->IsUseDeviceFrameRate.value() ? -1.0f : float(fps));
    engine::Time::setTargetFrameRate(base::toNearest<int>(Configs::RawTargetFrameRate()));

    adjustResolution();
    // Told last, so that listeners find the engine already set up.
    setting_.setAndTell(setting);
}

// The device option replaces the preset's width, limits included. For a scene drawn aside, a
// temporary adjuster first takes the page width, then the one that is kept takes the chosen width.
void GraphicsSettingRegister::adjustResolution() {
    const bool isDevice = Singleton<OptionParameters>::Instance()->IsUseDeviceResolution.value();
    const auto widthOf = [&](const Setting_& setting) {
        return isDevice ? base::toInteger<int>(ResolutionAdjuster::DefaultResolution::Instance().Size().x)
                        : setting.width;
    };
    // What lies over a scene that is drawn aside is as fine as pages are.
    if (isOffScreen_) ResolutionAdjuster(widthOf(gpuSetting_->OutGame), false);
    resolutionAdjuster_ = std::make_unique<ResolutionAdjuster>(widthOf(chosen()), isOffScreen_);
}

// The mode is read first because `setQuality` forgets it. If none was applied yet, the pages'
// setting is used.
void GraphicsSettingRegister::applyAnew() {
    const bool isInGame = IsInGameSetting();
    setQuality(*Singleton<OptionParameters>::Instance());
    apply(isInGame, isOffScreen_);
}

void GraphicsSettingRegister::followScreen() {
    readLimits();
    if (!isInGameSetting_) return;
    // Putting the mode back lets `adjustResolution` choose by the same mode and keeps the next
    // `apply` of that mode from running in full.
    const auto mode = isInGameSetting_;
    setQuality(*Singleton<OptionParameters>::Instance());
    isInGameSetting_ = mode;
    adjustResolution();
}

// Afterwards `apply` stops with an error and the preset getters must not be called until
// `setQuality` has run again. `Setting()` still gives the last applied value.
void GraphicsSettingRegister::clear() {
    resolutionAdjuster_.reset();
    gpuSetting_.reset();
    isInGameSetting_.reset();
}

void GraphicsSettingRegister::setTextureResolutionType(OptionParameters::QualityType type) {
    using Type = OptionParameters::QualityType;
    // `apply` casts a table number to this type; one that matches no case leaves the skipped
    // levels as they were.
    switch (type) {
    case Type::Mid: return engine::Texture::setSkippedLevels(1);
    case Type::Low: return engine::Texture::setSkippedLevels(2);
    case Type::Hi:
    case Type::Auto: return engine::Texture::setSkippedLevels(0);
    }
}

// Before anything else of the frame counts with its size.
static void followScreen() {
    if (!engine::Screen::isDeviceNew()) return;
    // Comes before the settings follow, because `readLimits` takes the screen width from here.
    ResolutionAdjuster::DefaultResolution::initialize();
    if (auto* settings = Singleton<GraphicsSettingRegister>::InstanceOrNull()) settings->followScreen();
    if (engine::Screen::isDeviceNew()) ResolutionAdjuster::DefaultResolution::Instance().reset(); // none apply yet
    Core::SafeArea::AutoSafeAreaRectTransform::followScreen();
}
static const engine::World::System following{engine::Phase::Input, followScreen, -1};

std::string GraphicsSettingRegister::GraphicsDeviceName() { return engine::device().graphics; }

}

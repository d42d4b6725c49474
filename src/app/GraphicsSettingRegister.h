#pragma once
#include "app/OptionParameters.h"
#include "app/ResolutionAdjuster.h"
#include <array>

namespace Config {

// Makes three graphics settings of the device and the player's options, and hands one of them to the engine: that of
// the pages, of the battle, or of a battle with others.
class GraphicsSettingRegister {
public:
    enum class Quality { Low, Mid, Hi, Auto }; // Auto: as the device's own row says

    struct Setting_ {
        float widthRatio = 0;
        int widthOrg = 0;
        int width = 0; // within the limits
        float fillterRate = 0;
        int fps = 0;
        int quality = 0; // of the edges
        bool isUse16BitFBO = false;
        int effectQuality = 0;
        int texRes = 0;
        bool operator==(const Setting_&) const = default;
    };

    // One set of presets, made from rows of the performance table.
    class GPUSetting {
    public:
        using Setting = Setting_;
        GPUSetting(int maxWidth, int outMinWidth, int inMinWidth); // from the device's row

        void set(const std::string& name);
        // Resolution, frame rate, post filter, quality, textures: in battle, outside, with others.
        void set(const std::array<std::string, 15>& names);
        // A row of this name, else the first whose key the name contains, else "Mid", also for no name.
        static std::string findGPU(const std::string& name);

        std::string GpuName;
        Setting OnlineGame, InGame, OutGame;
        int MaxWidth, OutMinWidth, InMinWidth;
        bool IsAutoScaleDown = false;

    private:
        void clampWidths(int outWidth, int inWidth, int onlineWidth);
    };

    GraphicsSettingRegister(); // needs the performance table

    void setQuality(const OptionParameters& options);
    void setQuality(const std::array<Quality, 15>& levels); // in the order of GPUSetting::set
    void setQuality(Quality level);
    void setQuality(const std::string& gpuName);

    // Nothing where the same mode was applied since the presets were made. `offScreen`: the scene is drawn aside first.
    void apply(bool isInGame, bool offScreen);
    void applyAnew();    // the same mode, with the options as they are now
    void followScreen(); // it has another size: nothing but resolutions changes
    void clear();

    Setting_ getSetting(bool isInGame) const { return isInGame ? gpuSetting_->InGame : gpuSetting_->OutGame; }
    Setting_ getOnlineSetting() const { return gpuSetting_->OnlineGame; }
    Setting_ Setting() const { return setting_.value(); } // the one applied last
    engine::Stream<Setting_> SettingAsObservable() const { return setting_.stream(); }
    bool IsInGameSetting() const { return isInGameSetting_.value_or(false); }

    int CurrentAntiAliasing = 0;

    static void setTextureResolutionType(OptionParameters::QualityType type);
    static std::string GraphicsDeviceName();

private:
    void readLimits();
    const Setting_& chosen() const;
    void adjustResolution();

    std::unique_ptr<ResolutionAdjuster> resolutionAdjuster_;
    std::unique_ptr<GPUSetting> gpuSetting_;
    std::optional<bool> isInGameSetting_;
    bool isOffScreen_ = false;
    int maxWidth_, inMinWidth_, outMinWidth_;
    engine::Reactive<Setting_> setting_;
};

}

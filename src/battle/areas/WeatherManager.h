#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include <functional>

// The weather of an area: particles, or the flares of the cameras' lenses.
class WeatherManager : public ComponentEx {
public:
    using Callback = std::function<void()>;

    void init();
    void load(const std::string& funcName, Callback callback); // calls back also where it can't be loaded
    void setFlareLayer(bool status);
    void setup(); // shows it
    bool IsSetup() const { return isSetup_; }
    void startPause();
    void releasePause();
    void release();

    void destroyed() override { release(); }

private:
    void loadTemplate(const std::string& name, Callback callback);
    void addFunction(const std::string& funcName, Callback callback);
    void startCallback();
    void show(bool isVisible);
    void destroyWeather();

    engine::Ref<engine::Object> weather_;
    base::Hash currentNameHash_;
    Callback callback_;
    int loadNumber_ = 0;
    bool isReady_ = false, isSetup_ = false, isPause_ = false;
};

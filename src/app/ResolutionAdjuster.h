#pragma once
#include "engine/Math.h"

// Scales what is drawn down to a width that the device manages, and keeps the aspect of its screen.
class ResolutionAdjuster {
public:
    // The device's own screen, as it was when somebody last looked.
    class DefaultResolution {
    public:
        static DefaultResolution& Instance();
        static void initialize();
        engine::Vector2 Size() const;
        float Ratio() const; // the long side by the short one
        void reset();        // draws in the device's own resolution again
    };

    ResolutionAdjuster() : ResolutionAdjuster(1.0f) {}
    ResolutionAdjuster(int maxWidth, bool offScreen);

    static bool IsLandscapeMode();
    static int getOrientation(); // 3 = landscape, 1 = portrait
    static int CurrentFixedScreenWidth();
    static int CurrentFixedScreenHeight();

    // 0 to 1 of the largest size allowed: for the screen, or for what is first drawn aside.
    void adjust(float ratio);
    void adjustOffScreen(float ratio);

private:
    explicit ResolutionAdjuster(float maxRatio);
    bool rescale(float ratio, engine::Vector2 full); // false: nothing has changed

    float maxRatio_;
    float lastRatio_ = 0;
    engine::Vector2 screenSize_{0, 0};
    bool isLandscapeMode_;
};

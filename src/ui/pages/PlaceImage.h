#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace engine {
class Image;
class Sprite;
}

namespace Pages {

// Beside an image with `AspectFitter`: a place that is painted twice, since a wide window shows only a strip of an
// upright picture. Follows the window, and loads nothing that doesn't fit it.
class PlaceImage : public ComponentEx {
public:
    struct Views {
        engine::Ref<engine::Sprite> upright;
        std::string other, wide; // by name: another upright picture, and that of wide windows. Empty: there is none
        engine::Colour light = engine::Colour::clear(); // of the upright ones. Clear: that of the image
    };
    void show(Views views);
    void setLight(engine::Colour light) { light_ = light; }
    engine::Sprite* Upright() const { return views_.upright; }
    bool isWide() const { return isWide_; } // has what was painted for wide windows

    void created() override;
    void enabled() override { all_g.push_back(this); }
    void disabled() override { std::erase(all_g, this); }
    void eachUpdate() override;

private:
    // Where it has to be loaded: in place of the one below it, over a window's ground, or where there is nothing yet.
    enum class Comes { AtOnce, Fading, FromDark };
    void follow(); // the window
    void load(const std::string& name);
    void take(engine::Sprite* picture, bool isWide);

    engine::Ref<engine::Image> image_;
    Views views_;
    std::optional<std::string> asked_; // empty: the upright one that is at hand
    engine::Colour light_;
    float share_ = 1;   // of its light
    float dark_ = 1;    // over what lies below, until it comes
    float awaited_ = 0; // s
    bool isAwaited_ = false, isWide_ = false;
    Comes comes_ = Comes::FromDark;
    engine::Serial loading_;
    static inline std::vector<PlaceImage*> all_g;
};

}

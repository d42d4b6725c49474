#pragma once
#include "battle/photo/effects/Effects.h"
#include <array>

namespace BattleSnapMode::PostFx {

// Other hues and saturations for bright, middle and dark colours: a map for each band, drawn from three pins on the
// wheel of colours and its middle. A pin's x is its hue in turns, y how saturated; 1 is the rim.
class HSModify : public SingleBase {
public:
    using Vector2 = engine::Vector2;
    struct Band {
        Vector2 r{0, 1}, g{1.f / 3, 1}, b{2.f / 3, 1}, centre;
        bool isSame(const Band& other) const;
    };

    bool Available() const override { return bands_[0].map != nullptr; }
    void proc(engine::RenderTexture& src, engine::RenderTexture& dst, float scale) override;
    void release() override;

    void setParamAll(const Band& band);
    void setParamUpr(const Band& band) { set(0, band); }
    void setParamMdl(const Band& band) { set(1, band); }
    void setParamLwr(const Band& band) { set(2, band); }
    const Band& ParamUpr() const { return bands_[0].pins; }
    const Band& ParamMdl() const { return bands_[1].pins; }
    const Band& ParamLwr() const { return bands_[2].pins; }
    int DrawnMaps() const { return drawnMaps_; }

private:
    struct Map {
        Band pins;
        engine::Ref<engine::RenderTexture> map;
        bool isDirty = false;
    };
    void set(size_t band, const Band& pins);
    void makeMaps();
    void drawMap(Map& map);

    std::array<Map, 3> bands_; // upper, middle, lower
    int drawnMaps_ = 0;
};

}

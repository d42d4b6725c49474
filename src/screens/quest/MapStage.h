#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "ui/input/RectTransTransformer.h"
#include <optional>

namespace engine {
class Animator;
class CanvasGroup;
class Image;
class Sprite;
class Text;
}

// A map behind a screen: its camera glides from place to place, and an icon marks the chosen one.
namespace Common::MapStage {

namespace PlaceIcon {

// Fixes the coordinates in which the map's places are given, and lists its spots.
class Locator : public ComponentEx {
public:
    enum class PlaceType { Mob, Landmark };
    struct Info {
        engine::Vector3 pos;
        PlaceType placeType = PlaceType::Mob;
        void fields(engine::Fields& f);
    };

    void created() override;
    void fields(engine::Fields& f) override;
    const std::vector<Info>& InfoList() const { return infos_; }
    engine::Vector3 MinPos, MaxPos, Boundary; // around all spots

private:
    std::vector<Info> infos_;
};
ENUM_NAMES(Locator::PlaceType, {"Mob", 0}, {"Landmark", 1})

// An icon over a point of the map. It fades in, and out again towards the edges of the view.
class IconBase : public ComponentEx {
public:
    virtual void setup() { hide(); }
    virtual void hide();
    // In the frustum x and y run from -1 to 1, z from 0 to 1.
    virtual void update(float dt, engine::Vector3 fPos, const ::UI::RectTransTransformer& rtt);
    void fields(engine::Fields& f) override;

protected:
    void showCore();

private:
    engine::Ref<engine::CanvasGroup> rootCG_;
    float visTimeCnt_ = 0;
};

class IconActress : public IconBase {
public:
    void show(engine::Vector3 pos);
    engine::Vector3 Pos; // as the locator counts
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> anim_;
};

// Marks a spot of the map.
class IconMob : public IconBase {
public:
    struct IconInfo {
        engine::Ref<engine::Sprite> sprite; // null: only the label
        std::string label;
        void fields(engine::Fields& f);
    };
    void show(const IconInfo& info);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Image> icon_;
    engine::Ref<engine::Text> label_;
};

// The layer of the icons: the chosen place's, and those of the spots in the same quarter of the map.
class Root : public ComponentEx {
public:
    void setup(engine::Camera* camera);
    void update(float dt);
    void showActIcon(engine::Vector3 pos);
    void parentChanged() override;
    void fields(engine::Fields& f) override;

private:
    struct LocData {
        Locator::Info info;
        engine::Ref<IconMob> icon; // made when it is first shown
    };
    static constexpr int LOC_MAP_SIZE = 2;

    engine::Vector3 frustumPosition(engine::Vector3 pos) const;
    std::vector<LocData>& quarterOf(engine::Vector3 pos);

    engine::Ref<Locator> locator_;
    engine::Ref<IconMob> iconMobTemplate_;
    engine::Ref<IconActress> iconActress_;
    std::vector<IconMob::IconInfo> mobIconInfos_; // by place type
    std::vector<LocData> locMap_[LOC_MAP_SIZE][LOC_MAP_SIZE];
    float camFar_ = 1000;
    engine::Ref<engine::Camera> camera_;
    std::optional<::UI::RectTransTransformer> rtt_;
};

}

class Root : public ComponentEx {
public:
    void setup();
    void update(float dt); // each frame
    engine::Camera* Camera() const { return camera_; }
    int camPlaceIdx = -1; // the chosen place; -1 = none yet
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<engine::Camera> camera_;
    engine::Ref<PlaceIcon::Root> placeIcons_;
    engine::Ref<engine::Transform> camPlaceRoot_;
    float camPlaceFadeHL_ = 0.1f; // seconds after which half of the way is left
    std::vector<engine::Ref<engine::Transform>> camPlaces_;
    int lastCamPlaceIdx_ = -1;
};

}

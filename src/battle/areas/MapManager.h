#pragma once
#include "battle/areas/MapBoundaryMarker.h"
#include "core/ComponentEx.h"
#include "engine/Routine.h"

namespace Common::Fx::AuraSky {
class Root;
}

// The map of the present area with its sky, and how far one gets on it.
class MapManager : public ComponentEx {
public:
    static constexpr const char* SFX_AURASKY_FNAME = "sfx1_AuraBattleSky_001";

    void clear();                               // the map goes
    void reset();                               // it stays
    engine::Routine setup(std::string mapCode); // the same one stays
    const std::string& LoadedMapCode() const { return loadedMapCode_; }
    void setMovableRange(float radius, float height);
    MapBoundaryMarker* BoundaryMarker() const { return boundaryMarker_.get(); } // null before the first map
    bool setActiveAuraSky(bool status);                                         // false: it hasn't come yet
    Common::Fx::AuraSky::Root* AruaSky() const;
    void clearSkybox();

    // A map's own scene for the stage's start. Battles play cut demos instead.
    void startDemo();
    void SetStartSceneCallback(std::function<void()> callback) { startSceneCallback_ = std::move(callback); }

    void eachUpdate() override;
    void destroyed() override;

private:
    void setupSkybox(engine::Object* map);
    void setupStartCut(engine::Object* map);
    void loadAuraSky();

    engine::Ref<engine::Object> mapModel_, startScene_, aura_;
    std::unique_ptr<MapBoundaryMarker> boundaryMarker_;
    std::function<void()> startSceneCallback_;
    bool useStartScene_ = false, isFirst_ = true, isStarted_ = false, isAuraAsked_ = false;
    std::string loadedMapCode_;
};

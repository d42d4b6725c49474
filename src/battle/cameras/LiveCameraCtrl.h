#pragma once
#include "battle/cameras/LiveCameraData.h"
#include "core/ComponentEx.h"
#include "math/NTweener.h"
#include <array>
#include <optional>

class LiveCameraManager;
class UnitBase;
namespace engine {
class Camera;
class FlareLayer;
}

// Moves the camera that films a special attack through its steps.
class LiveCameraCtrl : public ComponentEx {
public:
    static constexpr int UpdateOrder = 6; // after the bullets, which aim at figures that it shows elsewhere

    engine::Camera* CameraComponent() const { return camera_; }
    engine::FlareLayer* Flare() const { return flare_; }

    void setOwner(UnitBase* owner);
    // From where `previous` stands.
    void liveCameraSetup(LiveCameraManager* manager, const engine::Camera* previous,
                         const std::vector<LiveCameraData>& steps);
    void update(float dt);
    void endWaitLoop(); // goes on with what comes after the loop
    void endLiveCamera();
    bool IsBehindHer() const; // in the last part, which leads back to the battle

    struct Place {
        engine::Vector3 position;
        engine::Quaternion rotation;
    };
    // Where she is seen from the next picture on, until what comes after the loop; and the enemy whom she meets there.
    struct Stage {
        Place hers;
        engine::Ref<engine::Transform> enemy;
        Place his;
        float size = 0; // m, from his middle
    };
    void setStage(const Stage& stage);
    bool IsStaged() const { return seen_.has_value(); }
    engine::Vector3 FigurePosition() const; // as the camera sees her
    float StageDepth() const;               // from the camera to what must be seen there
    void showHer();                         // until she is put back
    void putBackFigures();

    static engine::Vector3 calcMove(const LiveCameraData& step, float share); // where it is, seen from the character
    static engine::Vector3 xzTurnMatrix(float angle, float radius);

    void created() override;
    void enabled() override;
    void started() override;
    void eachLateUpdate() override;
    void disabled() override;
    void fields(engine::Fields& f) override;

private:
    // The steps of one type, one after the other.
    class LiveProcessor {
    public:
        void setup(LiveCameraCtrl* parent, std::vector<LiveCameraData> steps, bool isWaitSignal);
        void update(float dt);
        void skip() { state_ = State::Over; }
        bool IsRunning() const { return state_ != State::Over; }

    private:
        enum class State { Idle, Move, Wait, Hold, Over };
        void beginStep(size_t index);
        void endMove();
        const LiveCameraData& step() const { return steps_[index_]; }

        LiveCameraCtrl* parent_ = nullptr;
        std::vector<LiveCameraData> steps_;
        bool isWaitSignal_ = false;
        size_t index_ = 0;
        float time_ = 0;
        State state_ = State::Over;
    };
    void place(engine::Vector3 position, engine::Vector3 lookAt, float roll);
    void placeAtEnd(const LiveCameraData& step);
    void holdOthers();
    void showFigures(); // until the next frame
    void showAt(engine::Transform* figure, const Place& place);
    void beginEffects(const LiveCameraData& step);

    engine::Ref<engine::Camera> camera_;
    engine::Ref<engine::FlareLayer> flare_;
    engine::Ref<engine::Transform> ownerTrans_;
    engine::Ref<UnitBase> owner_;
    std::optional<Stage> stage_, seen_;                                   // the next one, and that of this picture
    std::vector<std::pair<engine::Ref<engine::Transform>, Place>> shown_; // and where they belong
    std::vector<std::pair<engine::Ref<engine::Transform>, Place>> others_;
    bool wasStaged_ = false; // in the last picture
    engine::Ref<LiveCameraManager> manager_;
    std::array<LiveProcessor, 3> processList_;
    size_t currentIndex_ = 0, seenIndex_ = 0; // and whose picture shows
    bool isRunning_ = false;
    Sub::Fx::Shaker shaker_{5};
    engine::Rect viewportRect_;
};

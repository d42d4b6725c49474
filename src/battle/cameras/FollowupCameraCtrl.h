#pragma once
#include "battle/cameras/FollowupCamera.h"
#include "core/ComponentEx.h"
#include "engine/Routine.h"
#include "engine/Transform.h"
#include <functional>
#include <map>

// Plays short camera moves with the battle's camera, around a unit: where an area begins, a boss comes or falls. Then
// the camera follows its owner again.
class FollowupCameraCtrl : public ComponentEx {
public:
    static constexpr const char* NODE_NAME = "@origin";
    using Callback = std::function<void()>;

    void setup(); // loads those of every battle
    bool IsReady() const { return isReady_; }
    engine::Routine addAsyncFollowupCameras(std::vector<std::string> cameraNames);
    FollowupCamera* getFollowupCamera(const std::string& name) const; // null: there is none

    struct Play {
        std::string cameraName;
        engine::Ref<engine::Transform> target; // null: the current player
        engine::Vector3 basePosition;
        float baseRotationY = 0;
        Callback onStart = {}, onEnd = {};
    };
    void requestPlay(Play play); // an unknown one does nothing, and never calls back
    void breakFollowup();        // ends it now

    void eachLateUpdate() override;
    void destroyed() override;

private:
    using Key = FollowupCamera::FollowupData;
    struct Base {
        engine::Vector3 position;
        float turn = 0;
    };
    engine::Routine setupMain();
    engine::Routine waitLoads();
    void load(const std::string& name);
    void take(const std::string& name, engine::Object* source);
    void placeTarget(engine::Transform* parent);
    engine::Transform* nodeOf(const Key& key) const;
    Base baseOf(const Key& key) const;
    bool step(float dt); // true: that was the last one

    std::map<std::string, engine::Ref<FollowupCamera>> dataList_;
    int loading_ = 0;
    bool isReady_ = false;

    Play play_;
    engine::Ref<FollowupCamera> data_;
    engine::Ref<engine::Transform> target_; // stays at the unit's origin
    engine::Ref<engine::Transform> nowTarget_, lastTarget_;
    bool isRequestPlay_ = false;
    float lastTime_ = 0;
    int nowIndex_ = 0; // of the key that ends the present part
};

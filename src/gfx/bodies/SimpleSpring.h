#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

// Chains of bones that swing: hair, ribbons, cloth. They know no time step: all is counted in frames.
namespace SimpleSpring {

class Manager;

// A swinging bone. Its child says where its tip rests.
class Bone : public ComponentEx {
public:
    static constexpr int RESET_FRAME_MAX = 3;

    struct Parameters {
        float radius = 0.05f;                      // of its tip, where it meets a body
        float stiffnessForce = 0.01f;              // towards its rest
        float dragForce = 0.4f;                    // what is lost of the tip's motion
        engine::Vector3 springForce{0, -1e-4f, 0}; // always, in the world
    };
    const Parameters& parameters() const { return parameters_; }
    void CopyParameter(const Bone& origin) { parameters_ = origin.parameters_; }
    void SetParameter(const Parameters& parameters, Manager* manager, Bone* leftBone);
    engine::Transform* childObj() const { return child_; }
    void childObj(engine::Transform* child) { child_ = child; }

    void resetPosition(); // to its rest
    void reset() { resetPositionCounter_ = RESET_FRAME_MAX; }
    void updateSpring0(int iteration); // where the tip wants to go
    void updateSpring1();              // where it can go; turns the bone there

    void created() override;
    void started() override;
    void fields(engine::Fields& f) override;

private:
    void resizeBone();

    Parameters parameters_;
    engine::Ref<engine::Transform> child_;
    engine::Ref<Manager> manager_;
    engine::Ref<Bone> leftBone_, rightBone_; // beside it: their tips keep their distance
    engine::Vector3 boneAxis_, currTipPos_, prevTipPos_;
    engine::Quaternion localRotation_;
    float springLength_ = 0, springLeftLen_ = 0;
    int resetPositionCounter_ = 0;
};

// A ball that no tip gets into.
class Collider : public ComponentEx {
public:
    engine::Vector3 Center() const; // in the world
    float Radius() const { return radius_; }
    engine::Vector3 GetCenterPosition() const { return center_; }
    void setParameter(float radius, engine::Vector3 pos) { radius_ = radius, center_ = pos; }
    void SetRadius(float radius) { radius_ = radius; }
    void SetCenterPosition(engine::Vector3 pos) { center_ = pos; }
    void fields(engine::Fields& f) override;

private:
    engine::Vector3 center_; // is taken away from where the object stands
    float radius_ = 0.5f;
};

// Steps the bones below it, after all else has moved.
class Manager : public ComponentEx {
public:
    void setup() { settingSpringSub(transform()); }
    void settingSpringSub(engine::Transform* trm); // adds what is there to what it has
    void reset();
    const std::vector<engine::Ref<Collider>>& getColliders() const { return colliders_; }

    void enabled() override { reset(); }
    void eachLateUpdate() override;

private:
    std::vector<engine::Ref<Bone>> springBones_;
    std::vector<engine::Ref<Collider>> colliders_;
};

}

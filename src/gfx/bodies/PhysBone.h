#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

// Chains of bones that swing under springs and gravity: hair, skirts, ribbons.
namespace PhysBone {

struct RawBody;
struct RawBone;

// Puts its bone and all above it into the body, with a sphere that simulated bones stay out of.
class Collision : public ComponentEx {
public:
    float R() const { return r_; }
    void fields(engine::Fields& f) override;

private:
    float r_ = 0;
};

// Its bone swings.
class Node : public ComponentEx {
public:
    float physRate = 1; // 0: stays at rest
    float vHL = 0.5f;   // seconds in which it loses half of its speed; hair needs about 0.05
    float gRate = 1;

    Node* LeftNode() const { return leftNode_; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Node> leftNode_;
};

class Body : public ComponentEx {
public:
    float k = 300; // of the springs
    engine::Vector3 g{0, -5, 0};

    Body();
    ~Body() override;
    void setup(); // once, with the whole character in its rest pose
    void reset(); // at rest in the present pose
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct Elem {
        engine::Ref<engine::Transform> trans;
        engine::Ref<Node> node;
        RawBone* rawBone = nullptr;
    };
    struct Records;
    std::vector<engine::Transform*> gather() const;
    void link(const std::vector<engine::Transform*>& bones);
    void refreshBone(bool flashNodes);
    void fallbackPhys2Bone();

    float forceResetLength_ = 10, maxDeltaT_ = 0.03f;
    int maxItrNum_ = 7;
    std::vector<Elem> elems_;
    std::unique_ptr<Records> records_; // from `setup` on
};

// Sets a body up by itself.
class AwakePhysBoneBody : public engine::Component {
public:
    void created() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Body> body_;
};

}

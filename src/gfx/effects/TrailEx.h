#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"

namespace engine {
class MeshFilter;
class MeshRenderer;
}

namespace Common::Fx {

// A ribbon behind a moving object. It remembers where the object was, a pair of vertices for each place, the newest
// first; the oldest piece shrinks instead of vanishing. The shader gives the pairs their width, and takes them as they
// are in the world.
class TrailEx : public ComponentEx {
public:
    void refreshPropBlock(); // after a change of colour or width
    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void copyPair(int from, int to);
    void takeSamples(float& step);
    void moveHead();
    void shrinkEnd(float step);
    void writeCoordinates();

    engine::Ref<engine::Material> material_;
    float delayTLen_ = 0.8f; // seconds
    int segmentNum = 10;     // pairs, at least 2
    engine::Ref<engine::MeshRenderer> meshRenderer_;
    engine::Ref<engine::MeshFilter> meshFilter_;
    engine::Colour color_ = engine::Colour::white();
    float width_ = 0.2f, zOffset_ = -0.007f, curveOffset_ = 0.02f;
    float minSpd_ = 1, maxSpd_ = 5;     // what the shader sees as 0 and 1
    bool useRepeatPatternMode_ = false; // the texture stays where the object flew, and repeats
    float uvRepeatLen_ = 1;

    engine::Ref<engine::Mesh> mesh_;
    std::vector<engine::Vector3> vert_, nml_;
    std::vector<engine::Vector4> tng_;
    std::vector<engine::Vector2> uv0_, uv1_; // along and side; speed and age
    std::vector<float> spd_, len_;           // by pair; len_[k] leads from pair k - 1 to pair k
    float migrationLen_ = 0;                 // how far it flew, within one repetition
    float tRate_ = 0, tCnt_ = 0;             // since the last sample: in segments, in seconds
    int useLineNum_ = 2;                     // pairs that show
    bool isPlaced_ = false;
};

}

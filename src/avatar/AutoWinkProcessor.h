#pragma once
#include "core/FSMBase.h"
#include "engine/Ref.h"
#include <map>
#include <string>

namespace engine {
class SkinnedMeshRenderer;
}

namespace Common::Avatar {

// Lets a face blink by itself, from whatever expression it shows.
class AutoWinkProcessor {
public:
    explicit AutoWinkProcessor(engine::SkinnedMeshRenderer* face);

    void play();  // begins, unless the eyes are shut
    void reset(); // ends: a motion moves the face
    void update();

    bool Enable = true; // off: no new wink begins

private:
    struct Shape {
        int index = -1;
        float open = 0, close = 100;
    };

    void calcWinkParam();
    int onIdle(int signal);
    int onWink(int signal);
    float weightAt(const Shape& shape, float time) const;
    void set(const Shape& shape, float weight);

    engine::Ref<engine::SkinnedMeshRenderer> targetMesh_;
    std::map<std::string, int> winkShapeIndexMap_;
    bool isAutoWink_ = false;
    float idleTimeCnt_ = 0, winkTimeCnt_ = 0;
    Shape main_;  // the lids
    Shape other_; // the expression that gives way to them, where there is one
    StateMachineBase::FSMBase state_;
};

}

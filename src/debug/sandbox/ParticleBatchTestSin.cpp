// Something that bobs, eight frames up and down.
#include "engine/Math.h"
#include "engine/Object.h"
#include "engine/Transform.h"
#include <cmath>
#include <numbers>

class ParticleBatchTestSin : public engine::Component {
public:
    void eachUpdate() override {
        engine::Vector3 place = target_->transform()->localPosition();
        place.y = std::sin(float(frameCount_) * 0.125f * 2 * std::numbers::pi_v<float>) * 0.05f;
        target_->transform()->setLocalPosition(place);
        ++frameCount_;
    }
    void fields(engine::Fields& f) override {
        f("target_", target_);
        f("frameCount_", frameCount_);
    }

private:
    engine::Ref<engine::Object> target_;
    int frameCount_ = 0;
};

COMPONENT(ParticleBatchTestSin)

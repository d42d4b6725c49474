#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Camera;
}

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

class HexGround;

namespace Ground {

// For developers: a ground with all kinds of cells, without a map.
class Tester : public ComponentEx {
public:
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<HexGround> target_;
    engine::Ref<engine::Camera> camera_;
    int cellNumX_ = 10, cellNumZ_ = 10;
    int searchPtX_ = 0, searchPtY_ = 0, searchRange_ = 0;
};

}
}

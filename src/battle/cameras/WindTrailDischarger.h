#pragma once
#include "battle/cameras/WindTrail.h"
#include "core/containers/GameObjPool.h"

// The streaks of a battle, eight at most. Further ones aren't shown.
class WindTrailDischarger {
public:
    using Done = engine::Stream<engine::Unit>;
    ~WindTrailDischarger() { stopAll(); }
    Done setup(engine::Transform* root);
    WindTrailParam& WorkParam() { return workParam_; } // to fill and play
    Done play(engine::Transform* parent, const WindTrailParam& param, StopHandle stop = nullptr);
    Done play(engine::Transform* parent, engine::Colour color, const engine::Gradient* colorGradient, float duration,
              StopHandle stop);
    void stopAll();

private:
    using Look = std::function<WindTrailParam(const WindTrailParam& own)>;
    Done playAs(engine::Transform* parent, Look look, StopHandle stop);

    using Pool = Container::GameObjPool<WindTrail>;
    std::shared_ptr<Pool> pool_ = std::make_shared<Pool>(); // empty until it is loaded
    WindTrailParam workParam_;
};

#pragma once
#include "engine/Stream.h"

namespace Timer {

// What loading bars show: it moves evenly towards the real progress, which comes in jumps. Make it with
// `std::make_shared`, since its stream outlives whoever made it.
class ProgressValue : public std::enable_shared_from_this<ProgressValue> {
public:
    ProgressValue(double limit, double minSpeed); // amounts; 0.01 per second is the fastest slowest pace

    double Value() const { return clamp(current_ / limit_, 0., 1.); }
    engine::Reactive<double>& ValueProperty() { return valueProperty_; }

    void update(double additive, bool isImmediate = false);
    void updateNext(double nextTarget);
    void updateLimit(bool isImmediate = false) { update(limit_, isImmediate); }
    engine::Stream<double> start(); // from 0, until all is reached
    void updateValue();             // one frame of the way

    template <typename T>
    static T clamp(T value, T min, T max) {
        return value < min ? min : value > max ? max : value;
    }

private:
    engine::Routine run(engine::Observer<double> observer, engine::CancelFlag cancel);
    void aim();

    double limit_;
    double current_ = 0, target_ = 0;
    double leftTime_ = 0; // seconds until `target_` is reached
    double minSpeed_;
    double timeLength_ = 0.4; // no move takes longer
    engine::Reactive<double> valueProperty_;
};

}

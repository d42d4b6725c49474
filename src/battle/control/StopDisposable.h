#pragma once
#include <memory>

// Ends an effect that somebody else plays. The effect holds it too, and looks at it in each frame.
class StopDisposable {
public:
    bool IsDisposed() const { return isDisposed_; }
    void Dispose() { isDisposed_ = true; }
    void reset() { isDisposed_ = false; }

private:
    bool isDisposed_ = false;
};
using StopHandle = std::shared_ptr<StopDisposable>;

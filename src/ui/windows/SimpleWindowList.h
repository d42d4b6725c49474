#pragma once
#include "engine/Ref.h"
#include <deque>
#include <functional>

namespace Sub::UI::SimpleWindow {

class SimpleWindow;

// Shows windows one after another. Its owner calls `update` once a frame.
class SimpleWindowList {
public:
    using Opener = std::function<SimpleWindow*()>; // may open none: the next one follows
    using Callback = std::function<void()>;

    ~SimpleWindowList() { Dispose(); }
    void add(Opener opener) { list_.push_back(std::move(opener)); }
    void play() { isPlaying_ = true; }
    void update();
    void forceClose(bool doCallback = false); // those that wait stay, for another `play`
    void forceClear();                        // nothing while it plays
    void setFinishCallback(Callback callback) { callback_ = std::move(callback); }
    int Count() const { return int(list_.size()); } // those that wait
    bool IsFinish() const { return !window_ && list_.empty(); }
    void Dispose();

private:
    void finish();
    void closeWindow();

    std::deque<Opener> list_;
    engine::Ref<SimpleWindow> window_;
    Callback callback_;
    bool isPlaying_ = false;
};

}

#pragma once
#include "core/ComponentEx.h"

namespace Common::UI {

// Takes its object out of view while more windows are open than when it was made, or fewer. It rests at its parent's
// origin.
class WindowAvoider : public ComponentEx {
public:
    // Something else that counts as a window until it is disposed.
    class CWHandle {
    public:
        CWHandle() { ++customWinCnt_; }
        ~CWHandle();
        CWHandle(const CWHandle&) = delete;
        void Dispose();

    private:
        bool isDisposed_ = false;
    };
    static std::unique_ptr<CWHandle> countCustomWindow() { return std::make_unique<CWHandle>(); }
    static int WinCnt();

    void created() override { firstWinCnt_ = WinCnt(); }
    void eachLateUpdate() override;

private:
    static inline int customWinCnt_ = 0;
    int winExistFCnt_ = 0; // frames with another number of windows
    int firstWinCnt_ = 0;
};

}

#pragma once
#include "core/ComponentEx.h"

namespace Common {

// Tells the player when the back key did nothing. There is one in each scene that wants it.
class BackKeyChecker : public ComponentEx {
public:
    static engine::Ref<BackKeyChecker> Inst(); // may be null
    static void tellBackKeyProcIsDone();       // for screens that take the key without a listener's own check

    void created() override;
    void eachUpdate() override;

private:
    void clear();

    bool statCache_[3] = {}; // taps that nobody has taken yet; the first one is this frame's
    int clearFCnt_ = 0;      // frames in which taps don't count
};

}

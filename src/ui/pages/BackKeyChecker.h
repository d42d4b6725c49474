#pragma once

namespace Common {

// Tells the player when the back key did nothing. Nobody has built it yet.
class BackKeyChecker {
public:
    static void tellBackKeyProcIsDone() {}
};

}

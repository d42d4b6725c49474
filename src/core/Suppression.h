#pragma once

namespace Common {

// What the server keeps closed for maintenance. So far it only tells whether stages can be played at all.
class Suppression {
public:
    static inline bool isEnablePlayStage_g = false;
};

}

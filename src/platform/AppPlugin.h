#pragma once
#include <cstdint>

namespace Hvc {

// What the native helper library of the phone gave. Its table reader is PrmTbl.h.
class AppPlugin {
public:
    static void render(int) {} // no render event exists
    // Four numbers that tell devices' files of different purposes apart.
    static uint32_t uidCalc1(int id) { return uidCalc(id, 0); }
    static uint32_t uidCalc2(int id) { return uidCalc(id, 1); }
    static uint32_t uidCalc3(int id) { return uidCalc(id, 2); }
    static uint32_t uidCalc4(int id) { return uidCalc(id, 3); }

private:
    static uint32_t uidCalc(int id, int word);
};

}

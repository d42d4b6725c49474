#pragma once
#include <cstdint>

// What the native helper library of the phone gave. Its table reader is PrmTbl.h.
namespace Hvc::AppPlugin {

inline void render(int) {} // no render event exists

// Four numbers that tell devices' files of different purposes apart.
uint32_t uidCalc1(int id);
uint32_t uidCalc2(int id);
uint32_t uidCalc3(int id);
uint32_t uidCalc4(int id);

}

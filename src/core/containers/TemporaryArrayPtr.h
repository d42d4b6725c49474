#pragma once

namespace Core::Memory {

// One scratch buffer that always lies at the same place, for one user at a time on the main thread.
class TemporaryArrayPtr {
public:
    static constexpr int DATA_BYTE_LENGTH = 10240;

    static void* getPtr(int size); // null, and a report, where it is too small or lent out already
    static void free();
    static void forceFreeWithNoCheck() { isUsed_g = false; }

private:
    static inline bool isUsed_g = false;
};

}

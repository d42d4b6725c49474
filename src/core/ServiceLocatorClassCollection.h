#pragma once
#include "engine/ClassInfo.h"

// The classes that have a service at the moment, but for the root itself.
class ServiceLocatorClassCollection {
public:
    struct Type {
        const engine::ClassInfo& (*info)();
        void (*clear)();
    };

    static void regist(const Type& type);
    static void unregist(const Type& type);
    static void release(); // one that fails is reported and doesn't stop the others
    static int Count();
};

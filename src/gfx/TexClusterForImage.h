#pragma once
#include <cstdint>

namespace TexClusterForImage {

// Keeps the pictures of widgets. Nobody has built it yet: it holds none.
class ManagerRoot {
public:
    explicit ManagerRoot(int64_t cacheLimit) : cacheLimit_(cacheLimit) {}
    int64_t CacheLimit() const { return cacheLimit_; } // in texels
    void update() {}
    void unloadUnused() {}
    void Dispose() {}

private:
    int64_t cacheLimit_;
};

}

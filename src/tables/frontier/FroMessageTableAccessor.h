#pragma once
#include "base/Hash.h"
#include <memory>
#include <string>
#include <string_view>

// Texts of frontier maps. Each map has a table of its own, and one of them is open at a time.
class FroMessageTableAccessor {
public:
    FroMessageTableAccessor();
    ~FroMessageTableAccessor();
    std::string getMessage(std::string_view key, base::Hash mapId);
    void release();

private:
    struct Body;
    std::unique_ptr<Body> body_;
    base::Hash bodyMapId_;
};

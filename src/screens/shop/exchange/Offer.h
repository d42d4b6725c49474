#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace WebApi::Decoder {
class CommonItemExchangeGroupType;
}

namespace Common::ItemShop {

// So many of one thing for so many of another, as the server offers it now.
struct Offer {
    std::string exchangeId, catalogId, materialId, lockMessage;
    int64_t amount = 1, costAmount = 0, remainCount = -1; // below 0: without end
    std::optional<int64_t> limitType;                     // 1: it never comes back
    int64_t resetAt = 0;                                  // 0: never
    bool isNew = false, isLocked = false;
    float sortPriority = 0;
};

struct Group {
    std::string id;
    int64_t expireAt = 0; // 0: never
    std::vector<Offer> items;
    explicit Group(const WebApi::Decoder::CommonItemExchangeGroupType& record);
    Group() = default;
};

}

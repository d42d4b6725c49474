#pragma once
#include <optional>
#include <string>

// Who sent the player to the store, as the store tells it at the installation.
class UserFromAttributeData {
public:
    std::optional<std::string> fromCode, fromParam, fromAffiliate;
};

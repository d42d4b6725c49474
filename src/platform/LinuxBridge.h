#pragma once
#include "platform/Bridge.h"

namespace Platform {

// What this machine can answer. What it can't do, it refuses: web pages inside the game, packages, the pen, the Wi-Fi
// switch, social posts, saved games, date picker and review.
class LinuxBridge final : public Bridge {
public:
    base::Value call(std::string_view type, std::string_view method, Arguments arguments) override;
    base::Value field(std::string_view type, std::string_view name) override;
};

}

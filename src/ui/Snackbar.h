#pragma once
#include <string_view>

namespace Common::Snackbar {

// A line at the lower edge of the screen. Until its display is built it stands in the log.
class Root {
public:
    static void show(std::string_view mes, bool withQueue);
};

}

#pragma once
#include <string_view>

namespace Common::Toast {

enum class Mode { Normal = 0, Important = 1, Gorgeous = 2 };

// Short messages over any screen. Until their display is built they stand in the log.
class Root {
public:
    static void show(Mode mode, std::string_view mes, bool withQueue);
};

}

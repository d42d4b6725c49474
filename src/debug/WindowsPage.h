#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Button;
class Text;
}

namespace Debug {

// Opens windows in every way, and writes what came of them.
class WindowsPage : public ComponentEx {
public:
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void tell(const std::string& what);

    engine::Ref<engine::Text> report_, count_;
    engine::Ref<engine::Button> ask_, message_, two_, broken_, behind_, time_;
    std::vector<std::string> lines_;
    int presses_ = 0;
};

}

#pragma once
#include "core/ComponentEx.h"
#include <string>
#include <unordered_map>

namespace Common {

// Lets animation events play sound effects by name.
class Sound4Anim : public ComponentEx {
public:
    void playSE(const std::string& name);
    void playLoopSE(const std::string& name); // one of each name: an earlier one stops
    void stopLoopSE(const std::string& name);
    void stopAllLoopSe();

    void disabled() override;
    void destroyed() override { stopAllLoopSe(); }
    void fields(engine::Fields& f) override;

private:
    bool stopWhenDisabled_ = false;
    std::string playWhenDisabled_;
    std::unordered_map<std::string, int> loopSeHandle_;
};

}

#pragma once
#include <memory>
#include <vector>

class WaveGroup;
namespace base {
class Value;
}

// Which groups of enemies have come, area by area, and who of them fell.
class DefeatLog {
public:
    void addWaveGroup(std::shared_ptr<const WaveGroup> group);
    base::Value toListForApi() const;

private:
    struct AreaLog {
        int area;
        std::vector<std::shared_ptr<const WaveGroup>> list;
    };
    std::vector<AreaLog> areas_;
};

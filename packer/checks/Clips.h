#pragma once
#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>

namespace engine {
class AnimatorController;
class Object;
struct ControllerData;
}

namespace packer {

// Whether there is what clips move and call: the game passes over all else. A controller can play in several templates,
// and whatever it names has to be in one of them.
class Clips {
public:
    void look(const engine::Object& made); // at all that plays in a template
    void tell(const std::filesystem::path& file, const engine::AnimatorController& controller) const;

private:
    std::map<std::shared_ptr<const engine::ControllerData>, std::set<std::string>> missing_; // everywhere so far
};

}

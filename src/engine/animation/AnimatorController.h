#pragma once
#include "engine/Asset.h"
#include "engine/animation/ControllerData.h"

namespace engine {

class AnimatorOverrides;

// What an animator plays, as an asset.
class AnimatorController : public Asset {
public:
    AnimatorController() = default;
    explicit AnimatorController(std::shared_ptr<const ControllerData> data) : data_(std::move(data)) {}

    const std::shared_ptr<const ControllerData>& data() const { return data_; } // null: it has no states
    virtual const AnimatorOverrides* asOverrides() const { return nullptr; }

protected:
    std::shared_ptr<const ControllerData> data_;
};

// A clip of the controller and what is played in its place; none: the clip itself.
struct ClipOverride {
    std::shared_ptr<const ClipData> clip, replacement;
};

// The states of another controller with clips of its own. Every one over the same base lists the same clips in the same
// order. A list is plain data: it can be put together on any thread.
class AnimatorOverrides : public AnimatorController {
public:
    explicit AnimatorOverrides(const AnimatorController& base);
    const AnimatorOverrides* asOverrides() const override { return this; }

    std::vector<ClipOverride> overrides() const;
    void apply(const std::vector<ClipOverride>& changes); // only these change; states and times stay

    uint32_t version() const { return version_; } // another number after each change
    const std::vector<std::shared_ptr<const ClipData>>& replacements() const { return replacements_; } // by clip

private:
    std::vector<std::shared_ptr<const ClipData>> replacements_;
    uint32_t version_ = 1;
};

}

#pragma once
#include "engine/ClipData.h"
#include "engine/Ref.h"
#include <memory>

namespace engine {

// A clip as an asset. What it holds is shared and never changes.
class AnimationClip : public Target {
public:
    AnimationClip() : AnimationClip(std::make_shared<ClipData>()) {}
    explicit AnimationClip(std::shared_ptr<const ClipData> data) : data_(std::move(data)) {}

    const std::string& name() const { return data_->name; }
    float length() const { return data_->length; } // seconds
    bool isLoop() const { return data_->loop; }
    const std::shared_ptr<const ClipData>& data() const { return data_; }

private:
    std::shared_ptr<const ClipData> data_;
};

}

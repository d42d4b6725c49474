#pragma once
#include "engine/Asset.h"
#include "engine/animation/ClipData.h"
#include <memory>

namespace engine {

// A clip as an asset. What it holds is shared and never changes.
class AnimationClip : public Asset {
public:
    AnimationClip() : AnimationClip(std::make_shared<ClipData>()) {}
    explicit AnimationClip(std::shared_ptr<const ClipData> data) : Asset(data->name), data_(std::move(data)) {}

    float length() const { return data_->length; } // seconds
    const std::shared_ptr<const ClipData>& data() const { return data_; }

private:
    std::shared_ptr<const ClipData> data_;
};

}

#pragma once
#include "base/OrderedMap.h"
#include "engine/Stream.h"
#include "gfx/textures/MergedTex.h"

namespace MergedTex {
class MergedImageTexObj;
}

namespace TexClusterForImage {

// Puts small pictures of widgets into an atlas: one load after the other, and all who want the same picture get it
// together.
class ManagerOfMergedTex {
public:
    ManagerOfMergedTex(int textureWidth, uint8_t minElemHBitIndex, uint8_t maxElemHBitIndex, int textureNum);

    void add(const std::string& name, MergedTex::MergedImageTexObj* image, std::function<void()> completeCallback);
    void remove(MergedTex::MergedImageTexObj* image); // also one that still waits
    void update();                                    // once a frame
    MergedTex::Manager& MergedTexManager() { return mergedTexManager_; }
    void showDebugGUI() { mergedTexManager_.showDebugGUI(1); }

private:
    struct Node {
        engine::Ref<MergedTex::MergedImageTexObj> image;
        std::function<void()> complete;
    };
    engine::Ref<engine::Texture2D> loadTexture(const std::string& name);
    void finish(const std::string& name);

    MergedTex::Manager mergedTexManager_;
    base::OrderedMap<std::string, std::vector<Node>> loadingQueue_; // by picture
    engine::Serial asyncLoadingProcess_;
    std::string asyncLoadingTexName_; // empty: nothing loads
    engine::Ref<engine::Texture2D> asyncLoadingResultTex_;
    int64_t lastUpdateFrameCount_ = -1;
};

}

#pragma once
#include "base/OrderedMap.h"
#include "engine/Stream.h"
#include "gfx/textures/TexClusterForImage.h"
#include <list>

namespace engine {
class Texture;
}

namespace TexClusterForImage {

// Loads whole textures and keeps them up to a number of texels, the one that was asked for last the longest.
class ManagerOfDirect : public std::enable_shared_from_this<ManagerOfDirect> {
public:
    explicit ManagerOfDirect(int64_t maxTextureCacheSize) : maxTextureCacheSize_(maxTextureCacheSize) {}

    void add(const std::string& name, const std::string& abName, uint64_t key,
             const std::shared_ptr<Handler::Claim>& claim);
    void remove(Handler::Claim& claim);
    void unloadUnused();
    void Dispose();

private:
    friend struct Handler::Claim;
    struct TexData {
        uint64_t key;
        std::string name, abName;
        engine::Serial load = {};
        engine::Ref<engine::Texture> tex = {}; // null: still loading
        std::vector<std::weak_ptr<Handler::Claim>> waiting = {};
        int users = 0; // who show it or wait for it
    };
    using Data = std::shared_ptr<TexData>;

    static engine::Stream<engine::Ref<engine::Texture>> textureOf(const TexData& data);
    void finish(const Data& data, engine::Ref<engine::Texture> texture);
    bool clear(const Data& data); // false: it is in use
    void makeRoom();

    int64_t maxTextureCacheSize_, textureCacheSize_ = 0;
    base::OrderedMap<uint64_t, Data> texDatas_;
    std::list<Data> cached_; // the loaded ones, the least recently used first
};

// What a widget shows or waits for.
struct Handler::Claim {
    engine::Ref<MergedTex::MergedImageTexObj> image;
    HandlerState state = HandlerState::NoImage;
    std::function<void()> complete = {};
    std::shared_ptr<ManagerOfDirect::TexData> data = {};

    void show(); // and tells
};

}

/*
 * Loads whole textures, one for each key, shares them among widgets and keeps unused ones while
 * there is room. A claim given to add is either shown at once or queued; the load starts at the
 * end of the frame and leads to finish, which serves the queue and then makes room. The count of
 * users protects an entry, since clear refuses to drop one that has any. The manager has to be
 * held by a shared_ptr, as finish takes one to itself.
 */
#include "gfx/textures/ManagerOfDirect.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "assets/SceneResources.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "engine/drawing/ImageFilter.h"
#include "engine/files/Bundle.h"
#include "gfx/textures/MergedImageTexObj.h"

namespace TexClusterForImage {

using engine::Ref;
using engine::Stream;
using engine::Texture;
using engine::Texture2D;

// Widened before multiplying: 65536 by 65536 is 4294967296, too much for 32 bits.
static int64_t texelsOf(const Texture& texture) { return int64_t(texture.width()) * texture.height(); }

void ManagerOfDirect::add(const std::string& name, const std::string& abName, uint64_t key,
                          const std::shared_ptr<Handler::Claim>& claim) {
    Data data;
    if (const Data* known = texDatas_.find(key)) data = *known;
    const bool isNew = !data;
    if (isNew) texDatas_.set(key, data = Data(new TexData{key, name, abName}));
    // The claim must have been given up with remove before, or its former entry would keep a user
    // too many.
    claim->data = data;
    data->users++;
    if (data->tex) {
        // Moves it to the end of the list, the last place where makeRoom looks.
        cached_.remove(data);
        cached_.push_back(data);
        return claim->show();
    }
    data->waiting.push_back(claim);
    // One load serves all who ask for the key meanwhile.
    if (!isNew) return;
    const auto arrived = [this, weak = std::weak_ptr(data)](const Ref<Texture>& texture) {
        // The entry may have been dropped during the load. The test of tex lets the first result
        // count, so that the end of the stream, which also reports null, doesn't bring in the
        // placeholder.
        if (const Data loaded = weak.lock(); loaded && !loaded->tex) finish(loaded, texture);
    };
    engine::track<Ref<Texture>>(
        data->load, engine::frameEnd().flatMap([weak = std::weak_ptr(data)](engine::Unit) {
            const Data wanted = weak.lock();
            return wanted ? textureOf(*wanted) : Stream<Ref<Texture>>::empty();
        }),
        arrived, [arrived](std::exception_ptr) { arrived(nullptr); }, [arrived] { arrived(nullptr); });
}

Stream<Ref<Texture>> ManagerOfDirect::textureOf(const TexData& data) {
    const auto plain = [](const Ref<Texture2D>& texture) { return Ref<Texture>(texture.get()); };
    if (data.abName.empty()) {
        const auto load = SceneResources::loadAsync<Texture2D>(data.name);
        return load ? load->map(plain) : Stream<Ref<Texture>>::empty();
    }
    const std::string bundle = Configs::AssetPathConverter()->convertAssetBundlePath(data.abName);
    return IO::AsyncAssetLoader::loadAssetBundleAssetAsync<Texture2D>(bundle, data.name).map(plain);
}

// Stands in for a picture that isn't there, and bears its name.
static Ref<Texture> placeholder(const std::string& name) {
    // A copy of its own can be named and later unloaded without touching the shared picture.
    const Ref<Texture2D> source = engine::Resources::load<Texture2D>("NotFoundTex");
    Ref<engine::RenderTexture> copy = new engine::RenderTexture(source->width(), source->height());
    engine::Paint::copy(source, copy);
    copy->setName(name);
    return Ref<Texture>(copy.get());
}

void ManagerOfDirect::finish(const Data& data, Ref<Texture> texture) {
    if (!texture) {
        Diagnostics::Error::warn("texture is not found: texName=\"" + data->name + "\" abName=\"" + data->abName +
                                 "\"");
        texture = placeholder(data->name);
    }
    // Entered before the claims are told, so that a callback that asks for the same key finds it
    // loaded.
    data->tex = texture;
    cached_.push_back(data);
    textureCacheSize_ += texelsOf(*texture);
    // What they do may release other widgets and unload pictures.
    const auto self = shared_from_this();
    // A claim may have been released or given another picture by a callback before it; both are
    // passed over.
    for (const auto& weak : std::exchange(data->waiting, {}))
        if (const auto claim = weak.lock(); claim && claim->data == data) claim->show();
    makeRoom();
}

void ManagerOfDirect::makeRoom() {
    // Goes through a copy, because clear takes entries out of the list. With a limit of 4000000
    // texels, four pictures of 1024 by 1024 make 4194304; dropping the oldest unused one leaves
    // 3145728, and it stops.
    for (const Data& data : std::list(cached_)) {
        if (textureCacheSize_ <= maxTextureCacheSize_) return;
        clear(data);
    }
    if (textureCacheSize_ > maxTextureCacheSize_)
        Diagnostics::Error::warn(base::format("テクスチャキャッシュメモリ不足　: {0}/{1}",
                                              std::to_string(textureCacheSize_), std::to_string(maxTextureCacheSize_)));
}

// Emptying the claim first makes a second call harmless. A loaded picture stays in the cache even
// without users, while one still loading is dropped with its last claim.
void ManagerOfDirect::remove(Handler::Claim& claim) {
    const Data data = std::exchange(claim.data, nullptr);
    if (!data) return;
    data->users--;
    if (data->tex) {
        if (claim.image) claim.image->__releaseSpriteCore__();
    } else {
        std::erase_if(data->waiting, [&](const auto& waits) { return waits.lock().get() == &claim; });
        clear(data); // nobody waits for it any more
    }
}

bool ManagerOfDirect::clear(const Data& data) {
    if (data->users != 0) return false;
    texDatas_.erase(data->key);
    data->load = nullptr;
    if (data->tex) {
        // Subtracted before unloading, as the size is read from the texture itself.
        textureCacheSize_ -= texelsOf(*data->tex);
        engine::Bundle::unload(data->tex);
        cached_.remove(Data(data));
    }
    return true;
}

void ManagerOfDirect::unloadUnused() {
    for (const Data& data : std::list(cached_)) clear(data);
}

void ManagerOfDirect::Dispose() {
    // Stops the loads and empties the queues first, so that nobody is called back any more.
    for (const auto& [key, data] : base::OrderedMap(texDatas_)) {
        data->load = nullptr;
        data->waiting.clear();
    }
    unloadUnused();
    cached_.clear();
}

}

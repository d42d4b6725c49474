/*
 * Replaces the sprites of a random number of the given images with randomly chosen ones from asset
 * bundles. It does so only where the session keeper has IsFrontierPlaying set; otherwise, or when
 * the draw comes out as none, the stream returned just holds a value. Names are drawn before
 * loading, places only after every load has ended.
 */
#include "boot/ResumeSelector.h"
#include "app/Configs.h"
#include "app/SessionKeeper.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "core/Singleton.h"
#include "core/Statics.h"
#include "engine/Random.h"
#include "engine/widgets/Image.h"
#include "tables/PregameDefinesTableAccessor.h"

using engine::Ref;
using engine::Sprite;
using engine::Stream;
using engine::Unit;

static constexpr std::string_view imageNames_g[] = {"ins1_001", "ins1_002", "ins1_003"}; // the screen's own

Stream<Unit> ResumeSelector::load(const std::vector<Ref<engine::Image>>& images) {
    const Stream<Unit> nothing = Stream<Unit>::value({});
    auto* keeper = dynamic_cast<Config::SessionKeeper*>(Configs::SessionKeeper().get());
    if (images.empty() || !keeper || !keeper->IsFrontierPlaying) return nothing;

    std::vector<std::string> names =
        Singleton<PregameDefinesTableAccessor>::Instance()->getStringArray("resume_ids").toArray();
    // The screen's own pictures are taken out, so that none is drawn as a replacement.
    std::erase_if(names, [](const std::string& name) {
        return std::find(std::begin(imageNames_g), std::end(imageNames_g), name) != std::end(imageNames_g);
    });
    Container::Statics::shuffle(names);
    // The upper bound is exclusive: three images give 0 to 3. The smaller size counts, since
    // resize would otherwise append empty names.
    names.resize(std::min(size_t(engine::Random::range(0, int(images.size()) + 1)), names.size()));
    if (names.empty()) return nothing;

    std::vector<Stream<Ref<Sprite>>> loads;
    for (const std::string& name : names)
        loads.push_back(IO::AsyncAssetLoader::loadAssetBundleAssetAsync<Sprite>(
            Configs::AssetPathConverter()->convertAssetBundlePath(name), name));
    return engine::whenAll(loads).map([images](const std::vector<Ref<Sprite>>& pictures) {
        // A copy, as the captured vector is const. There are no more pictures than places, because
        // the names were cut to at most images.size().
        std::vector<Ref<engine::Image>> places = images;
        Container::Statics::shuffle(places);
        for (size_t i = 0; i < pictures.size(); i++)
            if (places[i]) places[i]->setSprite(pictures[i]);
    });
}

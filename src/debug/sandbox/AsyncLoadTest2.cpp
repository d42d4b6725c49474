// Pictures out of one bundle, which is opened for them.
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "debug/sandbox/AsyncLoadTest.h"
#include "engine/files/Bundle.h"
#include "engine/widgets/Gui.h"

namespace Sandbox {

// Each way opens the bundle anew and reads textures from it by name. Unlike in the base, clear
// also unloads the textures that were shown.
class AsyncLoadTest2 : public AsyncLoadTestBase {
    static constexpr const char* textures_g[] = {"bun0_0_001_1_tex", "bun0_1_001_1_tex", "bun0_1_002_1_tex"};
    using Load = engine::Stream<Texture>;
    using Bundles = AsyncAssetLoaderExtension::Bundles;

    static Bundles open() {
        return IO::AsyncAssetLoader::loadAssetBundleAsync(
            Configs::AssetPathConverter()->convertAssetBundlePath("unitAssets"));
    }
    static Load load(const Bundles& bundle, size_t i) {
        return AsyncAssetLoaderExtension::loadAsync<engine::Texture>(bundle, textures_g[i]);
    }
    // Shows the picture in passing and hands it on, so the stream can still be joined with others
    // or awaited.
    Load showing(const Load& load, size_t place) {
        return load.doOnValue([this, place](const Texture& texture) { show(place, texture); });
    }

    void clear() override {
        for (const auto& image : imgaes_) {
            // Held here because the image lets go of it on the next line, before it is unloaded.
            Texture texture = image->texture();
            image->setTexture(nullptr);
            engine::Bundle::unload(texture);
        }
        // The base comes last and ends the load that is still running.
        AsyncLoadTestBase::clear();
    }

    void showButtons() override {
        if (button("消去")) clear();
        if (button("AB読み込みだけ")) {
            clear();
            track<IO::SharedBundle>(open());
        }
        if (button("単一読み込み")) {
            clear();
            track<Texture>(showing(load(open(), 0), 0));
        }
        if (button("複数読み込み [並行]")) {
            clear();
            // Shared, so that the three loads use one opening of the bundle and don't each start
            // their own.
            const Bundles bundle = open().share();
            // Each picture is shown as soon as it comes; whenAll only keeps the whole tracked
            // until the last.
            track<std::vector<Texture>>(engine::whenAll<Texture>(
                {showing(load(bundle, 0), 0), showing(load(bundle, 1), 1), showing(load(bundle, 2), 2)}));
        }
        if (button("複数読み込み [並行] + 結果は[同期]")) {
            clear();
            const Bundles bundle = open().share();
            // Here the loads don't show anything themselves, so the pictures appear together when
            // all have come.
            track<std::vector<Texture>>(engine::whenAll<Texture>({load(bundle, 0), load(bundle, 1), load(bundle, 2)}),
                                        [this](const std::vector<Texture>& all) {
                                            for (size_t i = 0; i < all.size(); ++i) show(i, all[i]);
                                        });
        }
        if (button("順次読み込み")) loadSequential();
        if (button("コールーチンと組み合わせ")) start(loadInRoutine());
        engine::Gui::beginRow();
        if (button("エラー発生")) {
            clear();
            // Place 100 doesn't exist among the images, so at() throws inside the stream, after a
            // load that went well.
            track<Texture>(showing(load(open(), 0), 100));
        }
        if (button("全て読み込み")) loadAll();
        engine::Gui::endRow();
    }

    void loadSequential() {
        clear();
        // Steps are functions and not streams, because the accessor they load from is there only
        // once the bundle is open.
        std::vector<std::function<Load(IO::AssetBundleAccessor&)>> steps;
        for (size_t i = 0; i < std::size(textures_g); ++i)
            steps.emplace_back([this, i](IO::AssetBundleAccessor& bundle) {
                return showing(bundle.loadAsync<engine::Texture>(textures_g[i]), i);
            });
        track<Texture>(AsyncAssetLoaderExtension::loadSequential<Texture>(open(), steps));
    }

    // The bundle is its loader's until somebody takes it; given back also when the routine is stopped.
    struct Kept {
        IO::SharedBundle bundle;
        std::shared_ptr<IO::AssetBundleAccessor> accessor;
        // Both are kept: the accessor to load with, the bundle to give back in the destructor.
        void take(const IO::SharedBundle& from) { bundle = from, accessor = from->getDisposable(); }
        ~Kept() {
            // Nothing was taken if the bundle never came.
            if (bundle) bundle->Dispose();
        }
    };
    engine::Routine loadInRoutine() {
        clear();
        // Owned by the routine and by the lambda below together, so the bundle is given back when
        // the last of them is gone, whether the routine ends, returns early or is stopped.
        const auto kept = std::make_shared<Kept>();
        // Taken while the value passes through, so that it is already held when the routine goes
        // on.
        co_await open().doOnValue([kept](const IO::SharedBundle& bundle) { kept->take(bundle); });
        // The stream can end without a bundle, and then there is nothing to load from.
        if (!kept->accessor) co_return;
        for (size_t i = 0; i < std::size(textures_g); ++i)
            co_await showing(kept->accessor->loadAsync<engine::Texture>(textures_g[i]), i).run();
    }

    void loadAll() {
        clear();
        // Asks for engine::Target, not Texture, to get everything in the bundle whatever its type.
        // Nothing is put into the images.
        track<std::vector<engine::Ref<engine::Target>>>(
            AsyncAssetLoaderExtension::loadAllAsync<engine::Target>(open()));
    }
};

}

COMPONENT(Sandbox::AsyncLoadTest2)

// A picture that lies on the server as a file of its own.
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "debug/sandbox/AsyncLoadTest.h"

namespace Sandbox {

// Uses the base's first image only. The picture is fetched by address, with no bundle to open or
// give back.
class AsyncLoadTest3 : public AsyncLoadTestBase {
    void showButtons() override {
        if (button("消去")) clear();
        // Everything below belongs to this press; on other frames the method ends here and a
        // running download goes on.
        if (!button("PNG直接読み込み")) return;
        clear();
        const std::string url = Configs::AssetPathConverter()->convertPath("another_picture.png", "", true);
        using Picture = engine::Ref<engine::Texture2D>;
        track<Picture>(IO::AsyncAssetLoader::downloadPNGAsync(url, nullptr, true),
                       [this](const Picture& picture) { show(0, picture.get()); });
    }
};

}

COMPONENT(Sandbox::AsyncLoadTest3)

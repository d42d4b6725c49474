// Models that come by name, and their textures after them.
#include "assets/SceneResources.h"
#include "engine/Transform.h"
#include "engine/widgets/Gui.h"
#include "ui/ModelTexAsyncLoader.h"

namespace Sandbox::GfxTest {

using engine::Gui;

// Draws a button for each name in the list and keeps the models that came, so that they can be
// removed together. Pressing a name twice gives two models.
class AsyncModelLoadTest : public ComponentEx {
public:
    void immediateGui() override {
        for (const std::string& name : modelAssetNameList_)
            if (Gui::button("addModel : " + name)) add(name);
        if (!Gui::button("removeAll")) return;
        // A model may have been destroyed elsewhere since, which leaves its reference null.
        for (const auto& model : loadedModels_)
            if (model) engine::destroyNow(model->object());
        loadedModels_.clear();
    }
    void fields(engine::Fields& f) override { f("modelAssetNameList_", modelAssetNameList_); }

private:
    void add(const std::string& name) {
        const auto load = SceneResources::loadAsync<engine::Object>(name);
        // No load is given for some names, and then the press has no effect.
        if (!load) return;
        load->bindTo(*this).subscribe([this](const engine::Ref<engine::Object>& original) {
            // A copy is placed in the scene and the loaded original left alone, so removeAll
            // destroys copies only.
            auto* model = engine::instantiate(original)->get<ModelTexAsyncLoader::Root>();
            model->transform()->setParent(transform(), false);
            // All models share one manager for their textures.
            model->setup(mtalMngr_, [](ModelTexAsyncLoader::Root*) {});
            // Listed only on arrival: removeAll doesn't reach a model that is still loading.
            loadedModels_.emplace_back(model);
        });
    }

    std::vector<std::string> modelAssetNameList_{""};
    std::shared_ptr<ModelTexAsyncLoader::Manager> mtalMngr_ = std::make_shared<ModelTexAsyncLoader::Manager>();
    std::vector<engine::Ref<ModelTexAsyncLoader::Root>> loadedModels_;
};

}

COMPONENT(Sandbox::GfxTest::AsyncModelLoadTest)

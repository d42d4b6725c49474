/*
 * Loads the textures of models in the background and shows a model when its last one has come.
 * Root::setup() hides the model, collects the names from its renderer elements and asks the shared
 * Manager for each. The Manager keeps one entry per name with the models that use it, and reports
 * to them through onLoadedTexture(). When nothing is left to wait for, the elements put the
 * textures into their materials. A destroyed Root gives its links back.
 */
#include "ui/ModelTexAsyncLoader.h"
#include "assets/SceneResources.h"
#include "core/Diagnostics.h"
#include "engine/Transform.h"
#include "engine/drawing/Renderer.h"
#include "ui/MeshView.h"
#include <algorithm>

COMPONENT(ModelTexAsyncLoader::RendererElemFor3D)
COMPONENT(ModelTexAsyncLoader::RendererElemForMeshView)
COMPONENT(ModelTexAsyncLoader::Root)

namespace ModelTexAsyncLoader {

using engine::Ref;
using engine::Texture;

// --- textures

void Manager::loadTex(const std::string& assetName, Root* model) {
    if (const auto* known = textures_.find(assetName)) {
        // A copy of the shared pointer keeps the entry alive, even if the model's callback leads
        // to its removal from the map.
        const auto info = *known;
        info->referencedModelList.emplace_back(model);
        // If the texture is still on its way, the model is in the list by now and hears of it with
        // the others.
        if (info->tex) model->onLoadedTexture(assetName);
        return;
    }
    const auto info = std::make_shared<TextureLoadingInfo>();
    info->referencedModelList.emplace_back(model);
    textures_.set(assetName, info);
    const auto load = SceneResources::loadAsync<Texture>(assetName);
    if (!load) return;
    // The callback holds the entry weakly: once the last model has gone, a texture that comes late
    // is ignored.
    engine::track<Ref<Texture>>(info->loadingHandle, *load,
                                [weak = std::weak_ptr(info), assetName](const Ref<Texture>& texture) {
                                    const auto info = weak.lock();
                                    if (!info) return;
                                    info->tex = texture;
                                    // Goes through a copy, because a model's callback may add or
                                    // remove links in the list.
                                    for (const auto& model : std::vector(info->referencedModelList))
                                        if (model) model->onLoadedTexture(assetName);
                                });
}

void Manager::removeLink(const std::string& assetName, Root* model) {
    const auto* info = textures_.find(assetName);
    if (!info)
        return Diagnostics::Error::stop("there is no link : [ texture hashed name ] " +
                                        std::to_string(base::hashName(assetName).value));
    std::erase((*info)->referencedModelList, model);
    // With the last model goes the entry, and with it the reference to the texture.
    if ((*info)->referencedModelList.empty()) textures_.erase(assetName);
}

Texture* Manager::getLoadedTexture(const std::string& assetName) const {
    if (const auto* info = textures_.find(assetName)) return (*info)->tex;
    Diagnostics::Error::stop("no loaded texture : [ hashed name ] " + std::to_string(base::hashName(assetName).value));
    return nullptr;
}

// --- renderers

void RendererElem::ShaderTexPropInfo::fields(engine::Fields& f) {
    f("propertyName", propertyName);
    f("textureAssetNameFull", textureAssetNameFull);
}

// Cuts off folders and the last ending: "a/b/c.png" gives "c", and "x.y.png" gives "x.y". Without
// a slash or a dot that cut is left out, since npos + 1 is 0 and a length of npos reaches to the
// end.
std::string RendererElem::ShaderTexPropInfo::TexAssetNameAB() const {
    const std::string file = textureAssetNameFull.substr(textureAssetNameFull.rfind('/') + 1);
    return file.substr(0, file.rfind('.'));
}

void RendererElem::fields(engine::Fields& f) { f("shaderTexPropInfos_", shaderTexPropInfos_); }

void RendererElem::setTextures(const Manager& manager) {
    // The textures are put in once; a second call stops here and changes nothing.
    if (std::exchange(isTextureLoaded_, true)) return Diagnostics::Error::stop("");
    for (const ShaderTexPropInfo& info : shaderTexPropInfos_)
        setTexCore(info.propertyName, manager.getLoadedTexture(info.TexAssetNameAB()));
}

void RendererElemFor3D::fields(engine::Fields& f) {
    RendererElem::fields(f);
    f("renderer_", renderer_);
}

void RendererElemFor3D::setTexCore(const std::string& propName, Texture* tex) {
    if (engine::Material* material = renderer_ ? renderer_->material() : nullptr) material->setTexture(propName, tex);
}

void RendererElemForMeshView::fields(engine::Fields& f) {
    RendererElem::fields(f);
    f("renderer_", renderer_);
}

void RendererElemForMeshView::setTexCore(const std::string& propName, Texture* tex) {
    // Writes into the view's own first material, not the shared one, so other views keep their
    // textures.
    if (renderer_ && !renderer_->Materials().empty() && renderer_->Materials()[0])
        renderer_->Materials()[0]->setTexture(propName, tex);
}

// --- models

void Root::fields(engine::Fields& f) { f("directLoadMatTexObjList_", directLoadMatTexObjList_); }

// New names go to the front, so A, B, A gives B, A. The Manager must get each name once, or it
// would list the model twice for it.
std::vector<std::string> Root::neededTextures() const {
    std::vector<std::string> names;
    for (const auto& elem : directLoadMatTexObjList_)
        for (const auto& info : elem->ShaderTexPropInfos())
            if (const std::string name = info.TexAssetNameAB(); std::ranges::find(names, name) == names.end())
                names.insert(names.begin(), name);
    return names;
}

void Root::setup(std::shared_ptr<Manager> manager, std::function<void(Root*)> onLoaded) {
    // A model under an inactive parent has not been created yet and would not hear of its
    // destruction, so its links would stay. Taken out of the parent and switched on for a moment,
    // it is created; then it goes back.
    if (!isAwaked_) {
        engine::Transform* parent = transform()->parent();
        transform()->setParent(nullptr, false);
        object()->setActive(false);
        object()->setActive(true);
        transform()->setParent(parent, false);
    }
    if (state_ != State::NotInitialized) return Diagnostics::Error::stop("");
    state_ = State::Loading;
    manager_ = std::move(manager);
    onLoaded_ = std::move(onLoaded);
    object()->setActive(false);
    needToLoadTexList_ = neededTextures();
    // Goes through a copy, because a texture that is already there makes loadTex() call
    // onLoadedTexture() at once, which erases the name from the list.
    for (const std::string& name : std::vector(needToLoadTexList_)) manager_->loadTex(name, this);
}

void Root::onLoadedTexture(const std::string& assetName) {
    if (state_ != State::Loading) return Diagnostics::Error::stop("");
    std::erase(needToLoadTexList_, assetName);
    if (!needToLoadTexList_.empty()) return;
    // Each name has been reported by now, so the Manager has an entry for every texture asked for
    // here.
    for (const auto& elem : directLoadMatTexObjList_) elem->setTextures(*manager_);
    state_ = State::Loaded;
    object()->setActive(true);
    if (onLoaded_) onLoaded_(this);
}

void Root::destroyed() {
    if (state_ == State::NotInitialized) return;
    // The names are collected anew, as the waiting list shrinks while loading. The elements' names
    // must therefore not change after setup().
    for (const std::string& name : neededTextures()) manager_->removeLink(name, this);
}

}

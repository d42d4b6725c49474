#pragma once
#include "base/OrderedMap.h"
#include "core/ComponentEx.h"
#include "engine/Stream.h"
#include "engine/drawing/Texture.h"

namespace engine {
class Renderer;
}
namespace UI {
class MeshView;
}

// Models whose textures come after them: hidden until the last one is there.
namespace ModelTexAsyncLoader {

class Root;

// Loads each texture once for all models, and lets it go with the last of them.
class Manager {
public:
    void loadTex(const std::string& assetName, Root* model);
    void removeLink(const std::string& assetName, Root* model);
    engine::Texture* getLoadedTexture(const std::string& assetName) const; // null while it loads

private:
    struct TextureLoadingInfo {
        engine::Ref<engine::Texture> tex;
        engine::Serial loadingHandle = {};
        std::vector<engine::Ref<Root>> referencedModelList = {};
    };
    base::OrderedMap<std::string, std::shared_ptr<TextureLoadingInfo>> textures_;
};

// Beside a renderer: which texture belongs to which property of its material.
class RendererElem : public ComponentEx {
public:
    struct ShaderTexPropInfo {
        std::string propertyName;
        std::string textureAssetNameFull; // with folders and ending
        std::string TexAssetNameAB() const;
        void fields(engine::Fields& f);
    };
    const std::vector<ShaderTexPropInfo>& ShaderTexPropInfos() const { return shaderTexPropInfos_; }
    void setTextures(const Manager& manager);
    void fields(engine::Fields& f) override;

protected:
    virtual void setTexCore(const std::string& propName, engine::Texture* tex) = 0;

private:
    std::vector<ShaderTexPropInfo> shaderTexPropInfos_{1};
    bool isTextureLoaded_ = false;
};

class RendererElemFor3D : public RendererElem {
public:
    void fields(engine::Fields& f) override;

protected:
    void setTexCore(const std::string& propName, engine::Texture* tex) override;

private:
    engine::Ref<engine::Renderer> renderer_;
};

class RendererElemForMeshView : public RendererElem {
public:
    void fields(engine::Fields& f) override;

protected:
    void setTexCore(const std::string& propName, engine::Texture* tex) override;

private:
    engine::Ref<UI::MeshView> renderer_;
};

class Root : public ComponentEx {
public:
    enum class State { NotInitialized, Loading, Loaded };
    State CurrentState() const { return state_; }

    void setup(std::shared_ptr<Manager> manager, std::function<void(Root*)> onLoaded);
    void onLoadedTexture(const std::string& assetName);
    void created() override { isAwaked_ = true; }
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    std::vector<std::string> neededTextures() const; // each once

    std::vector<engine::Ref<RendererElem>> directLoadMatTexObjList_;
    State state_ = State::NotInitialized;
    bool isAwaked_ = false; // only then it hears of its end
    std::vector<std::string> needToLoadTexList_;
    std::shared_ptr<Manager> manager_;
    std::function<void(Root*)> onLoaded_;
};

}

// A texture that creeps over a model whose materials were merged.
#include "core/ComponentEx.h"
#include "engine/drawing/Renderer.h"

namespace Sandbox {

class FbxTexMergeTest : public ComponentEx {
public:
    void started() override {
        for (engine::Renderer* renderer : target_->getAllInChildren<engine::Renderer>())
            for (const auto& material : renderer->materials()) mtlList_.push_back(material);
    }
    void eachUpdate() override {
        offs_.x += 0.001f;
        addOffset(offs_.x, offs_.y);
    }
    void fields(engine::Fields& f) override {
        f("target_", target_);
        f("shader_", shader_);
    }

private:
    void addOffset(float x, float y) {
        for (const auto& material : mtlList_) material->setVector("_UVModify", {1, 1, x, y});
    }

    engine::Ref<engine::Object> target_;
    engine::Ref<engine::Shader> shader_; // of these materials, which know it by its name only
    std::vector<engine::Ref<engine::Material>> mtlList_;
    engine::Vector2 offs_;
};

}

COMPONENT(Sandbox::FbxTexMergeTest)

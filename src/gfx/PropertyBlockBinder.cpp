/*
 * Reads and writes one property in a block that several binders can hold together. Vector, matrix
 * and texture are looked up at each call, so they show what another binder of the same block
 * wrote; a missing value gives a default or null.
 */
#include "gfx/PropertyBlockBinder.h"
#include "engine/drawing/Renderer.h"

namespace Core::Mesh {

void PropertyBlockBinder::setup(engine::Property property, Block block) {
    property_ = property;
    block_ = block ? std::move(block) : std::make_shared<engine::PropertyBlock>();
    // ColorValue() does not read the block, so it tells white until it is set, even if a given
    // block holds a colour.
    color_ = engine::Colour::white();
}

void PropertyBlockBinder::bind(engine::Renderer* renderer) const {
    if (renderer) renderer->apply(*block_);
}

void PropertyBlockBinder::bind(const Renderers& renderers) const {
    for (engine::Renderer* renderer : renderers) bind(renderer);
}

engine::Vector4 PropertyBlockBinder::Vector() const {
    const auto* value = block_->find(property_.id);
    return value ? value->vector : engine::Vector4();
}

engine::Matrix4 PropertyBlockBinder::Matrix() const {
    const auto* value = block_->find(property_.id);
    return value && value->matrix ? *value->matrix : engine::Matrix4();
}

engine::Texture* PropertyBlockBinder::TextureValue() const {
    const auto* value = block_->find(property_.id);
    return value ? value->texture.get() : nullptr;
}

}

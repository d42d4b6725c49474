#pragma once
#include "engine/drawing/Material.h"
#include <memory>

namespace engine {
class Renderer;
}

namespace Core::Mesh {

// One shader value for many renderers, so that they can share a material and still differ in it. What is written shows
// with the next `bind`, which replaces whatever block a renderer had.
class PropertyBlockBinder {
public:
    using Block = std::shared_ptr<engine::PropertyBlock>;
    using Renderers = std::vector<engine::Ref<engine::Renderer>>;

    explicit PropertyBlockBinder(engine::Property property, Block block = nullptr) : property_(property) {
        setup(property, std::move(block));
    }
    PropertyBlockBinder(engine::Property property, const PropertyBlockBinder& other)
        : PropertyBlockBinder(property, other.block_) {} // they share a block

    void setup(engine::Property property, Block block); // null: one of its own
    void clear() { block_->clear(); }                   // also of those who share it
    void bind(engine::Renderer* renderer) const;
    void bind(const Renderers& renderers) const;
    const Block& block() const { return block_; }

    float Float() const { return Vector().x; }
    void Float(float value) { block_->setNumber(property_, value); }
    engine::Vector4 Vector() const;
    void Vector(engine::Vector4 value) { block_->setVector(property_, value); }
    engine::Matrix4 Matrix() const;
    void Matrix(const engine::Matrix4& value) { block_->setMatrix(property_, value); }
    engine::Texture* TextureValue() const;
    void TextureValue(engine::Texture* value) { block_->setTexture(property_, value); }
    engine::Colour ColorValue() const { return color_; } // as it was set last
    void ColorValue(engine::Colour value) { block_->setColour(property_, color_ = value); }

private:
    engine::Property property_;
    Block block_;
    engine::Colour color_ = engine::Colour::white();
};

}

#pragma once
#include "engine/Math.h"
#include "engine/drawing/Shader.h"
#include "engine/drawing/Texture.h"

namespace base {
class Value;
}

namespace engine {

// Values by property. What a shader lacks is kept without error.
class PropertyValues {
public:
    void setNumber(Property p, float value) { put(p.id, gpu::Kind::Float).vector = {value, 0, 0, 0}; }
    void setInteger(Property p, int value) { put(p.id, gpu::Kind::Integer).vector = {float(value), 0, 0, 0}; }
    void setVector(Property p, Vector4 value) { put(p.id, gpu::Kind::Vector4).vector = value; }
    void setColour(Property p, Colour value) { setVector(p, value.vector()); } // not clamped
    void setMatrix(Property p, const Matrix4& value);
    void setTexture(Property p, Texture* texture);

    struct Value {
        int property = 0;
        gpu::Kind kind = gpu::Kind::Float;
        Vector4 vector;
        Ref<Texture> texture;
        std::shared_ptr<const Matrix4> matrix;
    };
    const Value* find(int property) const;
    void clear() { values_.clear(); }
    bool isEmpty() const { return values_.empty(); }

protected:
    Value& put(int property, gpu::Kind kind);
    std::vector<Value> values_; // ordered by property
};

// Values for one renderer, over those of its materials. Applying copies them and replaces the earlier block whole.
class PropertyBlock : public PropertyValues {};

class Material final : public Asset {
public:
    explicit Material(Shader* shader, std::string name = {});
    explicit Material(const Material& original); // all of it
    static Ref<Material> named(std::string_view shader) { return new Material(Shader::named(shader)); }
    // What a template or a .mat file says: {shader, queue, keywords, _Color, _MainTex, …}.
    void read(const base::Value& fields);

    Shader* shader() const { return shader_; }
    void setShader(Shader* shader); // values and a queue that was set stay; none is reported and keeps the old one

    void setNumber(Property p, float value) { values_.setNumber(p, value); }
    void setInteger(Property p, int value) { values_.setInteger(p, value); }
    void setVector(Property p, Vector4 value) { values_.setVector(p, value); }
    void setColour(Property p, Colour value) { values_.setColour(p, value); }
    void setMatrix(Property p, const Matrix4& value) { values_.setMatrix(p, value); }
    void setTexture(Property p, Texture* texture) { values_.setTexture(p, texture); }
    void setTextureScale(Property p, Vector2 scale);
    void setTextureOffset(Property p, Vector2 offset);
    float number(Property p) const { return vector(p).x; }
    int integer(Property p) const { return int(vector(p).x); }
    Vector4 vector(Property p) const; // of the material, else the shader's own
    Colour colour(Property p) const;
    Texture* texture(Property p) const;
    Vector2 textureScale(Property p) const;
    Vector2 textureOffset(Property p) const;
    bool hasProperty(Property p) const { return shader_ && shader_->hasProperty(p); }

    Texture* mainTexture() const { return texture("_MainTex"); }
    void setMainTexture(Texture* texture) { setTexture("_MainTex", texture); }
    Colour colour() const { return colour("_Color"); }
    void setColour(Colour value) { setColour("_Color", value); }

    int queue() const { return queue_ < 0 && shader_ ? shader_->queue() : queue_; }
    void setQueue(int queue) { queue_ = queue; } // -1: the shader's own
    void setKeyword(const std::string& keyword, bool on);
    void setTag(const std::string& tag, const std::string& value) { tags_[tag] = value; }
    void copyFrom(const Material& other); // shader, values, queue, keywords and tags; not the name

    static gpu::Texture whiteTexture();
    // For all materials that have none of their own.
    static PropertyValues& globals();

    // Makes the pass's program and state the device's present ones. False when there is nothing to draw with.
    struct Space {
        const Matrix4 *model, *view, *projection, *viewProjection;
        Vector3 camera;
        Vector2 screen;
        bool mirrored = false;
        bool behind = false;            // only where nothing solid has been drawn yet
        Texture* mainTexture = nullptr; // over the material's
        gpu::Texture mainDevice = 0;    // likewise
        const PropertyValues* block = nullptr;
        uint8_t stencil = 0;    // masks that clip it
        int8_t stencilStep = 0; // +1 and -1 by masks themselves
    };
    bool use(int pass, const Space& space);
    // What it shows hides all that is drawn behind it, before or after.
    bool isSolid() const;
    bool writesDepth() const;
    template <class Draw>
    void eachPass(const Space& space, Draw&& draw) {
        for (int pass = 0; pass < shader_->passCount(); ++pass)
            if (use(pass, space)) draw();
    }

private:
    gpu::State stateOf(int pass, const PropertyValues* block) const;

    Ref<Shader> shader_;
    PropertyValues values_;
    std::vector<std::string> keywords_;
    std::map<std::string, std::string> tags_;
    int queue_ = -1;
};

}

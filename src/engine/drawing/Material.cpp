#include "engine/drawing/Material.h"
#include "base/Log.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/drawing/OnePass.h"
#include "engine/drawing/ShaderText.h"
#include "engine/files/Bundle.h"
#include "engine/widgets/GlyphAtlas.h"

namespace engine {
namespace {

gpu::Texture plainTexture(const std::string& name) {
    static std::map<std::string, gpu::Texture> made;
    auto [at, isNew] = made.try_emplace(name);
    if (isNew) {
        uint8_t texel[4] = {255, 255, 255, 255};
        if (name == "black") texel[0] = texel[1] = texel[2] = 0;
        if (name == "clear") texel[0] = texel[1] = texel[2] = texel[3] = 0;
        if (name == "grey") texel[0] = texel[1] = texel[2] = 128;
        if (name == "normal") texel[0] = texel[1] = 128;
        at->second = gpu::makeTexture(1, 1, gpu::Format::Rgba8);
        gpu::setTexels(at->second, 0, 0, 1, 1, gpu::Format::Rgba8, texel);
    }
    return at->second;
}

const ShaderText::Property* declared(const Shader& shader, int property) {
    for (const auto& p : shader.text().properties) {
        if (propertyId(p.name) == property) return &p;
    }
    return nullptr;
}

}

PropertyValues::Value& PropertyValues::put(int property, gpu::Kind kind) {
    auto at = std::lower_bound(values_.begin(), values_.end(), property,
                               [](const Value& v, int id) { return v.property < id; });
    if (at == values_.end() || at->property != property) at = values_.insert(at, Value{});
    at->property = property;
    at->kind = kind;
    return *at;
}

const PropertyValues::Value* PropertyValues::find(int property) const {
    auto at = std::lower_bound(values_.begin(), values_.end(), property,
                               [](const Value& v, int id) { return v.property < id; });
    return at != values_.end() && at->property == property ? &*at : nullptr;
}

void PropertyValues::setMatrix(Property p, const Matrix4& value) {
    put(p.id, gpu::Kind::Matrix).matrix = std::make_shared<Matrix4>(value);
}

void PropertyValues::setTexture(Property p, Texture* texture) { put(p.id, gpu::Kind::Texture).texture = texture; }

Material::Material(Shader* shader, std::string name) : Asset(std::move(name)), shader_(shader) {
    if (!shader) {
        base::logError("a material needs a shader: it draws plainly");
        shader_ = Shader::find("Engine/Sprite");
    }
    if (this->name().empty()) setName(shader_->name());
}

Material::Material(const Material& original) : Asset(original.name()) { copyFrom(original); }

void Material::read(const base::Value& fields) {
    for (const auto& [key, value] : fields.asMap()) {
        std::string property(key.text());
        if (property == "shader")
            setShader(Shader::named(value.asText()));
        else if (property == "queue")
            setQueue(value.asInt());
        else if (property == "keywords")
            for (const base::Value& keyword : value.asList()) setKeyword(std::string(keyword.asText()), true);
        else if (value.isText())
            setTexture(property, dynamic_cast<Texture*>(findAsset(value, typeid(Texture2D))));
        else if (value.isList()) {
            Vector4 vector;
            for (int i = 0; i < int(value.size()) && i < 4; ++i) vector[i] = value[i].asFloat();
            setVector(property, vector);
        } else
            setNumber(property, value.asFloat());
    }
}

static const AssetKind materialKind{"material", typeid(Material), [](const AssetBytes& from) -> AssetKind::Finish {
                                        auto tree = from.tree();
                                        return [tree, name = from.name]() -> Target* {
                                            auto* made = new Material(Shader::find("Engine/Sprite"), name);
                                            if (const base::Value* fields = tree.find("fields")) made->read(*fields);
                                            return made;
                                        };
                                    }};

void Material::copyFrom(const Material& other) {
    shader_ = other.shader_;
    values_ = other.values_;
    keywords_ = other.keywords_;
    tags_ = other.tags_;
    queue_ = other.queue_;
}

void Material::setShader(Shader* shader) {
    if (!shader) return base::logError("material " + name() + " was given no shader and keeps its own");
    shader_ = shader;
}

namespace {
int scaleId(Property p) { return propertyId(propertyName(p.id) + "_ST"); }
}

Vector2 Material::textureScale(Property p) const {
    auto* value = values_.find(scaleId(p));
    return value ? Vector2{value->vector.x, value->vector.y} : Vector2{1, 1};
}
Vector2 Material::textureOffset(Property p) const {
    auto* value = values_.find(scaleId(p));
    return value ? Vector2{value->vector.z, value->vector.w} : Vector2{};
}
void Material::setTextureScale(Property p, Vector2 scale) {
    Vector2 offset = textureOffset(p);
    setVector(scaleId(p), {scale.x, scale.y, offset.x, offset.y});
}
void Material::setTextureOffset(Property p, Vector2 offset) {
    Vector2 scale = textureScale(p);
    setVector(scaleId(p), {scale.x, scale.y, offset.x, offset.y});
}

Vector4 Material::vector(Property p) const {
    if (auto* value = values_.find(p.id)) return value->vector;
    if (auto* property = shader_ ? declared(*shader_, p.id) : nullptr)
        return {property->value[0], property->value[1], property->value[2], property->value[3]};
    if (propertyName(p.id).ends_with("_ST")) return {1, 1, 0, 0};
    return {};
}
Colour Material::colour(Property p) const {
    Vector4 v = vector(p);
    return {v.x, v.y, v.z, v.w};
}
Texture* Material::texture(Property p) const {
    auto* value = values_.find(p.id);
    return value ? value->texture.get() : nullptr;
}

void Material::setKeyword(const std::string& keyword, bool on) {
    auto at = std::find(keywords_.begin(), keywords_.end(), keyword);
    if (on == (at != keywords_.end())) return;
    if (on)
        keywords_.push_back(keyword), std::sort(keywords_.begin(), keywords_.end());
    else
        keywords_.erase(at);
}

gpu::Texture Material::whiteTexture() { return plainTexture("white"); }

PropertyValues& Material::globals() {
    static auto* globals = new PropertyValues;
    return *globals;
}

gpu::State Material::stateOf(int pass, const PropertyValues* block) const {
    const ShaderText::Pass& code = shader_->text().passes[size_t(pass)];
    auto setting = [&](const ShaderText::Setting& s) {
        if (s.property.empty()) return s.number;
        const int property = propertyId(s.property);
        const PropertyValues::Value* value = block ? block->find(property) : nullptr;
        if (!value) value = values_.find(property);
        if (!value) value = globals().find(property);
        return value ? value->vector.x : vector(s.property).x;
    };
    gpu::State state;
    state.blendSource = uint8_t(setting(code.blendSource));
    state.blendTarget = uint8_t(setting(code.blendTarget));
    state.blendOperation = uint8_t(setting(code.operation));
    state.depth = gpu::Compare(std::clamp(int(setting(code.depthTest)), 1, 8));
    state.depthWrite = setting(code.depthWrite) != 0;
    state.cull = uint8_t(setting(code.cull));
    state.colourMask = uint8_t(setting(code.mask));
    state.offsetFactor = setting(code.offsetFactor);
    state.offsetUnits = setting(code.offsetUnits);
    return state;
}

bool Material::isSolid() const {
    for (int pass = 0; pass < shader_->passCount(); ++pass) {
        const gpu::State state = stateOf(pass, nullptr);
        if (state.blendSource != 1 || state.blendTarget != 0 || state.blendOperation || !state.depthWrite ||
            (state.depth != gpu::Compare::LessEqual && state.depth != gpu::Compare::Less) || state.colourMask != 15)
            return false;
    }
    return true;
}

bool Material::writesDepth() const {
    for (int pass = 0; pass < shader_->passCount(); ++pass)
        if (stateOf(pass, nullptr).depthWrite) return true;
    return false;
}

bool Material::use(int pass, const Space& space) {
    if (!shader_ || pass >= shader_->passCount() || OnePass::leavesOut(pass)) return false;
    const OnePass all(-1); // for what is drawn on the way
    const Shader::Program& program = shader_->program(pass, keywords_);
    if (!program.program) return false;
    static const int mainTexture = propertyId("_MainTex");
    auto valueOf = [&](int property) -> const PropertyValues::Value* {
        const PropertyValues::Value* value = space.block ? space.block->find(property) : nullptr;
        if (!value) value = values_.find(property);
        return value ? value : globals().find(property);
    };
    // Textures first: one that was put off until somebody looks at it draws itself now.
    gpu::Texture textures[16] = {};
    for (const Shader::Program::Slot& slot : program.slots) {
        if (slot.uniform.kind != gpu::Kind::Texture || slot.unit >= int(std::size(textures))) continue;
        const PropertyValues::Value* value = valueOf(slot.property);
        gpu::Texture& texture = textures[slot.unit];
        if (slot.property == mainTexture && (space.mainTexture || space.mainDevice))
            texture = space.mainDevice ? space.mainDevice : space.mainTexture->device();
        else if (value && value->texture)
            texture = value->texture->device();
        if (!texture) texture = plainTexture(slot.texture);
    }

    gpu::use(program.program);
    if (program.model >= 0) gpu::set(program.model, gpu::Kind::Matrix, space.model->m);
    if (program.view >= 0) gpu::set(program.view, gpu::Kind::Matrix, space.view->m);
    if (program.projection >= 0) gpu::set(program.projection, gpu::Kind::Matrix, space.projection->m);
    if (program.viewProjection >= 0) gpu::set(program.viewProjection, gpu::Kind::Matrix, space.viewProjection->m);
    if (program.camera >= 0) gpu::set(program.camera, gpu::Kind::Vector3, &space.camera.x);
    if (program.screen >= 0) {
        float screen[4] = {space.screen.x, space.screen.y, 1 / space.screen.x, 1 / space.screen.y};
        gpu::set(program.screen, gpu::Kind::Vector4, screen);
    }
    if (program.sceneTime >= 0) {
        float time = World::InstanceOrNull() ? float(Time::sceneTime()) : 0;
        gpu::set(program.sceneTime, gpu::Kind::Float, &time);
    }
    for (const Shader::Program::Slot& slot : program.slots) {
        const PropertyValues::Value* value = valueOf(slot.property);
        if (slot.uniform.kind == gpu::Kind::Texture) {
            if (slot.unit < int(std::size(textures)))
                gpu::bindTexture(slot.uniform.location, slot.unit, textures[slot.unit]);
        } else if (slot.uniform.kind == gpu::Kind::Matrix) {
            static const Matrix4 one;
            gpu::set(slot.uniform.location, slot.uniform.kind, value && value->matrix ? value->matrix->m : one.m);
        } else {
            static constexpr float whole[4] = {1, 1, 0, 0}, nothing[4] = {};
            const float* numbers = value        ? &value->vector.x
                                   : slot.value ? slot.value
                                                : (slot.scaleOf ? whole : nothing);
            gpu::set(slot.uniform.location, slot.uniform.kind, numbers);
        }
    }

    gpu::State state = stateOf(pass, space.block);
    if (space.behind) {
        state.farthest = true;
        state.depth = gpu::Compare::LessEqual;
        state.depthWrite = false;
    }
    state.stencil = space.stencil;
    state.stencilStep = space.stencilStep;
    gpu::setState(state, space.mirrored);
    return true;
}

}

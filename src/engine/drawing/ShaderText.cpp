#include "engine/drawing/ShaderText.h"
#include "base/Convert.h"
#include <charconv>
#include <stdexcept>

namespace engine {
namespace {

constexpr std::string_view USUAL_VERTEX = R"(
out vec2 vUv;
out vec4 vColour;
void main() {
    vUv = aUv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    vColour = aColour;
    gl_Position = uViewProjection * (uModel * vec4(aPosition, 1.0));
}
)";

std::vector<std::string> words(std::string_view line) {
    std::vector<std::string> words;
    line = line.substr(0, line.find('#'));
    for (size_t at = 0; (at = line.find_first_not_of(" \t\r", at)) != line.npos;) {
        size_t end = std::min(line.size(), line.find_first_of(" \t\r", at));
        words.emplace_back(line.substr(at, end - at));
        at = end;
    }
    return words;
}

bool isNumber(const std::string& word) { return word.find_first_not_of("0123456789.-") == word.npos; }

float number(const std::string& word) {
    float value = 0;
    auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
    if (error != std::errc() || end != word.data() + word.size())
        throw std::runtime_error("\"" + word + "\" is no number");
    return value;
}

const char* typeName(gpu::Kind kind) {
    switch (kind) {
    case gpu::Kind::Float: return "float";
    case gpu::Kind::Integer: return "int";
    case gpu::Kind::Matrix: return "mat4";
    case gpu::Kind::Texture: return "sampler2D";
    default: return "vec4";
    }
}

}

ShaderText ShaderText::read(std::string_view text) {
    ShaderText shader;
    std::string* code = nullptr;
    int lineNumber = 0;
    auto statement = [&](const std::vector<std::string>& w) {
        auto word = [&](size_t i) -> const std::string& {
            if (i >= w.size()) throw std::runtime_error("\"" + w[0] + "\" lacks a value");
            return w[i];
        };
        auto setting = [&](size_t i) { return isNumber(word(i)) ? Setting{number(w[i]), {}} : Setting{0, w[i]}; };
        auto property = [&](gpu::Kind kind) -> Property& {
            Property made;
            made.name = word(1);
            made.kind = kind;
            for (size_t i = 2; i < w.size() && i < 6 && kind != gpu::Kind::Texture; ++i)
                made.value[i - 2] = number(w[i]);
            return shader.properties.emplace_back(std::move(made));
        };
        if (w[0] == "shader") {
            for (size_t i = 1; i < w.size(); ++i) shader.name += (i > 1 ? " " : "") + w[i];
            shader.forPrefix = shader.name.ends_with('*');
            if (shader.forPrefix) shader.name.pop_back();
        } else if (w[0] == "queue") {
            shader.queue = int(number(word(1)));
        } else if (w[0] == "texture") {
            property(gpu::Kind::Texture).texture = w.size() > 2 ? w[2] : "white";
        } else if (w[0] == "colour") {
            property(gpu::Kind::Vector4).colour = true;
        } else if (w[0] == "vector") {
            property(gpu::Kind::Vector4);
        } else if (w[0] == "number") {
            property(gpu::Kind::Float);
        } else if (w[0] == "integer") {
            property(gpu::Kind::Integer);
        } else if (w[0] == "matrix") {
            property(gpu::Kind::Matrix);
        } else if (w[0] == "keywords") {
            shader.keywords.insert(shader.keywords.end(), w.begin() + 1, w.end());
        } else if (w[0] == "pass") {
            shader.passes.emplace_back().name = w.size() > 1 ? w[1] : "";
        } else if (shader.passes.empty()) {
            throw std::runtime_error("\"" + w[0] + "\" is unknown here");
        } else {
            Pass& pass = shader.passes.back();
            if (w[0] == "blend")
                pass.blendSource = setting(1), pass.blendTarget = setting(2);
            else if (w[0] == "operation")
                pass.operation = setting(1);
            else if (w[0] == "depth") {
                for (size_t i = 1; i + 1 < w.size(); i += 2)
                    (w[i] == "write" ? pass.depthWrite : pass.depthTest) = setting(i + 1);
            } else if (w[0] == "unless")
                pass.unless.assign(w.begin() + 1, w.end());
            else if (w[0] == "cull")
                pass.cull = setting(1);
            else if (w[0] == "mask")
                pass.mask = setting(1);
            else if (w[0] == "offset")
                pass.offsetFactor = setting(1), pass.offsetUnits = setting(2);
            else
                throw std::runtime_error("\"" + w[0] + "\" is unknown in a pass");
        }
    };
    while (!text.empty()) {
        size_t end = std::min(text.size(), text.find('\n'));
        std::string_view line = text.substr(0, end);
        text.remove_prefix(std::min(text.size(), end + 1));
        ++lineNumber;
        auto w = words(line);
        try {
            if (w.size() == 1 && (w[0] == "vertex" || w[0] == "fragment" || w[0] == "end")) {
                const bool isForAll = shader.passes.empty();
                if (isForAll && w[0] == "vertex") throw std::runtime_error("code outside of a pass");
                code = w[0] == "end"      ? nullptr
                       : isForAll         ? &shader.functions
                       : w[0] == "vertex" ? &shader.passes.back().vertex
                                          : &shader.passes.back().fragment;
            } else if (code) {
                code->append(line).append("\n");
            } else if (!w.empty()) {
                statement(w);
            }
        } catch (const std::runtime_error& e) {
            throw std::runtime_error("shader " + shader.name + ", line " + std::to_string(lineNumber) + ": " +
                                     e.what());
        }
    }
    if (shader.name.empty() || shader.passes.empty() || shader.passes.back().fragment.empty())
        throw std::runtime_error("shader " + shader.name + " has no name or no code");
    return shader;
}

std::string ShaderText::code(const Pass& pass, bool vertex, const std::vector<std::string>& defined) const {
    std::string code = "#version 300 es\nprecision highp float;\nprecision highp int;\n";
    for (const std::string& keyword : defined) code += "#define " + keyword + " 1\n";
    code += "uniform mat4 uModel, uView, uProjection, uViewProjection;\n"
            "uniform vec3 uCameraPosition;\n"
            "uniform vec4 uScreen;\n" // width, height and their inverses, in pixels of the picture drawn into
            "uniform vec4 _UnscaledTime;\n"
            "uniform float _SceneTime;\n" // scaled, since the scene was loaded; begins anew after a round
            "const float _SceneRound = " +
            base::toText(float(SceneRound)) + ";\n";
    bool hasMain = false;
    for (const Property& property : properties) {
        if (property.name != "_UnscaledTime" && property.name != "_SceneTime")
            code += std::string("uniform ") + typeName(property.kind) + " " + property.name + ";\n";
        if (property.kind == gpu::Kind::Texture) code += "uniform vec4 " + property.name + "_ST;\n";
        hasMain |= property.name == "_MainTex";
    }
    if (!hasMain) code += "uniform sampler2D _MainTex;\nuniform vec4 _MainTex_ST;\n";
    if (!vertex) {
        code += "out vec4 oColour;\n";
        if (pass.vertex.empty()) code += "in vec2 vUv;\nin vec4 vColour;\n";
        return code + functions + pass.fragment;
    }
    code += "in vec3 aPosition, aNormal;\nin vec4 aTangent, aColour, aUv0, aUv1, aUv2, aUv3;\n";
    return code.append(pass.vertex.empty() ? USUAL_VERTEX : std::string_view(pass.vertex));
}

}

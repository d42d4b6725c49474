#pragma once
#include "engine/Asset.h"
#include "engine/drawing/Gpu.h"
#include <map>
#include <memory>
#include <string_view>
#include <vector>

namespace engine {

struct ShaderText;

// The number of a property's name: from 1 on, the same for the same name.
int propertyId(std::string_view name);
const std::string& propertyName(int id);

// A property by its number, or by its name where time doesn't matter.
struct Property {
    int id;
    Property(int id) : id(id) {}
    Property(const char* name) : id(propertyId(name)) {}
    Property(const std::string& name) : id(propertyId(name)) {}
};

// How things are drawn, as a named record; see ShaderText.h for its file.
class Shader final : public Asset {
public:
    // Null where there is none of this name.
    static Shader* find(std::string_view name);
    // Always one. For a name without a file it draws plainly, and that is reported once.
    static Shader* named(std::string_view name);
    // Adds it to those that are found by name, or replaces what a later bundle brings anew.
    static Shader* read(std::string_view text);
    static void warmUpAll();

    bool isSupported();
    int queue() const;
    int passCount() const;
    bool hasProperty(Property property) const;
    bool isPlain() const { return plain_; } // stands in for one that has no file

    // For drawing.
    struct Program {
        gpu::Program program = 0;
        struct Slot {
            int property;
            gpu::Uniform uniform;
            int unit;        // of textures
            int scaleOf = 0; // the texture whose scale and offset this is
            // What the shader's text gives it until a material has its own.
            const float* value = nullptr;
            std::string texture = "white";
        };
        std::vector<Slot> slots;
        int model = -1, view = -1, projection = -1, viewProjection = -1, camera = -1, screen = -1, sceneTime = -1;
    };
    const Program& program(int pass, const std::vector<std::string>& keywords);
    const ShaderText& text() const { return *text_; }

    explicit Shader(std::shared_ptr<const ShaderText> text, std::string name);
    ~Shader() override;

private:
    void learnProperties();

    std::shared_ptr<const ShaderText> text_;
    std::vector<std::string> ownKeywords_; // from the words of its name
    std::vector<int> properties_;
    std::map<std::string, Program> programs_;
    bool plain_ = false, broken_ = false;
};

}

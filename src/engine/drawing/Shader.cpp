/*
 * Finds shaders by name among the known texts and compiles their programs when they are first
 * asked for. find() makes a Shader from the first text that fits, named() falls back to a plain
 * one, and read() puts a new text before the others and changes a Shader of that name in place.
 * program() keeps one program for each pass and choice of keywords, together with the slots that
 * say where properties go. Properties are known by numbers that hold for the whole program run.
 */
#include "engine/drawing/Shader.h"
#include "base/Log.h"
#include "engine/drawing/ShaderText.h"
#include "engine/files/Bundle.h"
#include <deque>
#include <malloc.h>

namespace engine {
namespace {

struct Names {
    // Both sides grow together: a name's id is its index in `names`. Index 0 is taken from the
    // start, so real ids begin at 1. A deque doesn't move its strings as it grows, so references
    // from propertyName() stay good.
    std::unordered_map<std::string, int> ids;
    std::deque<std::string> names{""};
};
Names& names() {
    static auto* names = new Names;
    return *names;
}

struct Library {
    std::vector<std::shared_ptr<const ShaderText>> texts; // later ones come first
    std::map<std::string, Ref<Shader>, std::less<>> made;
};
// It lives as long as the program: shaders are small, and everything refers to them.
Library& library() {
    static auto* library = [] {
        auto* made = new Library;
        for (std::string_view text : builtinShaders())
            made->texts.push_back(std::make_shared<ShaderText>(ShaderText::read(text)));
        return made;
    }();
    return *library;
}

const AssetKind shaderKind{"shader", typeid(Shader), [](const AssetBytes& from) -> AssetKind::Finish {
                               std::string text(reinterpret_cast<const char*>(from.bytes.data()), from.bytes.size());
                               ShaderText::read(text);
                               // The library changes only in this second step; the one above
                               // merely reads the text.
                               return [text] { return Shader::read(text); };
                           }};

}

int propertyId(std::string_view name) {
    Names& all = names();
    auto [at, isNew] = all.ids.try_emplace(std::string(name), int(all.names.size()));
    if (isNew) all.names.emplace_back(name);
    return at->second;
}

const std::string& propertyName(int id) {
    Names& all = names();
    return all.names[id > 0 && size_t(id) < all.names.size() ? size_t(id) : 0];
}

Shader* Shader::find(std::string_view name) {
    Library& all = library();
    if (auto known = all.made.find(name); known != all.made.end()) {
        // A plain substitute is passed over, since a fitting text may have been read after it was
        // made. The new shader then takes its place in the map.
        if (known->second && !known->second->isPlain()) return known->second;
    }
    for (const auto& text : all.texts) {
        // A text for a prefix serves each name that begins with its own, and every such name gets
        // a Shader to itself.
        if (text->forPrefix ? !name.starts_with(text->name) : name != text->name) continue;
        return all.made[std::string(name)] = new Shader(text, std::string(name));
    }
    return nullptr;
}

Shader* Shader::named(std::string_view name) {
    if (Shader* found = find(name)) return found;
    Library& all = library();
    // The substitute stays in the map, so the warning comes once for a name. The find() below may
    // add an entry meanwhile; in a std::map this reference survives that.
    auto& made = all.made[std::string(name)];
    if (!made) {
        base::logWarning("there is no shader \"" + std::string(name) + "\": it draws plainly");
        made = new Shader(find("Engine/Sprite")->text_, std::string(name));
        made->plain_ = true;
    }
    return made;
}

Shader* Shader::read(std::string_view text) {
    auto read = std::make_shared<ShaderText>(ShaderText::read(text));
    Library& all = library();
    std::erase_if(all.texts,
                  [&](const auto& old) { return old->name == read->name && old->forPrefix == read->forPrefix; });
    // In front, so that find() meets it before built-in texts, such as one for a prefix that fits
    // the same name.
    all.texts.insert(all.texts.begin(), read);
    if (auto known = all.made.find(read->name); known != all.made.end() && known->second) {
        // Whoever has it already draws with the new code.
        Shader& shader = *known->second;
        shader.text_ = read;
        shader.programs_.clear();
        shader.plain_ = shader.broken_ = false;
        shader.learnProperties();
        return &shader;
    }
    return all.made[read->name] = new Shader(read, read->name);
}

void Shader::warmUpAll() {
    if (!gpu::isOpen()) return; // nobody looks: without a window the first picture opens the device
    // Programs use less than half of what they put by. The rest takes no room as long as its pages are fresh.
    malloc_trim(0);
    for (auto& [name, shader] : library().made) {
        // Compiles without further keywords. Other choices are still compiled when first asked
        // for.
        for (int pass = 0; shader && pass < shader->passCount(); ++pass) shader->program(pass, {});
    }
}

Shader::Shader(std::shared_ptr<const ShaderText> text, std::string name)
    : Asset(std::move(name)), text_(std::move(text)) {
    learnProperties();
    if (!text_->forPrefix) return;
    // What follows the prefix is split at underscores into keywords: for the text "Fx/Glow_" and
    // the name "Fx/Glow_red_soft" these are NAME_RED and NAME_SOFT, as far as the text knows them.
    // The underscore added in the loop closes the last word. The parameter `name` has been moved
    // from, hence this->name().
    std::string rest = "_" + this->name().substr(std::min(text_->name.size(), this->name().size())), word;
    for (char c : rest + "_") {
        if (c != '_') {
            word += char(c >= 'a' && c <= 'z' ? c - 32 : c);
            continue;
        }
        std::string keyword = "NAME_" + std::exchange(word, {});
        if (std::find(text_->keywords.begin(), text_->keywords.end(), keyword) != text_->keywords.end())
            ownKeywords_.push_back(keyword);
    }
}

Shader::~Shader() {
    for (auto& [key, program] : programs_) gpu::freeProgram(program.program);
}

void Shader::learnProperties() {
    properties_.clear();
    for (const auto& property : text_->properties) {
        properties_.push_back(propertyId(property.name));
        if (property.kind == gpu::Kind::Texture) properties_.push_back(propertyId(property.name + "_ST"));
    }
    // hasProperty() searches by halves and needs them in order.
    std::sort(properties_.begin(), properties_.end());
}

// The order counts: program() compiles the first pass if need be, and only then does `broken_`
// tell how that went.
bool Shader::isSupported() { return !plain_ && program(0, {}).program != 0 && !broken_; }
int Shader::queue() const { return text_->queue; }
int Shader::passCount() const { return int(text_->passes.size()); }
bool Shader::hasProperty(Property property) const {
    return std::binary_search(properties_.begin(), properties_.end(), property.id);
}

const Shader::Program& Shader::program(int pass, const std::vector<std::string>& keywords) {
    std::vector<std::string> defined = ownKeywords_;
    for (const std::string& keyword : keywords) {
        // Keywords that the text doesn't know are dropped, so they don't lead to further copies of
        // the same program.
        if (std::find(text_->keywords.begin(), text_->keywords.end(), keyword) != text_->keywords.end())
            defined.push_back(keyword);
    }
    std::string key = std::to_string(pass);
    // Such as "0 FOG GLOW". The order is part of the key: the same keywords in another order make
    // another program.
    for (const std::string& keyword : defined) key += ' ' + keyword;
    // Entered before compiling, so the outcome is kept even if it is 0, as for a pass that a
    // keyword rules out below.
    auto [at, isNew] = programs_.try_emplace(key);
    Program& made = at->second;
    if (!isNew) return made;

    const ShaderText::Pass& code = text_->passes[size_t(pass)];
    if (std::ranges::find_first_of(defined, code.unless) != defined.end()) return made;
    std::string log;
    made.program = gpu::compile(text_->code(code, true, defined), text_->code(code, false, defined), log);
    // Without a device a missing program says nothing about the shader, so it isn't marked as
    // broken.
    if (!made.program && gpu::open()) {
        base::logError("shader \"" + name() + "\" doesn't compile and draws plainly: " + log);
        broken_ = true;
        const ShaderText& plain = *find("Engine/Sprite")->text_;
        made.program = gpu::compile(plain.code(plain.passes[0], true, {}), plain.code(plain.passes[0], false, {}), log);
    }
    if (!made.program) return made;
    int unit = 0;
    for (gpu::Uniform& uniform : gpu::uniformsOf(made.program)) {
        // The engine's own values: their locations go into members of the Program, and they get no
        // slot.
        const std::pair<const char*, int Program::*> own[] = {
            {"uModel", &Program::model},           {"uView", &Program::view},
            {"uProjection", &Program::projection}, {"uViewProjection", &Program::viewProjection},
            {"uCameraPosition", &Program::camera}, {"uScreen", &Program::screen},
            {"_SceneTime", &Program::sceneTime}};
        bool isOwn = false;
        for (auto& [name, member] : own) {
            if (uniform.name == name) made.*member = uniform.location, isOwn = true;
        }
        if (isOwn) continue;
        // Textures get units in the order in which they turn up, 0, 1, 2; all else has -1.
        Program::Slot slot{propertyId(uniform.name), uniform, uniform.kind == gpu::Kind::Texture ? unit++ : -1};
        // Ties the value to its texture: "_MainTex_ST" gets the id of "_MainTex".
        if (uniform.name.ends_with("_ST")) slot.scaleOf = propertyId(uniform.name.substr(0, uniform.name.size() - 3));
        // What the text gives as default is kept in the slot.
        for (const auto& property : text_->properties)
            if (property.name == uniform.name) slot.value = property.value, slot.texture = property.texture;
        made.slots.push_back(std::move(slot));
    }
    return made;
}

}

/*
 * Builds the objects of each template and scene below "packaged" and "bundles" in a world made for
 * this, and destroys them at once. The bundles are opened before the first file is read. What the
 * reader reports comes to a callback as a place in words; the first report is turned into file and
 * line, and thrown when the objects are gone.
 */
#include "packer/Check.h"
#include "engine/Bundle.h"
#include "engine/Template.h"
#include "engine/World.h"
#include "packer/Assets.h"
#include <sstream>

namespace packer {

namespace fs = std::filesystem;
using engine::TextForm;

namespace {

// The line that a place such as "Window/Panel UI.Image color" stands in.
int lineOf(const TextForm::Node& top, const std::string& place) {
    // Split at blanks: here the path is "Window/Panel", the class "UI.Image", the field "color". A
    // word that lacks stays empty.
    std::istringstream words(place);
    std::string path, className, field;
    words >> path >> className >> field;

    const TextForm::Node* node = &top;
    std::istringstream names(path);
    for (std::string name; std::getline(names, name, '/');)
        for (const TextForm::Node& child : node->children)
            if (child.name == name) {
                // A name that no child has leaves the node as it is, so the line is that of the
                // nearest parent found.
                node = &child;
                break;
            }
    int line = node->line;
    if (const auto* own = node->fields.find(className)) return own->line;
    for (const TextForm::Node& component : node->components) {
        if (component.name != className) continue;
        line = component.line;
        // Only what stands before the first dot is looked up: "border.x" gives the line of
        // "border". An unknown field keeps the line of its component.
        if (const auto* known = component.fields.find(field.substr(0, field.find('.')))) line = known->line;
    }
    return line;
}

void check(const fs::path& file) {
    TextForm::Node node = TextForm::read(textIn(file), theme);
    bool isScene = file.extension() == ".scene";
    std::string message;
    engine::TemplateReader reader(engine::findAsset, [&](const std::string& place, const std::string& what) {
        if (message.empty()) message = ContentError(file, place + ": " + what, lineOf(node, place)).what();
    });
    {
        engine::World::MakingTemplates making;
        if (isScene)
            for (engine::Object* root : reader.readScene(node.toValue())) engine::destroyNow(root);
        else
            engine::destroyNow(reader.read(node.toValue()));
    }
    if (!message.empty()) throw std::runtime_error(message);
}

}

void checkTemplates(const fs::path& content, const std::vector<fs::path>& bundles) {
    engine::World world;
    for (const fs::path& bundle : bundles) engine::Bundle::open(bundle);
    for (const char* folder : {"packaged", "bundles"})
        for (const auto& entry : fs::recursive_directory_iterator(content / folder))
            if (entry.path().extension() == ".template" || entry.path().extension() == ".scene") check(entry.path());
}

}

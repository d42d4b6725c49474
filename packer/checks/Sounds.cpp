// Whatever can be tapped says how that sounds, and what names a sound or a text names one that is there.
#include "base/Folder.h"
#include "base/Nearest.h"
#include "packer/Assets.h"
#include "packer/checks/Check.h"
#include "packer/checks/KnownRows.h"
#include "tables/MessageTableAccessor.h"
#include "tables/TableContent.h"
#include <regex>
#include <set>

namespace packer {

namespace fs = std::filesystem;
using engine::TextForm;

namespace {

// Collects the ids of sounds, cuts and texts once, then holds file after file against them.
// Controllers are searched as plain text for calls that play something, whereas other files are
// read as trees of nodes, whose fields and components are checked on every level. Each finding is
// thrown inside an attempt of its own, so that the walk goes on to the next one.
class Sounds {
public:
    Sounds(const fs::path& content, const KnownRows& rows) {
        for (auto [id, row] : rows.rowsOf("sound_effect").asMap()) known_.insert(id.string());
        for (auto [id, row] : rows.rowsOf("cutdemo_parameter").asMap()) cuts_.insert(id.string());
        // The sounds of the packaged tables join those of sound_effect: a name passes if either
        // has it.
        for (auto [id, row] : TableContent::rowsOf(content / "packaged/tables", "pregame_sound").asMap())
            known_.insert(id.string());
        for (auto [id, row] : TableContent::rowsOf(content / "packaged/tables", "pregame_message").asMap())
            early_.insert(id.string());
        // All message tables fill one set, so a text may stand in any of them.
        for (const auto& route : MessageTableAccessor::tableFileNames())
            for (auto [id, row] : rows.rowsOf(route.tableName).asMap()) texts_.insert(id.string());
    }

    void check(const fs::path& file) const {
        const std::string text = textIn(file);
        if (file.extension() == ".controller") return checkClips(file, text);
        checkNode(file, TextForm::read(text, theme));
    }

private:
    // An empty name is an answer, too: then the code plays what fits.
    void checkNode(const fs::path& file, const TextForm::Node& node) const {
        for (const TextForm::Node& component : node.components) {
            const bool isButton = component.name == "UI.UIButtonEx" || component.name == "UI.UIFlipButton";
            // A node with the field "template" is let off. Otherwise tappedSE_ has to be there,
            // whatever it holds: its value is looked at in checkNames.
            if (isButton && !node.fields.contains("template") && !component.fields.contains("tappedSE_"))
                attempt([&] {
                    throw ContentError(file, "the button \"" + node.name + "\" has no tappedSE_", component.line);
                });
            checkNames(file, component);
            checkText(file, component);
        }
        checkNames(file, node);
        for (const TextForm::Node& child : node.children) checkNode(file, child);
    }
    // Called for each component, whatever its name, since the field decides: without a filled
    // messageId_ there is nothing to look up. Only one kind of loader is held against the early
    // texts.
    void checkText(const fs::path& file, const TextForm::Node& loader) const {
        const auto* id = loader.fields.find("messageId_");
        const auto& known = loader.name == "UI.ResourcesUITextAutoMsgLoader" ? early_ : texts_;
        if (!id || !id->value.isText() || id->value.asText().empty() || known.contains(id->value.asText())) return;
        attempt([&] {
            throw ContentError(file,
                               "there is no text \"" + std::string(id->value.asText()) + "\"" +
                                   base::nearestNames(id->value.asText(), known),
                               id->line);
        });
    }
    void checkNames(const fs::path& file, const TextForm::Node& node) const {
        // Goes by how a field's name ends: tappedSE_ and openSeId match, while tappedSEs and base
        // don't, for case counts and nothing else may follow.
        static const std::regex isSound("(SE|Se)(Name|Id)?_?$");
        for (const auto& [name, field] : node.fields)
            if (field.value.isText() && std::regex_search(name, isSound))
                checkName(file, std::string(field.value.asText()), field.line);
    }
    void checkClips(const fs::path& file, const std::string& text) const {
        static const std::regex call("call = play(?:Loop)?SE, with = (\\w+)");
        for (std::sregex_iterator at(text.begin(), text.end(), call), end; at != end; ++at)
            checkName(file, (*at)[1], lineAt(text, at->position()));
        // In a cut the number is that of a row.
        static const std::regex cut("call = play(Se|Voice)(?:Force|Player[1-4]), with = (\\d+)");
        for (std::sregex_iterator at(text.begin(), text.end(), cut), end; at != end; ++at) {
            if ((*at)[0].str().starts_with("call = playVoiceForce")) continue; // nobody's voice
            // The number is filled up to four digits: playVoicePlayer2 with 37 asks for
            // voice_0037. The minimum keeps the subtraction from going below zero, where an
            // unsigned size would wrap, so 12345 stays as it is.
            const std::string digits = (*at)[2], row = ((*at)[1] == "Se" ? "se_" : "voice_") +
                                                       std::string(4 - std::min<size_t>(4, digits.size()), '0') +
                                                       digits;
            if (!cuts_.contains(row))
                attempt([&] {
                    throw ContentError(file, "cutdemo_parameter has no \"" + row + "\" for this number",
                                       lineAt(text, at->position()));
                });
        }
    }
    static int lineAt(const std::string& text, ptrdiff_t place) {
        return 1 + int(std::count(text.begin(), text.begin() + place, '\n'));
    }
    void checkName(const fs::path& file, const std::string& name, int line) const {
        if (!name.empty() && !known_.contains(name))
            attempt([&] { throw ContentError(file, "there is no sound \"" + name + "\"", line); });
    }

    std::set<std::string> known_, cuts_;
    std::set<std::string, std::less<>> texts_, early_; // those that the client has before any download
};

}

// The sets are filled once for all files. The attempt around each file is for one that can't be
// read or parsed, so that the next still gets its turn.
void checkSounds(const fs::path& content, const KnownRows& rows) {
    const Sounds sounds(content, rows);
    for (const char* part : {"bundles", "packaged"})
        for (const fs::path& file : base::filesBelow(content / part))
            if (const fs::path kind = file.extension();
                kind == ".template" || kind == ".asset" || kind == ".controller")
                attempt([&] { sounds.check(file); });
}

}

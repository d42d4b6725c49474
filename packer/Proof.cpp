/*
 * Proves files by reading them with the engine's own readers and turns what these throw into a
 * ContentError with a line. Where a reader gives no line, one is guessed from the words of its
 * message: lineAbout looks for the line that shares most words with it, lineOfCode for the line of
 * shader code that the driver named. prove notes each success in a cache under the hash of the
 * bytes, so the same bytes aren't read again.
 */
#include "packer/Proof.h"
#include "base/Codec.h"
#include "base/Folder.h"
#include "base/Json.h"
#include "base/Text.h"
#include "engine/drawing/Gpu.h"
#include "engine/drawing/Picture.h"
#include "engine/drawing/ShaderText.h"
#include "engine/sound/CueSheet.h"
#include "engine/widgets/Typeface.h"
#include "tables/TableContent.h"
#include <fstream>
#include <set>
#include <sstream>

namespace packer {

namespace fs = std::filesystem;
using engine::ShaderText;

namespace {

// Counts from 1. A place beyond the end is taken as the end, so it gives the last line.
int lineAt(std::string_view text, size_t place) {
    return 1 + int(std::count(text.begin(), text.begin() + ptrdiff_t(std::min(place, text.size())), '\n'));
}

// Bytes above 0x7F count as letters, which keeps UTF-8 words whole. Words of one or two bytes are
// dropped, as they would match nearly anywhere. The blank added to the text ends its last word.
std::set<std::string> wordsOf(const std::string& text) {
    std::set<std::string> words;
    std::string word;
    for (char c : text + " ") {
        if (isalnum(static_cast<unsigned char>(c)) || c == '_' || (c & 0x80)) {
            word += c;
            continue;
        }
        if (word.size() > 2) words.insert(word);
        word.clear();
    }
    return words;
}

// Each quotation mark leaves a blank, so that two quoted pieces don't grow into one word.
std::string quotedIn(const std::string& message) {
    std::string quoted;
    bool isInside = false;
    for (char c : message) {
        if (c == '"')
            isInside = !isInside, quoted += ' ';
        else if (isInside)
            quoted += c;
    }
    return quoted;
}

// The first line that has most of the words: those that the message quotes, else all of them. 0 where none has any.
int lineAbout(const std::string& text, const std::string& message) {
    int best = 0;
    // The quoted words come first, since they are likely to stand in the file itself. If they are
    // missing, too short or found nowhere, the whole message gets its turn.
    for (const std::set<std::string>& wanted : {wordsOf(quotedIn(message)), wordsOf(message)}) {
        std::istringstream lines(text);
        int most = 0, number = 0;
        for (std::string line; std::getline(lines, line) && !wanted.empty();) {
            number++;
            const std::set<std::string> words = wordsOf(line);
            const int count =
                int(std::count_if(words.begin(), words.end(), [&](auto& word) { return wanted.contains(word); }));
            // Only a higher count wins, so the first of equal lines stays.
            if (count > most) most = count, best = number;
        }
        if (best) break;
    }
    return best;
}

// The driver names a line of the whole source: it is the same words in the file.
int lineOfCode(const std::string& file, const std::string& code, const std::string& log) {
    // Reads the number after the first colon: "0:12(5): error" gives 12. Without a colon it is 0,
    // no line is read, and the answer is 0.
    const size_t colon = log.find(':');
    const int number = colon == log.npos ? 0 : atoi(log.c_str() + colon + 1);
    std::istringstream lines(code);
    std::string line;
    for (int i = 0; i < number && std::getline(lines, line); i++) {
    }
    // A line that isn't in the file, such as one that was added around the pass, also gives 0.
    const size_t place = line.empty() ? file.npos : file.find(line);
    return place == file.npos ? 0 : lineAt(file, place);
}

void compile(const fs::path& file, const std::string& text) {
    // Read before the driver is asked for, so mistakes in the form of the text are told even where
    // there is none.
    const ShaderText shader = ShaderText::read(text);
    if (!engine::gpu::open()) return; // no driver, nobody to ask
    for (const ShaderText::Pass& pass : shader.passes) {
        const std::string vertex = shader.code(pass, true, {}), fragment = shader.code(pass, false, {});
        std::string log;
        if (const auto program = engine::gpu::compile(vertex, fragment, log)) {
            engine::gpu::freeProgram(program);
            continue;
        }
        // The log alone doesn't say which of the two sources it means, so the fragment's is tried
        // first and the vertex's where that finds nothing.
        const int line = lineOfCode(text, fragment, log);
        throw ContentError(file, log, line ? line : lineOfCode(text, vertex, log));
    }
}

}

// Throws inside attempt, not directly. Unlike throwWithLine it isn't declared as never returning,
// so callers have to be ready to go on after it.
void refuseAt(const fs::path& file, const std::string& place, const std::string& what) {
    attempt([&] { throw ContentError(file, place + ": " + what, TableContent::lineOf(textIn(file), place)); });
}

void throwWithLine(const fs::path& file, const std::string& what) {
    throw ContentError(file, what, fs::is_regular_file(file) ? lineAbout(textIn(file), what) : 0);
}

std::string wordsIn(const fs::path& file) {
    std::string text = textIn(file);
    for (size_t at = 0; at < text.size();) {
        const size_t begin = at;
        // 0xFFFD stands for broken bytes, but a text may also hold that character itself. Its
        // three proper bytes tell the two apart, compared at `begin` because nextCharacter has
        // moved `at` on.
        if (base::nextCharacter(text, at) == 0xFFFD && text.compare(begin, 3, "\xEF\xBF\xBD") != 0)
            throw ContentError(file, "this text isn't UTF-8", lineAt(text, begin));
    }
    return text;
}

base::Value jsonIn(const fs::path& file) {
    const std::string text = wordsIn(file);
    try {
        // `twice` holds the key and its place in the text, from which the line is counted.
        if (auto twice = base::keyGivenTwice(text))
            throw ContentError(file, "\"" + twice->first + "\" is given twice", lineAt(text, twice->second));
        return base::readJson(text);
    } catch (const base::FormatError& error) {
        throw ContentError(file, error.what(), TableContent::lineOf(text, error.what()));
    }
}

void prove(const fs::path& file, const std::string& bytes, const fs::path& cache) {
    const std::string extension = file.extension();
    if (extension != ".png" && extension != ".tga" && extension != ".ttf" && extension != ".otf" &&
        extension != ".ogg" && extension != ".shader")
        return;
    // Named by the content and not by the path, so a moved file stays known and a changed one is
    // looked at again.
    const fs::path known = cache / (base::toHex(base::sha256(base::bytesOf(bytes))) + ".good");
    if (isKept(known)) return;
    // The results are dropped: what counts is whether a reader throws. Then told throws as well,
    // and the mark below isn't made.
    told(file, [&] {
        if (extension == ".shader")
            compile(file, bytes);
        else if (extension == ".ogg")
            engine::SoundClip::fromOgg(base::bytesOf(bytes));
        else if (extension == ".ttf" || extension == ".otf")
            engine::Typeface::read({bytes.begin(), bytes.end()});
        else
            engine::readPicture(base::bytesOf(bytes));
    });
    fs::create_directories(cache);
    std::ofstream(known).close();
}

base::Value settingsIn(const fs::path& file) {
    const engine::TextForm::Node node = told(file, [&] { return engine::TextForm::read(wordsIn(file), theme); });
    for (const auto& [name, field] : node.fields) {
        // Names stand without extension: "ship" fits ship.png.
        if (std::ranges::none_of(base::entriesIn(file.parent_path()),
                                 [&, &name = name](const fs::path& beside) { return beside.stem() == name; }))
            throw ContentError(file, "no file \"" + name + "\" lies beside this one", field.line);
        if (!field.value.isMap()) throw ContentError(file, "expected \"{border = (…)}\"", field.line);
        const int line = field.line;
        for (auto [key, value] : field.value.asMap()) {
            // Three ways out: false for another key, true for the right value, and an exception
            // for the right key with a wrong value. `line` was copied before, since the parameter
            // `field` hides the outer one.
            const auto isOne = [&](std::string_view field, std::string_view only) {
                if (key.text() != field) return false;
                if (value.isText() && value.asText() == only) return true;
                throw ContentError(file, key.string() + " can only be " + std::string(only), line);
            };
            if (isOne("wrap", "Repeat") || isOne("filter", "Point")) continue;
            if (key.text() != "border") throw ContentError(file, "nobody reads \"" + key.string() + "\"", field.line);
            // The size is checked first, so that the loop reads no further than the list goes.
            bool fits = value.isList() && value.size() == 4;
            for (size_t i = 0; fits && i < 4; i++) fits = value[i].isNumber();
            if (!fits) throw ContentError(file, "a border is four numbers: left, bottom, right, top", field.line);
        }
    }
    // A file that sets nothing gives an empty map, so callers can search it like any other.
    const base::Value tree = node.toValue();
    return tree.contains("fields") ? tree["fields"] : base::Value::map();
}

}

/*
 * Turns the syntax tree of one script into the bytes of a bytecode file. conv drives it: imports
 * and functions are collected first, then Scope is entered for the whole script, link fills in the
 * targets of calls, and createByteCode writes the tables one after another behind a header. The
 * steps share the tables held as members, and an entry's place in its table often serves as its
 * number, so the order of insertion matters. Errors leave through setException as a CompileError.
 */
#include "script/compiler/BCConverterXMLTree.h"
#include "base/Convert.h"
#include "script/compiler/Scope.h"
#include <bit>
#include <cstring>
#include <limits>

namespace Fennic {

// A node carries two line numbers: "line" goes into the text of the message, "at" into the
// exception. Without a node the place is left out and the line is 0.
void BCConverterXMLTree::setException(const char* functionName, const std::string& message,
                                      const base::XmlNode* node) const {
    std::string place;
    if (node) place = "[ " + scriptName_ + " ( line = " + node->attribute("line", "0") + " ) ]";
    int line = node ? base::tryParse<int>(node->attribute("at", "0")).value_or(0) : 0;
    throw CompileError(std::string(functionName) + ".error: " + message + " " + place, line);
}

// Without a document or a script element the result is empty. A script element without children
// still gives a file, with the header and the script's name.
base::Bytes BCConverterXMLTree::conv() {
    const base::XmlNode* script = xml_ ? xml_->firstChild() : nullptr;
    if (!script) return {};
    scriptSpecVersion_ = base::tryParse<int32_t>(xml_->attribute("scriptSpecVersion", "0")).value_or(0);
    scriptName_ = script->name();
    if (script->firstChild()) {
        collectImports(*script);
        // All functions are entered before the scopes are walked, so the script's own take the
        // first places in the table, wherever they are written.
        collectFunctions(*script);
        Scope(*this, script, {}, "").entry();
        // Places in the function table are final only after the walk, so calls get their targets
        // here.
        link();
    }
    return createByteCode();
}

void BCConverterXMLTree::collectImports(const base::XmlNode& script) {
    for (auto& node : script.children()) {
        if (node->name() != "import") continue;
        std::string name = idOf(*node);
        if (std::find(importList_.begin(), importList_.end(), name) != importList_.end())
            setException("Scope.addImportDict", "スクリプト内に同じ名前のimportがあります。", node.get());
        importList_.push_back(name);
    }
}

void BCConverterXMLTree::collectFunctions(const base::XmlNode& script) {
    for (auto& node : script.children()) {
        if (node->name() != "function") continue;
        // The parser writes the id as prefix and name with a colon between them; only the name
        // becomes the key.
        std::optional<std::string> name = Scope::ownPart(idOf(*node));
        if (!name)
            setException("Scope.collectFunctions", "関数名が<fileName>:<functionName>の書式になっていません。",
                         node.get());
        const base::XmlNode* first = node->firstChild();
        // The parameter list is the first child, if there is one. A function without it, or with
        // an empty one, has 0 arguments.
        size_t argc = first && first->name() == "identifire_list" ? first->children().size() : 0;
        FunctionDefine function{true, *name, FunctionDefine::outScriptFunctionBcc_g, static_cast<uint8_t>(argc)};
        if (!functionDict_.add(*name, function))
            setException("Scope.addInscriptFunction", "スクリプト内に同名の関数があります。 ( functionName = )" + *name,
                         node.get());
    }
}

int32_t BCConverterXMLTree::addConstString(const std::string& text) {
    // The file holds these strings without their index, so the index must equal the place in the
    // list: the first text gets 0, the second 1.
    constStringList_.add(text, static_cast<int32_t>(constStringList_.size()));
    return constStringList_.at(text);
}

// --- lines

void BCConverterXMLTree::updateScriptLine(const base::XmlNode& node) {
    // A node without a line keeps the line of the one before it; a number that can't be read gives
    // 0.
    if (const std::string* line = node.attribute("line")) curLine_ = base::tryParse<int16_t>(*line).value_or(0);
}

int32_t BCConverterXMLTree::addByteCode(ByteCode code) {
    auto idx = static_cast<int32_t>(byteCodeObjList_.size());
    byteCodeObjList_.push_back(code);
    bool isNewLine = scriptLineTable_.empty() || scriptLineTable_.back().scriptLine < curLine_;
    // The table holds the index in 16 bits, so instructions beyond 32767 add no entries.
    if (isNewLine && idx <= std::numeric_limits<int16_t>::max())
        scriptLineTable_.push_back({static_cast<int16_t>(idx), curLine_});
    return idx;
}

int BCConverterXMLTree::getExceptionLine(int32_t byteCodeIdx) const {
    for (const LineTableData& line : scriptLineTable_) {
        if (line.byteCodeIdx >= byteCodeIdx) return line.scriptLine;
    }
    return -1;
}

// --- the file

// A call names its function by the place in the table.
void BCConverterXMLTree::link() {
    // Counts in the order of functionDict_, which is also the order in which createByteCode writes
    // the functions. Sorting one and not the other would send calls to the wrong function.
    int32_t index = 0;
    for (auto& [name, function] : functionDict_) {
        if (!function.bInScript) function.bcc = FunctionDefine::outScriptFunctionBcc_g;
        // Null for a function that nobody calls; it takes up an index all the same.
        if (auto* calls = functionCallList_.find(name)) {
            for (int32_t call : *calls) byteCodeObjList_[static_cast<size_t>(call)].val = index;
        }
        ++index;
    }
}

namespace {

// Bytes in the layout of the file: numbers without padding, and texts as a 32-bit length followed
// by their bytes, with no terminator.
class Section {
public:
    // The type of the value decides how many bytes are written, so changing the type of a field
    // changes the file format.
    template <typename T>
    Section& operator<<(T value) {
        // The raw bytes are copied as they lie in memory, which gives the right order only on a
        // little-endian machine.
        static_assert(std::endian::native == std::endian::little);
        uint8_t raw[sizeof(T)];
        std::memcpy(raw, &value, sizeof(T));
        bytes.insert(bytes.end(), raw, raw + sizeof(T));
        return *this;
    }
    Section& operator<<(const std::string& text) {
        *this << static_cast<int32_t>(text.size());
        bytes.insert(bytes.end(), text.begin(), text.end());
        return *this;
    }
    base::Bytes bytes;
};

}

// The sections are filled before the header, since its offsets follow from their sizes.
base::Bytes BCConverterXMLTree::createByteCode() const {
    Section strings, functions, imports, globals, constants, name, lines, jumps, codes;
    for (auto& [text, index] : constStringList_) strings << text;
    for (auto& [id, function] : functionDict_)
        functions << uint8_t{function.bInScript} << function.name << function.bcc << function.argc;
    for (const std::string& import : importList_) imports << import;
    for (auto& [id, slot] : globalValList_) globals << slot << id;
    for (auto& [id, slot] : constValList_) constants << slot << id;
    name << scriptName_;
    for (const LineTableData& line : scriptLineTable_) lines << line.byteCodeIdx << line.scriptLine;
    for (auto& [key, index] : jumpToByteCodeList_) jumps << key << index;
    for (const ByteCode& code : byteCodeObjList_)
        codes << static_cast<uint8_t>(code.command) << static_cast<uint8_t>(code.type) << code.bRef << code.val;

    ScriptDataHeader header;
    header.version = scriptSpecVersion_;
    int32_t offset = ScriptDataHeader::Size;
    // Each table begins where the one before it ends. If the strings take 10 bytes, the functions
    // begin at Size + 10. The calls below must therefore keep the order in which the sections are
    // appended to the file.
    auto place = [&](ScriptDataHeader::Table& table, const Section& section, size_t num) {
        table = {offset, static_cast<int32_t>(num)};
        offset += static_cast<int32_t>(section.bytes.size());
    };
    place(header.constString, strings, constStringList_.size());
    place(header.function, functions, functionDict_.size());
    place(header.import, imports, importList_.size());
    place(header.globalValue, globals, globalValList_.size());
    place(header.constValue, constants, constValList_.size());
    // The number here is the length of the name in bytes, not a count of entries.
    place(header.scriptName, name, scriptName_.size());
    place(header.scriptLine, lines, scriptLineTable_.size());
    place(header.jumpToBcc, jumps, jumpToByteCodeList_.size());
    // Here too the number is a count of bytes, not of instructions.
    place(header.byteCode, codes, codes.bytes.size());

    Section file;
    // By now the offset has passed all sections and is the size of the whole file.
    file << header.magic << offset << header.version;
    header.eachTable([&](const ScriptDataHeader::Table& table) { file << table.offset << table.num; });
    for (const Section* section : {&strings, &functions, &imports, &globals, &constants, &name, &lines, &jumps, &codes})
        file.bytes.insert(file.bytes.end(), section->bytes.begin(), section->bytes.end());
    // A member of a local object isn't moved by a plain return, so without the move the bytes
    // would be copied.
    return std::move(file.bytes);
}

// --- for people

std::string BCConverterXMLTree::dump() const {
    static constexpr const char* types[] = {"null", "int", "dbl", "strptr", "obj"};
    static constexpr const char* references[] = {"", "(ref)", "(global)", "(const)"};
    std::string out = "<<< " + scriptName_ + " >>>\n";
    auto row = [&](auto... cells) {
        // Counts down the cells still to come: with two cells the first is followed by a tab, the
        // second by the end of the line.
        size_t left = sizeof...(cells);
        ((out += cells, out += --left ? "\t" : "\n"), ...);
    };
    auto text = [](auto number) { return base::toText(number); };
    out += "*** Const String Table ***\n";
    for (auto& [string, index] : constStringList_) row(text(index), string);
    out += "*** Function Table ***\n";
    int32_t index = 0;
    for (auto& [name, function] : functionDict_)
        row(text(index++), function.bInScript ? "T" : "F", name, text(function.bcc));
    out += "*** Import ***\n";
    for (size_t i = 0; i < importList_.size(); ++i) row(text(i), importList_[i]);
    out += "*** Global Value ***\n";
    for (auto& [name, id] : globalValList_) row(text(id), name);
    out += "*** Byte Code ***\n";
    for (size_t i = 0; i < byteCodeObjList_.size(); ++i) {
        const ByteCode& code = byteCodeObjList_[i];
        // A float keeps the bits of a double in the integer field, so they are reinterpreted, not
        // converted.
        std::string value = code.type == TypeFloat ? text(std::bit_cast<double>(code.val)) : text(code.val);
        row(text(i), getCommandName(code.command), types[code.type], value, references[code.bRef]);
    }
    return out;
}

}

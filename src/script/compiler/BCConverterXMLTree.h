#pragma once
#include "base/OrderedMap.h"
#include "base/Xml.h"
#include "script/runtime/ByteCode.h"

namespace Fennic {

// What is wrong with a script, and the line on which it stands; 0 where nobody knows.
struct CompileError : std::runtime_error {
    CompileError(const std::string& text, int line) : std::runtime_error(text), line(line) {}
    int line;
};

// Makes bytecode of a syntax tree. One converter compiles one script, once.
class BCConverterXMLTree {
public:
    void init(const base::XmlNode& document) { xml_ = &document; }
    base::Bytes conv();       // throws CompileError
    std::string dump() const; // what came out, for people

    static std::string idOf(const base::XmlNode& node) { return node.attribute("id", ""); }

private:
    class Scope;
    using Index = base::OrderedMap<std::string, int32_t>;

    void collectImports(const base::XmlNode& script);
    void collectFunctions(const base::XmlNode& script);
    void link();
    base::Bytes createByteCode() const;
    int32_t addConstString(const std::string& text);
    int32_t addByteCode(ByteCode code);
    void updateScriptLine(const base::XmlNode& node);
    int getExceptionLine(int32_t byteCodeIdx) const;
    [[noreturn]] void setException(const char* functionName, const std::string& message,
                                   const base::XmlNode* node) const;

    const base::XmlNode* xml_ = nullptr;
    std::string scriptName_;
    int32_t scriptSpecVersion_ = 100;
    Index globalValList_, constValList_;                                   // from 1, in the order in which they came
    Index constStringList_;                                                // from 0
    std::vector<ByteCode> byteCodeObjList_;                                // of all scopes
    base::OrderedMap<std::string, FunctionDefine> functionDict_;           // this script's own first
    base::OrderedMap<std::string, std::vector<int32_t>> functionCallList_; // instructions that call it
    base::OrderedMap<uint64_t, int32_t> jumpToByteCodeList_;
    std::vector<std::string> importList_;
    int16_t curLine_ = 0;
    std::vector<LineTableData> scriptLineTable_;
};

}

#pragma once
#include "scenario/legacy/Environment.h"
#include <map>
#include <set>

namespace Script {

class Lexer;

// Reads a script's text into a tree: "root", below it an element with the script's name, below that its statements.
// Its texts go into a table of messages. The first mistake ends it.
class Parser {
public:
    static constexpr int MostLevels = 1000;

    bool process(const std::string& prefix, const std::string& text, std::shared_ptr<Messages> messages = nullptr);
    std::shared_ptr<base::XmlNode> XmlDoc() const { return xmlDocument_; }
    const std::shared_ptr<Messages>& Message() const { return msges_; }
    const std::string& ErrorMessage() const { return errorMessage_; }
    int ErrorLine() const { return line_; }

private:
    using Element = std::unique_ptr<base::XmlNode>;
    struct Failure {
        std::string message; // with its line
    };
    struct Level; // of nesting

    Element getElement(const char* name, const std::string& text = "") const;
    Element createNode(const char* name, Element left, Element right = nullptr) const;
    void program();
    void functionDefinition();
    Element statement();
    Element expression(int precedence, bool isCondition);
    Element operand(bool isCondition);
    Element call(std::string name);
    bool endsCondition(int code) const;
    size_t behindOperand(size_t at) const;
    std::string name();
    void lineEnd();
    void checkLabel(const std::string& label);
    void checkFunction(const base::XmlNode& function, const std::string& name);
    [[noreturn]] void syntaxError() const;

    std::shared_ptr<Messages> msges_;
    std::shared_ptr<base::XmlNode> xmlDocument_;
    base::XmlNode* file_ = nullptr;
    Lexer* lexer_ = nullptr;
    int line_ = 1, levels_ = 0;
    std::string errorMessage_, prefix_;
    std::set<std::string> labels_, functions_; // of all that this parser has read
};

}

#pragma once
#include "base/Xml.h"
#include "script/compiler/BCLexer.h"
#include "script/compiler/ScriptMessages.h"
#include <set>

// Makes a script's text a syntax tree, and collects the lines that are said in it.
//
// Every element has the line of the function or statement at top level to which it belongs ("line", which errors of a
// running script name) and the one on which it really stands ("at").
class BCParser {
public:
    bool process(const std::string& prefix, std::string_view text); // `prefix` is the script's name

    const base::XmlNode& XmlDoc() const { return *xmlDocument_; }
    const Fennic::ScriptMessages& Messages() const { return collection_; }
    // Writes them beside scripts that are compiled ahead of time. The suffix names the language: "_jp".
    bool save(const std::string& folder, const std::string& suffix, bool isEnciphered) const;
    const std::string& ErrorMessage() const { return errorMessage_; }
    int ErrorLine() const { return errorLine_; }

private:
    using Node = std::unique_ptr<base::XmlNode>;
    struct Refused {};                     // the reason stands in errorMessage_
    static constexpr int MostNested = 400; // deeper ones would overflow our own stack
    struct Nested {
        explicit Nested(BCParser& parser);
        ~Nested() { --depth; }
        int& depth;
    };

    const BCLexer::Token& peek();
    BCLexer::Token next();
    bool isNext(int code) { return peek().code == code; }
    bool accept(int code);
    BCLexer::Token expect(int code);
    std::string name() { return *expect(IDENTIFIER).value; }
    [[noreturn]] void refuse();
    [[noreturn]] void refuse(const std::string& message, int line);

    Node element(const char* name, int at, std::string_view text = {}) const;
    Node element(const char* name, int at, Node left, Node right = nullptr) const;
    Node labelled(const char* name, int at, const std::string& id) const;

    void item();
    void function();
    void checkFunction(const base::XmlNode& function, const std::string& name, int at);
    void lines(base::XmlNode& body); // up to "end", "else" or "elif"
    Node ifStatement();
    Node branch(const char* name);
    Node statement();
    Node expression(int level = 1, Node left = nullptr);
    Node operand(Node left = nullptr);
    Node primary();
    Node reference(std::string label, int at);
    Node named(std::string id, int at);

    int line_ = 1;
    std::unique_ptr<BCLexer> lexer_;
    std::optional<BCLexer::Token> ahead_;
    std::string prefix_, errorMessage_;
    int errorLine_ = 0;
    std::unique_ptr<base::XmlNode> xmlDocument_;
    Fennic::ScriptMessages collection_;
    std::set<std::string> functions_; // with their number of parameters
    int depth_ = 0;
};

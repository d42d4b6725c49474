/*
 * Parses a script by recursive descent and builds the XML tree that is later turned into bytecode.
 * process reads one item after another: functions, if statements and single statements, whose
 * parts are read by methods that call each other down to primary. Tokens come from the lexer
 * through one place of lookahead. The words of messages are put into a collection, which save
 * writes to a file. On a syntax error refuse stores the text and the line and throws, which
 * unwinds all methods back to process.
 */
#include "script/compiler/BCParser.h"
#include "base/Convert.h"
#include "base/Text.h"
#include <fstream>
#include <iostream>
#include <thread>

// True only if the whole text was parsed and the lexer had no warnings. An empty prefix is refused
// before anything is changed.
bool BCParser::process(const std::string& prefix, std::string_view text) {
    if (prefix.empty()) return false;
    prefix_ = prefix;
    lexer_ = std::make_unique<BCLexer>(text);
    xmlDocument_ = std::make_unique<base::XmlNode>("root");
    xmlDocument_->setAttribute("scriptSpecVersion", "100");
    // The script element bears the prefix as its name, and the converter takes the script's name
    // from there.
    xmlDocument_->add(prefix);
    bool isAccepted = false;
    try {
        // At least one item is read, so a text with no tokens at all is a syntax error.
        do item();
        while (!isNext(EndOfText));
        isAccepted = true;
    } catch (const Refused&) {
    } catch (const std::exception&) { // a text that ends too early, or a line without words
        errorLine_ = lexer_->Line();
        errorMessage_ = "invalid error: line = " + base::toText(errorLine_);
        return false;
    }
    if (!lexer_->WarningMsgList().empty()) {
        errorMessage_ += "\n";
        for (const std::string& warning : lexer_->WarningMsgList()) errorMessage_ += "warning: " + warning + "\n";
        // After a syntax error its own line stays; otherwise the first warning gives the line.
        if (isAccepted) errorLine_ = lexer_->WarningLines().front();
        isAccepted = false;
    }
    return isAccepted;
}

bool BCParser::save(const std::string& folder, const std::string& suffix, bool isEnciphered) const {
    std::string text = collection_.serialize();
    if (isEnciphered) text = Fennic::ScriptMessages::encipher(text);
    for (int tries = 0; tries < 10; ++tries) { // somebody may have the old one open
        std::ofstream file(folder + "/" + prefix_ + "_stringtable" + suffix + ".json.txt", std::ios::binary);
        // Flushing brings a failed write to light here, while there are tries left.
        if (file << text && file.flush()) return true;
        std::cout << "ファイル書込み失敗:" << folder << "\n" << std::flush;
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
    }
    return false;
}

// --- tokens. One is read ahead only when it decides something, since that moves the scanner's line.

const BCLexer::Token& BCParser::peek() {
    // Holds at most one token, and the reference is good only until that token is taken.
    if (!ahead_) ahead_ = lexer_->yylex();
    return *ahead_;
}

BCLexer::Token BCParser::next() {
    peek();
    return *std::exchange(ahead_, std::nullopt);
}

// The token is dropped together with its value; where the value is needed, expect or next must be
// used.
bool BCParser::accept(int code) {
    if (!isNext(code)) return false;
    ahead_.reset();
    return true;
}

BCLexer::Token BCParser::expect(int code) {
    if (!isNext(code)) refuse();
    return next();
}

// ifStatement and operand each hold one of these while they run, so a deeply nested text is
// refused before the recursion goes beyond MostNested.
BCParser::Nested::Nested(BCParser& parser) : depth(parser.depth_) {
    if (++depth > MostNested) parser.refuse("this is nested too deeply", parser.lexer_->Line());
}

void BCParser::refuse() {
    const BCLexer::Token& token = peek();
    int line = lexer_->Line() - (token.code == u'\n');
    refuse("syntax error line:" + base::toText(line) + " pos:" + base::toText(lexer_->CurPosInLine()) + " '" +
               base::toUtf8(token.text) + "'",
           line);
}

void BCParser::refuse(const std::string& message, int line) {
    errorMessage_ = message;
    // Both fields must be set before the throw, since process only returns false for a refusal.
    errorLine_ = line;
    throw Refused();
}

// --- elements

BCParser::Node BCParser::element(const char* name, int at, std::string_view text) const {
    auto node = std::make_unique<base::XmlNode>(name);
    // "line" is the line of the item being read, so all that stands inside a function or an if
    // statement shares it; "at" is the line of the element's own token.
    node->setAttribute("line", base::toText(line_));
    node->setAttribute("prefix", prefix_);
    node->setAttribute("at", base::toText(at));
    // An empty text adds no child, so an empty string literal is an element without children.
    if (!text.empty()) node->add(base::XmlNode::ofText(std::string(text)));
    return node;
}

BCParser::Node BCParser::element(const char* name, int at, Node left, Node right) const {
    Node node = element(name, at);
    // Either side may be null, as with a return without a value or an else without a condition.
    if (left) node->add(std::move(left));
    if (right) node->add(std::move(right));
    return node;
}

BCParser::Node BCParser::labelled(const char* name, int at, const std::string& id) const {
    Node node = element(name, at);
    node->setAttribute("id", id);
    return node;
}

// --- lines

void BCParser::item() {
    base::XmlNode& script = *xmlDocument_->firstChild();
    if (isNext(FUNCTION_START)) {
        function();
    } else if (!accept(u'\n')) {
        Node line = isNext(IF) ? ifStatement() : statement();
        expect(u'\n');
        script.add(std::move(line));
    }
    // Set before process looks for the next token, since reading a newline would move the line too
    // far.
    line_ = lexer_->Line();
}

void BCParser::function() {
    int at = next().line;
    std::string name = this->name();
    Node function = labelled("function", at, prefix_ + ":" + name);
    // Added even when it stays empty, since checkFunction takes the first child to be the
    // parameter list.
    Node parameters = element("identifire_list", at);
    expect(u'(');
    if (!accept(u')')) {
        do {
            BCLexer::Token parameter = expect(IDENTIFIER);
            parameters->add(element("id", parameter.line, *parameter.value));
        } while (accept(u','));
        expect(u')');
    }
    expect(u'\n');
    Node body = element("block", at);
    lines(*body);
    // lines stops at "else" and "elif" too, and here they are refused.
    expect(FUNCTION_END);
    function->add(std::move(parameters));
    function->add(std::move(body));
    checkFunction(*function, name, at);
    xmlDocument_->firstChild()->add(std::move(function));
}

void BCParser::checkFunction(const base::XmlNode& function, const std::string& name, int at) {
    auto& parameters = function.firstChild()->children();
    std::set<std::string> names;
    for (auto& parameter : parameters) {
        if (!names.insert(parameter->text()).second)
            refuse("error: 引数名が多重定義されている:" + parameter->text() + " line = " + base::toText(line_), at);
    }
    // The key has the number of parameters in it, so "f" with one and "f" with two pass here; the
    // converter goes by the name alone and refuses the second.
    std::string key = "1" + base::toText(parameters.size()) + *function.attribute("id");
    if (!functions_.insert(key).second)
        refuse("error: 関数が多重定義されている:" + name + " line = " + base::toText(line_), at);
}

// Leaves the closing word to the caller. At the end of the text, statement is called and refuses,
// so the loop can't run on.
void BCParser::lines(base::XmlNode& body) {
    while (!isNext(FUNCTION_END) && !isNext(ELSE) && !isNext(ELIF)) {
        if (accept(u'\n')) continue;
        body.add(isNext(IF) ? ifStatement() : statement());
        expect(u'\n');
    }
}

// What follows "if", "elif" or "else".
BCParser::Node BCParser::branch(const char* name) {
    int at = next().line;
    Node condition;
    if (std::string_view(name) != "else") {
        condition = expression();
        expect(u'\n');
    }
    Node body = element("state_block", at);
    lines(*body);
    return element(name, at, std::move(condition), std::move(body));
}

BCParser::Node BCParser::ifStatement() {
    Nested nested(*this);
    Node statement = branch("if");
    int length = 0;
    // Each "elif" becomes a child of the branch before it, so a chain of them nests one deeper
    // every time and needs a limit. The "else" goes to the outermost "if".
    for (base::XmlNode* last = statement.get(); isNext(ELIF);) {
        if (++length == MostNested) refuse("there are too many \"elif\"", peek().line);
        last = &last->add(branch("elif"));
    }
    if (isNext(ELSE)) statement->add(branch("else"));
    expect(FUNCTION_END);
    return statement;
}

BCParser::Node BCParser::statement() {
    int at = peek().line;
    switch (peek().code) {
    case GOTO:
    case JUMPTO: {
        const char* name = next().code == GOTO ? "goto" : "jumpto";
        return element(name, at, expression());
    }
    case RETURN: next(); return element("return", at, isNext(u'\n') ? nullptr : expression());
    case IMPORT: next(); return labelled("import", at, name());
    case u'*': {
        next();
        std::string label = name();
        // Alone on its line "*name" sets a label; otherwise it is a value with which an expression
        // begins.
        if (isNext(u'\n')) return labelled("label", at, prefix_ + ":" + label);
        return expression(1, reference(label, at));
    }
    case IDENTIFIER: {
        std::string name = this->name();
        // The name has been read already, so without "=" it is handed on as the first operand.
        if (!accept(u'=')) return expression(1, named(name, at));
        Node assign = labelled("assign", at, name);
        assign->add(expression());
        return assign;
    }
    default: return expression();
    }
}

// --- expressions

static std::pair<const char*, int> binary(int token) { // element and level
    // A higher level binds more tightly; 0 means that the token is no operator and ends the
    // expression.
    switch (token) {
    case LOGOR: return {"logor", 1};
    case LOGAND: return {"logand", 2};
    case EQ: return {"eq", 3};
    case NE: return {"ne", 3};
    case GE: return {"ge", 3};
    case LE: return {"le", 3};
    case u'>': return {"gl", 3};
    case u'<': return {"ll", 3};
    case u'+': return {"add", 4};
    case u'-': return {"sub", 4};
    case u'*': return {"mul", 5};
    case u'/': return {"div", 5};
    case u'%': return {"mod", 5};
    default: return {nullptr, 0};
    }
}

// `left` is what has been read of it already.
BCParser::Node BCParser::expression(int level, Node left) {
    // The right side is read one level higher, so equal operators group to the left. In 1 + 2 * 3
    // - 4 the right side of "+" takes 2 * 3 and stops at "-", which then gets the whole sum as its
    // left side.
    left = operand(std::move(left));
    for (int length = 0;; ++length) {
        auto [name, found] = binary(peek().code);
        if (!name || found < level) return left;
        // Every turn puts the tree so far one level deeper, so the length is limited as nesting
        // is.
        if (length == MostNested) refuse("the expression is too long", peek().line);
        int at = next().line;
        left = element(name, at, std::move(left), expression(found + 1));
        if (found == 3 && binary(peek().code).second == 3) refuse(); // a == b == c
    }
}

// A join takes all that follows it to its right side.
BCParser::Node BCParser::operand(Node left) {
    Nested nested(*this);
    int at = peek().line;
    // The minus reads a whole operand with its join, so -a.b negates the joined value.
    if (!left) left = accept(u'-') ? element("neg", at, operand()) : primary();
    // The right side starts again at the lowest level: a.b + c joins a with the sum of b and c.
    if (accept(u'.')) left = element("join", at, std::move(left), expression());
    return left;
}

BCParser::Node BCParser::primary() {
    int at = peek().line;
    auto literal = [&](const char* name) { return element(name, at, *next().value); };
    switch (peek().code) {
    case BOOLEAN: return literal("boolean");
    case INTEGER: return literal("integer");
    case FLOAT: return literal("float");
    case NUMBER: return literal("number");
    case STRING: return literal("string");
    case MESSAGE: {
        BCLexer::Token message = next();
        // A message of nothing but blanks has no value, and value() then throws, which process
        // reports as an invalid line.
        return labelled("message", at, collection_.add(prefix_, message.value.value()));
    }
    case IDENTIFIER: return named(name(), at);
    case u'*': next(); return reference(name(), at);
    case u'(': {
        next();
        Node inner = expression();
        // Parentheses leave no element of their own; the shape of the tree keeps the grouping.
        expect(u')');
        return inner;
    }
    default: refuse();
    }
}

// "*label" as a value, or "*script:label".
BCParser::Node BCParser::reference(std::string label, int at) {
    // For "*s:l" the label is first "s"; the exchange makes that the script and "l" the label,
    // giving "s:l". A plain "*l" gets this script's prefix, which matches the id of a label set
    // here.
    std::string of = accept(NAMESPACE) ? std::exchange(label, name()) : prefix_;
    return element("id", at, of + ":" + label);
}

// A variable or a call.
BCParser::Node BCParser::named(std::string id, int at) {
    // With a namespace it must be a call, since "(" is demanded below; only a plain name can be a
    // variable.
    if (accept(NAMESPACE))
        id += ":" + name();
    else if (!isNext(u'('))
        return element("var", at, id);
    Node call = labelled("call", at, id);
    expect(u'(');
    // A call without arguments gets no value_list at all, not an empty one.
    if (accept(u')')) return call;
    Node values = element("value_list", at);
    do values->add(expression());
    while (accept(u','));
    expect(u')');
    call->add(std::move(values));
    return call;
}

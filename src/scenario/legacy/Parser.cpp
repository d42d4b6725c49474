/*
 * Turns the words of a Lexer into a tree of XmlNode by recursive descent. process() sets up the
 * state, program() goes through the text item by item, and statement(), expression() and operand()
 * call one another for what lies within. They take their words from the shared lexer_ and leave
 * the next one standing, by which the caller decides how to go on. A mistake is thrown from any
 * depth and caught in process(), which then drops the tree and the messages.
 */
#include "scenario/legacy/Parser.h"
#include "scenario/legacy/Lexer.h"

namespace Script {

using base::XmlNode;

// Counts the nesting while it lives on the stack, so deep input ends in a syntax error before it
// uses up the stack. statement(), expression() and operand() each hold one: a lone number takes
// three levels and each pair of brackets round it two more, so 498 pairs give 999 and pass, while
// 499 give 1001 and fail.
struct Parser::Level {
    explicit Level(Parser& parser) : parser(parser) {
        // When this throws, the destructor doesn't run and levels_ stays one too high; process()
        // sets it back to 0 for the next text.
        if (++parser.levels_ > MostLevels) parser.syntaxError();
    }
    ~Level() { --parser.levels_; }
    Parser& parser;
};

bool Parser::process(const std::string& prefix, const std::string& text, std::shared_ptr<Messages> messages) {
    if (prefix.empty()) return false;
    prefix_ = prefix;
    msges_ = messages ? std::move(messages) : std::make_shared<Messages>();
    xmlDocument_ = std::make_shared<XmlNode>("root");
    file_ = &xmlDocument_->add(prefix);
    line_ = 1;
    levels_ = 0;
    Lexer lexer(text);
    // Points at a local, so whatever uses lexer_ may only run within this call.
    lexer_ = &lexer;
    try {
        program();
        return true;
    } catch (const Failure& failure) {
        // Failure isn't a std::exception, so mistakes in the script keep their own words; anything
        // else, a text that breaks off included, is reported with the line alone.
        errorMessage_ = failure.message;
    } catch (const std::exception&) {
        errorMessage_ = "invalid error: line = " + std::to_string(line_);
    }
    xmlDocument_ = nullptr;
    msges_ = nullptr;
    return false;
}

void Parser::syntaxError() const {
    if (lexer_->word().code == Lexer::BROKEN_OFF) throw std::runtime_error("the text breaks off");
    throw Failure{"syntax error line:" + std::to_string(line_)};
}

// --- elements

Parser::Element Parser::getElement(const char* name, const std::string& text) const {
    auto element = std::make_unique<XmlNode>(name);
    element->setAttribute("line", std::to_string(line_));
    element->setAttribute("prefix", prefix_);
    if (!text.empty()) element->add(XmlNode::ofText(text));
    return element;
}

Parser::Element Parser::createNode(const char* name, Element left, Element right) const {
    Element element = getElement(name);
    if (left) element->add(std::move(left));
    if (right) element->add(std::move(right));
    return element;
}

// Labels are compared without the script's prefix, so two scripts read by one parser can't both
// have the same label.
void Parser::checkLabel(const std::string& label) {
    if (!labels_.insert(label).second)
        throw Failure{"error: ラベル名が多重定義されている:*" + label + " line = " + std::to_string(line_)};
}

void Parser::checkFunction(const XmlNode& function, const std::string& name) {
    std::set<std::string> names;
    // The first child has to be the parameter list, so functionDefinition() adds it before the
    // body and calls this afterwards.
    for (const auto& parameter : function.firstChild()->children())
        if (!names.insert(parameter->text()).second)
            throw Failure{"error: 引数名が多重定義されている:" + parameter->text() +
                          " line = " + std::to_string(line_)};
    // The key holds the number of parameters: f with two of them in script s gives "12s:f", so a
    // name may come back with another number of them. Repeated names have thrown by now, so the
    // set's size is that number.
    if (!functions_.insert("1" + std::to_string(names.size()) + function.attribute("id", "")).second)
        throw Failure{"error: 関数が多重定義されている:" + name + " line = " + std::to_string(line_)};
}

// --- the text from above

void Parser::program() {
    do {
        if (lexer_->word().code == Lexer::FUNCTION_START) {
            functionDefinition();
        } else {
            if (Element node = statement()) file_->add(std::move(node));
            lineEnd();
        }
        // line_ moves only here, between top-level items, so all elements and errors within one
        // function carry the same line.
        line_ = lexer_->at(lexer_->position() - 1).line;
    } while (lexer_->word().code != Lexer::END_OF_INPUT);
}

void Parser::lineEnd() {
    if (lexer_->word().code != '\n') syntaxError();
    lexer_->take();
}

std::string Parser::name() {
    if (lexer_->word().code != Lexer::IDENTIFIER) syntaxError();
    return lexer_->take().value;
}

void Parser::functionDefinition() {
    lexer_->take();
    const std::string id = name();
    Element function = getElement("function"), parameters = getElement("identifire_list"), body = getElement("block");
    function->setAttribute("id", prefix_ + ":" + id);
    if (lexer_->take().code != '(') syntaxError();
    while (lexer_->word().code != ')') {
        parameters->add(getElement("id", name()));
        if (lexer_->word().code == ')') break;
        if (lexer_->take().code != ',' || lexer_->word().code != Lexer::IDENTIFIER) syntaxError();
    }
    lexer_->take();
    lineEnd();
    // A text that ends too early can't keep this going: statement() finds no operand in
    // END_OF_INPUT and throws. It does the same at another FUNCTION_START, so functions don't
    // nest.
    while (lexer_->word().code != Lexer::FUNCTION_END) {
        if (Element node = statement()) body->add(std::move(node));
        lineEnd();
    }
    lexer_->take();
    function->add(std::move(parameters));
    function->add(std::move(body));
    checkFunction(*function, id);
    file_->add(std::move(function));
}

Parser::Element Parser::statement() {
    const Level level(*this);
    const int code = lexer_->word().code, next = lexer_->word(1).code;
    const auto begins = [&](int word) {
        if (code != word) return false;
        lexer_->take();
        return true;
    };
    if (code == '\n') return nullptr;
    if (begins(Lexer::IF)) {
        Element condition = expression(0, true);
        // The statement has to stand on the same line: at a line end statement() gives null and
        // the "if" holds its condition alone. An else is a statement of its own, not tied to its
        // if here.
        return createNode("if", std::move(condition), statement());
    }
    if (begins(Lexer::ELSE)) return createNode("else", statement());
    if (begins(Lexer::GOTO)) return createNode("goto", expression(0, false));
    if (begins(Lexer::GOSUB)) return createNode("gosub", expression(0, false));
    if (begins(Lexer::RETURN))
        return createNode("return", lexer_->word().code == '\n' ? nullptr : expression(0, false));
    if (begins(Lexer::EXITSUB)) return getElement("exitsub");
    if (begins(Lexer::IMPORT)) {
        Element element = getElement("import");
        element->setAttribute("id", name());
        return element;
    }
    if (code == '*' && next == Lexer::IDENTIFIER && lexer_->word(2).code == '\n') {
        lexer_->take();
        const std::string label = name();
        checkLabel(label);
        Element element = getElement("label");
        element->setAttribute("id", prefix_ + ":" + label);
        return element;
    }
    if (code == Lexer::IDENTIFIER && next == '=') {
        const std::string variable = name();
        lexer_->take();
        Element element = getElement("assign");
        element->setAttribute("id", variable);
        element->add(expression(0, false));
        return element;
    }
    return expression(0, false);
}

// --- expressions

namespace {
struct Operator {
    int code, precedence;
    const char* element;
};
constexpr Operator operators[] = {{Lexer::LOGOR, 1, "logor"},
                                  {Lexer::LOGAND, 2, "logand"},
                                  {Lexer::EQ, 3, "eq"},
                                  {Lexer::NE, 3, "ne"},
                                  {Lexer::GE, 3, "ge"},
                                  {Lexer::LE, 3, "le"},
                                  {'>', 3, "gl"},
                                  {'<', 3, "ll"},
                                  {'+', 4, "add"},
                                  {'-', 4, "sub"},
                                  {'*', 5, "mul"},
                                  {'/', 5, "div"},
                                  {'%', 5, "mod"}};
}

// Whether what follows the condition of an "if" begins its statement: a label, or a minus whose operand is multiplied.
bool Parser::endsCondition(int code) const {
    if (code == '*' && lexer_->word(1).code == Lexer::IDENTIFIER)
        return lexer_->word(2).code == '\n' || lexer_->word(2).code == Lexer::NAMESPACE;
    if (code != '-') return false;
    // In "if a -b * c" the word behind b is a star, so the condition is a and the statement is -b
    // * c. In "if a - b == c" it is EQ, so the minus subtracts.
    const int next = lexer_->at(behindOperand(lexer_->position() + 1)).code;
    return next == '*' || next == '/' || next == '%';
}

// Looks ahead for the index behind one operand without taking or checking words: minus signs, a
// star, then brackets or a name with its NAMESPACE part and call brackets. For -f(x, (y)) that is
// the index after the last bracket.
size_t Parser::behindOperand(size_t at) const {
    while (lexer_->at(at).code == '-') ++at;
    if (lexer_->at(at).code == '*') ++at;
    const auto behindBrackets = [&](size_t from) {
        int depth = 0;
        do {
            const int code = lexer_->at(from).code;
            if (code == Lexer::END_OF_INPUT || code == Lexer::BROKEN_OFF) return from;
            depth += (code == '(') - (code == ')');
            ++from;
        } while (depth > 0);
        return from;
    };
    if (lexer_->at(at).code == '(') return behindBrackets(at);
    ++at;
    if (lexer_->at(at).code == Lexer::NAMESPACE) at += 2;
    return lexer_->at(at).code == '(' ? behindBrackets(at) : at;
}

// Takes only operators that bind tighter than the given precedence. For a - b - c the right side
// is read with 4, so the second minus comes back to this loop and gives (a - b) - c; for a + b * c
// the star has 5 and stays with b.
Parser::Element Parser::expression(int precedence, bool isCondition) {
    const Level level(*this);
    Element left = operand(isCondition);
    for (;;) {
        const int code = lexer_->word().code;
        const Operator* found = nullptr;
        for (const Operator& each : operators)
            if (each.code == code) found = &each;
        if (!found || found->precedence <= precedence || (isCondition && endsCondition(code))) return left;
        lexer_->take();
        Element right = expression(found->precedence, isCondition);
        left = createNode(found->element, std::move(left), std::move(right));
        if (found->precedence != 3) continue;
        for (const Operator& each : operators) // comparisons don't follow one another
            if (each.precedence == 3 && each.code == lexer_->word().code) syntaxError();
    }
}

// A dot joins what stands before it with all that follows.
Parser::Element Parser::operand(bool isCondition) {
    const Level level(*this);
    const Lexer::Word word = lexer_->take();
    Element element;
    switch (word.code) {
    // The minus takes a single operand, so -a * b is (-a) * b.
    case '-': return createNode("neg", operand(isCondition));
    case '(':
        // Within brackets a star or a minus can't end the condition, so the flag is dropped.
        element = expression(0, false);
        if (lexer_->take().code != ')') syntaxError();
        break;
    case Lexer::BOOLEAN: element = getElement("boolean", word.value); break;
    case Lexer::INTEGER: element = getElement("integer", word.value); break;
    case Lexer::FLOAT: element = getElement("float", word.value); break;
    case Lexer::NUMBER: element = getElement("number", word.value); break;
    case Lexer::STRING: element = getElement("string", word.value); break;
    case Lexer::MESSAGE:
        if (word.value.empty()) throw std::runtime_error("a message without text");
        element = getElement("message");
        element->setAttribute("id", msges_->add(prefix_, word.value));
        break;
    case '*': {
        std::string script = prefix_, label = name();
        if (lexer_->word().code == Lexer::NAMESPACE) {
            lexer_->take();
            // name() runs first, then the name read before becomes the script: *b alone means
            // label b of this script, but with a NAMESPACE word and end behind it, it means b:end.
            script = std::exchange(label, name());
        }
        element = getElement("id", script + ":" + label);
        break;
    }
    case Lexer::IDENTIFIER:
        if (lexer_->word().code == Lexer::NAMESPACE) {
            lexer_->take();
            const std::string function = word.value + ":" + name();
            if (lexer_->word().code != '(') syntaxError();
            element = call(function);
        } else {
            element = lexer_->word().code == '(' ? call(word.value) : getElement("var", word.value);
        }
        break;
    default: syntaxError();
    }
    if (lexer_->word().code != '.') return element;
    lexer_->take();
    // Starts again from 0, whatever operator stands before: a * b.c + d becomes a * (b.(c + d)).
    return createNode("join", std::move(element), expression(0, isCondition));
}

Parser::Element Parser::call(std::string function) {
    Element element = getElement("call");
    element->setAttribute("id", std::move(function));
    lexer_->take();
    if (lexer_->word().code != ')') {
        Element list = getElement("value_list");
        list->add(expression(0, false));
        while (lexer_->word().code == ',') {
            lexer_->take();
            list->add(expression(0, false));
        }
        element->add(std::move(list));
    }
    if (lexer_->take().code != ')') syntaxError();
    return element;
}

}

/*
 * Loads a script as a syntax tree with its messages and runs it statement by statement in a
 * coroutine, so that calls and messages can take many frames. A script is loaded first and then
 * played; playing walks the current block, evaluates each statement and moves on to its sibling.
 * Subroutines and script functions push a state onto the stack and run a nested walk of the same
 * kind. Expressions leave their value in evalResult_, which the next evaluation overwrites, so
 * callers copy it at once. Errors set isError_ instead of throwing, and callers have to check it
 * after an evaluation.
 */
#include "scenario/legacy/Interpreter.h"
#include "app/Configs.h"
#include "base/Codec.h"
#include "base/Deployment.h"
#include "base/Json.h"
#include "base/Text.h"
#include "core/ServiceLocator.h"
#include "engine/Scheduler.h"
#include "engine/Stream.h"
#include "platform/Cipher.h"
#include "scenario/legacy/Parser.h"
#include "ui/covers/Fader.h"

namespace Script {

using base::XmlNode;
using engine::Routine;

// Gives null for a missing child as well as for a null parent, so calls can be chained.
// evalStatement and evalExpr accept that null and do nothing.
static Node childOf(const Node& node, size_t index) {
    return node && index < node->children().size() ? Node(node, node->children()[index].get()) : nullptr;
}
static std::string idOf(const Node& node) { return node->attribute("id", ""); }

Interpreter::Interpreter(std::shared_ptr<Environment> globalEnvironment)
    : globalEnvironment_(std::move(globalEnvironment)) {}

// --- reading

std::string Interpreter::packed(const std::string& text) {
    // Base64 first, then the cipher; unpacked() undoes the two in reverse order with the same key.
    return BlowFish(base::Deployment::get().scriptKey).Encrypt_CTR(base::toBase64(base::bytesOf(text)));
}

std::string Interpreter::unpacked(const std::string& file) {
    // Plain XML starts with '<' and plain JSON with '{', so both pass through undecoded.
    if (file.starts_with('<') || file.starts_with('{')) return file;
    const base::Bytes text = base::fromBase64(BlowFish(base::Deployment::get().scriptKey).Decrypt_CTR(file));
    return {text.begin(), text.end()};
}

// Its lines come to those that are there. Nothing: that has been told.
engine::RoutineOf<std::shared_ptr<XmlNode>> Interpreter::read(std::string prefix) {
    if (!loadFile_g || !loadLocalFile_g) {
        error("file loader ivalid: ");
        co_return nullptr;
    }
    // A local target reads the script's source and lets the parser fill messages_; otherwise the
    // tree and the lines come ready-made as two files.
    if (Configs::ScriptLoadTarget() == Configs::LoadTarget::Local) {
        const std::optional<std::string> text = co_await loadLocalFile_g(prefix);
        Parser parser;
        if (!text) {
            error("file load faild: " + prefix);
        } else if (parser.process(prefix, *text + "\n", messages_)) {
            co_return parser.XmlDoc();
        } else {
            error(parser.ErrorMessage());
        }
        co_return nullptr;
    }
    const std::optional<std::string> script = co_await loadFile_g(prefix, prefix);
    const std::optional<std::string> lines = co_await loadFile_g(prefix, prefix + MESSAGE_FILE_SUFFIX_NAME);
    if (!script || !lines) {
        error("file load faild: " + prefix);
        co_return nullptr;
    }
    try {
        // Bound before the script is parsed, so the lines stay in messages_ even if the XML then
        // turns out to be malformed.
        messages_->bind(base::readJson(unpacked(*lines)));
        co_return std::shared_ptr<XmlNode>(base::parseXml(unpacked(*script)));
    } catch (const std::exception& fault) {
        error("file parse faild: " + prefix + " : " + fault.what());
    }
    co_return nullptr;
}

Routine Interpreter::load(std::string prefix) {
    // Also stops a script that is still running, and its end callback is not called.
    unload();
    mainPrefix_ = prefix;
    const std::shared_ptr<XmlNode> tree = co_await read(prefix);
    if (!tree) co_return;
    // Set even for an empty tree, which lets play() succeed: there is no state to walk, so the
    // callback comes right away.
    syntaxTree_ = tree;
    if (!tree->firstChild()) co_return; // nothing to do, and over at once
    const Node file(tree, tree->firstChild());
    const auto scope = std::make_shared<Environment>(globalEnvironment_);
    scope->Message(messages_);
    // Has to exist before collect(), which puts the labels into the scope of the current state.
    stateStack_ = std::make_unique<StateStack>(childOf(file, 0), scope);
    collect(file);
    importCollection_.insert(prefix);
}

Routine Interpreter::import(std::string prefix) {
    if (importCollection_.contains(prefix)) co_return;
    const std::shared_ptr<XmlNode> tree = co_await read(prefix);
    // The tree is checked after the wait because an unload may have happened while the file was
    // being read.
    if (!tree || !tree->firstChild() || !syntaxTree_) co_return;
    // The file node moves into the main tree and lives as long as it does. Its statements don't
    // run on import; a goto, gosub or call has to lead to them.
    const Node file(syntaxTree_, &syntaxTree_->add(tree->take(*tree->firstChild())));
    collect(file);
    importCollection_.insert(prefix);
}

// The labels and functions of a file. They belong to the whole run.
bool Interpreter::collect(const Node& file) {
    // Walks the tree with a stack of its own instead of recursion. Functions are set aside until
    // the walk is over, so a duplicate label ends it before any function of this file is
    // registered.
    std::vector<Node> functions, open{file};
    while (!open.empty()) {
        const Node node = open.back();
        open.pop_back();
        const std::string id = idOf(node);
        if (node->name() == "function") functions.push_back(node);
        if (node->name() == "label" && !id.empty() && !CurrentState()->Env->Label().emplace(id, node).second) {
            error("label is exist:" + id);
            return false;
        }
        // Pushed from last to first, so that they are popped in the order of the document.
        for (size_t i = node->children().size(); i-- > 0;)
            if (!node->children()[i]->isText()) open.push_back(childOf(node, i));
    }
    for (const Node& function : functions)
        if (!innerFunctionNodes_.emplace(idOf(function), function).second) {
            error("function is exist:" + idOf(function));
            return false;
        }
    return true;
}

void Interpreter::unload() {
    // Comes first: the running routine must not go on over a tree and a stack that are about to be
    // released.
    stop();
    stateStack_ = nullptr;
    syntaxTree_ = nullptr;
    importCollection_.clear();
    innerFunctionNodes_.clear();
    // Keyed by node address. Entries left from the old tree could match nodes of a new one that
    // reuse the same memory.
    waits_.clear();
    messages_->clear();
    evalResult_ = {};
    isError_ = false;
    errorMessage_.clear();
    mainPrefix_.clear();
}

// Records the failure without interrupting the caller; dispatch() ends the run once the statement
// returns. The position is that of the current state's statement, and a later error replaces the
// text of an earlier one.
void Interpreter::error(const std::string& message) {
    errorMessage_ = "error: " + message;
    const State* state = CurrentState();
    if (state && state->Pc)
        errorMessage_ +=
            " file = " + state->Pc->attribute("prefix", "") + " line = " + state->Pc->attribute("line", "");
    isError_ = true;
    if (debugError_g) debugError_g(errorMessage_);
    if (Configs::IsDebugMode()) ServiceLocator<::Fx::Fader>::Instance()->play(0, 0, false); // or nobody sees why
}

// --- running

bool Interpreter::play(std::function<void()> callback) {
    if (!syntaxTree_) return false;
    endCallback_ = std::move(callback);
    const engine::Run run = engine::Scheduler::start(nullptr, process());
    if (run.isRunning()) taskHandle_ = run; // else it's over, and the callback may have begun another one
    return true;
}

void Interpreter::stop() {
    // Cleared so that a script that is stopped from outside doesn't report its end.
    endCallback_ = nullptr;
    std::exchange(taskHandle_, {}).stop();
}

Routine Interpreter::process() {
    try {
        co_await dispatch();
    } catch (const std::exception& fault) {
        error(fault.what());
    }
    // Reached after a normal end and after an error alike. The member is emptied before the call,
    // so the callback can start another play() with a callback of its own.
    if (const auto callback = std::exchange(endCallback_, nullptr)) callback();
}

// Runs the current block until it ends, is left, or an error occurs. A goto only sets Pc, and the
// step at the end of the loop then moves to the statement behind the label.
Routine Interpreter::dispatch() {
    int count = 0;
    while (CurrentState() && CurrentState()->Pc) {
        const int depth = CurrentState()->Depth;
        co_await evalStatement(CurrentState()->Pc);
        // A gosub at depth 0 runs its target in a nested dispatch at depth 1. When exitsub pops
        // that state, the nested loop sees 0 < 1 and returns without stepping; the outer loop sees
        // 0 < 0 fail and steps past the gosub. Without this test the caller's block would be
        // advanced twice.
        if (!CurrentState() || CurrentState()->Depth < depth) co_return; // this block has been left
        // Gives the engine a frame now and then, so a script that loops without waiting can't
        // freeze it. Nested blocks count for themselves.
        if (++count > ONE_FRAME_PROCESSING_LIMIT) {
            count = 0;
            co_await engine::nextFrame();
        }
        if (isError_ || !CurrentState()->next()) co_return;
    }
}

bool Interpreter::pushState(Node pc) {
    if (CurrentState()->Depth >= MostCalls) {
        error("too many calls");
        return false;
    }
    // The new state shares its caller's scope, so a subroutine or function has no variables of its
    // own. A null Pc is allowed and makes an empty block.
    stateStack_->push(std::move(pc), CurrentState()->Env);
    return true;
}

// --- statements

Routine Interpreter::evalStatement(Node node) {
    if (!node) co_return;
    const std::string& name = node->name();
    if (name == "assign") {
        co_await evalExpr(childOf(node, 0), true);
        if (isError_) co_return;
        // A call that gives nothing ends up here as an absent value, and so is reported instead of
        // clearing the variable.
        evalResult_.isAbsent() ? error("null can not be assigned!!")
                               : CurrentState()->Env->setVariable(idOf(node), evalResult_);
    } else if (name == "if") {
        co_await evalIf(node);
    } else if (name == "else") {
        if (!CurrentState()->CompareFlag) co_await evalStatement(childOf(node, 0));
    } else if (name == "goto") {
        co_await evalExpr(childOf(node, 0), true);
        const Node* label = evalResult_.as<Node>();
        // A value that is no label sets Pc to null, which ends the block.
        if (!isError_) CurrentState()->Pc = label ? *label : nullptr;
    } else if (name == "gosub") {
        co_await evalGosub(node);
    } else if (name == "exitsub") {
        // In the outermost block this changes nothing, because the stack keeps its first state and
        // the run simply goes on.
        stateStack_->pop();
    } else if (name == "return") {
        co_await evalExpr(childOf(node, 0), true);
        // The value stays in evalResult_, where the calling expression picks it up.
        if (!isError_) stateStack_->pop();
    } else if (name == "import") {
        co_await import(idOf(node));
    } else if (name == "label" || name == "function") {
        // Reached by running into it from above: the body of a function isn't executed where it is
        // defined, and passing one costs a frame.
        co_await engine::nextFrame();
    } else {
        co_await evalExpr(node, false);
    }
}

// A condition that is no truth value leads nowhere, and the next "else" remembers the one before.
Routine Interpreter::evalIf(Node node) {
    if (node->children().size() < 2) co_return;
    co_await evalExpr(childOf(node, 0), true);
    const bool* isTrue = evalResult_.as<bool>();
    if (isError_ || !isTrue) co_return;
    // isTrue points into evalResult_, so it is used up before the body runs and overwrites that
    // value.
    CurrentState()->CompareFlag = *isTrue;
    if (*isTrue) co_await evalStatement(childOf(node, 1));
}

Routine Interpreter::evalGosub(Node node) {
    co_await evalExpr(childOf(node, 0), true);
    if (isError_) co_return;
    const Node* label = evalResult_.as<Node>();
    // Nothing is popped here; that is left to exitsub or return. A subroutine that runs to its end
    // without either leaves its finished state on top, and the outer loop, finding no next
    // statement there, ends too.
    if (pushState(label ? *label : nullptr)) co_await dispatch();
}

// --- calls

Node Interpreter::findFunction(const Node& call, const std::string& name) const {
    // The plain name is tried before the one of the caller's own file: a call of "f" in file "a"
    // looks for "f", then for "a:f".
    for (const std::string& id : {name, call->attribute("prefix", "") + ":" + name})
        if (const auto found = innerFunctionNodes_.find(id); found != innerFunctionNodes_.end()) return found->second;
    return nullptr;
}

Routine Interpreter::evalFunctionCall(Node node, bool needsValue) {
    Functions::Arguments arguments;
    const Node list = childOf(node, 0);
    for (size_t i = 0; list && i < list->children().size(); ++i) {
        co_await evalExpr(childOf(list, i), true);
        if (isError_) co_return;
        arguments.push_back(evalResult_);
    }
    const std::string name = idOf(node);
    const size_t count = arguments.size();
    const Functions::Proxy* proxy = nullptr;
    // The key that fits the use is tried first, then its opposite. For foo with two arguments
    // whose value is needed, that is "12foo" and then "02foo". Bound functions come before those
    // written in the script.
    for (bool gives : {needsValue, !needsValue})
        if (!proxy) proxy = CurrentState()->Env->getFuncsiton(Functions::createKey(name, gives, count));
    if (proxy && proxy->wait) {
        // A copy in this routine's frame keeps the function alive over the whole wait, even if its
        // entry is removed from the table meanwhile.
        const auto wait = proxy->wait;
        const Value answer = co_await wait(std::move(arguments));
        if (!isError_ && !answer.isAbsent()) evalResult_ = answer;
    } else if (proxy) {
        const auto call = proxy->call; // it may take itself out of the table
        evalResult_ = call(arguments);
    } else if (const Node function = findFunction(node, name)) {
        co_await evalInnerFunctionCall(function, std::move(arguments));
    } else {
        std::string text = "function not found: " + std::string(needsValue ? "Result " : "void ") + name + "(";
        for (size_t i = 1; i <= count; ++i) text += " " + std::to_string(i);
        error(text + " )");
    }
}

// Its parameters are variables of whoever calls it.
Routine Interpreter::evalInnerFunctionCall(Node function, Functions::Arguments arguments) {
    const Node parameters = childOf(function, 0), body = childOf(function, 1);
    if (!body || !pushState(childOf(body, 0))) co_return;
    const int depth = CurrentState()->Depth;
    // Checked after the push, so the error gives the position of the function's first statement
    // rather than that of the call.
    if (arguments.size() != parameters->children().size()) {
        error("error: different number of arguments call(" + std::to_string(arguments.size()) + ") def( " +
              std::to_string(parameters->children().size()) + " )");
        co_return;
    }
    // The arguments were all evaluated before the first one is stored, so f(b, a) with parameters
    // a and b swaps them correctly. The parameters keep their values after the call, and a nested
    // call of the same function overwrites them.
    for (size_t i = 0; i < arguments.size(); ++i)
        CurrentState()->Env->setVariable(childOf(parameters, i)->text(), arguments[i]);
    co_await dispatch();
    // A body that ran to its end still has its state on the stack. After return or exitsub the
    // depth is already lower, and a second pop would remove the caller's state.
    if (CurrentState() && CurrentState()->Depth == depth) stateStack_->pop();
}

Routine Interpreter::evalMessage(Node node) {
    const std::optional<std::string> text = CurrentState()->Env->getMessages(idOf(node));
    if (!text) {
        error("message not found:" + idOf(node) + "()");
        co_return;
    }
    evalResult_ = *text;
    if (messageRenderer_) co_await messageRenderer_(*text);
    // Set again because whatever ran while the text was shown may have left another result.
    evalResult_ = *text;
}

// --- expressions

static bool isOperator(const std::string& name) {
    // A new operator needs a case in combine() as well: a name it doesn't know falls through to
    // compare(), which treats the unknown as "less than".
    static const std::set<std::string> names{"logand", "logor", "eq",  "ne",  "ge",  "le",   "gl", "ll",
                                             "add",    "sub",   "mul", "div", "mod", "join", "neg"};
    return names.contains(name);
}

// Most expressions don't, and are computed without a routine for each part.
bool Interpreter::canWait(const XmlNode& node) {
    if (node.name() == "call" || node.name() == "message") return true;
    if (!isOperator(node.name())) return false;
    const auto known = waits_.find(&node);
    if (known != waits_.end()) return known->second;
    bool waits = false;
    // No early exit, so that the answer for each operand is stored along the way.
    for (const auto& child : node.children()) waits |= canWait(*child);
    return waits_[&node] = waits;
}

Routine Interpreter::evalExpr(Node node, bool needsValue) {
    if (!node) co_return;
    if (!canWait(*node)) {
        compute(node);
        co_return;
    }
    if (node->name() == "call") {
        co_await evalFunctionCall(node, needsValue);
        co_return;
    }
    if (node->name() == "message") {
        co_await evalMessage(node);
        co_return;
    }
    Value operands[2];
    const size_t count = node->name() == "neg" ? 1 : 2;
    if (node->children().size() < count) {
        evalResult_ = {};
        co_return;
    }
    // Both operands are evaluated even for logand and logor, so a call on the right side happens
    // whatever the left side gives.
    for (size_t i = 0; i < count; ++i) {
        co_await evalExpr(childOf(node, i), true);
        if (isError_) co_return;
        operands[i] = evalResult_;
    }
    evalResult_ = combine(node->name(), operands[0], operands[1]);
}

// The counterpart of evalExpr for trees without calls or messages. The two have to treat operand
// counts and errors alike.
void Interpreter::compute(const Node& node) {
    if (!isOperator(node->name())) return computeLeaf(node);
    const size_t count = node->name() == "neg" ? 1 : 2;
    evalResult_ = {};
    if (node->children().size() < count) return;
    Value operands[2];
    for (size_t i = 0; i < count; ++i) {
        compute(childOf(node, i));
        if (isError_) return;
        operands[i] = evalResult_;
    }
    evalResult_ = combine(node->name(), operands[0], operands[1]);
}

void Interpreter::computeLeaf(const Node& node) {
    const std::string &name = node->name(), text = node->text();
    const Value written = text;
    if (name == "number") {
        evalResult_ = Cast::auto_cast<double>(written);
    } else if (name == "float") {
        evalResult_ = Cast::auto_cast<float>(written);
    } else if (name == "integer") {
        evalResult_ = Cast::auto_cast<int32_t>(written);
    } else if (name == "boolean") {
        evalResult_ = Cast::auto_cast<bool>(written);
    } else if (name == "string" || name == "identifire") {
        evalResult_ = written;
    } else if (name == "var") {
        evalResult_ = CurrentState()->Env->getVariable(text);
        if (evalResult_.isAbsent()) error("variable not found: " + text);
    } else if (name == "id") {
        const Node label = CurrentState()->Env->getLabel(text);
        evalResult_ = label ? Value(label) : Value();
        if (!label) error("label not found: " + text);
    }
}

// Texts are equal by their characters, but greater by their length.
static bool compare(const std::string& operation, const Value& left, const Value& right) {
    const bool isEquality = operation == "eq" || operation == "ne";
    double a = 0, b = 0;
    // One text is enough to make it a comparison of texts. "abc" ge "ab" becomes 3 >= 2, measured
    // in UTF-16 units, so a character outside the basic plane counts as two.
    if (left.as<std::string>() || right.as<std::string>()) {
        const std::string x = Cast::auto_cast<std::string>(left), y = Cast::auto_cast<std::string>(right);
        if (isEquality) return (x == y) == (operation == "eq");
        a = double(base::toUtf16(x).size());
        b = double(base::toUtf16(y).size());
    } else if (operation == "gl" || operation == "ll") {
        a = Cast::numeric_cast<double>(left);
        b = Cast::numeric_cast<double>(right);
    } else {
        a = Cast::auto_cast<double>(left);
        b = Cast::auto_cast<double>(right);
    }
    // The tolerance applies to eq and ne alone. If b exceeds a by less than EPSILON, eq holds
    // while ge doesn't.
    if (isEquality) return (std::abs(a - b) <= Interpreter::EPSILON) == (operation == "eq");
    return operation == "ge" ? a >= b : operation == "le" ? a <= b : operation == "gl" ? a > b : a < b;
}

Value Interpreter::combine(const std::string& operation, const Value& left, const Value& right) const {
    using Type = Calc::OperationType;
    static constexpr std::pair<const char*, Type> sums[] = {{"add", Type::Add}, {"sub", Type::Sub}, {"mul", Type::Mul},
                                                            {"div", Type::Div}, {"mod", Type::Mod}, {"neg", Type::Neg}};
    // Negation has one operand, which is passed twice because the calculation takes two.
    for (const auto& [name, type] : sums)
        if (operation == name) return Calc::operation(type, left, type == Type::Neg ? left : right);
    if (operation == "logand") return Cast::auto_cast<bool>(left) && Cast::auto_cast<bool>(right);
    if (operation == "logor") return Cast::auto_cast<bool>(left) || Cast::auto_cast<bool>(right);
    if (operation == "join") return Cast::auto_cast<std::string>(left) + Cast::auto_cast<std::string>(right);
    return compare(operation, left, right);
}

}

/*
 * Turns the syntax tree of one body into instructions for a stack machine, appended to the list
 * that the parent converter shares among its scopes. A body is walked twice: first the assigned
 * names get their places, then the elements are written, operands before the instruction that uses
 * them. Jumps whose target is still ahead are aimed later, through the index that adding an
 * instruction returns. A function is compiled by a scope of its own during the outer one's walk,
 * and gotos are resolved when a scope's code is complete.
 */
#include "script/compiler/Scope.h"
#include "base/Convert.h"
#include <bit>

namespace Fennic {

using Node = base::XmlNode;

// The body must not be null. bGlobal_ is declared before scopeName_ and so is set first: it has to
// test the name before that is moved away.
BCConverterXMLTree::Scope::Scope(BCConverterXMLTree& parent, const Node* body, Index parameters, std::string name)
    : parent_(parent),
      curNode_(body->firstChild()),
      bGlobal_(name.empty()),
      scopeName_(bGlobal_ ? "___GLOBAL___" : std::move(name)),
      argValList_(std::move(parameters)) {}

std::optional<std::string> BCConverterXMLTree::Scope::ownPart(std::string_view id) {
    // Exactly one colon is accepted: "script:12" gives "12", while "12" and "a:b:c" give nothing.
    size_t colon = id.find(':');
    if (colon == id.npos || id.find(':', colon + 1) != id.npos) return std::nullopt;
    return std::string(id.substr(colon + 1));
}

void BCConverterXMLTree::Scope::entry() {
    // Has to run before the walk: the number of locals decides how many cells are pushed below,
    // and functions met on the way must find globals that are assigned further down.
    collectAllValues(curNode_);
    auto locals = static_cast<int64_t>(localValList_.size());
    if (!bGlobal_) {
        // With two locals a function starts with Push 2 and two cells of 0, and ends with Pop 3.
        // Places of locals begin at 1 because their count takes the one before them.
        add(Command::Push, locals);
        for (int64_t i = 0; i < locals; ++i) add(Command::Push);
    }
    if (curNode_) analyzeAll(curNode_);
    if (!bGlobal_) {
        int32_t end = add(Command::Pop, locals + 1);
        // Returns land on the Pop, not behind it, so that the frame is cleared before Ret on this
        // way out too.
        for (int32_t jump : returnJumpBccList_) aim(jump, end);
    }
    add(bGlobal_ ? Command::Exit : Command::Ret);
    link();
}

// A name that is assigned anywhere in the body is a variable of it.
void BCConverterXMLTree::Scope::collectAllValues(const Node* first) {
    for (const Node* node = first; node; node = node->next()) {
        const std::string& kind = node->name();
        // Functions are not entered, as their own scope gathers their names. A name that is also a
        // global still gets a local cell here, although convAssign and convVar look among the
        // globals first.
        if (kind == "assign" && node->attribute("id")) {
            std::string name = idOf(*node);
            if (bGlobal_)
                parent_.globalValList_.add(name, static_cast<int32_t>(parent_.globalValList_.size()) + 1);
            else if (!argValList_.contains(name))
                localValList_.add(name, static_cast<int32_t>(localValList_.size()) + 1);
        } else if (kind == "if" || kind == "elif" || kind == "else" || kind == "state_block") {
            collectAllValues(node->firstChild());
        }
    }
}

// --- elements

void BCConverterXMLTree::Scope::analyzeAll(const Node* first, bool isArgumentPushing) {
    for (const Node* node = first; node; node = node->next()) {
        analyze(*node, isArgumentPushing);
        isArgumentPushing = false;
    }
}

// Picks the conversion by the element's name. An operand leaves its value on the stack, where the
// parent's instruction takes it. isArgumentPushing tells messages and calls that their value is
// wanted even if the parent is no operator.
void BCConverterXMLTree::Scope::analyze(const Node& node, bool isArgumentPushing) {
    parent_.updateScriptLine(node);
    const std::string& kind = node.name();
    static const std::unordered_map<std::string_view, Command> operators = {{"join", Command::Cat},
                                                                            {"add", Command::Add},
                                                                            {"sub", Command::Sub},
                                                                            {"mul", Command::Mult},
                                                                            {"div", Command::Div}};
    static const std::unordered_map<std::string_view, Command> comparisons = {{"eq", Command::Eq}, {"ne", Command::Neq},
                                                                              {"ll", Command::LL}, {"le", Command::LE},
                                                                              {"gl", Command::GL}, {"ge", Command::GE}};
    if (auto found = operators.find(kind); found != operators.end()) return convOperate(node, found->second);
    if (auto found = comparisons.find(kind); found != comparisons.end()) {
        analyzeAll(node.firstChild());
        add(found->second);
        return;
    }
    if (kind == "assign") return convAssign(node);
    if (kind == "integer" || kind == "number") return convNumber(node, Command::Push);
    if (kind == "string") {
        add(Command::Push, TypeStrPtr, REF_IMMEDIATE, parent_.addConstString(node.text()));
        return;
    }
    if (kind == "message") return convMessage(node, isArgumentPushing);
    if (kind == "var") return convVar(node, Command::Push);
    if (kind == "boolean") return convBool(node);
    if (kind == "function") return convFunction(node);
    if (kind == "block") return analyzeAll(node.firstChild());
    if (kind == "call") return convCall(node, isArgumentPushing);
    if (kind == "value_list") return convValueList(node);
    if (kind == "if") return convIf(node);
    if (kind == "goto") return convGoto(node);
    if (kind == "jumpto") return convJumpto(node);
    if (kind == "label") return convLabel(node);
    if (kind == "return") return convReturn(node);
    if (kind == "logand" || kind == "logor") return convAndOr(node, kind == "logand");
    if (kind == "neg") {
        if (!node.firstChild()) refuse("Scope.convNeg", "negタグの子ノードが存在していません。", node);
        // A negation is written as a product: for the operand 5 the stack holds -1 and 5, and Mult
        // leaves -5.
        add(Command::Push, -1);
        analyze(*node.firstChild(), isArgumentPushing);
        add(Command::Mult);
    }
    // All others, such as "import", "mod" and "float", give nothing.
}

// Tells whether a parent takes its children's values. An operator missing from this list would
// have a message below it shown instead of used, and the result of a call popped before it could
// be read.
static bool isOperator(const Node* node) {
    static constexpr std::string_view names[] = {"add", "sub", "mul", "div", "join",   "eq",     "ne",   "ll",
                                                 "le",  "gl",  "ge",  "neg", "assign", "logand", "logor"};
    return node && std::find(std::begin(names), std::end(names), node->name()) != std::end(names);
}

static const Node* childAt(const Node& node, size_t index) {
    return index < node.children().size() ? node.children()[index].get() : nullptr;
}

void BCConverterXMLTree::Scope::convAssign(const Node& node) {
    if (!node.attribute("id")) refuse("Scope.convAssign", "assignタグ内にidが存在していません。", node);
    std::string name = idOf(node);
    // The order of argument, global and local has to match the one in convVar, or a name would be
    // written in one place and read from another. The target is pushed before the value.
    if (auto* argument = argValList_.find(name))
        add(Command::Push, TypeInt, REF_REFER, *argument);
    else if (auto* global = parent_.globalValList_.find(name))
        add(Command::Push, TypeInt, REF_ABS, *global);
    else if (auto* local = localValList_.find(name))
        add(Command::Push, TypeInt, REF_REFER, *local);
    else
        refuse("Scope.convAssign", "assignの左辺がグローバル、ローカル、引数いずれでもないと判定されました。", node);
    if (node.firstChild()) analyzeAll(node.firstChild());
    add(Command::Assign);
}

void BCConverterXMLTree::Scope::convNumber(const Node& node, Command command) {
    if (node.name() == "integer") {
        auto value = base::tryParse<int64_t>(node.text());
        if (!value) refuse("Scope.convInteger", "integerで整数変換に失敗しました。", node);
        add(command, *value);
    } else {
        auto value = base::tryParse<double>(node.text());
        if (!value) refuse("Scope.convNumber", "numberで小数変換に失敗しました。", node);
        // The operand field is a 64-bit integer, so a fraction travels as its bit pattern: 1.5
        // becomes 0x3FF8000000000000, marked by TypeFloat. A plain cast would leave 1.
        add(command, TypeFloat, REF_IMMEDIATE, std::bit_cast<int64_t>(*value));
    }
}

void BCConverterXMLTree::Scope::convBool(const Node& node) {
    std::string text = base::toLower(node.text());
    if (text != "true" && text != "false") refuse("Scope.convInteger", "booleanで整数変換に失敗しました。", node);
    add(Command::Push, text == "true");
}

// On its own a line is shown; as a value it is a text.
void BCConverterXMLTree::Scope::convMessage(const Node& node, bool isArgumentPushing) {
    if (!node.attribute("id")) refuse("Scope.convMessage", "messageタグにid属性がありません。", node);
    std::optional<std::string> id = ownPart(idOf(node));
    if (!id) refuse("Scope.convMessage", "idが<fileName>:<id>の書式になっていません。", node);
    auto number = base::tryParse<int32_t>(*id);
    if (!number) refuse("Scope.convMessage", "idがInt32に変換できません。", node);
    bool isValue = isArgumentPushing || isOperator(node.parent());
    add(isValue ? Command::Push : Command::Message, TypeStrPtr, REF_IMMEDIATE,
        StringPtr::createStringPtr(StringPtr::Message, 0, *number));
}

// What is no variable is a constant that the game gives.
void BCConverterXMLTree::Scope::convVar(const Node& node, Command command) {
    std::string name = node.text();
    if (auto* argument = argValList_.find(name)) {
        add(Command::PushArg, TypeInt, REF_REFER, *argument);
    } else if (auto* global = parent_.globalValList_.find(name)) {
        add(command, TypeInt, REF_ABS, *global);
    } else if (auto* local = localValList_.find(name)) {
        add(command, TypeInt, REF_REFER, *local);
    } else {
        // The number is read back below instead of being reused from here, as the name may have
        // got one at an earlier use.
        parent_.constValList_.add(name, static_cast<int32_t>(parent_.constValList_.size()) + 1);
        add(command, TypeInt, REF_CONST, parent_.constValList_.at(name));
    }
}

void BCConverterXMLTree::Scope::convOperate(const Node& node, Command command) {
    const Node *left = childAt(node, 0), *right = childAt(node, 1);
    if (!left) refuse("Scope.convOperate", "2項演算の左辺が存在しませんでした。", node);
    if (!right) refuse("Scope.convOperate", "2項演算の右辺が存在しませんでした。", node);
    analyze(*left);
    analyze(*right);
    add(command);
}

void BCConverterXMLTree::Scope::convAndOr(const Node& node, bool isAnd) {
    const Node *left = childAt(node, 0), *right = childAt(node, 1);
    if (!left || !right) {
        refuse("Scope.convAndOr",
               isAnd   ? "logand"
               : !left ? "logorタグの左辺ノードが存在していません。"
                       : "logorタグの右辺ノードが存在していません。",
               node);
    }
    Command test = isAnd ? Command::If : Command::Unless; // who decides alone jumps to the second constant
    analyze(*left);
    int32_t first = add(test);
    analyze(*right);
    int32_t second = add(test);
    // If jumps on a false value, Unless on a true one. Should this Push stand at 10, the Jump is
    // at 11 and the other Push at 12, so the code goes on at 13, which is 10 + 3. For "and", 10
    // pushes 1, and a false operand leads to 12, which pushes 0. For "or" the test and both
    // constants are reversed. The result is 1 or 0, not one of the operands.
    int32_t constant = add(Command::Push, isAnd);
    add(Command::Jump, constant + 3);
    int32_t other = add(Command::Push, !isAnd);
    aim(first, other);
    aim(second, other);
}

// --- functions

void BCConverterXMLTree::Scope::convFunction(const Node& node) {
    const Node* body = node.child("block");
    if (!body) refuse("Scope.convFunction", "functionタグの子ノードにblockタグがありませんでした。", node);
    Index parameters;
    // There is a first child, since the block was found. Parameters lie below the frame: of two,
    // the first gets 0 - 2 - 3 = -5 and the second -4. The last one is at -4 for any count, which
    // leaves -3 for the count that convCall pushes after them.
    if (const Node* list = node.firstChild(); list->name() == "identifire_list") {
        auto count = static_cast<int32_t>(list->children().size());
        for (int32_t i = 0; i < count; ++i)
            parameters.set(list->children()[static_cast<size_t>(i)]->text(), i - count - 3);
    }
    int32_t over = add(Command::Jump);
    std::optional<std::string> name = ownPart(idOf(node));
    if (!name) refuse("Scope.convFunction", "function名が<fileName>:<functionName>の書式になっていません。", node);
    if (auto* function = parent_.functionDict_.find(*name)) function->bcc = here();
    Scope(parent_, body, std::move(parameters), *name).entry();
    aim(over, here());
}

void BCConverterXMLTree::Scope::convCall(const Node& node, bool isArgumentPushing) {
    if (!node.attribute("id")) refuse("Scope.convCall", "idに関数名が定義されていません。", node);
    std::string id = idOf(node);
    parent_.functionDict_.add(id, {false, id, 0, 255}); // the game's, or another script's
    add(Command::Push);                                 // the result
    const Node* values = node.firstChild();
    if (values) analyzeAll(values, true);
    int64_t argc = values ? static_cast<int64_t>(values->children().size()) : 0;
    add(Command::Push, argc);
    // here() is the index of the Call that is about to be added; taken after it, the entry would
    // point one instruction too far.
    parent_.functionCallList_[id].push_back(here());
    add(Command::Call);
    const std::string& around = node.parent() ? node.parent()->name() : node.name();
    bool isUsed = isArgumentPushing || isOperator(node.parent()) || around == "jumpto" || around == "return" ||
                  around == "if" || around == "elif";
    // Two arguments with a used result give Pop 5: the arguments, their count and two cells more,
    // in keeping with the offsets in convFunction. The result was pushed first, so it stays. If
    // nobody takes it, Pop 6 removes it as well; otherwise such calls would let the stack grow.
    add(Command::Pop, argc + 3 + !isUsed);
}

void BCConverterXMLTree::Scope::convValueList(const Node& node) {
    // convCall counts these children, so each has to leave one cell. Sums, nested calls and the
    // like go through analyze, with the flag that keeps their value on the stack.
    for (auto& value : node.children()) {
        if (value->name() == "string") {
            add(Command::PushArg, TypeStrPtr, REF_IMMEDIATE, parent_.addConstString(value->text()));
        } else if (value->name() == "integer") {
            auto number = base::tryParse<int32_t>(value->text());
            if (!number) refuse("Scope.convValueList", "value_list内のintergerで整数変換できませんでした。", node);
            add(Command::PushArg, *number);
        } else if (value->name() == "number") {
            auto number = base::tryParse<double>(value->text());
            if (!number) refuse("Scope.convValueList", "value_list内のnumberで小数変換できませんでした。", node);
            add(Command::PushArg, TypeFloat, REF_IMMEDIATE, std::bit_cast<int64_t>(*number));
        } else if (value->name() == "var") {
            convVar(*value, Command::PushArg);
        } else {
            analyze(*value, true);
        }
    }
}

void BCConverterXMLTree::Scope::convReturn(const Node& node) {
    if (bGlobal_) refuse("Scope.convReturn", "グローバル領域にreturnがありました。", node);
    if (node.firstChild())
        analyzeAll(node.firstChild());
    else
        add(Command::Push); // the instruction takes a value in any case
    add(Command::Return);
    returnJumpBccList_.push_back(add(Command::Jump));
}

// --- conditions and jumps

void BCConverterXMLTree::Scope::convIf(const Node& node) {
    auto branch = [&](const Node& of, const char* reporter, const char* noCondition, const char* noBlock) {
        const Node *condition = childAt(of, 0), *block = childAt(of, 1);
        if (!condition) refuse(reporter, noCondition, of);
        analyze(*condition);
        int32_t test = add(Command::If);
        if (!block || block->name() != "state_block") refuse(reporter, noBlock, of);
        if (block->firstChild()) analyzeAll(block->firstChild());
        return test;
    };
    std::vector<int32_t> ends;
    auto endBranch = [&](int32_t test) {
        // This Jump has to come before the Label, so that a finished branch skips the rest while a
        // false condition lands behind it, at the next test.
        ends.push_back(add(Command::Jump));
        aim(test, add(Command::Label));
    };
    endBranch(branch(node, "Scope.convIf", "if文に条件式が存在しません。", "if下にstate_blockが存在しませんでした。"));
    // The third child is an elif or an else. A further elif is the third child of the elif before
    // it, but an else after them is the fourth child of the "if" itself.
    const Node *next = childAt(node, 2), *last = next;
    if (next && next->name() == "elif") {
        for (const Node* elif = next; elif; elif = childAt(*elif, 2)) {
            endBranch(branch(*elif, "Scope.convElif", "elif文に条件式が存在しません。",
                             "elif下にstate_blockが存在しませんでした。"));
        }
        last = childAt(node, 3);
    }
    if (last && last->name() == "else") {
        const Node* block = last->firstChild();
        if (!block || block->name() != "state_block")
            refuse("Scope.convElse", "else下にstate_blockが存在しませんでした。", *last);
        if (block->firstChild()) analyzeAll(block->firstChild());
        ends.push_back(add(Command::Jump));
    } else if (last) {
        refuse("Scope.convIf", "if文の下に不要なノードがあります。:" + last->name(), *next);
    }
    int32_t end = add(Command::Label);
    for (int32_t jump : ends) aim(jump, end);
}

void BCConverterXMLTree::Scope::convGoto(const Node& node) {
    const Node* label = node.firstChild();
    if (!label) refuse("Scope.convGoto", "gotoのlabelが指定されていません。", node);
    if (label->name() != "string") {
        refuse("Scope.convGoto",
               "gotoのlabel指定が文字列になっていません。ラベル名はダブルクォーテーションで括る必要があります。", node);
    }
    // The label may stand further down, so the Jump holds -1 until link aims it. Both lists belong
    // to this scope, hence a goto can't leave its function. The node is kept for the line of an
    // error, so the tree has to outlive the scope.
    gotoList_[scopeName_ + ":" + label->text()].push_back({here(), &node});
    add(Command::Jump, -1);
}

void BCConverterXMLTree::Scope::convJumpto(const Node& node) {
    if (!node.firstChild()) refuse("Scope.convJumpto", "jumptoのlabelが指定されていません。", node);
    analyzeAll(node.firstChild());
    // The label is a value worked out while the script runs, so link can't resolve it. The
    // instruction carries the checksum of the scope's name, the upper half of the key that
    // convLabel stores.
    add(Command::JumpTo, CRC32::compute(scopeName_, 0xFFFFFFFF));
}

void BCConverterXMLTree::Scope::convLabel(const Node& node) {
    if (!node.attribute("id")) refuse("Scope.convLabel", "labelタグにラベル名となるidが指定されていません。", node);
    // Without a colon rfind gives npos, and npos + 1 wraps to 0, so the whole id is the label.
    std::string id = idOf(node), label = id.substr(id.rfind(':') + 1);
    // The label's checksum fills the lower 32 bits and the scope's the upper ones: 0x11111111 and
    // 0x22222222 make 0x2222222211111111. As checksums stand for the names, two different labels
    // that share one in the same scope are refused too.
    uint64_t key = CRC32::compute(label, 0xFFFFFFFF) | uint64_t{CRC32::compute(scopeName_, 0xFFFFFFFF)} << 32;
    if (!labelList_.add(scopeName_ + ":" + label, here()) || !parent_.jumpToByteCodeList_.add(key, here()))
        refuse("Scope.convLabel", "同じ名前のラベルがあります。:" + label, node);
    add(Command::Label);
}

void BCConverterXMLTree::Scope::link() {
    for (auto& [key, jumps] : gotoList_) {
        const int32_t* label = labelList_.find(key);
        if (!label) {
            throw CompileError(
                "Linker error. goto文の飛び先ラベルが見つかりません。大文字小文字の確認、gotoが文字列で指定されてい"
                "るか確認してください。\n FileName : " +
                    parent_.scriptName_ + ", Line : " + base::toText(parent_.getExceptionLine(jumps.front().index)),
                base::tryParse<int>(jumps.front().node->attribute("at", "0")).value_or(0));
        }
        for (const Jump& jump : jumps) aim(jump.index, *label);
    }
}

}

/*
 * Runs a compiled script and its imports as stack machines that share one Common: the cells, the
 * counted texts and objects, the names and the list of linked scripts. importLink() joins the
 * scripts, lays variables and constants at the bottom of the stack and runs the imports' top-level
 * code; after that play() carries the root on. A call to another script or to a slow host function
 * sets Waiting, and isWaiting() drives it until it is over. What is thrown on the way ends in
 * exceptionHandler(), in play() or in callFromOuter().
 */
#include "script/runtime/BCInterpreter.h"
#include "base/Convert.h"
#include "base/Format.h"
#include "script/runtime/BCInterpreterBuilder.h"
#include "script/runtime/Steps.h"

namespace Fennic {

ScriptData::ScriptData() = default;
ScriptData::~ScriptData() = default;

// Each interpreter starts with a Common of its own. One that is linked as an import changes over
// to the root's and drops this one; the root's Common owns the imports, so they only point back to
// it.
BCInterpreter::BCInterpreter() : own_(std::make_shared<Common>()), common_(own_.get()) {}
BCInterpreter::~BCInterpreter() = default;

// --- a step

BCInterpreter::State BCInterpreter::play() {
    if (bExceptionStop_ || !bReadyPlay_) return StateError;
    struct Playing { // also when a host function throws
        bool& flag;
        // Puts back the former value, not false: a host function may come back through
        // callFromOuter() during a step, and isRunning() must still say yes after the inner
        // play().
        bool before = std::exchange(flag, true);
        ~Playing() { flag = before; }
    } playing{isPlaying_};
    try {
        State state = dispatch();
        if (state == StateEnd && callback_) callback_();
        return state;
    } catch (...) {
        exceptionHandler(std::current_exception());
    }
    return StateError;
}

// Gives one step to whatever this script waits for. The flag is cleared first and set again only
// by a part that isn't over, so when one part ends, the next gets its turn in the same call.
bool BCInterpreter::isWaiting() {
    attention_ &= ~Waiting;
    if (activeOuterInterpreter_) {
        State state = activeOuterInterpreter_->play();
        if (state == StateContinue || state == StateSuspend) {
            attention_ |= Waiting;
            return true;
        }
        std::exchange(activeOuterInterpreter_, nullptr)->endOuterCall();
    }
    if (outerRunningFunction_) {
        FunctionUtil::WaitingCall call = std::exchange(outerRunningFunction_, {}); // one that throws is over
        if (call.step()) {
            outerRunningFunction_ = std::move(call);
            attention_ |= Waiting;
            return true;
        }
        // The arguments and the two saved cells are still on top of the stack, so the result cell
        // is found just as right after the call.
        writeReturnValue(&ScrArg::toScrArg(call.result()));
    }
    if (renderMessageEnumerator_) {
        engine::Routine line = std::exchange(renderMessageEnumerator_, {});
        if (line.step()) {
            renderMessageEnumerator_ = std::move(line);
            attention_ |= Waiting;
            return true;
        }
    }
    return false;
}

void BCInterpreter::showMessage(int32_t id) {
    if (common_->messageLocalizer)
        renderMessageEnumerator_ = common_->messageLocalizer->procedureMessage(ScriptName(), id);
    attention_ |= Waiting;
}

// --- cells

void BCInterpreter::growStack() {
    // The size is tested before it doubles, 0 to 128, 128 to 256 and so on, so the last growth may
    // pass MostCells. Resizing may move the cells: use no reference to one after a push.
    if (common_->stacks.size() >= MostCells)
        throw std::runtime_error("The script's functions call each other too deeply.");
    common_->stacks.resize(std::max<size_t>(common_->stacks.size() * 2, 128));
}

void BCInterpreter::pushNewRefString(std::string text) {
    int32_t idx = common_->refStrings.add(std::move(text));
    pushStack(Cell{{StringPtr::createStringPtr(StringPtr::Reference, 0, idx)}, TypeStrPtr});
}

void BCInterpreter::pushStackObj(base::Value object) {
    pushStack(Cell{{common_->objects.add(std::move(object))}, TypeObj});
}

void BCInterpreter::pushArgument(const ScrArg& value) {
    switch (value.ArgType()) {
    case ScrArg::TypeInt: pushStack(value.I64()); break;
    case ScrArg::TypeFloat: {
        Cell c{{}, TypeFloat};
        c.f64 = value.Dbl();
        pushStack(c);
        break;
    }
    case ScrArg::TypeStr: pushNewRefString(value.Str().value_or("")); break;
    case ScrArg::TypeObj: pushStackObj(value.Obj()); break;
    }
}

void BCInterpreter::popStack(int64_t popNum) {
    for (; popNum > 0; --popNum) {
        if (common_->curStackNum == 0) return exception("popStack", "スタックが空です。");
        // Lowering the count alone would leave the cell's text or object counted. writeAnswer()
        // does just that on purpose, to hand the reference on to another cell.
        release(common_->stacks[static_cast<size_t>(--common_->curStackNum)]);
    }
}

void BCInterpreter::cutStack(int num) {
    if (common_->curStackNum > num) popStack(common_->curStackNum - num);
}

// Only for cells with an object or a text, as is releaseOf(): the bits of a number would be read
// as a string pointer. Const and Message texts aren't counted. A missing object is passed over, a
// missing Reference text stops the script.
void BCInterpreter::addRefOf(const Cell& c) {
    int32_t idx = StringPtr::getStringIdx(c.i64);
    if (c.type == TypeObj) {
        if (common_->objects.has(idx)) common_->objects.addRef(idx);
    } else if (StringPtr::getTableType(c.i64) == StringPtr::Reference) {
        if (common_->refStrings.has(idx))
            common_->refStrings.addRef(idx);
        else
            exception("addRefString", "まだ未使用の参照文字列の参照カウント数を増加させようとしました。(idx = " +
                                          base::toText(idx) + ")");
    }
}

void BCInterpreter::releaseOf(const Cell& c) {
    int32_t idx = StringPtr::getStringIdx(c.i64);
    if (c.type == TypeObj) {
        if (common_->objects.has(idx)) common_->objects.release(idx);
    } else if (StringPtr::getTableType(c.i64) == StringPtr::Reference) {
        if (common_->refStrings.has(idx))
            common_->refStrings.release(idx);
        else
            exception("releaseRefString", "まだ未使用の参照文字列の参照カウント数を減少させようとしました。(idx = " +
                                              base::toText(idx) + ")");
    }
}

// Variables start at cell 0 and constants follow them directly. With 3 entries in globalValDict,
// the dummy included, the constant in shared slot 1 is in cell 1 + 3 = 4. REF_ABS and REF_CONST
// first translate the script's own slot to the shared one; REF_REFER counts from the current frame
// and may go below it.
int64_t BCInterpreter::stackIndex(int64_t idx, uint8_t bRef) {
    switch (bRef) {
    case REF_REFER: return idx + common_->curStackStartIdx;
    case REF_ABS: return globalValLinkList_.at(static_cast<size_t>(idx));
    case REF_CONST:
        return constValLinkList_.at(static_cast<size_t>(idx)) +
               static_cast<int64_t>(common_->names->globalValDict.size());
    }
    exception("getValStackIndex", "参照ではありませんでした。 id = " + base::toText(idx));
    return -1;
}

// --- texts

bool BCInterpreter::isExistString(int64_t strptr) const {
    int32_t idx = StringPtr::getStringIdx(strptr);
    switch (StringPtr::getTableType(strptr)) {
    case StringPtr::Const: return idx >= 0 && static_cast<size_t>(idx) < data_->constStringTable.size();
    case StringPtr::Reference: return common_->refStrings.has(idx);
    case StringPtr::Message:
        return !common_->messageLocalizer || common_->messageLocalizer->isExistString(ScriptName(), idx);
    }
    return false;
}

// A text pointer may have come from another script, so its owner index picks the script whose
// table or name applies. Without a linked owner, a Message falls back to this script and a Const
// gives the error text. An unknown Const or Reference index gives that text too and doesn't throw.
std::string BCInterpreter::getStringFromPtr(int64_t strptr) const {
    int32_t idx = StringPtr::getStringIdx(strptr);
    size_t owner = static_cast<size_t>(StringPtr::getConstStringOwnerIdx(strptr));
    bool isLinked = owner < common_->importObjList.size();
    switch (StringPtr::getTableType(strptr)) {
    case StringPtr::Message: {
        if (!common_->messageLocalizer) return "";
        const BCInterpreter& of = isLinked ? *common_->importObjList[owner] : *this;
        return common_->messageLocalizer->getMessage(of.ScriptName(), idx);
    }
    case StringPtr::Reference:
        if (common_->refStrings.has(idx)) return common_->refStrings.get(idx);
        break;
    case StringPtr::Const:
        if (isLinked) {
            auto& texts = common_->importObjList[owner]->data_->constStringTable;
            if (idx >= 0 && static_cast<size_t>(idx) < texts.size()) return texts[static_cast<size_t>(idx)];
        }
        break;
    default: return "__error reference__";
    }
    return "__error reference__: " + base::toText(idx);
}

// A text counts by its length, so "" is false but "0" is true. An object that is null or already
// released is false.
bool BCInterpreter::isTrue(const Cell& c) const {
    switch (c.type) {
    case TypeInt: return c.i64 != 0;
    case TypeFloat: return c.f64 != 0;
    case TypeStrPtr: return !getStringFromPtr(c.i64).empty();
    case TypeObj: return common_->objects.has(c.index()) && !common_->objects.get(c.index()).isNull();
    default: return false;
    }
}

// --- calls

const FunctionDefine* BCInterpreter::ownFunction(std::string_view name) const {
    for (const FunctionDefine& function : data_->funcTable) {
        if (function.bInScript && function.name == name) return &function;
    }
    return nullptr;
}

static void checkArgumentCount(std::string_view name, int argc, int64_t given) {
    if (argc == given) return;
    throw ArgumentError(base::format("ArgumentException: argument count is invalid. func = {0}, argc = {1}, call = {2}",
                                     std::string(name), argc, given));
}

// Every call has the same cells: result, arguments, their count, the caller's frame, the caller's
// bcc_. With 2 arguments and a new frame at 20, the result is in 14, the arguments in 15 and 16,
// the count in 17, and the saved cells are 18 and 19.
void BCInterpreter::enterFunction(int32_t bcc) {
    pushStack(common_->curStackStartIdx);
    pushStack(bcc_);
    common_->curStackStartIdx = common_->curStackNum;
    bcc_ = bcc - 1; // the step goes on with the next one
}

void BCInterpreter::commandCallCore(int32_t funcIdx) {
    const FunctionDefine& function = data_->funcTable.at(static_cast<size_t>(funcIdx));
    int64_t argNum = top().i64;
    if (function.bInScript) {
        checkArgumentCount(function.name, function.argc, argNum);
        return enterFunction(function.bcc);
    }
    int count = common_->curStackNum;
    // The 2 are the count and the result cell. With 10 cells and 3 arguments the count is in cell
    // 9, the arguments are in 6 to 8 and the result belongs in 5.
    if (argNum < 0 || argNum > count - 2) throw std::out_of_range("There are fewer arguments than told.");
    pushStack(common_->curStackStartIdx);
    pushStack(bcc_);
    try {
        callOuterFunction(function.name, count - 1 - static_cast<int>(argNum), static_cast<int>(argNum));
    } catch (...) {
        cutStack(count); // the next step may try this instruction again
        throw;
    }
}

// Looked up once, as long as the game binds no others.
const BCInterpreter::HostFunction* BCInterpreter::hostFunction(int32_t funcIdx, int argNum) {
    // Null means that callHost() can't be used: no binder, nothing bound for this name and count,
    // or a form other than Result and Nothing. A miss is remembered as well, until the version or
    // the argument count differs.
    const auto* binder = common_->functionCallMediator ? common_->functionCallMediator->binder() : nullptr;
    if (!binder) return nullptr;
    if (foundFunctions_.empty()) foundFunctions_.resize(data_->funcTable.size());
    FoundFunction& found = foundFunctions_.at(static_cast<size_t>(funcIdx));
    if (found.version != binder->version() || found.argNum != argNum) {
        using Form = FunctionUtil::FunctionBinder::Form;
        found = {binder->version(), argNum, binder->find(data_->funcTable[static_cast<size_t>(funcIdx)].name, argNum)};
        if (found.function && found.function->form() != Form::Result && found.function->form() != Form::Nothing)
            found.function = nullptr;
    }
    return found.function;
}

void BCInterpreter::callHost(const HostFunction& function, int resultIdx) {
    const FunctionUtil::FunctionBinder::ProxyRef held(&function); // it may unbind itself
    for (int k = 0; k < function.argc(); ++k) setArgument(k, followed(cell(resultIdx + 1 + k)));
    const ScrArg* answer = function.call(args_.data());
    if (function.form() == FunctionUtil::FunctionBinder::Form::Nothing) answer = ScrArg::ret(0);
    if (answer) writeAnswer(*answer, resultIdx);
}

// Goes back by the two saved cells and pops nothing itself. Returned is set only for the frame
// that beginOuterCall() or callFromOuter() noted, since there the caller isn't this interpreter's
// own code.
void BCInterpreter::commandRet() {
    int frame = common_->curStackStartIdx;
    bcc_ = cell(frame - 1).index();
    common_->curStackStartIdx = cell(frame - 2).index();
    if (frame == outerCall_.frame) attention_ |= Returned;
}

void BCInterpreter::callOuterFunction(const std::string& funcName, int argTopIdx, int argNum) {
    auto mediator = common_->functionCallMediator; // the function may stop this script
    // A bound function goes before a script's function of the same name. It answers at once
    // through the lambda, or leaves a call in outerRunningFunction_ whose result isWaiting()
    // writes later.
    if (mediator && argNum <= static_cast<int>(args_.size()) && mediator->isExist(funcName, argNum)) {
        for (int k = 0; k < argNum; ++k) setArgument(k, followed(cell(argTopIdx + k)));
        mediator->call(funcName, args_, argNum, outerRunningFunction_,
                       [this](const ScrArg* result) { writeReturnValue(result); });
        if (outerRunningFunction_) attention_ |= Waiting;
        return;
    }
    if (!callOuterScriptFunction(funcName, argNum))
        throw NotImplemented("'" + funcName + "' is not implemented in script, import and runtime.");
}

bool BCInterpreter::isRunning() const {
    // Busy in one of three ways: within play(), inside a call from outside that hasn't ended, or,
    // for the root alone, started and not finished, which covers the time between two steps.
    return isPlaying_ || outerCall_.frame >= 0 || (ownerIdx_ == 0 && bcc_ != 0 && !bFinish_);
}

bool BCInterpreter::callOuterScriptFunction(std::string_view funcName, int argNum) {
    BCInterpreter* script = nullptr;
    FunctionInfo function{};
    // "shop:open" asks only the linked script named shop for a function of its own. A plain "open"
    // goes through the shared dictionary, which knows one script for each name.
    if (size_t colon = funcName.find(':'); colon != funcName.npos) {
        for (BCInterpreter* linked : common_->importObjList) {
            const FunctionDefine* own = linked->ScriptName() == funcName.substr(0, colon)
                                            ? linked->ownFunction(funcName.substr(colon + 1))
                                            : nullptr;
            if (!own) continue;
            script = linked;
            function = {linked->ownerIdx_, own->bcc, own->argc};
            break;
        }
    } else if (auto found = common_->names->funcDict.find(std::string(funcName));
               found != common_->names->funcDict.end()) {
        function = found->second;
        script = common_->importObjList.at(static_cast<size_t>(function.ownerIdx));
    }
    if (!script) return false;
    checkArgumentCount(funcName, function.argc, argNum);
    if (script == this) { // by its full name; the two cells are there already
        common_->curStackStartIdx = common_->curStackNum;
        bcc_ = function.bcc - 1;
        return true;
    }
    // beginOuterCall() would overwrite bcc_ and outerCall_ of a script under way, as when a calls
    // b and b calls back into a.
    if (script->isRunning())
        throw std::runtime_error("'" + std::string(funcName) + "' belongs to a script that is still running.");
    script->beginOuterCall(function.bcc);
    activeOuterInterpreter_ = script;
    attention_ |= Waiting;
    return true;
}

void BCInterpreter::beginOuterCall(int32_t bcc) {
    // The caller's two cells are pushed already, so the frame starts at the top. bcc is taken
    // without the -1 of enterFunction(), because no step is under way here that would move on to
    // the next instruction.
    outerCall_ = {common_->curStackNum, bcc_, bFinish_};
    bFinish_ = false;
    attention_ = 0;
    bcc_ = bcc;
    common_->curStackStartIdx = common_->curStackNum;
}

// The caller finds its own frame again, also after a failure.
void BCInterpreter::endOuterCall() {
    // Deeper calls end first, as their frames lie higher on the shared stack. The caller's frame
    // is saved below call.frame, so it can still be read after the cut.
    if (activeOuterInterpreter_) std::exchange(activeOuterInterpreter_, nullptr)->endOuterCall();
    OuterCall call = std::exchange(outerCall_, {});
    cutStack(call.frame);
    common_->curStackStartIdx = cell(call.frame - 2).index();
    bcc_ = call.bcc;
    bFinish_ = call.isFinish;
    attention_ = 0;
    outerRunningFunction_ = {};
    renderMessageEnumerator_ = {};
}

void BCInterpreter::setArgument(int k, const Cell& c) {
    ScrArg& argument = args_[static_cast<size_t>(k)];
    if (c.type == TypeInt)
        argument.I64(c.i64);
    else if (c.type == TypeFloat)
        argument.Dbl(c.f64);
    else
        argument = toScrArg(c);
}

void BCInterpreter::writeReturnValue(const ScrArg* ret) {
    if (!ret) return;
    int64_t count = common_->curStackNum - 3, argNum = cell(count).i64;
    writeAnswer(*ret, count - argNum - 1);
}

void BCInterpreter::writeAnswer(const ScrArg& answer, int64_t resultIdx) {
    // Read before the push, which may move the cells. The pushed cell is then taken off without a
    // release, so its reference passes to the result cell. What that cell held is overwritten
    // without a release too, so it has to be a number.
    uint8_t bRef = cell(resultIdx).bRef;
    pushArgument(answer);
    Cell value = common_->stacks[static_cast<size_t>(--common_->curStackNum)]; // its text or object stays
    value.bRef = bRef;
    cell(resultIdx) = value;
}

ScrArg BCInterpreter::toScrArg(const Cell& c) const {
    ScrArg value;
    switch (c.type) {
    case TypeInt: value.I64(c.i64); break;
    case TypeFloat: value.Dbl(c.f64); break;
    case TypeStrPtr: value.Str(getStringFromPtr(c.i64)); break;
    case TypeObj:
        if (common_->objects.has(c.index())) value.Obj(common_->objects.get(c.index()));
        break;
    default: break;
    }
    return value;
}

// The game asks in between. Whatever the script itself does or waits for is afterwards as it was.
ScrArg BCInterpreter::callFromOuter(std::string_view funcName, std::span<const ScrArg> argv) {
    if (bExceptionStop_ || !bReadyPlay_) return ScrArg(0);
    int argNum = static_cast<int>(argv.size()), count = common_->curStackNum, frame = common_->curStackStartIdx;
    struct {
        int32_t bcc;
        uint8_t attention;
        bool isFinish;
        BCInterpreter* active;
        FunctionUtil::WaitingCall running;
        engine::Routine message;
        OuterCall outerCall;
    } before{bcc_,
             attention_,
             bFinish_,
             std::exchange(activeOuterInterpreter_, nullptr),
             std::exchange(outerRunningFunction_, {}),
             std::exchange(renderMessageEnumerator_, {}),
             std::exchange(outerCall_, {})};
    attention_ = 0;
    bFinish_ = false;
    ScrArg result;
    try {
        // This is the result cell. If no function is found, or it answers nothing, the game gets
        // this 0.
        pushStack(0);
        for (const ScrArg& argument : argv) pushArgument(argument);
        pushStack(argNum);
        const FunctionDefine* own = ownFunction(funcName);
        bool isWaiting = false;
        if (own && own->argc == argNum) {
            enterFunction(own->bcc);
            // Takes back the -1 of enterFunction(), since play() starts at bcc_ itself here.
            ++bcc_;
            outerCall_.frame = common_->curStackStartIdx;
            isWaiting = play() == StateContinue;
        } else {
            pushStack(frame);
            pushStack(bcc_);
            auto& mediator = common_->functionCallMediator;
            auto imported = common_->names->funcDict.find(std::string(funcName));
            if ((mediator && mediator->isExist(funcName, argNum)) ||
                (imported != common_->names->funcDict.end() && imported->second.ownerIdx != ownerIdx_))
                callOuterFunction(std::string(funcName), count + 1, argNum);
            isWaiting = attention_ & Waiting && this->isWaiting();
        }
        if (isWaiting)
            throw std::runtime_error("'" + std::string(funcName) + "' waits, but the game needs its answer now.");
        result = toScrArg(cell(count));
    } catch (...) {
        exceptionHandler(std::current_exception());
    }
    // A script that was called must end while the cells below its frame are there, because it
    // reads the saved frame from them. Only then may the stack be cut.
    if (activeOuterInterpreter_) std::exchange(activeOuterInterpreter_, nullptr)->endOuterCall();
    cutStack(count);
    common_->curStackStartIdx = frame;
    bcc_ = before.bcc;
    attention_ = before.attention;
    bFinish_ = before.isFinish;
    activeOuterInterpreter_ = before.active;
    outerRunningFunction_ = std::move(before.running);
    renderMessageEnumerator_ = std::move(before.message);
    outerCall_ = before.outerCall;
    return result;
}

// --- linking

void BCInterpreter::setupConstValue(const ConstValues& values) {
    for (auto& [name, value] : values) {
        // Only collects the values; pushInitialValues() copies them to the stack, so this has to
        // come before importLink(). A text goes into this script's constant table, where an equal
        // one is used again.
        Cell c{{}, TypeInt, REF_CONST};
        if (auto* whole = std::get_if<int64_t>(&value)) {
            c.i64 = *whole;
        } else if (auto* number = std::get_if<float>(&value)) {
            c.type = TypeFloat;
            c.f64 = *number;
        } else {
            auto& texts = data_->constStringTable;
            auto at = std::find(texts.begin(), texts.end(), std::get<std::string>(value));
            auto idx = static_cast<int32_t>(at - texts.begin());
            if (at == texts.end()) texts.push_back(std::get<std::string>(value));
            c.type = TypeStrPtr;
            c.i64 = StringPtr::createStringPtr(StringPtr::Const, ownerIdx_, idx);
        }
        if (!constValParamDict_.try_emplace(name, c).second)
            throw ArgumentError("The constant \"" + name + "\" is given twice.");
    }
}

void BCInterpreter::registerFunctions() {
    for (const FunctionDefine& function : data_->funcTable) {
        // The first script to register a name keeps it, and the root comes before its imports. A
        // later function of that name is reached from other scripts as "script:name".
        if (function.bInScript)
            common_->names->funcDict.try_emplace(function.name, FunctionInfo{ownerIdx_, function.bcc, function.argc});
    }
}

// Variables of one name are one variable, whichever script uses them.
static void link(const base::OrderedMap<std::string, int32_t>& own, std::unordered_map<std::string, int32_t>& shared,
                 std::vector<int32_t>& links) {
    // Maps the script's own slots to shared ones. With own {score: 1, gold: 2} and shared {dummy:
    // 0, gold: 1}, score is new and gets 2 while gold keeps 1, so links becomes {0, 2, 1}.
    links.assign(own.size() + 1, 0);
    for (auto& [name, slot] : own) {
        int32_t to = shared.try_emplace(name, static_cast<int32_t>(shared.size())).first->second;
        links.at(static_cast<size_t>(slot)) = to;
    }
}

bool BCInterpreter::importLink(const BCInterpreterBuilder& builder, std::string& error) {
    ownerIdx_ = 0;
    common_->importObjList.push_back(this);
    registerFunctions();
    common_->names->globalValDict.emplace("0_dummy_0", 0);
    common_->names->constValDict.emplace("const_dummy_0", 0);
    link(data_->globalValDict, common_->names->globalValDict, globalValLinkList_);
    link(data_->constValDict, common_->names->constValDict, constValLinkList_);

    Linking linking{builder, 0, {}, {ScriptName()}, error};
    for (const std::string& name : data_->importList) {
        if (!linkImport(linking, name)) return false;
    }
    // Only now are the numbers of variables and constants final. Constants lie right behind the
    // variables, so a name added later would shift them. The imports' code needs both and runs
    // after this.
    pushInitialValues();
    for (int idx : linking.runOrderList) common_->importObjList[static_cast<size_t>(idx)]->play();
    return true;
}

bool BCInterpreter::linkImport(Linking& linking, const std::string& name) {
    const BCInterpreter* unit = linking.builder.getUnit(name);
    if (!unit) return false;
    return common_->imports.emplace_back(unit->createClone())->importLink(linking, *common_);
}

bool BCInterpreter::importLink(Linking& linking, Common& common) {
    auto& parents = linking.parentNames;
    for (const std::string& name : data_->importList) {
        if (std::find(parents.begin(), parents.end(), name) == parents.end()) continue;
        linking.error = "インポートの循環参照が起きています。:\n";
        // If a imports b and b imports a, b finds the circle and the text reads "->a", then "
        // b->a". The arrow marks where the circle closes.
        for (const std::string& parent : parents) linking.error += (parent == name ? "->" : "  ") + parent + "\n";
        linking.error += "  " + ScriptName() + "->" + name + "\n";
        exception("importLink", linking.error);
        return false;
    }
    // Must stay equal to this script's place in importObjList, the root being 0: text pointers and
    // the function dictionary use the number as an index into that list.
    ownerIdx_ = ++linking.ownerCount;
    common_ = &common;
    own_.reset();
    common_->importObjList.push_back(this);
    registerFunctions();
    link(data_->globalValDict, common_->names->globalValDict, globalValLinkList_);
    link(data_->constValDict, common_->names->constValDict, constValLinkList_);

    // Holds just the path from the root to this script, so two scripts may import the same third
    // one without its being taken for a circle.
    parents.push_back(ScriptName());
    for (const std::string& name : data_->importList) {
        auto isIt = [&](const BCInterpreter* linked) { return linked->ScriptName() == name; };
        if (std::any_of(common_->importObjList.begin(), common_->importObjList.end(), isIt)) continue;
        if (!linkImport(linking, name)) return false;
    }
    parents.pop_back();
    linking.runOrderList.push_back(ownerIdx_); // so what a script imports runs before it
    return true;
}

void BCInterpreter::pushInitialValues() {
    size_t globals = common_->names->globalValDict.size(), constants = common_->names->constValDict.size();
    // The first cell of each area holds the number of its entries and stands in the dummy's slot
    // 0, so a slot can be added to the area's start as it is.
    pushStack(static_cast<int64_t>(globals) - 1);
    for (size_t i = 1; i < globals; ++i) pushStack(0);
    size_t first = static_cast<size_t>(common_->curStackNum);
    pushStack(static_cast<int64_t>(constants) - 1);
    for (size_t i = 1; i < constants; ++i) pushStack(0);
    for (auto& [name, value] : constValParamDict_) {
        auto slot = common_->names->constValDict.find(name);
        if (slot != common_->names->constValDict.end())
            common_->stacks[first + static_cast<size_t>(slot->second)] = value;
    }
}

std::unique_ptr<BCInterpreter> BCInterpreter::linkedCopy(const BCInterpreter& of, Common& common) const {
    std::unique_ptr<BCInterpreter> copy = of.createClone();
    copy->ownerIdx_ = of.ownerIdx_;
    copy->globalValLinkList_ = of.globalValLinkList_;
    copy->constValLinkList_ = of.constValLinkList_;
    copy->common_ = &common;
    copy->own_.reset();
    common.importObjList.push_back(copy.get());
    return copy;
}

// Copies a linked program without linking it or running the imports' code again. The copies are
// added in the old order, root first, so the owner indices in text pointers and link lists stay
// right. The names are shared, not copied.
std::unique_ptr<BCInterpreter> BCInterpreter::createLinkedClone() const {
    auto common = std::make_shared<Common>();
    std::unique_ptr<BCInterpreter> root = linkedCopy(*this, *common);
    root->own_ = common;
    for (const BCInterpreter* linked : common_->importObjList) {
        if (linked != this) common->imports.push_back(linkedCopy(*linked, *common));
    }
    common->names = common_->names;
    common->messageLocalizer = common_->messageLocalizer;
    common->refStrings = common_->refStrings; // the imports' top-level code may have left texts in variables
    common->objects = common_->objects;
    common->stacks = common_->stacks;
    // Only the variables and constants count as filled, for example 3 + 2 = 5 cells. The first
    // push of the copy goes right above them.
    common->curStackNum = static_cast<int>(common_->names->globalValDict.size() + common_->names->constValDict.size());
    return root;
}

// --- errors

void BCInterpreter::exception(const char* funcName, const std::string& comment) {
    // Doesn't throw: the code that called it goes on and must return by itself. The text goes to
    // the shared Common, but only this interpreter is stopped, and play() gives StateError from
    // then on.
    common_->lastErrorStr = std::string("BCInterpreter.") + funcName + ".error: " + comment;
    bExceptionStop_ = true;
    attention_ |= Nothing;
}

std::optional<int32_t> BCInterpreter::line() const {
    auto& lines = data_->scriptLineTable;
    if (lines.empty()) return {};
    // An entry holds from its byteCodeIdx up to the next one's. With entries at 0, 10 and 25, a
    // bcc_ of 12 belongs to the second; 30 is past them and gets the last.
    size_t i = 0;
    while (i + 1 < lines.size() && !(lines[i].byteCodeIdx <= bcc_ && bcc_ < lines[i + 1].byteCodeIdx)) ++i;
    return lines[i].scriptLine;
}

std::string BCInterpreter::runtimeException(const std::string& title) const {
    const auto at = line();
    return title + "\n スクリプト名: " + ScriptName() + ", エラー行数: " + (at ? base::toText(*at) : "不明");
}

// Follows the calls under way from script to script, as in "main:12 > shop:40".
std::string BCInterpreter::place() const {
    const auto at = line();
    const std::string own = ScriptName() + (at ? ":" + base::toText(*at) : "");
    return activeOuterInterpreter_ ? own + " > " + activeOuterInterpreter_->place() : own;
}

}

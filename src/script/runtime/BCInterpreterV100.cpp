/*
 * Runs scripts of version 100: it reads a file's tables into the ScriptData that copies share,
 * then carries out the instructions on the common stack. init comes first and sets bReadyPlay_
 * once everything has been read. dispatch then alternates between runSteps and run, which handles
 * the instruction that runSteps stopped at, until attention_, bFinish_ or the end of the code
 * stops it. Operators find the right operand on top of the stack and the left one below it, and
 * replace both with their result. Thrown errors are put into words by exceptionHandler.
 */
#include "script/runtime/BCInterpreterV100.h"
#include "base/Convert.h"
#include "base/Value.h"
#include "script/runtime/Steps.h"
#include <bit>

namespace Fennic {

// --- reading a file

// Bytes that are no UTF-8 become U+FFFD.
static std::string textAt(base::ByteView bytes, size_t& at, int64_t length) {
    // The order matters: size minus at would wrap around if at were already past the end, and
    // adding length to at instead could overflow.
    if (length < 0 || at > bytes.size() || bytes.size() - at < static_cast<size_t>(length))
        throw std::out_of_range("a text ends too late");
    std::string text(base::textOf(bytes.subspan(at, static_cast<size_t>(length))));
    at += static_cast<size_t>(length);
    return base::toUtf8(base::toUtf16(text));
}

void BCInterpreterV100::read(base::ByteView file, const ScriptDataHeader& header) {
    size_t at = 0;
    // Reads at the old place and moves at on by 4 in one go. The readers below share at, so the
    // order of their calls has to be the order of the fields in the file.
    auto int32 = [&] { return ByteToValue::toInt32(file, std::exchange(at, at + 4), ByteToValue::EndianLittle); };
    auto byte = [&] { return at < file.size() ? file[at++] : throw std::out_of_range("the data ends too early"); };
    auto text = [&] {
        int32_t length = int32();
        return textAt(file, at, length);
    };
    auto each = [&](const ScriptDataHeader::Table& table, auto entry) {
        // An empty table may have any offset, since nothing is read from it. As each table sets at
        // anew, the tables can lie in the file in any order.
        if (table.num > 0 && table.offset < 0) throw std::out_of_range("a table lies outside");
        at = static_cast<size_t>(table.offset);
        for (int32_t i = 0; i < table.num; ++i) entry();
    };
    auto named = [&](base::OrderedMap<std::string, int32_t>& dict) {
        return [&] {
            // The number stands before the name in the file, so it is read into a variable first;
            // text() then moves at past the name.
            int32_t slot = int32();
            if (!dict.add(text(), slot)) throw ArgumentError("a name is given twice");
        };
    };
    ScriptData& data = *data_;
    each(header.constString, [&] { data.constStringTable.push_back(text()); });
    each(header.function, [&] {
        bool isInScript = byte() == 1;
        std::string name = text();
        int32_t bcc = int32();
        // Braces evaluate from left to right, so the last byte is read after the other fields.
        data.funcTable.push_back({isInScript, std::move(name), bcc, byte()});
    });
    each(header.import, [&] { data.importList.push_back(text()); });
    each(header.globalValue, named(data.globalValDict));
    each(header.constValue, named(data.constValDict));
    // This entry differs from the tables: num is the length of the text in bytes, and the text
    // begins 4 bytes after the offset.
    at = static_cast<size_t>(header.scriptName.offset) + 4;
    data.scriptName = textAt(file, at, header.scriptName.num);
    each(header.scriptLine, [&] {
        int16_t idx = ByteToValue::toShort(file, at, ByteToValue::EndianLittle);
        data.scriptLineTable.push_back({idx, ByteToValue::toShort(file, at + 2, ByteToValue::EndianLittle)});
        at += 4;
    });
    each(header.jumpToBcc, [&] {
        uint64_t key = ByteToValue::toULong(file, std::exchange(at, at + 8), ByteToValue::EndianLittle);
        if (!data.jumpToBccDict.try_emplace(key, int32()).second) throw ArgumentError("a label is given twice");
    });
    // For the byte code num counts bytes, so it is divided to get the number of instructions. A
    // remainder is dropped here and refused by init afterwards.
    ScriptDataHeader::Table codes{header.byteCode.offset, header.byteCode.num / ByteCode::Size};
    each(codes, [&] {
        ByteCode code{static_cast<Command>(byte()), static_cast<Type>(byte()), byte(), 0};
        code.val = ByteToValue::toLong(file, std::exchange(at, at + 8), ByteToValue::EndianLittle);
        data.byteCodeList.push_back(code);
    });
    // Comes last, since the steps are made from the data filled in above.
    data.steps = stepsOf(data);
}

// A second call changes nothing and returns true. True is also the answer after an exception,
// because the handler only records the text; bReadyPlay_ then stays false, and callers need to
// look at it.
bool BCInterpreterV100::init(base::ByteView byteCodeList, std::function<void()> callback, int stackNum) {
    if (bReadyPlay_) return true;
    try {
        if (byteCodeList.empty()) return exception("init", "バイトコードがありません"), false;
        ScriptDataHeader header;
        if (!ScriptDataHeaderBase::isCorrect(byteCodeList, 0))
            return exception("init", "バイトデータに不整合があります（ヘッダーエラー）"), false;
        header.toHeader(byteCodeList, 0);
        data_->version = header.version;
        if (header.version != 100) {
            exception("init", "バイトデータのバージョンが対応していません（ヘッダーエラー）: version = " +
                                  base::toText(header.version));
            return false;
        }
        read(byteCodeList, header);
        if (header.byteCode.num % ByteCode::Size != 0) {
            exception("init", "バイトコードのサイズが正しくありません。( sz = " + base::toText(header.byteCode.num) +
                                  ", unit = " + base::toText(ByteCode::Size) + ")");
            return false;
        }
        callback_ = std::move(callback);
        common_->stacks.assign(static_cast<size_t>(stackNum), {});
        bReadyPlay_ = true;
    } catch (...) {
        exceptionHandler(std::current_exception());
    }
    return true;
}

std::unique_ptr<BCInterpreter> BCInterpreterV100::createClone() const {
    auto copy = std::make_unique<BCInterpreterV100>();
    // The copy points to the same ScriptData, so nothing may change that data once copies exist.
    // Callbacks, stack contents and links aren't taken over here.
    copy->data_ = data_;
    copy->bReadyPlay_ = bReadyPlay_;
    return copy;
}

// --- the step loop

BCInterpreter::State BCInterpreterV100::dispatch() {
    const auto& codes = data_->byteCodeList;
    auto end = static_cast<int32_t>(codes.size());
    for (;;) {
        // One test covers the rare cases, so that ordinary instructions needn't check each of
        // them.
        if (attention_) {
            if (bExceptionStop_) return StateError;
            if (attention_ & Waiting && isWaiting()) return StateContinue;
            // Asked again, since going on with what the script waited for may itself have stopped
            // it.
            if (bExceptionStop_) return StateError;
            if (attention_ & Returned) {
                // Cleared before leaving, so that the next dispatch goes on instead of ending at
                // once.
                attention_ &= ~Returned;
                return StateEnd;
            }
            attention_ = 0;
        }
        if (bFinish_ || bcc_ >= end) return StateEnd;
        if (bcc_ < 0) throw std::out_of_range("There is no such instruction.");
        // Makes room beforehand for the cells that instructions running as one may push.
        if (static_cast<int>(common_->stacks.size()) - common_->curStackNum < MostPushed) growStack();
        runSteps();
        // As an unsigned number a negative bcc_ is larger than any end, so one comparison catches
        // both sides. The top of the loop then tells them apart: past the end the script is over,
        // below 0 it throws.
        if (attention_ || static_cast<uint32_t>(bcc_) >= static_cast<uint32_t>(end)) continue;
        const ByteCode& op = codes[static_cast<size_t>(bcc_)];
        if (op.command == Command::Null || !run(op)) return StateError;
        ++bcc_;
    }
}

// Carries out one instruction without moving bcc_ on; that is left to the caller. After a jump
// bcc_ therefore stands one before its target.
Command BCInterpreterV100::dispatchCommand() {
    const ByteCode& op = data_->byteCodeList.at(static_cast<size_t>(bcc_));
    run(op);
    return op.command;
}

// False means that the script has been stopped by an error. Null does nothing here, but dispatch
// refuses it before calling.
bool BCInterpreterV100::run(const ByteCode& op) {
    switch (op.command) {
    case Command::Null:
    case Command::Label: break;
    case Command::Push:
        if (op.type == TypeInt && op.bRef == REF_IMMEDIATE)
            pushStack(op.val);
        else
            push(op);
        break;
    case Command::Pop: popStack(static_cast<int32_t>(op.val)); break;
    case Command::PushArg: pushArg(op); break;
    case Command::Assign: assign(); break;
    case Command::Return: returnValue(); break;
    case Command::Add:
    case Command::Sub:
    case Command::Mult:
    case Command::Div: calc(op.command); break;
    case Command::Cat: cat(); break;
    case Command::Eq:
    case Command::Neq:
    case Command::LL:
    case Command::LE:
    case Command::GL:
    case Command::GE: compare(op.command); break;
    case Command::If:
        // One less than the target, because dispatch adds 1 after each instruction: a jump to 12
        // sets 11. The other jumps do the same.
        if (!popCondition()) bcc_ = static_cast<int32_t>(op.val) - 1;
        break;
    case Command::Unless:
        if (popCondition()) bcc_ = static_cast<int32_t>(op.val) - 1;
        break;
    case Command::Call: commandCallCore(static_cast<int32_t>(op.val)); break;
    case Command::Ret: commandRet(); break;
    case Command::Exit:
        bFinish_ = true;
        // Makes the step loop look up, where it finds bFinish_ and ends.
        attention_ |= Nothing;
        break;
    case Command::Jump: bcc_ = static_cast<int32_t>(op.val) - 1; break;
    case Command::Message:
        if (isExistString(op.val))
            showMessage(StringPtr::getStringIdx(op.val));
        else
            refuseString(op.val);
        break;
    case Command::JumpTo: jumpTo(op); break;
    default: throw std::runtime_error("There is no such command.");
    }
    return !bExceptionStop_;
}

// --- instructions

void BCInterpreterV100::push(const ByteCode& op) {
    switch (op.type) {
    case TypeInt: {
        if (op.bRef == REF_IMMEDIATE) return pushStack(op.val);
        int64_t idx = stackIndex(static_cast<int32_t>(op.val), op.bRef);
        // What is pushed for a variable is its place, not its value, so that assign can write to
        // it and followed can read it.
        return pushStack(Cell{{idx}, TypeInt, op.bRef});
    }
    case TypeFloat: return pushStack(Cell{{op.val}, TypeFloat}); // a float stands for nothing else
    case TypeStrPtr:
        if (!isExistString(op.val)) return refuseString(op.val);
        // The pointer is made anew with ownerIdx_, since scripts with constant tables of their own
        // share this stack and the text has to be found in the right one.
        return pushStack(Cell{
            {StringPtr::createStringPtr(StringPtr::getTableType(op.val), ownerIdx_, StringPtr::getStringIdx(op.val))},
            TypeStrPtr});
    default: exception("commandPush", "push出来ない型が指定されました。( type = " + base::toText(int{op.type}) + " )");
    }
}

// Always a value, never a variable.
void BCInterpreterV100::pushArg(const ByteCode& op) {
    if (op.type == TypeInt && op.bRef != REF_IMMEDIATE) {
        int64_t idx = stackIndex(op.val, op.bRef);
        if (idx < 0 && bExceptionStop_) return;
        // A copy, not a reference: pushing may move the cells. The new cell holds the text or
        // object too, so it is counted.
        Cell value = cell(idx);
        addRef(value);
        value.bRef = REF_IMMEDIATE;
        return pushStack(value);
    }
    switch (op.type) {
    case TypeInt: return pushStack(op.val);
    case TypeFloat: return pushStack(Cell{{op.val}, TypeFloat});
    case TypeStrPtr: {
        int32_t idx = StringPtr::getStringIdx(op.val);
        if (op.bRef == REF_IMMEDIATE)
            return pushStack(Cell{{StringPtr::createStringPtr(StringPtr::Const, ownerIdx_, idx)}, TypeStrPtr});
        // Here the index counts from the beginning of the frame: with a frame at 40 and an index
        // of 3 it is cell 43. If that cell stands for another one, the value is taken from there.
        Cell value = followed(cell(int64_t{common_->curStackStartIdx} + idx));
        addRef(value);
        value.bRef = REF_IMMEDIATE;
        return pushStack(value);
    }
    default:
        exception("commandPushArg", "push出来ない型が指定されました。( type = " + base::toText(int{op.type}) + " )");
    }
}

void BCInterpreterV100::assign() {
    // Copied, as is the value below. The left side must still be a reference when it gets here,
    // which is why push keeps the place of a variable.
    const Cell target = top(1);
    if (target.bRef == REF_CONST) return exception("commandAssign", "const定義された変数に代入しようとしました。");
    if (target.bRef == REF_IMMEDIATE) return exception("commandAssign", "代入する左辺が変数ではありません。");
    Cell value = followed(top());
    addRef(value); // first, since a variable may get its own text
    // A constant's cell carries this mark itself. Copied along, it would make followed take the
    // value for the place of a cell.
    if (value.bRef == REF_CONST) value.bRef = REF_IMMEDIATE;
    Cell& to = cell(target.index());
    release(to);
    to = value;
    popStack(2);
}

void BCInterpreterV100::returnValue() {
    int frame = common_->curStackStartIdx;
    // Counts down from the frame: the caller's instruction, the caller's frame, then the number of
    // arguments. With a frame at 20 and 2 arguments, the number is in cell 17, the arguments are
    // in 15 and 16, and the result goes to 20 - 4 - 2 = 14. This only stores the value; leaving
    // the function is up to Ret.
    int64_t argNum = cell(frame - 3).i64;
    Cell value = followed(top());
    addRef(value);
    if (value.bRef == REF_CONST) value.bRef = REF_IMMEDIATE;
    cell(frame - 4 - argNum) = value;
    popStack(1);
}

static int64_t calcWhole(Command command, int64_t left, int64_t right) {
    // Signed overflow is undefined in C++, unsigned isn't. So 9223372036854775807 + 1 gives
    // -9223372036854775808.
    auto l = static_cast<uint64_t>(left), r = static_cast<uint64_t>(right); // wraps
    return static_cast<int64_t>(command == Command::Add ? l + r : command == Command::Sub ? l - r : l * r);
}

static double calcFloat(Command command, double left, double right) {
    switch (command) {
    case Command::Add: return left + right;
    case Command::Sub: return left - right;
    case Command::Mult: return left * right;
    default: break;
    }
    // 0 / 0 gives 0, while 5 / 0 throws DivisionByZero.
    if (right != 0) return left / right;
    if (left == 0) return 0;
    throw DivisionByZero();
}

void BCInterpreterV100::calc(Command command) {
    // Both refer to cells on the stack, so the result has to be complete before popStack.
    const Cell &left = followed(top(1)), &right = followed(top());
    Cell result; // null, where the left one is no number
    if (left.type == TypeInt || left.type == TypeFloat) {
        if (right.type != TypeInt && right.type != TypeFloat) {
            return exception("calc", std::string("右辺が数値以外であるため演算できませんでした。type = ") +
                                         typeName(right.type) + ", val = " + getStringFromPtr(right.i64));
        }
        // Whole numbers stay whole except in a division, which always gives a float: 7 / 2 is 3.5
        // and 6 / 3 is a float 2.
        if (left.type == TypeInt && right.type == TypeInt && command != Command::Div) {
            result = Cell{{calcWhole(command, left.i64, right.i64)}, TypeInt};
        } else {
            result.type = TypeFloat;
            result.f64 = calcFloat(command, numberOf(left), numberOf(right));
        }
    }
    popStack(2);
    pushStack(result);
}

// Null and objects count as empty text, so joining null with "a" gives "a".
std::string BCInterpreterV100::textOf(const Cell& c) const {
    switch (c.type) {
    case TypeInt: return base::toText(c.i64);
    case TypeFloat: return base::toText(c.f64);
    case TypeStrPtr: return getStringFromPtr(c.i64);
    default: return "";
    }
}

void BCInterpreterV100::cat() {
    std::string joined = textOf(followed(top(1))) + textOf(followed(top())); // popping frees their places
    popStack(2);
    pushNewRefString(std::move(joined));
}

// Texts are equal by content, even if they lie in different tables. Whole numbers are compared as
// such, since a double can't tell 9007199254740993 from 9007199254740992. Other pairs of types are
// unequal, and so are two nulls or two objects.
bool BCInterpreterV100::isEqual(const Cell& left, const Cell& right) const {
    if (left.type == TypeStrPtr && right.type == TypeStrPtr)
        return left.i64 == right.i64 || getStringFromPtr(left.i64) == getStringFromPtr(right.i64);
    if (left.type == TypeInt && right.type == TypeInt) return left.i64 == right.i64;
    return isNumber(left) && isNumber(right) && numberOf(left) == numberOf(right);
}

void BCInterpreterV100::compare(Command command) {
    const Cell &left = followed(top(1)), &right = followed(top());
    // False as soon as one side is no number. GL and GE are negations of this, so for "a" and "b"
    // they hold in either order, while LL and LE don't.
    auto isLess = [&](bool orEqual) {
        if (!isNumber(left) || !isNumber(right)) return false;
        if (left.type == TypeInt && right.type == TypeInt)
            return orEqual ? left.i64 <= right.i64 : left.i64 < right.i64;
        return orEqual ? numberOf(left) <= numberOf(right) : numberOf(left) < numberOf(right);
    };
    bool result = false;
    switch (command) {
    case Command::Eq: result = isEqual(left, right); break;
    case Command::Neq: result = !isEqual(left, right); break;
    case Command::LL: result = isLess(false); break;
    case Command::LE: result = isLess(true); break;
    case Command::GL: result = !isLess(true); break; // so also for texts
    default: result = !isLess(false);
    }
    popStack(2);
    pushStack(result);
}

bool BCInterpreterV100::popCondition() {
    // Evaluated before the pop, which may give back the text that the cell refers to.
    bool holds = isTrue(followed(top()));
    popStack(1);
    return holds;
}

void BCInterpreterV100::jumpTo(const ByteCode& op) {
    const Cell& label = followed(top());
    if (isTrue(label)) {
        std::string text = label.type == TypeStrPtr ? getStringFromPtr(label.i64) : base::toText(label.i64);
        // The hash of the label fills the lower 32 bits and the instruction's number the upper
        // ones, so the same label can exist once under each number. This has to match the keys
        // that read takes from the file.
        uint64_t key = CRC32::compute(text, 0xFFFFFFFF) | static_cast<uint64_t>(op.val) << 32;
        auto found = data_->jumpToBccDict.find(key);
        // An unknown label is no error: the script goes on with the next instruction, as it does
        // when the label isn't true.
        if (found != data_->jumpToBccDict.end()) bcc_ = found->second - 1;
    }
    popStack(1);
}

// --- errors

void BCInterpreterV100::refuseString(int64_t strptr) {
    static constexpr const char* tables[] = {"Const", "Reference", "Message"};
    int table = StringPtr::getTableType(strptr);
    exception("commandPush",
              "インデックス範囲外の文字列を指定しました。\n  constString.Count : " +
                  base::toText(data_->constStringTable.size()) +
                  "\n  refString.Count   : " + base::toText(common_->refStrings.size()) +
                  "\n  table type        : " + (table <= StringPtr::Message ? tables[table] : base::toText(table)) +
                  "\n  idx               : " + base::toText(StringPtr::getStringIdx(strptr)));
}

// Rethrows the exception to sort it by type. The handler for std::exception has to stay behind
// those for the types derived from it, or it would catch them first.
void BCInterpreterV100::exceptionHandler(std::exception_ptr e) {
    std::string title, reason;
    try {
        std::rethrow_exception(e);
    } catch (const base::NumberOverflow& error) {
        title = "型が扱えない範囲の値が使用されました。\n-9,223,372,036,854,775,808 ～ 9,223,372,036,854,775,807。";
        reason = error.what();
    } catch (const NullArgumentError& error) {
        title = "スクリプト側で渡された引数が、ランタイム側で要求するオブジェクト型ではありませんでした。";
        reason = error.what();
    } catch (const std::out_of_range& error) {
        title = "配列の範囲を超えました。";
        reason = error.what();
    } catch (const std::invalid_argument& error) {
        title = "関数の引数の型や数に問題があります。";
        reason = error.what();
    } catch (const DivisionByZero& error) {
        reason = error.what();
    } catch (const NotImplemented& error) {
        title = "呼び出した関数がスクリプト内及びインポート先又はランタイム側いずれにも見つかりませんでした。";
        reason = error.what();
    } catch (const std::exception& error) {
        title = "不定のエラーが起きました。\n";
        reason = error.what();
    } catch (...) {
        title = "不定のエラーが起きました。\n";
    }
    std::string message = runtimeException(title) + "\n" + reason;
    // The callback gets the text as an argument; getErrorStr returns it only after the callback is
    // done.
    if (excptionCallback_) excptionCallback_(message, e);
    common_->lastErrorStr = message;
}

std::string BCInterpreterV100::dumpStack(const Cell& stack, int idx) const {
    static constexpr const char* types[] = {"null  ", "int   ", "float ", "stridx", "obj   "};
    static constexpr const char* references[] = {"", " (ref)", " (global)", "(const)"};
    // Types and references beyond the known ones are shown as the last entry, so that a damaged
    // cell can be printed too. The order of both lists must follow the values of the constants.
    std::string text = base::toText(idx) + ":  " + types[std::min<int>(stack.type, TypeObj)] + ": ";
    if (stack.type == TypeStrPtr)
        text += base::toText(StringPtr::getStringIdx(stack.i64)) + " [" + getStringFromPtr(stack.i64) + "]";
    else
        text += base::toText(stack.i64);
    return text + references[std::min<int>(stack.bRef, REF_CONST)];
}

}

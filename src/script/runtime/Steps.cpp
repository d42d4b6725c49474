#include "script/runtime/Steps.h"
#include "script/runtime/BCInterpreterV100.h"

namespace Fennic {

// --- what belongs together

namespace {

class Steps {
public:
    explicit Steps(const ScriptData& data) : data_(data), codes_(data.byteCodeList) {}

    Step at(size_t i) const {
        Step step;
        if (assignment(i, step) || test(i, step) || calculation(i, step) || argument(i, step)) return step;
        if (call(i, step) || callHost(i, step) || leaveCalc(i, step)) return step;
        if (leave(i, step) || (operand(i, step.a) && leave(i + 1, step))) return step;
        return alone(codes_[i]);
    }

private:
    const ByteCode* code(size_t i) const { return i < codes_.size() ? &codes_[i] : nullptr; }
    bool is(size_t i, Command command) const { return i < codes_.size() && codes_[i].command == command; }
    static bool isCalc(Command c) { return c >= Command::Add && c <= Command::Div; }
    static bool isCompare(Command c) { return c >= Command::Eq && c <= Command::GE; }

    // A variable of this script, or a number.
    bool operand(size_t i, Step::Operand& to) const {
        const ByteCode* op = code(i);
        if (!op || (op->command != Command::Push && op->command != Command::PushArg)) return false;
        if (op->type != TypeInt && op->type != TypeFloat) return false;
        to = {{{op->val}, op->type}, op->bRef, static_cast<int32_t>(op->val)};
        if (op->type == TypeFloat) to.bRef = REF_IMMEDIATE;
        if (to.bRef == REF_IMMEDIATE) return true;
        if (op->val != static_cast<int32_t>(op->val)) return false;
        if (op->bRef == REF_REFER) return true;
        const auto& names = op->bRef == REF_ABS ? data_.globalValDict : data_.constValDict;
        return op->bRef <= REF_CONST && op->val >= 0 && static_cast<size_t>(op->val) <= names.size();
    }
    bool variable(size_t i, Step::Operand& to) const {
        return is(i, Command::Push) && operand(i, to) && (to.bRef == REF_REFER || to.bRef == REF_ABS);
    }

    bool assignment(size_t i, Step& step) const {
        if (!variable(i, step.target) || !operand(i + 1, step.a)) return false;
        if (is(i + 2, Command::Assign)) {
            step.kind = Step::Assign;
            step.length = 3;
            return true;
        }
        if (!operand(i + 2, step.b) || !code(i + 3) || !isCalc(codes_[i + 3].command) || !is(i + 4, Command::Assign))
            return false;
        step.kind = Step::AssignCalc;
        step.command = codes_[i + 3].command;
        step.length = 5;
        return true;
    }
    bool jumpAt(size_t i, Step& step) const {
        if (!is(i, Command::If) && !is(i, Command::Unless)) return false;
        step.jumpsIf = codes_[i].command == Command::Unless;
        step.to = static_cast<int32_t>(codes_[i].val);
        return true;
    }
    bool test(size_t i, Step& step) const {
        if (!operand(i, step.a)) return false;
        if (jumpAt(i + 1, step)) {
            step.kind = Step::TestOne;
            step.length = 2;
            return true;
        }
        if (!operand(i + 1, step.b) || !code(i + 2) || !isCompare(codes_[i + 2].command) || !jumpAt(i + 3, step))
            return false;
        step.kind = Step::Test;
        step.command = codes_[i + 2].command;
        step.length = 4;
        return true;
    }
    bool calculation(size_t i, Step& step) const {
        if (!operand(i, step.a) || !operand(i + 1, step.b) || !code(i + 2)) return false;
        Command command = codes_[i + 2].command;
        if (!isCalc(command) && !isCompare(command)) return false;
        step.kind = Step::PushCalc;
        step.command = command;
        step.length = 3;
        return true;
    }
    // The first one of a call, behind the place for its result.
    bool argument(size_t i, Step& step) const {
        if (!isNumber(i) || codes_[i].val != 0 || !calculation(i + 1, step)) return false;
        step.to = 1;
        step.length = 4;
        return true;
    }
    bool isNumber(size_t i) const {
        return is(i, Command::Push) && codes_[i].type == TypeInt && codes_[i].bRef == REF_IMMEDIATE;
    }
    // A function that isn't in this script, with what the caller does next: it keeps the result or drops it, too.
    bool callHost(size_t i, Step& step) const {
        if (!isNumber(i) || !is(i + 1, Command::Call) || !is(i + 2, Command::Pop)) return false;
        const int64_t argNum = codes_[i].val, function = codes_[i + 1].val, popped = codes_[i + 2].val - argNum - 3;
        if (argNum < 0 || argNum > FunctionUtil::FunctionBinder::MaxArgNum || (popped != 0 && popped != 1))
            return false;
        if (function < 0 || function >= static_cast<int64_t>(data_.funcTable.size())) return false;
        if (data_.funcTable[static_cast<size_t>(function)].bInScript) return false;
        step.kind = Step::CallHost;
        step.length = 3;
        step.to = static_cast<int32_t>(function);
        step.a.idx = static_cast<int32_t>(argNum);
        step.b.idx = static_cast<int32_t>(popped);
        return true;
    }
    // A function of this script that gets as many arguments as it wants.
    bool call(size_t i, Step& step) const {
        if (!isNumber(i)) return false;
        const ByteCode &count = codes_[i], *op = code(i + 1);
        if (!op || op->command != Command::Call || op->val < 0 ||
            op->val >= static_cast<int64_t>(data_.funcTable.size()))
            return false;
        const FunctionDefine& function = data_.funcTable[static_cast<size_t>(op->val)];
        if (!function.bInScript || function.argc != count.val) return false;
        step.kind = Step::Call;
        step.length = 2;
        step.to = function.bcc;
        step.a.value = {{count.val}, TypeInt};
        // It begins with the number of its variables and a 0 for each.
        auto body = static_cast<size_t>(function.bcc);
        if (!isNumber(body)) return true;
        int64_t locals = codes_[body].val;
        if (locals < 0 || locals > Step::MostLocals) return true;
        for (int64_t i = 1; i <= locals; ++i) {
            const size_t at = body + static_cast<size_t>(i);
            if (!isNumber(at) || codes_[at].val != 0) return true;
        }
        step.b = {{{locals}, TypeInt}, REF_IMMEDIATE, static_cast<int32_t>(locals) + 1};
        step.to += step.b.idx;
        return true;
    }
    // To the function's end, which drops its variables.
    bool leave(size_t i, Step& step) const {
        if (!is(i, Command::Return) || !is(i + 1, Command::Jump)) return false;
        auto end = static_cast<size_t>(codes_[i + 1].val);
        if (!is(end, Command::Pop) || !is(end + 1, Command::Ret)) return false;
        if (codes_[end].val < 0 || codes_[end].val > Step::MostPopped) return false;
        step.kind = step.a.bRef == REF_IMMEDIATE && step.a.value.type == TypeNull ? Step::Leave : Step::LeaveWith;
        step.to = static_cast<int32_t>(codes_[end].val);
        return true;
    }
    bool leaveCalc(size_t i, Step& step) const {
        if ((!isCalc(codes_[i].command) && !isCompare(codes_[i].command)) || !leave(i + 1, step)) return false;
        step.kind = Step::LeaveCalc;
        step.command = codes_[i].command;
        return true;
    }
    Step alone(const ByteCode& op) const {
        Step step;
        step.command = op.command;
        step.to = static_cast<int32_t>(op.val);
        size_t i = static_cast<size_t>(&op - codes_.data());
        switch (op.command) {
        case Command::Label: step.kind = Step::Label; break;
        case Command::Jump: step.kind = Step::Jump; break;
        case Command::Pop: step.kind = Step::Pop; break;
        case Command::Assign: step.kind = Step::Store; break;
        case Command::Push:
        case Command::PushArg:
            if (!operand(i, step.a)) break;
            step.kind =
                op.command == Command::Push && step.a.bRef != REF_IMMEDIATE ? Step::PushVariable : Step::PushValue;
            break;
        default:
            if (isCalc(op.command) || isCompare(op.command)) step.kind = Step::Calc;
        }
        return step;
    }

    const ScriptData& data_;
    const std::vector<ByteCode>& codes_;
};

using Cell = BCInterpreter::Cell;

inline bool isWhole(const Cell& a, const Cell& b) { return a.type == TypeInt && b.type == TypeInt; }
inline bool isNumber(const Cell& c) { return c.type == TypeInt || c.type == TypeFloat; }
inline double numberOf(const Cell& c) { return c.type == TypeInt ? static_cast<double>(c.i64) : c.f64; }

template <typename T>
inline bool compare(Command command, T a, T b) {
    switch (command) {
    case Command::Eq: return a == b;
    case Command::Neq: return a != b;
    case Command::LL: return a < b;
    case Command::LE: return a <= b;
    case Command::GL: return !(a <= b);
    default: return !(a < b);
    }
}

// These answer false where it is no plain arithmetic. `out` may be one of the two.
[[gnu::always_inline]] inline bool compareInto(Command command, const Cell& a, const Cell& b, bool& out) {
    if (isWhole(a, b))
        out = compare(command, a.i64, b.i64);
    else if (isNumber(a) && isNumber(b))
        out = compare(command, numberOf(a), numberOf(b));
    else
        return false;
    return true;
}

[[gnu::always_inline]] inline bool calculate(Command command, const Cell& a, const Cell& b, Cell& out) {
    if (command >= Command::Eq) {
        bool holds = false;
        if (!compareInto(command, a, b, holds)) return false;
        out.i64 = holds;
        out.type = TypeInt;
        return true;
    }
    if (isWhole(a, b) && command != Command::Div) {
        auto l = static_cast<uint64_t>(a.i64), r = static_cast<uint64_t>(b.i64);
        out.i64 = static_cast<int64_t>(command == Command::Add ? l + r : command == Command::Sub ? l - r : l * r);
        out.type = TypeInt;
        return true;
    }
    if (!isNumber(a) || !isNumber(b)) return false;
    double l = numberOf(a), r = numberOf(b);
    if (command == Command::Div && r == 0) return false;
    out.f64 = command == Command::Add    ? l + r
              : command == Command::Sub  ? l - r
              : command == Command::Mult ? l * r
                                         : l / r;
    out.type = TypeFloat;
    return true;
}

}

std::vector<Step> stepsOf(const ScriptData& data) {
    Steps steps(data);
    std::vector<Step> all;
    all.reserve(data.byteCodeList.size());
    for (size_t i = 0; i < data.byteCodeList.size(); ++i) all.push_back(steps.at(i));
    return all;
}

// --- running them

// The stack's numbers are kept here as long as nothing else looks at them.
void BCInterpreterV100::runSteps(int64_t most) {
    const Step* steps = data_->steps.data();
    const auto end = static_cast<uint32_t>(data_->steps.size());
    const int32_t *globals = globalValLinkList_.data(), *constants = constValLinkList_.data();
    const auto firstConstant = static_cast<int32_t>(common_->names->globalValDict.size());
    Common& common = *common_;
    Cell* cells = common.stacks.data();
    auto room = static_cast<int>(common.stacks.size()) - MostPushed / 2;
    int num = common.curStackNum, frame = common.curStackStartIdx;
    auto pc = static_cast<uint32_t>(bcc_);

    auto place = [&](const Step::Operand& o) {
        return o.bRef == REF_REFER ? frame + o.idx
               : o.bRef == REF_ABS ? globals[o.idx]
                                   : constants[o.idx] + firstConstant;
    };
    auto isThere = [&](int32_t idx) { return static_cast<uint32_t>(idx) < static_cast<uint32_t>(num); };
    auto get = [&](const Step::Operand& o) -> const Cell* {
        if (o.bRef == REF_IMMEDIATE) return &o.value;
        int32_t idx = place(o);
        return isThere(idx) ? &cells[idx] : nullptr;
    };
    auto follow = [&](const Cell& c) -> const Cell* { // the variable that it stands for
        return c.bRef == REF_IMMEDIATE ? &c : isThere(c.index()) ? &cells[c.index()] : nullptr;
    };
    auto variable = [&](const Step::Operand& o) -> Cell* { // null also where it holds a text or an object
        int32_t idx = place(o);
        return isThere(idx) && cells[idx].type < TypeStrPtr ? &cells[idx] : nullptr;
    };
    // From the function, which has `used` cells of its own, to its caller.
    auto leave = [&](const Cell* value, int used) __attribute__((always_inline)) {
        int left = num - used;
        if (!value || value->type >= TypeStrPtr || left < 0 || frame < 3 || frame > left || isOuterFrame(frame))
            return false;
        int64_t to = frame - 4 - cells[frame - 3].i64;
        if (to < 0 || to >= num) return false;
        cells[to].i64 = value->i64;
        cells[to].type = value->type;
        cells[to].bRef = REF_IMMEDIATE;
        for (int i = left; i < num; ++i) release(cells[i]);
        num = left;
        pc = static_cast<uint32_t>(cells[frame - 1].index()) + 1;
        frame = cells[frame - 2].index();
        if (pc >= end || steps[pc].kind != Step::Pop) return true;
        left = num - steps[pc].to; // the caller's next step, always
        if (left < 0 || left > num) return true;
        while (num > left) release(cells[--num]);
        ++pc;
        return true;
    };

    for (; pc < end && num < room && most > 0; --most) {
        const Step& step = steps[pc];
        switch (step.kind) {
        case Step::AssignCalc: {
            Cell* to = variable(step.target);
            const Cell *a = get(step.a), *b = get(step.b);
            if (!to || !a || !b || !calculate(step.command, *a, *b, *to)) goto alone;
            break;
        }
        case Step::Assign: {
            Cell* to = variable(step.target);
            const Cell* a = get(step.a);
            if (!to || !a || a->type >= TypeStrPtr) goto alone;
            to->i64 = a->i64;
            to->type = a->type;
            break;
        }
        case Step::PushCalc: {
            const Cell *a = get(step.a), *b = get(step.b);
            const int at = num + step.to;
            if (!a || !b || !calculate(step.command, *a, *b, cells[at])) goto alone;
            cells[at].bRef = REF_IMMEDIATE;
            if (step.to) cells[num] = Cell{{0}, TypeInt};
            num = at + 1;
            break;
        }
        case Step::Test: {
            const Cell *a = get(step.a), *b = get(step.b);
            bool holds = false;
            if (!a || !b || !compareInto(step.command, *a, *b, holds)) goto alone;
            if (holds != step.jumpsIf) break;
            pc = static_cast<uint32_t>(step.to);
            continue;
        }
        case Step::TestOne: {
            const Cell* a = get(step.a);
            if (!a || !isNumber(*a)) goto alone;
            if ((a->type == TypeInt ? a->i64 != 0 : a->f64 != 0) != step.jumpsIf) break;
            pc = static_cast<uint32_t>(step.to);
            continue;
        }
        case Step::PushValue: {
            const Cell* a = get(step.a);
            if (!a || a->type >= TypeStrPtr) goto alone;
            cells[num] = *a;
            cells[num++].bRef = REF_IMMEDIATE;
            break;
        }
        case Step::PushVariable: cells[num++] = Cell{{place(step.a)}, TypeInt, step.a.bRef}; break;
        case Step::Calc: {
            if (num < 2) goto alone;
            const Cell *left = follow(cells[num - 2]), *right = follow(cells[num - 1]);
            Cell result;
            if (!left || !right || !calculate(step.command, *left, *right, result)) goto alone;
            cells[--num - 1] = result;
            break;
        }
        case Step::Store: {
            if (num < 2 || (cells[num - 2].bRef != REF_REFER && cells[num - 2].bRef != REF_ABS)) goto alone;
            const int32_t idx = cells[num - 2].index();
            const Cell* value = follow(cells[num - 1]);
            if (!isThere(idx) || cells[idx].type >= TypeStrPtr || !value || value->type >= TypeStrPtr) goto alone;
            cells[idx].i64 = value->i64;
            cells[idx].type = value->type;
            num -= 2;
            break;
        }
        case Step::Jump: pc = static_cast<uint32_t>(step.to); continue;
        case Step::Label: break;
        case Step::Call:
            cells[num] = step.a.value;
            cells[num + 1] = Cell{{frame}, TypeInt};
            cells[num + 2] = Cell{{pc + 1}, TypeInt};
            frame = num += 3;
            if (step.b.idx > 0) cells[num++] = step.b.value;
            for (int i = 1; i < step.b.idx; ++i) cells[num++] = Cell{{0}, TypeInt};
            pc = static_cast<uint32_t>(step.to);
            continue;
        case Step::CallHost: {
            const int result = num - step.a.idx - 1;
            const HostFunction* function = result >= 0 ? hostFunction(step.to, step.a.idx) : nullptr;
            if (!function) goto alone;
            common.curStackNum = num;
            common.curStackStartIdx = frame;
            bcc_ = static_cast<int32_t>(pc);
            callHost(*function, result);
            cells = common.stacks.data(); // it may have called back
            room = static_cast<int>(common.stacks.size()) - MostPushed / 2;
            for (const int left = result + 1 - step.b.idx; num > left;) release(cells[--num]);
            if (!attention_) break;
            pc += step.length;
            goto alone;
        }
        case Step::LeaveCalc: {
            if (num < 2) goto alone;
            const Cell *left = follow(cells[num - 2]), *right = follow(cells[num - 1]);
            Cell value;
            if (!left || !right || !calculate(step.command, *left, *right, value) || !leave(&value, step.to + 2))
                goto alone;
            continue;
        }
        case Step::Leave:
            if (num < 1 || !leave(follow(cells[num - 1]), step.to + 1)) goto alone;
            continue;
        case Step::LeaveWith:
            if (!leave(get(step.a), step.to)) goto alone;
            continue;
        case Step::Pop: {
            int left = num - step.to;
            if (step.to < 0 || left < 0) goto alone;
            for (int i = left; i < num; ++i) release(cells[i]);
            num = left;
            break;
        }
        case Step::Single: goto alone;
        }
        pc += step.length;
    }
alone:
    common.curStackNum = num;
    common.curStackStartIdx = frame;
    bcc_ = static_cast<int32_t>(pc);
}

}

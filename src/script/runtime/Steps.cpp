/*
 * Translates a script's instructions into steps that do the work of several at once, and runs
 * them. Steps recognizes the patterns, stepsOf builds one step for each instruction and binds it
 * to its function, and runSteps enters the chain, in which each function goes on to the next by a
 * tail call. The stack's depth and the frame travel as parameters and are written back by stop and
 * before a host call. A step that meets anything but plain numbers stops before it changes a cell,
 * with bcc_ on its first instruction, so that this one can be run alone.
 */
#include "script/runtime/Steps.h"
#include "script/runtime/BCInterpreterV100.h"

namespace Fennic {

// --- what belongs together

namespace {

using Cell = BCInterpreter::Cell;

// Matches patterns from any instruction on, not just from the start of a statement, so a jump into
// the middle of a pattern finds a step of its own there.
class Steps {
public:
    explicit Steps(const ScriptData& data) : data_(data), codes_(data.byteCodeList) {}

    // Long patterns come before the short ones they begin with: a Push that opens an assignment
    // must not end up as a mere push. A matcher that fails may leave fields filled in, so a later
    // one has to set those it relies on.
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
    bool operand(size_t i, Cell& to) const {
        const ByteCode* op = code(i);
        if (!op || (op->command != Command::Push && op->command != Command::PushArg)) return false;
        if (op->type != TypeInt && op->type != TypeFloat) return false;
        // For TypeFloat the same 64 bits are the number itself, so bRef has no meaning there and
        // is reset below.
        to = {{op->val}, op->type, op->bRef};
        if (op->type == TypeFloat) to.bRef = REF_IMMEDIATE;
        if (to.bRef == REF_IMMEDIATE) return true;
        // A place is used as a 32-bit index later; a number that would be cut short is left to the
        // interpreter.
        if (op->val != static_cast<int32_t>(op->val)) return false;
        if (op->bRef == REF_REFER) return true;
        // Stack::place looks globals and constants up in the link lists without a check, so their
        // numbers are bounded here. A place in the frame is known only at run time and is tested
        // then.
        const auto& names = op->bRef == REF_ABS ? data_.globalValDict : data_.constValDict;
        return op->bRef <= REF_CONST && op->val >= 0 && static_cast<size_t>(op->val) <= names.size();
    }
    bool variable(size_t i, Cell& to) const {
        return is(i, Command::Push) && operand(i, to) && (to.bRef == REF_REFER || to.bRef == REF_ABS);
    }

    // Takes `x = y` as Push x, Push y, Assign, and `x = y + 1` as Push x, Push y, Push 1, Add,
    // Assign: three and five instructions, by which the run functions move on.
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
        // If jumps where its condition fails and Unless where it holds, so one flag serves both.
        step.jumpsIf = codes_[i].command == Command::Unless;
        step.to = static_cast<int32_t>(codes_[i].val);
        return true;
    }
    // Either a single operand with a jump behind it, or two operands, a comparison and a jump. The
    // result of the comparison never gets to the stack.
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
        // The 0 reserves the result's cell. With `to` at 1, pushCalc puts the calculated value one
        // cell higher and the 0 below it.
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
        // The Pop counts the arguments, three cells of bookkeeping and perhaps the result. With 2
        // arguments, Pop 5 gives 0 and keeps the result, Pop 6 gives 1 and drops it. This step
        // never pushes the three cells, so they are taken off the count.
        const int64_t argNum = codes_[i].val, function = codes_[i + 1].val, popped = codes_[i + 2].val - argNum - 3;
        if (argNum < 0 || argNum > FunctionUtil::FunctionBinder::MaxArgNum || (popped != 0 && popped != 1))
            return false;
        if (function < 0 || function >= static_cast<int64_t>(data_.funcTable.size())) return false;
        if (data_.funcTable[static_cast<size_t>(function)].bInScript) return false;
        step.kind = Step::CallHost;
        step.length = 3;
        step.to = static_cast<int32_t>(function);
        step.a.i64 = argNum;
        step.b.i64 = popped;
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
        // Only a matching count is folded; a call with more or fewer arguments is left to the
        // interpreter.
        if (!function.bInScript || function.argc != count.val) return false;
        step.kind = Step::Call;
        step.length = 2;
        step.to = function.bcc;
        step.a = {{count.val}, TypeInt};
        // It begins with the number of its variables and a 0 for each.
        auto body = static_cast<size_t>(function.bcc);
        // From here on the call itself is settled. Where the body begins in another way, step.b
        // isn't set, and the call enters at the function's first instruction.
        if (!isNumber(body)) return true;
        int64_t locals = codes_[body].val;
        if (locals < 0 || locals > Step::MostLocals) return true;
        for (int64_t i = 1; i <= locals; ++i) {
            const size_t at = body + static_cast<size_t>(i);
            if (!isNumber(at) || codes_[at].val != 0) return true;
        }
        step.b = {{locals}, TypeInt};
        // Skips the pushes that the call does itself: with bcc 40 and 2 variables, Push 2, Push 0,
        // Push 0 are passed over and the body starts at 43.
        step.to += static_cast<int32_t>(locals) + 1;
        return true;
    }
    // To the function's end, which drops its variables.
    bool leave(size_t i, Step& step) const {
        if (!is(i, Command::Return) || !is(i + 1, Command::Jump)) return false;
        auto end = static_cast<size_t>(codes_[i + 1].val);
        if (!is(end, Command::Pop) || !is(end + 1, Command::Ret)) return false;
        if (codes_[end].val < 0 || codes_[end].val > Step::MostPopped) return false;
        // An operand in step.a means that the value was never pushed. That changes how many cells
        // the run function has to drop.
        step.kind = step.a.bRef == REF_IMMEDIATE && step.a.type == TypeNull ? Step::Leave : Step::LeaveWith;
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
        // The index comes from the address, so `op` must be an element of codes_ and not a copy.
        size_t i = static_cast<size_t>(&op - codes_.data());
        switch (op.command) {
        case Command::Label: step.kind = Step::Label; break;
        case Command::Jump: step.kind = Step::Jump; break;
        case Command::Pop: step.kind = Step::Pop; break;
        case Command::Assign: step.kind = Step::Store; break;
        case Command::Push:
        case Command::PushArg:
            if (!operand(i, step.a)) break;
            // Push of a variable leaves a reference that an Assign can write through, while
            // PushArg takes the variable's value at this moment.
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

inline bool isWhole(const Cell& a, const Cell& b) { return a.type == TypeInt && b.type == TypeInt; }

// One bit each for less, equal, greater and what has no order, from Eq on.
constexpr uint8_t holdsFor[] = {0b0010, 0b1101, 0b0001, 0b0011, 0b1100, 0b1110};

template <typename T>
inline bool compare(Command command, T a, T b) {
    // The order picks a bit of holdsFor: 2 against 5 gives 0, and bit 0 is set for LL, LE and Neq.
    // A NaN on either side gives 3, where Neq, GL and GE hold.
    const int order = a < b ? 0 : a == b ? 1 : a > b ? 2 : 3;
    return holdsFor[static_cast<int>(command) - static_cast<int>(Command::Eq)] >> order & 1;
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

// Sets value and type but not bRef, so a caller that writes into a used cell has to see to that.
// Depends on the comparisons coming after the calculations in Command.
[[gnu::always_inline]] inline bool calculate(Command command, const Cell& a, const Cell& b, Cell& out) {
    if (command >= Command::Eq) {
        bool holds = false;
        if (!compareInto(command, a, b, holds)) return false;
        out.i64 = holds;
        out.type = TypeInt;
        return true;
    }
    if (isWhole(a, b) && command != Command::Div) {
        // Unsigned, so that an overflow wraps round instead of being undefined behaviour.
        auto l = static_cast<uint64_t>(a.i64), r = static_cast<uint64_t>(b.i64);
        out.i64 = static_cast<int64_t>(command == Command::Add ? l + r : command == Command::Sub ? l - r : l * r);
        out.type = TypeInt;
        return true;
    }
    if (!isNumber(a) || !isNumber(b)) return false;
    // Division comes here for whole numbers too: 7 / 2 is 3.5. A divisor of 0 answers false and
    // leaves the case to the interpreter.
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

// --- running them

// What the steps share. Each goes straight on to the next one, so the numbers that all of them change stay in
// registers.
struct StepMachine {
    // The initializers below use the members above them, so their order matters.
    BCInterpreterV100& script;
    int64_t mostJumps;
    BCInterpreterV100::Common& common = *script.common_;
    const Step* steps = script.data_->steps.data();
    const Step* end = steps + script.data_->byteCodeList.size();
    const int32_t *globals = script.globalValLinkList_.data(), *constants = script.constValLinkList_.data();
    // The constants lie behind the globals on the stack, so their places are counted from here.
    int32_t firstConstant = static_cast<int32_t>(common.names->globalValDict.size());
    int room = 0;

    Cell* cells() { // which may have moved
        // The margin lets a step test `num >= room` once and then push several cells. A call
        // pushes the most, up to 4 + MostLocals, and the margin has to cover that. Until this has
        // run, room is 0 and each push stops.
        room = static_cast<int>(common.stacks.size()) - BCInterpreterV100::MostPushed / 2;
        return common.stacks.data();
    }
    void keep(const Step* step, int num, int frame) {
        common.curStackNum = num;
        common.curStackStartIdx = frame;
        script.bcc_ = static_cast<int32_t>(step - steps);
    }
    void release(const Cell& c) { script.release(c); }
    bool isOuterFrame(int frame) const { return script.isOuterFrame(frame); }
    bool isAttentive() const { return script.attention_; }

    // False: it isn't the game's, or the script waits for it.
    bool callHost(const Step& step, int num) {
        const auto argNum = static_cast<int>(step.a.i64);
        // The result's cell lies right below the arguments: with num 10 and 2 arguments it is cell
        // 7.
        const int result = num - argNum - 1;
        const auto* function = result >= 0 ? script.hostFunction(step.to, argNum) : nullptr;
        if (function) script.callHost(*function, result);
        return function;
    }
};

namespace {

// The cells as one step sees them.
struct Stack {
    StepMachine& m;
    Cell* cells;
    int num, frame;

    // Turns an operand's number into a place on the whole stack. Must not be given an immediate,
    // which would be looked up as a constant.
    int32_t place(const Cell& operand) const {
        return operand.bRef == REF_REFER ? frame + operand.index()
               : operand.bRef == REF_ABS ? m.globals[operand.index()]
                                         : m.constants[operand.index()] + m.firstConstant;
    }
    // One comparison covers both ends, since a negative index becomes a huge unsigned number.
    bool isThere(int32_t idx) const { return static_cast<uint32_t>(idx) < static_cast<uint32_t>(num); }
    const Cell* get(const Cell& operand) const {
        if (operand.bRef == REF_IMMEDIATE) return &operand;
        const int32_t idx = place(operand);
        return isThere(idx) ? &cells[idx] : nullptr;
    }
    const Cell* top(int below = 0) const { // or the variable that it stands for
        if (num <= below) return nullptr;
        const Cell& c = cells[num - 1 - below];
        // A reference on the stack already holds a place on the whole stack, so no frame is added,
        // unlike in get().
        return c.bRef == REF_IMMEDIATE ? &c : isThere(c.index()) ? &cells[c.index()] : nullptr;
    }
    Cell* variable(int32_t idx) const { // null also where it holds a text or an object
        return isThere(idx) && cells[idx].type < TypeStrPtr ? &cells[idx] : nullptr;
    }
    [[gnu::always_inline]] void drop(int to) {
        while (num > to) m.release(cells[--num]);
    }

    // From a function, which has `used` cells of its own, to its caller's next step. Null: it is no plain return.
    [[gnu::always_inline]] const Step* leave(const Cell* value, int used) {
        const int left = num - used;
        // Below the frame lie the argument count, the caller's frame and the place of the Call.
        // Fewer than three cells there, or an outer frame, means there is no caller here to go
        // back to.
        if (!value || value->type >= TypeStrPtr || left < 0 || frame < 3 || frame > left || m.isOuterFrame(frame))
            return nullptr;
        // For a call with 2 arguments made at num 10, the frame is 13, the count is in cell 10 and
        // the result goes to 13 - 4 - 2 = 7. The saved place is that of the Call itself, hence the
        // + 1.
        const int64_t to = frame - 4 - cells[frame - 3].i64, next = int64_t{cells[frame - 1].index()} + 1;
        if (to < 0 || to >= num || next < 0 || next > m.end - m.steps) return nullptr;
        // Must come before drop(): `value` may point into the cells that are about to be released.
        cells[to] = {{value->i64}, value->type};
        const Step* step = m.steps + next;
        const int callers = cells[frame - 2].index();
        drop(left);
        frame = callers;
        // The caller's Pop of arguments and bookkeeping is done here too, which saves a step. A
        // Pop that asks for more than there is goes on as a step of its own and stops there.
        if (step->kind != Step::Pop || step->to < 0 || step->to > num) return step;
        drop(num - step->to); // what it always does next
        return step + 1;
    }
};

#define STEP(name) void name(StepMachine& m, const Step* step, Cell* cells, int num, int frame)
// musttail requires the same signature in caller and callee, which STEP provides. As ordinary
// calls, the steps of a long loop would pile up on the native stack until it overflowed.
#define GO_ON [[clang::musttail]] return

// The way out of the chain: it writes the position and the stack's state back and doesn't go on.
// The caller passes the step that has not been run yet.
STEP(stop) {
    (void)cells;
    m.keep(step, num, frame);
}

STEP(assignCalc) {
    const Stack s{m, cells, num, frame};
    Cell* to = s.variable(s.place(step->target));
    const Cell *a = s.get(step->a), *b = s.get(step->b);
    // calculate() writes into the variable only when it succeeds, so stopping here leaves it as it
    // was.
    if (!to || !a || !b || !calculate(step->command, *a, *b, *to)) GO_ON stop(m, step, cells, num, frame);
    step += 5;
    GO_ON step->run(m, step, cells, num, frame);
}

STEP(assign) {
    const Stack s{m, cells, num, frame};
    Cell* to = s.variable(s.place(step->target));
    const Cell* a = s.get(step->a);
    // Texts and objects need more than a copy of their bits, so both the old and the new value
    // must be plain.
    if (!to || !a || a->type >= TypeStrPtr) GO_ON stop(m, step, cells, num, frame);
    to->i64 = a->i64;
    to->type = a->type;
    step += 3;
    GO_ON step->run(m, step, cells, num, frame);
}

STEP(pushCalc) {
    const Stack s{m, cells, num, frame};
    const Cell *a = s.get(step->a), *b = s.get(step->b);
    const int at = num + step->to;
    if (num >= m.room || !a || !b || !calculate(step->command, *a, *b, cells[at]))
        GO_ON stop(m, step, cells, num, frame);
    // The cell may have held a reference before, and calculate() leaves that mark in place.
    cells[at].bRef = REF_IMMEDIATE;
    if (step->to) cells[num] = Cell{{0}, TypeInt};
    num = at + 1;
    step += step->length;
    GO_ON step->run(m, step, cells, num, frame);
}

STEP(test) {
    const Stack s{m, cells, num, frame};
    const Cell *a = s.get(step->a), *b = s.get(step->b);
    bool holds = false;
    // Counts whether or not the jump is taken. With mostJumps at 1, the first test runs and the
    // second stops. A loop has to pass a jump, a test or a call, so the limit ends an endless one
    // as well.
    if (!a || !b || --m.mostJumps < 0 || !compareInto(step->command, *a, *b, holds))
        GO_ON stop(m, step, cells, num, frame);
    step = holds == step->jumpsIf ? m.steps + step->to : step + 4;
    GO_ON step->run(m, step, cells, num, frame);
}

STEP(testOne) {
    const Stack s{m, cells, num, frame};
    const Cell* a = s.get(step->a);
    if (!a || --m.mostJumps < 0 || !isNumber(*a)) GO_ON stop(m, step, cells, num, frame);
    const bool holds = a->type == TypeInt ? a->i64 != 0 : a->f64 != 0;
    step = holds == step->jumpsIf ? m.steps + step->to : step + 2;
    GO_ON step->run(m, step, cells, num, frame);
}

STEP(pushValue) {
    const Stack s{m, cells, num, frame};
    const Cell* a = s.get(step->a);
    if (num >= m.room || !a || a->type >= TypeStrPtr) GO_ON stop(m, step, cells, num, frame);
    cells[num++] = {{a->i64}, a->type};
    ++step;
    GO_ON step->run(m, step, cells, num, frame);
}

STEP(pushVariable) {
    const Stack s{m, cells, num, frame};
    if (num >= m.room) GO_ON stop(m, step, cells, num, frame);
    // The place is worked out now, with the present frame, so the reference stays right when a
    // call changes the frame.
    cells[num++] = {{s.place(step->a)}, TypeInt, step->a.bRef};
    ++step;
    GO_ON step->run(m, step, cells, num, frame);
}

STEP(calc) {
    const Stack s{m, cells, num, frame};
    const Cell *left = s.top(1), *right = s.top();
    // Built apart because `left` may be a variable that the stack only refers to; writing there
    // would change the variable.
    Cell result;
    if (!left || !right || !calculate(step->command, *left, *right, result)) GO_ON stop(m, step, cells, num, frame);
    // With num 5 the operands are cells 3 and 4; num becomes 4 and the result replaces cell 3.
    cells[--num - 1] = result;
    ++step;
    GO_ON step->run(m, step, cells, num, frame);
}

STEP(store) {
    const Stack s{m, cells, num, frame};
    // The cell below the value must refer to a variable; a reference to a constant is refused
    // here.
    if (num < 2 || (cells[num - 2].bRef != REF_REFER && cells[num - 2].bRef != REF_ABS))
        GO_ON stop(m, step, cells, num, frame);
    Cell* to = s.variable(cells[num - 2].index());
    const Cell* value = s.top();
    if (!to || !value || value->type >= TypeStrPtr) GO_ON stop(m, step, cells, num, frame);
    to->i64 = value->i64;
    to->type = value->type;
    num -= 2;
    ++step;
    GO_ON step->run(m, step, cells, num, frame);
}

STEP(jump) {
    if (--m.mostJumps < 0) GO_ON stop(m, step, cells, num, frame);
    step = m.steps + step->to;
    GO_ON step->run(m, step, cells, num, frame);
}

STEP(label) {
    ++step;
    GO_ON step->run(m, step, cells, num, frame);
}

STEP(call) {
    if (num >= m.room || --m.mostJumps < 0) GO_ON stop(m, step, cells, num, frame);
    // Argument count, caller's frame and the place of the Call, in the order in which Stack::leave
    // reads them. The step starts at the Push of the count, so + 1 is the Call.
    cells[num] = step->a;
    cells[num + 1] = Cell{{frame}, TypeInt};
    cells[num + 2] = Cell{{step - m.steps + 1}, TypeInt};
    frame = num += 3;
    // Does the pushes that Steps::call skipped. The count goes into the cell at the frame and the
    // variables follow it.
    if (step->b.type == TypeInt) {
        cells[num++] = step->b;
        for (int64_t i = step->b.i64; i > 0; --i) cells[num++] = Cell{{0}, TypeInt};
    }
    step = m.steps + step->to;
    GO_ON step->run(m, step, cells, num, frame);
}

STEP(callHost) {
    // The function may run other code of this script, which needs the true state of the stack, so
    // it is written back before the call.
    m.keep(step, num, frame);
    if (!m.callHost(*step, num)) GO_ON stop(m, step, cells, num, frame);
    Stack s{m, m.cells(), num, frame}; // it may have called back
    s.drop(num - static_cast<int>(step->a.i64 + step->b.i64));
    step += 3;
    // Checked only after the call is finished and `step` has moved on, so the script resumes
    // behind it and doesn't call twice.
    if (m.isAttentive()) GO_ON stop(m, step, s.cells, s.num, frame);
    GO_ON step->run(m, step, s.cells, s.num, frame);
}

STEP(leave) {
    Stack s{m, cells, num, frame};
    // The value is on the stack, above the cells that the Pop counts, hence one more. leaveWith
    // has nothing extra there and leaveCalc has its two operands.
    const Step* next = s.leave(s.top(), step->to + 1);
    if (!next) GO_ON stop(m, step, cells, num, frame);
    GO_ON next->run(m, next, cells, s.num, s.frame);
}

STEP(leaveWith) {
    Stack s{m, cells, num, frame};
    const Step* next = s.leave(s.get(step->a), step->to);
    if (!next) GO_ON stop(m, step, cells, num, frame);
    GO_ON next->run(m, next, cells, s.num, s.frame);
}

STEP(leaveCalc) {
    Stack s{m, cells, num, frame};
    const Cell *left = s.top(1), *right = s.top();
    Cell value;
    const bool isPlain = left && right && calculate(step->command, *left, *right, value);
    // `value` is a local cell, so dropping both operands can't touch it.
    const Step* next = isPlain ? s.leave(&value, step->to + 2) : nullptr;
    if (!next) GO_ON stop(m, step, cells, num, frame);
    GO_ON next->run(m, next, cells, s.num, s.frame);
}

STEP(pop) {
    Stack s{m, cells, num, frame};
    // A negative count or one beyond the stack's depth stops before a cell is released.
    if (step->to < 0 || step->to > num) GO_ON stop(m, step, cells, num, frame);
    s.drop(num - step->to);
    ++step;
    GO_ON step->run(m, step, cells, s.num, frame);
}

// Indexed by Step::Kind: a new kind needs its function at the same position here.
constexpr decltype(Step::run) runs[] = {
    stop,      assignCalc,   assign, pushCalc, test, testOne, // in the order of Kind
    pushValue, pushVariable, calc,   store,    jump, label,   call, callHost, leave, leaveWith, leaveCalc, pop};

#undef STEP
#undef GO_ON

}

std::vector<Step> stepsOf(const ScriptData& data) {
    Steps steps(data);
    const auto end = static_cast<int32_t>(data.byteCodeList.size());
    // One more than there are instructions, so that running off the end, or a jump right behind
    // the last one, still finds a step.
    std::vector<Step> all(data.byteCodeList.size() + 1);
    for (int32_t i = 0; i < end; ++i) all[static_cast<size_t>(i)] = steps.at(static_cast<size_t>(i));
    for (Step& step : all) {
        const bool isJump =
            step.kind == Step::Jump || step.kind == Step::Test || step.kind == Step::TestOne || step.kind == Step::Call;
        // The run functions jump without a check, so a target outside is caught here once. `end`
        // itself is allowed because of the additional step.
        if (isJump && (step.to < 0 || step.to > end)) step.kind = Step::Single; // to nowhere
        step.run = runs[step.kind];
    }
    return all;
}

void BCInterpreterV100::runSteps(int64_t mostJumps) {
    // The cast turns a negative bcc_ into a huge number, so this refuses it too.
    if (static_cast<size_t>(bcc_) >= data_->steps.size()) return;
    StepMachine machine{*this, mostJumps};
    // Sets room as well, so it has to come before the first step runs.
    Cell* cells = machine.cells();
    const Step* first = machine.steps + bcc_;
    first->run(machine, first, cells, common_->curStackNum, common_->curStackStartIdx);
}

}

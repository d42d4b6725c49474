#pragma once
#include "script/ConstValue.h"
#include "script/FunctionCallMediator.h"
#include "script/runtime/BCMessageLocalizer.h"
#include "script/runtime/ByteCode.h"
#include <deque>

namespace Fennic {

class BCInterpreter;
class BCInterpreterBuilder;
struct Step;

struct DivisionByZero : std::runtime_error {
    DivisionByZero() : std::runtime_error("Attempted to divide by zero.") {}
};
struct NotImplemented : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// All that a compiled script consists of. Read once and shared by everybody who runs it.
struct ScriptData {
    ScriptData();
    ~ScriptData();

    std::string scriptName;
    int32_t version = 0;
    std::vector<ByteCode> byteCodeList;
    std::vector<Step> steps; // one for each instruction
    std::vector<std::string> constStringTable;
    std::vector<FunctionDefine> funcTable;
    std::vector<std::string> importList;
    base::OrderedMap<std::string, int32_t> globalValDict, constValDict; // by the script's own numbers, from 1
    std::vector<LineTableData> scriptLineTable;
    std::unordered_map<uint64_t, int32_t> jumpToBccDict; // scope and label, as hashes
};

// Texts and objects that a running script makes. Cells refer to them by place, and count.
template <typename T>
class Slots {
public:
    int32_t add(T value) {
        if (free_.empty()) {
            slots_.push_back({std::move(value), 1});
            return static_cast<int32_t>(slots_.size() - 1);
        }
        int32_t idx = free_.front();
        free_.pop_front();
        slots_[idx] = {std::move(value), 1};
        return idx;
    }
    bool has(int32_t idx) const { return idx >= 0 && static_cast<size_t>(idx) < slots_.size(); }
    const T& get(int32_t idx) const { return slots_[idx].value; }
    size_t size() const { return slots_.size(); }
    int addRef(int32_t idx) { return ++slots_[idx].refCount; }
    int release(int32_t idx) {
        if (slots_[idx].refCount <= 0) return 0; // a damaged script may pop what it never held
        int left = --slots_[idx].refCount;
        if (left == 0) free_.push_back(idx);
        return left;
    }

private:
    struct Slot {
        T value;
        int refCount;
    };
    std::vector<Slot> slots_;
    std::deque<int32_t> free_; // in the order in which they were given back
};

// Runs a compiled script, a step in each frame: until it waits, ends or fails. A script and all that it imports share
// one stack, one set of variables and one error text.
//
// The stack begins with the global variables and the constants. A call looks like this, from below:
//
//     result · arguments · their number · the caller's frame · the caller's instruction | locals …
//                                                                                       ^ the frame begins
class BCInterpreter {
public:
    enum State {
        StateContinue, // it waits: step again in the next frame
        StateSuspend,
        StateEnd,
        StateError
    };
    struct Cell {
        union {
            int64_t i64 = 0;
            double f64;
        };
        Type type = TypeNull;
        uint8_t bRef = REF_IMMEDIATE; // else the number is the place of the cell that it stands for

        int32_t index() const { return static_cast<int32_t>(i64); }
    };
    static constexpr int MostCells = 1 << 20; // a function that calls itself without end stops here
    using ExceptionCallback = std::function<void(const std::string& text, std::exception_ptr e)>;

    BCInterpreter();
    virtual ~BCInterpreter();
    BCInterpreter(const BCInterpreter&) = delete;
    BCInterpreter& operator=(const BCInterpreter&) = delete;

    virtual bool init(base::ByteView byteCodeList, std::function<void()> callback, int stackNum) = 0;
    virtual std::unique_ptr<BCInterpreter> createClone() const = 0; // of the script alone
    std::unique_ptr<BCInterpreter> createLinkedClone() const;       // with imports and variables, ready to run

    // Between `init` and `importLink`. A name that is given twice is refused.
    void setupConstValue(const ConstValues& values);
    // Links the script with what it imports, whose top-level code runs here, once.
    bool importLink(const BCInterpreterBuilder& builder, std::string& error);

    State play();
    ScrArg callFromOuter(std::string_view funcName, std::span<const ScrArg> argv);

    const std::string& getErrorStr() const { return common_->lastErrorStr; }
    const std::string& ScriptName() const { return data_->scriptName; }
    const ScriptData& Data() const { return *data_; }
    bool ReadyPlay() const { return bReadyPlay_; }
    bool Finish() const { return bFinish_; }
    int Bcc() const { return bcc_; }
    std::string place() const; // "story_roof:12", with the function of another script that it is in
    void setBcc(int32_t bcc) { bcc_ = bcc; }
    void ExcptionCallback(ExceptionCallback callback) { excptionCallback_ = std::move(callback); }
    void setFunctionCallMediator(std::shared_ptr<FunctionUtil::FunctionCallMediator> mediator) {
        common_->functionCallMediator = std::move(mediator);
    }
    const std::shared_ptr<FunctionUtil::FunctionCallMediator>& getFunctionCallMediator() const {
        return common_->functionCallMediator;
    }
    void setMessageLocalizer(std::shared_ptr<BCMessageLocalizer> localizer) {
        common_->messageLocalizer = std::move(localizer);
    }

protected:
    struct FunctionInfo {
        int ownerIdx;
        int32_t bcc;
        uint8_t argc;
    };
    // What the linked scripts know by name; the same for all copies.
    struct Names {
        std::unordered_map<std::string, FunctionInfo> funcDict;
        std::unordered_map<std::string, int32_t> globalValDict, constValDict;
    };
    struct Common {
        std::vector<Cell> stacks;
        int curStackNum = 0, curStackStartIdx = 0;
        Slots<std::string> refStrings;
        Slots<base::Value> objects;
        std::vector<BCInterpreter*> importObjList; // by owner index; the first one is the root
        std::vector<std::unique_ptr<BCInterpreter>> imports;
        std::shared_ptr<Names> names = std::make_shared<Names>();
        std::string lastErrorStr;
        std::shared_ptr<FunctionUtil::FunctionCallMediator> functionCallMediator;
        std::shared_ptr<BCMessageLocalizer> messageLocalizer;
    };
    struct Linking {
        const BCInterpreterBuilder& builder;
        int ownerCount = 0;
        std::vector<int> runOrderList;
        std::vector<std::string> parentNames;
        std::string& error;
    };
    // Why the step loop looks up from its instructions.
    enum Attention : uint8_t { Waiting = 1, Returned = 2, Nothing = 4 };

    virtual State dispatch() = 0;
    virtual void exceptionHandler(std::exception_ptr e) = 0;

    // --- cells. Each may move when one is pushed.
    Cell& cell(int64_t idx) {
        if (idx < 0 || idx >= common_->curStackNum) throw std::out_of_range("There is no such cell.");
        return common_->stacks[static_cast<size_t>(idx)];
    }
    Cell& top(int below = 0) { return cell(common_->curStackNum - 1 - below); }
    Cell& followed(Cell& c) { return c.bRef == REF_IMMEDIATE ? c : cell(c.index()); }
    static constexpr int MostPushed = 32; // by instructions that run as one
    void growStack();
    void pushStack(const Cell& c) {
        if (common_->curStackNum == static_cast<int>(common_->stacks.size())) growStack();
        common_->stacks[static_cast<size_t>(common_->curStackNum++)] = c;
    }
    void pushStack(int64_t value) { pushStack(Cell{{value}, TypeInt}); }
    void pushNewRefString(std::string text);
    void pushStackObj(base::Value object);
    void pushArgument(const ScrArg& value);
    void popStack(int64_t popNum);
    void cutStack(int num); // down to so many cells
    void addRef(const Cell& c) {
        if (c.type >= TypeStrPtr) addRefOf(c);
    }
    void release(const Cell& c) {
        if (c.type >= TypeStrPtr) releaseOf(c);
    }
    int64_t stackIndex(int64_t idx, uint8_t bRef); // -1 after an error

    bool isExistString(int64_t strptr) const;
    std::string getStringFromPtr(int64_t strptr) const;
    bool isTrue(const Cell& c) const;

    using HostFunction = FunctionUtil::FunctionBinder::Proxy;
    const HostFunction* hostFunction(int32_t funcIdx, int argNum); // of the game, with its answer at once; or null
    void callHost(const HostFunction& function, int resultIdx);    // with the cells above that one
    void commandCallCore(int32_t funcIdx);
    void commandRet();
    void showMessage(int32_t id);
    bool isWaiting(); // goes on with what the script waits for
    bool isOuterFrame(int frame) const { return frame == outerCall_.frame; }

    void exception(const char* funcName, const std::string& comment); // stops the script for good
    std::optional<int32_t> line() const;                              // of the present instruction
    std::string runtimeException(const std::string& title) const;     // with script and line

    std::shared_ptr<Common> own_; // of a root; its imports use it too
    Common* common_;
    std::shared_ptr<ScriptData> data_ = std::make_shared<ScriptData>();
    int32_t bcc_ = 0; // the present instruction
    int ownerIdx_ = 0;
    uint8_t attention_ = 0;
    bool bReadyPlay_ = false, bFinish_ = false, bExceptionStop_ = false;
    std::function<void()> callback_;
    ExceptionCallback excptionCallback_;
    std::vector<int32_t> globalValLinkList_, constValLinkList_; // own number → the shared one

private:
    // A function that this script runs for another one, or for the game.
    struct OuterCall {
        int frame = -1; // none
        int32_t bcc = 0;
        bool isFinish = false;
    };

    void addRefOf(const Cell& c);
    void releaseOf(const Cell& c);
    bool importLink(Linking& linking, Common& common);
    bool linkImport(Linking& linking, const std::string& name);
    void registerFunctions();
    void pushInitialValues();
    std::unique_ptr<BCInterpreter> linkedCopy(const BCInterpreter& of, Common& common) const;

    const FunctionDefine* ownFunction(std::string_view name) const;
    void enterFunction(int32_t bcc); // below the cells that the caller has pushed
    void callOuterFunction(const std::string& funcName, int argTopIdx, int argNum);
    bool callOuterScriptFunction(std::string_view funcName, int argNum);
    void beginOuterCall(int32_t bcc);
    void endOuterCall();
    bool isRunning() const;
    void setArgument(int k, const Cell& c);
    void writeReturnValue(const ScrArg* ret);
    void writeAnswer(const ScrArg& answer, int64_t resultIdx);
    ScrArg toScrArg(const Cell& c) const;

    std::array<ScrArg, FunctionUtil::FunctionBinder::MaxArgNum> args_;
    struct FoundFunction {
        uint64_t version = 0; // of the binder that it was found in
        int argNum = 0;
        const HostFunction* function = nullptr;
    };
    std::vector<FoundFunction> foundFunctions_; // by their place in the script's table
    std::unordered_map<std::string, Cell> constValParamDict_;
    BCInterpreter* activeOuterInterpreter_ = nullptr; // runs a function for this one
    OuterCall outerCall_;                             // what this one runs for another
    FunctionUtil::WaitingCall outerRunningFunction_;
    engine::Routine renderMessageEnumerator_;
    bool isPlaying_ = false;
};

inline bool isNumber(const BCInterpreter::Cell& c) { return c.type == TypeInt || c.type == TypeFloat; }
inline double numberOf(const BCInterpreter::Cell& c) { return c.type == TypeInt ? static_cast<double>(c.i64) : c.f64; }

}

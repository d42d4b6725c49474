#pragma once
#include "scenario/legacy/Environment.h"
#include <set>

namespace Script {

// Runs a script: statement after statement within a frame, as long as nothing waits.
class Interpreter : public std::enable_shared_from_this<Interpreter> {
public:
    static constexpr int ONE_FRAME_PROCESSING_LIMIT = 100000;
    static constexpr int MostCalls = 1000; // within one another
    static constexpr double EPSILON = 1e-5;
    static constexpr const char* MESSAGE_FILE_SUFFIX_NAME = "_stringtable.json";

    using Text = engine::RoutineOf<std::optional<std::string>>;
    using MessageRenderer = std::function<engine::Routine(std::string message)>;
    // How scripts are read and what they print; the standard library sets them.
    static inline std::function<void(const std::string&)> debugPrint_g, debugError_g;
    static inline std::function<Text(std::string fileName, std::string resourceName)> loadFile_g;
    static inline std::function<Text(std::string fileName)> loadLocalFile_g;

    explicit Interpreter(std::shared_ptr<Environment> globalEnvironment);
    ~Interpreter() { stop(); }

    engine::Routine load(std::string prefix);
    engine::Routine import(std::string prefix);
    void unload();
    bool play(std::function<void()> callback); // false: nothing is loaded. It is called once, also after an error
    void stop();                               // without that call
    void setMessageRenderer(MessageRenderer renderer) { messageRenderer_ = std::move(renderer); }

    bool IsError() const { return isError_; }
    const std::string& ErrorMessage() const { return errorMessage_; }
    State* CurrentState() const { return stateStack_ ? stateStack_->peek() : nullptr; }
    void error(const std::string& message);

    // Both forms of a packed file: as it is, or enciphered.
    static std::string unpacked(const std::string& file);
    static std::string packed(const std::string& text);

private:
    engine::RoutineOf<std::shared_ptr<base::XmlNode>> read(std::string prefix);
    bool collect(const Node& file);
    engine::Routine process();
    engine::Routine dispatch();

    engine::Routine evalStatement(Node node);
    engine::Routine evalIf(Node node);
    engine::Routine evalGosub(Node node);
    engine::Routine evalExpr(Node node, bool needsValue);
    engine::Routine evalFunctionCall(Node node, bool needsValue);
    engine::Routine evalInnerFunctionCall(Node function, Functions::Arguments arguments);
    engine::Routine evalMessage(Node node);
    void compute(const Node& node); // an expression in which nobody waits
    void computeLeaf(const Node& node);
    Value combine(const std::string& operation, const Value& left, const Value& right) const;
    bool canWait(const base::XmlNode& node);
    Node findFunction(const Node& call, const std::string& name) const;
    bool pushState(Node pc);

    std::shared_ptr<Environment> globalEnvironment_;
    std::unique_ptr<StateStack> stateStack_;
    std::shared_ptr<base::XmlNode> syntaxTree_;
    engine::Run taskHandle_;
    std::set<std::string> importCollection_;
    std::map<std::string, Node> innerFunctionNodes_;
    std::map<const base::XmlNode*, bool> waits_;
    std::shared_ptr<Messages> messages_ = std::make_shared<Messages>();
    MessageRenderer messageRenderer_;
    Value evalResult_;
    bool isError_ = false;
    std::string errorMessage_, mainPrefix_;
    std::function<void()> endCallback_;
};

}

#pragma once
#include "script/runtime/BCInterpreterBuilder.h"

namespace Fennic {

// Runs one script for its owner: loads it with all that it imports, steps it once a frame, and collects what goes wrong
// into one text, which the callback gets once.
class FennicPlayer : public std::enable_shared_from_this<FennicPlayer> {
public:
    enum ScriptLoadingMode { ScriptLoadingModeFromFile, ScriptLoadingModeFromAsset };
    using ErrorMessageCallbackFunc = std::function<void(const std::string& errorMessage)>;

    // From a script's name to its text file, without the ending.
    class FileFinder {
    public:
        virtual ~FileFinder() = default;
        virtual bool getPath(const std::string& scriptName, std::string& scriptPath) const;
    };
    struct Compiled {
        base::Bytes byteCode;
        std::string messages; // the script's lines, as JSON
    };

    virtual ~FennicPlayer() = default;
    void LoadingMode(ScriptLoadingMode mode) { loadingMode_ = mode; }
    void ErrorMessageCallback(ErrorMessageCallbackFunc callback) { errorMessageCallback_ = std::move(callback); }
    const std::string& ErrorMessage() const { return errorMessage_; }
    bool isError() const { return !errorMessage_.empty(); }
    const std::string& ScriptName() const { return scriptName_; } // none before a set-up has succeeded

    // Step it to its end. Afterwards there is a script to run, or an error.
    engine::Routine setup(std::string scriptName, std::shared_ptr<const FileFinder> fileFinder, ConstValues constValue);
    bool update(); // true while the script goes on
    void reportError();

    void addFunctionBinder(const std::string& subBinderName, const FunctionUtil::FunctionBinder& subBinder);
    void removeFunctionBinder(const std::string& subBinderName);
    // A function of the script, now.
    template <typename... Args>
    ScrArg call(std::string_view funcName, const Args&... args) {
        static_assert(sizeof...(Args) <= FunctionUtil::FunctionBinder::MaxArgNum);
        std::array<ScrArg, sizeof...(Args)> values;
        size_t i = 0;
        (ScrArg::toScrArg(base::Value(args), values[i++]), ...);
        return interpreter_ ? interpreter_->callFromOuter(funcName, values) : ScrArg();
    }

    static Compiled convTextScriptToByteData(std::string_view scriptText, const std::string& scriptName);

protected:
    virtual void registerBindFunctions(FunctionUtil::FunctionBinder& binder);
    virtual std::shared_ptr<BCMessageLocalizer> registerMessageLocalizer();
    virtual void takeMessages(const std::string& json); // of a script that was compiled here
    // Loads from the script bundle. What stays empty is reported as missing.
    virtual engine::Routine loadByteDataAssetBandleData(std::string scriptName, std::shared_ptr<base::Bytes> to);
    base::Bytes byteCodeOf(base::ByteView asset, const std::string& scriptName); // a text is compiled

private:
    engine::Routine loadScript(std::vector<std::string> requests,
                               std::shared_ptr<BCInterpreterBuilder::ByteCodeDict> byteCodeDict);
    engine::Routine loadLocalTextScriptData(std::string scriptName, std::shared_ptr<base::Bytes> to);
    void resetState();
    FunctionUtil::FunctionCallMediatorUseFunctions* mediator() const;

    std::shared_ptr<const FileFinder> scriptFileFinder_;
    std::unique_ptr<BCInterpreterBuilder> builder_; // keeps what it has loaded
    std::shared_ptr<BCInterpreter> interpreter_;
    std::string scriptName_, errorMessage_;
    ScriptLoadingMode loadingMode_ = ScriptLoadingModeFromFile;
    bool bOutputErrorMessage_ = false;
    ErrorMessageCallbackFunc errorMessageCallback_;
};

}

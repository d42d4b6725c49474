#pragma once
#include "script/runtime/BCInterpreter.h"

namespace Fennic {

// Loads scripts with all that they import, links them once, and hands out copies that are ready to run.
class BCInterpreterBuilder {
public:
    using ConstValue = Fennic::ConstValue;
    // Puts the files of the requested scripts into `byteCodeDict`; what it can't get is left out.
    using ByteCodeDict = base::OrderedMap<std::string, base::Bytes>;
    using LoadScriptDataFunc =
        std::function<engine::Routine(std::vector<std::string> requests, std::shared_ptr<ByteCodeDict> byteCodeDict)>;

    void LoadScriptData(LoadScriptDataFunc load) { loadScriptData_ = std::move(load); }
    void LoadErrorCallback(std::function<void(const std::string& fileName)> callback) {
        loadErrorCallback_ = std::move(callback);
    }
    void ExceptionCallback(BCInterpreter::ExceptionCallback callback) { exceptionCallback_ = std::move(callback); }
    // Scripts that are loaded from now on get these.
    void setConstValue(ConstValues constValue) { constValueList_ = std::move(constValue); }
    bool addConstValue(const std::string& valName, ConstValue value) {
        return constValueList_.add(valName, std::move(value));
    }

    engine::Routine createRequest(std::vector<std::string> scriptNames);
    engine::Routine createRequest(std::string scriptName);

    std::unique_ptr<BCInterpreter> get(std::string_view importName) const; // null: it isn't linked
    const BCInterpreter* getUnit(std::string_view importName) const;       // null: it isn't loaded
    bool isExist(std::string_view name) const { return linked_.contains(name); }
    bool isUnitExist(std::string_view name) const { return interpreterUnitDict_.contains(name); }
    void remove(std::string_view scriptName);
    void clear();
    std::vector<std::string> getScriptNames() const;

    const std::string& Error() const { return error_; }
    bool isError() const { return !error_.empty(); }

private:
    std::unique_ptr<BCInterpreter> createInterpreter(base::ByteView byteCode);
    bool addUnit(const std::string& name, base::ByteView byteCode);
    std::vector<std::string> missingImports(const std::vector<std::string>& names) const;
    void importLink(const std::vector<std::string>& scriptNames);
    void report(std::string error, std::exception_ptr e = nullptr);

    base::OrderedMap<std::string, std::shared_ptr<BCInterpreter>> interpreterUnitDict_;
    base::OrderedMap<std::string, bool> linked_; // of these
    ConstValues constValueList_;
    std::string error_;
    LoadScriptDataFunc loadScriptData_;
    std::function<void(const std::string&)> loadErrorCallback_;
    BCInterpreter::ExceptionCallback exceptionCallback_;
};

}

/*
 * Loads compiled scripts in rounds, where a round fetches the imports that the one before turned
 * out to need, and then links the requested ones. A loaded script rests in interpreterUnitDict_;
 * once it is linked its name also enters linked_, and from then on get hands out copies of it.
 * createRequest is a coroutine that waits from frame to frame while loadScriptData_ works, so the
 * loader must be set before a request that has something to load. A file that didn't arrive goes
 * to loadErrorCallback_, other failures go to report, and either one ends the request.
 */
#include "script/runtime/BCInterpreterBuilder.h"
#include "base/Convert.h"
#include "script/runtime/BCInterpreterV100.h"

namespace Fennic {

void BCInterpreterBuilder::report(std::string error, std::exception_ptr e) {
    error_ = std::move(error);
    if (exceptionCallback_) exceptionCallback_(error_, e);
}

std::unique_ptr<BCInterpreter> BCInterpreterBuilder::createInterpreter(base::ByteView byteCode) {
    // The size is compared first, since a file shorter than the header has no version to read; it
    // is reported as version -1.
    int32_t version = byteCode.size() < ScriptDataHeaderBase::Size ? -1 : ScriptDataHeaderBase::getVersion(byteCode, 0);
    if (version == 100) return std::make_unique<BCInterpreterV100>();
    report("ByteDataのバージョンに対応するInterpreterがありませんでした。\n  version: " + base::toText(version));
    return nullptr;
}

bool BCInterpreterBuilder::addUnit(const std::string& name, base::ByteView byteCode) {
    std::unique_ptr<BCInterpreter> unit = createInterpreter(byteCode);
    if (!unit) return false;
    // init also returns true when reading has thrown, so ReadyPlay must be asked as well. The unit
    // has no callback of its own; its error text is passed on from here.
    if (!unit->init(byteCode, nullptr, 128) || !unit->ReadyPlay()) return report(unit->getErrorStr()), false;
    unit->setupConstValue(constValueList_);
    interpreterUnitDict_.set(name, std::move(unit));
    return true;
}

engine::Routine BCInterpreterBuilder::createRequest(std::string scriptName) {
    return createRequest(std::vector{std::move(scriptName)});
}

engine::Routine BCInterpreterBuilder::createRequest(std::vector<std::string> scriptNames) {
    std::erase_if(scriptNames, [&](const std::string& name) { return isExist(name); });
    std::vector<std::string> pass = scriptNames;
    std::erase_if(pass, [&](const std::string& name) { return isUnitExist(name); }); // another script's import
    while (!scriptNames.empty()) {
        if (!pass.empty()) {
            auto byteCodeDict = std::make_shared<ByteCodeDict>();
            try {
                engine::Routine load = loadScriptData_(pass, byteCodeDict);
                while (load.step()) co_await engine::nextFrame();
            } catch (const std::exception& e) {
                report(e.what(), std::current_exception());
                co_return;
            }
            for (auto& [name, byteCode] : *byteCodeDict) {
                if (!addUnit(name, byteCode)) co_return;
            }
            // Without this check a name that the loader left out would turn up as missing again,
            // and the loop would request it without end.
            for (const std::string& name : pass) {
                if (isUnitExist(name)) continue;
                if (loadErrorCallback_) loadErrorCallback_(name);
                co_return;
            }
        }
        // If A is requested and imports B, the first pass loads A, this finds B, the second pass
        // loads B, and then nothing is missing. Only A is linked by name; B stays a mere unit.
        pass = missingImports(scriptNames);
        if (pass.empty()) break;
    }
    importLink(scriptNames);
}

// What these scripts and their imports import, and nobody has loaded yet.
std::vector<std::string> BCInterpreterBuilder::missingImports(const std::vector<std::string>& names) const {
    std::vector<std::string> missing, seen = names;
    // Walks by index because seen grows on the way. A name enters it once, so scripts that import
    // each other come to an end.
    for (size_t i = 0; i < seen.size(); ++i) {
        const BCInterpreter* unit = getUnit(seen[i]);
        if (!unit) {
            missing.push_back(seen[i]);
            continue;
        }
        for (const std::string& name : unit->Data().importList) {
            if (std::find(seen.begin(), seen.end(), name) == seen.end()) seen.push_back(name);
        }
    }
    return missing;
}

void BCInterpreterBuilder::importLink(const std::vector<std::string>& scriptNames) {
    for (const std::string& name : scriptNames) {
        std::string error;
        try {
            if (interpreterUnitDict_.at(name)->importLink(*this, error)) {
                linked_.set(name, true);
                continue;
            }
        } catch (const std::exception& e) {
            error = e.what();
        } // a damaged file
        interpreterUnitDict_.erase(name); // half linked, it would never link again
        // The first failure ends the linking: the names after this one stay loaded but not linked.
        return report(error);
    }
}

std::unique_ptr<BCInterpreter> BCInterpreterBuilder::get(std::string_view importName) const {
    return isExist(importName) ? interpreterUnitDict_.at(importName)->createLinkedClone() : nullptr;
}

const BCInterpreter* BCInterpreterBuilder::getUnit(std::string_view importName) const {
    auto* unit = interpreterUnitDict_.find(importName);
    return unit ? unit->get() : nullptr;
}

void BCInterpreterBuilder::remove(std::string_view scriptName) {
    linked_.erase(scriptName);
    interpreterUnitDict_.erase(scriptName);
}

void BCInterpreterBuilder::clear() {
    linked_.clear();
    interpreterUnitDict_.clear();
}

std::vector<std::string> BCInterpreterBuilder::getScriptNames() const {
    std::vector<std::string> names;
    for (auto& [name, unit] : interpreterUnitDict_) names.push_back(name);
    return names;
}

}

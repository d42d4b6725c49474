/*
 * Loads a script by name, compiles it if it isn't byte code yet, and plays it on from one update
 * to the next. Setup drives the builder's request over several frames; the builder calls back into
 * loadScript, which fills the dictionary from assets or local texts. Errors of loading and of
 * running end up in errorMessage_, which stops setup and is handed to the callback once. Functions
 * of the game reach the interpreter through its mediator, which exists once setup has got an
 * interpreter.
 */
#include "script/player/FennicPlayer.h"
#include "assets/SceneResources.h"
#include "base/File.h"
#include "base/LogPlace.h"
#include "engine/Stream.h"
#include "engine/files/Bundle.h"
#include "script/compiler/BCConverterXMLTree.h"
#include "script/compiler/BCParser.h"

namespace Fennic {

using engine::nextFrame;
using engine::Routine;

// --- set-up

Routine FennicPlayer::setup(std::string scriptName, std::shared_ptr<const FileFinder> fileFinder,
                            ConstValues constValue) {
    resetState();
    if (!builder_) {
        // The callbacks hold this, so the player has to stay at its address as long as the builder
        // lives. The builder is kept for later setups.
        builder_ = std::make_unique<BCInterpreterBuilder>();
        builder_->LoadScriptData([this](auto requests, auto dict) { return loadScript(std::move(requests), dict); });
        builder_->ExceptionCallback(
            [this](const std::string& message, std::exception_ptr) { errorMessage_ += message; });
        builder_->LoadErrorCallback(
            [this](const std::string& fileName) { errorMessage_ += "Failed to load " + fileName + ".\n"; });
    }
    if (!fileFinder) errorMessage_ += "FileFinder is null. Need to validate FileFinder to load script file.\n";
    scriptFileFinder_ = std::move(fileFinder);
    builder_->setConstValue(std::move(constValue));

    // Advanced once a frame until it is done or a message stands in errorMessage_. A null finder
    // therefore ends it after the first step, even when scripts come from assets.
    Routine request = builder_->createRequest(scriptName);
    while (request.step() && errorMessage_.empty()) co_await nextFrame();
    if (isError()) co_return;
    interpreter_ = builder_->get(scriptName);
    if (!interpreter_) co_return;
    scriptName_ = scriptName;

    // A fresh binder is made here, so sub-binders added for the former script have to be added
    // again after another setup.
    auto functions = std::make_shared<FunctionUtil::FunctionBinder>();
    registerBindFunctions(*functions);
    auto mediator = std::make_shared<FunctionUtil::FunctionCallMediatorUseFunctions>();
    mediator->Functions(functions);
    interpreter_->setFunctionCallMediator(mediator);
    interpreter_->setMessageLocalizer(registerMessageLocalizer());
}

void FennicPlayer::resetState() {
    interpreter_.reset();
    scriptName_.clear();
    errorMessage_.clear();
    bOutputErrorMessage_ = false;
}

bool FennicPlayer::FileFinder::getPath(const std::string&, std::string&) const { return false; }

void FennicPlayer::registerBindFunctions(FunctionUtil::FunctionBinder&) {}

void FennicPlayer::takeMessages(const std::string&) {}

std::shared_ptr<BCMessageLocalizer> FennicPlayer::registerMessageLocalizer() {
    struct NeedsLocalizer : BCMessageLocalizer {
        std::string getMessage(const std::string& prefix, int id) const override {
            return "***Need Localizer*** (" + prefix + ":" + std::to_string(id) + ")";
        }
    };
    auto localizer = std::make_shared<NeedsLocalizer>();
    localizer->RenderMessage([](std::string) { return Routine(); });
    return localizer;
}

// --- loading

Routine FennicPlayer::loadScript(std::vector<std::string> requests,
                                 std::shared_ptr<BCInterpreterBuilder::ByteCodeDict> byteCodeDict) {
    for (const std::string& name : requests) {
        auto byteCode = std::make_shared<base::Bytes>();
        if (loadingMode_ == ScriptLoadingModeFromAsset)
            co_await loadByteDataAssetBandleData(name, byteCode);
        else
            co_await loadLocalTextScriptData(name, byteCode);
        if (byteCode->empty()) co_return; // the builder tells which one is missing
        byteCodeDict->set(name, std::move(*byteCode));
        co_await nextFrame();
    }
}

Routine FennicPlayer::loadLocalTextScriptData(std::string scriptName, std::shared_ptr<base::Bytes> to) {
    std::string path, place = " (" + scriptName + ")", failed = "Failed to obtain script file path from script name.";
    if (!scriptFileFinder_ || !scriptFileFinder_->getPath(scriptName, path))
        throw std::runtime_error(failed + "1" + place);
    // Runs on the pool, so it holds copies and touches nothing of the player; takeMessages is
    // called after the await instead.
    auto compile = [path, scriptName] {
        std::optional<std::string> text = base::readFile(path + ".txt");
        if (!text) throw std::runtime_error(path + ".txt can't be read");
        std::string_view body = *text;
        // Removes the UTF-8 byte order mark, three bytes that the lexer would otherwise get as
        // part of the script.
        if (body.starts_with("\xEF\xBB\xBF")) body.remove_prefix(3);
        return convTextScriptToByteData(body, scriptName);
    };
    Compiled compiled;
    try {
        compiled = co_await engine::Stream<Compiled>::onPool(compile);
    } catch (const std::exception& e) {
        throw std::runtime_error(failed + "2" + place + ":" + e.what() + "\nFailed to load script file." + place);
    }
    takeMessages(compiled.messages);
    *to = std::move(compiled.byteCode);
}

Routine FennicPlayer::loadByteDataAssetBandleData(std::string scriptName, std::shared_ptr<base::Bytes> to) {
    auto asset = SceneResources::loadAsync<engine::TextAsset>(scriptName);
    if (!asset) co_return;
    auto run = asset->run();
    co_await run;
    // If the asset didn't load, the target stays empty, which loadScript takes as the sign to
    // stop.
    if (run.result() && *run.result()) *to = byteCodeOf((*run.result())->bytes(), scriptName);
}

base::Bytes FennicPlayer::byteCodeOf(base::ByteView asset, const std::string& scriptName) {
    // An asset may hold either form: with a correct header it is copied as it stands, otherwise it
    // is taken as text and compiled right here, not on the pool.
    if (ScriptDataHeaderBase::isCorrect(asset, 0)) return {asset.begin(), asset.end()};
    Compiled compiled = convTextScriptToByteData(base::textOf(asset), scriptName);
    takeMessages(compiled.messages);
    return std::move(compiled.byteCode);
}

FennicPlayer::Compiled FennicPlayer::convTextScriptToByteData(std::string_view scriptText,
                                                              const std::string& scriptName) {
    BCParser parser;
    // A line break is added so that the last statement is ended even if the text stops without
    // one.
    if (!parser.process(scriptName, std::string(scriptText) + "\n")) {
        throw CompileError("Failed to parse script file. (" + scriptName + ")\n" + parser.ErrorMessage(),
                           parser.ErrorLine());
    }
    // The converter works on the parser's own tree, so the parser has to outlive it; declared
    // first, it is destroyed last.
    BCConverterXMLTree converter;
    converter.init(parser.XmlDoc());
    return {converter.conv(), parser.Messages().serialize()};
}

// --- running

void FennicPlayer::reportError() {
    // The flag is set in the last test, which is reached when there are both a message and a
    // callback. An error that comes before the callback is set is thus kept and told later.
    if (errorMessage_.empty() || !errorMessageCallback_ || std::exchange(bOutputErrorMessage_, true)) return;
    errorMessageCallback_(errorMessage_);
}

bool FennicPlayer::update() {
    reportError();
    auto running = interpreter_; // a function of the game may set this player up anew
    if (!running || !running->ReadyPlay()) return false;
    const std::function<std::string()> place = [&] { return running->place(); };
    const base::LogPlace told(place);
    bool goesOn = running->play() == BCInterpreter::StateContinue;
    // If play led to a new setup, the old run's error must not be put on the new script. An error
    // stored below reaches the callback with the next update, as reportError runs at its start.
    if (running != interpreter_ || running->getErrorStr().empty()) return goesOn;
    errorMessage_ = running->getErrorStr();
    return false;
}

FunctionUtil::FunctionCallMediatorUseFunctions* FennicPlayer::mediator() const {
    // Null without an interpreter or with a mediator of another type; adding or removing a binder
    // then does nothing.
    return interpreter_ ? dynamic_cast<FunctionUtil::FunctionCallMediatorUseFunctions*>(
                              interpreter_->getFunctionCallMediator().get())
                        : nullptr;
}

void FennicPlayer::addFunctionBinder(const std::string& subBinderName, const FunctionUtil::FunctionBinder& subBinder) {
    if (auto* functions = mediator()) functions->Functions()->regist(subBinderName, subBinder);
}

void FennicPlayer::removeFunctionBinder(const std::string& subBinderName) {
    if (auto* functions = mediator()) functions->Functions()->unbindFromSubBinderName(subBinderName);
}

}

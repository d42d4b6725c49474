/*
 * Compiles scripts from texts in memory and runs them, for tests that compare a string. get asks
 * the builder for a script; the builder calls load, which compiles the text or hands out ready
 * bytes, and the result is linked and given its host functions and messages. run does this for
 * "main", plays it to the end and returns the log. The callbacks keep a pointer to this object, so
 * it must stay where it was made.
 */
#pragma once
#include "script/compiler/BCConverterXMLTree.h"
#include "script/compiler/BCParser.h"
#include "script/runtime/BCInterpreterBuilder.h"
#include <map>

// Scripts from texts, with a host that writes down what they say.
struct Scripts {
    Scripts() {
        builder.LoadScriptData([this](std::vector<std::string> names, auto files) { return load(this, names, files); });
        builder.LoadErrorCallback([this](const std::string& name) { error += "missing " + name + "\n"; });
        builder.ExceptionCallback([this](const std::string& text, std::exception_ptr) { error += text + "\n"; });
        // An object has no text, so it is logged as "object".
        functions->bindSA("note", [this](const ScrArg& value) { log += value.text().value_or("object") + " "; });
        functions->bindSA("object", [](const ScrArg& value) {
            return ScrArg::ret(base::Value::object(std::make_shared<int>(value.I32())));
        });
        functions->bind("open", [](std::shared_ptr<int> object) { return *object; });
        functions->bindSAE("later", [](ScrArg value) { return later(value); });
        mediator->Functions(functions);
    }

    // Goes from text to tree to bytes. A text that can't be parsed throws, with the message and
    // line of the parser.
    static base::Bytes compile(const std::string& name, const std::string& text) {
        BCParser parser;
        if (!parser.process(name, text + "\n")) throw Fennic::CompileError(parser.ErrorMessage(), parser.ErrorLine());
        Fennic::BCConverterXMLTree converter;
        converter.init(parser.XmlDoc());
        return converter.conv();
    }

    // Null: it didn't link, and `error` says why.
    std::unique_ptr<Fennic::BCInterpreter> get(const std::string& name) {
        // Draining runs the whole request at once, so the frames that load waits for need no world
        // that runs.
        builder.createRequest(name).drain();
        auto script = builder.get(name);
        if (!script) return nullptr;
        script->setFunctionCallMediator(mediator);
        auto lines = std::make_shared<Lines>();
        lines->RenderMessage([this](std::string text) { return line(this, std::move(text)); });
        script->setMessageLocalizer(lines);
        return script;
    }

    // What it writes, and how it ends.
    std::string run(const std::string& text) {
        texts["main"] = text;
        // Forgets the scripts of earlier runs. Otherwise "main" could still be the one built from
        // the previous text.
        builder.clear();
        log = error = "";
        auto script = get("main");
        if (!script) return log + error;
        int frames = 0;
        // Counts the plays after which the script wants to go on, and gives up at 1000, so an
        // endless script can't hang the test. A script that ends in its first play gets no count
        // in the log.
        while (script->play() == Fennic::BCInterpreter::StateContinue && ++frames < 1000) {
        }
        if (frames) log += "(" + std::to_string(frames) + " frames) ";
        return log + script->getErrorStr();
    }

    // Script texts by name; change them before the request that needs them.
    std::map<std::string, std::string> texts;
    std::map<std::string, base::Bytes> files; // in place of a text
    std::string log, error;
    std::vector<std::string> loaded;
    Fennic::BCInterpreterBuilder builder;
    std::shared_ptr<FunctionUtil::FunctionBinder> functions = std::make_shared<FunctionUtil::FunctionBinder>();
    std::shared_ptr<FunctionUtil::FunctionCallMediatorUseFunctions> mediator =
        std::make_shared<FunctionUtil::FunctionCallMediatorUseFunctions>();

private:
    struct Lines : Fennic::BCMessageLocalizer {
        // A message is shown as its place, such as <main:0>, so a test sees which one was asked
        // for without a table of texts.
        std::string getMessage(const std::string& prefix, int id) const override {
            return "<" + prefix + ":" + std::to_string(id) + ">";
        }
    };
    static engine::Routine later(ScrArg value) {
        co_await engine::nextFrame();
        co_await engine::nextFrame();
        // The yielded value is the result of the call, given after two frames.
        co_yield base::Value(value.I32() * 2);
    }
    static engine::Routine line(Scripts* self, std::string text) {
        self->log += text + " ";
        co_await engine::nextFrame();
    }
    static engine::Routine load(Scripts* self, std::vector<std::string> names,
                                std::shared_ptr<Fennic::BCInterpreterBuilder::ByteCodeDict> to) {
        // Ready bytes come before a text of the same name. A name found in neither is left unset,
        // and the builder then reports it as missing. The order of requests stays in loaded.
        for (const std::string& name : names) {
            self->loaded.push_back(name);
            if (self->files.contains(name))
                to->set(name, self->files[name]);
            else if (self->texts.contains(name))
                to->set(name, compile(name, self->texts[name]));
            co_await engine::nextFrame();
        }
    }
};

#pragma once
#include "scenario/legacy/Interpreter.h"

namespace Script {

// Loads a script and plays it. A new one takes the place of the one before.
class Player {
public:
    explicit Player(std::shared_ptr<Environment> environment = std::make_shared<Environment>());
    ~Player() { stop(); }
    // Called back once at the end, also after an error while it ran. False: there is no name.
    bool play(const std::string& name, std::function<void()> callback);
    void stop(); // without that call
    const std::shared_ptr<Script::Interpreter>& Interpreter() const { return interpreter_; }

private:
    static engine::Routine loadAndPlay(std::shared_ptr<Script::Interpreter> interpreter, std::string name,
                                       std::function<void()> callback);
    std::shared_ptr<Script::Interpreter> interpreter_;
    engine::Run loading_;
};

// A player with an environment of its own, or with the variables and functions of all.
class SimplePlayer {
public:
    virtual ~SimplePlayer() = default;
    virtual void setup(bool isSharedVariables, bool isSharedFunctions, bool isCommonSetting);
    virtual void clear() { player_ = nullptr; }
    virtual void play(const std::string& fileName, std::function<void()> callback);
    virtual void stop();
    const std::shared_ptr<Environment>& CurrentEnvironment() const { return currentEnvironment_; }
    std::string ErrorMessage() const { return player_ ? player_->Interpreter()->ErrorMessage() : ""; }

protected:
    std::unique_ptr<Player> player_;
    std::shared_ptr<Environment> currentEnvironment_;
};

// What all scripts can call: "print", "rand", "waitFrame" and others.
class StanderdLibrary {
public:
    static constexpr const char* scriptAssetsName_g = "scriptAssets";
    static void setup(Environment& environment);
    static std::string getFullPathName(const std::string& filename); // the address of a bundle
    static Interpreter::Text loadFile(std::string filename, std::string resourceName);
    static Interpreter::Text loadLocalFile(std::string fileName);
};

}

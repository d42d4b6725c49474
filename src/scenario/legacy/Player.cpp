/*
 * Loads a script by name, runs it in an interpreter and reports its end, and supplies the
 * functions and file loaders that scripts use. Player starts a coroutine that waits for the load
 * and then hands over to the interpreter; stop() ends both stages. SimplePlayer builds the
 * environment and the player in setup(), and until then its play() and stop() do nothing. The
 * waiting functions are coroutines too, which go on frame by frame.
 */
#include "scenario/legacy/Player.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/Loader.h"
#include "assets/SceneResources.h"
#include "base/Log.h"
#include "engine/Random.h"
#include "engine/Scheduler.h"
#include "engine/Stream.h"
#include "engine/Time.h"
#include "engine/files/Bundle.h"
#include "engine/files/Files.h"
#include "engine/machine/Input.h"

namespace Script {

using engine::Routine;

// --- players

Player::Player(std::shared_ptr<Environment> environment)
    : interpreter_(std::make_shared<Script::Interpreter>(std::move(environment))) {}

bool Player::play(const std::string& name, std::function<void()> callback) {
    stop();
    if (name.empty()) return false;
    const engine::Run run = engine::Scheduler::start(nullptr, loadAndPlay(interpreter_, name, std::move(callback)));
    // A run that is already over isn't kept: if its callback has started another play, loading_
    // holds that one and must not be overwritten.
    if (run.isRunning()) loading_ = run;
    return true;
}

void Player::stop() {
    std::exchange(loading_, {}).stop();
    interpreter_->unload();
}

Routine Player::loadAndPlay(std::shared_ptr<Script::Interpreter> interpreter, std::string name,
                            std::function<void()> callback) {
    co_await interpreter->load(name);
    // After a failed load the callback is not called, though play() has returned true; the error
    // is left in the interpreter.
    if (interpreter->IsError()) co_return;
    // A weak pointer, so that the callback doesn't keep the interpreter alive by itself.
    interpreter->play([self = std::weak_ptr(interpreter), callback] {
        if (const auto kept = self.lock()) kept->unload(); // first: the callback may play the next one
        if (callback) callback();
    });
}

void SimplePlayer::setup(bool isSharedVariables, bool isSharedFunctions, bool isCommonSetting) {
    currentEnvironment_ = std::make_shared<Environment>(isSharedVariables, isSharedFunctions);
    if (isCommonSetting) StanderdLibrary::setup(*currentEnvironment_);
    // The player that was there before is stopped by its destructor when this one takes its place.
    player_ = std::make_unique<Player>(currentEnvironment_);
}
void SimplePlayer::play(const std::string& fileName, std::function<void()> callback) {
    if (player_) player_->play(fileName, std::move(callback));
}
void SimplePlayer::stop() {
    if (player_) player_->stop();
}

// --- what all scripts can call

static std::string addressOf(const std::string& name) {
    return Configs::AssetPathConverter()->convertAssetBundlePath(name);
}
std::string StanderdLibrary::getFullPathName(const std::string& filename) {
    return filename.empty() ? "" : addressOf(filename);
}

// No value means that there was nothing to load; an asset with an empty text still gives a value.
Interpreter::Text StanderdLibrary::loadFile(std::string filename, std::string resourceName) {
    if (filename.empty()) co_return std::nullopt;
    auto load = SceneResources::loadAsync<engine::TextAsset>(scriptAssetsName_g, resourceName);
    if (!load) co_return std::nullopt;
    const engine::Ref<engine::TextAsset> text = co_await *load;
    co_return text ? std::optional(std::string(text->text())) : std::nullopt;
}

// The text of a_b_c lies in a/.
Interpreter::Text StanderdLibrary::loadLocalFile(std::string fileName) {
    // The name goes into the path as it is, so separators and double dots are turned down: they
    // could lead out of the folder.
    if (fileName.find_first_of("/\\") != fileName.npos || fileName.find("..") != fileName.npos) co_return std::nullopt;
    // Without an underscore find() gives npos and the whole name is the folder: intro is read from
    // intro/intro.txt.
    const std::string folder = fileName.substr(0, fileName.find('_'));
    co_return engine::Files::readText(Configs::ApplicationDataPath() +
                                      "/../../../content/bundles/scriptAssets/legacy/" + folder + "/" + fileName +
                                      ".txt");
}

static Functions::Answer waitLoad() {
    co_await engine::until([] { return !IO::Loader::IsSomethingLoading(); });
    co_return Value();
}
static Functions::Answer waitFrame(int frame) {
    for (int i = 0; i < frame; ++i) co_await engine::nextFrame();
    co_return Value();
}
static Functions::Answer waitSec(double sec) {
    // Looked at once a frame, so the wait is rounded up: 0.05 seconds with frames 0.02 apart end
    // at the third.
    const double end = engine::Time::realtime() + sec;
    while (engine::Time::realtime() < end) co_await engine::nextFrame();
    co_return Value();
}
static Functions::Answer waitKey() {
    using engine::Input, engine::Key;
    for (bool isLetGo = false; !isLetGo;) {
        isLetGo = Input::keyUp(Key::Space) || Input::keyUp(Key::Return) || Input::mouseButtonUp(0);
        // Also waited for after the key was let go, so that a waitKey right behind this one
        // doesn't see the same release.
        co_await engine::nextFrame();
    }
    co_return Value();
}
static Functions::Answer loadResources(std::string name) {
    auto load = SceneResources::loadAsync<engine::Target>(name);
    if (!load) co_return Value();
    const engine::Ref<engine::Target> found = co_await *load;
    co_return found ? Value(found) : Value();
}

void StanderdLibrary::setup(Environment& environment) {
    const auto print = [](const std::string& text) { base::log("script: " + text); };
    // These four are static and serve every interpreter, while the functions bound below go to the
    // given environment.
    Interpreter::debugPrint_g = print;
    Interpreter::debugError_g = [](const std::string& text) { base::logError("script: " + text); };
    Interpreter::loadFile_g = loadFile;
    Interpreter::loadLocalFile_g = loadLocalFile;
    Functions& functions = environment.Functions();
    functions.bind("print", [print](std::string text) { print(text); });
    functions.bind("rand", [](int min, int max) { return engine::Random::range(min, max); });
    functions.bind("waitLoad", waitLoad);
    functions.bind("waitFrame", waitFrame);
    functions.bind("waitSec", waitSec);
    functions.bind("waitKey", waitKey);
    functions.bind("loadResources", loadResources);
}

}

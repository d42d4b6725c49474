/*
 * Finds out which asset files are not installed yet, has them installed and remembers the new
 * state. isUpdateAssets fetches the external and internal lists, adds bundles for new table or
 * script versions and leaves the result in the shared state; installAssets takes its work from
 * there, so the check must come first. Routines turn the installer's callbacks into something that
 * can be awaited, and an error in them reaches the observer of the stream. Lists and version
 * numbers are saved only when nothing is left to install.
 */
#include "boot/Installer.h"
#include "app/Configs.h"
#include "app/GameRestarter.h"
#include "assets/AssetInstaller2.h"
#include "assets/AssetPathConverterBase.h"
#include "boot/ReasonablenessTester.h"
#include "core/ServiceLocator.h"
#include "engine/files/Preferences.h"

using base::Value;
using engine::CancelFlag;
using engine::nextFrame;
using engine::Routine;
using IO::AssetInstaller2;
namespace Preferences = engine::Preferences;

static std::string keyOf(const char* name) { return Configs::getConnectionSettingSaveKeyName(name); }

// A version that was never saved reads as -1 and so counts as changed, as on a first start.
bool Installer::isTableUpdate() { return Configs::TableVersion() != Preferences::getInt(keyOf(TABLE_VERSION_KEY), -1); }
bool Installer::isScriptUpdate() {
    return Configs::ScriptVersion() != Preferences::getInt(keyOf(SCRIPT_VERSION_KEY), -1);
}
bool Installer::isUpdateParameterAssets() const { return isTableUpdate() || isScriptUpdate(); }

void Installer::store(const State& state) {
    Configs::InternalFileListJSON(state.internalJSON_);
    // A check without the external list leaves the saved one as it was, so a later check that
    // counts external files doesn't compare against a list whose files were never installed.
    if (!state.isIgnoreExternal_) Configs::ExternalFileListJSON(state.externalJSON_);
    Preferences::setInt(keyOf(TABLE_VERSION_KEY), Configs::TableVersion());
    Preferences::setInt(keyOf(SCRIPT_VERSION_KEY), Configs::ScriptVersion());
    Preferences::save();
}

namespace {

// The end of something that calls back.
struct Outcome {
    bool isOver = false;
    std::exception_ptr error;
};

// Looks at the outcome once a frame until a callback has filled it. Cancelling stops the installer
// and returns without an exception, so whoever awaits this must test cancel again before going on.
Routine wait(std::shared_ptr<Outcome> outcome, CancelFlag cancel) {
    while (!outcome->isOver && !outcome->error) {
        if (cancel) co_return AssetInstaller2::stop();
        co_await nextFrame();
    }
    if (outcome->error) std::rethrow_exception(outcome->error);
}

}

// An error that leaves the routine goes to the observer.
template <class T>
static Routine telling(Routine routine, engine::Observer<T> observer) {
    std::exception_ptr error;
    try {
        co_await routine;
    } catch (...) {
        error = std::current_exception();
    }
    if (error) observer.fail(error);
}

// --- check

engine::Stream<bool> Installer::isUpdateAssets(bool isIgnoreExternal) {
    return engine::Stream<bool>::fromRoutine(
        [state = state_, isIgnoreExternal](engine::Observer<bool> observer, CancelFlag cancel) {
            return telling(check(state, isIgnoreExternal, observer, cancel), observer);
        });
}

Routine Installer::compare(bool isInternal, std::shared_ptr<Value> files, std::shared_ptr<std::string> text,
                           CancelFlag cancel) {
    const std::string url = IO::Loader::getBaseUrl("", Configs::LoadTarget::Server, isInternal, false) +
                            (isInternal ? INTERNAL_ASSETS_FILE_NAME : EXTERNAL_ASSETS_FILE_NAME);
    auto outcome = std::make_shared<Outcome>();
    // The callbacks hold shared pointers, since they may still come after a cancelled routine has
    // ended.
    AssetInstaller2::getNotInstalledFiles(
        url, isInternal ? Configs::InternalFileListJSON() : Configs::ExternalFileListJSON(), nullptr,
        [=](const Value& notInstalled, const std::string& listText) {
            *files = notInstalled;
            *text = listText;
            outcome->isOver = true;
        },
        [=](std::exception_ptr error) { outcome->error = error; });
    co_await wait(outcome, cancel);
}

Routine Installer::check(StatePtr state, bool isIgnoreExternal, engine::Observer<bool> observer, CancelFlag cancel) {
    state->isIgnoreExternal_ = isIgnoreExternal;
    auto external = std::make_shared<Value>(), internal = std::make_shared<Value>();
    auto externalText = std::make_shared<std::string>(), internalText = std::make_shared<std::string>();
    co_await compare(false, external, externalText, cancel);
    if (cancel) co_return;
    co_await compare(true, internal, internalText, cancel);
    if (cancel) co_return;
    // Kept only after both fetches have succeeded, so a failed check can't leave a new list beside
    // an old one.
    state->externalJSON_ = *externalText;
    state->internalJSON_ = *internalText;

    // Puts a bundle among the internal files as if the list had named it, with the version to
    // install and a fixed size of 2 << 20, which is 2,097,152 bytes.
    auto addBundle = [&internal](const char* name, int version) {
        std::string path = std::string("jp/assets/scene/") + name + IO::AssetPathConverterBase::EXTENSION_NAME;
        *internal = internal->with(
            path, Value::map({{"hash", int64_t(0)}, {"size", int64_t(2 << 20)}, {"var", int64_t(version)}}));
    };
    if (isTableUpdate()) {
        addBundle("1243ea6aa67634ac98d68538c84a3a84", Configs::TableVersion());
        addBundle("ccd3b2480e3cdb3de8e6463595baf0c5", Configs::TableVersion());
    }
    if (isScriptUpdate()) addBundle("21f922c997e0ce6d37edd5d592364480", Configs::ScriptVersion());

    std::vector<Value::Entry> files;
    for (auto [path, entry] : internal->asMap()) files.push_back({path, entry});
    const auto externalFiles = external->asMap(); // must be a list, also where it doesn't count
    if (!isIgnoreExternal)
        for (auto [path, entry] : externalFiles) files.push_back({path, entry});
    state->installFiles_ = Value::map(files);
    // Nothing to install also means that neither version has changed, as each change adds a bundle
    // above. What store renews here is therefore the file lists.
    if (files.empty()) store(*state);
    observer.yield(!files.empty());
}

// --- installation

engine::Stream<float> Installer::installAssets() {
    return engine::Stream<float>::fromRoutine([state = state_](engine::Observer<float> observer, CancelFlag cancel) {
        return telling(install(state, observer, cancel), observer);
    });
}

Routine Installer::install(StatePtr state, engine::Observer<float> observer, CancelFlag cancel) {
    observer.next(0);
    const Value files = state->installFiles_;
    if (files.empty()) co_return observer.yield(1);

    const std::string text =
        co_await ReasonablenessTester::lackOfDiskSpace(AssetInstaller2::getInstallFileSizes(files));
    if (cancel) co_return;
    // A text means too little space. Throwing after the notice ends the stream with an error
    // before the installation begins.
    if (!text.empty()) {
        ServiceLocator<GameRestarter>::Instance()->notifyForce(text);
        throw std::runtime_error(text);
    }

    auto outcome = std::make_shared<Outcome>();
    AssetInstaller2::install(
        files, [=] { outcome->isOver = true; }, [=](std::exception_ptr error) { outcome->error = error; });
    engine::Single progress;
    progress = AssetInstaller2::ProgressValue().subscribe([observer](float value) { observer.next(value); });
    co_await wait(outcome, cancel);
    if (cancel) co_return;
    progress.dispose();
    // Reached only when the installation is complete: wait has thrown on an error, and a cancelled
    // run has returned. In both cases the saved versions and lists stay old, and the next check
    // compares against them.
    store(*state);
    observer.yield(1);
}

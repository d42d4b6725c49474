#pragma once
#include "assets/Loader.h"
#include "base/Value.h"

namespace IO {

// Installs files by lists that the asset server publishes, in place of those that it names by revision. A list is a map
// from paths to what each file should be: {"jp/….bundle": {"hash": 5, "var": 0, "size": 1024, "ver": 2}}. One check or
// one installation runs at a time; starting either ends the one before it, without a word.
class AssetInstaller2 {
public:
    using Files = base::Value; // such a map; null where a document held none
    using OnChecked = std::function<void(const Files& notInstalled, const std::string& listText)>;
    using OnError = std::function<void(std::exception_ptr)>;

    static engine::Reactive<float>& ProgressValue(); // 0 to 1
    static float Progress() { return ProgressValue().value(); }

    // Fetches a list and compares it with the text of the one that was installed last, which may be empty.
    static void getNotInstalledFiles(const std::string& url, const std::string& installedText, Loader::StatusPtr status,
                                     OnChecked callback, OnError onError = nullptr);
    static void install(const Files& list, std::function<void()> callback, OnError onError = nullptr);
    static void stop();

    // Removes all that is installed, and the account's file with it.
    static void uninstall();

    // Those of a list that differ from the previous one or aren't on the device.
    static Files getNotInstalledFiles(const Files& previous, const Files& list);
    static int64_t getInstallFileSizes(const Files& list); // 0 for a broken list
    static std::string getRealURL(const std::string& path);

private:
    static constexpr size_t BATCH_SIZE = 100; // downloads that are asked for at once

    static void start(std::function<engine::Routine(engine::CancelFlag)> routine, OnError onError);
    static engine::Routine downloadList(engine::CancelFlag cancel, std::string url, std::string installedText,
                                        Loader::StatusPtr status, OnChecked callback);
    static engine::Routine downloadFiles2(engine::CancelFlag cancel, Files list, std::function<void()> callback);
    static engine::Stream<double> downloadFileAsObservable(const std::vector<std::string>& urls); // 0 to 1
};

}

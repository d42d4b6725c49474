#pragma once
#include "base/Value.h"
#include "engine/Stream.h"
#include "engine/World.h"
#include "launcher/LocalServer.h"
#include <chrono>
#include <gtest/gtest.h>

// A client with an empty data folder beside a server with the sample world, which a test may change and pack anew.
class AssetWorld : public testing::Test {
public:
    // A file that a test needs beside the sample world's. All tests have it, so one packing serves them all.
    struct Brought {
        Brought(std::string contentFile, std::string text);
    };

protected:
    AssetWorld();
    ~AssetWorld() override;

    void write(const std::string& contentFile, const std::string& text);
    void pack();

    void begin(); // a start of the client, with the versions that the server names
    void end();
    void restart() { end(), begin(); }

    // Requests since the last call of this: their paths without host and query.
    std::vector<std::string> requests();
    // The files in the data folder.
    static std::vector<std::string> stored();
    static std::string storedText(const std::string& name);
    std::string served(const std::string& path) const; // below the asset server's folder

    template <class F>
    static bool framesUntil(F isOver, double seconds = 60) {
        auto begin = std::chrono::steady_clock::now();
        while (!isOver()) {
            engine::World::Instance().frame();
            std::chrono::duration<double> passed = std::chrono::steady_clock::now() - begin;
            if (passed.count() > seconds) return false;
        }
        return true;
    }
    // The stream's last value; fails where it ends with an error or not at all.
    template <class T>
    static T run(const engine::Stream<T>& stream) {
        auto run = stream.run();
        if (!framesUntil([&] { return run.isDone(); })) ADD_FAILURE() << "it doesn't end";
        if (run.error()) fail(run.error());
        return run.result() ? *run.result() : T();
    }

    // Plays a test in a process of its own, which may be killed. There `isChild` holds; it shares this one's world, and
    // has its data in the folder "data".
    bool isChild = false;
    void startChild(Process& process, const std::string& test) const;

    std::filesystem::path folder;
    std::optional<LocalServer> server;

private:
    static void fail(std::exception_ptr error);

    std::optional<engine::World> world_;
    size_t seen_ = 0;
    bool isPlain_ = true; // this test has changed nothing
};

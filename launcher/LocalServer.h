#pragma once
#include "launcher/Process.h"
#include <filesystem>
#include <map>
#include <memory>

// The local game server as a program of its own, for walks and for tests that talk to it over TLS.
class LocalServer {
public:
    // The folder holds its accounts and certificates. The world is what the packer has made.
    LocalServer(std::string program, std::string world, std::string folder, bool takesFaults = true);

    // The one that was built with the running test, on its packed world, with an empty folder in /tmp that goes with
    // it. Files of the world can be other ones there, by their names.
    static LocalServer beside(const std::map<std::string, std::string>& others = {});
    static std::filesystem::path world(); // which that one shows
    // As if somebody packed while it runs, in that folder: "exchange.json" or "tables/catalog.json" has this text now.
    void replace(const std::string& name, const std::string& text);
    ~LocalServer();
    LocalServer(LocalServer&&) = default;

    // For people: the server of the folder runs as long as anybody plays on it, whoever was first. Gives what holds it.
    // One that begins can begin a new log; the last one is kept as "log.old".
    static std::shared_ptr<void> join(const std::string& program, const std::string& world, const std::string& folder,
                                      bool withNewLog = false);

    void up(const std::vector<std::string>& options = {});
    void down(); // as a crash would
    // Sets a fault for the answers to come; server/Faults.h tells the words. Throws when the server refuses it.
    void command(const std::string& words);

    // The lines of its request log so far, and what it has reported as errors.
    std::vector<std::string> requests() const;
    std::vector<std::string> errors() const;
    const std::string& folder() const { return folder_; }
    int port(const std::string& name) const; // "https": game and asset files, "http": pages

private:
    std::string program_, world_, folder_;
    Process process_;
    bool takesFaults_, isTemporary_ = false;
};

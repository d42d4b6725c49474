#pragma once
#include <string>
#include <vector>

struct Options {
    std::string bin, world, data, server, picture, scene;
    std::string played; // where walks have their data and pictures, unless it is told
    bool headless = false;
    std::vector<std::string> walks;

    // The small copies of pictures that look different than they did, until somebody takes them over.
    std::string changed() const { return (played.empty() ? data : played) + "/changed"; }

    // What starts the client with the data of one folder, on the server of another.
    std::vector<std::string> clientWith(const std::string& itsData, const std::string& itsServer) const {
        std::vector<std::string> arguments{bin + "/client", "--world", world, "--data", itsData, "--server", itsServer};
        if (headless) arguments.push_back("--headless");
        if (!picture.empty()) arguments.insert(arguments.end(), {"--picture", picture});
        return arguments;
    }
};

#pragma once
#include "engine/Stream.h"
#include <memory>
#include <string>

namespace Common {

// Brings cue sheets out of bundles.
class SoundACBLoader {
public:
    // Keeps a sheet playable until it is disposed.
    class Handler {
    public:
        explicit Handler(std::string name) : name_(std::move(name)) {}
        Handler(const Handler&) = delete;
        ~Handler(); // warns where its owner has forgotten to dispose it
        void Dispose();

    private:
        std::string name_; // empty: disposed
    };

    static engine::Stream<std::shared_ptr<Handler>> load(const std::string& cueSheetName);
};

}

#pragma once
#include "engine/Stream.h"

namespace Sound {

// A cue sheet with voices, from the begin of its load until it is let go.
class AcbFileData {
public:
    explicit AcbFileData(std::string cueSheet) : cueSheet_(std::move(cueSheet)) {}
    AcbFileData(const AcbFileData&) = delete;
    ~AcbFileData();

    engine::Stream<engine::Unit> load(const std::string& acbFile, std::weak_ptr<AcbFileData> self);
    const std::string& cueSheet() const { return cueSheet_; }
    bool IsLoaded() const { return isLoaded_; }

    int VoiceTotal() const;
    std::vector<uint32_t> getCueIdToIndexList() const; // the ids of all cues, in their order
    std::string cueId2Name(uint32_t id) const;         // empty: there is none

private:
    std::string cueSheet_;
    bool isLoaded_ = false;
};

}

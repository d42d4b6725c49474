#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include <memory>

namespace WebApi::Decoder {
class CommonTutorialProgressType;
}

namespace UserData {

// How far the player is in the main tutorial and in the frontier's, and which lessons are over.
class TutorialData {
public:
    // A step as the screens see it. Each exists once, so steps can be compared as pointers.
    class IProgInfo {
    public:
        virtual ~IProgInfo() = default;
        virtual base::Hash Id() const = 0;
        virtual int64_t StepIdx() const = 0;
        virtual const IProgInfo* Next() const = 0;                   // null at the end
        virtual int64_t compare(std::string_view stepKey) const = 0; // below 0: before that step, 0: at it
    };

    TutorialData();
    ~TutorialData();

    const IProgInfo* CurMainProg() const; // null before the first reset, and after the end
    const IProgInfo* CurFroProg() const;

    void reset(const WebApi::Decoder::CommonTutorialProgressType& progress); // ends lessons, never begins one anew
    void advanceMainNext();
    void advanceFroNext();

    bool isFinishedFlag(std::string_view key) const { return isFinishedFlag(base::hashName(key)); }
    bool isFinishedFlag(base::Hash flag) const;
    // Tells the server where the table says so. Throws for a lesson that the table doesn't have.
    void finishFlag(std::string_view key) { finishFlag(base::hashName(key)); }
    void finishFlag(base::Hash flag);

private:
    struct Step;
    using Steps = base::OrderedMap<base::Hash, std::unique_ptr<Step>>;
    static Step* create(base::Hash id, Steps& steps);
    static void advance(Step*& step);

    Step* mainProg_ = nullptr;
    Step* froProg_ = nullptr;
    Steps mainIdMap_, froIdMap_;
    base::OrderedMap<base::Hash, bool> finishFlags_;
};

}

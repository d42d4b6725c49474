/*
 * Holds the player's side jobs as the server last reported them. The two reset overloads take in
 * progress and projects separately. ProgressData owns its tasks and keeps the earliest end among
 * the ongoing ones, worked out once for each update and not on every read.
 */
#pragma once
#include "base/Hash.h"
#include "core/containers/ReadOnlyDictionary.h"
#include <limits>

namespace WebApi {
// Declared only, as this header uses the records just by reference.
template <class X>
class Records;
namespace Decoder {
class CommonArbeitProgressType;
class CommonArbeitProjectType;
class CommonArbeitTaskType;
}
}

namespace UserData {

// Side jobs: the projects that the player has, and the one that is under way. Times are seconds since 1970.
class ArbeitData {
public:
    class Project {
    public:
        explicit Project(const WebApi::Decoder::CommonArbeitProjectType& data);
        int64_t Amount() const { return amount_; }
        base::Hash id;

    private:
        int64_t amount_;
    };

    class TaskData {
    public:
        // update casts the server's codes straight to these, so the numbers must match them.
        enum class StatusType { Ready = 0, Ongoing = 1, Finished = 2 };
        enum class ResultType { Failer = 0, Good = 1, VeryGood = 2 };

        explicit TaskData(const WebApi::Decoder::CommonArbeitTaskType& data);
        void update(const WebApi::Decoder::CommonArbeitTaskType& data);

        // 0 when the server gives no number. ProgressData uses it as key, so it must differ within
        // a list.
        int64_t dataId; // names it to the server
        base::Hash infoId;
        const std::vector<base::Hash>& AssignedUnitIds() const { return assignedUnitIds_; }
        StatusType Status() const { return status_; }
        ResultType Result() const { return result_; }
        int64_t Score() const { return score_; }
        int64_t EndAt() const { return endAt_; } // 0: not set

    private:
        std::vector<base::Hash> assignedUnitIds_;
        StatusType status_ = StatusType::Ready;
        ResultType result_ = ResultType::Failer;
        int64_t score_ = 0, endAt_ = 0;
    };

    class ProgressData {
    public:
        // The largest value, so that std::min yields to any real end.
        static constexpr int64_t never = std::numeric_limits<int64_t>::max();

        void update(const WebApi::Decoder::CommonArbeitProgressType& data);

        bool IsWorking() const { return isWorking_; }
        base::Hash PrjId() const { return prjId_; }
        int64_t EndAt() const { return endAt_; } // of the task that ends first; `never` when none is under way
        bool IsEnableMidRwd() const { return isEnableMidRwd_; }
        bool IsEnableCompRwd() const { return isEnableCompRwd_; }
        // An update empties the map, so a reference to a task does not last beyond it.
        const base::OrderedMap<int64_t, TaskData>& Tasks() const { return tasks_; }
        const std::vector<base::Hash>& PooledUnitIds() const { return pooledUnitIds_; }

    private:
        bool isWorking_ = false, isEnableMidRwd_ = false, isEnableCompRwd_ = false;
        base::Hash prjId_;
        int64_t endAt_ = never;
        base::OrderedMap<int64_t, TaskData> tasks_;
        std::vector<base::Hash> pooledUnitIds_;
    };

    // Needed because the deleted copy constructor suppresses the implicit default one.
    ArbeitData() = default;
    // This rules out moving too, so the object is handed on by reference.
    ArbeitData(const ArbeitData&) = delete;

    void reset(const WebApi::Decoder::CommonArbeitProgressType& progress);
    void reset(const WebApi::Records<WebApi::Decoder::CommonArbeitProjectType>& projects); // others stay

    ProgressData progressData;
    const Container::ReadOnlyDictionary<base::Hash, Project>& Projects() const { return view_; }

private:
    // Must stay before view_, which is built from it.
    base::OrderedMap<base::Hash, Project> projects_;
    Container::ReadOnlyDictionary<base::Hash, Project> view_{projects_};
};

}

/*
 * Copies the server's records of side jobs into the player's data. Progress is replaced as a
 * whole, with its tasks built anew, while projects are merged into those already held.
 */
#include "user/ArbeitData.h"
#include "core/StrId.h"
#include "net/webapi/records/CommonEvent.h"
#include <algorithm>

namespace UserData {

ArbeitData::Project::Project(const WebApi::Decoder::CommonArbeitProjectType& data)
    : id(StrId::cnv(data.ArbeitProjectId())), amount_(data.Amount()) {}

ArbeitData::TaskData::TaskData(const WebApi::Decoder::CommonArbeitTaskType& data)
    : dataId(data.TaskWorkId().value_or(0)), infoId(StrId::cnv(data.ArbeitTaskId())) {
    // The two ids are set once; the rest can change and comes from update.
    update(data);
}

void ArbeitData::TaskData::update(const WebApi::Decoder::CommonArbeitTaskType& data) {
    assignedUnitIds_ = StrId::cnv(data.AssignedUnitIds());
    status_ = static_cast<StatusType>(data.StatusCode());
    result_ = static_cast<ResultType>(data.ResultCode());
    score_ = data.Score();
    endAt_ = data.TaskReadyAt().value_or(0);
}

void ArbeitData::ProgressData::update(const WebApi::Decoder::CommonArbeitProgressType& data) {
    bool isRunning = data.StatusCode() == 1;
    // Unless the status is 1, no project is named.
    prjId_ = isRunning ? StrId::cnv(data.ArbeitProjectId()) : base::Hash{};
    isEnableMidRwd_ = data.InterimInspectionStatusCode() == 1;
    isEnableCompRwd_ = data.LastInspectionStatusCode() == 1;

    tasks_.clear();
    for (WebApi::Decoder::CommonArbeitTaskType task : data.Tasks()) {
        TaskData made(task);
        if (!tasks_.add(made.dataId, made)) throw base::DuplicateKey("two tasks have one number");
    }
    pooledUnitIds_ = StrId::cnv(data.PooledUnitIds());

    endAt_ = never;
    // Ongoing tasks ending at 500 and 300 beside a finished one of 100 give 300.
    for (auto& [id, task] : tasks_) {
        if (task.Status() == TaskData::StatusType::Ongoing) endAt_ = std::min(endAt_, task.EndAt());
    }
    // A running project whose tasks have all finished, or not begun, does not count as working.
    isWorking_ = isRunning && endAt_ != never;
}

void ArbeitData::reset(const WebApi::Decoder::CommonArbeitProgressType& progress) { progressData.update(progress); }

void ArbeitData::reset(const WebApi::Records<WebApi::Decoder::CommonArbeitProjectType>& projects) {
    for (WebApi::Decoder::CommonArbeitProjectType data : projects) {
        Project project(data);
        // An amount of 0 means the project is gone.
        if (project.Amount() == 0)
            projects_.erase(project.id);
        else
            projects_.set(project.id, project);
    }
}

}

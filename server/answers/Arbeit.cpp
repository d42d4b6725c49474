// Side jobs: a project with its tasks, which characters do while the player is away. content/server/arbeit.json says
// how long they take and what they bring.
#include "server/Clock.h"
#include "server/Tables.h"
#include "server/rules/Goods.h"
#include "server/rules/Inbox.h"
#include "server/rules/SideJobs.h"
#include "server/rules/Upkeep.h"
#include <algorithm>

namespace server {

using base::Value;

namespace {

constexpr int Ready = 0, Ongoing = 1, Finished = 2;       // what a task's "status_code" says
constexpr int Failure = 0, Success = 1, GreatSuccess = 2; // and its "result_code"
constexpr int NotYet = 0, Waits = 1, Taken = 2;           // and those of the rewards of a project
constexpr const char *Interim = "interim_inspection_status_code", *Last = "last_inspection_status_code";
constexpr int64_t Minute = 60;
const Value none = Value::list({});

// --- the project that runs

Value progressOf(const Call& call) {
    const Value known = call.block("arbeit_progress");
    if (!known.isNull()) return known;
    return Value::map({{"status_code", 0}, {"arbeit_project_id", ""}, {"pooled_unit_ids", none}, {"tasks", none}});
}

Value saved(const Call& call, const Value& progress) {
    call.setBlock("arbeit_progress", progress);
    return progress;
}

std::string projectOf(const Value& progress) { return std::string(progress["arbeit_project_id"].asText()); }
Value recordOf(const std::string& project) { return Tables::own("arbeit")["projects"][project]; }
int64_t codeOf(const Value& progress, const char* key) { return Tables::number(progress, key); }

constexpr const char* Results[] = {"failureRewardId", "successRewardId", "greatSuccessRewardId"}; // by "result_code"

// A task's row, with what each result brings in place of its name; null: there is no such task any more.
Value taskOf(const Value& id) {
    const Value* row = Tables::row("arbeit_task", id.asText());
    if (!row) return {};
    const Value rewards = Tables::own("arbeit", {"rewards"});
    Value task = *row;
    for (const char* result : Results)
        task = task.with(result, Tables::in(rewards, Tables::text(*row, result).c_str()));
    return task;
}

// {"interim": […], "complete": […], "tasks": {"task_cat": {…}}}: the project as it was when she began it. Older
// accounts go by today's.
constexpr const char* Noted = "arbeit_rewards";

// What the project brings, "interim" and "complete".
Value rewardsOf(const Call& call, const std::string& project, const char* which) {
    const Value noted = call.block(Noted);
    return Tables::in(noted.isMap() ? noted : Tables::own("arbeit", {"projects", project}), which);
}

// With the rewards that can be had now: one when half of the tasks are done, one for all.
Value withRewards(const Value& progress) {
    const auto tasks = progress["tasks"].asList();
    const auto done =
        std::ranges::count_if(tasks, [](const Value& task) { return task["status_code"].asInt64() == Finished; });
    auto status = [&](const char* key, bool isReached) {
        const int64_t now = codeOf(progress, key);
        return now == NotYet && isReached ? int64_t{Waits} : now;
    };
    const int64_t count = int64_t(tasks.size());
    return progress.with(Interim, status(Interim, done * 2 >= count && done > 0))
        .with(Last, status(Last, done == count && done > 0));
}

Value startProject(Call& call) {
    const std::string id(call.request["arbeit_project_id"].asText());
    Goods goods(call);
    if (goods.owned(id) < 1 || progressOf(call)["status_code"].asInt64() != 0) throw Refusal{Session};
    const Value record = recordOf(id);
    std::vector<Value> tasks, pool;
    Value::Map rows;
    for (const Value& task : record["tasks"].asList()) {
        rows.set(task["id"].asText(), taskOf(task["id"]));
        tasks.push_back(Value::map({{"task_work_id", Clock::now() * 100 + int64_t(tasks.size())},
                                    {"arbeit_task_id", task["id"]},
                                    {"assigned_unit_ids", none},
                                    {"status_code", Ready},
                                    {"result_code", Failure},
                                    {"score", 0}}));
    }
    for (const Value& unit : blockOfToday(call, "units").asList()) pool.push_back(unit["unit_id"]);
    call.setBlock(Noted,
                  Value::map({{"interim", record["interim"]}, {"complete", record["complete"]}, {"tasks", rows}}));
    const Value progress = saved(
        call, Value::map({{"status_code", 1}, {"arbeit_project_id", id}, {"pooled_unit_ids", pool}, {"tasks", tasks}}));
    std::vector<Value> owned; // the one that she has left for it can be used up
    for (auto [project, row] : Tables::rows("arbeit_project").asMap())
        owned.push_back(
            Value::map({{"arbeit_project_id", project.string()}, {"amount", goods.owned(project.string())}}));
    return Value::map({{"inventory", goods.inventory().with("arbeit_projects", owned)}, {"arbeit_progress", progress}});
}

// --- its tasks

// Each task through `change`.
template <class Change>
Value changed(const Value& progress, Change change) {
    std::vector<Value> tasks;
    for (const Value& task : progress["tasks"].asList()) tasks.push_back(change(task));
    return progress.with("tasks", tasks);
}

int64_t minutesOf(const Value& progress, const Value& task) {
    for (const Value& known : recordOf(projectOf(progress))["tasks"].asList())
        if (Value::alike(known["id"], task["arbeit_task_id"])) return known["minutes"].asInt64();
    return 0;
}

Value startTasks(Call& call) {
    const Value progress = progressOf(call);
    std::vector<Value> busy;
    for (const Value& task : progress["tasks"].asList())
        for (const Value& unit : task["assigned_unit_ids"].asList()) busy.push_back(unit);
    auto isFree = [&](const Value& unit) {
        return contains(progress["pooled_unit_ids"], unit) && !contains(busy, unit);
    };
    const Value started = changed(progress, [&](const Value& task) {
        for (const Value& element : call.request["arbeit_task_elements"].asList()) {
            const Value& units = element["unit_ids"];
            const Value* row = Tables::row("arbeit_task", task["arbeit_task_id"].asText());
            if (!Value::alike(element["task_work_id"], task["task_work_id"]) ||
                task["status_code"].asInt64() != Ready || units.size() == 0 || !row ||
                int64_t(units.size()) > Tables::number(*row, "assignCount") ||
                !std::ranges::all_of(units.asList(), isFree))
                continue;
            for (const Value& unit : units.asList()) busy.push_back(unit);
            return task.with("status_code", Ongoing)
                .with("assigned_unit_ids", units)
                .with("task_ready_at", Clock::now() + minutesOf(progress, task) * Minute);
        }
        return task;
    });
    return Value::map({{"arbeit_progress", saved(call, started)}});
}

Value abortTasks(Call& call) {
    const Value left = changed(progressOf(call), [&](const Value& task) {
        const bool isMeant = contains(call.request["task_work_ids"], task["task_work_id"]);
        if (!isMeant || task["status_code"].asInt64() != Ongoing) return task;
        return task.with("status_code", Ready).with("assigned_unit_ids", none).without("task_ready_at");
    });
    return Value::map({{"arbeit_progress", saved(call, left)}});
}

// What it brings that some of them get on well, by the rule of the page that shows them.
int64_t scoreOfPairs(const Value& units) {
    constexpr int64_t Points = 10;
    int64_t score = 0;
    for (auto [id, combo] : Tables::rows("arbeit_combo").asMap()) {
        const Value& wanted = Tables::in(combo, "actressIds");
        const auto isMeant = [&](const Value& unit) {
            const Value* base = Tables::row("chara_base", unit.asText());
            return base && contains(wanted, Tables::text(*base, "actressId"));
        };
        const int64_t enough = std::max<int64_t>(1, Tables::number(combo, "handLowerLimit"));
        if (std::ranges::count_if(units.asList(), isMeant) >= enough) score += Points;
    }
    return score;
}

// How good they are at it together. What is asked for twice counts twice.
int64_t scoreOf(const Value& task, const Value& row) {
    int64_t score = scoreOfPairs(task["assigned_unit_ids"]);
    for (const Value& unit : task["assigned_unit_ids"].asList()) {
        const Value* own = Tables::row("arbeit_chara_aptitude", unit.asText());
        for (const Value& aptitude : (own ? Tables::in(*own, "aptitudes") : none).asList())
            for (const Value& wanted : Tables::in(row, "aptitudes").asList())
                if (const Value* kind = Tables::row("arbeit_aptitude", aptitude.asText());
                    kind && Value::alike(aptitude, wanted))
                    score += Tables::number(*kind, "taskPoint");
    }
    return score;
}

bool isOver(const Value& task) {
    return task["status_code"].asInt64() == Ongoing && task["task_ready_at"].asInt64() <= Clock::now();
}

std::vector<Value> give(Goods& goods, const Value& rewards) {
    std::vector<Value> given;
    for (const Value& reward : rewards.asList())
        given.push_back(goods.give({std::string(reward["catalog_id"].asText()), reward["amount"].asInt64()}));
    return given;
}

Value answer(const Goods& goods, const Value& progress, const std::vector<Value>& rewards) {
    return Value::map({{"inventory", goods.inventory()},
                       {"resource", goods.resource()},
                       {"arbeit_progress", progress},
                       {"rewards", rewards}});
}

// Ends those tasks whose time is over, and hands on what each brings. One that is gone goes by its row as it was.
Value ended(const Call& call, const Value& progress, const std::function<void(const Value& rewards)>& bring) {
    const Value before = Tables::in(call.block(Noted), "tasks");
    return withRewards(changed(progress, [&](const Value& task) {
        if (!isOver(task)) return task;
        const Value &id = task["arbeit_task_id"], now = taskOf(id),
                    row = now.isNull() ? Tables::in(before, std::string(id.asText()).c_str()) : now;
        if (!row.isMap()) return task;
        const int64_t score = scoreOf(task, row);
        const int result = score < Tables::number(row, "requiredScoreForSuccess")        ? Failure
                           : score < Tables::number(row, "requiredScoreForGreatSuccess") ? Success
                                                                                         : GreatSuccess;
        bring(row[Results[result]]);
        return task.with("status_code", Finished)
            .with("result_code", result)
            .with("score", score)
            .with("assigned_unit_ids", none); // who is home is free for the next one
    }));
}

// Nobody can wait for those that are gone: they end now.
Value calledHome(const Value& progress) {
    return changed(progress, [](const Value& task) {
        return task["status_code"].asInt64() == Ongoing ? task.with("task_ready_at", Clock::now()) : task;
    });
}

Value endTasks(Call& call) {
    Goods goods(call);
    std::vector<Value> rewards;
    const Value progress = ended(call, progressOf(call), [&](const Value& all) {
        for (const Value& one : give(goods, all)) rewards.push_back(one);
    });
    return answer(goods, saved(call, progress), rewards);
}

// --- what the project brings

Value inspectProject(Call& call) {
    Goods goods(call);
    const Value progress = progressOf(call);
    if (codeOf(progress, Interim) != Waits) return answer(goods, progress, {});
    const std::vector<Value> rewards = give(goods, rewardsOf(call, projectOf(progress), "interim"));
    return answer(goods, saved(call, progress.with(Interim, Taken)), rewards);
}

// The project is used up only now: one that was left can begin again.
Value endProject(Call& call) {
    Goods goods(call);
    const Value progress = progressOf(call);
    const std::string project = projectOf(progress);
    if (codeOf(progress, Last) != Waits || !goods.take(project, 1)) return answer(goods, progress, {});
    const std::vector<Value> rewards = give(goods, rewardsOf(call, project, "complete"));
    call.setBlock("arbeit_progress", Value());
    return answer(goods, progressOf(call), rewards);
}

void toPresents(const Call& call, const Value& rewards) {
    for (const Value& one : rewards.asList())
        Inbox::put(call, std::string(one["catalog_id"].asText()), one["amount"].asInt64(), "お手伝いの報酬です");
}

// It ends here, and what it owes her goes to her presents.
void settle(const Call& call, const Value& known) {
    const std::string project = projectOf(known);
    const auto bring = [&](const Value& rewards) { toPresents(call, rewards); };
    const Value progress = ended(call, known, bring);
    if (codeOf(progress, Interim) == Waits) bring(rewardsOf(call, project, "interim"));
    if (codeOf(progress, Last) == Waits) {
        bring(rewardsOf(call, project, "complete"));
        std::vector<Value> projects; // that one is used up, also where the catalog doesn't know it any more
        for (const Value& one : call.block("arbeit_projects").asList()) {
            const int64_t left = one["amount"].asInt64() - (one["arbeit_project_id"].asText() == project);
            if (left > 0) projects.push_back(one.with("amount", left));
        }
        call.setBlock("arbeit_projects", projects);
    }
    call.setBlock("arbeit_progress", Value());
}

// For another one. Who is still at work has worked for nothing.
Value abortProject(Call& call) {
    settle(call, progressOf(call));
    return Value::map({{"arbeit_progress", progressOf(call)}});
}

const Endpoints endpoints{
    {"api/v2/arbeit/start_project", startProject}, {"api/v2/arbeit/abort_project", abortProject},
    {"api/v2/arbeit/start_task", startTasks},      {"api/v2/arbeit/abort_task", abortTasks},
    {"api/v2/arbeit/end_task", endTasks},          {"api/v2/arbeit/inspect_project", inspectProject},
    {"api/v2/arbeit/end_project", endProject}};

}

// A project is used up only at its end, so who has begun one that is gone still has it.
void SideJobs::putRight(const Call& call) {
    const Value known = call.block("arbeit_progress");
    if (!known.isMap()) return;
    const std::string project = projectOf(known);
    if (project.empty()) return;
    std::vector<Value> tasks, gone;
    for (const Value& task : known["tasks"].asList())
        (Tables::row("arbeit_task", task["arbeit_task_id"].asText()) ? tasks : gone).push_back(task);
    if (tasks.empty() || !Tables::thing("arbeit_project", project) ||
        !Tables::own("arbeit", {"projects"}).contains(project))
        return settle(call, calledHome(known));
    ended(call, calledHome(known.with("tasks", gone)), [&](const Value& rewards) { toPresents(call, rewards); });
    const auto there = [](const Value& units) {
        std::vector<Value> left;
        for (const Value& unit : units.asList())
            if (Tables::thing("chara_base", unit.asText())) left.push_back(unit);
        return left;
    };
    for (Value& task : tasks) // older accounts still have those here who are home
        if (task["status_code"].asInt64() == Finished) task = task.with("assigned_unit_ids", none);
    Value now = known.with("pooled_unit_ids", there(known["pooled_unit_ids"]));
    now = now.with("tasks", tasks);
    if (tasks.size() < known["tasks"].size()) now = withRewards(now);
    if (!(now == known)) call.setBlock("arbeit_progress", now);
}

}

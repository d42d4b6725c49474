#pragma once
#include <memory>
#include <utility>
#include <vector>

namespace BattleAI {

class AIRoot;

// Something that the auto-pilot does for a while. Made once, and entered again and again.
class TaskBase {
public:
    explicit TaskBase(AIRoot& target) : Target(target) {}
    virtual ~TaskBase() = default;
    virtual void enter() = 0;
    virtual bool tick(float deltaT) = 0; // false: it is over
    virtual void exit() {}

protected:
    AIRoot& Target;
};

// Runs one task after another. The first tick comes with the entry, the exit with the last tick.
class TaskUpdater {
public:
    void regist(TaskBase* task) { // without a word to the one before
        task_ = task;
        isNew_ = true;
    }
    bool update(float deltaT) {
        if (!task_) return false;
        if (std::exchange(isNew_, false)) task_->enter();
        if (task_->tick(deltaT)) return true;
        std::exchange(task_, nullptr)->exit();
        return false;
    }

private:
    TaskBase* task_ = nullptr;
    bool isNew_ = false;
};

// Tasks in a row. The same one may come several times.
class SequencialNode {
public:
    void add(TaskBase* task) {
        if (taskList_.empty()) updater_.regist(task);
        taskList_.push_back(task);
    }
    bool update(float deltaT) {
        if (currentIndex_ >= taskList_.size()) return false;
        if (updater_.update(deltaT)) return true;
        if (++currentIndex_ >= taskList_.size()) return false;
        updater_.regist(taskList_[currentIndex_]);
        return true;
    }
    void clear() {
        taskList_.clear();
        currentIndex_ = 0;
    }

private:
    std::vector<TaskBase*> taskList_;
    size_t currentIndex_ = 0;
    TaskUpdater updater_;
};

// Tasks side by side.
class ParallelNode {
public:
    void add(TaskBase* task) {
        if (task) taskList_.emplace_back().regist(task);
    }
    bool update(float deltaT) { // false: all are over
        bool isRunning = false;
        for (TaskUpdater& task : taskList_) isRunning |= task.update(deltaT);
        return isRunning;
    }
    void clear() { taskList_.clear(); }

private:
    std::vector<TaskUpdater> taskList_;
};

}

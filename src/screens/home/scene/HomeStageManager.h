#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"

namespace PageCommon {
class TheaterStage;
}
namespace Pages::Frame::HomeTop {
class MainPage;
}
namespace Scenario {
class ScenarioPlayerHome;
class ScenarioPlayerHomeAction;
class ScenarioPlayerHomeGame;
}

namespace Scenario::Home {

// What stands behind the home page: the players of its scripts, and the stage, which stays from one visit to the next.
// Battles and mini games make room by destroying it.
class HomeStageManager : public ComponentEx {
public:
    // The stage that was built last. It is destroyed with its entry.
    class HomeTheaterCache {
    public:
        base::Hash Name() const { return name_; } // of its template
        PageCommon::TheaterStage* Stage() const { return stage_; }
        void setCache(base::Hash stageName, PageCommon::TheaterStage* stage); // that before is destroyed
        void clear();
        bool isExistCache() const { return stage_; }
        bool isMatchedCache(base::Hash stageName) const { return stage_ && stageName == name_; }

    private:
        base::Hash name_;
        engine::Ref<PageCommon::TheaterStage> stage_;
    };

    static HomeStageManager* setup(); // makes it where there is none
    static engine::Ref<HomeStageManager> InstanceOrNull() { return self_g; }
    static void destroy();

    ScenarioPlayerHome* HomePlayer() const { return homePlayer_; }               // of the page's script
    ScenarioPlayerHome* StagePlayer() const { return stagePlayer_; }             // of the stage's own
    ScenarioPlayerHomeAction* ScenarioPlayer() const { return scenarioPlayer_; } // of the character in front
    ScenarioPlayerHomeGame* HomeGamePlayer() const { return miniGamePlayer_; }
    HomeTheaterCache& HomeCache() { return cache_; }

    void play(const std::string& scriptName, engine::Object* layoutParent, Pages::Frame::HomeTop::MainPage* homeTopPage,
              bool isDressView);
    void setActive(bool active);
    // The script gets all events as constants: EventId_HomeTap0 and so on.
    void request(ScenarioPlayerHome& player, const std::string& scriptName, engine::Object* layoutParent,
                 ScenarioPlayerHome* linkedParent = nullptr);
    void stop();

    // The player wants another number of characters than when home was opened last.
    bool isForceReset() const;
    void updateForceReset();

    template <class T>
    static T* createObj(engine::Transform* parent, const std::string& name) {
        return engine::Object::create(name, parent)->add<T>();
    }

    void started() override { updateForceReset(); }

private:
    engine::Ref<ScenarioPlayerHome> homePlayer_, stagePlayer_;
    engine::Ref<ScenarioPlayerHomeAction> scenarioPlayer_;
    engine::Ref<ScenarioPlayerHomeGame> miniGamePlayer_;
    HomeTheaterCache cache_;
    int preAvatarCap_ = 0;
    static inline engine::Ref<HomeStageManager> self_g;
};

}

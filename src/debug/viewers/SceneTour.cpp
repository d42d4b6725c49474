#include "app/Configs.h"
#include "app/RestartSceneRoot.h"
#include "assets/SceneResources.h"
#include "core/ComponentEx.h"
#include "engine/Pace.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/widgets/Gui.h"
#include <algorithm>
#include <filesystem>

namespace Debug {

// Opens all other scenes of tests/scenes, one after the other, so that a walk hears what each of them reports.
class SceneTour : public ComponentEx {
public:
    void started() override {
        object()->keepOverScenes();
        start(openAll());
    }
    void immediateGui() override { engine::Gui::label(engine::Rect{10, 10, 400, 30}, text_); }

private:
    engine::Routine openAll() {
        namespace fs = std::filesystem;
        const fs::path folder = Configs::ApplicationDataPath() + "/../../../tests/scenes";
        std::vector<std::string> names;
        for (const auto& entry : fs::recursive_directory_iterator(folder))
            if (entry.path().extension() == ".scene")
                names.push_back(fs::relative(entry.path(), folder).replace_extension());
        std::ranges::sort(names);
        std::erase(names, engine::World::sceneName());
        for (const std::string& name : names) {
            text_ = "tour: " + name;
            Restart::SceneRoot::NextSceneName_g = name;
            engine::World::loadScene("restart"); // which forgets what the one before has loaded
            while (engine::World::sceneName() != name) co_await engine::nextFrame();
            // A scene shows its content a second after it has loaded, and that loads what it names.
            double end = engine::Time::unscaledTime() + 5;
            const auto isReading = [&] {
                return engine::Pace::quietFrames() < 10 && engine::Time::unscaledTime() < end + 3;
            };
            while (engine::Time::unscaledTime() < end || isReading()) {
                co_await engine::nextFrame();
                if (SceneResources::IsLoading()) end = std::max(end, engine::Time::unscaledTime() + 2);
            }
        }
        text_ = "tour: all " + std::to_string(names.size()) + " scenes have been open";
    }

    std::string text_;
};

}

COMPONENT(Debug::SceneTour)

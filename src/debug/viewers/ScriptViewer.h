#pragma once
#include "base/OrderedMap.h"
#include "core/ComponentEx.h"
#include "engine/widgets/Gui.h"

namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UIImageEx;
}
namespace base {
struct LogLine;
}

namespace Scenario {

class ScenarioPlayerDebug;
namespace DebugView {
class Grid;
}

// Plays scenes straight from the texts below content/bundles/scriptAssets/: one, or all of some folders, one after the
// other and without a touch. docs/viewers.md tells how to work it.
class MirelScriptViewer : public ComponentEx {
public:
    enum class PlayMode { Normal, FastAll };
    static constexpr int FORCE_SELECT_IDX_MAX = 3;

    static engine::Ref<MirelScriptViewer> Instance(); // null: there is none
    static TexClusterForImage::ManagerRoot* TexManager();

    void load(); // lists the texts anew
    void play(const std::string& script, const std::string& label);
    engine::Stream<engine::Unit> playAsObservable(const std::string& script, const std::string& label);
    void stop();
    void clear(); // the next script is read anew

    void created() override;
    void started() override;
    void eachUpdate() override;
    void immediateGui() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    struct MyDebug { // a grid, and a dot in the middle
        engine::Ref<engine::Object> root;
        engine::Ref<DebugView::Grid> grid;
        engine::Ref<::UI::UIImageEx> centerDot;
        void enable(bool on) const;
        void color(engine::Colour lines, engine::Colour dot) const;
        void fields(engine::Fields& f);
    };
    using Folders = base::OrderedMap<std::string, std::vector<std::string>>;

    static engine::Ref<ScenarioPlayerDebug> player();
    engine::Routine setup();
    void whenReady(std::function<void()> action);
    engine::Routine debugPlayAll();
    void logCallBackHandler(const base::LogLine& line);
    void outAllErrorLog();
    void readKeys();
    void showMenu();
    void showNormal();
    void showFastAll();
    void showGrids();
    void showLog();
    void showErrors();

    engine::Ref<engine::Object> cam_, playerParent_;
    MyDebug debug_;
    std::unique_ptr<TexClusterForImage::ManagerRoot> texManager_;
    std::string scriptRootDirName_ = "scriptAssets";
    Folders fileList_;                                     // the scripts of each folder
    base::OrderedMap<std::string, bool> debugAllPlayList_; // which of them are played when all are
    std::string currentType_, selectScriptId_, selectLable_, allErrorLogOutputPath_;
    int forceSelectIdx_ = 0;
    bool isBruteForceSelectIdx_ = false;
    PlayMode playMode_ = PlayMode::Normal;
    engine::Rect guiScriptWindow_{0, 0, 480, 1050}, guiLogWindow_{0, 400, 480, 580}, guiErrorWindow_{0, 400, 480, 380};
    engine::Vector2 typeView_, idView_, debugAllView_, logView_, errorView_;
    std::vector<std::string> log_, allErrorLog_;
    bool isAutoLogClear_ = true, viewEnabled_ = true, logEnabled_ = false, errorEnabled_ = false;
    engine::Routine debugPlay_;
    size_t played_ = 0, toPlay_ = 0, exceptions_ = 0; // of that run
    int plays_ = 0;                                   // the latest one brings the menu back
    bool init_ = false;
    std::function<void()> wanted_; // what was tapped before that
    engine::Serial lines_;
};

}

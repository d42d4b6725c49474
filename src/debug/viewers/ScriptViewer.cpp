#include "debug/viewers/ScriptViewer.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "app/OptionParameters.h"
#include "app/RegularGarbageCollector.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "debug/ExceptionWindow.h"
#include "debug/viewers/DebugGrid.h"
#include "debug/viewers/ScenarioPlayerDebug.h"
#include "engine/Report.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "engine/machine/LogLines.h"
#include "engine/machine/Screen.h"
#include "gfx/textures/TexClusterForImage.h"
#include "net/webapi/records/CommonPlayer.h"
#include "sound/CorePlayer.h"
#include "sound/MirelVoicePlayer.h"
#include "sound/Player.h"
#include "ui/UIImageEx.h"
#include <algorithm>
#include <filesystem>

namespace Scenario {

COMPONENT(MirelScriptViewer)

using engine::Gui;
using engine::Key;
namespace fs = std::filesystem;

constexpr const char *ScriptKey = "MirelScriptViewer:ScriptId", *LabelKey = "MirelScriptViewer:Label",
                     *ErrorLogKey = "MirelScriptViewer:ErrorLogOutputPath", *IgnoreName = "document";

static void chooseScripts(Configs::LoadTarget from) {
    Configs::setLoadTargets(Configs::LoadTarget::Server, Configs::LoadTarget::Server, from);
}

// --- its life

void MirelScriptViewer::MyDebug::fields(engine::Fields& f) {
    f("root", root);
    f("grid", grid);
    f("centerDot", centerDot);
}

void MirelScriptViewer::fields(engine::Fields& f) {
    f("cam_", cam_);
    f("playerParent_", playerParent_);
    f("debug_", debug_);
}

engine::Ref<MirelScriptViewer> MirelScriptViewer::Instance() {
    return ServiceLocator<MirelScriptViewer>::InstanceOrNull();
}
engine::Ref<ScenarioPlayerDebug> MirelScriptViewer::player() { return ServiceLocator<ScenarioPlayerDebug>::Instance(); }

TexClusterForImage::ManagerRoot* MirelScriptViewer::TexManager() {
    const auto viewer = Instance();
    if (!viewer) return nullptr;
    if (!viewer->texManager_) viewer->texManager_ = std::make_unique<TexClusterForImage::ManagerRoot>(10'485'760);
    return viewer->texManager_.get();
}

void MirelScriptViewer::created() {
    if (AppInfo::DevType() == AppInfo::DevelopmentType::Dev) object()->add<Sub::ExceptionWindow>();
    engine::Screen::setAntiAliasing(4);
    ServiceLocator<MirelScriptViewer>::set(this);
    chooseScripts(Configs::LoadTarget::Local); // before the player is there, which asks once
    load();
    debug_.enable(false);
}

void MirelScriptViewer::started() {
    lines_ = engine::logLines().subscribe([this](const base::LogLine& line) { logCallBackHandler(line); });
    selectScriptId_ = engine::Preferences::getText(ScriptKey);
    allErrorLogOutputPath_ = engine::Preferences::getText(ErrorLogKey, "../../scripts/AllErrorLog.txt");
    start(setup());
}

engine::Routine MirelScriptViewer::setup() {
    if (!Sound::Player::IsValid()) co_await Sound::Player::setupAsObservable();
    Configs::SoundCorePlayer()->object()->getOrAdd<Sound::MirelVoicePlayer>()->setup();
    Singleton<Config::OptionParameters>::Instance()->setup(WebApi::Decoder::CommonSettingType()); // the usual volumes
    init_ = true;
    if (wanted_) std::exchange(wanted_, {})();
}

// The windows are there before the sound is.
void MirelScriptViewer::whenReady(std::function<void()> action) {
    init_ ? action() : void(wanted_ = std::move(action));
}

void MirelScriptViewer::destroyed() {
    lines_ = nullptr;
    debugPlay_ = {};
    ServiceLocator<ScenarioPlayerDebug>::clear(); // its stage goes with this one
    if (Instance() == this) ServiceLocator<MirelScriptViewer>::clear();
    chooseScripts(Configs::LoadTarget::Server);
    texManager_ = nullptr;
}

// --- scripts

void MirelScriptViewer::load() {
    fileList_ = {};
    debugAllPlayList_ = {};
    const fs::path root = Configs::ApplicationDataPath() + "/../../../content/bundles/" + scriptRootDirName_;
    std::error_code error;
    std::vector<std::string> folders, scripts;
    for (const auto& entry : fs::directory_iterator(root, error))
        if (entry.is_directory() && entry.path().filename() != IgnoreName) folders.push_back(entry.path().filename());
    for (const auto& entry : fs::recursive_directory_iterator(root, error))
        if (entry.path().extension() == ".txt") scripts.push_back(entry.path().stem());
    std::ranges::sort(scripts);
    for (const std::string& script : scripts) {
        const std::string folder = script.substr(0, script.find('_'));
        if (!std::ranges::count(folders, folder)) continue;
        fileList_[folder].push_back(script);
        debugAllPlayList_.set(folder, false);
    }
}

engine::Stream<engine::Unit> MirelScriptViewer::playAsObservable(const std::string& script, const std::string& label) {
    if (isAutoLogClear_) log_.clear();
    if (script.empty()) return engine::Stream<engine::Unit>::empty();
    viewEnabled_ = false;
    cam_->setActive(false);
    return engine::Stream<engine::Unit>::create([=, this](engine::Observer<engine::Unit> observer) {
        const engine::Ref<MirelScriptViewer> self(this);
        const int play = ++plays_;
        player()->request({.scriptId = script,
                           .labelId = label,
                           .onFinish =
                               [self, observer, play] {
                                   if (!self) return;
                                   if (play == self->plays_) { // else another one has begun meanwhile
                                       self->viewEnabled_ = true;
                                       self->cam_->setActive(true);
                                   }
                                   observer.yield({});
                               },
                           .isFade = true,
                           .texManager = TexManager(),
                           .layouterParent = playerParent_,
                           .isComeback = true});
        return engine::Subscription();
    });
}

void MirelScriptViewer::play(const std::string& script, const std::string& label) {
    playAsObservable(script, label).subscribe([](engine::Unit) {
        RegularGarbageCollector::unloadResources().subscribe();
    });
}

void MirelScriptViewer::stop() {
    debugPlay_ = {};
    player()->stop(false);
}

void MirelScriptViewer::clear() { player()->cacheClear(); }

// Once with the choice that is set; by brute force also with each later one.
engine::Routine MirelScriptViewer::debugPlayAll() {
    std::vector<std::string> scripts;
    for (const auto& [folder, isChosen] : debugAllPlayList_) {
        if (!isChosen) continue;
        const auto& all = fileList_[folder];
        const auto from = std::ranges::find(all, selectScriptId_);
        scripts.insert(scripts.end(), from == all.end() ? all.begin() : from, all.end());
    }
    const int first = forceSelectIdx_, last = isBruteForceSelectIdx_ ? FORCE_SELECT_IDX_MAX - 1 : first;
    played_ = exceptions_ = 0;
    toPlay_ = first < FORCE_SELECT_IDX_MAX ? scripts.size() * size_t(last - first + 1) : 0;
    while (played_ < toPlay_) {
        forceSelectIdx_ = first + int(played_ / scripts.size());
        player()->ForceSelectIdx(forceSelectIdx_);
        play(scripts[played_ % scripts.size()], "");
        while (player()->IsPlaying()) co_await engine::nextFrame();
        played_++;
    }
    forceSelectIdx_ = first;
}

// --- the log

void MirelScriptViewer::logCallBackHandler(const base::LogLine& line) {
    std::string text = line.text;
    if (line.type == base::LogType::Exception) exceptions_++;
    if (line.type == base::LogType::Error) allErrorLog_.push_back(text);
    if (line.type == base::LogType::Error) text = "<color=red>" + text + "</color>";
    if (line.type == base::LogType::Warning) text = "<color=yellow>" + text + "</color>";
    log_.push_back(text + "\n" + line.stack);
}

void MirelScriptViewer::outAllErrorLog() {
    std::string all;
    for (const std::string& error : allErrorLog_) all += error + "\n\n\n\n\n";
    const fs::path path = fs::path(Configs::ApplicationDataPath()) / allErrorLogOutputPath_;
    engine::guarded("the error list", [&] {
        engine::Files::write(path.string(), std::string_view(all));
        engine::Preferences::setText(ErrorLogKey, allErrorLogOutputPath_);
    });
}

// --- each frame

void MirelScriptViewer::eachUpdate() {
    if (!init_) return;
    if (!Gui::isTyping()) readKeys();
    if (debugPlay_ && !debugPlay_.step()) debugPlay_ = {};
}

void MirelScriptViewer::readKeys() {
    const auto pressed = engine::Input::keyDown;
    if (engine::Input::key(Key::LeftControl) || engine::Input::key(Key::RightControl)) {
        if (pressed(Key::V)) selectScriptId_ = AppInfo::Clipboard();
        if (pressed(Key::C)) AppInfo::Clipboard(selectScriptId_);
    }
    if (pressed(Key::K)) viewEnabled_ = !viewEnabled_;
    if (pressed(Key::L)) logEnabled_ = !logEnabled_;
    if (pressed(Key::E)) errorEnabled_ = !errorEnabled_;
}

void MirelScriptViewer::MyDebug::enable(bool on) const {
    if (!root) return;
    root->setActive(on);
    root->transform()->setLast();
}

void MirelScriptViewer::MyDebug::color(engine::Colour lines, engine::Colour dot) const {
    grid->refresh(lines);
    centerDot->setColour(dot);
}

// --- windows

static const engine::GuiOptions line{Gui::minHeight(30)}, caption{Gui::minHeight(30), Gui::maxWidth(80)},
    big{Gui::minHeight(60)};

static void edit(const char* name, std::string& text) {
    Gui::beginRow();
    Gui::label(name, caption);
    text = Gui::textField(text, line);
    Gui::endRow();
}

void MirelScriptViewer::immediateGui() {
    const auto window = [](int id, bool isShown, engine::Rect& rect, const char* title, auto content) {
        if (!isShown) return;
        rect = Gui::window(
            id, rect,
            [&](int) {
                content();
                Gui::dragWindow();
            },
            title);
    };
    window(0, viewEnabled_, guiScriptWindow_, "Scenario Viewer ( K )", [this] { showMenu(); });
    window(1, logEnabled_, guiLogWindow_, "Debug Log ( L )", [this] { showLog(); });
    window(2, errorEnabled_, guiErrorWindow_, "Error Viewer ( E )", [this] { showErrors(); });
}

void MirelScriptViewer::showMenu() {
    const bool isNormal = playMode_ == PlayMode::Normal;
    if (Gui::button(isNormal ? "Switch Play Mode : Normal" : "Switch Play Mode : FastAll", line))
        playMode_ = isNormal ? PlayMode::FastAll : PlayMode::Normal;
    edit("File Root", scriptRootDirName_);
    isNormal ? showNormal() : showFastAll();
    Gui::box("ショートカット一覧", line);
    for (const auto& [left, right] : {std::pair("K : 再生メニュー", "cmd + c : クリップボードへコピー"),
                                      {"L : デバッグログ", "cmd + v : クリップボードからコピー"},
                                      {"E : エラーメニュー", "D : デバッグメニュー"}}) {
        Gui::beginRow();
        Gui::label(left);
        Gui::label(right);
        Gui::endRow();
    }
    showGrids();
}

void MirelScriptViewer::showNormal() {
    edit("Script Name", selectScriptId_);
    edit("Label", selectLable_);
    Gui::beginRow();
    if (Gui::button("Play", big))
        whenReady([this] {
            player()->IsForceStream(false);
            engine::Preferences::setText(ScriptKey, selectScriptId_);
            engine::Preferences::setText(LabelKey, selectLable_);
            play(selectScriptId_, selectLable_);
        });
    if (Gui::button("Stop", big)) stop();
    if (Gui::button("Cache Clear", big)) clear();
    if (Gui::button("Reload", big)) load();
    Gui::endRow();
    Gui::box("ファイル一覧", line);
    const auto column = [](engine::Vector2& position, auto content) {
        position = Gui::beginScrollView(position, {Gui::minHeight(480), Gui::maxHeight(480), Gui::minWidth(230)});
        content();
        Gui::endScrollView();
    };
    Gui::beginRow();
    column(typeView_, [this] {
        for (const auto& [folder, scripts] : fileList_)
            if (Gui::button(folder, line)) currentType_ = folder;
    });
    column(idView_, [this] {
        if (const auto* scripts = fileList_.find(currentType_))
            for (const std::string& script : *scripts)
                if (Gui::button(script, line)) selectScriptId_ = script;
    });
    Gui::endRow();
}

void MirelScriptViewer::showFastAll() {
    Gui::beginRow();
    Gui::label("Force Select Idx", {Gui::minHeight(30), Gui::minWidth(80)});
    Gui::box(std::to_string(forceSelectIdx_), {Gui::maxWidth(40)});
    forceSelectIdx_ = int(Gui::horizontalSlider(float(forceSelectIdx_), 0, FORCE_SELECT_IDX_MAX,
                                                {Gui::minHeight(30), Gui::maxWidth(240)}));
    Gui::endRow();
    isBruteForceSelectIdx_ = Gui::toggle(isBruteForceSelectIdx_, "Brute Force Select Idx", line);
    Gui::beginRow();
    if (Gui::button("Fast Play All", big))
        whenReady([this] {
            player()->IsForceStream(true);
            debugPlay_ = debugPlayAll();
        });
    if (Gui::button("Stop", big)) stop();
    if (Gui::button("Cache Clear", big)) clear();
    if (Gui::button("Reload", big)) load();
    Gui::endRow();
    if (toPlay_)
        Gui::label((played_ == toPlay_ ? "All" : std::to_string(played_)) + " of " + std::to_string(toPlay_) +
                       " played, " + std::to_string(allErrorLog_.size()) + " errors, " + std::to_string(exceptions_) +
                       " exceptions",
                   line);
    Gui::box("フォルダ一覧", line);
    debugAllView_ = Gui::beginScrollView(debugAllView_, {Gui::minHeight(480), Gui::maxHeight(480)});
    for (auto& [folder, isChosen] : debugAllPlayList_)
        if (Gui::button(isChosen ? "〇●〇●〇● " + folder + " ●〇●〇●〇" : "× " + folder + " ×", line))
            debugAllPlayList_.set(folder, !isChosen);
    Gui::endScrollView();
}

void MirelScriptViewer::showGrids() {
    Gui::box("Debug Grid", line);
    Gui::beginRow();
    if (Gui::button("off")) debug_.enable(false);
    for (const auto& [spacing, count] : {std::pair(50, 30), {100, 20}, {200, 10}}) {
        if (!Gui::button("spacing " + std::to_string(spacing))) continue;
        debug_.enable(true);
        debug_.grid->refresh(float(spacing), count);
    }
    Gui::endRow();
    Gui::beginRow();
    const engine::Colour red{1, 0, 0, 1}, blue{0, 0, 1, 1}, yellow{1, 1, 0, 1};
    const struct {
        const char* name;
        engine::Colour lines, dot;
    } colours[] = {{"white", {1, 1, 1, 0.5f}, red},
                   {"red", {1, 0, 0, 0.5f}, blue},
                   {"green", {0, 1, 0, 0.5f}, yellow},
                   {"blue", {0, 0, 1, 0.5f}, red}};
    for (const auto& each : colours) {
        if (!Gui::button(each.name)) continue;
        debug_.enable(true);
        debug_.color(each.lines, each.dot);
    }
    Gui::endRow();
}

void MirelScriptViewer::showLog() {
    Gui::beginRow();
    if (Gui::button("Log Clear", big)) log_.clear();
    isAutoLogClear_ = Gui::toggle(isAutoLogClear_, "Clear on Play", big);
    Gui::endRow();
    logView_ = Gui::beginScrollView(logView_, {Gui::minHeight(480)});
    engine::GuiStyle style = Gui::skin().textArea;
    style.wordWrap = style.markup = true;
    for (const std::string& entry : log_) {
        Gui::textArea(entry, {Gui::minHeight(80)}, 0,
                      &style); // it can be marked and copied; what is typed is gone in a frame
        Gui::space(4);
    }
    Gui::endScrollView();
}

void MirelScriptViewer::showErrors() {
    Gui::label("Out put Path", line);
    Gui::beginRow();
    Gui::box(Configs::ApplicationDataPath(), line);
    allErrorLogOutputPath_ = Gui::textField(allErrorLogOutputPath_, line);
    Gui::endRow();
    Gui::space(5);
    Gui::beginRow();
    if (Gui::button("Out Put", big)) outAllErrorLog();
    if (Gui::button("Clear", big)) allErrorLog_.clear();
    Gui::endRow();
    Gui::label(std::to_string(allErrorLog_.size()) + " errors", line);
}

}

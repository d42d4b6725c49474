#pragma once
#include "core/ComponentEx.h"
#include "debug/viewers/GuiLists.h"
#include "engine/drawing/Camera.h"
#include <map>

namespace Sandbox::MirelViewer {

class MirelViewer;

// Where windows stand: what the mouse does there isn't meant for the figure behind them.
class GUICollider {
public:
    void add(const std::string& name, engine::Rect place) { places_[name] = {place, true}; }
    void setActive(const std::string& name, bool on);
    void setActiveAll(bool on);
    bool isEnableInput() const; // the pointer is over free space

private:
    struct Place {
        engine::Rect rect; // from the top left
        bool isActive;
    };
    std::map<std::string, Place> places_;
};

// One of the two viewers: something stands in the middle, and a camera before it.
class ViewerElem : public ComponentEx {
public:
    virtual void setup(MirelViewer& parent);
    virtual void update(); // keys and mouse move the camera and turn what it sees
    virtual void onGUI() = 0;
    virtual void setActive(bool on);
    void setActiveGUI(bool on) { guiCollider_.setActiveAll(on); }
    void fields(engine::Fields& f) override;

protected:
    static constexpr const char *Shown = "表示", *Hidden = "非表示";
    using List = GUISelectScrollWindow<std::string>;
    std::unique_ptr<List> list(engine::Rect place, const char* title, const std::vector<NamedElem>& all,
                               GUIElementWindow::Options options = {.useSurch = true, .showCurrent = true}) const;
    void showNameButton(const std::vector<GUIElementWindow*>& lists);
    void showCameraButton(engine::Rect place);
    void setLoading(bool on);
    void fail(std::exception_ptr error); // reported, and the next choice loads

    engine::Ref<MirelViewer> parent_;
    engine::Ref<engine::Camera> camera_;
    engine::Vector3 cameraDefPos_;
    GUICollider guiCollider_;
    engine::Ref<engine::Object> root_; // turns with what stands on it
    engine::Serial loadDisposable_;
    bool loading_ = true; // until the first one is there
    bool isNamedMenu_ = false;

private:
    void resetCamera();

    bool enableMouseDrag_ = false;
    engine::Vector2 mousePos_;
};

class FPSMenu {
public:
    void setup();
    void setTargetFPS(int fps) { fpsSlider_ = float(fps - MIN_FPS) / (MAX_FPS - MIN_FPS); }
    void onGUI(engine::Vector2 place);

private:
    static constexpr int MIN_FPS = 10, MAX_FPS = 90;
    float time_ = 0, fpsSlider_ = 0.25f, frame_ = 60;
    engine::Reactive<int> fps_;
    engine::Serial change_;
};

// Shows figures, gear and motions without a player's data. docs/viewers.md tells how to work it.
class MirelViewer : public ComponentEx {
public:
    enum class Mode { Avatar, Parts };

    bool Loadging = false; // something is on its way
    void setFPS(int fps) { fps_.setTargetFPS(fps); }

    void created() override;
    void started() override;
    void eachUpdate() override;
    void immediateGui() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    void choose(Mode mode);
    ViewerElem& current() const { return *(currentMode_ == Mode::Avatar ? avatarViewer_ : partsViewer_); }

    engine::Ref<ViewerElem> avatarViewer_, partsViewer_;
    std::unique_ptr<GUISelectScrollWindow<Mode>> modeView_;
    Mode currentMode_ = Mode::Avatar;
    bool enableGUI_ = true;
    float guiLoadingCnt_ = 0;
    FPSMenu fps_;
    engine::Serial modeChange_, cleaning_;
};

}

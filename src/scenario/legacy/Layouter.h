/*
 * Declares the stage on which scripts show pictures, models, messages and choices. LayouterPlayer
 * owns a Layouter, which binds its functions into the player's environment, instantiates layouts
 * and keeps the placed entities by handle. LayoutComponents tells it where the layers and widgets
 * of a layout are, and each EffectiveEntity handles one placed thing. Whoever uses a Layouter
 * without the player must call clear() while the environment still exists.
 */
#pragma once
#include "scenario/legacy/Effects.h"
#include "scenario/legacy/Player.h"

class ResidentAsset;
namespace UI {
class StoryTextPlayer;
class UITextEx;
}
namespace engine {
class Camera;
class Image;
class Texture2D;
}

namespace Script {

class CommandSelector;

// At the root of a layout: its layers, and where messages and choices appear.
class LayoutComponents : public ComponentEx {
public:
    engine::RectTransform* find(const std::string& name) const; // a layer, null without one
    ::UI::StoryTextPlayer* Message() const { return message_; }
    engine::Object* MessageWindow() const;
    engine::Object* NextIcon() const;
    engine::Camera* CurrentCamera() const { return camera_; }
    engine::RectTransform* Selector() const { return selector_; }
    ::UI::UITextEx* SelectorTitle() const { return selectorTitle_; }
    Script::CommandSelector* CommandSelector() const { return commandSelector_; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Camera> camera_;
    // A script names a layer by the name of its object.
    std::vector<engine::Ref<engine::RectTransform>> layers_;
    engine::Ref<engine::Image> messageWindow_, nextIcon_;
    engine::Ref<::UI::StoryTextPlayer> message_;
    engine::Ref<engine::RectTransform> selector_;
    engine::Ref<::UI::UITextEx> selectorTitle_;
    engine::Ref<Script::CommandSelector> commandSelector_;
};

// Something that a script has placed: a picture, a plane or a model. It stays hidden until the script shows it.
class EffectiveEntity : public ComponentEx {
public:
    // The values are also indices into the template table in load(), so the order of the two must
    // agree.
    enum Anchor { Plane, Character, BG };
    void load(const std::string& name, int anchor);
    void createPlane(engine::Colour colour);
    void play(int id, double sec);
    void stop();
    bool Visible() const { return isVisible_; }
    // May be called before anything is loaded; load() and createPlane() apply the state when they
    // have built their content.
    void Visible(bool isVisible);
    // True while an effect or a motion that will end is running. A looping motion doesn't count.
    bool IsPlaying() const;

private:
    void setupImage(const char* templateName, engine::Texture2D* texture, engine::Colour colour);
    void setupModel(engine::Object* model);
    engine::Routine showModel();

    int anchor_ = 0;
    bool isVisible_ = false;
    // An entity has either an image or a model, depending on the asset. Both are null if loading
    // gave neither.
    engine::Ref<::UI::UIRawImageEx> image_;
    engine::Ref<engine::Object> model_;
    // Set only if the modifier in effector_ has refused the model.
    engine::Ref<engine::ClipList> motion_;
    engine::Ref<ModelEffectModifier> effector_;
    engine::Ref<EffectiveAnimation> animation_;
};

// The stage of a script: layouts, what stands in their layers, messages and choices. Scripts reach it by functions.
class Layouter : public std::enable_shared_from_this<Layouter> {
public:
    // The way to get a working stage: it sets boundTo_ and binds the functions, which a plain
    // make_shared would leave out.
    static std::shared_ptr<Layouter> create(Environment& environment, const std::shared_ptr<Interpreter>& interpreter);
    // Takes back the functions and destroys the layout and the entities. The destructor doesn't do
    // this by itself.
    void clear();
    void loadLayout(const std::string& name);
    void unloadLayout();
    engine::Object* LayoutTree() const { return layoutTree_; }
    EffectiveEntity* getEntity(uint32_t handle) const;

private:
    void bindFunctions(Environment& environment, const std::shared_ptr<Interpreter>& interpreter);
    void bindMessages(Environment& environment);
    void bindWaits(Environment& environment, const std::shared_ptr<Interpreter>& interpreter);
    template <class F>
    void bind(Environment& environment, const char* name, F function) {
        // A binding that returns no key isn't noted, so clear() takes out only what this layouter
        // has put in.
        if (auto key = environment.Functions().bind(name, std::move(function))) functionList_.push_back(*key);
    }
    void setupLayout(engine::Object* layout);
    // Returns the handle, or 0 if the layer doesn't exist.
    uint32_t place(const std::string& node, const std::string& name,
                   const std::function<void(EffectiveEntity&)>& setup);
    uint32_t loadEntity(const std::string& node, const std::string& file, int anchor);
    Interpreter::MessageRenderer renderer();
    engine::Routine renderMessage(std::string message);
    Functions::Answer waitEffectEnd(uint32_t handle);
    Functions::Answer waitEffectEndAll();
    engine::Routine processNextWait();
    // Answers with the chosen index. A negative argument means that the script names no choice for
    // skipping.
    Functions::Answer select(int skipped);
    Functions::Answer playScript(std::shared_ptr<Environment> scope, std::string fileName);
    static Functions::Answer fadeScreen(float alpha, double sec);
    static bool isClick();
    static bool IsSkip();

    // These three are null while no layout is loaded, and whatever uses them has to test for that.
    engine::Ref<LayoutComponents> layoutComponents_;
    engine::Ref<engine::Object> layoutTree_;
    engine::Ref<EffectiveText> effectiveText_;
    // Entries outlive an unloaded layout: they stay until removeObject or clear(), with references
    // that may be empty.
    std::map<uint32_t, engine::Ref<EffectiveEntity>> entityList_;
    std::vector<std::string> functionList_; // in the table into which they went
    // Not owned. The environment that holds this table must outlive the last call of clear().
    Script::Functions* boundTo_ = nullptr;
};

// A player whose scripts have a stage.
class LayouterPlayer : public SimplePlayer {
public:
    ~LayouterPlayer() override { clear(); }
    void setup(bool isSharedVariables, bool isSharedFunctions, bool isCommonSetting) override;
    void clear() override;
    Script::Layouter* Layouter() const { return layouter_.get(); }

private:
    std::shared_ptr<Script::Layouter> layouter_;
    std::shared_ptr<Environment> bound_; // its functions lie there
};

}

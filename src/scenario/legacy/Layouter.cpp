/*
 * Gives scripts their scenes by binding functions such as loadLayout, loadChara and fadeout into
 * the function table of an environment. A layout is instantiated from resources, and entities are
 * then hung in its named layers; scripts know an entity by the handle that place() returns.
 * Functions over which a script must wait are coroutines that look again once a frame, and they
 * test their references each time because a layout may be unloaded meanwhile. LayouterPlayer makes
 * the stage after its base class has set up, and takes the functions out of the table again in
 * clear().
 */
#include "scenario/legacy/Layouter.h"
#include "app/Configs.h"
#include "assets/ResidentAsset.h"
#include "assets/SceneResources.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/Stream.h"
#include "engine/animation/ClipList.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/machine/Input.h"
#include "engine/widgets/EventSystem.h"
#include "engine/widgets/Image.h"
#include "math/CRC32.h"
#include "scenario/view/CommandSelector.h"
#include "ui/UIImageEx.h"
#include "ui/covers/Fader.h"
#include "ui/text/StoryTextPlayer.h"
#include "ui/text/UITextEx.h"

COMPONENT(Script::LayoutComponents)
COMPONENT(Script::EffectiveEntity)

namespace Script {

using engine::Colour, engine::Object, engine::Routine, engine::Vector2;

// Ends at once. Callbacks whose layouter is gone return it, since their caller still needs a
// routine to wait for.
static Routine nothing();
namespace {
struct LayouterAssets : ResidentAsset {}; // the archive that scripts have loaded
// The name is hashed into the handle, so two entities of one name would share one entry in
// entityList_. All layouters count with it, and only place() moves it on.
uint32_t entityCounter_g = 0;             // names must differ
}

// --- layouts

void LayoutComponents::fields(engine::Fields& f) {
    f("camera_", camera_);
    f("layers_", layers_);
    f("messageWindow_", messageWindow_);
    f("message_", message_);
    f("selector_", selector_);
    f("selectorTitle_", selectorTitle_);
    f("nextIcon_", nextIcon_);
    f("commandSelector_", commandSelector_);
}
// The first layer of that name wins. Empty slots in the list are passed over.
engine::RectTransform* LayoutComponents::find(const std::string& name) const {
    for (const auto& layer : layers_)
        if (layer && layer->object()->name() == name) return layer;
    return nullptr;
}
Object* LayoutComponents::MessageWindow() const { return messageWindow_ ? messageWindow_->object() : nullptr; }
Object* LayoutComponents::NextIcon() const { return nextIcon_ ? nextIcon_->object() : nullptr; }

// --- what stands in them

void EffectiveEntity::load(const std::string& name, int anchor) {
    anchor_ = anchor;
    // The kind of the asset decides: a texture becomes an image, an object becomes a model, and
    // anything else leaves the entity empty.
    const auto taken = engine::whileAlive(*this, [this](const ResidentAsset::Asset& asset) {
        if (auto* texture = dynamic_cast<engine::Texture2D*>(asset.get())) {
            static constexpr const char* templates[] = {"layouterAssets_plane1", "layouterAssets_sprite1",
                                                        "layouterAssets_bg1"};
            // The order follows Anchor, so Character (1) takes the sprite template. The clamp
            // keeps a number outside 0 to 2 within the table.
            setupImage(templates[std::clamp(anchor_, 0, 2)], texture, Colour::white());
        } else if (auto* model = dynamic_cast<Object*>(asset.get())) {
            setupModel(engine::instantiate(model, transform()));
        }
        // Neither setup looks at isVisible_, so it is applied here. With the default of false this
        // hides what has just been made.
        Visible(isVisible_);
    });
    taken(Singleton<LayouterAssets>::Instance()->load(name, typeid(engine::Target)));
}

void EffectiveEntity::createPlane(Colour colour) {
    setupImage("layouterAssets_plane", nullptr, colour);
    Visible(isVisible_);
}

void EffectiveEntity::setupImage(const char* templateName, engine::Texture2D* texture, Colour colour) {
    const auto source = SceneResources::load<Object>(templateName);
    Object* made = source ? engine::instantiate(source.get(), transform()) : nullptr;
    image_ = made ? made->get<::UI::UIRawImageEx>() : nullptr;
    // Without the template or its raw image the entity stays empty. play(), stop() and Visible()
    // all cope with that.
    if (!image_) return;
    const Vector2 screen = Configs::BaseScreenSize();
    if (texture) {
        texture->setWrap(engine::TextureWrap::Clamp);
        image_->setTexture(texture);
    }
    image_->setColour(colour);
    // A background follows the height of the base screen: a height of 720 gives about 1280 by 720,
    // whatever the size of the texture. A character keeps the pixel size of its texture.
    // Everything else, also a plane without a texture, fills the screen.
    const Vector2 size = texture && anchor_ == BG          ? Vector2{screen.y * 1.777778f, screen.y}
                         : texture && anchor_ == Character ? Vector2{float(texture->width()), float(texture->height())}
                                                           : screen;
    made->rect()->setSizeDelta(size);
    made->transform()->setLocalPosition({});
    animation_ = made->add<EffectiveAnimation>();
    animation_->setup(size, colour);
}

void EffectiveEntity::setupModel(Object* model) {
    model_ = model;
    // Only the x of the model's own position is kept.
    model->transform()->setLocalPosition({model->transform()->localPosition().x, 0, 0});
    effector_ = Object::create("modifier", transform())->add<ModelEffectModifier>();
    effector_->isSequentialAnimationPlay = true;
    // The modifier comes first. Only if it refuses the model is the clip list used, so motion_
    // stays null for a model that the modifier drives, and IsPlaying() then goes by animation_
    // alone.
    if (!effector_->setup(model)) {
        effector_->setEnabled(false);
        motion_ = model->get<engine::ClipList>();
        // A default clip must not run while the model is hidden; Visible(true) starts it.
        if (motion_ && motion_->defaultClip()) {
            motion_->stop();
            motion_->playAutomatically = false;
        }
    }
    animation_ = model->add<EffectiveAnimation>();
    const auto* look = model->get<engine::MeshRenderer>();
    // A model without a mesh renderer counts as 512 by 512.
    const engine::Vector3 corner = look ? look->bounds().max() : engine::Vector3(512, 512);
    animation_->setup({corner.x, corner.y}, Colour::white());
    // Being inactive here also makes the first Visible(true) count as a change, so that it goes
    // through showModel().
    model->setActive(false);
}

void EffectiveEntity::Visible(bool isVisible) {
    isVisible_ = isVisible;
    if (image_) image_->setEnabled(isVisible);
    if (!model_) return;
    // Has to be read before setActive(), which overwrites it. Showing a model that is already
    // visible must not start showModel() again, or it would vanish for a frame.
    const bool wasVisible = model_->isActive();
    model_->setActive(isVisible);
    if (!isVisible) return;
    if (motion_ && !motion_->isPlaying()) motion_->play();
    if (!wasVisible) start(showModel());
}

// For one frame it would be seen as it was modelled.
Routine EffectiveEntity::showModel() {
    std::vector<engine::Ref<engine::Renderer>> hidden;
    // Only renderers that were enabled are noted, so one that the model keeps switched off stays
    // off afterwards.
    for (engine::Renderer* renderer : model_->getAllInChildren<engine::Renderer>())
        if (renderer->isEnabled()) hidden.emplace_back(renderer)->setEnabled(false);
    // The model may lose renderers while this waits, hence the test of each reference below.
    co_await engine::endOfFrame();
    for (const auto& renderer : hidden)
        if (renderer) renderer->setEnabled(true);
}

void EffectiveEntity::play(int id, double sec) {
    if (animation_) animation_->play(id, sec);
}
void EffectiveEntity::stop() {
    if (animation_) animation_->stop();
}
bool EffectiveEntity::IsPlaying() const {
    // A looping clip doesn't count as playing. If it did, waitEffectEnd() would wait for as long
    // as the model exists.
    const auto* clip = motion_ ? motion_->defaultClip() : nullptr;
    return (clip && clip->wrap != engine::ClipList::Wrap::Loop && motion_->isPlaying()) ||
           (animation_ && animation_->IsPlaying());
}

// --- the stage

std::shared_ptr<Layouter> Layouter::create(Environment& environment, const std::shared_ptr<Interpreter>& interpreter) {
    // renderer() and setupLayout() call weak_from_this(), which needs a shared_ptr that already
    // owns the object. So the binding is done here and not in a constructor.
    auto made = std::make_shared<Layouter>();
    // A bare pointer: the environment has to live until clear() has run. LayouterPlayer sees to
    // that with bound_.
    made->boundTo_ = &environment.Functions();
    made->bindFunctions(environment, interpreter);
    made->bindMessages(environment);
    made->bindWaits(environment, interpreter);
    EffectiveAnimation::bind(environment);
    EffectiveText::bind(environment);
    interpreter->setMessageRenderer(made->renderer());
    return made;
}

void Layouter::clear() {
    // The functions go first, so that no script can call into a stage that is being taken down.
    for (const std::string& key : functionList_) boundTo_->unregist(key);
    functionList_.clear();
    unloadLayout();
    // The layers of the layout were the parents of these entities, so some may have gone with it;
    // the test passes over them.
    for (const auto& [handle, entity] : entityList_)
        if (entity) engine::destroy(entity->object());
    entityList_.clear();
}

void Layouter::loadLayout(const std::string& name) {
    // The old layout goes even if no resource has the new name, and the stage is then left without
    // one.
    unloadLayout();
    if (const auto source = SceneResources::load<Object>(name)) setupLayout(engine::instantiate(source.get()));
}

void Layouter::setupLayout(Object* layout) {
    layoutTree_ = layout;
    layoutComponents_ = layout->get<LayoutComponents>();
    // Such a layout is still kept in layoutTree_, so unloadLayout() can destroy it, but it has no
    // layers: place() returns 0 and messages are dropped.
    if (!layoutComponents_) return;
    layout->transform()->setPosition({0, -10000, -10000}); // away from everything else
    // Weak, so that the text's callback doesn't keep the stage alive.
    const std::weak_ptr<Layouter> self = weak_from_this();
    if (::UI::StoryTextPlayer* text = layoutComponents_->Message()) {
        effectiveText_ = text->object()->add<EffectiveText>();
        effectiveText_->setup(
            text,
            [self] {
                // Once the layouter is gone there is no click to wait for, and the text gets a
                // routine that ends at once.
                const auto layouter = self.lock();
                return layouter ? layouter->processNextWait() : nothing();
            },
            isClick);
    }
    // Shown only while processNextWait() waits for a click.
    if (Object* icon = layoutComponents_->NextIcon()) icon->setActive(false);
    if (CommandSelector* selector = layoutComponents_->CommandSelector()) {
        selector->setup(layoutComponents_->SelectorTitle());
        selector->setLayout(CommandSelector::Layout::Vertical); // side by side they would leave the screen
        selector->object()->setActive(false);
    }
}

void Layouter::unloadLayout() {
    // The text is stopped while the layout to which it belongs still exists. Without a layout all
    // the references are null and nothing happens, so this may be called repeatedly.
    if (effectiveText_) effectiveText_->stop();
    if (layoutTree_) engine::destroy(layoutTree_.get());
    layoutTree_ = nullptr;
    layoutComponents_ = nullptr;
    effectiveText_ = nullptr;
}

// Null both for an unknown handle and for an entity that has been destroyed since.
EffectiveEntity* Layouter::getEntity(uint32_t handle) const {
    const auto found = entityList_.find(handle);
    return found == entityList_.end() ? nullptr : found->second.get();
}

// Hangs a new entity in the layer called node and returns its handle, or 0 if there is no layout
// or no such layer. The caller has already built the name with the present counter: at 4, the file
// "a" in the layer "front" becomes "front:4:a". The counter moves on only when an object is made,
// so a failed call uses up no number.
uint32_t Layouter::place(const std::string& node, const std::string& name,
                         const std::function<void(EffectiveEntity&)>& setup) {
    engine::RectTransform* layer = layoutComponents_ ? layoutComponents_->find(node) : nullptr;
    if (!layer) return 0;
    Object* object = Object::createRect(name, layer);
    ++entityCounter_g;
    object->transform()->setLocalPosition({});
    auto* entity = object->add<EffectiveEntity>();
    const uint32_t handle = PMath::CRC32::compute(name).value;
    entityList_[handle] = entity;
    // Called before place() returns, which lets the callers' lambdas capture their arguments by
    // reference.
    setup(*entity);
    return handle;
}

uint32_t Layouter::loadEntity(const std::string& node, const std::string& file, int anchor) {
    if (file.empty()) return 0;
    return place(node, node + ":" + std::to_string(entityCounter_g) + ":" + file,
                 [&](EffectiveEntity& entity) { entity.load(file, anchor); });
}

// --- what scripts call. Functions hold the layouter weakly: its player owns both.

void Layouter::bindFunctions(Environment& environment, const std::shared_ptr<Interpreter>&) {
    const auto name = [](const std::string& file) { return StanderdLibrary::getFullPathName(file); };
    // The lambdas here hold a bare this. That is why clear() must take them out of the table
    // before the layouter goes.
    bind(environment, "loadLayout", [this](std::string layout) { loadLayout(layout); });
    bind(environment, "unloadLayout", [this] { unloadLayout(); });
    bind(environment, "loadArc",
         [=](std::string file) { Singleton<LayouterAssets>::Instance()->load({name(file)}, nullptr); });
    // Loading and unloading must both send the name through getFullPathName(), or they wouldn't
    // mean the same archive. InstanceOrNull() avoids creating the asset holder just to unload from
    // it.
    bind(environment, "unloadArc", [=](std::string file) {
        if (auto* assets = Singleton<LayouterAssets>::InstanceOrNull()) assets->unload(name(file));
    });
    // Drops the holder itself, which all layouters share.
    bind(environment, "unloadArcAll", [] { Singleton<LayouterAssets>::clear(); });
    const std::pair<const char*, int> kinds[] = {{"loadChara", EffectiveEntity::Character},
                                                 {"loadBg", EffectiveEntity::BG},
                                                 {"loadPik", EffectiveEntity::Plane},
                                                 {"loadObject", EffectiveEntity::Plane}};
    // The init-capture copies anchor, because C++17 doesn't let a lambda capture a structured
    // binding directly.
    for (const auto& [function, anchor] : kinds)
        bind(environment, function,
             [this, anchor = anchor](std::string node, std::string file) { return loadEntity(node, file, anchor); });
    bind(environment, "createPlane", [this](std::string node, float r, float g, float b, float a) {
        return place(node, "geometry:" + std::to_string(entityCounter_g) + ":plane",
                     [&](EffectiveEntity& entity) { entity.createPlane({r, g, b, engine::clamp01(a)}); });
    });
    bind(environment, "removeObject", [this](uint32_t handle) {
        if (EffectiveEntity* entity = getEntity(handle)) engine::destroy(entity->object());
        // Also erases a handle whose entity is already gone, so no empty entry stays behind.
        entityList_.erase(handle);
    });
    bind(environment, "setVisible", [this](uint32_t handle, bool isVisible) {
        if (EffectiveEntity* entity = getEntity(handle)) entity->Visible(isVisible);
    });
    bind(environment, "playEffect", [this](uint32_t handle, int pattern, float sec) {
        // While skipping, an effect gets a length of 0 seconds.
        if (EffectiveEntity* entity = getEntity(handle)) entity->play(pattern, IsSkip() ? 0 : sec);
    });
    bind(environment, "stopEffect", [this](uint32_t handle) {
        if (EffectiveEntity* entity = getEntity(handle)) entity->stop();
    });
    for (const char* query : {"isAutoSkip", "isFullAutoSkip", "isAutoSkipAll"})
        bind(environment, query, [] { return false; });
}

void Layouter::bindMessages(Environment& environment) {
    // Looked up anew on every call, as the script may have changed the layout in between. Null
    // without a layout.
    const auto selector = [this] { return layoutComponents_ ? layoutComponents_->CommandSelector() : nullptr; };
    bind(environment, "setMessageSpped", [this](int speed) {
        if (effectiveText_) effectiveText_->Speed(speed);
    });
    bind(environment, "clearMessage", [this] {
        if (effectiveText_) effectiveText_->clearText();
    });
    bind(environment, "setVisibleMessage", [this](bool isVisible) {
        if (Object* window = layoutComponents_ ? layoutComponents_->MessageWindow() : nullptr)
            window->setActive(isVisible);
    });
    bind(environment, "setSelectTitle", [=](std::string text) {
        if (auto* choices = selector()) choices->setTitle(text);
    });
    bind(environment, "getSelectTitle", [=] { return selector() ? selector()->getTitle() : std::string(); });
    bind(environment, "addSelectCommand", [=](std::string text) {
        if (auto* choices = selector()) choices->addCommand(text);
    });
}

// Binds the functions that hold up the script: each returns a coroutine, and the script goes on
// with its answer.
void Layouter::bindWaits(Environment& environment, const std::shared_ptr<Interpreter>& interpreter) {
    using Answer = Functions::Answer;
    bind(environment, "waitEffectEnd",
         std::function<Answer(uint32_t)>([this](uint32_t handle) { return waitEffectEnd(handle); }));
    bind(environment, "waitEffectEndAll", std::function<Answer()>([this] { return waitEffectEndAll(); }));
    // With -1 no choice is named for skipping, so select() can only shorten a list of one.
    bind(environment, "showSelectCommand", std::function<Answer()>([this] { return select(-1); }));
    bind(environment, "showSelectCommandSkip", std::function<Answer(int)>([this](int index) { return select(index); }));
    bind(environment, "fadeout", std::function<Answer(double)>([](double sec) { return fadeScreen(1, sec); }));
    bind(environment, "fadein", std::function<Answer(double)>([](double sec) { return fadeScreen(0, sec); }));
    // The function lies in an environment's table, and the interpreter itself holds an
    // environment. A strong pointer here could close a ring that keeps both alive.
    bind(environment, "playScript",
         std::function<Answer(std::string)>([this, caller = std::weak_ptr(interpreter)](std::string fileName) {
             const auto running = caller.lock();
             return playScript(running ? running->CurrentState()->Env : nullptr, std::move(fileName));
         }));
}

Functions::Answer Layouter::waitEffectEnd(uint32_t handle) {
    // The handle is looked up again after every frame, since the entity may be removed during the
    // wait. An unknown handle ends this at once; an idle entity still costs one frame.
    for (bool isPlaying = true; isPlaying && getEntity(handle);) {
        isPlaying = getEntity(handle)->IsPlaying();
        co_await engine::nextFrame();
    }
    co_return Value();
}
Functions::Answer Layouter::waitEffectEndAll() {
    // One frame passes even if the list is empty or nothing is playing.
    for (bool isPlaying = true; isPlaying;) {
        isPlaying = false;
        for (const auto& [handle, entity] : entityList_) isPlaying |= entity && entity->IsPlaying();
        co_await engine::nextFrame();
    }
    co_return Value();
}

Functions::Answer Layouter::fadeScreen(float alpha, double sec) {
    const auto fader = ServiceLocator<::Fx::Fader>::Instance();
    // Alpha 1 is for fadeout and 0 for fadein. The skip key is asked here once, when the fade
    // starts.
    fader->play(alpha, IsSkip() ? 0 : float(sec), false);
    while (fader->IsRunning()) co_await engine::nextFrame();
    co_return Value();
}

// A script within a script: it sees the variables of the one that calls it.
Functions::Answer Layouter::playScript(std::shared_ptr<Environment> scope, std::string fileName) {
    if (!scope || fileName.empty()) co_return Value();
    Player inner(scope); // stopped with whoever waits for it
    // The callback writes here by reference. That holds because this flag and inner lie in the
    // same coroutine frame, and stopping a script doesn't call back.
    bool isOver = false;
    // The inner script prints through this stage, so its messages appear in the same window.
    inner.Interpreter()->setMessageRenderer(renderer());
    // The loop below ends on either sign, the callback or an error of the inner interpreter.
    inner.play(fileName, [&isOver] { isOver = true; });
    while (!isOver && !inner.Interpreter()->IsError()) co_await engine::nextFrame();
    co_return Value();
}

// --- messages, clicks and choices

static Routine nothing() { co_return; }
Interpreter::MessageRenderer Layouter::renderer() {
    // The interpreter keeps this function, so it holds the layouter weakly. A message that comes
    // after the layouter has gone counts as shown at once.
    return [self = weak_from_this()](std::string message) {
        const auto layouter = self.lock();
        return layouter ? layouter->renderMessage(std::move(message)) : nothing();
    };
}

Routine Layouter::renderMessage(std::string message) {
    // A copy of the reference, as loadLayout() may put another text into effectiveText_ during the
    // wait. Without a text that can draw, the message is dropped and the script goes on.
    const engine::Ref<EffectiveText> text = effectiveText_;
    if (!text || !text->IsRendererable()) co_return;
    text->play(message);
    while (text && !text->IsFlushed()) co_await engine::nextFrame();
}

Routine Layouter::processNextWait() {
    // Held here so that the icon switched off is the one switched on, even if the layout changes
    // meanwhile.
    const engine::Ref<Object> icon = layoutComponents_ ? layoutComponents_->NextIcon() : nullptr;
    if (icon) icon->setActive(true);
    while (!isClick()) co_await engine::nextFrame();
    if (icon) icon->setActive(false);
}

// True for as long as the key is held, whereas Return and the mouse button count in isClick() only
// in the frame in which they go down. A held key therefore passes one wait after another.
bool Layouter::IsSkip() { return engine::Input::key(engine::Key::LeftControl); }
bool Layouter::isClick() {
    using engine::Input;
    // A press on a widget, such as a choice, must not also move the message on.
    const bool isOnWidget = engine::EventSystem::current() && engine::EventSystem::current()->isOverUi();
    return IsSkip() || Input::keyDown(engine::Key::Return) || (Input::mouseButtonDown(0) && !isOnWidget);
}

// While skipping, a single choice is taken at once, and so is the one that the script names.
Functions::Answer Layouter::select(int skipped) {
    const engine::Ref<CommandSelector> selector = layoutComponents_ ? layoutComponents_->CommandSelector() : nullptr;
    if (!selector) co_return Value();
    selector->show();
    // The script's index is taken only while skipping and only if there is a button for it;
    // otherwise the player chooses as usual.
    if (skipped >= 0 && IsSkip() && selector->getButton(skipped)) {
        selector->close();
        co_await engine::nextFrame();
        co_return int32_t(skipped);
    }
    while (selector && !selector->IsSelected()) {
        // With two or more choices skipping decides nothing, and this waits for the player.
        if (selector->SelectCount() == 1 && IsSkip()) selector->onDecide(0);
        co_await engine::nextFrame();
    }
    // If the layout went away during the wait, the answer is an empty value.
    co_return selector ? Value(int32_t(selector->SelectedId())) : Value();
}

// --- the player

void LayouterPlayer::setup(bool isSharedVariables, bool isSharedFunctions, bool isCommonSetting) {
    // Must come first: the stage needs the environment and the player that the base class sets up.
    SimplePlayer::setup(isSharedVariables, isSharedFunctions, isCommonSetting);
    // A second setup keeps the stage, so its functions aren't bound twice.
    if (layouter_) return;
    bound_ = CurrentEnvironment();
    layouter_ = Script::Layouter::create(*bound_, player_->Interpreter());
}

void LayouterPlayer::clear() {
    // bound_ isn't reset, as the layouter needs its table while it clears. Calling this twice does
    // no harm, which matters because the destructor calls it too, and a later setup() makes a new
    // stage.
    if (layouter_) layouter_->clear();
    layouter_ = nullptr;
    stop();
}

}

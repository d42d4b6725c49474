#pragma once
#include "engine/Object.h"
#include <functional>
#include <optional>
#include <unordered_map>

namespace engine {

// The parts of a frame in which the engine's own systems run. Between Input and Contacts come the fixed steps; between
// Contacts and Animators the starts, the updates and the routines; between Animators and Layout the late updates.
enum class Phase { Answers, Input, Contacts, Animators, Layout, Draw, Gui, FrameEnd };

// All scene objects and the frame that moves them. One at a time; the program makes it, and so does each test:
//
//     engine::World world;
//     Object* hero = Object::create("Hero");
//     world.frame();
class World {
public:
    World();
    ~World(); // tells `appQuit`, then destroys everything
    static World& Instance();
    static World* InstanceOrNull();

    // One frame, this many seconds of real time after the one before.
    void frame(double seconds = 1.0 / 60);
    void frames(int count, double seconds = 1.0 / 60);

    // A system of the engine. Written at namespace scope, so that a program that links it has it:
    //     static World::System animators{Phase::Animators, [] { … }};
    struct System {
        System(Phase phase, std::function<void()> run, int order = 0);
    };

    // What a system keeps beside the scene objects goes with their world.
    struct AtEnd {
        explicit AtEnd(std::function<void()> run);
    };

    // Scenes. A load takes effect at the end of the frame; the caller goes on with the old objects.
    static void loadScene(const std::string& name);
    static const std::string& sceneName();
    static bool hasScene(const std::string& name);
    struct SceneSource {
        std::function<bool(const std::string& name)> has;
        std::function<void(const std::string& name)> build; // makes its objects, while no hook runs
    };
    static void setSceneSource(SceneSource source);

    // While one lives, new objects run no hooks; those of its loaded roots run when it ends, all `created` first.
    class Building {
    public:
        Building();
        ~Building();
    };
    // Objects made while one lives are templates: they run no hook but `loaded`, whatever their flags say.
    class MakingTemplates {
    public:
        MakingTemplates();
        ~MakingTemplates();

    private:
        bool before_;
    };

    std::vector<Component*> running(Hook hook) const; // that are on and bring the hook, in the order of its calls

    const std::vector<Object*>& roots() const { return roots_; }
    static void quit(); // ends the program after this frame
    bool isQuitting() const { return quitting_; }

    // Messages of the platform.
    void tellPause(bool paused);
    void tellFocus(bool focus);
    bool hasFocus() const { return hasFocus_; } // else the player looks at another window

    struct Counts {
        size_t objects = 0, components = 0, routines = 0, streams = 0;
    };
    Counts counts() const; // for tests that look for what is left behind

private:
    friend class Object;
    friend class Component;
    friend class Transform;
    friend class Scheduler;
    friend struct Copier;
    friend Object* instantiate(const Object*, Transform*, bool);
    friend struct Time;
    friend struct Anchor;
    friend void destroy(Target*);
    friend void destroyNow(Target*);

    struct Updates {                                         // components that are on, by order and age
        std::vector<Component*> list;                        // holes where one has left
        std::vector<int64_t> keys;                           // of the list
        std::vector<std::pair<int64_t, Component*>> joining; // before its next round
        size_t holes = 0;
        void takeIn();
    };
    struct Named { // the objects of one name
        std::vector<Object*> active;
        int count = 0;
    };
    struct TextHash : std::hash<std::string_view> {
        using is_transparent = void;
    };

    void enter(Component& c); // into the updates
    void leave(Component& c);
    void live(Component& c);
    void die(Component& c);
    void learnName(Object& o);
    void leaveName(Object& o);
    void forgetName(Object& o);
    void runStarts();
    void runUpdates(Hook hook);
    void settle(const std::vector<Object*>& objects); // whose activity has changed
    void settle(const std::vector<Component*>& components);
    void bring(Component& c);                             // to what holds now: on or off
    void destroyAll(const std::vector<Object*>& objects); // as one branch
    const std::vector<int>& classesOf(const std::type_info& type);
    void deferredDestroys();
    void switchScene();
    void sweepMemory();
    void runSystems(Phase phase);

    std::vector<Object*> roots_;
    Updates updates_[4];
    std::vector<Component*> starting_;
    std::vector<Anchor*> dying_;
    std::vector<Target*> graves_; // destroyed, but something may still run in their memory
    std::vector<Object*> unsettled_;
    int building_ = 0;
    bool makingTemplates_ = false, quitting_ = false, closing_ = false, hasFocus_ = true;
    size_t objects_ = 0, components_ = 0;
    std::vector<std::vector<Component*>> living_; // on active objects, by the number of their class
    std::unordered_map<const std::type_info*, std::vector<int>> classes_; // that are, derive from or implement it
    size_t classesKnown_ = 0;
    std::unordered_map<std::string, Named, TextHash, std::equal_to<>> names_;
    std::string scene_;
    std::optional<std::string> nextScene_;

    double time_ = 0, unscaledTime_ = 0, sceneStart_ = 0, fixedRest_ = 0;
    float delta_ = 0, unscaledDelta_ = 0;
    int64_t frame_ = 0, fixedSteps_ = 0;
    bool inFixedStep_ = false;
};

}

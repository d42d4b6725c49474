/*
 * Moves the clocks of a controller's states and of single clips, poses the nodes, turns bones
 * towards a point and tells handlers what happened. stepAll() does so once a frame in separate
 * passes over the enabled animators; update() does it for one animator inside the call. The clocks
 * are AnimatorMachines. machine() makes the controller's one on first need and brings it up to
 * date; after a step applyPose() reads the clips from it, and tell() takes its notes last.
 * Machine, pose and the single clips that ClipPlayback lays over the layers sit together in
 * Playing.
 */
#include "engine/animation/Animator.h"
#include "base/Log.h"
#include "engine/Object.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/animation/AnimatorPose.h"
#include "engine/animation/ClipEvents.h"
#include "engine/animation/ClipList.h"
#include "engine/animation/ClipPlayback.h"
#include "engine/animation/StateEvents.h"
#include <cmath>
#include <set>

namespace engine {

COMPONENT(Animator)

static World::System animators{Phase::Animators, [] { Animator::stepAll(Time::delta(), Time::unscaledDelta()); }};

// One clip that runs by itself: the clock and the events of a controller with a single state.
struct ClipPlayback::Shown {
    // Kept beside the machine for its length and loop flag, which time() and isDone() read.
    std::shared_ptr<const ClipData> clip;
    AnimatorMachine machine;
    bool playing = true;

    // The clip has to be declared before the machine: the machine's controller is built from the
    // member, as the argument has been moved away by then.
    explicit Shown(std::shared_ptr<const ClipData> from) : clip(std::move(from)), machine(controller(clip)) {}
    static std::shared_ptr<const ControllerData> controller(const std::shared_ptr<const ClipData>& clip) {
        auto data = std::make_shared<ControllerData>();
        data->clips = {clip};
        // One state whose only child is clip 0 at full weight. setTime() starts the state by this
        // name, so the two have to agree.
        data->layers.push_back({.name = "Base Layer", .states = {{.name = "clip", .motion = {{{0}}}}}});
        return data;
    }
};

// Held by a shared pointer, so that applyPose(), lookAt() and tell() can keep it alive through
// handlers that may destroy the animator.
struct Animator::Playing {
    std::optional<AnimatorMachine> machine;
    AnimatorPose pose;
    uint32_t inactive = 0;  // how often the object had been switched off
    // 0 stands for "put the clips in anew": a plain controller counts as version 1, and overrides
    // begin at 1 too.
    uint32_t overrides = 0; // their version
    // Weak, because the ClipPlayback owns its clip: once that lets go, the entry expires and
    // advance() drops it.
    std::vector<std::weak_ptr<ClipPlayback::Shown>> over;
    // Filled again for each layer and single clip in applyPose(); kept here so that its memory is
    // used again.
    std::vector<AnimatorMachine::Playing> clips;

    struct {
        float weight = 0, body = 0, head = 0, eyes = 0, clamp = 0;
        Vector3 point;
    } look;
    struct Turned {
        Ref<Transform> node;
        Quaternion before, after;
    };
    std::vector<Turned> turned; // by the look-at, for one frame

    explicit Playing(Object& object) : pose(object) {}
};

namespace {

// disabled() writes null over an entry, and stepAll() closes the gaps before it steps.
std::vector<Animator*> running; // with holes

}

Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::fields(Fields& f) {
    f("controller", controller_);
    f("skeleton", skeleton_);
    f("speed", speed);
    f("unscaledTime", unscaledTime);
    f("keepState", keepState);
}

// --- What it plays

void Animator::setController(AnimatorController* controller) {
    if (controller == controller_) return;
    // The same states with other clips go on as they are.
    if (playing_) playing_->overrides = 0;
    // Overrides share the data of their base, so a change between the two keeps states, times and
    // parameters. The 0 set above makes machine() exchange the clips at its next call.
    if (playing_ && playing_->machine && !(controller && playing_->machine->isOf(controller->data())))
        playing_->machine.reset();
    controller_ = controller;
}

Animator::Playing& Animator::playing() {
    if (!playing_) playing_ = std::make_shared<Playing>(*object());
    return *playing_;
}

// Gives the machine in the condition a caller may rely on: made if there was none, back at its
// entry states if the object was inactive in between, and with the replacement clips of now.
// Queries, setters and steps come through here, so none of them sees an outdated state. A result
// that is not null also means that playing_ exists.
AnimatorMachine* Animator::machine() {
    if (!controller_ || !controller_->data()) return nullptr;
    Playing& playing = this->playing();
    if (!playing.machine) {
        playing.machine.emplace(controller_->data());
    } else if (playing.inactive != object()->timesInactive() && !keepState) {
        // This also puts the parameters and layer weights back and drops notes that were not yet
        // told.
        playing.machine->reset();
    }
    // Taken over with `keepState` as well, so that unsetting it later does not reset the machine
    // for a pause that is long past.
    playing.inactive = object()->timesInactive();
    const auto* overrides = controller_->asOverrides();
    if (const uint32_t version = overrides ? overrides->version() : 1; version != playing.overrides) {
        playing.overrides = version;
        // Replacements are listed by the clip's index in the shared data, so both lists run in
        // step. Null brings back the controller's own clip.
        for (size_t i = 0; i < playing.machine->data().clips.size(); ++i)
            playing.machine->replaceClip(int(i), overrides ? overrides->replacements()[i] : nullptr);
    }
    return &*playing.machine;
}

bool Animator::isInitialized() const { return controller_ && controller_->data() && object()->isActiveInHierarchy(); }

// Looks on every layer for the awaited name. Until the first successful call there is no
// StateEvents, and tell() then drops entries and exits.
StateEvents* Animator::stateEvents(NameId awaited) {
    AnimatorMachine* machine = this->machine();
    if (!machine || !machine->hasState(-1, awaited)) return nullptr;
    if (!events_) events_ = std::make_unique<StateEvents>(); // outlives the controller: subscribers keep it
    return events_.get();
}

void Animator::setSkeleton(Skeleton* skeleton) {
    skeleton_ = skeleton;
    if (playing_) playing_->pose.findAnew();
}

void Animator::warnOnce(const std::string& what) {
    // Shared by all animators and keyed by the whole text: two objects of the same name with the
    // same complaint give one line in the log.
    static std::set<std::string> told;
    std::string text = "The animator of \"" + name() + "\" " + what;
    if (told.insert(text).second) base::logWarning(text);
}

// --- States and parameters

StateInfo Animator::current(int layer) {
    AnimatorMachine* machine = this->machine();
    return machine ? machine->current(layer) : StateInfo();
}

StateInfo Animator::next(int layer) {
    AnimatorMachine* machine = this->machine();
    return machine ? machine->next(layer) : StateInfo();
}

double Animator::transitionTime(int layer) {
    AnimatorMachine* machine = this->machine();
    return machine ? machine->transition(layer).value_or(-1) : -1;
}

std::vector<AnimatorMachine::Playing> Animator::clips(int layer) {
    std::vector<AnimatorMachine::Playing> clips;
    if (AnimatorMachine* machine = this->machine()) machine->playing(layer, clips);
    return clips;
}

bool Animator::hasState(NameId state, int layer) {
    AnimatorMachine* machine = this->machine();
    return machine && machine->hasState(layer, state);
}

// The one way into a state for the four calls below; they differ just in whether time and fade are
// given in seconds or as shares.
void Animator::start(NameId state, const AnimatorMachine::Start& how) {
    AnimatorMachine* machine = this->machine();
    if (!machine) return warnOnce("has no controller to start a state of");
    if (!machine->start(state, how))
        warnOnce("has no state " + std::to_string(state.value) + " on layer " + std::to_string(how.layer));
}

void Animator::play(NameId state, int layer, double time) { start(state, {.layer = layer, .at = time}); }

// The machine divides by the state's length: 0.5 seconds into a state of 2 seconds is a normalised
// start of 0.25.
void Animator::playFixed(NameId state, int layer, double seconds) {
    start(state, {.layer = layer, .at = seconds, .seconds = true});
}

// A share of 0.25 while a state of 2 seconds is running fades over half a second.
void Animator::crossFade(NameId state, float share, int layer, double time) {
    start(state, {.layer = layer, .at = time, .fade = share});
}

void Animator::crossFadeFixed(NameId state, float seconds, int layer, double time) {
    start(state, {.layer = layer, .at = time, .seconds = true, .fade = seconds, .fadeSeconds = true});
}

void Animator::setFlag(NameId name, bool on) {
    AnimatorMachine* machine = this->machine();
    // The machine also refuses a parameter of another kind, such as a number. Without a controller
    // the call does nothing and says nothing.
    if (machine && !machine->setFlag(name, on)) warnOnce("has no flag or trigger " + std::to_string(name.value));
}

// Integers arrive here as floats, so they are exact up to 16777216 and may be rounded beyond it.
void Animator::setFloat(NameId name, float value) {
    AnimatorMachine* machine = this->machine();
    if (machine && !machine->setNumber(name, value)) warnOnce("has no number " + std::to_string(name.value));
}

bool Animator::flag(NameId name) { return number(name) != 0; }

float Animator::number(NameId name) {
    AnimatorMachine* machine = this->machine();
    return machine ? machine->number(name) : 0;
}

int Animator::parameterCount() {
    AnimatorMachine* machine = this->machine();
    return machine ? int(machine->data().parameters.size()) : 0;
}

int Animator::layerCount() {
    AnimatorMachine* machine = this->machine();
    return machine ? int(machine->data().layers.size()) : 0;
}

float Animator::layerWeight(int layer) {
    AnimatorMachine* machine = this->machine();
    return machine ? machine->weight(layer) : 0;
}

void Animator::setLayerWeight(int layer, float weight) {
    if (AnimatorMachine* machine = this->machine()) machine->setWeight(layer, weight);
}

// --- A step: first the pose, then where it looks, then what there is to tell

void Animator::enabled() { running.push_back(this); }
// The place is left empty instead of being erased, which keeps the other entries where they are
// until the next stepAll().
void Animator::disabled() { std::replace(running.begin(), running.end(), this, static_cast<Animator*>(nullptr)); }

void Animator::advance(double seconds) {
    if (AnimatorMachine* machine = this->machine()) {
        // Update notes come with each step for each running state, so the machine is asked for
        // them only once somebody may listen.
        machine->tellsUpdates = events_ != nullptr;
        machine->step(seconds);
    }
    // Single clips run without a controller too, so a missing machine does not end the step; a
    // missing Playing means there is neither.
    if (!playing_) return;
    // The expired ones have to go first: the loop below uses what lock() gives without a check.
    std::erase_if(playing_->over, [](const auto& each) { return each.expired(); });
    for (const auto& each : playing_->over)
        if (const auto shown = each.lock(); shown->playing) shown->machine.step(seconds);
}

// Adds the layers from the first one up, then the single clips, and applies the sum once at the
// end.
void Animator::applyPose() {
    AnimatorMachine* machine = this->machine();
    const auto playing = playing_; // what a clip switches may do anything
    if (!playing) return;
    const size_t layers = machine ? machine->data().layers.size() : 0;
    for (size_t i = 0; i < layers; ++i) {
        // The first layer counts fully whatever setLayerWeight() was given.
        const float weight = i == 0 ? 1 : machine->weight(int(i));
        if (weight <= 0) continue;
        const auto& mask = machine->data().layers[i].mask;
        // Poses at which states were left within the step. They are added before the present
        // clips, so that what such a state set at its end is not skipped in a long frame.
        const auto passed = machine->takePassed(int(i));
        machine->playing(int(i), playing->clips);
        // A single clip with nothing to mix and no mask goes to the pose directly, without add()
        // and apply().
        const bool alone = layers == 1 && playing->clips.size() == 1 && passed.empty() && playing->over.empty();
        if (alone && mask.empty()) return playing->pose.show(playing->clips[0]);
        for (const auto& each : passed) playing->pose.add(each, weight, mask);
        playing->pose.add(playing->clips, weight, mask);
    }
    // Single clips come after the layers, at full weight and without a mask. A paused one is still
    // added: pausing stops its clock, not its pose.
    for (const auto& each : playing->over) {
        if (const auto shown = each.lock()) {
            shown->machine.playing(0, playing->clips);
            playing->pose.add(playing->clips, 1);
        }
    }
    playing->pose.apply();
}

void Animator::setLookAtWeight(float weight, float body, float head, float eyes, float clamp) {
    // machine() is asked first because it creates playing_. The point is carried over, so weight
    // and position can be set in either order.
    if (machine())
        playing_->look = {clamp01(weight), clamp01(body),  clamp01(head),
                          clamp01(eyes),   clamp01(clamp), playing_->look.point};
}

void Animator::setLookAtPosition(Vector3 point) {
    if (machine()) playing_->look.point = point;
}

// A part of the turn from one direction to another; straight back it goes about up.
static Quaternion turned(Vector3 from, Vector3 to, float part) {
    // For parallel directions the cross product vanishes and gives no axis. If they are equal the
    // angle is 0 and the axis does not matter; if they are opposite, up is used.
    const Vector3 axis = cross(from, to);
    return Quaternion::about(axis.lengthSquared() > 1e-12f ? axis.normalized() : Vector3::up(), angle(from, to) * part);
}

// Undoes its turns of the last time, then asks the components for each flagged layer and turns
// spine, head and eyes by the answer. It has to run after applyPose(), since it turns the bones
// from where the clips left them.
void Animator::lookAt() {
    AnimatorMachine* machine = skeleton_ && skeleton_->isHuman() ? this->machine() : nullptr;
    if (!machine) return;
    const auto playing = playing_;
    // What no clip has written since goes back to where it was, or the turns would add up.
    for (const auto& each : playing->turned) {
        if (!each.node) continue;
        // Compared without tolerance on purpose: the value was read back from the node, so any
        // difference means that something else has written to it, and that then stands.
        const Quaternion now = each.node->localRotation(), &left = each.after;
        if (now.x == left.x && now.y == left.y && now.z == left.z && now.w == left.w)
            each.node->setLocalRotation(each.before);
    }
    playing->turned.clear();
    const auto& layers = machine->data().layers;
    for (size_t i = 0; i < layers.size(); ++i) {
        if (!layers[i].lookAt) continue;
        // Starts from the defaults for each layer, so a weight set for one layer does not reach
        // the next.
        playing->look = {};
        for (LooksAt* each : object()->getAll<LooksAt>())
            guarded("animatorLookAt", [&] { each->animatorLookAt(int(i)); });
        // A component may have destroyed the animator or taken its skeleton away.
        if (isDestroyed() || !skeleton_) return;
        const auto& look = playing->look;
        if (look.weight <= 0) continue;
        const auto turn = [&](const char* bone, float share) {
            const Skeleton::Joint* joint = share > 0 ? skeleton_->find(bone) : nullptr;
            Object* node = joint ? object()->findDeep(joint->node) : nullptr;
            if (!node) return;
            Transform& at = *node->transform();
            const Vector3 ahead = transform()->forward();
            // The largest turn is measured from where the object faces, not the bone. With clamp
            // 0.5 it is 180 - 45 = 135°: a point 170° off is brought back by the part 135 / 170,
            // about 0.79, while one at 90° keeps its direction as the part stops at 1. The lower
            // bound of 1e-3 prevents a division by zero for a point straight ahead.
            Vector3 wanted = (look.point - at.position()).normalized();
            if (wanted.lengthSquared() == 0) return;
            // Nobody turns the head all the way round.
            wanted =
                turned(ahead, wanted, std::min(1.f, (180 - 90 * look.clamp) / std::max(angle(ahead, wanted), 1e-3f))) *
                ahead;
            const Quaternion before = at.localRotation();
            // The bone's own forward direction is turned in world space. A share of 0.5 at weight
            // 0.8 goes 0.4 of the way from where the bone looks now.
            at.setRotation(turned(at.rotation() * joint->ahead, wanted, share * look.weight) * at.rotation());
            playing->turned.push_back({&at, before, at.localRotation()});
        };
        // The spine goes first: what hangs below it moves along, and head and eyes then turn from
        // their new direction.
        turn("Spine", look.body);
        turn("Head", look.head);
        turn("LeftEye", look.eyes);
        turn("RightEye", look.eyes);
    }
}

void Animator::tell() {
    AnimatorMachine* machine = this->machine();
    const auto playing = playing_;
    if (!playing) return;
    // The notes are moved out before any handler runs, so what a handler starts is noted for a
    // later call and does not disturb this loop.
    std::vector<AnimatorMachine::Note> notes;
    if (machine) notes = machine->takeNotes();
    for (const auto& each : playing->over)
        if (const auto shown = each.lock())
            for (auto& note : shown->machine.takeNotes())
                if (note.event) notes.push_back(std::move(note));
    for (const auto& note : notes) {
        // A handler may have started another state, or ended this object.
        if (isDestroyed() || !object()->isActiveInHierarchy()) return;
        using Kind = AnimatorMachine::Note::Kind;
        if (note.kind == Kind::ClipEvent) {
            call(*object(), *note.event);
            continue;
        }
        // An earlier handler may have ended the state or exchanged the controller; an update of a
        // state that no longer runs is then left out.
        if (!events_ || (note.kind == Kind::Update && !(playing->machine && playing->machine->stillUpdates(note))))
            continue;
        auto& heard = note.kind == Kind::Entry    ? events_->entry
                      : note.kind == Kind::Update ? events_->update
                                                  : events_->exit;
        heard.next({note.layer, note.state});
    }
}

// The seconds are the caller's, so `unscaledTime` plays no part here; `speed` does.
void Animator::update(float seconds) {
    if (!object()->isActiveInHierarchy()) return;
    advance(double(seconds) * speed);
    applyPose();
    lookAt();
    if (!isDestroyed()) tell();
}

// Clips first for all, then looking, then telling: who looks at another animated object sees its
// pose of this frame, and handlers find the bodies in place.
void Animator::stepAll(float delta, float unscaledDelta) {
    std::erase(running, nullptr);
    // A copy of references, because handlers may create, disable or destroy animators. New ones
    // join with the next frame, and destroyed ones fail the checks below.
    const std::vector<Ref<Animator>> all(running.begin(), running.end());
    for (const auto& each : all) {
        if (!each || !each->isActiveAndEnabled()) continue;
        each->advance(double(each->unscaledTime ? unscaledDelta : delta) * each->speed);
        each->applyPose();
    }
    for (const auto& each : all)
        if (each && each->isActiveAndEnabled()) each->lookAt();
    // Asks just for an active object: an animator that was disabled during the passes above still
    // tells what its step has noted.
    for (const auto& each : all)
        if (each && each->object()->isActiveInHierarchy()) each->tell();
    ClipList::stepAll(delta);
}

// --- Single clips

ClipPlayback::ClipPlayback(Animator& animator, const AnimationClip& clip)
    : shown_(std::make_shared<Shown>(clip.data())), animator_(&animator) {
    // From here on advance() steps the clip and applyPose() adds it, for as long as this playback
    // holds it.
    animator.playing().over.push_back(shown_);
}
ClipPlayback::ClipPlayback(ClipPlayback&&) noexcept = default;
ClipPlayback& ClipPlayback::operator=(ClipPlayback&&) noexcept = default;
ClipPlayback::~ClipPlayback() = default;

bool ClipPlayback::isValid() const { return shown_ && animator_; }
void ClipPlayback::play() {
    if (shown_) shown_->playing = true;
}
void ClipPlayback::pause() {
    if (shown_) shown_->playing = false;
}
bool ClipPlayback::isPlaying() const { return isValid() && shown_->playing && !isDone(); }
// Rounds of a looping clip add up: a normalised time of 2.25 with a length of 2 seconds gives 4.5.
double ClipPlayback::time() const { return shown_ ? shown_->machine.current(0).time * shown_->clip->length : 0; }
// A given time begins the state anew even if it is running. Whether the clip plays or is paused
// stays as it was.
void ClipPlayback::setTime(double seconds) {
    if (shown_) shown_->machine.start("clip", {.at = seconds, .seconds = true});
}
// A clip without length reports a time of at least 1 and so is done at once unless it loops.
bool ClipPlayback::isDone() const { return shown_ && !shown_->clip->loop && shown_->machine.current(0).time >= 1; }
// Updates the whole animator by no time, its layers and other single clips included, and not just
// this clip.
void ClipPlayback::evaluate() {
    if (isValid()) animator_->update(0);
}
// With the last owner gone the animator's weak entry expires, and the clip is missing from the
// next pose.
void ClipPlayback::destroy() {
    shown_.reset();
    animator_ = nullptr;
}

}

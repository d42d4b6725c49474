/*
 * Plays single clips on an object by wrapping each in a tiny controller, so that AnimatorMachine
 * keeps the time and AnimatorPose does the writing. Starting a clip builds a fresh Playing and
 * shows its first pose at once. From then on stepAll moves the clock of each list that is enabled
 * and playing, shows the new time and only then calls the events that were passed. Lists join a
 * shared vector when they are enabled and leave it when they are disabled.
 */
#include "engine/animation/ClipList.h"
#include "engine/Object.h"
#include "engine/animation/AnimatorMachine.h"
#include "engine/animation/AnimatorPose.h"
#include "engine/animation/ClipEvents.h"
#include <cmath>

namespace engine {

COMPONENT(ClipList)

// The clock and the events of the clip that plays, as a controller with a single state. There and back again is one
// round of twice the length.
struct ClipList::Playing {
    std::shared_ptr<const ClipData> clip;
    Wrap wrap;
    AnimatorMachine clock;
    AnimatorPose pose;
    size_t ownEvents; // of the list, that the clock knows

    Playing(Object& object, const Entry& entry)
        : clip(entry.clip->data()),
          wrap(entry.wrap),
          clock(round(entry)),
          pose(object),
          ownEvents(entry.events.size()) {}

    // What has been added since is heard at its next time.
    void takeNewEvents(const Entry* entry) {
        // Events are told by their count alone: the clip is built again only when the entry holds
        // more or fewer than before. Clip 0 is the only one that round makes.
        if (!entry || entry->events.size() == ownEvents) return;
        ownEvents = entry->events.size();
        clock.replaceClip(0, round(*entry)->clips[0]);
    }

    static std::shared_ptr<const ControllerData> round(const Entry& entry) {
        const ClipData& clip = *entry.clip->data();
        ClipData round{.name = clip.name, .length = clip.length, .loop = clip.loop, .events = clip.events};
        round.events.insert(round.events.end(), entry.events.begin(), entry.events.end());
        // An event behind the end would not be reached by the clock, so it is moved onto the end.
        for (ClipEvent& event : round.events) event.time = std::min(event.time, clip.length);
        if (entry.wrap != Wrap::Default) round.loop = entry.wrap == Wrap::Loop || entry.wrap == Wrap::PingPong;
        if (entry.wrap == Wrap::PingPong) {
            round.length *= 2;
            const std::vector<ClipEvent> there = round.events;
            for (ClipEvent event : there) {
                // The way back mirrors the events. With a length of 2, one at 0.5 sounds again at
                // 3.5, while those at 0 and at 2 stay single, since start and turning point are
                // passed once a round.
                event.time = round.length - event.time;
                if (event.time > clip.length && event.time < round.length) round.events.push_back(std::move(event));
            }
        }
        auto data = std::make_shared<ControllerData>();
        data->addClip(std::move(round));
        data->layers.push_back({.name = "Base Layer", .states = {{.name = "clip", .motion = {{{0}}}}}});
        return data;
    }

    // The clock counts in rounds, this tells seconds within the clip. For PingPong with a length
    // of 2, 0.25 rounds give 1 second, 0.5 give 2 and 0.75 give 1 again. Without a loop the time
    // stays at the end.
    double time() {
        const double rounds = clock.current(0).time;
        const bool loops = clock.current(0).loop;
        const double part = loops ? rounds - std::floor(rounds) : std::min(rounds, 1.0);
        if (wrap != Wrap::PingPong) return part * clip->length;
        return (part < 0.5 ? part : 1 - part) * 2 * clip->length;
    }
    // One that holds its end plays on, one that runs once doesn't.
    bool isOver() { return !clock.current(0).loop && wrap != Wrap::Hold && clock.current(0).time >= 1; }
};

static std::vector<ClipList*> lists; // with holes

ClipList::ClipList() = default;
ClipList::~ClipList() = default;

void ClipList::Entry::fields(Fields& f) {
    f("clip", clip);
    f("wrap", wrap);
}

void ClipList::fields(Fields& f) {
    f("clips", clips_);
    f("playAutomatically", playAutomatically);
    f("speed", speed);
}

ClipList::Entry* ClipList::find(std::string_view name) {
    for (Entry& entry : clips_)
        if (entry.clip && entry.name() == name) return &entry;
    return nullptr;
}

ClipList::Entry* ClipList::defaultClip() { return clips_.empty() || !clips_[0].clip ? nullptr : &clips_[0]; }

ClipList::Entry& ClipList::add(AnimationClip& clip, Wrap wrap) { return clips_.emplace_back(Entry{&clip, wrap, {}}); }

bool ClipList::play(std::string_view name) {
    const Entry* entry = name.empty() ? defaultClip() : find(name);
    if (!entry) return false;
    playing_ = std::make_shared<Playing>(*object(), *entry);
    show();
    return true;
}

void ClipList::stop() { playing_.reset(); }
bool ClipList::isPlaying() const { return playing_ && !playing_->isOver(); }
bool ClipList::isPlaying(std::string_view name) const { return isPlaying() && playing_->clip->name == name; }

void ClipList::enabled() {
    lists.push_back(this);
    if (playAutomatically && !isPlaying()) play();
}

void ClipList::disabled() {
    // A hole is left instead of erasing; stepAll clears it at its next start. If only the
    // component is disabled, the clip is kept, and being enabled again goes on with it instead of
    // starting anew.
    std::replace(lists.begin(), lists.end(), this, static_cast<ClipList*>(nullptr));
    if (!object()->isActiveInHierarchy()) stop();
}

void ClipList::show() {
    // The copy keeps clip and pose alive until apply returns, even if playing_ is reset or
    // replaced meanwhile. There must be a playing clip here.
    const auto playing = playing_;
    playing->pose.add({{playing->clip, playing->time(), 1}}, 1);
    playing->pose.apply();
}

void ClipList::stepAll(float delta) {
    std::erase(lists, nullptr);
    // Operations that events call may enable, disable or destroy lists, so the loop runs over a
    // copy whose references are tested again before use.
    const std::vector<Ref<ClipList>> all(lists.begin(), lists.end());
    for (const auto& each : all) {
        if (!each || !each->isActiveAndEnabled() || !each->isPlaying()) continue;
        // An event may stop the clip or start another. This copy keeps the old clock, and the rest
        // of its notes are still called.
        const auto playing = each->playing_;
        playing->takeNewEvents(each->find(playing->clip->name));
        playing->clock.step(double(delta) * each->speed);
        each->show();
        for (const auto& note : playing->clock.takeNotes()) {
            if (!each || !each->object()->isActiveInHierarchy()) break;
            if (note.event) call(*each->object(), *note.event);
        }
    }
}

}

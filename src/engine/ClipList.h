#pragma once
#include "engine/AnimationClip.h"
#include "engine/Component.h"

namespace engine {

class AnimatorPose;

// Plays clips by name, one at a time. Events that are added here belong to this list alone and end with it.
class ClipList : public Component {
public:
    static constexpr bool Scripted = false;
    enum class Wrap { Default, Once, Loop, PingPong, Hold }; // Default: as the clip says

    struct Entry {
        Ref<AnimationClip> clip;
        Wrap wrap = Wrap::Default;

        const std::string& name() const { return clip->name(); }
        float length() const { return clip->length(); }
        void addEvent(ClipEvent event);
        void fields(Fields& f);

    private:
        friend class ClipList;
        std::vector<ClipEvent> events;
    };

    ClipList();
    ~ClipList() override;

    Entry* find(std::string_view name); // null where there is none
    Entry* defaultClip();               // null without clips
    std::vector<Entry>& clips() { return clips_; }
    Entry* add(AnimationClip& clip, Wrap wrap = Wrap::Default);

    bool play(std::string_view name = {}); // the default one; stops the others; false for an unknown name
    void stop();
    bool isPlaying() const { return playing_ >= 0; }
    bool isPlaying(std::string_view name) const;
    double time() const { return time_; }

    bool playAutomatically = true; // when it is enabled first
    float speed = 1;

    void enabled() override;
    void disabled() override;
    void destroyed() override;
    void fields(Fields& f) override;

    static void stepAll(float delta);

private:
    void step(double seconds);

    std::vector<Entry> clips_;
    std::unique_ptr<AnimatorPose> pose_;
    int playing_ = -1, default_ = 0;
    double time_ = 0;
    bool began_ = false;
};

}

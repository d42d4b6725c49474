#pragma once
#include "engine/Component.h"
#include "engine/animation/AnimationClip.h"

namespace engine {

// Plays clips by name, one at a time. Events that are added here belong to this list alone and end with it.
class ClipList : public Component {
public:
    static constexpr bool Scripted = false;
    enum class Wrap { Default, Once, Loop, PingPong, Hold }; // Default: as the clip says

    struct Entry {
        Ref<AnimationClip> clip;
        Wrap wrap = Wrap::Default;
        std::vector<ClipEvent> events; // besides the clip's own

        const std::string& name() const { return clip->name(); }
        float length() const { return clip->length(); }
        void fields(Fields& f);
    };

    ClipList();
    ~ClipList() override;

    std::vector<Entry>& clips() { return clips_; }
    Entry* find(std::string_view name); // null where there is none
    Entry* defaultClip();               // the first one; null without clips
    Entry& add(AnimationClip& clip, Wrap wrap = Wrap::Default);

    bool play(std::string_view name = {}); // the default one; stops the others; false where there is none
    void stop();
    bool isPlaying() const;
    bool isPlaying(std::string_view name) const;

    bool playAutomatically = true; // whenever it is enabled
    float speed = 1;

    void enabled() override;
    void disabled() override;
    void fields(Fields& f) override;

    static void stepAll(float delta); // once a frame, with the animators

private:
    struct Playing;
    void show();

    std::vector<Entry> clips_;
    std::shared_ptr<Playing> playing_;
};

ENUM_NAMES(ClipList::Wrap, {"Default", 0}, {"Once", 1}, {"Loop", 2}, {"PingPong", 3}, {"Hold", 4})

}

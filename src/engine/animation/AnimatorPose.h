#pragma once
#include "engine/Fields.h"
#include "engine/Math.h"
#include "engine/Ref.h"
#include "engine/animation/AnimatorMachine.h"

namespace engine {

class Component;
class Object;
class Transform;
class PackedClip;

// Writes what clips say into the nodes and components at and below an object. What no clip names stays as it is.
class AnimatorPose {
public:
    explicit AnimatorPose(Object& root);
    ~AnimatorPose();

    void findAnew(); // after the nodes have changed
    bool has(const ClipTrack& track) { return slots_[size_t(slotOf(track))].what != What::Missing; }

    // The layers of one frame, the lowest first, then `apply`. A layer counts as much as its weight, and where its
    // clips write only in part, the lower layers show through.
    void add(const std::vector<AnimatorMachine::Playing>& clips, float weight,
             const std::vector<std::string>& mask = {});
    void apply();
    // The same for a single clip that counts fully, which is what most figures show most of the time.
    void show(const AnimatorMachine::Playing& playing);

private:
    // clang-format off
    enum class What : uint8_t {
        Missing, Position, Rotation, Scale, Active, Enabled, Rectangle, Field, Reference, Material, BlendShape
    };
    // clang-format on
    struct Slot { // one value that clips write
        Vector4 value;
        int node = -1;
        What what = What::Missing;
        int8_t part = -1;   // of a node's value: the one number that is written
        bool steps = false; // flags, enumerations: of two clips the heavier one's
        bool written = false;
    };
    struct Mix { // beside the slots, while several clips write one
        Vector4 sum;
        float weight = 0, heaviest = 0;
    };
    struct Place { // beside the slots: where the value goes
        std::string path, component, field;
        Ref<Component> target;
        FieldPath found;
        bool moves = false;                   // within a list or owned record: found anew at each write
        int number = 0;                       // of a material's property or a blend shape
        std::vector<Ref<Target>> assets = {}; // that clips put into a reference
    };
    struct Node {
        Transform* transform;                         // as long as it lives
        int position = -1, rotation = -1, scale = -1; // slots
    };
    struct Bound {
        std::shared_ptr<const ClipData> clip;
        std::shared_ptr<const PackedClip> packed;
        std::vector<int> slots;   // by track
        std::vector<int> assets;  // where a track's own begin among those of its place
        std::vector<char> angles; // a rotation is told in degrees
        std::vector<int> cursors; // the piece of each track that was read last
    };

    Bound& bound(const std::shared_ptr<const ClipData>& clip);
    int slotOf(const ClipTrack& track);
    void find(int slot);
    void lookAgain();
    void checkNodes();
    void writeNodes();
    void write(const Slot& slot, Place& place);

    Ref<Object> root_;
    std::vector<Slot> slots_;
    std::vector<Mix> mixes_;
    std::vector<Place> places_;
    std::vector<Node> nodes_;
    std::vector<Ref<Transform>> living_; // beside the nodes
    uint32_t deaths_ = 0;
    std::vector<int> touched_; // slots of the layer at hand
    std::unordered_map<const ClipData*, Bound> clips_;
    std::vector<Component*> told_;
    bool missing_ = false, gone_ = false; // some were never found; some have been destroyed
    int age_ = 0;                         // frames with missing ones
};

}

/*
 * Writes the values of animation clips to the transforms and components below one root object.
 * bound() ties each track of a clip to a slot, which is shared by all clips that name the same
 * path, component and field. add() mixes the clips of one call and lays the result over what
 * earlier calls left in the slots, so the calls go from the lowest layer up, and apply() then
 * writes the slots and clears their marks. show() is the short way for a single clip: it sets
 * whole transforms directly and leaves the rest to apply(). An index means the same slot in
 * slots_, places_ and mixes_, and nodes_ runs parallel to living_ in the same way.
 */
#include "engine/animation/AnimatorPose.h"
#include "base/Value.h"
#include "engine/Object.h"
#include "engine/RectTransform.h"
#include "engine/Report.h"
#include "engine/animation/PackedClip.h"
#include "engine/drawing/Renderer.h"
#include "engine/files/Bundle.h"
#include <cmath>

namespace engine {

namespace {

constexpr int LooksAgain = 16; // frames until nodes that were missing are looked for once more

// "position.x" names one number of a value.
int partOf(std::string_view field) {
    // At least one character must stand before the dot. Without such an ending the result is -1,
    // and the track is for the whole value.
    if (field.size() < 3 || field[field.size() - 2] != '.') return -1;
    const size_t part = std::string_view("xyzwrgba").find(field.back());
    // Colour letters share the numbers of the vector ones: "g" is found at 5, and 5 % 4 gives 1,
    // the same as "y".
    return part == std::string_view::npos ? -1 : int(part % 4);
}

// Blended and curved rotations have lost a little of their length.
inline Quaternion rotationOf(PackedClip::Four v) {
    const PackedClip::Four square = v * v;
    const float off = (square[0] + square[1]) + (square[2] + square[3]) - 1;
    // These are the first terms of the series for 1 / sqrt(1 + off), which spares the root for
    // nearly unit lengths. With off = 0.02 it gives 0.99015, as the root does to five digits.
    float part = 1 - off * (0.5f - 0.375f * off);
    // Further from unit length the series drifts off, so the true root is taken.
    if (std::abs(off) > 0.02f) [[unlikely]] {
        if (off < 1e-12f - 1) return {};
        part = 1 / std::sqrt(off + 1);
    }
    v *= part;
    return {v[0], v[1], v[2], v[3]};
}
inline Quaternion rotationOf(const Vector4& v) { return rotationOf(PackedClip::Four{v.x, v.y, v.z, v.w}); }

void writeNumbers(void* to, const FieldType& type, int part, const Vector4& v) {
    // Mixed values are rounded, not cut: 2 and 3 at equal weights give 2.5, which is stored as 3.
    const auto integer = [&](auto* out) { *out = std::remove_pointer_t<decltype(out)>(std::llround(v.x)); };
    // A track for a single number carries it in x, whichever part it is for, and the other parts
    // of the field stay as they are.
    const auto numbers = [&](float* out, int count) {
        if (part >= 0)
            out[part] = v.x;
        else
            for (int i = 0; i < count; ++i) out[i] = v[i];
    };
    switch (type.kind) {
    case FieldKind::Bool: *static_cast<bool*>(to) = v.x >= 0.5f; break;
    case FieldKind::Int8: integer(static_cast<int8_t*>(to)); break;
    case FieldKind::Int16: integer(static_cast<int16_t*>(to)); break;
    case FieldKind::Int32:
    case FieldKind::LayerMask: integer(static_cast<int32_t*>(to)); break;
    case FieldKind::Int64: integer(static_cast<int64_t*>(to)); break;
    case FieldKind::UInt8: integer(static_cast<uint8_t*>(to)); break;
    case FieldKind::UInt16: integer(static_cast<uint16_t*>(to)); break;
    case FieldKind::UInt32: integer(static_cast<uint32_t*>(to)); break;
    case FieldKind::UInt64: integer(static_cast<uint64_t*>(to)); break;
    // Enumerations are stored in different widths, and writing the wrong one would spill into the
    // neighbouring field or leave old bytes standing.
    case FieldKind::Enumeration:
        if (type.size == 1)
            integer(static_cast<int8_t*>(to));
        else if (type.size == 2)
            integer(static_cast<int16_t*>(to));
        else if (type.size == 8)
            integer(static_cast<int64_t*>(to));
        else
            integer(static_cast<int32_t*>(to));
        break;
    case FieldKind::Float: *static_cast<float*>(to) = v.x; break;
    case FieldKind::Double: *static_cast<double*>(to) = v.x; break;
    case FieldKind::Vector2: numbers(static_cast<float*>(to), 2); break;
    case FieldKind::Vector3: numbers(static_cast<float*>(to), 3); break;
    case FieldKind::Vector4:
    case FieldKind::Quaternion:
    case FieldKind::Rect:
    case FieldKind::Colour: numbers(static_cast<float*>(to), 4); break;
    case FieldKind::Colour32: {
        auto* out = static_cast<uint8_t*>(to);
        // Clamped first, since a number outside 0 to 1 would not fit into the byte. 0.5 becomes
        // 128.
        const auto byte = [](float f) { return uint8_t(clamp01(f) * 255 + 0.5f); };
        if (part >= 0)
            out[part] = byte(v.x);
        else
            for (int i = 0; i < 4; ++i) out[i] = byte(v[i]);
        break;
    }
    default: break;
    }
}

// This leans on the order of the kinds: one that is put before Curve counts as numeric here and
// needs its own case in writeNumbers(), or its tracks are silently dropped.
bool canHoldNumbers(const FieldType& type) { return type.kind != FieldKind::Text && type.kind < FieldKind::Curve; }

}

AnimatorPose::AnimatorPose(Object& root) : root_(&root) {}
AnimatorPose::~AnimatorPose() = default;

// Slots keep their indices, so clips that are bound already still fit. Only the nodes are numbered
// afresh, which is why every slot has to be found again after they are cleared.
void AnimatorPose::findAnew() {
    nodes_.clear();
    living_.clear();
    missing_ = gone_ = false;
    for (size_t i = 0; i < slots_.size(); ++i) find(int(i));
}

// Nodes come and go: parts are hung on a figure while it moves.
void AnimatorPose::lookAgain() {
    if (gone_) return findAnew();
    // The age grows only while something is missing, so the search through the hierarchy runs on
    // every 16th such call.
    if (!missing_ || ++age_ % LooksAgain != 0) return;
    missing_ = false;
    // A slot whose target exists but lacks the named field is passed over here. It gets another
    // chance only in findAnew().
    for (size_t i = 0; i < slots_.size(); ++i)
        if (slots_[i].what == What::Missing && !places_[i].target) find(int(i));
}

// The search is linear, but runs only when a clip is bound, not in each frame. The three lists
// must grow together, and before find(), which reads the new entries.
int AnimatorPose::slotOf(const ClipTrack& track) {
    for (size_t i = 0; i < places_.size(); ++i) {
        const Place& place = places_[i];
        if (place.field == track.field && place.component == track.component && place.path == track.path) return int(i);
    }
    places_.push_back(
        {.path = track.path, .component = track.component, .field = track.field, .target = {}, .found = {}});
    slots_.emplace_back().part = int8_t(partOf(track.field));
    mixes_.emplace_back();
    find(int(slots_.size()) - 1);
    return int(slots_.size()) - 1;
}

// Starts from nothing found, so it can be called again for the same slot. missing_ is set only
// where the object or component itself isn't there, as only that is worth looking for again.
void AnimatorPose::find(int index) {
    Slot& slot = slots_[index];
    Place& place = places_[index];
    slot.what = What::Missing;
    slot.node = -1;
    place.target = nullptr;
    Object* object = root_ ? place.path.empty() ? root_.get() : root_->findPath(place.path) : nullptr;
    Component* component = object && !place.component.empty() ? object->get(place.component) : nullptr;
    if (!object || (!component && !place.component.empty())) {
        missing_ = true;
        return;
    }
    if (component) {
        place.target = component;
        if (place.field == "enabled") {
            slot.what = What::Enabled;
            // A slot that steps is never averaged: the heaviest clip decides.
            slot.steps = true;
            return;
        }
        // "material._Cutoff" and "blendShape.smile" are no fields, but what renderers show.
        const std::string_view field = place.field;
        if (field.starts_with("material.") && dynamic_cast<Renderer*>(component)) {
            // Cuts off the 9 characters of "material." and, for a single number, the 2 of its
            // ending: "material._Color.r" has 17, and 17 - 11 leaves the 6 of "_Color".
            place.number = propertyId(field.substr(9, slot.part >= 0 ? field.size() - 11 : field.npos));
            slot.what = What::Material;
            return;
        }
        if (auto* skin = dynamic_cast<SkinnedMeshRenderer*>(component); skin && field.starts_with("blendShape.")) {
            place.number = skin->sharedMesh() ? skin->sharedMesh()->blendShape(field.substr(11)) : -1;
            slot.what = place.number >= 0 ? What::BlendShape : What::Missing;
            return;
        }
        place.found = findField(*component, place.field);
        if (place.found.value && place.found.type->kind == FieldKind::Reference) {
            slot.what = What::Reference;
            slot.steps = true;
            return;
        }
        if (!place.found.value || !canHoldNumbers(*place.found.type)) return; // what it doesn't have stays missing
        const FieldKind kind = place.found.type->kind;
        // A mean of two enumeration values or masks would be a third one that neither clip asked
        // for. Plain integers are averaged and rounded.
        slot.steps = kind == FieldKind::Bool || kind == FieldKind::Enumeration || kind == FieldKind::LayerMask;
        // A field inside another value is looked up anew before each write, as its address isn't
        // relied on to stay. A dot that only picks one number of a value doesn't count.
        place.moves = place.field.find('.') != std::string::npos && place.found.part < 0;
        slot.what = What::Field;
        return;
    }
    Transform* transform = object->transform();
    place.target = transform;
    // The name without its part, so "position.x" is compared as "position".
    const std::string_view whole = std::string_view(place.field).substr(0, place.field.find('.'));
    if (whole == "active") {
        slot.what = What::Active;
        slot.steps = true;
        return;
    }
    if (transform->isRect() && (whole == "anchoredPosition" || whole == "sizeDelta" || whole == "anchorMin" ||
                                whole == "anchorMax" || whole == "pivot")) {
        slot.what = What::Rectangle;
        return;
    }
    if (whole == "position") slot.what = What::Position;
    if (whole == "rotation") slot.what = What::Rotation;
    if (whole == "scale") slot.what = What::Scale;
    // Such a slot keeps node at -1, which sends it through write() instead of writeNodes().
    if (slot.what == What::Missing || slot.part >= 0) return; // a single number is written by itself
    // All that a node gets is set at once.
    const auto node =
        std::find_if(nodes_.begin(), nodes_.end(), [&](const Node& n) { return n.transform == transform; });
    slot.node = int(node - nodes_.begin());
    if (node == nodes_.end()) {
        nodes_.push_back({transform});
        living_.emplace_back(transform);
    }
    Node& found = nodes_[slot.node];
    (slot.what == What::Position ? found.position : slot.what == What::Rotation ? found.rotation : found.scale) = index;
}

// Binds a clip at its first use and returns the same binding from then on. Holding the clip keeps
// its address from being reused by another one, which would then be taken for it in clips_.
AnimatorPose::Bound& AnimatorPose::bound(const std::shared_ptr<const ClipData>& clip) {
    Bound& bound = clips_[clip.get()];
    if (bound.clip) return bound;
    bound.clip = clip;
    bound.packed = PackedClip::of(clip);
    for (const ClipTrack& track : clip->tracks) {
        bound.slots.push_back(slotOf(track));
        // Fewer than four numbers for a rotation are Euler angles, otherwise it is a quaternion.
        bound.angles.push_back(track.parts.size() < 4);
        Place& place = places_[bound.slots.back()];
        // Clips that share a slot append to one asset list, so each track remembers where its own
        // begin. If the first clip brought 2 assets, the second starts at 2, and its asset 1 is
        // found at 3.
        bound.assets.push_back(int(place.assets.size()));
        if (slots_[bound.slots.back()].what == What::Reference)
            for (const std::string& path : track.assets)
                place.assets.emplace_back(findAsset(base::Value(path), *place.found.type->type));
    }
    bound.cursors.resize(clip->tracks.size());
    return bound;
}

// An empty mask lets everything through, otherwise only the named nodes and what lies below them.
// weight is the share of this whole call over what the slots hold already.
void AnimatorPose::add(const std::vector<AnimatorMachine::Playing>& clips, float weight,
                       const std::vector<std::string>& mask) {
    const auto moves = [&](const std::string& path) {
        return std::any_of(mask.begin(), mask.end(), [&](const std::string& top) {
            // The next character must end the name: "Body" covers "Body/Arm" but not "BodyArmour".
            return path.starts_with(top) && (path.size() == top.size() || path[top.size()] == '/');
        });
    };
    for (const auto& playing : clips) {
        // Besides saving work, this keeps zero weights out, so that a mix weight of 0 can stand
        // for a slot not touched yet.
        if (playing.weight <= 0.0001f) continue;
        Bound& clip = bound(playing.clip);
        const float time = float(playing.time);
        for (size_t i = 0; i < clip.slots.size(); ++i) {
            Slot& slot = slots_[clip.slots[i]];
            if (slot.what == What::Missing || (!mask.empty() && !moves(places_[clip.slots[i]].path))) continue;
            Vector4 value = clip.packed->evaluate(int(i), time, clip.cursors[i]);
            if (slot.what == What::Reference) value.x += float(clip.assets[i]);
            const bool turns = slot.what == What::Rotation && slot.part < 0;
            // Angles become a quaternion before mixing, so that clips of both sorts can be summed
            // in one slot.
            if (turns && clip.angles[i]) {
                const Quaternion q = Quaternion::euler(value.x, value.y, value.z);
                value = {q.x, q.y, q.z, q.w};
            }
            Mix& mix = mixes_[clip.slots[i]];
            if (mix.weight == 0) {
                touched_.push_back(clip.slots[i]);
                mix.sum = slot.steps ? value : value * playing.weight;
                mix.heaviest = playing.weight;
            } else if (slot.steps) {
                // Of equally heavy clips the first one stays.
                if (playing.weight > mix.heaviest) mix.sum = value, mix.heaviest = playing.weight;
            } else {
                // q and -q are the same rotation. Without the turned sign two nearly equal poses
                // could cancel each other out.
                mix.sum = mix.sum + value * (turns && dot(mix.sum, value) < 0 ? -playing.weight : playing.weight);
            }
            mix.weight += playing.weight;
        }
    }
    for (const int index : touched_) {
        Slot& slot = slots_[index];
        Mix& mix = mixes_[index];
        // Clips that lack this track leave the weights short of 1. A lone clip with value 8 at
        // weight 0.25 sums to 2, and the division restores 8. The shortfall counts in part
        // instead: over a 4 from an earlier call, at full layer weight, the result is 4 + 0.25 *
        // (8 - 4) = 5.
        const Vector4 value = slot.steps ? mix.sum : mix.sum / mix.weight;
        const float part = std::min(mix.weight, 1.f) * weight;
        const bool opposite = slot.what == What::Rotation && dot(slot.value, value) < 0;
        // Ready for the next call, which starts its own mix.
        mix.weight = 0;
        // With nothing below to blend with, the value is taken whole, whatever its weight.
        if (!slot.written)
            slot.value = value;
        else if (slot.steps)
            slot.value = part >= 0.5f ? value : slot.value;
        else
            slot.value = lerp(slot.value, opposite ? value * -1 : value, part);
        slot.written = true;
    }
    touched_.clear();
}

// Neither the weight of the clip nor values from add() are blended in here.
void AnimatorPose::show(const AnimatorMachine::Playing& playing) {
    Bound& clip = bound(playing.clip);
    // Must come before the loop, which uses the plain pointers in nodes_.
    checkNodes();
    const float time = float(playing.time);
    bool others = false;
    // Clips name parents before their children. From behind, each node marks itself only.
    for (size_t i = clip.slots.size(); i-- > 0;) {
        Slot& slot = slots_[clip.slots[i]];
        if (slot.what == What::Missing) continue;
        const PackedClip::Four value = clip.packed->four(int(i), time, clip.cursors[i]);
        Transform* transform = slot.node >= 0 ? nodes_[slot.node].transform : nullptr;
        if (!transform) {
            slot.value = {value[0], value[1], value[2], value[3]};
            if (slot.what == What::Reference) slot.value.x += float(clip.assets[i]);
            // A slot with a node gets here only when its transform is gone. It is not marked, and
            // gone_ makes apply() search anew.
            slot.written = slot.node < 0;
            others |= slot.written;
        } else if (slot.what == What::Rotation) {
            transform->setLocalRotation(clip.angles[i] ? Quaternion::euler(value[0], value[1], value[2])
                                                       : rotationOf(value));
        } else if (slot.what == What::Position) {
            transform->setLocalPosition({value[0], value[1], value[2]});
        } else {
            transform->setLocalScale({value[0], value[1], value[2]});
        }
    }
    // Even with nothing left to write, apply() is needed to look for what is missing or gone.
    if (others || missing_ || gone_) apply();
}

void AnimatorPose::checkNodes() {
    // The shared count of deaths makes this cheap: the nodes are gone through only if something
    // has died since the last look.
    if (deaths_ == Anchor::deaths) return;
    deaths_ = Anchor::deaths;
    for (size_t i = 0; i < nodes_.size(); ++i)
        if (!(nodes_[i].transform = living_[i])) gone_ = true;
}

void AnimatorPose::writeNodes() {
    checkNodes();
    // Null for a track the node doesn't have or that got no value this time, so that part of the
    // transform is left alone.
    const auto value = [&](int slot) { return slot >= 0 && slots_[slot].written ? &slots_[slot].value : nullptr; };
    for (const Node& node : nodes_) {
        Transform* transform = node.transform;
        if (!transform) continue;
        const Vector4 *position = value(node.position), *rotation = value(node.rotation), *scale = value(node.scale);
        if (rotation) transform->setLocalRotation(rotationOf(*rotation));
        if (scale) transform->setLocalScale(scale->xyz());
        if (position) transform->setLocalPosition(position->xyz());
    }
}

void AnimatorPose::write(const Slot& slot, Place& place) {
    // The rebuild waits for the next apply(), since it would change the slots that are being gone
    // through now.
    if (!place.target) {
        gone_ = true;
        return;
    }
    const int part = slot.part;
    if (slot.what == What::Field || slot.what == What::Reference) {
        if (place.moves) place.found = findField(*place.target, place.field);
        if (!place.found.value) return;
        if (slot.what == What::Field) {
            writeNumbers(place.found.value, *place.found.type, place.found.part, slot.value);
        } else {
            const size_t index = size_t(std::max(slot.value.x, 0.f));
            // An index past the end leaves the reference as it is.
            if (index < place.assets.size()) place.found.type->refer(place.found.value, place.assets[index]);
        }
        // Each component is listed once, however many of its fields were written, and is told
        // after all of them are.
        if (std::find(told_.begin(), told_.end(), place.target) == told_.end()) told_.push_back(place.target);
        return;
    }
    if (slot.what == What::BlendShape) {
        static_cast<SkinnedMeshRenderer&>(*place.target).setBlendShapeWeight(place.number, slot.value.x);
        return;
    }
    if (slot.what == What::Material) {
        Material* material = static_cast<Renderer&>(*place.target).material();
        if (!material) return;
        // For a single number the present vector is read first, so that its other three survive.
        Vector4 value = part >= 0 ? material->vector(place.number) : slot.value;
        if (part >= 0) value[part] = slot.value.x;
        material->setVector(place.number, value);
        return;
    }
    auto& transform = static_cast<Transform&>(*place.target);
    // Takes a copy of the present value and replaces one number or all of them. The count comes
    // from the type: 2 for a Vector2, 3 for a Vector3.
    const auto mixed = [&](auto now) {
        if (part >= 0)
            now[part] = slot.value.x;
        else
            for (int i = 0; i < int(sizeof now / sizeof(float)); ++i) now[i] = slot.value[i];
        return now;
    };
    if (slot.what == What::Position) transform.setLocalPosition(mixed(transform.localPosition()));
    // Whole rotations have a node and were set in writeNodes(), so only single angles arrive here.
    if (slot.what == What::Rotation) transform.setLocalAngles(mixed(transform.localAngles()));
    if (slot.what == What::Scale) transform.setLocalScale(mixed(transform.localScale()));
    if (slot.what != What::Rectangle) return;
    RectTransform& rect = *transform.asRect();
    // The start of the name is enough, as find() has let only five names through; what is left at
    // the end is the pivot.
    if (place.field.starts_with("anchored"))
        rect.setAnchoredPosition(mixed(rect.anchoredPosition()));
    else if (place.field.starts_with("size"))
        rect.setSizeDelta(mixed(rect.sizeDelta()));
    else if (place.field.starts_with("anchorMin"))
        rect.setAnchorMin(mixed(rect.anchorMin()));
    else if (place.field.starts_with("anchorMax"))
        rect.setAnchorMax(mixed(rect.anchorMax()));
    else
        rect.setPivot(mixed(rect.pivot()));
}

void AnimatorPose::apply() {
    // Comes first, so that nodes that were replaced are found before anything is written to them.
    lookAgain();
    writeNodes();
    // Switches run hooks, and those may do anything, also with this pose: they come last, from a list of their own.
    struct Switch {
        Ref<Component> target;
        bool enabled, on;
    };
    std::vector<Switch> switches;
    for (size_t i = 0; i < slots_.size(); ++i) {
        Slot& slot = slots_[i];
        if (!slot.written) continue;
        // Cleared for slots with a node too, whose values writeNodes() has just set. Otherwise old
        // values would be blended with in the next frame.
        slot.written = false;
        if (slot.node >= 0) continue;
        if (slot.what == What::Active || slot.what == What::Enabled)
            switches.push_back({places_[i].target, slot.what == What::Enabled, slot.value.x >= 0.5f});
        else
            write(slot, places_[i]);
    }
    // Taken out of the member first, so that a hook that uses this pose again doesn't change the
    // list under the loop.
    const std::vector<Component*> told = std::exchange(told_, {});
    for (Component* component : told)
        if (!component->isDestroyed()) guarded("animationApplied", [&] { component->animationApplied(); });
    for (const Switch& each : switches) {
        // A hook of an earlier switch may have destroyed this target.
        if (!each.target) continue;
        if (each.enabled) {
            // Set only on a real change, so a clip that holds a switch on doesn't set it again in
            // each frame.
            if (each.target->isEnabled() != each.on) each.target->setEnabled(each.on);
        } else if (each.target->object()->isActive() != each.on) {
            each.target->object()->setActive(each.on);
        }
    }
}

}

// Where nodes stand, and how they get elsewhere: along the vectors that a script has stored for them.
#include "core/Diagnostics.h"
#include "engine/RectTransform.h"
#include "math/Statics.h"
#include "scenario/ScenarioPlayer.h"
#include "scenario/ScriptFunctions.h"
#include "scenario/stage/ScenarioNode.h"
#include <cmath>

namespace Scenario {

using base::Hash;
using Channel = NodeActions::Channel;
using Diagnostics::Error;
using engine::Transform, engine::Vector2, engine::Vector3;

// The id that was looked for is appended by whoever reports it.
static const char* noNode = " 指定されたノードIDが見つかりません。:";

// --- a place by its name

static std::optional<Vector3> placeOf(engine::Object& node, const std::string& want, bool isWorldScale) {
    // Position, scale and rotation are asked of the layer that carries them, since they need not
    // sit on the same transform.
    const NTOperator layers(node);
    if (want == "position") return layers.pos()->position();
    if (want == "localPosition") return layers.pos()->localPosition();
    // The flag matters for this word alone: setVariationVectorNodeCurrentAny stores the world
    // scale, getNodeTransform returns the local one.
    if (want == "localScale") return isWorldScale ? layers.scale()->scale() : layers.scale()->localScale();
    if (want == "localRotation") return layers.rot()->localAngles();
    // What stands in for nothing is left to the caller; both callers take a zero vector.
    Error::warn(" 指定されたwantIdが見つかりません。:" + want);
    return std::nullopt;
}

static void setPlace(engine::Object& node, const std::string& want, Vector3 to) {
    // Knows the words of placeOf and four more for rectangles, which can be written but not read
    // back.
    const NTOperator layers(node);
    if (want == "position") return layers.pos()->setPosition(to);
    if (want == "localPosition") return layers.pos()->setLocalPosition(to);
    if (want == "localScale") return layers.scale()->setLocalScale(to);
    if (want == "localRotation") return layers.rot()->setLocalAngles(to);
    // Built on the first call and kept. The lambdas capture nothing, which is what lets them be
    // stored as plain function pointers.
    static const std::unordered_map<std::string, void (*)(engine::RectTransform&, Vector2)> rectangles = {
        {"anchoredPosition", [](engine::RectTransform& rect, Vector2 v) { rect.setAnchoredPosition(v); }},
        {"anchorMin", [](engine::RectTransform& rect, Vector2 v) { rect.setAnchorMin(v); }},
        {"anchorMax", [](engine::RectTransform& rect, Vector2 v) { rect.setAnchorMax(v); }},
        {"pivot", [](engine::RectTransform& rect, Vector2 v) { rect.setPivot(v); }},
    };
    const auto found = rectangles.find(want);
    if (found == rectangles.end()) return Error::warn(" 指定されたwantIdが見つかりません。:" + want);
    // A known word on a node without a rectangle does nothing and says nothing. z is dropped.
    if (engine::RectTransform* rect = layers.pos()->asRect()) found->second(*rect, to.xy());
}

// --- ways

static Vector3 normalized(Vector3 degrees) {
    using PMath::Statics;
    // The start and the targets of a look both pass through here, so that they are given in the
    // same range of angles.
    return {Statics::normalizeDegree(degrees.x), Statics::normalizeDegree(degrees.y),
            Statics::normalizeDegree(degrees.z)};
}

// From where it is through each vector. Those of a turn are added to its angles; for a look they are points in the
// world.
static NodeActions::Points wayThrough(engine::Object& node, Channel channel, bool isLook,
                                      const ScenarioPlayer::Vectors& vectors) {
    const NTOperator layers(node);
    const Vector3 from = channel == Channel::Pos     ? layers.pos()->localPosition()
                         : channel == Channel::Scale ? layers.scale()->localScale()
                                                     : layers.rot()->localAngles();
    // The way begins with where the node is now, so without vectors it has this one point.
    NodeActions::Points points{isLook ? normalized(from) : from};
    // If the rotation has a transform of its own, the angles of the position's layer are added to
    // a look. On a shared transform that would add the node's present turn to its target, hence
    // zero.
    const Vector3 base = layers.pos() == layers.rot() ? Vector3() : layers.pos()->localAngles();
    for (const Vector3 vector : vectors) {
        if (isLook) {
            const Vector3 away = layers.pos()->position() - vector;
            // away runs from the point to the node, so x and z are negated for the turn about y.
            // Seen from the origin, (10, 0, 0) gives 0 and 90 degrees, and (0, 10, 10) gives -45
            // and 0: looking up is a negative turn about x.
            const Vector3 angles{std::atan2(away.y, std::hypot(away.x, away.z)), std::atan2(-away.x, -away.z), 0};
            // atan2 answers in radians, while base and the angles of a node are in degrees, so the
            // factor has to come before the sum.
            points.push_back(normalized(angles * 57.29578f + base));
        } else {
            // Turns are counted from the start, not from the point before: from 10 degrees,
            // vectors of 90 and 180 give 100 and 190. For position and scale the vector is itself
            // the point.
            points.push_back(channel == Channel::Rot ? from + vector : vector);
        }
    }
    return points;
}

// Does for callers in C++ what the script function of this name does. If the node is unknown,
// ended is not called.
void ScenarioPlayer::playNodeTransform(Hash id, const NodeActions::Way& way, Ended ended) {
    engine::Object* node = findNode(id);
    if (!node) return Error::warn(" 指定されたノードIDが見つかりません。");
    const Vectors* vectors = getLinkedVariationList(id);
    actions_.play(id, *node, Channel::Pos, wayThrough(*node, Channel::Pos, false, vectors ? *vectors : Vectors()), way,
                  std::move(ended));
}

// Takes the letter in either case. The 0 for an unknown axis looks like a true 0 to the script;
// the warning alone tells them apart.
static float axisOf(Vector3 vector, const std::string& axis) {
    if (axis == "x" || axis == "X") return vector.x;
    if (axis == "y" || axis == "Y") return vector.y;
    if (axis == "z" || axis == "Z") return vector.z;
    Error::warn(" 指定されたwantVecが見つかりません。:" + axis);
    return 0;
}

// The bound functions hold p and the helpers by value, because scripts call them after this has
// returned.
void ScriptFunctions::bindNodes(Binder& binder, Player p) {
    // Its vectors.
    const auto last = [p](const ScrArg& of) {
        // A stored list has to hold at least one vector, since back() is read without a look at
        // its size.
        const auto* list = p->getLinkedVariationList(id(of));
        return list ? list->back() : Vector3();
    };
    const auto set = [p](const ScrArg& of, Vector3 vector) { p->setLinkedVariationList(id(of), vector, true); };
    // Changes one axis and takes the others from the last vector: with (1, 2, 3) and (4, 5, 6)
    // stored and x = 9, set receives (9, 5, 6). With nothing stored the others are 0.
    binder.bindSA("setVariationVectorX", [last, set](const ScrArg& of, const ScrArg& x) {
        const Vector3 old = last(of);
        set(of, {x.F(), old.y, old.z});
    });
    binder.bindSA("setVariationVectorY", [last, set](const ScrArg& of, const ScrArg& y) {
        const Vector3 old = last(of);
        set(of, {old.x, y.F(), old.z});
    });
    binder.bindSA("setVariationVectorZ", [last, set](const ScrArg& of, const ScrArg& z) {
        const Vector3 old = last(of);
        set(of, {old.x, old.y, z.F()});
    });
    binder.bindSA("setVariationVector", [set](const ScrArg& of, const ScrArg& x, const ScrArg& y, const ScrArg& z) {
        set(of, {x.F(), y.F(), z.F()});
    });
    binder.bindSA("addVariationVector", [p](const ScrArg& of, const ScrArg& x, const ScrArg& y, const ScrArg& z) {
        // The false is what separates adding from set, which passes true.
        p->setLinkedVariationList(id(of), {x.F(), y.F(), z.F()}, false);
    });

    // Its place.
    const auto nodeOf = [p](const ScrArg& node) {
        engine::Object* found = p->findNode(id(node));
        if (!found) Error::warn(noNode + text(node));
        return found;
    };
    binder.bindSA("setVariationVectorNodeCurrent", [nodeOf, set](const ScrArg& node) {
        // Reads the node's own transform, not the position layer that placeOf would ask.
        if (const auto* found = nodeOf(node)) set(node, found->transform()->localPosition());
    });
    binder.bindSA("setVariationVectorNodeCurrentAny", [nodeOf, set](const ScrArg& node, const ScrArg& want) {
        // An unknown word stores a zero vector after its warning; an unknown node leaves the list
        // as it was.
        if (auto* found = nodeOf(node)) set(node, placeOf(*found, text(want), true).value_or(Vector3()));
    });
    binder.bindSA("getNodeTransform", [nodeOf](const ScrArg& node, const ScrArg& want, const ScrArg& axis) {
        auto* found = nodeOf(node);
        // The script gets a number in every case: 0 when the node, the word or the axis is
        // unknown.
        return ScrArg::ret(found ? axisOf(placeOf(*found, text(want), false).value_or(Vector3()), text(axis)) : 0.f);
    });
    // Writes the last stored vector, so that has to be stored beforehand. With none it is zero,
    // and "localScale" would shrink the node to nothing.
    binder.bindSA("setNodeTransform", [nodeOf, last](const ScrArg& node, const ScrArg& want) {
        if (auto* found = nodeOf(node)) setPlace(*found, text(want), last(node));
    });

    // Its ways.
    struct Way {
        const char* name;
        Channel channel;
        // The vectors are points to look at, and a missing node goes to Error::stop instead of
        // Error::warn.
        bool isLook = false;
    };
    // One row gives two functions, the second with WithWait behind its name. begin copies the row,
    // which is gone after the loop.
    for (const Way way : {Way{"playNodeTransform", Channel::Pos}, Way{"playNodeScale", Channel::Scale},
                          Way{"playNodeRotate", Channel::Rot}, Way{"playNodeLookAt", Channel::Rot, true}}) {
        const auto begin = [p, way](const ScrArg& node, const ScrArg& ease, const ScrArg& seconds, Ended ended) {
            engine::Object* found = p->findNode(id(node));
            // The function is called through a pointer, which knows no default arguments, so the
            // place has to be spelled out.
            if (!found) return (way.isLook ? Error::stop : Error::warn)(noNode + text(node), Error::Place::current());
            const auto* vectors = p->getLinkedVariationList(id(node));
            p->actions_.play(
                id(node), *found, way.channel,
                wayThrough(*found, way.channel, way.isLook, vectors ? *vectors : ScenarioPlayer::Vectors()),
                {text(ease), seconds.F()}, std::move(ended));
        };
        binder.bindSA(way.name, [begin](const ScrArg& node, const ScrArg& ease, const ScrArg& seconds) {
            begin(node, ease, seconds, nullptr);
        });
        // Arguments come by value: the routine goes on over later frames, when references to them
        // would dangle.
        binder.bindSAE(way.name + std::string("WithWait"), [begin](ScrArg node, ScrArg ease, ScrArg seconds) {
            return untilEnded([=](Ended ended) { begin(node, ease, seconds, std::move(ended)); });
        });
    }

    // Its shakes.
    const auto shake = [p, nodeOf](const ScrArg& node, const ScrArg& ease, const ScrArg& seconds,
                                   NodeActions::Shake kind, Ended ended) {
        engine::Object* found = nodeOf(node);
        if (!found) return;
        // The stored vectors follow a zero one, so the list is not empty even when nothing is
        // stored.
        NodeActions::Points widths{Vector3()};
        if (const auto* vectors = p->getLinkedVariationList(id(node)))
            widths.insert(widths.end(), vectors->begin(), vectors->end());
        p->actions_.playShake(id(node), *found, widths, {text(ease), seconds.F()}, kind, std::move(ended));
    };
    binder.bindSA("playNodeShake", [shake](const ScrArg& node, const ScrArg& ease, const ScrArg& seconds) {
        shake(node, ease, seconds, {.isHeld = true}, nullptr);
    });
    // The same name with two more arguments; isHeld keeps its default here.
    binder.bindSA("playNodeShake", [shake](const ScrArg& node, const ScrArg& ease, const ScrArg& seconds,
                                           const ScrArg& isPingPong, const ScrArg& isLoop) {
        shake(node, ease, seconds, {.isPingPong = isPingPong.Bool(), .isLoop = isLoop.Bool()}, nullptr);
    });
    // isLoop cannot be given here and keeps its default. For an unknown node shake drops ended
    // uncalled, and untilEnded ends the wait on that too.
    binder.bindSAE("playNodeShakeWithWait", [shake](ScrArg node, ScrArg ease, ScrArg seconds, ScrArg isPingPong) {
        return untilEnded(
            [=](Ended ended) { shake(node, ease, seconds, {.isPingPong = isPingPong.Bool()}, std::move(ended)); });
    });

    // Goes by the id alone, without asking whether there is such a node.
    binder.bindSA("skipNodeAction", [p](const ScrArg& node) { p->actions_.setStatus(id(node), NTFunc::Status::Skip); });
    binder.bindSA("stopNodeAction", [p](const ScrArg& node) { p->actions_.setStatus(id(node), NTFunc::Status::Stop); });
}

}

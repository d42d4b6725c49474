#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include "engine/Math.h"
#include "engine/Ref.h"
#include "math/NTweener.h"
#include <optional>
#include <span>

namespace engine {
class Object;
class Transform;
}

namespace Scenario {

// Something that goes on over frames: a move, a fade, a zoom, a flash.
struct NTFunc {
    enum class Status { Play, Stop, Skip }; // a stopped one ends where it is, a skipped one at its end
    enum Attribute : uint8_t { None = 0, NoSkip = 1 };

    base::Hash id;                           // of the node or handle that it belongs to
    std::function<bool(Status status)> func; // once a frame. True: it is over
    Attribute attribute = NoSkip;
    Status status = Status::Play;

    bool isNoSkip() const { return attribute == NoSkip; }
};

// All that moves one node. Its actions write down where it is to be, and the node is placed once a frame.
class NTOperator {
public:
    explicit NTOperator(engine::Object& node);

    engine::Transform* pos() const { return target_.pos; }
    engine::Transform* scale() const { return target_.scale; }
    engine::Transform* rot() const { return target_.rot; }
    void setPos(engine::Vector3 v) { variation_.pos = v; }
    void setScale(engine::Vector3 v) { variation_.scale = v; }
    void setRot(engine::Vector3 degrees) { variation_.rot = degrees; }
    void setShake(engine::Vector3 offset) { variation_.shake = offset; }

    void addFunc(NTFunc func) { ntfList_.push_back(std::make_shared<NTFunc>(std::move(func))); }
    void setStatus(NTFunc::Status status);
    bool anyNoSkip() const;
    void update();
    void update(const std::function<void()>& write);      // at once, and `write` has the last word
    bool IsMissingTarget() const { return !target_.pos; } // it was destroyed

private:
    void place();

    struct {
        engine::Ref<engine::Transform> pos, scale, rot, shake; // one and the same for a plain object
    } target_;
    struct {
        std::optional<engine::Vector3> pos, scale, rot, shake;
    } variation_;
    std::vector<std::shared_ptr<NTFunc>> ntfList_;
};

// The actions of a scene. What takes no time is done within the call.
class NodeActions {
public:
    using Points = std::vector<engine::Vector3>;
    using Ended = std::function<void()>;
    using Ease = PMath::NTweener::TweenerFunc;
    struct Way {
        std::string easeType;
        float sec = 0;
    };
    enum class Channel { Pos, Scale, Rot };

    static const Ease* findEase(const std::string& name); // null: unknown
    // Those of nodes that say so are left alone when the player skips everything.
    static NTFunc::Attribute attributeOf(const engine::Object* node);

    // Along the curve through the points. `ended` is also called where nothing could begin.
    void play(base::Hash id, engine::Object& node, Channel channel, const Points& points, const Way& way, Ended ended);
    // `onStep` gets each value and whether it is the last. The plain form isn't eased.
    void playNumber(base::Hash id, NTFunc::Attribute attribute, float src, float des, const Way& way,
                    std::function<void(float value)> onStep);
    void playLinear(base::Hash id, NTFunc::Attribute attribute, float src, float des, float sec,
                    std::function<void(float value)> onStep);
    struct Shake {
        bool isPingPong = false, isLoop = false;
        bool isHeld = false; // until it is stopped; then it dies down
    };
    void playShake(base::Hash id, engine::Object& node, const Points& widths, const Way& way, Shake kind, Ended ended);
    void add(NTFunc func) { ntFuncList_.push_back(std::make_shared<NTFunc>(std::move(func))); }

    NTOperator& operatorOf(base::Hash id, engine::Object& node);
    void setStatus(base::Hash id, NTFunc::Status status);
    void skipAll();            // but what is marked NoSkip
    bool holdsAdvance() const; // the story doesn't go on by itself meanwhile
    void update();
    void clear();

private:
    std::vector<std::shared_ptr<NTFunc>> ntFuncList_;
    base::OrderedMap<base::Hash, std::shared_ptr<NTOperator>> nodeNTFuncList_;
};

}

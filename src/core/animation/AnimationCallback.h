#pragma once
#include "engine/Object.h"
#include <functional>
#include <map>

namespace Anim {

// Calls back whenever a clip of this object's clip list passes a time, or the first time only. An empty clip name means
// the default clip, a time below 0 its end.
class AnimationCallback : public engine::Component {
public:
    using Callback = std::function<void()>;

    // The handle; -1 without a callback.
    static int add(engine::Object& object, std::string_view clipName, float callbackTime, Callback callback);
    static int add(engine::Object& object, float callbackTime, Callback callback);
    static int addOneShot(engine::Object& object, std::string_view clipName, float callbackTime, Callback callback);
    static int addOneShot(engine::Object& object, float callbackTime, Callback callback);
    static void remove(engine::Object& object, int handle);

    int add(std::string_view clipName, float time, Callback callback);
    int addOneShot(std::string_view clipName, float time, Callback callback);
    void remove(int handle); // one-shots end by themselves

    // Called by the clips.
    void onCallback(int key);
    void onOneShotCallback(int key);
    void fields(engine::Fields& f) override;

private:
    using Callbacks = std::map<int, std::shared_ptr<Callback>>;
    int add(Callbacks& to, const char* operation, std::string_view clipName, float time, Callback callback);

    int counter_ = 0;
    Callbacks callbacks_, oneShotCallback_;
};

}

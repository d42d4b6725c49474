#pragma once
#include "engine/Object.h"
#include "engine/Transform.h"
#include "engine/sound/SoundSource.h"
#include "sound/SoundId.h"
#include <optional>
#include <vector>

namespace Sound {

// One source that is lent out under a handle as long as it sounds.
struct AtomSourceHolder {
    engine::Ref<engine::SoundSource> AtomSource;
    int Handle = -1;                     // -1: free
    base::Hash IdHash;                   // of the sound effect
    std::optional<std::string> Comments; // by which it can be stopped
    int PlayerId = -1;                   // who speaks; -1: nobody in particular
    int64_t Frame = -1;                  // in which the sound effect began
    bool isRequestEnd = false;
};

// A number of sources, made once. A handle names its source until that has ended; then it names nothing, although the
// source plays for somebody else.
class AtomSourcePool {
public:
    static constexpr int INDEX_MASK = 0x3FFF, SERIAL_SHIFT = 16;

    void add(engine::Object& owner, const std::string& category);
    bool empty() const { return holders_.empty(); }
    bool isFull() const { return free_.empty(); }
    void clear();

    AtomSourceHolder* alloc(); // null: all sound
    void free(AtomSourceHolder& holder);
    AtomSourceHolder* get(int handle);
    const AtomSourceHolder* get(int handle) const { return const_cast<AtomSourcePool*>(this)->get(handle); }
    const std::vector<AtomSourceHolder*>& Active() const { return active_; } // the oldest first
    void reclaim();                                                          // what has ended, once a frame

private:
    std::vector<std::unique_ptr<AtomSourceHolder>> holders_;
    std::vector<int> free_; // the last one is taken first
    std::vector<AtomSourceHolder*> active_;
};

}

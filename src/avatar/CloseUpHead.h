#pragma once
#include "engine/Object.h"

namespace Common::Avatar {

class MirelAvatar;

// A fighter's face and hair for eyes that come near: those of home, since the battle's are coarse.
class CloseUpHead {
public:
    void show(MirelAvatar* avatar, bool isClose);

private:
    using Objects = std::vector<engine::Ref<engine::Object>>;

    Objects ofBattle_, ofHome_; // those that have changed places
};

}

#include "engine/Asset.h"
#include "engine/Subscription.h"

namespace engine {

void Asset::unreferenced() {
    Anchor* own = anchor();
    releaseOwned(*own);
    own->target = nullptr;
    own->unpin();
}

}

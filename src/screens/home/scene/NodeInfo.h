#pragma once
#include "base/Hash.h"
#include "user/Party.h"

namespace Scenario::Home {

// A place at home: where a character stands, which camera shows her, and what was made for her. Places and who stands
// there outlive a visit.
struct NodeInfo {
    enum class Type { Home, Dresser };

    // Replaced, never changed, but for where she stands now.
    struct AvatarCache {
        AvatarCache(base::Hash cbaseId, base::Hash costumeId, std::vector<std::string> stateList,
                    std::vector<base::Hash> attachmentList, base::Hash currentNodeId, base::Hash nodeId);

        base::Hash actressId, exActressId, cbaseId, costumeId;
        std::vector<std::string> stateList;
        std::vector<base::Hash> attachmentList;
        base::Hash nodeId, currentNodeId; // at home, and now: that of the dresser while she is dressed
    };
    struct ColliderCache {
        std::string templateName;
        base::Hash currentNodeId, nodeId;
        int homeInfoIdx = 0;
    };
    // The slot that the place shows.
    struct Party {
        UserData::PlayerParty::Mode mode = UserData::PlayerParty::Mode::Normal;
        int partyIdx = 0, partySlot = 0;
    };

    int idx = 0, cameraIdx = 0;
    Type type = Type::Home;
    base::Hash nodeId, avatarHandle, colliderHandle;
    std::shared_ptr<AvatarCache> avatar; // null: nobody stands here
    std::shared_ptr<ColliderCache> collider;
    std::vector<base::Hash> gimmicks; // the objects around her
    std::optional<Party> party;
    base::Hash camLookatHash; // of what her camera looks at
    float shown = 1;          // 0 while she would be cut in half beside another one's close-up
};

}

/*
 * Holds the state behind Synchronizer2: a container for each kind of command, the queue of
 * received ones and the scene objects by id. A letter ties both directions together: a container
 * writes its commands under it, and dispatch leads a received command with that letter back to the
 * same container. Kept out of the public header, which only declares the type.
 */
#pragma once
#include "battle/sync/AreaStatusContainer.h"
#include "battle/sync/BattleConditionContainer.h"
#include "battle/sync/BattleProgressContainer.h"
#include "battle/sync/BattleResultContainer.h"
#include "battle/sync/EnemyContainers.h"
#include "battle/sync/HitAllowance.h"
#include "battle/sync/PlayerSettingContainer2.h"
#include "battle/sync/RecieveCounter.h"
#include "battle/sync/RoomChatContainer.h"
#include "battle/sync/RoomMemberInfo.h"
#include "battle/sync/RoomNotices.h"
#include "battle/sync/SyncStatusContainer.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/sync/UnitContainers.h"
#include "engine/Object.h"
#include "net/realtime/sync/HeaderContainer.h"
#include <deque>

// In bytes: the uint16_t that emit writes after the last command.
constexpr int PACKET_ENDCODE_SIZE = 2;

// All kinds of commands, each with its letter.
struct Synchronizer2::Containers {
    static constexpr size_t MostCommands = 20'000; // that wait. A flood of them isn't kept

    std::deque<Common::Network::NetCommand> cachedCommands;
    // An entry whose reference is empty stays until registerSceneObject fills it again or
    // forgetSceneObject erases it.
    std::unordered_map<std::string, engine::Ref<engine::Object>> sceneObjectLookup;
    // Must stay above battleProgress, which is built from it: members are constructed in the order
    // of their declaration.
    Common::Network::RoomMemberInfo info;
    RecieveCounter checker;
    Common::Network::HeaderContainer header{false}, headerTCP{true};

    Common::Network::SyncStatusContainer syncStatus{'s'};
    Common::Network::BattleConditionContainer battleCondition{'l'};
    Common::Network::BattleProgressContainer battleProgress{info}; // g, G
    Common::Network::AreaStatusContainer areaStatus{'c'};
    Common::Network::BattleResultContainer result{'J'};
    Common::Network::PlayerSettingContainer2 playerSetting{'P'}; // and p
    Common::Network::RoomSettingContainer roomSetting;           // V, v
    Common::Network::RoomInfoUpdateContainer updateInfo;         // W, w
    Common::Network::RoomChatContainer roomChat;

    Common::Network::AddSceneObjectContainer addObject{'a'};
    Common::Network::DeleteSceneObjectContainer deleteObject{'d'};
    Common::Network::TransformSceneObjectContainer transObject{'t'};
    Common::Network::UnitStatusContainer unitStatus{'u'};
    Common::Network::ShotCommandContainer shotCommand{'b'};
    Common::Network::SkillCommandContainer skillCommand{'k'};
    Common::Network::PlayerBadStatusContainer badStatus{'e'};
    Common::Network::EnemyBadStatusContainer enemyBadStatus{'f'};
    Common::Network::BossStatusContainer bossStatus; // h, i
    Common::Network::DecoyCommandContainer decoyCommand{'o'};
    Common::Network::EnemyStatusContainer enemyStatus{'q'};
    Common::Network::EnemyDamageContainer enemyDamage{'r'};
    HitAllowance hitAllowance; // of h and r together

    // Those that write all they hold into each buffer, in this order.
    std::array<Common::Network::ContainerBase*, 8> eachBuffer() {
        // The queue keeps this order, so within one message an object's 'a' is dispatched before
        // its 't'.
        return {&addObject,   &deleteObject, &transObject, &unitStatus,
                &shotCommand, &skillCommand, &badStatus,   &enemyBadStatus};
    }
    // Casts const away only to reuse the list; calcBufferSize, which calls it, reads through
    // pointers to const.
    auto eachBuffer() const { return const_cast<Containers*>(this)->eachBuffer(); }

    void dispatch(Synchronizer2& sync, const Common::Network::NetCommand& command);
};

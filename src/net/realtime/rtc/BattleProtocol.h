/*
 * Defines what the two sides of a match tell each other and the interface through which the game
 * does it. Callers describe a command as an `Order`, the main protocol turns it into one of the
 * packets, and arriving packets reach the game through `Receivers`. The base class does nothing,
 * while `BattleMainProtocol` works on the room's socket.
 */
#pragma once
#include "net/realtime/rtc/Protocol.h"

namespace Common::Network {

// Commands of a match between two players, each with its frame. A cycle closes those that came before it.
class BattleProtocol : public Protocol {
public:
    struct CardPacket {
        static constexpr std::string_view TypeName = "CardPacket";
        uint32_t frame = 0, userIdHash = 0, cardIdHash = 0;
        uint8_t x = 0, z = 0, priority = 0, belongType = 0;
        // Lists what travels, in this order. `auto&` lets the one list serve both a const packet
        // and one that is being filled.
        static auto fields(auto& p) {
            return std::tie(p.frame, p.userIdHash, p.cardIdHash, p.x, p.z, p.priority, p.belongType);
        }
    };
    // Members and field list are those of a card, so `cardIdHash` holds the skill's id here. Only
    // the name differs, and with it the type's id.
    struct SkillPacket : CardPacket {
        static constexpr std::string_view TypeName = "SkillPacket";
    };
    struct StatePacket {
        static constexpr std::string_view TypeName = "StatePacket";
        uint32_t frame = 0, userIdHash = 0;
        uint8_t state = 0, parameter = 0, priority = 0, belongType = 0;
        static auto fields(auto& p) {
            return std::tie(p.frame, p.userIdHash, p.state, p.parameter, p.priority, p.belongType);
        }
    };
    struct CyclePacket {
        static constexpr std::string_view TypeName = "CyclePacket";
        uint32_t frame = 0, hash = 0;
        // How many commands the sender emitted since its previous cycle.
        uint8_t count = 0;
        uint32_t userIdHash = 0; // the sender's; isn't sent
        static auto fields(auto& p) { return std::tie(p.frame, p.hash, p.count); }
    };

    // A function may be left empty; packets of that kind are then dropped.
    struct Receivers {
        std::function<void(const CardPacket&)> card;
        std::function<void(const SkillPacket&)> skill;
        std::function<void(const StatePacket&)> state;
        std::function<void(const CyclePacket&)> cycle;
    };
    // What is told of a command. Larger numbers than a byte holds count as 255.
    struct Order {
        // One struct serves all three commands: a state ignores `idHash`, `x` and `z`, while cards
        // and skills ignore `state` and `param`.
        uint32_t userIdHash = 0, idHash = 0; // a card's or a skill's
        uint32_t x = 0, z = 0;
        uint32_t state = 0, param = 0;
        uint32_t priority = 0, frameCount = 0;
    };

    using Protocol::Protocol;
    // The defaults send and hear nothing, and false tells the caller that nothing went out.
    virtual void setup(Receivers) {}
    virtual void clear() {}
    virtual bool emitCard(const Order&) { return false; }
    virtual bool emitSkill(const Order&) { return false; }
    virtual bool emitState(const Order&) { return false; }
    virtual bool cycle(uint32_t /*frameCount*/, uint32_t /*hash*/) { return false; }
};

class BattleMainProtocol : public BattleProtocol {
public:
    using BattleProtocol::BattleProtocol;
    // The socket's receivers hold `this`, so they must be gone before the object is.
    ~BattleMainProtocol() override { clear(); }
    void Dispose() { clear(); }

    void setup(Receivers receivers) override;
    void clear() override;
    bool emitCard(const Order& order) override;
    bool emitSkill(const Order& order) override;
    bool emitState(const Order& order) override;
    bool cycle(uint32_t frameCount, uint32_t hash) override;

private:
    template <class T>
    bool emit(const T& packet);
    template <class T>
    T fill(const Order& order) const;

    Receivers receivers_;
    // Whether receivers are registered on the socket and `clear` has to remove them.
    bool isSetup_ = false;
    // Commands sent since the last cycle; refused ones aren't counted.
    int cycleEmitCount_ = 0;
    uint8_t clientId_ = 0; // 0: the host
};

}

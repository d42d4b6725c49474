#pragma once
#include "net/realtime/relay/Fields.h"
#include <vector>

class Synchronizer2;

namespace Common::Network {

// A command that has come. Its payload stays where it lies.
struct NetCommand {
    std::string sender; // the user's id
    char commType = 0;
    RTC::Protocol::ByteArray message;
    int startOffset = 0, size = 0;

    RTC::Protocol::Packer packer() const { return {message, startOffset, startOffset + size}; }

    // False where the payload ends early, or holds a number that isn't finite: then none of it counts.
    template <class... T>
    bool read(T&... values) const {
        if (size <= 0) return false;
        try {
            RTC::Protocol::Packer from = packer();
            (take(from, values), ...);
            return true;
        } catch (const std::exception&) { // nothing to report: anybody can send anything
            return false;
        }
    }

private:
    template <class T>
    static void take(RTC::Protocol::Packer& from, T& value) {
        if constexpr (requires { value.unpack(from); })
            value.unpack(from);
        else
            RTC::Protocol::read(from, value);
    }
};

// What one kind of command waits in until the next buffer is built, and where it arrives.
class ContainerBase {
public:
    static constexpr int HEADER_SIZE = 3;

    explicit ContainerBase(char code) : code_(code) {}
    virtual ~ContainerBase() = default;
    char Code() const { return code_; }

    virtual void clear() = 0;
    virtual int BufferSize() const = 0; // exactly what `emit` writes
    virtual void emit(RTC::Protocol::Packer& packer) = 0;
    virtual void deserialize(Synchronizer2& sync, const NetCommand& command) = 0;
    virtual void addMember(const std::string&) {}
    virtual void removeMember(const std::string&) {}

    static bool IsInBattle(); // there are units to act on

protected:
    void head(RTC::Protocol::Packer& packer, int size) const { head(packer, size, code_); }
    static void head(RTC::Protocol::Packer& packer, int size, char code) {
        packer.write(int16_t(size + HEADER_SIZE));
        packer.write(uint8_t(code));
    }

private:
    const char code_;
};

// Packets that travel as a command each, once.
template <class Packet>
class PacketQueue : public ContainerBase {
public:
    using ContainerBase::ContainerBase;

    bool IsUpdate() const { return !queue_.empty(); }
    int BufferSize() const override { return bufferSize_; }
    void clear() override {
        queue_.clear();
        bufferSize_ = 0;
    }
    void emit(RTC::Protocol::Packer& packer) override {
        for (const Packet& packet : queue_) {
            head(packer, RTC::Protocol::sizeOf(packet));
            RTC::Protocol::write(packer, packet);
        }
        clear();
    }

protected:
    void add(Packet packet) {
        bufferSize_ += RTC::Protocol::sizeOf(packet) + HEADER_SIZE;
        queue_.push_back(std::move(packet));
    }
    bool addUpTo(size_t most, Packet packet) {
        if (queue_.size() > most) return false;
        add(std::move(packet));
        return true;
    }

private:
    std::vector<Packet> queue_;
    int bufferSize_ = 0;
};

}

#pragma once
#include <cstdint>

namespace engine {
class RectTransform;
}

// What the server says to somebody who wants into a room. Each way in has numbers of its own:
//
//     if (JoinStatus::isSucress(answer.State())) return enter(answer.Lobby());
//     JoinStatus::openErrorWin(answer.State());
namespace Pages::Frame::QuestTop {

template <class Way>
class JoinStatusBase {
public:
    static bool isSucress(int64_t status) { return int32_t(status) == 0; }
    // Nothing for a success. Without a parent it opens over the present page.
    static void openErrorWin(int64_t status, engine::RectTransform* parent = nullptr) {
        if (!isSucress(status)) open(Way::messageOf(typename Way::State(int32_t(status))), parent);
    }

protected:
    static constexpr const char* unknown = "SYSTEM_MSG_COMMON_ERROR";

private:
    static void open(const char* messageId, engine::RectTransform* parent);
};

// Into a room that the player has chosen.
class JoinStatus : public JoinStatusBase<JoinStatus> {
public:
    enum class State : int32_t {
        Success,
        NotRecruitment,
        MemberUpperLimit,
        NotMeetCondition,
        NotExist,
        InvalidVersion
    };
    static const char* messageOf(State state);
};

// Back into the one that she was in.
class ReJoinStatus : public JoinStatusBase<ReJoinStatus> {
public:
    enum class State : int32_t {
        Success,
        NotExist = 11,
        IsBrokenUp,
        MemberUpperLimit,
        NotMeetCondition,
        InvalidVersion
    };
    static const char* messageOf(State state);
};

// As somebody's guest.
class InviteJoinStatus : public JoinStatusBase<InviteJoinStatus> {
public:
    enum class State : int32_t {
        Success,
        NotRecruitment,
        MemberUpperLimit,
        NotMeetCondition,
        NotExist,
        NotInvite,
        OverlapUser,
        InvalidVersion = 8
    };
    static const char* messageOf(State state);
};

// Into any that fits.
class RandomJoinStatus : public JoinStatusBase<RandomJoinStatus> {
public:
    enum class State : int32_t { Success, NotExist };
    static const char* messageOf(State state);
};

}

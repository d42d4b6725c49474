/*
 * Turns the server's answer to a request to join a room into an error dialog. openErrorWin in the
 * base class casts the number to the State of its way in, asks that class for a message id, and
 * open shows the text under a common title. The same number can mean different things in different
 * ways, so a status must go to the class that belongs to the request.
 */
#include "screens/quest/JoinStatus.h"
#include "app/Configs.h"
#include "ui/windows/SimpleDialog.h"

namespace Pages::Frame::QuestTop {

template <class Way>
void JoinStatusBase<Way>::open(const char* messageId, engine::RectTransform* parent) {
    using Sub::UI::SimpleWindow::SimpleDialog;
    SimpleDialog::tell(
        {Configs::getMessageStr(messageId), Configs::getMessageStr("SYSTEM_MSG_ROOM_JOIN_ERROR_TITLE"), parent});
}
// The body of open stands in this file only, so each way in must be instantiated here; a new one
// without such a line fails to link when its openErrorWin is used.
template class JoinStatusBase<JoinStatus>;
template class JoinStatusBase<ReJoinStatus>;
template class JoinStatusBase<InviteJoinStatus>;
template class JoinStatusBase<RandomJoinStatus>;

const char* JoinStatus::messageOf(State state) {
    switch (state) {
    case State::Success: break;
    case State::NotRecruitment: return "SYSTEM_MSG_ROOM_JOIN_ERROR_NOT_RECRUITMENT";
    case State::MemberUpperLimit: return "SYSTEM_MSG_ROOM_JOIN_ERROR_MEMBER_UPPER_LIMIT";
    case State::NotMeetCondition: return "SYSTEM_MSG_ROOM_JOIN_ERROR_NOT_MEET_CONDITION";
    case State::NotExist: return "SYSTEM_MSG_ROOM_JOIN_ERROR_LOBBY_NOT_EXIST";
    case State::InvalidVersion: return "SYSTEM_MSG_ROOM_JOIN_ERROR_LOBBY_VERSION";
    }
    // Reached by Success and by numbers without an enumerator, such as 9, so a new status from the
    // server still gets the general message.
    return unknown;
}

// Apart from Success these numbers start at 11, so 13 is a full room here, while 2 says that in
// JoinStatus.
const char* ReJoinStatus::messageOf(State state) {
    switch (state) {
    case State::Success: break;
    case State::NotExist: return "SYSTEM_MSG_ROOM_JOIN_ERROR_LOBBY_NOT_EXIST";
    case State::IsBrokenUp: return "SYSTEM_MSG_ROOM_JOIN_ERROR_LOBBY_IS_BROKEN_UP";
    case State::MemberUpperLimit: return "SYSTEM_MSG_ROOM_JOIN_ERROR_MEMBER_UPPER_LIMIT";
    case State::NotMeetCondition: return "SYSTEM_MSG_ROOM_JOIN_ERROR_NOT_MEET_CONDITION";
    case State::InvalidVersion: return "SYSTEM_MSG_ROOM_JOIN_ERROR_LOBBY_VERSION";
    }
    return unknown;
}

const char* InviteJoinStatus::messageOf(State state) {
    switch (state) {
    case State::Success: break;
    case State::NotRecruitment: return "SYSTEM_MSG_ROOM_JOIN_ERROR_NOT_RECRUITMENT";
    case State::MemberUpperLimit: return "SYSTEM_MSG_ROOM_JOIN_ERROR_MEMBER_UPPER_LIMIT";
    case State::NotMeetCondition: return "SYSTEM_MSG_ROOM_JOIN_ERROR_NOT_MEET_CONDITION";
    case State::NotExist: return "SYSTEM_MSG_ROOM_JOIN_ERROR_LOBBY_NOT_EXIST";
    case State::NotInvite: return "SYSTEM_MSG_ROOM_JOIN_ERROR_NOT_INVITE";
    // This is 6 and InvalidVersion is 8; 7 has no enumerator and ends in the general message.
    case State::OverlapUser: return "SYSTEM_MSG_ROOM_JOIN_ERROR_OVERLAP_USER";
    case State::InvalidVersion: return "SYSTEM_MSG_ROOM_JOIN_ERROR_LOBBY_VERSION";
    }
    return unknown;
}

const char* RandomJoinStatus::messageOf(State state) {
    // Here 1 means that no room exists, whereas in JoinStatus 1 is NotRecruitment.
    return state == State::NotExist ? "SYSTEM_MSG_ROOM_JOIN_ERROR_LOBBY_NOT_EXIST" : unknown;
}

}

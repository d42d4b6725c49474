#pragma once
#include <functional>
#include <string>

// Why a battle or a mini game ends before anybody has played it out. It lies over the pages that follow.
namespace EndMessage {

void show(const std::string& messageId, std::function<void()> onClosed = nullptr);

}

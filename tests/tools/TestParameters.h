#pragma once
#include <memory>
#include <string>

// Gives `Configs` parameters under which every message is its own key. Does nothing where the game's own are in use.
void useTestParameters();
// Also there, as long as what it gives lives.
std::shared_ptr<void> onlyTestParameters();

// What a message reads from now on, in place of its key.
void setTestMessage(const std::string& id, const std::string& text);

extern float testWebApiTimeOut, testFileDownloadTimeOut; // seconds

// The server environments that there are.
namespace WebApi {
class DestinationReceptorBase;
}
extern WebApi::DestinationReceptorBase* testDestinationReceptor;

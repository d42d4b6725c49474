#pragma once
#include "base/Bytes.h"
#include <functional>
#include <string>

// Puts files where the player finds them. On this platform everybody may write there, so nothing is asked.
namespace Common::FileExporter {

constexpr bool isSupportted() { return true; }

std::string folderOf(const std::string& folderName);
// A file of that name that is there already stays, and the export fails.
void export_(const std::string& folderName, const std::string& fileName, const std::string& extension,
             base::ByteView bytes, const std::function<void(bool)>& onEnd);

}

#include "server/Log.h"
#include <cstdio>

namespace server {
namespace {

void write(const char* kind, std::string text) {
    for (char& c : text)
        if (static_cast<unsigned char>(c) < ' ') c = ' ';
    text = kind + text + "\n";
    fwrite(text.data(), 1, text.size(), stdout); // in one piece, so that threads don't mix their lines
    fflush(stdout);
}

}

void logRequest(const std::string& text) { write("request ", text); }
void logError(const std::string& text) { write("error ", text); }

}

#include "server/AssetFiles.h"
#include "base/File.h"
#include "server/Faults.h"
#include "server/Log.h"
#include <filesystem>
#include <httplib.h>

namespace server {
namespace {

constexpr const char* Type = "application/octet-stream";

// Empty for whatever isn't a file inside the folder.
std::string fileFor(const std::string& folder, const std::string& path) {
    namespace fs = std::filesystem;
    std::error_code error;
    fs::path root = fs::canonical(folder, error);
    fs::path file = fs::canonical(fs::path(folder + path), error);
    if (error || !fs::is_regular_file(file, error)) return {};
    return std::mismatch(root.begin(), root.end(), file.begin(), file.end()).first == root.end() ? file.string() : "";
}

}

AssetFiles::AssetFiles(std::string folder, Faults& faults) : folder_(std::move(folder)), faults_(faults) {}

void AssetFiles::answer(const httplib::Request& request, httplib::Response& response) {
    std::string path = request.path;
    if (auto status = faults_.take("status", path))
        response.status = std::stoi(*status);
    else if (auto other = faults_.take("swap", path))
        path = *other;
    std::string file = fileFor(folder_, path);
    if (file.empty() && response.status < 400) response.status = 404;
    logRequest("GET " + request.target + (response.status >= 400 ? " " + std::to_string(response.status) : ""));
    if (response.status >= 400) return;

    if (auto delay = faults_.take("delay", path))
        std::this_thread::sleep_for(std::chrono::duration<double>(std::stod(*delay)));
    auto body = std::make_shared<std::string>(base::readFile(file).value());
    if (faults_.take("damage", path) && !body->empty()) (*body)[body->size() / 2] ^= 1;
    if (faults_.take("nolength", path)) {
        response.set_content_provider(Type, [body](size_t, httplib::DataSink& sink) {
            sink.write(body->data(), body->size());
            sink.done();
            return true;
        });
        return;
    }
    bool cut = bool(faults_.take("cut", path)), silent = bool(faults_.take("silence", path));
    response.set_content_provider(body->size(), Type, [=](size_t at, size_t length, httplib::DataSink& sink) {
        size_t end = cut || silent ? body->size() / 2 : body->size();
        if (at < end) return sink.write(body->data() + at, std::min({length, end - at, size_t(1) << 16}));
        while (silent && sink.is_writable()) std::this_thread::sleep_for(std::chrono::milliseconds(50));
        return false;
    });
}

}

/*
 * Turns return addresses into readable names of functions, one a line. namesOf asks nameOf about
 * addresses that its cache doesn't hold yet; nameOf tries the dynamic linker first and then the
 * symbol table in the binary's own file, which Binary maps into memory. The cache is shared
 * between threads under a mutex and lasts, while the mapped files live for one call.
 */
#include "engine/StackNames.h"
#include <cxxabi.h>
#include <dlfcn.h>
#include <elf.h>
#include <execinfo.h>
#include <fcntl.h>
#include <mutex>
#include <sys/auxv.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace engine {
namespace {

// A program or library with the table of all its functions, as the linker left it.
class Binary {
public:
    // The mapping outlives the closed file descriptor. If a step fails, the symbol table stays
    // empty and functionAt returns null, so nameOf falls back to an offset.
    Binary(const char* path, const void* base) {
        int file = open(path, O_RDONLY | O_CLOEXEC);
        struct stat info{};
        if (file >= 0 && fstat(file, &info) == 0 && size_t(info.st_size) > sizeof(Elf64_Ehdr)) {
            size_ = size_t(info.st_size);
            void* memory = mmap(nullptr, size_, PROT_READ, MAP_PRIVATE, file, 0);
            if (memory != MAP_FAILED) data_ = static_cast<const char*>(memory);
        }
        if (file >= 0) close(file);
        if (data_) findTable(base);
    }
    Binary(const Binary&) = delete;
    ~Binary() {
        if (data_) munmap(const_cast<char*>(data_), size_);
    }

    const char* functionAt(const void* address) const {
        const uint64_t at = reinterpret_cast<uint64_t>(address) - base_;
        for (const Elf64_Sym& symbol : symbols_) {
            // The subtraction is unsigned, so one comparison checks both ends. For a function at
            // 0x1000 of size 0x20, 0x101f gives 0x1f and matches, 0x1020 gives 0x20 and doesn't,
            // and 0xfff wraps round to a huge number.
            if (ELF64_ST_TYPE(symbol.st_info) == STT_FUNC && at - symbol.st_value < symbol.st_size &&
                symbol.st_name < names_.size())
                return names_.data() + symbol.st_name;
        }
        return nullptr;
    }

private:
    template <class T>
    std::span<const T> part(uint64_t offset, uint64_t bytes) const {
        // The offset is checked first, or size_ - offset would wrap round and let a part beyond
        // the file through.
        if (offset > size_ || bytes > size_ - offset) return {};
        return {reinterpret_cast<const T*>(data_ + offset), bytes / sizeof(T)};
    }
    void findTable(const void* base) {
        const auto& header = *reinterpret_cast<const Elf64_Ehdr*>(data_);
        if (std::string_view(data_, SELFMAG) != ELFMAG || header.e_ident[EI_CLASS] != ELFCLASS64) return;
        // Symbols of a binary that can be loaded anywhere count from its load address; those of
        // one with a fixed place are absolute, so base_ stays 0.
        if (header.e_type == ET_DYN) base_ = reinterpret_cast<uint64_t>(base);
        auto sections = part<Elf64_Shdr>(header.e_shoff, header.e_shnum * sizeof(Elf64_Shdr));
        for (const Elf64_Shdr& section : sections) {
            if (section.sh_type != SHT_SYMTAB || section.sh_link >= sections.size()) continue;
            const Elf64_Shdr& names = sections[section.sh_link];
            symbols_ = part<Elf64_Sym>(section.sh_offset, section.sh_size);
            names_ = part<char>(names.sh_offset, names.sh_size);
        }
    }

    const char* data_ = nullptr;
    size_t size_ = 0;
    uint64_t base_ = 0;
    std::span<const Elf64_Sym> symbols_;
    std::span<const char> names_;
};

std::string readable(const char* name) {
    int status = 0;
    char* plain = abi::__cxa_demangle(name, nullptr, nullptr, &status);
    std::string text = status == 0 ? plain : name;
    // The demangler allocates its result with malloc. For a name that isn't mangled it returns
    // null, which free accepts.
    free(plain);
    return text;
}

using Binaries = std::unordered_map<const void*, Binary>;

std::string nameOf(const void* address, Binaries& binaries) {
    Dl_info info;
    if (!dladdr(address, &info) || !info.dli_fname) return "?";
    if (info.dli_sname) return readable(info.dli_sname);
    static const void* program = [] {
        Dl_info own;
        return dladdr(reinterpret_cast<void*>(getauxval(AT_ENTRY)), &own) ? own.dli_fbase : nullptr;
    }();
    // The program's recorded name may be a relative path, so its file is opened through /proc.
    // try_emplace maps a file at its first address only.
    auto binary = binaries.try_emplace(info.dli_fbase, info.dli_fbase == program ? "/proc/self/exe" : info.dli_fname,
                                       info.dli_fbase);
    if (const char* name = binary.first->second.functionAt(address)) return readable(name);
    char place[32];
    snprintf(place, sizeof place, "+0x%zx",
             size_t(static_cast<const char*>(address) - static_cast<const char*>(info.dli_fbase)));
    return info.dli_fname + std::string(place);
}

// What lies between a call and the function that it reaches, or between a throw and its record.
bool isBetween(const std::string& name) {
    for (const char* part : {"std::__invoke", "std::_Function_handler", "std::enable_if", "__cxa_", "__interceptor_"}) {
        if (name.find(part) != std::string::npos) return true;
    }
    return name.starts_with("(anonymous namespace)::remember(") || name.starts_with("engine::CallStack::here(") ||
           name.starts_with("engine::callStack");
}

}

CallStack CallStack::here() {
    CallStack stack;
    stack.depth = backtrace(stack.places, int(std::size(stack.places)));
    return stack;
}

std::string namesOf(std::span<void* const> stack) {
    static std::mutex mutex;
    static std::unordered_map<const void*, std::string> known;
    std::lock_guard lock(mutex);
    Binaries binaries; // closed at the end: their tables are large
    std::string text;
    for (void* back : stack) {
        const void* call = static_cast<char*>(back) - 1; // it may be the last thing that its function does
        auto [it, fresh] = known.try_emplace(call);
        if (fresh) {
            it->second = nameOf(call, binaries);
            // An empty name marks a hidden frame in the cache, so that later calls skip it without
            // another lookup.
            if (isBetween(it->second)) it->second.clear();
        }
        if (!it->second.empty()) text += "  " + it->second + "\n";
    }
    return text;
}

}

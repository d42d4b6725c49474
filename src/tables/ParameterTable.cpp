/*
 * Opens table files, unpacks their lists of row keys and implements the arrays that columns give
 * out. A Handle has both its file and its keys, or its constructor throws. An IArray either owns a
 * copy of finished elements or points at the cells of a file and converts them one by one; source_
 * tells which, and every read depends on it.
 */
#include "tables/ParameterTable.h"
#include "base/Codec.h"
#include "base/Json.h"
#include "tables/TableHashMap.h"
#include <cmath>
#include <stdexcept>

namespace ParameterTable {

namespace AppPlugin = Hvc::AppPlugin;

Handle::Handle(base::Bytes bytes) : ptr_(AppPlugin::prmTblSetup(std::move(bytes))) {
    if (!ptr_) throw std::runtime_error("no table file");
    keys_ = std::make_shared<RowKeys>(Decompresser::getKeys(prmTblKeys(ptr_)));
}

std::vector<std::string> Decompresser::getKeys(std::string_view buffer) {
    constexpr size_t limit = 64 << 20;
    base::Bytes bytes = base::unzlib(base::bytesOf(buffer), limit);
    std::string_view list = base::textOf(bytes);
    std::vector<std::string> keys;
    // Written by us it is ["a","b"]: names without quotes and backslashes. Anything else takes the longer way.
    constexpr std::string_view first = "[\"", between = "\",\"", last("\"]\0", 3);
    if (list.starts_with(first) && list.ends_with(last) && list.find('\\') == list.npos) {
        // Without its ends, ["a","b"] is a","b. The first quote is at 1 and begins a separator, so
        // "a" is taken and 1 + 3 characters are dropped; "b" has no quote left and ends the list.
        list = list.substr(first.size(), list.size() - first.size() - last.size());
        keys.reserve(list.size() / 8);
        for (size_t end = 0; end != list.npos;) {
            end = list.find('"');
            // A quote that doesn't begin a separator, as where a space follows the comma, means
            // another layout.
            if (end != list.npos && !list.substr(end).starts_with(between)) break;
            keys.emplace_back(list.substr(0, end));
            if (end == list.npos) return keys;
            list.remove_prefix(end + between.size());
        }
        // The JSON path starts over, so the names found so far would otherwise appear twice.
        keys.clear();
    }
    // Reads from `bytes`, since `list` may have been cut down above.
    base::Value value = base::readJson(std::string(base::textOf(bytes)));
    for (const base::Value& key : value.asList()) keys.emplace_back(key.asText());
    return keys;
}

template <class T>
IArray<T>::IArray(const std::vector<T>& elements) : count_(static_cast<int>(elements.size())), source_(Elements) {
    struct Copy : AppPlugin::PrmTblShared {
        std::unique_ptr<T[]> elements;
    };
    auto* copy = new Copy;
    owner_ = copy;
    // A plain array even for bool, because std::vector<bool> packs its bits and has no elements to
    // point at. An empty vector still makes an array that is present, not "none".
    copy->elements.reset(new T[elements.size()]);
    std::copy(elements.begin(), elements.end(), copy->elements.get());
    first_ = copy->elements.get();
}

template <class T>
T IArray<T>::Item(int index) const {
    if (index < 0 || index >= count_) {
        if (source_ == Cells) return T();
        // An array that is "none" ends here too, whatever the index; looping over it is fine, as
        // its count is 0.
        throw std::out_of_range("array index " + std::to_string(index) + " of " + std::to_string(count_));
    }
    if (source_ == Elements) return static_cast<const T*>(first_)[index];
    // With Cells the owner is the table itself, which makes this cast valid.
    return Value({static_cast<const AppPlugin::PrmTbl*>(owner_.get()), static_cast<const uint64_t*>(first_)[index]})
        .template get<T>();
}

template <class T>
bool IArray<T>::contains(const T& key) const {
    for (const T& element : *this) {
        if (element == key) return true;
        // NaN is not equal even to itself, so the comparison above can't find it.
        if constexpr (std::is_floating_point_v<T>) {
            if (std::isnan(element) && std::isnan(key)) return true;
        }
    }
    return false;
}

template <class T>
std::vector<T> IArray<T>::toArray() const {
    // "None" and an empty array both become an empty vector here.
    return std::vector<T>(begin(), end());
}

// The bodies above are seen only in this source, so a type left out of the list compiles elsewhere
// but fails to link.
#define ELEMENT(T) template class IArray<T>;
ELEMENT(bool)
ELEMENT(int8_t)
ELEMENT(uint8_t)
ELEMENT(int16_t)
ELEMENT(uint16_t)
ELEMENT(int32_t)
ELEMENT(uint32_t)
ELEMENT(int64_t)
ELEMENT(uint64_t)
ELEMENT(float)
ELEMENT(double)
ELEMENT(std::string)
ELEMENT(base::Hash)

}

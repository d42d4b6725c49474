#pragma once
#include "base/Value.h"

// Passwords, kept so that they can be checked and not read.
namespace server::Secret {

base::Bytes random(size_t size);
base::Bytes digest(std::string_view password, base::ByteView salt);
bool isSame(base::ByteView digest, std::string_view password, base::ByteView salt);

}

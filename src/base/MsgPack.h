#pragma once
#include "base/Value.h"

// MessagePack as the game server and the table files speak it: written in the older form (texts and bytes alike as raw,
// integers as small as their value and sign allow), read in every form.
namespace MsgPack {

// Holds nothing; any thread may use it at any time.
class JsonTablePacker {
public:
    // WrongKind for what has no form on the wire: objects and extension pairs.
    static base::Bytes Pack(const base::Value& value);
    static base::Bytes Pack(const base::Value& value, base::ByteView header); // the header's bytes first
    static void Pack(base::Bytes& out, const base::Value& value);

    // The first document in `bytes`; what follows is ignored. Integers of any width are read as int64, floats as
    // double, map keys as texts. Throws FormatError (also where a length is announced that the rest of the input can't
    // hold, and beyond 64 levels), NullArgument for a nil key, DuplicateKey.
    static base::Value UnpackHashtable(base::Bytes bytes);
    // Also tells where the document ended.
    static base::Value UnpackHashtable(base::Bytes bytes, size_t& end);

    // The same with integer keys kept as hashes. Its writers end each text value with a byte that isn't part of it.
    static base::Value Unpack(base::Bytes bytes);
};

}

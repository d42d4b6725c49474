/*
 * Turns a MeshData into gzipped bytes and back, and registers the asset kind that makes a Mesh of
 * such bytes. Writer puts down each list as a 32-bit count followed by its raw memory, and Reader
 * takes the same blocks off the front. The stream doesn't name its fields, so write and readMesh
 * must go through them in the same order. What was read has to pass MeshData::problem before a
 * Mesh is built from it.
 */
#include "engine/drawing/MeshFile.h"
#include "base/Codec.h"
#include "engine/files/Bundle.h"
#include <cstring>

namespace engine {

namespace {

class Writer {
public:
    template <class T>
    void add(const std::vector<T>& values) {
        // Raw memory means nothing for a type that holds pointers. BlendShape has a string and
        // vectors, so write adds its members one by one.
        static_assert(std::is_trivially_copyable_v<T>);
        addBytes(uint32_t(values.size()), values.data(), values.size() * sizeof(T));
    }
    void add(const std::string& text) { addBytes(uint32_t(text.size()), text.data(), text.size()); }
    void add(uint32_t count) { addBytes(count, nullptr, 0); }
    const base::Bytes& bytes() const { return bytes_; }

private:
    // The count is of elements, not bytes: a part with 3 indices gives the number 3 and then 12
    // bytes. A bare count passes null and size 0, which appends no body.
    void addBytes(uint32_t count, const void* from, size_t size) {
        const auto* head = reinterpret_cast<const uint8_t*>(&count);
        bytes_.insert(bytes_.end(), head, head + sizeof count);
        const auto* body = static_cast<const uint8_t*>(from);
        bytes_.insert(bytes_.end(), body, body + size);
    }
    base::Bytes bytes_;
};

// Holds a view and no copy, so the unpacked bytes must outlive it.
class Reader {
public:
    explicit Reader(base::ByteView bytes) : left_(bytes) {}
    uint32_t count() {
        uint32_t value;
        // Copied instead of cast, since a count may lie at any offset: a shape name of 5 bytes
        // shifts all that follows it.
        std::memcpy(&value, take(sizeof value).data(), sizeof value);
        return value;
    }
    template <class T>
    void read(T& values) { // a vector or text
        const size_t size = size_t(count()) * sizeof(values[0]);
        // The size is checked against what is left before the resize, so a false count throws and
        // doesn't reserve memory for itself.
        const base::ByteView from = take(size);
        values.resize(size / sizeof(values[0]));
        // An empty vector may have a null pointer, which memcpy must not get even for 0 bytes.
        if (size) std::memcpy(values.data(), from.data(), size);
    }
    void end() const {
        if (!left_.empty()) throw std::runtime_error("a mesh is longer than it says");
    }

private:
    base::ByteView take(size_t size) {
        if (size > left_.size()) throw std::runtime_error("a mesh is cut off");
        const base::ByteView taken = left_.first(size);
        left_ = left_.subspan(size);
        return taken;
    }
    base::ByteView left_;
};

}

std::string MeshData::problem() const {
    const size_t count = positions.size();
    if (count == 0) return "it has no vertices";
    // An empty channel counts as missing and is allowed; a filled one needs an entry for each
    // vertex.
    for (const auto& [name, size] :
         {std::pair{"normals", normals.size()}, {"places in the texture", uv.size()}, {"weights", boneWeights.size()}})
        if (size && size != count) return std::string("it has more or fewer ") + name + " than vertices";
    for (const std::vector<int>& part : parts)
        for (int index : part)
            if (index < 0 || size_t(index) >= count) return "there is no vertex " + std::to_string(index);
    // All four slots are checked, whatever their weight. Unused slots hold joint 0 by default, so
    // a mesh with weights needs at least one bind pose.
    for (const BoneWeight& weight : boneWeights)
        for (int bone : weight.bones)
            if (bone < 0 || size_t(bone) >= bindPoses.size()) return "there is no joint " + std::to_string(bone);
    for (const BlendShape& shape : blendShapes)
        if (shape.positions.size() != count || (!shape.normals.empty() && shape.normals.size() != count))
            return "the shape \"" + shape.name + "\" has more or fewer vertices";
    return "";
}

base::Bytes write(const MeshData& mesh) {
    Writer out;
    out.add(mesh.positions);
    out.add(mesh.normals);
    out.add(mesh.uv);
    out.add(uint32_t(mesh.parts.size()));
    for (const std::vector<int>& part : mesh.parts) out.add(part);
    out.add(mesh.boneWeights);
    out.add(mesh.bindPoses);
    out.add(uint32_t(mesh.blendShapes.size()));
    for (const BlendShape& shape : mesh.blendShapes) {
        out.add(shape.name);
        out.add(shape.positions);
        out.add(shape.normals);
    }
    return base::gzip(out.bytes());
}

MeshData readMesh(base::ByteView bytes) {
    const base::Bytes all = base::gunzip(bytes);
    Reader in(all);
    MeshData mesh;
    in.read(mesh.positions);
    in.read(mesh.normals);
    in.read(mesh.uv);
    // Each turn takes at least the 4 bytes of a count, so too high a number of parts ends in an
    // exception when the bytes run out.
    for (uint32_t i = in.count(); i > 0; --i) in.read(mesh.parts.emplace_back());
    in.read(mesh.boneWeights);
    in.read(mesh.bindPoses);
    for (uint32_t i = in.count(); i > 0; --i) {
        BlendShape& shape = mesh.blendShapes.emplace_back();
        in.read(shape.name);
        in.read(shape.positions);
        in.read(shape.normals);
    }
    in.end();
    if (const std::string problem = mesh.problem(); !problem.empty()) throw std::runtime_error(problem);
    return mesh;
}

static const AssetKind meshKind{"mesh", typeid(Mesh), [](const AssetBytes& from) -> AssetKind::Finish {
                                    // Decoding happens here, and the Mesh is made only when the
                                    // returned function runs. That function's captures are const,
                                    // but through the shared pointer it can still move the lists
                                    // out; so only its first call gives a complete mesh.
                                    return [data = std::make_shared<MeshData>(readMesh(from.bytes)),
                                            name = from.name]() -> Target* {
                                        auto* mesh = new Mesh(name);
                                        mesh->setPositions(data->positions);
                                        mesh->setNormals(data->normals);
                                        mesh->setUv(std::span<const Vector2>(data->uv));
                                        mesh->setPartCount(int(data->parts.size()));
                                        // The bounds are updated once, with the last part: of 3
                                        // parts, at i = 2.
                                        for (size_t i = 0; i < data->parts.size(); ++i)
                                            mesh->setTriangles(data->parts[i], int(i), i + 1 == data->parts.size());
                                        mesh->boneWeights = std::move(data->boneWeights);
                                        mesh->bindPoses = std::move(data->bindPoses);
                                        mesh->blendShapes = std::move(data->blendShapes);
                                        return mesh;
                                    };
                                }};

}

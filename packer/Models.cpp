// A 3D model (glTF 2.0, ".glb") gives a template, its meshes, materials and pictures, and a clip for each animation.
#include "packer/Models.h"
#include "base/Json.h"
#include "base/MsgPack.h"
#include "base/Text.h"
#include "engine/animation/MotionFile.h"
#include "engine/drawing/MeshFile.h"
#include "packer/Proof.h"
#include "tables/TableContent.h"
#include <set>
#include <tiny_gltf.h>

namespace packer {

namespace fs = std::filesystem;
using base::Value;
using engine::Curve, engine::Matrix4, engine::Quaternion, engine::Vector2, engine::Vector3, engine::Vector4;

// --- what the tables say

static std::vector<Common::Avatar::BodyState> states;
static std::vector<std::string> faceShapes;

// Has to run before clips or the body's controller are made: `isLoop`, `restShapes` and
// `bodyController` read what it leaves here. Without it no clip loops by its name and no shape of
// a face is put to rest. It clears both lists first, so a second call replaces the rows and
// doesn't add to them.
void readMotionTables(const fs::path& tables) {
    const auto rows = [&](const char* name) { return TableContent::rowsOf(tables, name); };
    states.clear();
    faceShapes.clear();
    for (auto [id, row] : rows("mirel_state_list").asMap()) {
        // Both columns may be missing: the category is then empty, and the state doesn't loop.
        const Value *category = row.find("categoryName"), *loop = row.find("loopFlag");
        states.push_back({id.string(), category ? std::string(category->asText()) : "", loop && loop->asBool()});
    }
    for (auto [shape, row] : rows("facialSetting").asMap()) faceShapes.push_back(shape.string());
}

static bool isLoop(const std::string& clip) { // "anim_STATE_…"
    if (!clip.starts_with("anim_")) return false;
    // "anim_run_hom" gives "run", and so does "anim_run", where no second underscore is found and
    // the rest is taken. A state whose id has an underscore itself can't be matched this way.
    const std::string state = clip.substr(5, clip.find('_', 5) - 5);
    return std::any_of(states.begin(), states.end(), [&](const auto& row) { return row.id == state && row.loop; });
}

// `restShapes` writes its tracks for this node. It has to match the paths that `findPaths` makes,
// which leave out the root.
static constexpr const char* HomeFace =
    "center/Body_1_hip/Body_2_waist/Body_3_bust/Body_4_neck/Body_5_head/Face_root/mesh_face_hom";

// A shape that a clip doesn't tell stays as the last one left it: a smile, for good.
static void restShapes(engine::ClipData& clip) {
    for (const std::string& shape : faceShapes) {
        const std::string field = "blendShape." + shape;
        // Compared by field alone: a shape that the clip moves at any node counts as told and gets
        // no second track.
        if (std::none_of(clip.tracks.begin(), clip.tracks.end(), [&](const auto& t) { return t.field == field; }))
            clip.tracks.push_back(
                {.path = HomeFace, .component = "SkinnedMeshRenderer", .field = field, .parts = {Curve::constant(0)}});
    }
}

// Moves the clips of a folder into one controller. `bodyController` of the avatar lays out the
// states with clips of its own; those with a namesake in the folder are replaced by it.
Asset bodyController(std::vector<Asset>& folder) {
    engine::ControllerData data = Common::Avatar::bodyController(states, Common::Avatar::moveBlends());
    std::map<std::string, engine::ClipData> clips;
    // A clip that is taken leaves the folder. Of two with the same name the second isn't taken and
    // stays an asset by itself.
    std::erase_if(folder, [&](const Asset& asset) {
        if (asset.kind != "clip") return false;
        engine::ClipData clip = engine::readClip(MsgPack::JsonTablePacker::UnpackHashtable(asset.bytes));
        if (clip.name.starts_with("anim_face_")) restShapes(clip);
        return clips.emplace(clip.name, std::move(clip)).second;
    });
    for (auto& own : data.clips)
        if (auto clip = clips.find(own->name); clip != clips.end()) {
            // The state decides whether the clip loops, whatever the clip says about itself. A
            // clip of the controller without a namesake stays as it was laid out.
            clip->second.loop = own->loop;
            own = std::make_shared<engine::ClipData>(clip->second);
        }
    return {"allStatesAnimationController.controller", "controller",
            MsgPack::JsonTablePacker::Pack(engine::write(data))};
}

namespace {

// --- into our space: there x points to the left of who looks ahead

Vector3 place(const Vector3& v) { return {-v.x, v.y, v.z}; }
// Mirroring x keeps a turn around the x axis and reverses turns around y and z: 90 degrees around
// y, (0, 0.707, 0, 0.707), become −90.
Quaternion turn(const Vector4& q) { return {q.x, -q.y, -q.z, q.w}; }
// The same mirroring for a matrix, from both sides: numbers in either the first row or the first
// column, but not in both, change their sign. Number 0 is mirrored twice and stays; number 12, the
// shift along x, is negated.
Matrix4 matrix(const float* from) {
    Matrix4 m;
    for (int i = 0; i < 16; ++i) m.m[i] = (i % 4 == 0) != (i / 4 == 0) ? -from[i] : from[i];
    return m;
}
// glTF gives base colours in linear light, and the fields of a material get sRGB: 0.5 becomes
// about 0.735, while 0 and 1 stay.
float toSrgb(double linear) {
    return float(linear <= 0.0031308 ? linear * 12.92 : 1.055 * std::pow(linear, 1 / 2.4) - 0.055);
}

// Takes the first `count` numbers of anything that has an index; it has to hold that many.
template <class T>
Value list(const T& vector, int count) {
    std::vector<Value> numbers;
    for (int i = 0; i < count; ++i) numbers.emplace_back(vector[i]);
    return numbers;
}

// How far two keys may differ and still count as equal. It applies to turns, places and scales
// alike, and to shapes after they were multiplied by 100.
constexpr float SameKey = 0.0001f;

// Reads one model. The constructor loads the file, checks its form and finds the path of each
// node; `read` then makes the assets and moves them out, so it is meant for one call. Whatever
// doesn't fit ends in `fail`, a ContentError for the file.
class ModelReader {
public:
    ModelReader(const fs::path& file, const fs::path& folder) : file_(file) {
        // A file directly in the folder has "." as its relative parent, so "./" is cleared;
        // otherwise it would stand before all names of assets.
        path_ = fs::relative(file.parent_path(), folder).string() + "/";
        if (path_ == "./") path_.clear();
        name_ = file.stem();
        load();
        // Extensions that the file merely uses are let through; one that it requires can't be left
        // out without changing the model.
        if (!model_.extensionsRequired.empty()) fail("it needs the extension " + model_.extensionsRequired[0]);
        // Paths start below the root, and the root gets the model's name, so there has to be
        // exactly one.
        if (model_.scenes.size() != 1 || model_.scenes[0].nodes.size() != 1) fail("it has to have one root node");
        root_ = model_.scenes[0].nodes[0];
        findPaths(root_, "");
        // Names are compared within one skin; two skins may share joints.
        for (const tinygltf::Skin& skin : model_.skins) {
            std::set<std::string> joints;
            for (int joint : skin.joints)
                if (const std::string& name = at(model_.nodes, joint).name; !joints.insert(name).second)
                    fail("two joints are called " + name);
        }
    }

    std::vector<Asset> read() {
        // A file without meshes gives clips only: no pictures, materials or template.
        if (!model_.meshes.empty()) {
            for (size_t i = 0; i < model_.images.size(); ++i) addPicture(int(i));
            for (const tinygltf::Material& material : model_.materials) addMaterial(material);
            // Several nodes may show one mesh, but it is written once, with the skin of the first
            // such node by index. Meshes that no node of the scene shows are left out.
            std::set<int> made;
            for (const auto& [node, path] : paths_)
                if (const int mesh = model_.nodes[size_t(node)].mesh; mesh >= 0 && made.insert(mesh).second)
                    addMesh(mesh, model_.nodes[size_t(node)].skin);
            Value tree = nodeTree(root_);
            add(name_ + ".template", "template", MsgPack::JsonTablePacker::Pack(tree));
        }
        for (const tinygltf::Animation& animation : model_.animations) addClip(animation);
        return std::move(assets_);
    }

private:
    [[noreturn]] void fail(const std::string& what) const { throw ContentError(file_, what); }

    template <class T>
    const T& at(const std::vector<T>& all, int index) const {
        // tinygltf gives −1 for an index that the file doesn't tell, so this catches missing
        // references as well as wrong ones. Callers test for −1 themselves where something may be
        // absent.
        if (index < 0 || size_t(index) >= all.size()) fail("it names something that isn't in it");
        return all[size_t(index)];
    }

    void load() {
        tinygltf::TinyGLTF loader;
        // Pictures stay as they are in the file.
        loader.SetImageLoader([](tinygltf::Image*, int, std::string*, std::string*, int, int, const unsigned char*, int,
                                 void*) { return true; },
                              nullptr);
        const std::string bytes = textIn(file_);
        std::string error, warning;
        // Only the first line of the loader's message is passed on; without a line break it is the
        // whole message.
        if (!loader.LoadBinaryFromMemory(&model_, &error, &warning, reinterpret_cast<const uint8_t*>(bytes.data()),
                                         unsigned(bytes.size())))
            fail(error.substr(0, error.find('\n')));
    }

    void findPaths(int index, const std::string& path) {
        const tinygltf::Node& node = at(model_.nodes, index);
        // The root has the path "", its child "hip", the next one "hip/waist". Refusing a node
        // that was already visited also ends the recursion when nodes form a circle.
        if (!paths_.emplace(index, path).second) fail("the node " + node.name + " hangs in two places");
        for (int child : node.children) {
            const std::string& name = at(model_.nodes, child).name;
            findPaths(child, path.empty() ? name : path + "/" + name);
        }
    }

    // Puts the folder before the name. References in materials and templates have to add `path_`
    // themselves to point at the same asset.
    void add(const std::string& path, const char* kind, base::Bytes bytes) {
        assets_.push_back({path_ + path, kind, std::move(bytes)});
    }

    // --- numbers

    const uint8_t* bytesAt(int view, size_t offset, size_t size) const {
        const tinygltf::BufferView& from = at(model_.bufferViews, view);
        const std::vector<unsigned char>& buffer = at(model_.buffers, from.buffer).data;
        // The range has to lie within its view and the view's part within the buffer. Pictures and
        // accessors both get their bytes through here.
        if (offset + size > from.byteLength || from.byteOffset + offset + size > buffer.size()) fail("it is cut off");
        return buffer.data() + from.byteOffset + offset;
    }
    static double number(const uint8_t* from, int type, bool normalized) {
        // `value` only brings its type along. The bytes are copied because they needn't be aligned
        // for it. A normalized 255 of a byte without sign becomes 1; −128 of a signed one would be
        // about −1.008 and is held at −1.
        const auto as = [&](auto value, double most) {
            std::memcpy(&value, from, sizeof value);
            return normalized ? std::max(double(value) / most, -1.0) : double(value);
        };
        switch (type) {
        case TINYGLTF_COMPONENT_TYPE_BYTE: return as(int8_t(), 127);
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE: return as(uint8_t(), 255);
        case TINYGLTF_COMPONENT_TYPE_SHORT: return as(int16_t(), 32767);
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT: return as(uint16_t(), 65535);
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: return as(uint32_t(), 4294967295.0);
        default: {
            float value;
            std::memcpy(&value, from, sizeof value);
            return value;
        }
        }
    }
    // All numbers of an accessor, one after the other.
    std::vector<float> numbers(int index, int parts) const {
        const tinygltf::Accessor& from = at(model_.accessors, index);
        // `parts` is what the caller is going to step by: 3 for a place, 16 for a matrix. Another
        // count would mix up the numbers of neighbours.
        if (tinygltf::GetNumComponentsInType(uint32_t(from.type)) != parts) fail("it holds numbers of another kind");
        const size_t size = size_t(tinygltf::GetComponentSizeInBytes(uint32_t(from.componentType)));
        // Begins with zeros, which is what glTF wants for an accessor without a view; sparse
        // values may then replace some.
        std::vector<float> all(from.count * size_t(parts));
        // Reads `count` elements and puts the i-th at `place(i)`, which here is the parameter and
        // not the function that mirrors. A place beyond the end makes `all.at` throw.
        const auto fill = [&](int view, size_t offset, size_t stride, size_t count, auto&& place) {
            for (size_t i = 0; i < count; ++i) {
                const uint8_t* bytes = bytesAt(view, offset + i * stride, size * size_t(parts));
                for (size_t k = 0; k < size_t(parts); ++k)
                    all.at(place(i) * size_t(parts) + k) =
                        float(number(bytes + k * size, from.componentType, from.normalized));
            }
        };
        if (from.bufferView >= 0) {
            // Where the view names no stride, tinygltf gives the size of one packed element.
            const int stride = from.ByteStride(at(model_.bufferViews, from.bufferView));
            fill(from.bufferView, from.byteOffset, size_t(std::max(stride, 0)), from.count, [](size_t i) { return i; });
        }
        if (from.sparse.isSparse) { // only those that differ
            // Runs after the dense values, so these win. With 3 parts, the indices 2 and 5 replace
            // the numbers 6 to 8 and 15 to 17.
            const auto& [view, offset, type] = std::tie(from.sparse.indices.bufferView, from.sparse.indices.byteOffset,
                                                        from.sparse.indices.componentType);
            const size_t step = size_t(tinygltf::GetComponentSizeInBytes(uint32_t(type)));
            fill(from.sparse.values.bufferView, size_t(from.sparse.values.byteOffset), size * size_t(parts),
                 size_t(from.sparse.count),
                 [&](size_t i) { return size_t(number(bytesAt(view, size_t(offset) + i * step, step), type, false)); });
        }
        return all;
    }
    // Mirrors on the way, for places, normals and the offsets of shapes: an offset changes its
    // sign in x just as a place does.
    std::vector<Vector3> vectors(int index) const {
        const std::vector<float> all = numbers(index, 3);
        std::vector<Vector3> out;
        for (size_t i = 0; i < all.size(); i += 3) out.push_back(place({all[i], all[i + 1], all[i + 2]}));
        return out;
    }

    // --- pictures and materials

    std::string pictureName(int index) const {
        // `addPicture` and `addMaterial` both name pictures through this, so a texture finds its
        // file. A nameless one is called by its index, such as "picture2".
        const std::string& name = at(model_.images, index).name;
        return name_ + "/" + (name.empty() ? "picture" + std::to_string(index) : name);
    }
    void addPicture(int index) {
        // A picture that doesn't lie in a view of the file has −1 here, and `at` refuses it.
        const int view = model_.images[size_t(index)].bufferView;
        const size_t size = at(model_.bufferViews, view).byteLength;
        const uint8_t* bytes = bytesAt(view, 0, size);
        add(pictureName(index) + ".png", "texture", {bytes, bytes + size});
    }
    void addMaterial(const tinygltf::Material& material) {
        const tinygltf::PbrMetallicRoughness& look = material.pbrMetallicRoughness;
        Value::Map fields;
        // The material may name its shader in its extras; without that it gets the toon shader.
        const bool isTold = material.extras.IsObject() && material.extras.Has("shader");
        fields.set("shader", isTold ? material.extras.Get("shader").Get<std::string>() : "Mirel/Mirel_Toon_Line_01");
        std::vector<Value> colour;
        // Opacity isn't a colour and is passed on as it is.
        for (size_t i = 0; i < 4; ++i)
            colour.emplace_back(i < 3 ? toSrgb(look.baseColorFactor[i]) : float(look.baseColorFactor[i]));
        fields.set("_Color", colour);
        // A texture points to its picture by `source`, so there are two steps. The reference has
        // the folder but no ".png".
        if (look.baseColorTexture.index >= 0)
            fields.set("_MainTex", path_ + pictureName(at(model_.textures, look.baseColorTexture.index).source));
        // Skin, and what lies on it.
        for (const std::string_view skin : {"skin", "skin_shade", "yy_face", "yy_shade", "yy_rosy", "yy_crease"})
            if (material.name == skin) fields.set("_Skin", 1.f);
        // Extras that begin with an underscore become fields of the same name; others, such as
        // "shader", don't.
        for (const std::string& name : material.extras.IsObject() ? material.extras.Keys() : std::vector<std::string>())
            if (name.starts_with("_")) fields.set(name, number(material.extras.Get(name)));
        add(name_ + "/" + material.name + ".mat", "material",
            MsgPack::JsonTablePacker::Pack(Value::map({{"name", material.name}, {"fields", fields}})));
    }

    // Calls itself for lists, so [1, 0.5] becomes a list of two floats. Whole numbers become
    // floats, too.
    static Value number(const tinygltf::Value& told) { // or several
        if (!told.IsArray()) return float(told.GetNumberAsDouble());
        std::vector<Value> parts;
        for (size_t i = 0; i < told.ArrayLen(); ++i) parts.push_back(number(told.Get(int(i))));
        return parts;
    }

    // --- meshes

    void addMesh(int index, int skin) {
        const tinygltf::Mesh& mesh = at(model_.meshes, index);
        engine::MeshData data;
        std::vector<std::string> shapes;
        // glTF has no names for shapes itself; exporters put them into the extras. Shapes without
        // one are numbered in `addPart`.
        if (mesh.extras.IsObject() && mesh.extras.Has("targetNames")) {
            const tinygltf::Value& names = mesh.extras.Get("targetNames");
            for (size_t i = 0; i < names.ArrayLen(); ++i) shapes.push_back(names.Get(i).Get<std::string>());
        }
        for (const tinygltf::Primitive& part : mesh.primitives) {
            // −1 means that the file tells no mode, and glTF's default is triangles.
            if (part.mode != TINYGLTF_MODE_TRIANGLES && part.mode != -1) fail(mesh.name + " isn't made of triangles");
            addPart(data, part, mesh.name, shapes);
        }
        if (skin >= 0) {
            // One matrix of 16 numbers for each joint, in the skin's order. Weights and the
            // renderer's bones count joints in that order, too. A skin without these matrices is
            // refused by `at`.
            const std::vector<float> all = numbers(at(model_.skins, skin).inverseBindMatrices, 16);
            for (size_t i = 0; i < all.size(); i += 16) data.bindPoses.push_back(matrix(&all[i]));
        }
        // Asked once all parts and bind poses are in, as it looks at the whole mesh.
        if (const std::string problem = data.problem(); !problem.empty()) fail(mesh.name + ": " + problem);
        add(name_ + "/" + mesh.name + ".mesh", "mesh", engine::write(data));
    }

    // Adds a primitive to the mesh as a part of its own. All parts share one list of vertices, so
    // what belongs to a vertex has to stay in step: `first` is where this part begins, `count`
    // where it ends, and gaps are filled up to them.
    void addPart(engine::MeshData& to, const tinygltf::Primitive& part, const std::string& name,
                 const std::vector<std::string>& shapes) {
        // −1 means that the part lacks the channel. Positions can't be missing: −1 then fails in
        // `numbers`.
        const auto channel = [&](const char* wanted) {
            const auto found = part.attributes.find(wanted);
            return found == part.attributes.end() ? -1 : found->second;
        };
        const auto append = [](auto& all, const auto& more) { all.insert(all.end(), more.begin(), more.end()); };
        const size_t first = to.positions.size();
        const std::vector<Vector3> positions = vectors(channel("POSITION"));
        const size_t count = first + positions.size();
        append(to.positions, positions);
        if (const int at = channel("NORMAL"); at >= 0) append(to.normals, vectors(at));
        // Vertices without a normal get one that points up.
        to.normals.resize(count, Vector3::up());
        if (const int at = channel("TEXCOORD_0"); at >= 0) {
            const std::vector<float> all = numbers(at, 2);
            // Earlier parts may have had no texture coordinates; their vertices get zeros, so that
            // these start at `first`. glTF counts v from the top and we from the bottom: 0.25
            // becomes 0.75.
            to.uv.resize(first);
            for (size_t i = 0; i < all.size(); i += 2) to.uv.push_back({all[i], 1 - all[i + 1]});
        }
        // Fills up a part without coordinates after one that had them. If no part has had any, the
        // list stays empty.
        if (!to.uv.empty()) to.uv.resize(count);
        if (channel("JOINTS_1") >= 0) fail(name + " has more than four weights at a vertex");
        if (const int at = channel("JOINTS_0"); at >= 0) {
            const std::vector<float> joints = numbers(at, 4), weights = numbers(channel("WEIGHTS_0"), 4);
            // Vertices of earlier parts without joints get a default weight, so that these begin
            // at `first`.
            to.boneWeights.resize(first);
            for (size_t i = 0; i < std::min(joints.size(), weights.size()); i += 4) {
                engine::BoneWeight& weight = to.boneWeights.emplace_back();
                for (size_t k = 0; k < 4; ++k) {
                    weight.weights[k] = weights[i + k];
                    // A joint without weight has no influence, so its number is replaced by 0 and
                    // whatever the file has there is dropped.
                    weight.bones[k] = weights[i + k] > 0 ? int(joints[i + k]) : 0;
                }
            }
        }
        std::vector<int>& triangles = to.parts.emplace_back();
        if (part.indices >= 0) {
            // Indices count from the part's own first vertex: with 100 vertices before it, 2
            // becomes 102. They pass through floats, which hold whole numbers exactly up to
            // 16777216.
            for (float index : numbers(part.indices, 1)) triangles.push_back(int(first) + int(index));
        } else {
            for (size_t i = first; i < count; ++i) triangles.push_back(int(i));
        }
        // One or two left over make no triangle: of 7 indices 6 stay.
        triangles.resize(triangles.size() / 3 * 3);
        // Mirroring turns the order of corners around, so (0, 1, 2) becomes (0, 2, 1). Otherwise
        // triangles would face the wrong way.
        for (size_t i = 0; i < triangles.size(); i += 3) std::swap(triangles[i + 1], triangles[i + 2]);
        // Parts may have different numbers of shapes. Whatever a shape doesn't tell, before,
        // within or after this part, is filled with zero offsets: those vertices don't move.
        to.blendShapes.resize(std::max(to.blendShapes.size(), part.targets.size()));
        for (size_t i = 0; i < to.blendShapes.size(); ++i) {
            engine::BlendShape& shape = to.blendShapes[i];
            shape.name = i < shapes.size() ? shapes[i] : "shape" + std::to_string(i);
            shape.positions.resize(first);
            if (i < part.targets.size()) {
                const auto moved = part.targets[i].find("POSITION");
                if (moved != part.targets[i].end()) append(shape.positions, vectors(moved->second));
            }
            shape.positions.resize(count);
        }
    }

    // --- the template

    static Value component(const char* name, const Value::Map& fields) {
        return Value::map({{"name", name}, {"fields", fields}});
    }
    Value nodeTree(int index) const {
        const tinygltf::Node& node = at(model_.nodes, index);
        // Clips tell place, turn and scale separately, and a matrix would have to be taken apart
        // for that.
        if (!node.matrix.empty()) fail(node.name + " is placed by a matrix");
        Value::Map fields;
        // Only what the node tells is written. Place and turn are mirrored; scale isn't, as
        // mirroring twice cancels out. The turn is given as angles here, but as a quaternion's
        // four parts in clips.
        if (node.translation.size() == 3) fields.set("position", list(place(position(node)), 3));
        if (node.rotation.size() == 4) fields.set("rotation", list(turn(rotation(node)).euler(), 3));
        if (node.scale.size() == 3) fields.set("scale", list(node.scale, 3));
        // The root is called after the file, whatever its node is called. No path contains its
        // name, so none changes.
        Value::Map tree{{"name", index == root_ ? name_ : node.name}, {"fields", fields}};
        if (node.mesh >= 0) tree.set("components", components(node));
        std::vector<Value> children;
        for (int child : node.children) children.push_back(nodeTree(child));
        if (!children.empty()) tree.set("children", children);
        return tree;
    }
    std::vector<Value> components(const tinygltf::Node& node) const {
        const tinygltf::Mesh& mesh = at(model_.meshes, node.mesh);
        std::vector<Value> materials;
        // One entry for each primitive, in the order in which `addPart` makes the parts. One
        // without a material gets an empty entry, so the later ones keep their places.
        for (const tinygltf::Primitive& part : mesh.primitives)
            materials.push_back(
                part.material < 0 ? Value() : Value(path_ + name_ + "/" + at(model_.materials, part.material).name));
        // The name under which `addMesh` writes the mesh, without its ending.
        const std::string path = path_ + name_ + "/" + mesh.name;
        Value::Map renderer{{"materials", materials}};
        // A mesh with neither skin nor shapes needs no skinned renderer. The first primitive
        // speaks for all: glTF wants the same number of targets in each.
        if (node.skin < 0 && mesh.primitives[0].targets.empty())
            return {component("MeshFilter", {{"mesh", path}}), component("MeshRenderer", renderer)};
        renderer.set("mesh", path);
        if (node.skin >= 0) {
            std::vector<Value> bones;
            // Weights name a bone by its place in this list, so the skin's order has to stay. The
            // first joint serves as the root bone.
            for (int joint : at(model_.skins, node.skin).joints) bones.emplace_back(pathOf(joint));
            renderer.set("rootBone", bones[0]);
            renderer.set("bones", bones);
        }
        return {component("SkinnedMeshRenderer", renderer)};
    }
    // `findPaths` goes through the scene only, so a joint elsewhere in the file has no path.
    const std::string& pathOf(int node) const {
        const auto found = paths_.find(node);
        if (found == paths_.end()) fail("a joint lies outside of the scene");
        return found->second;
    }

    static Vector3 position(const tinygltf::Node& node) {
        const auto& v = node.translation;
        return v.size() == 3 ? Vector3(float(v[0]), float(v[1]), float(v[2])) : Vector3();
    }
    // Without a turn it is the one that changes nothing, with w = 1. Like `position`, this is
    // still in glTF's space; callers mirror it.
    static Vector4 rotation(const tinygltf::Node& node) {
        const auto& v = node.rotation;
        return v.size() == 4 ? Vector4{float(v[0]), float(v[1]), float(v[2]), float(v[3])} : Vector4{0, 0, 0, 1};
    }

    // --- clips

    struct Track {
        // Has one time for each entry of `keys`. An entry has 4 numbers for a turn, 3 for a place
        // or scale, and one for each shape where weights are told.
        std::vector<float> times;
        std::vector<std::vector<float>> keys; // by time
        // The value stays until the next key instead of moving towards it.
        bool steps = false;
    };

    // Without the keys that lie on the way between their neighbours.
    static std::vector<Curve> curves(const Track& track) {
        const size_t count = track.times.size(), parts = track.keys[0].size();
        // Whether the key `at` can go: it lies, within SameKey and in all its parts, on the line
        // from `a` to `b`, or equals `a` if the track steps. Times have to rise, as their
        // difference is divided by.
        const auto isBetween = [&](size_t a, size_t at, size_t b) {
            const float t = (track.times[at] - track.times[a]) / (track.times[b] - track.times[a]);
            for (size_t k = 0; k < parts; ++k) {
                const float expected =
                    track.steps ? track.keys[a][k] : engine::lerpUnclamped(track.keys[a][k], track.keys[b][k], t);
                if (std::abs(track.keys[at][k] - expected) > SameKey) return false;
            }
            return true;
        };
        std::vector<size_t> kept{0};
        // Stretches a line from the last kept key as far as all keys below it fit; when one
        // doesn't, the key before `next` is kept and a new line starts there. The values 0, 1, 2,
        // 2 at the times 0 to 3 keep the first and the third: up to the fourth the line would give
        // 0.67 where 1 is.
        for (size_t next = 2; next < count; ++next)
            for (size_t at = kept.back() + 1; at < next; ++at)
                if (!isBetween(kept.back(), at, next)) {
                    kept.push_back(next - 1);
                    break;
                }
        // The last key is needed only if it differs from the last kept one. The clip doesn't get
        // shorter without it, as `addClip` takes the length from the whole track.
        if (count > 1 && !isSame(track.keys[kept.back()], track.keys[count - 1])) kept.push_back(count - 1);
        std::vector<Curve> all;
        for (size_t k = 0; k < parts; ++k) {
            std::vector<Curve::Key> keys;
            for (size_t i : kept) keys.push_back({track.times[i], track.keys[i][k], 0, 0});
            for (size_t i = 0; i + 1 < keys.size(); ++i) {
                // Equal slopes at both ends make a straight line: from 0 to 10 in 2 seconds it is
                // 5. An infinite one marks a key that holds until the next.
                const float slope = (keys[i + 1].value - keys[i].value) / (keys[i + 1].time - keys[i].time);
                keys[i].outTangent = track.steps ? std::numeric_limits<float>::infinity() : slope;
                keys[i + 1].inTangent = slope;
            }
            // A single key is a constant, so its time doesn't matter and becomes 0.
            if (keys.size() == 1) keys[0].time = 0;
            all.emplace_back(std::move(keys));
        }
        return all;
    }
    // Compares number by number, as many as `a` has; `b` needs at least that many. A quaternion
    // and its negative count as different, though they are the same turn.
    static bool isSame(const std::vector<float>& a, const std::vector<float>& b) {
        return std::equal(a.begin(), a.end(), b.begin(), [](float x, float y) { return std::abs(x - y) <= SameKey; });
    }

    Track trackOf(const tinygltf::AnimationSampler& sampler, int parts) const {
        // Such a sampler has three values for each key, two of them tangents, which the reading
        // below doesn't expect.
        if (sampler.interpolation == "CUBICSPLINE") fail("a motion has curves: export it with a key for each frame");
        Track track{numbers(sampler.input, 1), {}, sampler.interpolation == "STEP"};
        const tinygltf::Accessor& output = at(model_.accessors, sampler.output);
        // Weights of shapes come as single numbers, all shapes of a key in a row: 10 keys of 4
        // shapes are 40 numbers, cut into keys of 4 below.
        const std::vector<float> values = numbers(sampler.output, output.type == TINYGLTF_TYPE_SCALAR ? 1 : parts);
        if (track.times.empty() || values.size() != track.times.size() * size_t(parts)) fail("a motion is cut off");
        for (size_t i = 0; i < values.size(); i += size_t(parts))
            track.keys.emplace_back(values.begin() + ptrdiff_t(i), values.begin() + ptrdiff_t(i) + parts);
        return track;
    }

    void addClip(const tinygltf::Animation& animation) {
        engine::ClipData clip{.name = animation.name, .loop = isLoop(animation.name)};
        // Channels may come in any order, so turns, places and scales wait here by node and kind
        // until the nodes are gone through below. Weights go into the clip at once.
        std::map<std::pair<int, std::string>, Track> told;
        bool hasFace = false;
        for (const tinygltf::AnimationChannel& channel : animation.channels) {
            const tinygltf::Node& node = at(model_.nodes, channel.target_node);
            const std::string& what = channel.target_path;
            int parts = what == "rotation" ? 4 : 3;
            // A key of weights has a number for each shape, and the mesh's first primitive tells
            // how many there are.
            if (what == "weights") parts = int(at(at(model_.meshes, node.mesh).primitives, 0).targets.size());
            Track track = trackOf(at(animation.samplers, channel.sampler), parts);
            // The clip lasts until the latest key of any channel, even of one that is left out
            // later.
            clip.length = std::max(clip.length, track.times.back());
            for (std::vector<float>& key : track.keys)
                if (what == "translation") {
                    // The same mirroring as in `place` and, below, in `turn`. It has to come
                    // before `addTrack`, which compares keys with a rest that is mirrored already.
                    key[0] = -key[0];
                } else if (what == "rotation") {
                    key[1] = -key[1], key[2] = -key[2];
                }
            // q and −q are the same turn, but curves move the four parts singly and would go the
            // long way between them. Going forward matters: each key is compared with the one
            // before it, which may have been flipped itself.
            if (what == "rotation") // the short way
                for (size_t i = 1; i < track.keys.size(); ++i) {
                    std::vector<float>&a = track.keys[i - 1], &b = track.keys[i];
                    if (a[0] * b[0] + a[1] * b[1] + a[2] * b[2] + a[3] * b[3] < 0)
                        for (float& part : b) part = -part;
                }
            if (what == "weights")
                hasFace |= addShapes(clip, node, pathOf(channel.target_node), track);
            else
                told.emplace(std::pair(channel.target_node, what), std::move(track));
        }
        // Channels of nodes outside the scene, and of the root, are never asked for here and so
        // are dropped. Turns are always written for nodes without a mesh, places for the hip; the
        // rest is written only where it leaves its rest.
        for (const auto& [node, path] : paths_) {
            if (node == root_) continue;
            const tinygltf::Node& from = model_.nodes[size_t(node)];
            const Vector3 at = place(position(from));
            const Quaternion turned = turn(rotation(from));
            // What a clip leaves out stays as the last one left it, so joints are always told.
            addTrack(clip, told, {node, "rotation"}, path, "rotation", {turned.x, turned.y, turned.z, turned.w},
                     from.mesh < 0);
            addTrack(clip, told, {node, "translation"}, path, "position", {at.x, at.y, at.z},
                     path.ends_with("Body_1_hip"));
            const auto& s = from.scale;
            addTrack(clip, told, {node, "scale"}, path, "scale",
                     s.size() == 3 ? std::vector{float(s[0]), float(s[1]), float(s[2])} : std::vector{1.f, 1.f, 1.f},
                     false);
        }
        // The added underscore lets a name that ends in "_hom" match, too: "anim_idle_hom" as well
        // as "anim_idle_hom_a", but not "anim_homing".
        const bool isAtHome = (clip.name + "_").find("_hom_") != std::string::npos; // of all girls, or of one
        // Only for clips that don't move shapes themselves.
        if (isAtHome && !hasFace) restShapes(clip);
        if (const std::string problem = clip.problem(); !problem.empty()) fail(clip.name + ": " + problem);
        add(clip.name + ".anim", "clip", MsgPack::JsonTablePacker::Pack(engine::write(clip)));
    }
    static void addTrack(engine::ClipData& clip, const std::map<std::pair<int, std::string>, Track>& told,
                         const std::pair<int, std::string>& which, const std::string& path, const char* field,
                         const std::vector<float>& rest, bool always) {
        // A node without a channel gets one key at its rest, so an `always` track can be written
        // for it, too.
        const auto found = told.find(which);
        const Track still{{0}, {rest}};
        const Track& track = found == told.end() ? still : found->second;
        // A track that stays at the node's own rest in all its keys says nothing new and is left
        // out, unless the caller insists.
        const bool moves = std::any_of(track.keys.begin(), track.keys.end(),
                                       [&](const std::vector<float>& key) { return !isSame(key, rest); });
        if (moves || always) clip.tracks.push_back({.path = path, .field = field, .parts = curves(track)});
    }

    // A face that moves tells all its shapes.
    bool addShapes(engine::ClipData& clip, const tinygltf::Node& node, const std::string& path, const Track& track) {
        const tinygltf::Mesh& mesh = at(model_.meshes, node.mesh);
        // The clip finds a shape by its name, so the names are needed here, while `addMesh` can do
        // without them.
        if (!mesh.extras.IsObject() || !mesh.extras.Has("targetNames")) fail(mesh.name + " doesn't name its shapes");
        const tinygltf::Value& names = mesh.extras.Get("targetNames");
        for (size_t i = 0; i < std::min(names.ArrayLen(), track.keys[0].size()); ++i) {
            Track one{track.times, {}, track.steps};
            // Each shape becomes a track with one number for each key. glTF counts weights from 0
            // to 1 and the clip from 0 to 100, so 0.5 becomes 50.
            for (const std::vector<float>& key : track.keys) one.keys.push_back({key[i] * 100});
            clip.tracks.push_back({.path = path,
                                   .component = "SkinnedMeshRenderer",
                                   .field = "blendShape." + names.Get(i).Get<std::string>(),
                                   .parts = curves(one)});
        }
        // A failure throws, so coming back means that the clip has a face.
        return true;
    }

    fs::path file_;
    std::string path_, name_; // of the folder within the bundle, with a slash; of the model
    tinygltf::Model model_;
    int root_ = 0;
    // By index, "" for the root. Filled once by the constructor; meshes, bones and tracks all take
    // their nodes from it.
    std::map<int, std::string> paths_; // of the nodes, from below the root
    std::vector<Asset> assets_;
};

const FileKind models{".glb", [](const fs::path& file, const fs::path& folder) {
                          // Whoever names a model without its bundle would get any of two.
                          static std::map<std::string, fs::path> known;
                          // Kept for the whole run and across folders, in lower case, so
                          // "Girl.glb" and "girl.glb" collide. Packing the same file again is
                          // allowed, as its path is the one known.
                          const auto [first, isNew] = known.emplace(base::toLower(file.stem().string()), file);
                          if (!isNew && first->second != file)
                              throw ContentError(file, first->second.string() + " has the same name");
                          return told(file, [&] { return ModelReader(file, folder).read(); });
                      }};

}

}

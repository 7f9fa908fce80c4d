/*
 * Links objects and map cells in both directions: a node knows the objects that cover it, and
 * nodeLinks holds the nodes of an object together with its picture, the ground area that its
 * sprite hides. ObjectPut releases the old cells, claims the footprint and then the cells hidden
 * behind it, and reports the additions last. Release undoes this from the stored list, so cells
 * have to be taken through Claim, which records them.
 */
#include "engine/math/Rounding.h"
#include "world/map/Map.h"

/// The part of Map that tracks which cells an object covers, with its footprint and with its sprite.
namespace Tolvar::SDK {

constinit StaticEvent<bool(IMapObject&)> Map::CanAddObject;
constinit StaticEvent<IMapObject&> Map::OnObjectAdd, Map::OnObjectRemove;
constinit StaticEvent<Node&, IMapObject&> Map::OnNodeAdd, Map::OnNodeRemove;

void Map::ObjectPut(IMapObject& object, int baseDepth) {
    // Reuse the object's list to avoid allocations, because this runs repeatedly during a drag.
    Links::node_type old = Release(object);
    if (object.IsDynamic() || !CanAddObject.AllOr(true, object)) return;
    if (!old.empty()) {
        old.mapped().nodes.clear();
        nodeLinks.insert(std::move(old));
    }
    // The hit tests below refer to this entry. Its address survives extract and insert, and
    // Release takes the object off its nodes before the entry can be destroyed.
    Claims& claims = nodeLinks[&object];
    claims.object = &object;

    const Vec3 position = object.GetObject().Position();
    const Vec3 objectSize = object.GetSize(true);
    // A raised object appears farther back on the ground.
    const Vec3 ground{position.x + flatHeightOffset.x * position.y, 0, position.z + flatHeightOffset.z * position.y};
    claims.picture = PictureOf(ground, objectSize);

    // Use slightly less than half, to exclude cells that the object only touches.
    const Vec3 half{objectSize.x * 0.495f, 0, objectSize.z * 0.495f};
    // A width of 2 at x = 5 spans 4.01 to 5.99, so a cell that begins at 6 isn't claimed.
    const Cell low = World2Map(ground - half), high = World2Map(ground + half);
    // A fraction counts as a whole step: a height of 0.2 adds 1, and 1.5 adds 2.
    const int priority = baseDepth + ToInt(std::ceil(position.y));

    // Capturing a single pointer keeps std::function from allocating.
    std::function<bool(Vec3)> isHit = [&claims](Vec3) { return !claims.object->UnclickableByNode(); };
    const bool isFlat = object.UnclickableByNode();
    if (preciseRootCollisions && !isFlat) {
        isHit = [&claims](Vec3 point) { return Map::instance->Meets(claims.picture, point); };
    }
    for (int x = high.x; x >= low.x; --x) {
        for (int y = high.y; y >= low.y; --y) Claim(claims, {x, y}, priority, isHit);
    }
    if (!isFlat) {
        // The remainder can be negative, but hypot squares it: a length of 1.5 gives -0.5 and
        // counts as 0.5, while a whole length gives 0.
        const auto part = [](float length) { return std::fmod(1 - length, 1.0f); };
        const float missing = std::hypot(part(objectSize.x), part(objectSize.z)) / 2;
        const float steps = (objectSize.y - missing * cameraXKoef) / heightPerCell;
        // With whole lengths, a height of 3 and a heightPerCell of 2, steps is 1.5 and two rows
        // are claimed. If heightPerCell is 0, the result isn't finite and no row is claimed.
        ClaimBehind(claims, low, high, std::isfinite(steps) ? ToInt(std::ceil(steps)) : 0, priority);
    }
    TellClaims(object);
}

void Map::ClaimBehind(Claims& claims, Cell low, Cell high, int steps, int priority) {
    const auto sign = [](float k) { return (k > 0) - (k < 0); };
    const Cell away{sign(awayVector.x), sign(awayVector.z)};
    const Cell edge{away.x > 0 ? high.x : low.x, away.y > 0 ? high.y : low.y};
    const Cell front{away.x > 0 ? low.x : high.x, away.y > 0 ? low.y : high.y};
    // The sprite may hide just part of a cell behind the footprint, so the point is tested here
    // even when preciseRootCollisions is off.
    const std::function<bool(Vec3)> isHit = [&claims](Vec3 point) {
        return Map::instance->Meets(claims.picture, point);
    };
    // Step i moves the far row and the far column i cells away. With away {1, 1} and a footprint
    // from {4, 4} to {5, 5}, step 1 claims {6, 6}, {5, 6} and {6, 5}, and the last two claims add
    // {6, 4} and {4, 6}.
    for (int i = 1; i <= steps; ++i) {
        const int x = away.x * i, y = away.y * i;
        for (int row = high.x; row >= low.x; --row) Claim(claims, {row + x, edge.y + y}, priority + i, isHit);
        for (int column = high.y; column >= low.y; --column) {
            Claim(claims, {edge.x + x, column + y}, priority + i, isHit);
        }
        if (away.x == 0 || away.y == 0) continue;
        // In a diagonal view, the sprite also covers half of the cells on either side.
        Claim(claims, {edge.x + x, front.y + y - away.y}, priority + i, isHit);
        Claim(claims, {front.x + x - away.x, edge.y + y}, priority + i, isHit);
    }
}

Map::Picture Map::PictureOf(Vec3 ground, Vec3 objectSize) const {
    const Vec3 half{objectSize.x * 0.495f, 0, objectSize.z * 0.495f};
    // The height stretches the area on the far side alone. With a height of 2, cameraXKoef 1 and
    // awayVector {0.7, 0, 0.7}, highest grows by 1.4 on both axes and lowest stays.
    const Vec3 top = cameraXKoef != 0 ? awayVector * (objectSize.y / cameraXKoef) : Vec3();
    return {ground,
            {-half.x + std::min(top.x, 0.0f), 0, -half.z + std::min(top.z, 0.0f)},
            {half.x + std::max(top.x, 0.0f), 0, half.z + std::max(top.z, 0.0f)},
            std::abs(half.x * rightVector.x) + std::abs(half.z * rightVector.z)};
}

// The box alone would include corners to the left and right of the sprite in a diagonal view; the
// limit along rightVector cuts them off.
bool Map::Meets(const Picture& picture, Vec3 point) const {
    const Vec3 d = point - picture.ground;
    return d.x >= picture.lowest.x && d.x <= picture.highest.x && d.z >= picture.lowest.z && d.z <= picture.highest.z &&
           std::abs(Dot(d, rightVector)) <= picture.halfWidth;
}

void Map::Claim(Claims& claims, Cell cell, int priority, const std::function<bool(Vec3)>& collisionCheck) {
    Node* const node = At(cell);
    // An object that sticks out over the edge of the map keeps just the cells that exist.
    if (node == nullptr) return;
    node->Add(*claims.object, priority, collisionCheck);
    claims.nodes.push_back(node);
}

// A listener may disable the object and so release its cells; look them up again in each iteration.
void Map::TellClaims(IMapObject& object) {
    const Ref<IMapObject> key = &object;
    for (size_t i = 0;; ++i) {
        const auto claims = nodeLinks.find(key);
        // Once the claims are gone, OnObjectAdd isn't raised either.
        if (claims == nodeLinks.end()) return;
        if (i >= claims->second.nodes.size()) break;
        OnNodeAdd.Raise(*claims->second.nodes[i], object);
    }
    OnObjectAdd.Raise(object);
}

void Map::ObjectAdd(IMapObject& object, Node& node, int depth, std::function<bool(Vec3)> collisionCheck) {
    if (!CanAddObject.AllOr(true, object)) return;
    // Unlike ObjectPut, this adds to the cells the object already holds and leaves its picture as
    // it is.
    Claims& claims = nodeLinks[&object];
    claims.object = &object;
    Claim(claims, node.Position, depth, collisionCheck);
    OnNodeAdd.Raise(node, object);
    OnObjectAdd.Raise(object);
}

void Map::ObjectRemove(IMapObject& object) { Release(object); }

Map::Links::node_type Map::Release(IMapObject& object) {
    // Take the entry out before raising events, so that listeners no longer find the object in
    // nodeLinks.
    Links::node_type claims = nodeLinks.extract(&object);
    if (!claims.empty()) {
        for (Node* node : claims.mapped().nodes) {
            if (node->Remove(object)) OnNodeRemove.Raise(*node, object);
        }
    }
    // Raised even if the object held no cells, so a listener also hears it before the first put.
    OnObjectRemove.Raise(object);
    return claims;
}

IMapObject* Map::GetObject(Vec3 position, int depth) {
    const Node* node = At(position);
    return node != nullptr ? node->GetObject(position, depth) : nullptr;
}

std::vector<IMapObject*> Map::GetObjects(Vec3 position, int depth) {
    const Node* node = At(position);
    return node != nullptr ? node->GetObjects(position, depth) : std::vector<IMapObject*>();
}

}  // namespace Tolvar::SDK

/*
 * Chooses what a cell shows by comparing its neighbours with a list of rules. GetTileData takes
 * the first rule that RuleMatches accepts, along with the matrix for the form that fitted, and
 * StartUp later reads the cell's matrix from the tile map to place the spawned object alike.
 * Subclasses change the matching through the virtual methods. RuleOverrideTile forwards to a
 * private copy of another rule tile, so Override has to run before it shows anything.
 */
#include "engine/tiles/RuleTile.h"

#include <algorithm>

#include "engine/chance/Noise.h"
#include "engine/math/Rounding.h"
#include "engine/tiles/Tilemap.h"
#include "engine/types/Copier.h"

namespace Engine {

namespace {

// The result depends on x, y and the settings alone, so a cell keeps its look when it is computed
// again. Cells on different layers at the same x and y get the same noise.
float PerlinAtCell(Cell3 position, float scale, float offset) {
    return Noise((static_cast<float>(position.x) + offset) * scale, (static_cast<float>(position.y) + offset) * scale);
}

// The first pair with a matching original wins, and its replacement is not looked up again: with A
// to B and B to C, A becomes B. A value without a pair stays.
template<class T>
void ReplaceByPairs(Ref<T>& value, const std::vector<std::pair<Ref<T>, Ref<T>>>& pairs) {
    const auto found = std::ranges::find(pairs, value, &std::pair<Ref<T>, Ref<T>>::first);
    if (found != pairs.end()) value = found->second;
}

}  // namespace

size_t IndexFromNoise(float noise, size_t count) {
    const int index = ToInt(std::floor(noise * static_cast<float>(count)));
    // A noise of 0.6 with 4 entries gives 2. A noise of exactly 1 would give 4, one past the end,
    // and is clamped to 3.
    return static_cast<size_t>(std::clamp(index, 0, static_cast<int>(count) - 1));
}

void TilingRule::Describe(TypeBuilder<TilingRule>& type) {
    type.Field("neighbors", &TilingRule::neighbors)
        .Field("offsets", &TilingRule::offsets)
        .Field("ruleTransform", &TilingRule::ruleTransform)
        .Field("output", &TilingRule::output)
        .Field("sprites", &TilingRule::sprites)
        .Field("gameObject", &TilingRule::gameObject)
        .Field("collider", &TilingRule::collider)
        .Field("perlinScale", &TilingRule::perlinScale)
        .Field("randomTransform", &TilingRule::randomTransform)
        .Field("animationSpeed", &TilingRule::animationSpeed);
}

// RuleTile ------------------------------------------------------------------------------------------------------------

void RuleTile::Describe(TypeBuilder<RuleTile>& type) {
    type.Name("RuleTile")
        .Base<TileBase>()
        .Field("defaultSprite", &RuleTile::defaultSprite)
        .Field("defaultGameObject", &RuleTile::defaultGameObject)
        .Field("defaultCollider", &RuleTile::defaultCollider)
        .Field("rules", &RuleTile::rules);
}

// The order of the rules matters, because later ones are not tried after a fit. `frames` and
// `animationSpeed` are written just for animated rules and otherwise stay as the caller passed
// them.
void RuleTile::GetTileData(Cell3 position, const Tilemap& tilemap, TileData& data) const {
    data.sprite = defaultSprite;
    data.gameObject = defaultGameObject;
    data.collider = defaultCollider;
    data.flags = TileFlags::LockTransform;
    data.transform = {};
    for (const TilingRule& rule : rules) {
        // RuleMatches writes the transform only when it succeeds, so rules that fail leave the
        // identity in place.
        if (!RuleMatches(rule, position, tilemap, data.transform)) continue;
        data.gameObject = rule.gameObject;
        data.collider = rule.collider;
        // A fitting rule without sprites shows nothing; it does not fall back to the default
        // sprite.
        data.sprite = rule.sprites.empty() ? nullptr : rule.sprites[0];
        if (rule.output == TilingRule::Output::Random && !rule.sprites.empty()) {
            data.sprite = rule.sprites[IndexFromNoise(GetSpriteNoise(rule, position, tilemap), rule.sprites.size())];
            data.transform = ApplyRandomTransform(rule.randomTransform, data.transform, rule.perlinScale, position);
        } else if (rule.output == TilingRule::Output::Animation) {
            data.frames = rule.sprites;
            data.animationSpeed = rule.animationSpeed;
        }
        return;
    }
}

// Splits the cell's matrix into a turn and a mirrored x axis. A matrix that flips y has a negative
// cross product and an up vector pointing down, which gives a mirrored x and a half turn, the same
// picture. The turn and the mirror are added to the object's own rotation and scale, so a second
// call on the same object would apply them twice.
bool RuleTile::StartUp(Cell3 position, Tilemap& tilemap, SceneObject* object) const {
    if (object == nullptr) return true;
    const Matrix4& transform = tilemap.GetTransform(position);
    const Vec3 across = transform.Direction(Right), up = transform.Direction(Up);
    const float mirror = Cross(across, up).z < 0 ? -1 : 1;
    // The sprite is turned about its own normal, which the tile map's orientation has moved.
    const Quaternion plane = tilemap.Orientation();
    const Quaternion turn = Quaternion::AxisAngle(plane * Forward, std::atan2(-up.x, up.y) * RadiansToDegrees);
    object->SetLocalPosition(tilemap.AnchorOf(position) + plane * transform.Point({}));
    object->SetLocalRotation(turn * object->LocalRotation());
    object->SetLocalScale(object->LocalScale() * Vec3{mirror, 1, 1});
    return true;
}

// Turning or mirroring an offset keeps the larger of |x| and |y|, so the result holds for all
// forms of a rule. An offset of (-2, 1, 0) gives 2. Layers are not counted.
int RuleTile::Reach() const {
    int reach = 0;
    for (const TilingRule& rule : rules) {
        for (const Cell3 offset : rule.offsets) reach = std::max({reach, std::abs(offset.x), std::abs(offset.y)});
    }
    return reach;
}

// The map holds the override tile, but the rules run on its instance copy, where `this` is the
// copy. Without unwrapping, an override tile would not recognize its own kind next to it. The
// original tile and its override count as different tiles.
const TileBase* RuleTile::Unwrap(const TileBase* tile) {
    const auto* overrideTile = dynamic_cast<const RuleOverrideTile*>(tile);
    return overrideTile != nullptr ? overrideTile->InstanceTile() : tile;
}

bool RuleTile::RuleMatch(int neighbor, const TileBase* other) const {
    // An empty cell arrives as null, so it fails `This` and passes `NotThis`. Codes unknown here
    // pass.
    if (neighbor == TilingRule::This) return Unwrap(other) == this;
    if (neighbor == TilingRule::NotThis) return Unwrap(other) != this;
    return true;
}

bool RuleTile::CellMatches(int neighbor, Cell3 target, const Tilemap& tilemap) const {
    return RuleMatch(neighbor, tilemap.GetTile(target));
}

// Tries the pattern as it is first, then its other forms, and stops at the first fit. A symmetric
// pattern is therefore drawn unturned.
bool RuleTile::RuleMatches(const TilingRule& rule, Cell3 position, const Tilemap& tilemap, Matrix4& transform) const {
    using enum TilingRule::Transform;
    const auto fits = [&](auto&& move) {
        // Surplus entries in the longer list are ignored, and a rule without neighbours fits
        // everywhere.
        for (size_t i = 0; i < std::min(rule.neighbors.size(), rule.offsets.size()); ++i) {
            const int neighbor = rule.neighbors[i];
            if (neighbor != 0 && !CellMatches(neighbor, position + move(rule.offsets[i]), tilemap)) return false;
        }
        return true;
    };
    if (fits(std::identity())) {
        transform = {};
        return true;
    }
    if (rule.ruleTransform == Fixed) return false;
    if (rule.ruleTransform == Rotated) {
        for (const int angle : {90, 180, 270}) {
            if (!fits([&](Cell3 offset) { return GetRotatedOffset(offset, angle); })) continue;
            transform = GetRotationMatrix(angle);
            return true;
        }
        return false;
    }
    // MirrorXY flips both axes together; a pattern that fits with just one axis flipped is not
    // accepted.
    const bool mirrorX = rule.ruleTransform != MirrorY, mirrorY = rule.ruleTransform != MirrorX;
    if (!fits([&](Cell3 offset) { return GetMirroredOffset(offset, mirrorX, mirrorY); })) return false;
    transform = TileScale(mirrorX ? -1 : 1, mirrorY ? -1 : 1);
    return true;
}

// Pattern angles run clockwise, hence the minus sign.
Matrix4 RuleTile::GetRotationMatrix(int angle) const { return TileRotation(static_cast<float>(-angle)); }

// A turned offset loses its layer. Existing rules may rely on that.
Cell3 RuleTile::GetRotatedOffset(Cell3 offset, int angle) {
    // For 90 degrees, the offset above, (0, 1), becomes the one to the right, (1, 0).
    switch (angle) {
        case 90:
            return {offset.y, -offset.x, 0};
        case 180:
            return {-offset.x, -offset.y, 0};
        case 270:
            return {-offset.y, offset.x, 0};
        default:
            return offset;
    }
}

Cell3 RuleTile::GetMirroredOffset(Cell3 offset, bool mirrorX, bool mirrorY) const {
    return {mirrorX ? -offset.x : offset.x, mirrorY ? -offset.y : offset.y, offset.z};
}

float RuleTile::GetSpriteNoise(const TilingRule& rule, Cell3 position, const Tilemap&) const {
    // This offset differs from the one in ApplyRandomTransform, so the sprite and its random
    // transform are read from separate places in the noise.
    return PerlinAtCell(position, rule.perlinScale, 100000);
}

Matrix4 RuleTile::ApplyRandomTransform(TilingRule::Transform kind, const Matrix4& transform, float perlinScale,
                                       Cell3 position) {
    const float noise = PerlinAtCell(position, perlinScale, 200000), side = noise < 0.5f ? 1 : -1;
    switch (kind) {
        case TilingRule::Transform::MirrorXY:
            // Each quarter of the noise range gives another combination: 0.1 gives (1, 1), 0.4
            // gives (-1, 1), 0.6 gives (-1, -1) and 0.9 gives (1, -1).
            return transform * TileScale(std::abs(noise - 0.5f) > 0.25f ? 1 : -1, side);
        case TilingRule::Transform::MirrorX:
            return transform * TileScale(side, 1);
        case TilingRule::Transform::MirrorY:
            return transform * TileScale(1, side);
        case TilingRule::Transform::Rotated:
            // The rule's own transform is dropped here. A noise of 0.6 gives index 2, a half turn.
            return TileRotation(-90 * static_cast<float>(IndexFromNoise(noise, 4)));
        default:
            return transform;
    }
}

// IsometricRuleTile ---------------------------------------------------------------------------------------------------

void IsometricRuleTile::Describe(TypeBuilder<IsometricRuleTile>& type) {
    type.Name("IsometricRuleTile").Base<RuleTile>();
}

// Mirroring x turns (1, 0) into (0, 1), and mirroring y turns it into (0, -1). Both together give
// (-1, 0), the same as negating both axes.
Cell3 IsometricRuleTile::GetMirroredOffset(Cell3 offset, bool mirrorX, bool mirrorY) const {
    if (mirrorX) offset = {offset.y, offset.x, offset.z};
    if (mirrorY) offset = {-offset.y, -offset.x, offset.z};
    return offset;
}

// RuleOverrideTile ----------------------------------------------------------------------------------------------------

void RuleOverrideTile::Describe(TypeBuilder<RuleOverrideTile>& type) {
    type.Name("RuleOverrideTile")
        .Base<TileBase>()
        .Field("tile", &RuleOverrideTile::tile)
        .Field("sprites", &RuleOverrideTile::sprites)
        .Field("gameObjects", &RuleOverrideTile::gameObjects);
}

// Has to be called again after `tile`, its rules or the pairs change, since the copy does not
// follow them by itself. Without a `tile`, an existing copy stays as it is.
void RuleOverrideTile::Override() {
    if (!tile) return;
    // The copy is reused, so pointers from InstanceTile remain valid across calls.
    if (!instanceTile) instanceTile = CopyOf(*tile);
    RuleTile& copy = *instanceTile;
    // Starting again from the originals lets the pairs find them; values replaced by an earlier
    // call would no longer match.
    copy.defaultSprite = tile->defaultSprite;
    copy.defaultGameObject = tile->defaultGameObject;
    copy.defaultCollider = tile->defaultCollider;
    copy.rules = tile->rules;
    ReplaceByPairs(copy.defaultSprite, sprites);
    ReplaceByPairs(copy.defaultGameObject, gameObjects);
    for (TilingRule& rule : copy.rules) {
        for (Ref<Sprite>& sprite : rule.sprites) ReplaceByPairs(sprite, sprites);
        ReplaceByPairs(rule.gameObject, gameObjects);
    }
}

void RuleOverrideTile::GetTileData(Cell3 position, const Tilemap& tilemap, TileData& data) const {
    // Before the override is applied, `data` stays as the caller passed it.
    if (instanceTile) instanceTile->GetTileData(position, tilemap, data);
}

bool RuleOverrideTile::StartUp(Cell3 position, Tilemap& tilemap, SceneObject* object) const {
    return !instanceTile || instanceTile->StartUp(position, tilemap, object);
}

}  // namespace Engine

/*
 * Picks a look for each border piece and applies it to the piece's scene object. The work is split
 * in two: `Choose` settles the look and the length, and `Arranged` applies sprite, rotation and
 * scale once the piece has been placed. `AreaBorder` and `AreaBorderBillboard` carry the look from
 * one call to the other in `chosen`, so `Arranged` must follow a `Choose` that returned a length
 * above 0. Both the variant-based and the simpler pieces end in the same two helpers, one for
 * fences and one for standing pieces.
 */
#include "land/areas/AreaBorders.h"

#include <algorithm>

#include "engine/assets/AssetNames.h"
#include "engine/chance/Random.h"
#include "engine/types/Fields.h"
#include "engine/types/TypeBuilder.h"
#include "engine/values/ValueMap.h"
#include "presentation/behaviours/Billboard.h"

namespace Tolvar::SDK {

namespace {

bool IsEastOrWest(AreaBorderBase::Side side) {
    return side == AreaBorderBase::Side::East || side == AreaBorderBase::Side::West;
}

std::string SpriteLabel(const Ref<Sprite>& sprite) { return sprite ? sprite->Name() : "null"; }

// Sets the local rotation outright, so one that the template had is lost. An unturned piece serves
// the north and south sides, and a turn of -90 degrees about the vertical axis lines it up with
// the east and west sides.
void SetUpFencePiece(const AreaBorderBase& piece, const Ref<Sprite>& sprite, AreaBorderBase::Side side) {
    piece.Renderer->SetSprite(sprite);
    piece.GetObject().SetLocalRotation(Quaternion::Euler({0, IsEastOrWest(side) ? -90.0f : 0.0f, 0}));
}

// Works relative to the object's present state, so it must run once per piece and after placement.
// The scale multiplies the template's own: 2 with a `Scale` of 1.5 gives 3. The offset moves the
// piece by up to `PositionRandomOffset` either way on x and z and leaves its height alone.
void SetUpStandingPiece(const AreaBorderBase& piece, const AreaBorderBillboard::Variant& look,
                        AreaBorderBase::Side side) {
    Random& random = Random::Shared();
    SceneObject& object = piece.GetObject();
    const float reach = look.PositionRandomOffset;
    object.SetLocalScale(object.LocalScale() * look.Scale);
    object.SetPosition(object.Position() + Vec3{random.Between(-reach, reach), 0, random.Between(-reach, reach)});
    Billboard::ApplyBillboardRotation(object);
    piece.Renderer->SetSprite(look.Sprite);
    // Without the random choice, pieces on the north and south sides are mirrored and those on the
    // east and west sides aren't.
    piece.Renderer->SetMirrored(look.RandomizeSide ? random.Unit() >= 0.5f : !IsEastOrWest(side));
}

}  // namespace

void AreaBorderBase::Describe(TypeBuilder<AreaBorderBase>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaBorderBase")
        .Base<Component>()
        .Field("Renderer", &AreaBorderBase::Renderer)
        .Field("ArrangeType", &AreaBorderBase::ArrangeType);
}

// Sprite sources ------------------------------------------------------------------------------------------------------

void AreaBorderBase::IDirectionalSprite::Describe(TypeBuilder<IDirectionalSprite>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaBorderBase+IDirectionalSprite");
}

void SpriteSingle::Describe(TypeBuilder<SpriteSingle>& type) {
    type.Name("Tolvar.SDK.World.Areas.SpriteSingle").Base<IDirectionalSprite>().Field("Sprite", &SpriteSingle::sprite);
}

std::string SpriteSingle::Label() const { return SpriteLabel(sprite); }

void SpriteTwoDirectional::Describe(TypeBuilder<SpriteTwoDirectional>& type) {
    type.Name("Tolvar.SDK.World.Areas.SpriteTwoDirectional")
        .Base<IDirectionalSprite>()
        .Field("SpriteX", &SpriteTwoDirectional::spriteX)
        .Field("SpriteZ", &SpriteTwoDirectional::spriteZ);
}

Ref<Sprite> SpriteTwoDirectional::GetSprite(AreaBorderBase::Side side) const {
    return IsEastOrWest(side) ? spriteX : spriteZ;
}

std::string SpriteTwoDirectional::Label() const {
    return "2 Dir: " + SpriteLabel(spriteX) + " & " + SpriteLabel(spriteZ);
}

void SpriteFourDirectional::Describe(TypeBuilder<SpriteFourDirectional>& type) {
    type.Name("Tolvar.SDK.World.Areas.SpriteFourDirectional")
        .Base<IDirectionalSprite>()
        .Field("Sprites", &SpriteFourDirectional::sprites);
}

// The names follow the order of `Side`, because `GetSprite` uses the side's value as the index
// into `sprites`. Index 1 gives "East", and an index past the end, such as 4, gives its number.
std::string SpriteFourDirectional::GetLabel(size_t index) {
    constexpr std::array Names{"North", "East", "South", "West"};
    return index < Names.size() ? Names[index] : std::to_string(index);
}

void SpriteRandom::Describe(TypeBuilder<SpriteRandom>& type) {
    type.Name("Tolvar.SDK.World.Areas.SpriteRandom")
        .Base<IDirectionalSprite>()
        .Field("Sprites", &SpriteRandom::sprites);
}

// Draws anew on each call, so two calls for one piece may differ. A null entry can be drawn like
// the others and leaves the piece without a sprite.
Ref<Sprite> SpriteRandom::GetSprite(AreaBorderBase::Side) const {
    return sprites.empty() ? nullptr : Random::Shared().Pick(sprites);
}

void SpriteRandomDirectional::Describe(TypeBuilder<SpriteRandomDirectional>& type) {
    type.Name("Tolvar.SDK.World.Areas.SpriteRandomDirectional")
        .Base<IDirectionalSprite>()
        .Field("Sprites", &SpriteRandomDirectional::sprites);
}

// Draws a source first and then lets it decide by side, so the sprites of one source stay matched
// to their directions.
Ref<Sprite> SpriteRandomDirectional::GetSprite(AreaBorderBase::Side side) const {
    return sprites.empty() ? nullptr : Random::Shared().Pick(sprites)->GetSprite(side);
}

// Steps ---------------------------------------------------------------------------------------------------------------

void AreaBorder::IOnGenerate::Describe(TypeBuilder<IOnGenerate>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaBorder+IOnGenerate");
}

void AreaBorder::DestroyComponent::Describe(TypeBuilder<DestroyComponent>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaBorder+DestroyComponent")
        .Base<IOnGenerate>()
        .Field("component", &DestroyComponent::component);
}

void AreaBorder::DestroyComponent::Apply() const {
    if (component) component->Destroy();
}

void AreaBorder::SetValue::Describe(TypeBuilder<SetValue>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaBorder+SetValue")
        .Base<IOnGenerate>()
        .Field("component", &SetValue::component)
        .Field("fieldName", &SetValue::fieldName)
        .Field("value", &SetValue::value);
}

// Wraps the value in a map with a single entry, so that `ReadFields` can set one field by its
// name. A step without a component does nothing.
void AreaBorder::SetValue::Apply() const {
    AssetNames context;
    if (component) ReadFields(*component, ValueMap{{std::string_view(fieldName), value}}, context);
}

// Variants ------------------------------------------------------------------------------------------------------------

void AreaBorder::Variant::Describe(TypeBuilder<Variant>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaBorder+Variant")
        .Field("Sprite", &Variant::Sprite)
        .Field("OnGenerate", &Variant::OnGenerate)
        .Field("pivot", &Variant::Pivot)
        .Field("minSizePercentage", &Variant::MinSizePercentage)
        .Field("priority", &Variant::Priority)
        .Field("weight", &Variant::Weight);
}

void AreaBorder::Fence::Describe(TypeBuilder<Fence>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaBorder+Fence").Base<Variant>().Field("size", &Fence::size);
}

void AreaBorder::Fence::Init(AreaBorderBase& piece, Side side) const {
    SetUpFencePiece(piece, Sprite->GetSprite(side), side);
}

void AreaBorder::Object::Describe(TypeBuilder<Object>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaBorder+Object")
        .Base<Variant>()
        .Field("size", &Object::size)
        .Field("scale", &Object::scale)
        .Field("randomizeSide", &Object::randomizeSide)
        .Field("positionRandomOffset", &Object::positionRandomOffset);
}

// Borrows the billboard's variant type only to pass the look to the shared helper. Its size
// members keep their defaults, which the helper doesn't read, since `Choose` has already settled
// the length.
void AreaBorder::Object::Init(AreaBorderBase& piece, Side side) const {
    SetUpStandingPiece(piece,
                       {.Sprite = Sprite->GetSprite(side),
                        .Scale = scale.GetRandom(),
                        .RandomizeSide = randomizeSide,
                        .PositionRandomOffset = positionRandomOffset},
                       side);
}

// Pieces --------------------------------------------------------------------------------------------------------------

void AreaBorder::Describe(TypeBuilder<AreaBorder>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaBorder")
        .Base<AreaBorderBase>()
        .Field("variants", &AreaBorder::variants)
        .Field("onGenerate", &AreaBorder::onGenerate);
}

// Picks in one pass by weighted replacement: each candidate takes over with the chance of its
// weight divided by the sum so far. With weights 1 and 3, the second replaces the first in 3 of 4
// cases, which leaves the first 1 in 4. If no variant fits, `chosen` stays null and the result is
// 0, and neither `Pivot` nor `Arranged` may then be called.
float AreaBorder::Choose(Side, float room) {
    chosen = nullptr;
    float weights = 0;
    for (const Shared<Variant>& variant : variants) {
        // A variant may be squeezed down to this share of its minimum. With a minimum of 1 and a
        // share of 0.8, it still fits into 0.9 but not into 0.7.
        if (variant->SizeMin() * variant->MinSizePercentage > room) continue;
        if (chosen && variant->Priority < chosen->Priority) continue;
        // A higher priority discards the weights gathered so far, so this variant is sure to
        // replace the lower one.
        if (chosen && variant->Priority > chosen->Priority) weights = 0;
        weights += variant->Weight;
        if (Random::Shared().Unit() * weights <= variant->Weight) chosen = variant.Get();
    }
    // The cap does the squeezing: a length of 1 in a room of 0.9 becomes 0.9.
    return chosen ? std::min(Random::Shared().Between(chosen->SizeMin(), chosen->SizeMax()), room) : 0;
}

// The look comes first, so the steps act on a dressed piece. The variant's own steps precede the
// shared ones, so a shared step that sets the same field has the last word.
void AreaBorder::Arranged(Side side) {
    chosen->Init(*this, side);
    for (const Shared<IOnGenerate>& step : chosen->OnGenerate) step->Apply();
    for (const Shared<IOnGenerate>& step : onGenerate) step->Apply();
}

void AreaBorderBillboard::Variant::Describe(TypeBuilder<Variant>& type) {
    type.Field("Sprite", &Variant::Sprite)
        .Field("SizeMin", &Variant::SizeMin)
        .Field("SizeMax", &Variant::SizeMax)
        .Field("SizePadding", &Variant::SizePadding)
        .Field("Scale", &Variant::Scale)
        .Field("RandomizeSide", &Variant::RandomizeSide)
        .Field("PositionRandomOffset", &Variant::PositionRandomOffset);
}

void AreaBorderBillboard::Describe(TypeBuilder<AreaBorderBillboard>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaBorderBillboard")
        .Base<AreaBorderBase>()
        .Field("Variants", &AreaBorderBillboard::variants)
        .Field("pivot", &AreaBorderBillboard::pivot);
}

// Draws first and tests only the drawn variant, so the result can be 0 even if another would fit.
// The padding isn't part of that test but counts towards the length: a drawn size of 0.9 with
// padding 0.3 makes 1.2, which a room of 1 cuts to 1.
float AreaBorderBillboard::Choose(Side, float room) {
    if (variants.empty()) return 0;
    chosen = Random::Shared().Pick(variants);
    if (chosen.SizeMin > room) return 0;
    return std::min(Random::Shared().Between(chosen.SizeMin, chosen.SizeMax) + chosen.SizePadding, room);
}

void AreaBorderBillboard::Arranged(Side side) { SetUpStandingPiece(*this, chosen, side); }

void AreaBorderFence::Describe(TypeBuilder<AreaBorderFence>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaBorderFence")
        .Base<AreaBorderBase>()
        .Field("FenceFront", &AreaBorderFence::fenceFront)
        .Field("FenceBack", &AreaBorderFence::fenceBack)
        .Field("Gap", &AreaBorderFence::gap);
}

// Sprite and rotation group the sides differently. West shares its sprite with south but its
// rotation with east.
void AreaBorderFence::Arranged(Side side) {
    SetUpFencePiece(*this, side == Side::South || side == Side::West ? fenceFront : fenceBack, side);
}

}  // namespace Tolvar::SDK

/*
 * Fits decoration to an area: border pieces along its edges, an image across it and a price tag
 * inside it. `AreaPrefab::Init` stores the owner before it calls `OnInit`, so the layouts there
 * read `Owner` without a check. Borders and plane are laid out once from the owner's size, while
 * the tag also renews its text on area events as long as it is enabled.
 */
#include "land/areas/AreaPrefabs.h"

#include "core/data/NumberShortener.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Rect.h"
#include "engine/chance/Random.h"
#include "engine/types/TypeBuilder.h"

namespace Tolvar::SDK {

void AreaPrefab::Describe(TypeBuilder<AreaPrefab>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaPrefab").Base<Component>().Field("Owner", &AreaPrefab::Owner);
}

void AreaPrefab::Init(Area& area) {
    Owner = &area;
    OnInit();
}

// Borders -------------------------------------------------------------------------------------------------------------

void AreaPrefabBorders::Describe(TypeBuilder<AreaPrefabBorders>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaPrefabBorders")
        .Base<AreaPrefab>()
        .Field("Part", &AreaPrefabBorders::part)
        .Field("MoveInsideDistance", &AreaPrefabBorders::moveInsideDistance);
}

void AreaPrefabBorders::OnInit() {
    if (!part) return;
    const Vec3 center = Owner->Center();
    // Half the size less the inset: an area 10 wide with a distance of 1 puts its corners 4 from
    // the center.
    const Vec3 east = Right * (Owner->Size().x / 2 - moveInsideDistance);
    const Vec3 north = Forward * (Owner->Size().z / 2 - moveInsideDistance);
    using enum AreaBorderBase::Side;
    // The sides run clockwise seen from above, each starting at the corner where the last one
    // ended.
    LaySide(North, center + north - east, center + north + east);
    LaySide(East, center + north + east, center - north + east);
    LaySide(South, center - north + east, center - north - east);
    LaySide(West, center - north - east, center + north - east);
}

void AreaPrefabBorders::LaySide(AreaBorderBase::Side side, Vec3 from, Vec3 to) {
    constexpr float ShortestPiece = 0.01f;
    struct Piece {
        AreaBorderBase& border;
        float place;  // its distance from the start of the side
    };
    const float length = Distance(from, to);
    std::vector<Piece> pieces;
    float used = 0;
    while (length - used >= ShortestPiece) {
        // `Choose` works on the copy itself, so the copy is made before it is known whether
        // anything fits, and destroyed if not.
        AreaBorderBase& border = *part->GetObject().Copy(&GetObject()).Find<AreaBorderBase>();
        const float taken = border.Choose(side, length - used);
        if (taken < ShortestPiece) {
            border.GetObject().Destroy();
            break;
        }
        pieces.push_back({border, used + taken * border.Pivot()});
        used += taken;
    }

    using enum AreaBorderBase::Arrange;
    // Without pieces this loop doesn't run, so neither `used` nor `length` can be a zero divisor
    // here.
    for (const auto& [border, place] : pieces) {
        // A `NotChanged` piece keeps its size and place, which leaves the leftover as a gap at the
        // end of the side.
        const float factor = border.ArrangeType == NotChanged ? 1 : length / used;
        SceneObject& copy = border.GetObject();
        copy.SetPosition(Lerp(from, to, place * factor / length));
        if (border.ArrangeType == Stretch) copy.SetLocalScale(copy.LocalScale() * Vec3{factor, 1, 1});
        if (border.ArrangeType == Upscale) copy.SetLocalScale(copy.LocalScale() * factor);
        border.Arranged(side);
        copy.SetActive(true);
    }
}

// The plane -----------------------------------------------------------------------------------------------------------

void AreaPrefabPlane::Describe(TypeBuilder<AreaPrefabPlane>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaPrefabPlane")
        .Base<AreaPrefab>()
        .Field("Img", &AreaPrefabPlane::img)
        .Field("Spacing", &AreaPrefabPlane::spacing);
}

void AreaPrefabPlane::OnInit() {
    if (!img) return;
    const Vec3 extent = Owner->Size(), scale = img->GetObject().Scale();
    // Converts world units to the rect's own units: 10 wide with a spacing of 1 and a scale of
    // 0.01 gives 800. The rect's height covers the area's depth, hence `scale.y` with `extent.z`.
    // Neither scale may be zero.
    img->Find<Rect>()->SetSize({(extent.x - 2 * spacing) / scale.x, (extent.z - 2 * spacing) / scale.y});
}

// The price tag -------------------------------------------------------------------------------------------------------

void AreaPrefabTag::Describe(TypeBuilder<AreaPrefabTag>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaPrefabTag")
        .Base<AreaPrefab>()
        .Field("Position", &AreaPrefabTag::position)
        .Field("Random", &AreaPrefabTag::random)
        .Field("price", &AreaPrefabTag::price);
}

// Paying for one area can change the price of every other.
void AreaPrefabTag::OnEnable() {
    subscriptions.Add<&AreaPrefabTag::Apply>(Area::OnGlobalUnlocked, this);
    subscriptions.Add<&AreaPrefabTag::Apply>(Area::OnTimerBegin, this);
    // Catches up on events missed while the tag was disabled.
    Apply();
}

// Changes the price shown but not the tag's place, which is chosen in `OnInit`.
void AreaPrefabTag::Set(Area& area) {
    Owner = &area;
    Apply();
}

void AreaPrefabTag::Apply() {
    // The tag can be enabled before it has an owner. `OnInit` then fills in the text.
    if (Owner && price) price->SetText(ShortenNumber(Owner->BasicPrice()));
}

void AreaPrefabTag::OnInit() {
    Apply();
    const Vec3 low = Owner->ZoneBorder().Minimum(), high = Owner->ZoneBorder().Maximum();
    const auto share = [](float place, float spread) {
        // A place of 0.5 with a spread of 0.2 lands between 0.3 and 0.7. The clamp keeps a tag
        // near the edge inside the zone.
        return Clamp01(spread == 0 ? place : place + Random::Shared().Between(-spread, spread));
    };
    GetObject().SetPosition(
        {Lerp(low.x, high.x, share(position.x, random.x)), 0, Lerp(low.z, high.z, share(position.y, random.y))});
}

}  // namespace Tolvar::SDK

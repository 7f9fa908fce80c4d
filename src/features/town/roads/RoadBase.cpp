/*
 * Keeps a road's cells, finds them by position, and saves and loads them. Every cell is held
 * twice, in `points` for the order and in `pointsByAddress` for lookup, so both must change
 * together, as they do in AddPointOnce, RemovePoint and ClearPoints. Cells of a running edit are
 * in both as well, but are also listed in `unconfirmedPoints`, which keeps them out of the save.
 * Loading empties the road, fills it from the save or the design, and ends with ReBuild.
 */
#include "town/roads/RoadBase.h"

#include <algorithm>
#include <cmath>

#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"
#include "engine/math/Rounding.h"
#include "entities/base/EntityData.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"
#include "town/roads/RoadEditing.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

float SnapToCells(float offset, float cellSize) {
    // Written as a negated comparison so that a NaN cell size is caught too.
    if (!(cellSize > 0) || !std::isfinite(offset)) return 0;
    // Rounds to the nearest cell, with halves going toward zero on both sides: for size 1, 1.5
    // gives ceil(1.0) = 1, 1.6 gives ceil(1.1) = 2, and -1.5 gives -1.
    const float cells = std::copysign(std::ceil(std::abs(offset) / cellSize - 0.5f), offset);
    // Rounding to one decimal removes float noise, which could otherwise push a coordinate just
    // below a whole number and so change its truncated key.
    return RoundEven(cells * cellSize * 10) / 10 + 0.0f;  // Adding zero turns -0 into 0.
}

}  // namespace

void RoadBase::Describe(TypeBuilder<RoadBase>& type) {
    type.Name("Tolvar.SDK.Road.RoadBase")
        .Base<Component>()
        .Field("CellWidth", &RoadBase::CellWidth)
        .Field("CellHeight", &RoadBase::CellHeight)
        .Field("InitPoints", &RoadBase::InitPoints)
        .Field("Settings", &RoadBase::Settings)
        .Field("requiredLevelForEditing", &RoadBase::requiredLevelForEditing)
        .Field("roadEntity", &RoadBase::roadEntity)
        .Field("serializedTag", &RoadBase::serializedTag)
        .Field("flags", &RoadBase::flags);
}

void RoadBase::SubscribeEvents() { Player::OnAfterLoaded.Add<&RoadBase::UpdateNavigation>(); }

void RoadBase::Reset() {
    edited = nullptr;
    isRoadsDirty = false;
}

void RoadBase::OnStart() {
    subscriptions.Add<&RoadBase::GameCameraOnClick>(GameCamera::OnClick, this);
    subscriptions.Add<&RoadBase::MapOnIsNodeAvailable>(Map::IsNodeAvailable, this);
    // Unconfirmed cells have no tags yet, so nothing else keeps a building from being moved onto them.
    subscriptions.Add(Map::IsDragAllowed, this, [this](IMapObject&, bool& isAllowed) {
        if (IsEditMode()) isAllowed = false;
    });
    // The result is kept so that OnDestroy releases the save key only if this road obtained it.
    ownsSaveKey = PlayerData::SerializationSubscribe(
        serializedTag, {this, [this](Player&) { return Serialize(); }},
        {this, [this](Player& player, const Value& section) { Deserialize(player, section); }},
        PlayerData::Pass::Scene);
}

void RoadBase::OnDestroy() {
    subscriptions.Clear();
    AbortEdit();
    if (ownsSaveKey) PlayerData::SerializationUnsubscribe(serializedTag);
}

// Cells ---------------------------------------------------------------------------------------------------------------

uint64_t RoadBase::PointAddress(Vec2 point) {
    // x fills the upper 32 bits and y the lower. The cast to uint32_t stops a negative y from
    // spreading its sign bits over x: (2, -1) becomes 2 above 0xFFFFFFFF.
    return uint64_t{static_cast<uint32_t>(ToInt(point.x))} << 32 | static_cast<uint32_t>(ToInt(point.y));
}

Vec2 RoadBase::Step(Vec2 from, int x, int z) const {
    return from + Vec2{static_cast<float>(x) * CellWidth, static_cast<float>(z) * CellHeight};
}

Shared<RoadPoint> RoadBase::At(Vec2 point) const {
    const auto found = pointsByAddress.find(PointAddress(point));
    return found != pointsByAddress.end() ? found->second : nullptr;
}

Vec2 RoadBase::Snap(Vec3 position) const {
    // The local position can be subtracted from a world position only because the road's parent is
    // at the origin.
    const Vec3 offset = position - GetObject().LocalPosition();
    return {SnapToCells(offset.x, CellWidth), SnapToCells(offset.z, CellHeight)};
}

RoadPointType RoadBase::NeighbourMask(const RoadPoint& point) const {
    const auto bit = [&](int x, int z, RoadPointType side) {
        return HaveNeighbour(point, x, z) ? static_cast<int>(side) : 0;
    };
    // Each present neighbour sets one bit, so a cell with neighbours on both x sides gets Left and
    // Right combined. Note that the neighbour at +x sets Left and the one at -x sets Right.
    return static_cast<RoadPointType>(bit(1, 0, RoadPointType::Left) | bit(-1, 0, RoadPointType::Right) |
                                      bit(0, -1, RoadPointType::Top) | bit(0, 1, RoadPointType::Bottom));
}

bool RoadBase::HaveNeiberhoods(const RoadPoint& point) const { return NeighbourMask(point) != RoadPointType::None; }

void RoadBase::ReCalPointTypes() {
    for (const Shared<RoadPoint>& point : points) {
        // A crossing's type isn't derived from its neighbours, so it must survive the
        // recalculation. The mask looks only at which cells exist, so the order of the loop
        // doesn't matter.
        if (point->Type != RoadPointType::CrossRailway) point->Type = NeighbourMask(*point);
    }
}

RoadBase::Cells RoadBase::GetLine(const Shared<RoadPoint>& start) const {
    if (!start || start->NotDeleted) return {};
    Cells line{start};
    // A start cell with a neighbour along x is followed along x, even if it also has neighbours
    // along z. The second pass of the loop goes the opposite way.
    const Cell first = RunsAlongX(*start) ? Cell{-1, 0} : Cell{0, 1};
    for (const Cell way : {first, Cell{-first.x, -first.y}}) {
        // The bound matters for cells smaller than one unit, whose neighbours can have the same key.
        for (Shared<RoadPoint> next = start; line.size() < points.size();) {
            next = At(Step(next->Point, way.x, way.y));
            if (!next || next->NotDeleted) break;
            // Swapping the two components gives the sideways steps: for way (-1, 0) they are (0,
            // -1) and (0, 1). In a row of cells 0 to 4 with a branch at 3, starting at 1 returns
            // 1, 0, 2.
            if (HaveNeighbour(*next, way.y, way.x) || HaveNeighbour(*next, -way.y, -way.x)) break;
            line.push_back(next);
        }
    }
    return line;
}

void RoadBase::AddPointOnce(const Shared<RoadPoint>& point) {
    // The first cell with a key wins, and a later one is dropped without replacing it. Deserialize
    // relies on this.
    if (!pointsByAddress.emplace(PointAddress(point->Point), point).second) return;
    point->Road = this;
    points.push_back(point);
}

void RoadBase::AddPoint(const Shared<RoadPoint>& point, bool silent) {
    if (!point) return;
    AddPointOnce(point);
    if (!silent) OnPointAdded.Raise();
}

void RoadBase::RemovePoint(const Shared<RoadPoint>& point) {
    if (!point) return;
    // Removes the cell stored under this key, even if `point` is a different object with the same
    // coordinates.
    if (const auto removed = pointsByAddress.extract(PointAddress(point->Point))) std::erase(points, removed.mapped());
}

void RoadBase::ClearPoints() {
    points.clear();
    pointsByAddress.clear();
    unconfirmedPoints.clear();
    currentPoint = nullptr;
}

void RoadBase::Init(std::span<const Vec2> centres) {
    ClearPoints();
    for (const Vec2 centre : centres) AddPoint(MakeShared<RoadPoint>(*this, centre));
}

void RoadBase::Init(const Cells& cells) {
    // `cells` must not be the road's own list, because that is emptied before it is read.
    ClearPoints();
    for (const Shared<RoadPoint>& point : cells) AddPoint(point);
}

// The road works on copies, so that one profile's crossings don't show up in the next profile that is loaded.
RoadBase::Cells RoadBase::CopyDesignedPoints() {
    Cells copies;
    for (const Shared<RoadPoint>& designed : InitPoints) {
        if (!designed) continue;
        copies.push_back(MakeShared<RoadPoint>(*this, designed->Point, designed->IsCross, designed->NotDeleted));
        copies.back()->Type = designed->Type;
    }
    return copies;
}

void RoadBase::RestoreDesignedPoints() {
    // Keys that are already taken are skipped, so existing cells keep their state.
    for (const Shared<RoadPoint>& point : CopyDesignedPoints()) AddPoint(point);
    ReBuild();
}

// Saving --------------------------------------------------------------------------------------------------------------

bool RoadBase::IsConfirmed(const Shared<RoadPoint>& point) const {
    return std::ranges::find(unconfirmedPoints, point) == unconfirmedPoints.end();
}

Value RoadBase::Serialize() const {
    const auto cells = MakeShared<JsonArray>();
    for (const Shared<RoadPoint>& point : points) {
        // A save can happen in the middle of an edit, and cells that aren't paid yet must not get
        // into it.
        if (!IsConfirmed(point)) continue;
        const auto cell = MakeShared<JsonArray>();
        cell->assign({Value(point->Point.x), Value(point->Point.y), Value(IsSavedAsCross(*point))});
        cells->emplace_back(cell);
    }
    const auto section = MakeShared<JsonObject>();
    section->Set(serializedTag, cells);
    return section;
}

void RoadBase::Deserialize(Player& player, const Value& section) {
    // Has to come before the cells are replaced: the unpaid cells belong to the old state, and the
    // edit window would otherwise stay open over the new one.
    if (IsEditMode()) CancelChanges();
    ClearPoints();

    const Shared<JsonArray> saved = JSONHelper::FindList(JSONHelper::GetRecord(section), serializedTag);
    if (saved) {
        for (const Shared<RoadPoint>& point : CopyDesignedPoints()) {
            // The designer's undeletable cells go in before the saved ones, so they hold their
            // keys and a save can neither drop them nor make them deletable.
            if (point->NotDeleted) AddPointOnce(point);
        }
        for (const Value& cell : *saved) ReadPoint(cell);
    }
    // A missing list means the road was never saved, so the whole design is used. An empty list is
    // respected for the current player, who may have deleted every cell, but another player's
    // empty road shows the design.
    if (!saved || (points.empty() && !player.IsCurrent())) Init(CopyDesignedPoints());
    ReBuild();
}

void RoadBase::ReadPoint(const Value& saved) {
    const JsonArray* values = saved.List();
    const bool isCell = values != nullptr && values->size() >= 3 && (*values)[0].IsNumber() && (*values)[1].IsNumber();
    // NaN stands for a malformed entry, so that the next check covers both a wrong shape and
    // numbers that aren't finite.
    const Vec2 centre = isCell ? Vec2{(*values)[0].To<float>(), (*values)[1].To<float>()} : Vec2{NAN, NAN};
    if (!std::isfinite(centre.x) || !std::isfinite(centre.y)) {
        return JSONHelper::ReportDamage("Error while deserialize the road. Point doesn't have 3 values: " +
                                        Json::Write(saved));
    }
    const bool isCross = (*values)[2].To<bool>();
    // An undeletable cell takes only the crossing flag from the save; AddPointOnce then ignores
    // the new cell because the key is taken.
    if (const Shared<RoadPoint> present = At(centre); present && present->NotDeleted) present->IsCross = isCross;
    AddPointOnce(MakeShared<RoadPoint>(*this, centre, isCross));
}

}  // namespace Tolvar::SDK

/*
 * Implements the kinds of road: the wide highway, the footpath, a temporary route hint and
 * single-cell fragments. Highway and path depend on each other through their overlapping cells. A
 * new path cell can turn a straight highway cell into a crossing, and the path then picks its edge
 * pieces from that cell's type or hands the cell over to the highway. Node tags are written for
 * both roads together, with the highway on top, and the former tags are remembered so that they
 * return when a road leaves. The hint and the fragments only reuse the drawing and never tag
 * nodes.
 */
#include "town/roads/RoadKinds.h"

#include <algorithm>
#include <limits>

#include "core/runtime/Delay.h"
#include "engine/time/Time.h"
#include "items/stacks/Item.h"
#include "player/profile/Player.h"
#include "town/roads/RoadEditing.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

// A highway cell with fewer nodes is neither tagged nor used to choose crossing pieces, because
// the index arithmetic below needs the full 3 x 3 block.
constexpr size_t HighwayCellNodes = 9;

/// Returns the offset of a highway cell's node from its centre, given its index in the cell's list.
Cell HighwayNodeOffset(size_t index) { return {1 - static_cast<int>(index / 3), 1 - static_cast<int>(index % 3)}; }

/// Returns the first cell of `road` that shares a node with `point`, or null.
const RoadPoint* FirstOverlap(const RoadBase* road, const RoadPoint& point) {
    // A missing road counts as no overlap, so callers can pass an absent highway.
    if (road == nullptr) return nullptr;
    const auto found =
        std::ranges::find_if(road->Points(), [&](const auto& cell) { return cell->NodesContainPoint(point); });
    return found != road->Points().end() ? found->Get() : nullptr;
}

/// Returns the piece of a path cell on the highway cell `under`, or nothing if the highway absorbs it.
std::optional<RoadPointType> CrossingPiece(const RoadPoint& point, const RoadPoint& under) {
    const std::vector<Node*>& nodes = under.GetPointNodes();
    const auto node = std::ranges::find(nodes, point.GetPointNodes().front());
    if (node == nodes.end()) return std::nullopt;
    const Cell offset = HighwayNodeOffset(static_cast<size_t>(node - nodes.begin()));
    const auto runsAlong = [&](int x, int z) {
        return under.Road->HaveNeighbour(under, x, z) || under.Road->HaveNeighbour(under, -x, -z);
    };
    // A path cell gets an edge piece only on a side where the highway does not continue. When a
    // path runs along z over a CrossLR cell without neighbours in z, its offsets (0, 1), (0, 0)
    // and (0, -1) give CrossTop, nothing and CrossBottom, so the middle cell is absorbed. The type
    // test decides for a highway cell without any neighbour, where runsAlong is false for both
    // axes.
    if (under.Type != RoadPointType::CrossLR && offset.x != 0 && !runsAlong(1, 0)) {
        return offset.x > 0 ? RoadPointType::CrossRight : RoadPointType::CrossLeft;
    }
    if (under.Type != RoadPointType::CrossTB && offset.y != 0 && !runsAlong(0, 1)) {
        return offset.y > 0 ? RoadPointType::CrossTop : RoadPointType::CrossBottom;
    }
    return std::nullopt;
}

/// The tags that the nodes under the roads had before.
struct Ground {
    Ref<Map> map;
    RoadBase::NodeTags tags;
};

void BuildFragment(RoadBase& fragment, const RoadBase* model) {
    // One default point makes one cell. Without a model the fragment falls back on its own piece
    // settings.
    fragment.Init(std::vector<Vec2>(1));
    fragment.ReBuild((model != nullptr ? *model : fragment).PieceSettings());
}

}  // namespace

// Node tags -----------------------------------------------------------------------------------------------------------

void RoadBase::SetAllTags() {
    static Ground ground;
    if (!Map::IsInitialized()) return;
    // The remembered nodes belong to the former map, so they are forgotten without being written
    // to.
    if (ground.map != Map::Instance()) ground = {Map::Instance(), {}};
    NodeTags tags;
    const auto tagCellsOf = [&](const Ref<const RoadBase>& road) {
        if (!road) return;
        for (const Shared<RoadPoint>& point : road->Points()) {
            // Cells of an unfinished edit leave the ground as it is until they are confirmed.
            if (road->IsConfirmed(point)) road->SetTags(*point, tags);
        }
    };
    tagCellsOf(Path::Instance());
    tagCellsOf(Highway::Instance());  // The highway lies over the path.
    std::erase_if(ground.tags, [&](const auto& former) {
        const bool isFree = !tags.contains(former.first);
        if (isFree) former.first->SetTags(former.second);
        return isFree;
    });
    for (const auto& [node, tag] : tags) {
        // An existing entry is kept, because the node already carries a road tag by then. A Normal
        // node that becomes Path is stored as Normal, stays so through later rebuilds, and gets
        // Normal back once no road covers it.
        ground.tags.try_emplace(node, node->Tags());
        node->SetTags(tag);
    }
}

// The highway ---------------------------------------------------------------------------------------------------------

Vec3 Highway::GetNearestRoadPoint(Vec3 position, bool fixedOnly) {
    if (!instance) return position;
    Vec3 nearest = position;
    float least = std::numeric_limits<float>::max();
    for (const Shared<RoadPoint>& point : instance->Points()) {
        const float distance = (point->PointToWorld3D() - Vec3{position.x, 0, position.z}).SquaredLength();
        // Of two cells at the same distance the earlier one wins. Without a suitable cell the
        // position is returned unchanged.
        if ((fixedOnly && !point->NotDeleted) || distance >= least) continue;
        least = distance;
        nearest = point->PointToWorld3D();
    }
    return nearest;
}

void Highway::ReCalPointTypes() {
    using enum RoadPointType;
    RoadBase::ReCalPointTypes();
    for (const Shared<RoadPoint>& point : Points()) {
        if (!point->IsCross) continue;
        // Only ends and straight pieces have a crossing variant here. Any other type keeps the
        // piece that the base has just computed.
        if (point->Type <= LineLR) {
            point->Type = CrossLR;
        } else if (point->Type == Top || point->Type == Bottom || point->Type == LineUD) {
            point->Type = CrossTB;
        }
    }
}

std::vector<Node*> Highway::SidewalkNodes() const {
    std::vector<Node*> sidewalk;
    for (const Shared<RoadPoint>& point : Points()) {
        // This reads the tags on the map, so the result is current only after SetAllTags has run.
        std::ranges::copy_if(point->GetPointNodes(), std::back_inserter(sidewalk),
                             [](const Node* node) { return node->Tags() == Node::Tag::Sidewalk; });
    }
    return sidewalk;
}

void Highway::SetTags(const RoadPoint& point, NodeTags& tags) const {
    const std::vector<Node*>& nodes = point.GetPointNodes();
    if (nodes.size() != HighwayCellNodes) return;
    for (size_t i = 0; i < nodes.size(); ++i) {
        const Cell offset = HighwayNodeOffset(i);
        const bool isCorner = offset.x != 0 && offset.y != 0, isCentre = offset == Cell{};
        const bool isRoad = isCentre || (!isCorner && HaveNeighbour(point, offset.x, offset.y));
        // Corners are sidewalk in every case, and the middle of a side is road only if the highway
        // goes on there. A cell with neighbours on both sides in x has road at the indices 1, 4
        // and 7 and sidewalk at the other six.
        tags[nodes[i]] = isRoad ? Node::Tag::Road : Node::Tag::Sidewalk;
    }
}

// The path's pieces depend on the highway's, and the highway keeps the crossings of the cells that the path has left.
void Highway::RefreshCrosses() {
    // The types are refreshed first because the path reads them to choose its pieces. The path's
    // rebuild may absorb cells, so only afterwards is it known which crossings are still in use,
    // and the last rebuild shows the result.
    ReCalPointTypes();
    if (const Ref<Path> path = Path::Instance()) {
        path->ReBuild();
        for (const Shared<RoadPoint>& point : Points()) {
            if (point->IsCross) point->IsCross = FirstOverlap(path.Get(), *point) != nullptr;
        }
    }
    ReBuild();
}

// The crossings of a path edit belong to the profile only once it has been paid.
bool Highway::IsSavedAsCross(const RoadPoint& point) const {
    if (!point.IsCross || !Path::Instance()) return point.IsCross;
    // Cells are compared by identity. Once Path::ConfirmChanges has emptied the list, its
    // crossings count as saved.
    return std::ranges::none_of(Path::Instance()->RoadCrossPoints(),
                                [&](const auto& cell) { return cell.Get() == &point; });
}

void Highway::RefreshFlags() {
    if (!CurrentPoint() || flags.empty()) return;
    // A cell without neighbours shows the flags at their default places. Otherwise only the first
    // flag stays visible, above the cell itself.
    if (!HaveNeiberhoods(*CurrentPoint())) return ShowFlagsAtDefault();
    for (const Ref<RoadFlag>& flag : flags) flag->GetObject().SetActive(flag == flags.front());
    flags.front()->MoveToCenter();
}

void Highway::EditModeOff() {
    RoadBase::EditModeOff();
    PathInside.clear();
}

// The path ------------------------------------------------------------------------------------------------------------

void Path::OnCreate() {
    instance = this;
    // The pieces depend on the highway, which may be loaded later than the path.
    subscriptions.Add(Player::OnAfterLoaded, this, [this] { ReBuild(); });
}

void Path::SetAllNotDeleted() {
    for (const Shared<RoadPoint>& point : InitPoints) point->NotDeleted = false;
}

bool Path::HaveNeiberhoods(const RoadPoint& point) const {
    if (!Highway::Instance()) return false;
    for (const Cell side : {Cell{1, 0}, Cell{-1, 0}, Cell{0, -1}, Cell{0, 1}}) {
        const Shared<RoadPoint> neighbour = At(Step(point.Point, side.x, side.y));
        const auto isApart = [&](const Shared<RoadPoint>& cell) { return !cell->NodesContainPoint(*neighbour); };
        if (neighbour && std::ranges::any_of(Highway::Instance()->Points(), isApart)) return true;
    }
    return false;
}

void Path::SetTags(const RoadPoint& point, NodeTags& tags) const {
    const std::vector<Node*>& nodes = point.GetPointNodes();
    if (nodes.size() == 1) tags[nodes.front()] = Node::Tag::Path;
}

bool Path::Accept(RoadPoint& point) {
    // The town's own highway belongs to no plot, but can be crossed.
    const bool isOnHighway = FirstOverlap(Highway::Instance().Get(), point) != nullptr;
    // Refusing a cell without nodes also protects the access to the first node below and in
    // CrossingPiece.
    if (point.GetPointNodes().empty() || (!isOnHighway && !point.IsAvailible())) return false;
    // A cell that the highway has absorbed leaves its key free, and must not be counted again.
    if (std::ranges::any_of(unconfirmedPoints, [&](const auto& added) { return added->Point == point.Point; })) {
        return false;
    }
    // The highway's Road and Sidewalk tags both count as a crossing, so this relies on the tags of
    // the last rebuild.
    point.IsCross = point.GetPointNodes().front()->Tags() != Node::Tag::Normal;
    return true;
}

void Path::CheckCross(const RoadPoint& point) {
    const Ref<Highway> highway = Highway::Instance();
    if (!highway) return;
    const size_t before = roadCrossPoints.size();
    for (const Shared<RoadPoint>& cell : highway->Points()) {
        const bool isStraight = cell->Type == RoadPointType::LineLR || cell->Type == RoadPointType::LineUD;
        // Crossings that exist already are passed over, so the list holds only those of this edit
        // and CancelChanges cannot undo older ones. Cells that are not straight do not become
        // crossings.
        if (cell->IsCross || !isStraight || !cell->NodesContainPoint(point)) continue;
        cell->IsCross = true;
        roadCrossPoints.push_back(cell);
    }
    if (roadCrossPoints.size() != before) highway->ReBuild();
}

bool Path::IsDrawn(const RoadPoint& point) const {
    // A crossing cell stays visible over the highway, while any other path cell beneath it is left
    // out of the mesh.
    return point.IsCross || !Highway::Instance() || !Highway::Instance()->GetRoadPoint(point.PointToWorld3D());
}

void Path::ReCalPointTypes() {
    const Ref<Highway> highway = Highway::Instance();
    if (!highway) return RoadBase::ReCalPointTypes();

    Cells absorbed;
    for (const Shared<RoadPoint>& point : Points()) {
        point->Type = NeighbourMask(*point);
        const RoadPoint* under = point->IsCross ? FirstOverlap(highway.Get(), *point) : nullptr;
        if (under == nullptr || under->GetPointNodes().size() < HighwayCellNodes) continue;
        if (const std::optional<RoadPointType> piece = CrossingPiece(*point, *under)) {
            point->Type = *piece;
        } else {
            // Absorbed cells are collected first, because removing them here would change the list
            // that the loop is walking through.
            absorbed.push_back(point);
        }
    }
    for (const Shared<RoadPoint>& point : absorbed) {
        highway->PathInside.push_back(point);
        RemovePoint(point);
    }
    // The remaining cells have lost neighbours, so their types are computed again. This ends
    // because each further pass needs newly absorbed cells, and those leave the path.
    if (!absorbed.empty()) ReCalPointTypes();
}

int Path::CountPaidCells() const {
    // Of five new cells with two on the highway, three are paid. Without a highway all of them
    // are.
    const auto isPaid = [](const auto& point) { return FirstOverlap(Highway::Instance().Get(), *point) == nullptr; };
    return static_cast<int>(std::ranges::count_if(unconfirmedPoints, isPaid));
}

void Path::ConfirmChanges(bool forced) {
    // Emptying the list makes the new crossings permanent: IsSavedAsCross then accepts them, and a
    // later CancelChanges no longer finds them.
    if (forced) roadCrossPoints.clear();
    RoadBase::ConfirmChanges(forced);
}

void Path::CancelChanges() {
    for (const Shared<RoadPoint>& cell : std::exchange(roadCrossPoints, {})) cell->IsCross = false;
    // The highway has to be rebuilt after the marks are cleared, so that its cells return to their
    // plain pieces.
    if (Highway::Instance()) Highway::Instance()->ReBuild();
    RoadBase::CancelChanges();
}

// RefreshCrosses rebuilds the path as well, so a separate rebuild is needed only without a
// highway.
void Path::ReBuildAll() { Highway::Instance() ? Highway::Instance()->RefreshCrosses() : ReBuild(); }

// The help path -------------------------------------------------------------------------------------------------------

void HelpPath::Describe(TypeBuilder<HelpPath>& type) { type.Base<RoadBase>().Field("showTime", &HelpPath::showTime); }

void HelpPath::OnCreate() { subscriptions.Add<&HelpPath::ShowPath>(Map::OnShowRoute, this); }

void HelpPath::OnDestroy() {
    // The delayed clearing queued by ShowPath holds this object and must not run after its end.
    Delay::RemoveQueue(this);
    RoadBase::OnDestroy();
}

void HelpPath::ShowPath(const std::vector<Vec3>& route) {
    if (route.empty()) return Clear(true);
    Restart(buildCorroutine, BuildAnimated(route));
    Delay::CallInQueueLate({this, [this] { Clear(true); }}, this, showTime, Delay::Defaults());
}

void HelpPath::Clear(bool rebuild) {
    // The routine is stopped first, or it would go on adding cells after the list has been
    // emptied.
    buildCorroutine.Stop();
    ClearPoints();
    if (rebuild) ReBuild();
}

void HelpPath::TryCreatePoint(Vec3 position) {
    const Shared<RoadPoint> point = NewPointAt(position);
    if (!point) return;
    AddUnconfirmed(point);
    ReBuild();
}

// A long route has more cells than a second has frames, so each frame adds all the cells that are due.
Routine<> HelpPath::BuildAnimated(std::vector<Vec3> route) {
    const double start = Time::Now();
    // Point i is due after i / size seconds. With 200 points, the one at index 100 appears after
    // half a second, and at 60 frames per second three or four are added per frame.
    for (size_t i = 0; i < route.size(); ++i) {
        while (Time::Now() - start < static_cast<double>(i) / static_cast<double>(route.size())) co_await Frame();
        TryCreatePoint(route[i]);
    }
}

// Fragments -----------------------------------------------------------------------------------------------------------

void HighwayFragment::OnCreate() { BuildFragment(*this, Highway::Instance().Get()); }
void PathFragment::OnCreate() { BuildFragment(*this, Path::Instance().Get()); }

}  // namespace Tolvar::SDK

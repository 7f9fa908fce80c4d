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

constexpr size_t HighwayCellNodes = 9;

/// Returns the offset of a highway cell's node from its centre, given its index in the cell's list.
Cell HighwayNodeOffset(size_t index) { return {1 - static_cast<int>(index / 3), 1 - static_cast<int>(index % 3)}; }

/// Returns the first cell of `road` that shares a node with `point`, or null.
const RoadPoint* FirstOverlap(const RoadBase* road, const RoadPoint& point) {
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
    if (under.Type != RoadPointType::CrossLR && offset.x != 0 && !under.Road->HaveNeighbour(under, -offset.x, 0)) {
        return offset.x > 0 ? RoadPointType::CrossRight : RoadPointType::CrossLeft;
    }
    if (under.Type != RoadPointType::CrossTB && offset.y != 0 && !under.Road->HaveNeighbour(under, 0, -offset.y)) {
        return offset.y > 0 ? RoadPointType::CrossTop : RoadPointType::CrossBottom;
    }
    return std::nullopt;
}

void BuildFragment(RoadBase& fragment, const RoadBase* model) {
    fragment.Init(std::vector<Vec2>(1));
    fragment.ReBuild((model != nullptr ? *model : fragment).PieceSettings());
}

}  // namespace

// The highway ---------------------------------------------------------------------------------------------------------

Vec3 Highway::GetNearestRoadPoint(Vec3 position, bool fixedOnly) {
    if (!instance) return position;
    Vec3 nearest = position;
    float least = std::numeric_limits<float>::max();
    for (const Shared<RoadPoint>& point : instance->Points()) {
        const float distance = (point->PointToWorld3D() - Vec3{position.x, 0, position.z}).SquaredLength();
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
        if (point->Type <= LineLR) {
            point->Type = CrossLR;
        } else if (point->Type == Top || point->Type == Bottom || point->Type == LineUD) {
            point->Type = CrossTB;
        }
    }
}

void Highway::AddToSidewalk(Node& node) {
    if (node.Tags() != Node::Tag::Path) SetTag(node, Node::Tag::Sidewalk);
    if (std::ranges::find(sidewalkNodes, &node) == sidewalkNodes.end()) sidewalkNodes.push_back(&node);
}

void Highway::SetTags(const RoadPoint& point) {
    const std::vector<Node*>& nodes = point.GetPointNodes();
    if (nodes.size() != HighwayCellNodes) return;
    for (size_t i = 0; i < nodes.size(); ++i) {
        const Cell offset = HighwayNodeOffset(i);
        const bool isCorner = offset.x != 0 && offset.y != 0, isCentre = offset == Cell{};
        if (isCentre || (!isCorner && HaveNeighbour(point, offset.x, offset.y))) {
            SetTag(*nodes[i], Node::Tag::Road);
            std::erase(sidewalkNodes, nodes[i]);
        } else {
            AddToSidewalk(*nodes[i]);
        }
    }
}

void Highway::DeleteTags(const RoadPoint& point) {
    for (Node* node : point.GetPointNodes()) std::erase(sidewalkNodes, node);
    RoadBase::DeleteTags(point);
}

void Highway::RefreshCrosses() {
    for (const Shared<RoadPoint>& point : Points()) {
        if (point->IsCross && Path::Instance())
            point->IsCross = FirstOverlap(Path::Instance().Get(), *point) != nullptr;
    }
    ReBuild();
    SetAllTags();
}

// The path cells on the deleted sidewalks become ordinary ones, with their own tags and pieces.
Routine<> Highway::Delete() {
    const Ref<Highway> highway = this;
    co_await Frame();
    if (!highway) co_return;
    DeleteCurrentLine();
    if (Path::Instance()) Path::Instance()->SetAllTags();
    RefreshCrosses();
    if (Path::Instance()) Path::Instance()->ReBuild();
}

// The crossings of a path edit belong to the profile only once it has been paid.
bool Highway::IsSavedAsCross(const RoadPoint& point) const {
    if (!point.IsCross || !Path::Instance()) return point.IsCross;
    return std::ranges::none_of(Path::Instance()->RoadCrossPoints(),
                                [&](const auto& cell) { return cell.Get() == &point; });
}

void Highway::RefreshFlags() {
    if (!CurrentPoint() || flags.empty()) return;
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

void Path::SetTags(const RoadPoint& point) {
    const std::vector<Node*>& nodes = point.GetPointNodes();
    if (nodes.size() == 1 && nodes[0]->Tags() != Node::Tag::Sidewalk) SetTag(*nodes[0], Node::Tag::Path);
}

void Path::DeleteTags(const RoadPoint& point) {
    for (Node* node : point.GetPointNodes()) {
        if (node->Tags() == Node::Tag::Path) SetTag(*node, GroundTag(*node));
    }
}

bool Path::Accept(RoadPoint& point) {
    if (point.GetPointNodes().empty() || !point.IsAvailible()) return false;
    // A cell that the highway has absorbed leaves its key free, and must not be counted again.
    if (std::ranges::any_of(unconfirmedPoints, [&](const auto& added) { return added->Point == point.Point; })) {
        return false;
    }
    point.IsCross = point.GetPointNodes().front()->Tags() != Node::Tag::Normal;
    return true;
}

void Path::CheckCross(const RoadPoint& point) {
    const Ref<Highway> highway = Highway::Instance();
    if (!highway) return;
    const size_t before = roadCrossPoints.size();
    for (const Shared<RoadPoint>& cell : highway->Points()) {
        const bool isStraight = cell->Type == RoadPointType::LineLR || cell->Type == RoadPointType::LineUD;
        if (cell->IsCross || !isStraight || !cell->NodesContainPoint(point)) continue;
        cell->IsCross = true;
        roadCrossPoints.push_back(cell);
    }
    if (roadCrossPoints.size() != before) highway->ReBuild();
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
            absorbed.push_back(point);
        }
    }
    for (const Shared<RoadPoint>& point : absorbed) {
        highway->PathInside.push_back(point);
        RemovePoint(point);
        DeleteTags(*point);
    }
    if (!absorbed.empty()) ReCalPointTypes();
}

Shared<Item> Path::GetPrice() const {
    const auto isPaid = [](const auto& point) { return FirstOverlap(Highway::Instance().Get(), *point) == nullptr; };
    return PriceOf(static_cast<size_t>(std::ranges::count_if(unconfirmedPoints, isPaid)));
}

void Path::ConfirmChanges(bool forced) {
    RoadBase::ConfirmChanges(forced);
    if (!forced) return;
    roadCrossPoints.clear();
    if (Highway::Instance()) Highway::Instance()->RefreshCrosses();
}

void Path::CancelChanges() {
    for (const Shared<RoadPoint>& cell : std::exchange(roadCrossPoints, {})) cell->IsCross = false;
    if (Highway::Instance()) Highway::Instance()->ReBuild();
    RoadBase::CancelChanges();
}

Routine<> Path::Delete() {
    const Ref<Path> path = this;
    co_await Frame();
    if (!path) co_return;
    DeleteCurrentLine();
    if (Highway::Instance()) Highway::Instance()->RefreshCrosses();
    ReBuild();
}

// The help path -------------------------------------------------------------------------------------------------------

void HelpPath::Describe(TypeBuilder<HelpPath>& type) { type.Base<RoadBase>().Field("showTime", &HelpPath::showTime); }

void HelpPath::OnCreate() { subscriptions.Add<&HelpPath::ShowPath>(Map::OnShowRoute, this); }

void HelpPath::OnDestroy() {
    Delay::RemoveQueue(this);
    RoadBase::OnDestroy();
}

void HelpPath::ShowPath(const std::vector<Vec3>& route) {
    if (route.empty()) return Clear(true);
    Restart(buildCorroutine, BuildAnimated(route));
    Delay::CallInQueueLate({this, [this] { Clear(true); }}, this, showTime, Delay::Defaults());
}

void HelpPath::Clear(bool rebuild) {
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
    for (size_t i = 0; i < route.size(); ++i) {
        while (Time::Now() - start < static_cast<double>(i) / static_cast<double>(route.size())) co_await Frame();
        TryCreatePoint(route[i]);
    }
}

// Fragments -----------------------------------------------------------------------------------------------------------

void HighwayFragment::OnCreate() { BuildFragment(*this, Highway::Instance().Get()); }
void PathFragment::OnCreate() { BuildFragment(*this, Path::Instance().Get()); }

}  // namespace Tolvar::SDK

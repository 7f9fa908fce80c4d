/*
 * Converts rows of text into cell indices and hands them to the TiledAreaBase on the same object.
 * A tap is projected onto the ground plane, turned into a column and row, and flips that character
 * before the indices are computed again. The first row sets the width, so all rows must be equally
 * long.
 */
#include "samples/Plot.h"

#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/input/Pointers.h"
#include "engine/math/Rounding.h"
#include "presentation/areas/TiledAreaBase.h"

namespace Samples {

using Tolvar::SDK::TiledAreaBase;

void Plot::Describe(TypeBuilder<Plot>& type) {
    type.Base<Component>().Companion<TiledAreaBase>().Field("rows", &Plot::rows).Field("takesTaps", &Plot::takesTaps);
}

void Plot::OnStart() {
    if (rows.empty()) return;
    Find<TiledAreaBase>()->UpdateGrid({}, static_cast<int>(rows[0].size()), static_cast<int>(rows.size()));
    Find<TiledAreaBase>()->Apply(Cells());
}

std::vector<int> Plot::Cells() const {
    std::vector<int> cells;
    int index = 0;
    // Indices start at the near edge, which is the last row. For the rows "#." and ".#", the
    // result is 1 and 2.
    for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
        for (const char cell : *row) {
            if (cell == '#') cells.push_back(index);
            ++index;
        }
    }
    return cells;
}

void Plot::OnUpdate() {
    if (!takesTaps || rows.empty() || !Input::WentDown() || Pointers::IsOverInterface()) return;
    const Ray ray = Camera::Main()->ScreenRay(Input::Position());
    float distance = 0;
    if (!MeetPlane(ray, GetObject().Position(), Up, distance)) return;
    const Vec3 place = ray.At(distance) - GetObject().Position();
    const auto width = static_cast<int>(rows[0].size()), depth = static_cast<int>(rows.size());
    // The grid is centred on the object. With a width of 4, x = -2 gives column 0 and x = 1 gives
    // column 3, while x = 2 gives 4 and is rejected below.
    const int x = RoundToInt(place.x + static_cast<float>(width) / 2),
              y = RoundToInt(place.z + static_cast<float>(depth) / 2);
    if (x < 0 || y < 0 || x >= width || y >= depth) return;
    // Here y counts from the near edge, so with a depth of 3, y = 0 is rows[2].
    char& cell = rows[static_cast<size_t>(depth - 1 - y)][static_cast<size_t>(x)];
    cell = cell == '#' ? '.' : '#';
    Find<TiledAreaBase>()->ApplySoft(Cells());
}

}  // namespace Samples

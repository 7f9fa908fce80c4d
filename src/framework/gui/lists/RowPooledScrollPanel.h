#pragma once

#include "gui/lists/PooledScrollPanel.h"

namespace Tolvar::SDK {

/// Fills a fixed number of rows that scroll together, one row after another.
class RowPooledScrollPanel final : public PooledScrollPanel {
public:
    static void Describe(TypeBuilder<RowPooledScrollPanel>& type);

    /// Sets the number of rows.
    void SetColumnsCount(int count);

protected:
    Spot SpotOf(int element) const override { return {element % Lines(), element / Lines()}; }
    int ElementAt(Spot spot) const override { return spot.place * Lines() + spot.line; }
    int Lines() const override;

private:
    int minInRowCnt = 5;
};

}  // namespace Tolvar::SDK

/*
 * Orders elements row by row, deriving the row length from the element count.
 */
#include "gui/lists/RowPooledScrollPanel.h"

namespace Tolvar::SDK {

void RowPooledScrollPanel::Describe(TypeBuilder<RowPooledScrollPanel>& type) {
    type.Name("RowPooledScrollPanel")
        .Base<PooledScrollPanel>()
        .Field("minInRowCnt", &RowPooledScrollPanel::minInRowCnt);
}

void RowPooledScrollPanel::SetColumnsCount(int count) {
    numColumns = count;
    Arrange();
}

// With 2 rows, 12 elements give 6 lines; 7 give 4, raised to a minimum of 5, so the second row
// holds 2.
int RowPooledScrollPanel::Lines() const { return std::max(PooledScrollPanel::Lines(), minInRowCnt); }

}  // namespace Tolvar::SDK

#include "screens/doors/TableDoor.h"

#include "sdk/core/tasks/TaskUtil.h"

namespace {

constexpr auto longestWaitForTable = 20s;

} // namespace

Task<bool> TableDoor::NextTable() {
    const auto isSeated = co_await WithTimeout(*this, _nextTable->GetTask(), longestWaitForTable);
    co_return isSeated.value_or(false);
}

void TableDoor::EndWait(bool isSeated) {
    std::exchange(_nextTable, std::make_unique<TaskSource<bool>>())->Set(isSeated);
}

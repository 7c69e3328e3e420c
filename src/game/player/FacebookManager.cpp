/*
 * Asks the service for a permission and raises `OnPermissionChanged` only if that ends without an
 * error.
 */
#include "game/player/FacebookManager.h"

Task<std::optional<Error>> FacebookManager::GetReadPermission(QString permission) {
    if (!_service)
        co_return Error{ErrorType::FacebookSdkError};
    if (const auto error = co_await _service->GetReadPermission(permission))
        co_return error;
    OnPermissionChanged.Raise();
    co_return std::nullopt;
}

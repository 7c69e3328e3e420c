#include "game/player/FacebookManager.h"

Task<bool> FacebookManager::GetReadPermission(QString permission) {
    if (!_service || !co_await _service->GetReadPermission(permission))
        co_return false;
    OnPermissionChanged.Raise();
    co_return true;
}

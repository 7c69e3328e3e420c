#include "sdk/core/container/QemDependencyCoreUtil.h"

#include "sdk/core/ApplicationLifecycle.h"
#include "sdk/core/storage/Preferences.h"

void QemDependencyCoreUtil::Init(Qem::Builder& builder) {
    builder.SetFactory<Preferences>([](Qem::Initializer& all) {
        const QString folder = all.Get<QemSettings>()->Folder;
        return std::make_shared<Preferences>(folder.isEmpty() ? QString() : folder + "/device.json");
    });
    builder.SetFactory<ApplicationLifecycle>(
        [](Qem::Initializer&) { return std::make_shared<ApplicationLifecycle>(); });
}

#include "engine/navigation/ScreenDirectory.h"

bool Screens::has(const QString& name) const {
    const ScreenDirectory* directory = ScreenDirectory::Find();
    return directory && directory->Has(name);
}

void Screens::open(const QString& name) const {
    if (has(name))
        ScreenDirectory::Instance().Open(name);
}

#include "moc_ScreenDirectory.cpp"

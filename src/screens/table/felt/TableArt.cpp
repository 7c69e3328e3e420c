#include "screens/table/felt/TableArt.h"

#include "screens/table/felt/TableObjects.h"

QString TableArt::felt(int mode) { return TableObjects::FeltOf(static_cast<GameType>(mode)); }

QString TableArt::rack(int mode) { return TableObjects::RackOf(static_cast<GameType>(mode)); }

#include "moc_TableArt.cpp"

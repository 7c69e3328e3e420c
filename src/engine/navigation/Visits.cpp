#include "engine/navigation/Visits.h"

#include "engine/navigation/Navigation.h"
#include "sdk/core/util/ExceptionText.h"

QString Visits::NameOf(const std::type_info& visit) { return ReadableName(visit.name()).section("::", -1); }

Task<void> Visits::Show(const std::shared_ptr<Controller>& screen, Controller* opener) {
    const Task<void> closed = screen->_closed->GetTask();
    if (!opener) {
        Navigation::Instance().Open(screen);
        return closed;
    }
    screen->_leastPlace = opener->TopPlace();
    opener->OpenAsSub(screen);
    return closed;
}

#include "moc_Visits.cpp"

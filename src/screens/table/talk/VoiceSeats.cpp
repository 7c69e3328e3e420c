#include "screens/table/talk/VoiceSeats.h"

void VoiceSeats::Show(std::vector<VoiceRow> rows) {
    if (rows != _seats.Rows())
        _seats.Set(std::move(rows));
}

#include "moc_VoiceSeats.cpp"

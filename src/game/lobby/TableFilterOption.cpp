#include "game/lobby/TableFilterOption.h"

#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"

#include <QRandomGenerator>

namespace {

// 0 leaves it to the player, 1 is yes, another number is no.
RoomSpecOption FromSpec(const Room& room, int32_t RoomSpecification::* field, bool defaultValue) {
    if (!room.RoomSpec)
        return {true, defaultValue};
    const int32_t value = *room.RoomSpec.*field;
    return {value == 0, value == 1 || (value == 0 && defaultValue)};
}

TableFilterOption::Choice ToChoice(const RoomSpecOption& option) {
    return {option.Enabled        ? FilterChoice::NoOption
            : option.DefaultValue ? FilterChoice::Yes
                                  : FilterChoice::No,
            option.Enabled};
}

FilterChoice FromServer(ServerOption option) {
    return option == ServerOption::True    ? FilterChoice::Yes
           : option == ServerOption::False ? FilterChoice::No
                                           : FilterChoice::NoOption;
}

ServerOption ToServer(const TableFilterOption::Choice& choice) {
    return choice.Value == FilterChoice::Yes  ? ServerOption::True
           : choice.Value == FilterChoice::No ? ServerOption::False
                                              : ServerOption::Unknown;
}

} // namespace

RoomSpecOption RoomSpecOption::HelpGame(const Room& room) { return FromSpec(room, &RoomSpecification::Help, true); }
RoomSpecOption RoomSpecOption::TeamGame(const Room& room) { return FromSpec(room, &RoomSpecification::Team, false); }
RoomSpecOption RoomSpecOption::IncrementalGame(const Room& room) {
    return FromSpec(room, &RoomSpecification::Incremental, true);
}
RoomSpecOption RoomSpecOption::VoiceChatGame(const Room& room) {
    const bool isFixed = room.RoomSpec && room.RoomSpec->VoiceChat != 0;
    return {!isFixed, isFixed}; // any number but 0 is yes
}

TableFilterOption::TableFilterOption(const Room& room)
    : Team(ToChoice(RoomSpecOption::TeamGame(room))),
      Help(ToChoice(RoomSpecOption::HelpGame(room))),
      Inc(ToChoice(RoomSpecOption::IncrementalGame(room))),
      VoiceChat(ToChoice(RoomSpecOption::VoiceChatGame(room))) {
    Bets.push_back({room.MinCost, room.MaxCost});
    int64_t lower = room.MinCost;
    for (const int64_t split : room.BetSplit)
        Bets.push_back({std::exchange(lower, split), split});
    Bets.push_back({lower, room.MaxCost});
}

bool TableFilterOption::Choice::Pick() const {
    return Value == FilterChoice::NoOption ? QRandomGenerator::global()->bounded(2) == 1 : Value == FilterChoice::Yes;
}

std::vector<QString> TableFilterOption::GetBetOptionsText() const {
    std::vector<QString> texts{Localization::Localized("no_option")};
    for (size_t i = 1; i < Bets.size(); ++i)
        texts.push_back(Formats::ChipFormat(Bets[i].Min) + " - " + Formats::ChipFormat(Bets[i].Max));
    return texts;
}

void TableFilterOption::Apply(const RoomTableFilter& saved) {
    BetOptionIndex = std::clamp<int32_t>(saved.Bet, 0, static_cast<int32_t>(Bets.size()) - 1);
    for (const auto& [choice, option] :
         {std::pair(&Inc, saved.Inc), {&Help, saved.Help}, {&Team, saved.Team}, {&VoiceChat, saved.VoiceChat}}) {
        if (choice->Enabled)
            choice->Value = FromServer(option);
    }
}

ChangeTableFilterRequest TableFilterOption::ToRequest() const {
    return {BetOptionIndex, ToServer(Inc), ToServer(Help), ToServer(Team),
            VoiceChat.Enabled ? ToServer(VoiceChat) : ServerOption::Unknown};
}

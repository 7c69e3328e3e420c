#include "standin/desks/LegalDesk.h"

#include "sdk/core/RecordCodec.h"
#include "standin/game/GameServer.h"

struct AcceptedPages {
    bool Tos = false;
    bool Pp = false;

    FIELDS(Tos, Pp)
};
template struct RecordCodec<AcceptedPages>;

// Whoever plays for the first time has agreed to the pages as they are.
void LegalDesk::OnLogin(Account& account, LoginResponse& answer) {
    const auto accepted = Load<AcceptedPages>(account);
    answer.UserLegal.TosUpdated = _server.hasNewTerms && !accepted.Tos;
    answer.UserLegal.PpUpdated = _server.hasNewTerms && !accepted.Pp;
}

bool LegalDesk::Handle(Session& session, const Envelope& request) {
    const auto accept = Read<AcceptLegalRequest>(request);
    if (!accept)
        return false;
    const auto before = Load<AcceptedPages>(*session.account);
    Keep(*session.account, AcceptedPages{before.Tos || accept->UpdateTos, before.Pp || accept->UpdatePp});
    session.Tell(AcceptLegalResponse());
    return true;
}

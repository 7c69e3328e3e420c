#include "game/messages/MessageCodes.h"

#include "game/foundation/util/LongestText.h"
#include "game/messages/AllMessages.h"
#include "sdk/core/util/TypeName.h"

template <class Message> [[gnu::used]] int32_t Listed<Message>::Code() { return Message::Code; }

namespace {

template <class Message> std::shared_ptr<const void> ReadAs(const QByteArray& record) {
    auto message = RecordCodec<Message>::Unpack(record, longestText);
    return message ? std::make_shared<const Message>(std::move(*message)) : nullptr;
}

template <class Message> QByteArray TextOf(const void* message) {
    constexpr std::string_view name = TypeName<Message>();
    return QByteArray(name.data(), name.size()) + ' '
           + RecordCodec<Message>::Text(*static_cast<const Message*>(message));
}

constexpr bool IsEachCodeAlone(std::span<const MessageKind> all) {
    return std::ranges::adjacent_find(all, {}, &MessageKind::Code) == all.end();
}

template <class... Messages> constexpr auto InOrder(MessageList<Messages...>) {
    std::array all{MessageKind{Messages::Code, TypeName<Messages>(), &ReadAs<Messages>, &TextOf<Messages>}...};
    std::ranges::sort(all, {}, &MessageKind::Code);
    return all;
}

template <class... Messages> constexpr auto Heard(MessageList<Messages...> list) {
    static_cast<void>(std::array{&Listed<Messages>::Code...}); // which defines them
    return InOrder(list);
}

constexpr auto requests = InOrder(AllRequests());
static_assert(IsEachCodeAlone(requests));

constexpr auto responses = Heard(AllResponses());
static_assert(IsEachCodeAlone(responses));

const MessageKind* Find(std::span<const MessageKind> all, int32_t code) {
    const auto kind = std::ranges::lower_bound(all, code, {}, &MessageKind::Code);
    return kind != all.end() && kind->Code == code ? &*kind : nullptr;
}

} // namespace

std::span<const MessageKind> MessageKind::Requests() { return requests; }
std::span<const MessageKind> MessageKind::Responses() { return responses; }
const MessageKind* MessageKind::Response(int32_t code) { return Find(responses, code); }

QByteArray MessageKind::RequestText(const Envelope& request) {
    if (request.Code == Envelope::CompositeCode) {
        QByteArray text = "CompositeRequest";
        for (const Envelope& inner : request.Inner())
            text += ' ' + RequestText(inner);
        return text;
    }
    const MessageKind* kind = Find(requests, request.Code);
    const auto message = kind ? kind->Read(request.Record) : nullptr;
    return message ? kind->Text(message.get()) : "unknown " + QByteArray::number(request.Code);
}

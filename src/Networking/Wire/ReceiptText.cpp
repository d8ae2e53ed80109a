/*
 * Turns what became of an order into JSON and back. One template lists the fields for both
 * directions, so the writer and the reader can't drift apart. Both entry points only start it, and
 * its checks therefore hold for receipts that are sent as well as for those that arrive.
 */
#include "Networking/Wire/ReceiptText.h"

#include "Networking/Wire/JsonFields.h"

namespace Ordovan::Networking {

using namespace Match;
namespace {

constexpr std::string_view WordFor(CommandStatus status) {
    switch (status) {
        case CommandStatus::Queued:
            return "queued";
        case CommandStatus::Accepted:
            return "accepted";
        case CommandStatus::NoOp:
            return "noop";
        case CommandStatus::Refused:
            return "refused";
        default:
            return "rejected";
    }
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, CommandReceipt>& receipt) {
    fields.Same("type", std::string_view("command"));
    fields.Object("receipt", [&](JsonFields<W>& inner) {
        inner.Value("sequence", receipt.Sequence);
        inner.Word("status", receipt.Status, WordFor);
        const bool isRefused = receipt.Status == CommandStatus::Refused;
        // Only a refusal may lack an order's number: Accepted with 0 fails, Refused with 0 passes.
        RequireSound(isRefused || receipt.Sequence > 0);
        // None isn't sent: a refusal without a reason has no such field, and a missing field ends
        // up as None again below.
        auto reason = isRefused && receipt.Reason != SafeRefusal::None ? std::optional(receipt.Reason) : std::nullopt;
        if (inner.HasSome("reason", reason)) {
            RequireSound(isRefused);
            inner.Word(
                "reason", *reason, [](SafeRefusal refusal) { return NameOf(refusal); },
                SafeRefusal::InsufficientCredits);
        }
        inner.Fill(receipt.Reason, reason.value_or(SafeRefusal::None));
        if (inner.Has("kind")) {
            inner.Choice("kind", receipt.Kind);
        }
    });
}

}  // namespace

std::string WriteReceipt(const CommandReceipt& receipt) {
    return WriteFields([&](auto& fields) { Describe(fields, receipt); });
}

CommandReceipt ReadReceipt(const Json& json) {
    CommandReceipt receipt;
    ReadFields(json, [&](auto& fields) { Describe(fields, receipt); });
    return receipt;
}

}  // namespace Ordovan::Networking

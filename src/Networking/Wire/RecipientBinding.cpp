/*
 * Judges whether a binding is complete, and describes match stamps and bindings for JSON in both
 * directions. A binding describes its stamp through the stamp's own function, then compares what
 * both sides know already and takes over the session. The templates have their bodies here alone,
 * so the instantiations at the end are what other files link to.
 */
#include "Networking/Wire/RecipientBinding.h"

#include <algorithm>
#include <string_view>

#include "Networking/Wire/JsonFields.h"

namespace Ordovan::Networking {

namespace {

constexpr std::size_t MaxLength = 128;

bool IsPlain(std::string_view text) {
    // The space fails too, as do DEL and all bytes from 128 on, which are negative where char is
    // signed.
    return !text.empty() && text.size() <= MaxLength &&
           std::ranges::all_of(text, [](char sign) { return sign > ' ' && sign <= '~'; });
}

}  // namespace

bool RecipientBinding::IsValid() const {
    return Stamp.IsValid() && IsPlain(ContentIdentity) && IsPlain(RulesVersion) && ViewerTeam >= 1 &&
           ViewerTeam <= Match::CoreLimits::MaxActors && IsPlain(SessionId) &&
           Match::CoreLimits::PositiveId(SessionGeneration);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, Match::MatchStamp>& stamp) {
    fields.Digits("matchUid", stamp.MatchUid);
    fields.Id("epoch", stamp.Epoch);
    fields.Id("generation", stamp.Generation);
    // Comes last, as the stamp is whole only now.
    RequireSound(stamp.IsValid());
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, RecipientBinding>& binding) {
    fields.SameObject("stamp", binding.Stamp, [](auto& inner, auto& stamp) { Describe(inner, stamp); });
    fields.Same("contentIdentity", binding.ContentIdentity);
    fields.Same("rulesVersion", binding.RulesVersion);
    fields.Same("viewerTeam", binding.ViewerTeam);
    fields.Text("sessionId", binding.SessionId, MaxLength);
    fields.Id("sessionGeneration", binding.SessionGeneration);
}

template void Describe(JsonFields<Way::Write>&, const Match::MatchStamp&);
template void Describe(JsonFields<Way::Read>&, Match::MatchStamp&);
template void Describe(JsonFields<Way::Write>&, const RecipientBinding&);
template void Describe(JsonFields<Way::Read>&, RecipientBinding&);

}  // namespace Ordovan::Networking

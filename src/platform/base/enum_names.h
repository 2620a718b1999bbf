#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace ludo {

// How stored and sent texts name an enum member. Most members have no description.
struct EnumMember {
  int64_t number;
  std::string_view name, description;
};

// Names of enum members, for everything that stores, sends or reads them as text. Put the table right below the enum. If the enum's last
// member is missing there, the table doesn't compile:
//
//   enum class RewardType { Coin, Gem, Exp };
//   LUDO_ENUM_NAMES(RewardType, Coin, Gem, Exp)
//
//   enum class Condition { TokenMove, Wait };
//   LUDO_ENUM_DESCRIPTIONS(Condition, (TokenMove, "tokenMove"), (Wait, "wait"))
#define LUDO_ENUM_NAMES(Enum, ...) LUDO_ENUM_TABLE(Enum, LUDO_ENUM_NAME, __VA_ARGS__)
#define LUDO_ENUM_DESCRIPTIONS(Enum, ...) LUDO_ENUM_TABLE(Enum, LUDO_ENUM_PAIR, __VA_ARGS__)

// An enum that has a table of names.
template <class E>
concept NamedEnum = requires(E value) {
  MembersOf(value);
};

// All members in the order of their table.
template <NamedEnum E>
std::span<const EnumMember> EnumMembers() {
  return MembersOf(E{});
}

const EnumMember* FindEnumNumber(std::span<const EnumMember> members, int64_t number);
const EnumMember* FindEnumName(std::span<const EnumMember> members, std::string_view name);
const EnumMember* FindEnumNameIgnoringCase(std::span<const EnumMember> members, std::string_view name);
const EnumMember* FindEnumDescription(std::span<const EnumMember> members, std::string_view description);
std::string EnumNumberName(std::span<const EnumMember> members, int64_t number);

// Whether the enum has a member with this number. Check this for every number that comes from outside.
template <NamedEnum E>
bool IsEnumMember(int64_t number) {
  return FindEnumNumber(EnumMembers<E>(), number) != nullptr;
}

// The member's name, or the decimal number of a value that no member has.
template <NamedEnum E>
std::string EnumName(E value) {
  return EnumNumberName(EnumMembers<E>(), static_cast<int64_t>(value));
}

// The member's description; empty when it has none.
template <NamedEnum E>
std::string_view EnumDescription(E value) {
  const EnumMember* member = FindEnumNumber(EnumMembers<E>(), static_cast<int64_t>(value));
  return member ? member->description : std::string_view();
}

template <class E>
std::optional<E> AsEnum(const EnumMember* member) {
  return member ? std::optional<E>(static_cast<E>(member->number)) : std::nullopt;
}

// The member of exactly this name.
template <NamedEnum E>
std::optional<E> EnumFromName(std::string_view name) {
  return AsEnum<E>(FindEnumName(EnumMembers<E>(), name));
}

// The first member of this name in any letter case.
template <NamedEnum E>
std::optional<E> EnumFromNameIgnoringCase(std::string_view name) {
  return AsEnum<E>(FindEnumNameIgnoringCase(EnumMembers<E>(), name));
}

// The member of exactly this description.
template <NamedEnum E>
std::optional<E> EnumFromDescription(std::string_view description) {
  return AsEnum<E>(FindEnumDescription(EnumMembers<E>(), description));
}

// Whether an enum has a member with this value. The compiler prints such a value by its name, and any other as a cast.
template <auto Value>
constexpr bool IsDeclared() {
  return std::string_view(__PRETTY_FUNCTION__).find("= (") == std::string_view::npos;
}
// Whether no member follows this one. Code that names the last member of an enum can assert it.
template <auto Member>
constexpr bool IsLast = !IsDeclared<static_cast<decltype(Member)>(static_cast<int64_t>(Member) + 1)>();

constexpr int64_t HighestNumber(std::span<const EnumMember> members) { return std::ranges::max(members, {}, &EnumMember::number).number; }

#define LUDO_ENUM_TABLE(Enum, Entry, ...)                                                                                         \
  inline std::span<const ::ludo::EnumMember> MembersOf(Enum) {                                                                    \
    using enum Enum;                                                                                                              \
    static constexpr ::ludo::EnumMember members[] = {LUDO_FOR_EACH(Entry, __VA_ARGS__)};                                          \
    static_assert(::ludo::IsLast<static_cast<Enum>(::ludo::HighestNumber(members))>, "the last member of " #Enum " has no name"); \
    return members;                                                                                                               \
  }
#define LUDO_ENUM_NAME(member) {static_cast<int64_t>(member), #member, {}},
#define LUDO_ENUM_PAIR(pair) LUDO_ENUM_PAIR_ENTRY pair
#define LUDO_ENUM_PAIR_ENTRY(member, description) {static_cast<int64_t>(member), #member, description},

// Expands Macro(x) for each further argument, up to 256 of them.
#define LUDO_FOR_EACH(Macro, ...) __VA_OPT__(LUDO_EXPAND(LUDO_FOR_EACH_STEP(Macro, __VA_ARGS__)))
#define LUDO_FOR_EACH_STEP(Macro, first, ...) Macro(first) __VA_OPT__(LUDO_FOR_EACH_AGAIN LUDO_PARENTHESES(Macro, __VA_ARGS__))
#define LUDO_FOR_EACH_AGAIN() LUDO_FOR_EACH_STEP
#define LUDO_PARENTHESES ()
#define LUDO_EXPAND(...) LUDO_EXPAND_64(LUDO_EXPAND_64(LUDO_EXPAND_64(LUDO_EXPAND_64(__VA_ARGS__))))
#define LUDO_EXPAND_64(...) LUDO_EXPAND_16(LUDO_EXPAND_16(LUDO_EXPAND_16(LUDO_EXPAND_16(__VA_ARGS__))))
#define LUDO_EXPAND_16(...) LUDO_EXPAND_4(LUDO_EXPAND_4(LUDO_EXPAND_4(LUDO_EXPAND_4(__VA_ARGS__))))
#define LUDO_EXPAND_4(...) LUDO_EXPAND_1(LUDO_EXPAND_1(LUDO_EXPAND_1(LUDO_EXPAND_1(__VA_ARGS__))))
#define LUDO_EXPAND_1(...) __VA_ARGS__

}  // namespace ludo

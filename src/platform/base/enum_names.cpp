/*
 * Searches the tables of enum members by number, name or description for the templates in the
 * header. Each search goes through one helper that walks the table from the front, so the first
 * match wins when several members share a value.
 */
#include "platform/base/enum_names.h"

#include <algorithm>

#include "platform/base/unicode.h"

namespace ludo {
namespace {

template <class Test>
const EnumMember* FindMember(std::span<const EnumMember> members, Test test) {
  auto found = std::ranges::find_if(members, test);
  // The result points into the caller's table and is valid only as long as that table.
  return found == members.end() ? nullptr : &*found;
}

}  // namespace

const EnumMember* FindEnumNumber(std::span<const EnumMember> members, int64_t number) {
  return FindMember(members, [&](const EnumMember& member) { return member.number == number; });
}

const EnumMember* FindEnumName(std::span<const EnumMember> members, std::string_view name) {
  return FindMember(members, [&](const EnumMember& member) { return member.name == name; });
}

const EnumMember* FindEnumNameIgnoringCase(std::span<const EnumMember> members, std::string_view name) {
  return FindMember(members, [&](const EnumMember& member) { return EqualsIgnoringCase(member.name, name); });
}

const EnumMember* FindEnumDescription(std::span<const EnumMember> members, std::string_view description) {
  // Members without a description hold an empty one, so an empty text would otherwise match the
  // first of them.
  if (description.empty()) return nullptr;
  return FindMember(members, [&](const EnumMember& member) { return member.description == description; });
}

std::string EnumNumberName(std::span<const EnumMember> members, int64_t number) {
  const EnumMember* member = FindEnumNumber(members, number);
  return member ? std::string(member->name) : std::to_string(number);
}

}  // namespace ludo

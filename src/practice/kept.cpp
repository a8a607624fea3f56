/*
 * Moves the single numbers and flags of a message into a map of ints and back through reflection,
 * so no message needs code of its own. Fields of other types, such as text, are passed over in
 * both directions.
 */
#include "practice/kept.h"

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

// Added to a field's number, this is the key for the upper half of a 64-bit value.
constexpr int upperHalf = 1000;

void keep(std::map<int, int>& kept, const Message& told) {
  const auto& values = *told.GetReflection();
  for (int i = 0; i < told.GetDescriptor()->field_count(); ++i) {
    const FieldDescriptor* const field = told.GetDescriptor()->field(i);
    if (field->is_repeated()) continue;
    // The upper half goes in any case, so none is left from an earlier value. An unset field loses
    // its lower half too, and recall then leaves it alone.
    kept.erase(field->number() + upperHalf);
    if (!values.HasField(told, field)) kept.erase(field->number());
    else if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT32) kept[field->number()] = values.GetInt32(told, field);
    else if (field->cpp_type() == FieldDescriptor::CPPTYPE_UINT32)
      kept[field->number()] = static_cast<int>(values.GetUInt32(told, field));
    else if (field->cpp_type() == FieldDescriptor::CPPTYPE_BOOL) kept[field->number()] = values.GetBool(told, field);
    else if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT64) {
      kept[field->number()] = static_cast<int>(values.GetInt64(told, field));
      kept[field->number() + upperHalf] = static_cast<int>(values.GetInt64(told, field) >> 32);
    }
  }
}

void recall(const std::map<int, int>& kept, Message& told) {
  const auto& values = *told.GetReflection();
  for (const auto& [number, value] : kept) {
    const FieldDescriptor* const field = told.GetDescriptor()->FindFieldByNumber(number);
    // The key of an upper half names no field as long as field numbers stay below 1000, so it is
    // skipped here.
    if (!field || field->is_repeated()) continue;
    if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT32) values.SetInt32(&told, field, value);
    if (field->cpp_type() == FieldDescriptor::CPPTYPE_UINT32) values.SetUInt32(&told, field, value);
    if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT64) {
      const auto upper = kept.find(number + upperHalf);
      // The lower half passes through an unsigned type, or its sign would flood the upper one:
      // 3'000'000'000 is kept as -1'294'967'296 and 0.
      values.SetInt64(&told, field, upper == kept.end() ? value : std::int64_t(upper->second) << 32 | std::uint32_t(value));
    }
    if (field->cpp_type() == FieldDescriptor::CPPTYPE_BOOL) values.SetBool(&told, field, value != 0);
  }
}

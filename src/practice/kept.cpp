#include "practice/kept.h"

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

void keep(std::map<int, int>& kept, const Message& told) {
  const auto& values = *told.GetReflection();
  for (int i = 0; i < told.GetDescriptor()->field_count(); ++i) {
    const FieldDescriptor* const field = told.GetDescriptor()->field(i);
    if (field->is_repeated()) continue;
    if (!values.HasField(told, field))
      kept.erase(field->number());
    else if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT32)
      kept[field->number()] = values.GetInt32(told, field);
    else if (field->cpp_type() == FieldDescriptor::CPPTYPE_UINT32)
      kept[field->number()] = static_cast<int>(values.GetUInt32(told, field));
    else if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT64)
      kept[field->number()] = static_cast<int>(values.GetInt64(told, field));
    else if (field->cpp_type() == FieldDescriptor::CPPTYPE_BOOL)
      kept[field->number()] = values.GetBool(told, field);
  }
}

void recall(const std::map<int, int>& kept, Message& told) {
  const auto& values = *told.GetReflection();
  for (const auto& [number, value] : kept) {
    const FieldDescriptor* const field = told.GetDescriptor()->FindFieldByNumber(number);
    if (!field || field->is_repeated()) continue;
    if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT32) values.SetInt32(&told, field, value);
    if (field->cpp_type() == FieldDescriptor::CPPTYPE_UINT32) values.SetUInt32(&told, field, value);
    if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT64) values.SetInt64(&told, field, value);
    if (field->cpp_type() == FieldDescriptor::CPPTYPE_BOOL) values.SetBool(&told, field, value != 0);
  }
}

// Reading the XML files that ship with the client. Not for screens: it brings a library's header along.
#pragma once
#include <pugixml.hpp>
#include <string_view>

#include "engine/geometry.h"

// Reports a broken file in one line with its place; what could be read stays usable.
bool readXml(std::string_view path, pugi::xml_document&);
// "file:line" of an element, for messages about its content.
std::string xmlPlace(std::string_view path, const pugi::xml_node&);

Colour parseColour(std::string_view text, Colour otherwise = {});  // "r-g-b-a"
// Numbers separated by blanks; those that are missing stay as they were.
void parseNumbers(const char* text, std::initializer_list<float*> numbers);

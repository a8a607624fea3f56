// Reads XML files that ship with the client. Screens don't include this header: it pulls in a library.
#pragma once
#include <pugixml.hpp>
#include <string_view>

#include "engine/geometry.h"

// Reads a file. An error is reported with its line; the elements before it can still be used.
bool readXml(std::string_view path, pugi::xml_document&);
// "file:line" of an element, for messages about its content.
std::string xmlPlace(std::string_view path, const pugi::xml_node&);

Colour parseColour(std::string_view text, Colour otherwise = {});  // "r-g-b-a"
// Reads numbers separated by spaces. Missing ones leave their variables unchanged.
void parseNumbers(const char* text, std::initializer_list<float*> numbers);

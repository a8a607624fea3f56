#include "engine/skin.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <map>
#include <set>
#include <sstream>
#include <vector>

#include "engine/art.h"
#include "engine/files.h"
#include "engine/from_files.h"
#include "engine/log.h"
#include "engine/node.h"
#include "engine/xml.h"

namespace {

constexpr const char* file = "skin/skin.xml";

// A picture of the operator's, and the layouts in which it is used; none: in all.
struct Art {
  // Names of nodes, compared with the node and its ancestors in artInPlaceOf().
  std::set<std::string> layouts;
  Piece piece;
};

struct Skin {
  std::map<std::string, Piece, std::less<>> pieces;
  std::map<std::string, std::vector<Art>, std::less<>> art;  // by the name of the piece that it replaces
  std::map<std::string, TextLook, std::less<>> texts;
  // Changes even in a constant Skin: standInFor() stores here what it derives from a family.
  mutable std::map<std::string, StandIn, std::less<>> standIns;
  // Kept in file order, and the first prefix that matches wins, so a longer prefix must stand
  // before a shorter one that it begins with.
  std::vector<std::pair<std::string, StandIn>> families;  // for all paths with this prefix

  Skin() {
    pugi::xml_document document;
    readXml(file, document);
    for (const pugi::xml_node& entry : document.document_element()) read(entry);
  }

  // Returns nullptr if there is no such drawing; pieceOf() then gives an empty piece, which read()
  // doesn't store.
  const Picture* ours(const pugi::xml_node& entry, const char* attribute) {
    const std::string name = entry.attribute(attribute).value();
    const Picture* picture = findPicture("skin/" + name + ".png");
    if (!picture) reportProblem(xmlPlace(file, entry), ": there is no drawing \"", name, "\"");
    return picture;
  }

  // The picture with the entry's insets. If they are larger than the picture, it is scaled as a whole.
  static Piece pieceOf(const Picture* picture, const pugi::xml_node& entry) {
    Painter::Insets edges;
    parseNumbers(entry.attribute("inset").value(), {&edges.left, &edges.top, &edges.right, &edges.bottom});
    if (!picture) return {};
    const Size size = picture->size;
    // Opposite edges may fill the picture exactly, but not overlap: insets of 24 left and right in
    // a picture 40 wide make 48, and all four edges become 0.
    if (edges.left + edges.right > size.width || edges.top + edges.bottom > size.height) {
      reportProblem(xmlPlace(file, entry), ": the edges of this piece are larger than ", nameInLog(picture->file));
      edges = {};
    }
    return {picture, edges, entry.attribute("name").value(), entry.attribute("light").as_bool()};
  }

  void read(const pugi::xml_node& entry) {
    const std::string_view kind = entry.name();
    if (kind == "piece") {
      if (const Piece piece = pieceOf(ours(entry, "picture"), entry); piece.picture)
        pieces[entry.attribute("name").value()] = piece;
    } else if (kind == "text") {
      texts[entry.attribute("name").value()] = {entry.attribute("font").as_int(1), entry.attribute("size").as_float(22),
                                                parseColour(entry.attribute("colour").value())};
    } else if (kind == "art") {
      const auto piece = pieces.find(entry.attribute("piece").value());
      if (piece == pieces.end()) {
        reportProblem(xmlPlace(file, entry), ": there is no piece \"", entry.attribute("piece").value(), "\"");
      } else if (const Picture* picture = findPicture(entry.attribute("path").value())) {
        // Splits the names at white space. Without the attribute the set stays empty, which means
        // all layouts.
        std::istringstream layouts(entry.attribute("in").value());
        art[piece->first].push_back({{std::istream_iterator<std::string>(layouts), {}}, pieceOf(picture, entry)});
      }
    } else if (kind == "picture") {
      StandIn standIn;
      standIn.text = entry.attribute("text").value();
      standIn.name = entry.attribute("name").value();
      standIn.colour = parseColour(entry.attribute("colour").value(), {255, 236, 200, 255});
      // If an entry names both a file and a piece, the file counts.
      if (entry.attribute("file")) {
        standIn.picture = ours(entry, "file");
      } else if (entry.attribute("piece")) {
        const auto piece = pieces.find(entry.attribute("piece").value());
        if (piece != pieces.end()) standIn.piece = &piece->second;
        else reportProblem(xmlPlace(file, entry), ": there is no piece \"", entry.attribute("piece").value(), "\"");
      }
      std::string path = entry.attribute("path").value();
      // A star at the end makes the entry a family: "vip*" is kept as the prefix "vip". Other
      // paths must match as a whole, and of equal ones the last counts.
      if (path.ends_with('*')) {
        path.pop_back();
        families.emplace_back(std::move(path), std::move(standIn));
      } else {
        standIns[path] = std::move(standIn);
      }
    } else {
      reportProblem(xmlPlace(file, entry), ": unknown element \"", kind, "\"");
    }
  }
};

const Skin& skin() {
  static FromFiles<Skin> loaded([] { return Skin(); });
  return *loaded;
}

template <class Value>
const Value* find(const std::map<std::string, Value, std::less<>>& entries, std::string_view name) {
  const auto found = entries.find(name);
  return found == entries.end() ? nullptr : &found->second;
}

}  // namespace

// Searches from the node outwards, so art for the nearest layout wins over art for one further
// out, and within one layout the first in the file. Art for all layouts is used only if no
// ancestor has a match.
const Piece* artInPlaceOf(const Piece& piece, const Node& node) {
  const auto drawn = skin().art.find(piece.name);
  if (drawn == skin().art.end()) return nullptr;
  for (const Node* around = &node; around; around = around->parent())
    for (const Art& art : drawn->second)
      if (art.layouts.contains(around->name)) return &art.piece;
  const auto everywhere = std::ranges::find_if(drawn->second, [](const Art& art) { return art.layouts.empty(); });
  return everywhere == drawn->second.end() ? nullptr : &everywhere->piece;
}

const Piece* skinPiece(std::string_view name) { return find(skin().pieces, name); }
const StandIn* standInFor(std::string_view path) {
  if (const StandIn* own = find(skin().standIns, path)) return own;
  const auto& families = skin().families;
  const auto family = std::ranges::find_if(families, [&](const auto& entry) { return path.starts_with(entry.first); });
  if (family == families.end()) return nullptr;
  const auto& [beginning, standIn] = *family;
  const std::size_t place = standIn.text.find('*');
  if (place == standIn.text.npos) return &standIn;
  // The number in the path is shown as well: "vip12.png" says "V12".
  const std::string_view rest = path.substr(beginning.size());
  const std::string_view number = rest.substr(0, rest.find_first_not_of("0123456789"));
  if (number.empty()) return nullptr;
  // Changes a copy under the full path, so that the family keeps its star for other numbers. The
  // returned pointer stays valid when more entries are added to the map.
  StandIn& numbered = skin().standIns[std::string(path)] = standIn;
  numbered.text.replace(place, 1, number);
  return &numbered;
}
const TextLook& textLook(std::string_view name) {
  // An unknown name gets the default look, so callers needn't check; it is static because a
  // reference to it is returned.
  static const TextLook plain;
  const TextLook* look = find(skin().texts, name);
  return look ? *look : plain;
}

/*
 * Builds animation and particle nodes from two data files, each read into a table that all calls
 * share. A clip's numbers come from JSON and its sheet from a picture with the same path; an
 * "Effect_Action/" clip without a picture is replaced by light effects of the same size and
 * length. Particle presets come from XML and are converted to other units while they are read.
 * Unknown names are reported, and the caller still gets a node.
 */
#include "base/effects.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <nlohmann/json.hpp>
#include <string>
#include <unordered_map>

#include "base/debug_switches.h"
#include "base/light_effects.h"
#include "engine/files.h"
#include "engine/from_files.h"
#include "engine/log.h"
#include "engine/particles.h"
#include "engine/picture.h"
#include "engine/xml.h"

namespace {

// --- The clip table

using Clips = std::unordered_map<std::string, FrameClip>;
using nlohmann::json;

// Converts x, y, width, height and time of a frame. The table counts y from the top of the drawing area, and time in sixtieths of
// a second.
FrameClip::Frame frameOf(const std::array<float, 5>& numbers) {
  // Gives the frame's lower edge counted from the bottom: y 40 and height 100 become clipArea -
  // 140. A time of 6 becomes 0.1 seconds.
  const auto& [x, y, width, height, time] = numbers;
  return {{x, clipArea - y - height, width, height}, time / 60};
}

// One form of the table holds whole clips: "<path>": {"mwc": columns, "mhc": rows, "mw": cell width, "mh": cell height,
// "group": [[x, y, width, height, time], ...]}
FrameClip readClip(const json& entry) {
  // at() throws if a key is missing; attempt() in readClips() then reports the entry and goes on
  // with the next.
  FrameClip clip{.columns = std::max(entry.at("mwc").get<int>(), 1), .cell = {entry.at("mw"), entry.at("mh")}};
  for (const auto& frame : entry.at("group")) clip.frames.push_back(frameOf(frame));
  return clip;
}

// The other form holds single frames, numbered in their order: {"fn": path, "x": ..., "sizew": width, ...}
void readFrame(const json& row, Clips& clips) {
  // All numbers are read before `clips` is touched, so that a faulty row can't leave an empty clip
  // behind.
  const FrameClip::Frame frame = frameOf({row.at("x"), row.at("y"), row.at("sizew"), row.at("sizeh"), row.at("time")});
  const Size cell{row.at("max_w"), row.at("max_h")};
  const int columns = std::max(row.at("max_w_count").get<int>(), 1);
  FrameClip& clip = clips[row.at("fn")];
  // Each row repeats the columns and the cell size of its clip; the last row read decides.
  clip.columns = columns;
  clip.cell = cell;
  clip.frames.push_back(frame);
}

// A table may mix both forms. If a clip has both, the whole one is used. Entries that can't be read are skipped.
Clips readClips() {
  constexpr const char* file = "effects/Effect_LL_Ani.json";
  Clips clips, ofFrames;
  // Confines a JSON error to one step: inside the loops it costs one entry, around the whole it
  // ends the reading but keeps the clips found so far.
  const auto attempt = [](const std::string& what, auto read) {
    try {
      read();
    } catch (const json::exception& error) {
      reportProblem(what, ": ", error.what());
    }
  };
  attempt(file, [&] {
    // A file that can't be read becomes an empty text, which the parser rejects, so the failure is
    // reported and no clips result.
    const json table = json::parse(readFile(file).value_or(""));
    std::multimap<int, const json*> frames;  // by number: the file may list them in another order
    for (const auto& [key, entry] : table.items())
      attempt(std::string(file) + ", " + key, [&] {
        // The keys are text, where "10" sorts before "2", so they are converted to numbers. The
        // pointers lead into `table`, which has to live until the second loop is done.
        if (entry.contains("fn")) frames.emplace(std::atoi(key.c_str()), &entry);
        else clips[key] = readClip(entry);
      });
    for (const auto& [number, frame] : frames)
      attempt(std::string(file) + ", " + std::to_string(number), [&] { readFrame(*frame, ofFrames); });
  });
  // merge() takes over only paths that `clips` lacks, which is how a whole clip wins over single
  // frames.
  clips.merge(ofFrames);
  return clips;
}

// --- Particles

std::map<std::string, ParticlePreset, std::less<>> readPresets() {
  constexpr const char* file = "particles/presets.xml";
  constexpr float thousandth = 0.001f, power = 2.5f;
  std::map<std::string, ParticlePreset, std::less<>> presets;
  pugi::xml_document document;
  readXml(file, document);
  for (const pugi::xml_node& entry : document.document_element().children("particle")) {
    // Both ends are multiplied by the unit: a life from 500 to 1500 becomes 0.5 to 1.5 seconds.
    const auto pair = [&](const char* name, float unit = 1) {
      ParticlePreset::Range range;
      parseNumbers(entry.attribute(name).value(), {&range.from, &range.to});
      return ParticlePreset::Range{range.from * unit, range.to * unit};
    };
    // Channels and strength are percentages, 100 if absent: 50 becomes 127 and 100 becomes 255.
    // They are clamped first, because converting a float that doesn't fit into a byte is
    // undefined.
    const auto light = [&](const char* name) {
      float r = 100, g = 100, b = 100;
      parseNumbers(entry.attribute(name).value(), {&r, &g, &b});
      const auto channel = [](float share) { return static_cast<std::uint8_t>(std::clamp(share, 0.f, 100.f) * 2.55f); };
      return Colour{channel(r), channel(g), channel(b), channel(entry.attribute("strength").as_float(100))};
    };
    // The creation speed counts per thousandth of a second, so 0.05 becomes a rate of 50.
    ParticlePreset preset{.picture = entry.attribute("img").value(),
                          .size = entry.attribute("initsize").as_float(1) * entry.attribute("unit").as_float(1),
                          .rate = entry.attribute("createspeed").as_float() / thousandth,
                          .life = pair("life", thousandth),
                          .x = pair("initposx"),
                          .y = pair("initposy"),
                          .speedX = pair("initspeedx"),
                          .speedY = pair("initspeedy"),
                          .forceX = pair("powerx", power),
                          .forceY = pair("powery", power),
                          .first = light("rgb"),
                          .last = light("rgb2")};
    // Key times are scaled like the life, 250 to 0.25, and the keys stay in the order of the file.
    for (const pugi::xml_node& key : entry.children("key"))
      preset.path.push_back(
          {key.attribute("t").as_float() * thousandth, {key.attribute("x").as_float(), key.attribute("y").as_float()}});
    // If a name occurs twice, the later preset replaces the earlier.
    presets[entry.attribute("name").value()] = std::move(preset);
  }
  return presets;
}

const Picture* sheetOf(std::string_view clip) { return findPicture("res/NewEffect/" + std::string(clip) + ".png"); }

}  // namespace

// The pointer leads into the shared table and mustn't be used beyond that table's life.
const FrameClip* Effect_LL_Ani(std::string_view path) {
  static FromFiles<Clips> clips(readClips);
  const auto found = clips->find(std::string(path));
  return found == clips->end() ? nullptr : &found->second;
}

// False also for a clip that load_Ani2D() would show as a glow or burst, since that has no
// picture.
bool isDrawn(std::string_view clip) { return Effect_LL_Ani(clip) && sheetOf(clip); }

Held<Node> load_Ani2D(std::string_view path, int repeat, bool removeAtEnd, std::function<void()> onEnd) {
  Held<Moving> moving;
  const FrameClip* const clip = Effect_LL_Ani(path);
  if (!clip) reportProblem("there is no clip \"", path, '"');
  // With NO_ANI, `moving` stays empty as it does for an unknown clip, and the Animation is created
  // without anything to show.
  if (clip && !NO_ANI) {
    if (const Picture* sheet = sheetOf(path)) moving = make<FrameSprite>(*clip, *sheet);
    else if (path.starts_with("Effect_Action/") && !clip->frames.empty()) {
      moving = repeat < 0 ? circlingGlow(clip->cell, clip->seconds()) : burst(clip->cell, clip->seconds());
      // Moves the light from the clip's middle to the middle of its first frame: x 100 and width
      // 60 give 130 - clipArea / 2. A frame in the centre of the drawing area gives 0.
      const Rect& place = clip->frames[0].place;
      moving->setPosition(place.x + place.width / 2 - clipArea / 2, place.y + place.height / 2 - clipArea / 2);
    }
  }
  // Only the sign of `repeat` matters: 3 plays once, just as 0 does.
  return make<Animation>(moving, Playing{repeat < 0, removeAtEnd, std::move(onEnd)});
}

Held<Node> Create_Particle(std::string_view name, float factor) {
  static FromFiles presets(readPresets);
  const auto found = presets->find(name);
  if (found == presets->end()) {
    reportProblem("there is no particle preset \"", name, "\"");
    return make<Node>();
  }
  // A copy, so that the factor doesn't add up in the shared preset from call to call.
  ParticlePreset preset = found->second;
  preset.size *= factor;
  return make<Emitter>(std::move(preset));
}

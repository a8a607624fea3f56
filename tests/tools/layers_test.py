"""Checks that src/ only includes what its layers allow: see src/README.md."""
import pathlib
import re
import unittest

SOURCE = pathlib.Path(__file__).parents[2] / "src"
ALLOWED = {
    "engine": {"engine"},
    "base": {"engine", "base", "proto"},
    "state": {"engine", "base", "state", "proto"},
    "screens": {"engine", "base", "state", "screens"},
    "practice": {"engine", "base", "state", "practice", "proto"},
}


def may_include(file, header):
    layer, *inside = file.split("/")
    other, *path = header.split("/")
    # Headers inside a feature's folder are private to it, except those of the kit.
    is_private = other == "screens" and len(path) > 1 and path[0] not in ("kit", inside[0])
    return other in ALLOWED[layer] and not is_private


class Layers(unittest.TestCase):
    def test_includes(self):
        files = [path for path in SOURCE.glob("*/**/*") if path.suffix in (".h", ".cpp")]
        self.assertGreater(len(files), 1000)
        wrong = []
        for path in files:
            file = path.relative_to(SOURCE).as_posix()
            for header in re.findall(r'^#include "([^"]*/[^"]*)"', path.read_text(encoding="utf-8"), re.MULTILINE):
                if not may_include(file, header):
                    wrong.append(f"{file} includes {header}")
        self.assertEqual(wrong, [])


if __name__ == "__main__":
    unittest.main()

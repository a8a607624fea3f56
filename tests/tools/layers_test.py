"""Checks that src/ only includes what its layers allow (see src/README.md), and <algorithm> where it is needed."""
import functools
import pathlib
import re
import unittest

SOURCE = pathlib.Path(__file__).parents[2] / "src"
ALLOWED = {
    "engine": {"engine"},
    "base": {"engine", "base", "proto"},
    "world": {"engine", "base", "world"},
    "state": {"engine", "base", "world", "state", "proto"},
    "screens": {"engine", "base", "world", "state", "screens"},
    "practice": {"engine", "base", "world", "state", "practice", "proto"},
}


def may_include(file, header):
    layer, *inside = file.split("/")
    other, *path = header.split("/")
    # Headers inside a feature's folder are private to it, except those of the kit.
    is_private = other == "screens" and len(path) > 1 and path[0] not in ("kit", inside[0])
    return other in ALLOWED[layer] and not is_private


@functools.cache
def read(file):
    path = SOURCE / file
    return path.read_text(encoding="utf-8") if path.exists() else ""  # the headers of the protocol are generated


@functools.cache
def headers_in(file):
    return re.findall(r'^#include "([^"]*/[^"]*)"', read(file), re.MULTILINE)


# Also of what the file includes.
@functools.cache
def includes_algorithms(file):
    return "#include <algorithm>" in read(file) or any(map(includes_algorithms, headers_in(file)))


class Layers(unittest.TestCase):
    def setUp(self):
        paths = [path for path in SOURCE.glob("*/**/*") if path.suffix in (".h", ".cpp")]
        self.files = [path.relative_to(SOURCE).as_posix() for path in paths]
        self.assertGreater(len(self.files), 1000)

    def test_includes(self):
        wrong = [f"{file} includes {header}" for file in self.files for header in headers_in(file)
                 if not may_include(file, header)]
        self.assertEqual(wrong, [])

    def test_algorithms(self):
        """Other headers of the standard library bring them along, but not with every compiler."""
        names = r"\bstd::(ranges::)?(clamp|generate|(find|count|remove|replace)(_if)?|\w*sort|\w+_(of|bound|element))\("
        wrong = [file for file in self.files if re.search(names, read(file)) and not includes_algorithms(file)]
        self.assertEqual(wrong, [])


if __name__ == "__main__":
    unittest.main()

"""Merges small tables by tools/merge_tables.py."""
import os
import subprocess
import tempfile
import unittest

TOOL = os.path.join(os.path.dirname(__file__), "../../tools/merge_tables.py")
BEFORE = "id,name,,\n1,oak,3,4\n2,elm,5,6\n"


class MergeTables(unittest.TestCase):
    def merge(self, ours, theirs):
        """Returns the merged table, and whether git has to report a conflict."""
        with tempfile.TemporaryDirectory() as folder:
            paths = [os.path.join(folder, name) for name in ("before", "ours", "theirs")]
            for path, content in zip(paths, (BEFORE, ours, theirs)):
                with open(path, "w", encoding="utf-8", newline="") as file:
                    file.write(content)
            run = subprocess.run([TOOL, *paths, "trees"], stderr=subprocess.PIPE, check=False)
            with open(paths[1], encoding="utf-8", newline="") as file:
                return file.read(), run.returncode != 0

    def test_merges(self):
        for what, ours, theirs, merged, clashes in (
            ("columns without a name keep their values", BEFORE, BEFORE, BEFORE, False),
            ("each side changes a cell of the same row", "id,name,,\n1,oak,7,4\n2,elm,5,6\n", "id,name,,\n1,oak,3,8\n2,elm,5,6\n",
             "id,name,,\n1,oak,7,8\n2,elm,5,6\n", False),
            ("each side adds a row, one also removes one", BEFORE + "3,fir,1,1\n", "id,name,,\n1,oak,3,4\n10,yew,2,2\n",
             "id,name,,\n1,oak,3,4\n3,fir,1,1\n10,yew,2,2\n", False),
            ("one side adds a column", "id,name,,,age\n1,oak,3,4,90\n2,elm,5,6,80\n", "id,name,,\n1,oak,3,4\n2,ash,5,6\n",
             "id,name,,,age\n1,oak,3,4,90\n2,ash,5,6,80\n", False),
            ("both change the same cell", "id,name,,\n1,yew,3,4\n2,elm,5,6\n", "id,name,,\n1,fir,3,4\n2,elm,5,6\n",
             "id,name,,\n1,yew,3,4\n2,elm,5,6\n", True),
        ):
            with self.subTest(what):
                self.assertEqual(self.merge(ours, theirs), (merged, clashes))


if __name__ == "__main__":
    unittest.main()

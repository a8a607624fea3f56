#!/usr/bin/env python3
"""Merges two versions of a data table by row and column. Git uses it after this command:
    git config merge.tables.driver "tools/merge_tables.py %O %A %B %P"
If both versions have changed the same cell, ours is kept, the cell is reported, and the merge counts as a conflict."""
import codecs
import csv
import sys


def is_marked(path):
    """Returns whether the file begins with the mark by which spreadsheet programs recognise UTF-8."""
    with open(path, "rb") as file:
        return file.read(3) == codecs.BOM_UTF8


def read(path):
    """Returns the columns, and the rows by key. A column is its name, and how many columns before it have the same name: in some
    tables, several have none."""
    with open(path, encoding="utf-8-sig", newline="") as file:
        rows = [row for row in csv.reader(file) if row]
    header = rows[0] if rows else []
    columns = [(name, header[:place].count(name)) for place, name in enumerate(header)]
    return columns, {row[0]: dict(zip(columns, row)) for row in rows[1:]}


def merged(base, ours, theirs, tell):
    """Returns the value of the side that has changed it."""
    if ours is None or theirs is None or ours == theirs:
        return theirs if ours is None else ours
    if base is not None and ours == base:
        return theirs
    if base is None or theirs != base:
        tell(ours, theirs)
    return ours


def order(key):
    try:
        return 0, float(key), ""
    except ValueError:
        return 1, 0, key


def main(base_path, ours_path, theirs_path, name):
    (old_columns, old), (our_columns, ours), (their_columns, theirs) = map(read, (base_path, ours_path, theirs_path))
    columns = [c for c in our_columns if c in their_columns or c not in old_columns]
    columns += [c for c in their_columns if c not in our_columns and c not in old_columns]
    clashes = 0

    def tell(key, column, mine, other):
        nonlocal clashes
        clashes += 1
        print(f"{name}: row {key}, {column[0]}: kept {mine!r}, not {other!r}", file=sys.stderr)

    rows = []
    for key in sorted(ours.keys() | theirs.keys(), key=order):
        mine, other, before = ours.get(key), theirs.get(key), old.get(key, {})
        if before and None in (mine, other):
            left = mine or other
            if all(left.get(column, value) == value for column, value in before.items()):
                continue  # removed by one, unchanged by the other
        mine, other = mine or {}, other or {}
        rows.append([merged(before.get(c), mine.get(c), other.get(c), lambda a, b, c=c: tell(key, c, a, b)) or ""
                     for c in columns])
    encoding = "utf-8-sig" if is_marked(ours_path) else "utf-8"
    with open(ours_path, "w", encoding=encoding, newline="") as file:
        writer = csv.writer(file, lineterminator="\n")
        writer.writerow(name for name, _ in columns)
        writer.writerows(rows)
    return 1 if clashes else 0


if __name__ == "__main__":
    sys.exit(main(*sys.argv[1:5]))

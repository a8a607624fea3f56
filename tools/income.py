#!/usr/bin/env python3
"""Writes the experience that rewards bring at each level into the tables, and the gold that goes with it. Run it without arguments
when the levels, the monsters or a number below have changed:

    tools/income.py

A reward is worth a number of minutes of hunting at the hero's level. A minute never counts for more than a tenth of that level, and
for rewards that are limited by day, not for less than a fortieth.
"""
import csv, io, os

KILLS_A_MINUTE = 18  # monsters that a hero kills per minute at the place that `exp` recommends to him
LONG_LEVELS = 150  # from this level on, hunting takes HOURS_A_LEVEL at most for each level
HOURS_A_LEVEL = 3
GOLD = 40  # that a monster leaves on average for each of its levels, up to LAST_PRICES: see src/practice/income.h
LAST_PRICES = 85

# Minutes of hunting that rewards are worth. These are limited by day:
DAILY_TASK = RING = 1
STORY_STAGE = 3 / 4
TOWER_FLOOR = 1 / 3  # at the level at which the tower opens
EXPERIENCE_DUNGEON = 6
# These come without limit:
HOUR_OF_STANDING = 1
FULL_BEAD = 2
GOLD_OF_AN_HOUR_AWAY = 2
# While the player is away, his hero slays a monster at the interval in row 278 of `quanju`, in seconds.

TABLES = os.path.join(os.path.dirname(__file__), '../res/tables')


def read(name):
    """Returns the header, and the rows as dictionaries by column. The keys of columns without a name are their numbers."""
    with open(f'{TABLES}/{name}.csv', encoding='utf-8', newline='') as file:
        header, *rows = csv.reader(io.StringIO(file.read()))
    keys = [column or place for place, column in enumerate(header, 1)]
    return header, [dict(zip(keys, row)) for row in rows]


def write(name, header, rows):
    with open(f'{TABLES}/{name}.csv', 'w', encoding='utf-8', newline='') as file:
        csv.writer(file, lineterminator='\n').writerows([header, *(row.values() for row in rows)])


def fill(name, level, amounts):
    """Writes the columns in `amounts`, by a function of the level that the row has in the column `level`."""
    header, rows = read(name)
    for row in rows:
        row.update({column: amount(int(row[level])) for column, amount in amounts.items()})
    write(name, header, rows)


def rounded(amount):
    return max(1, round(float(f'{amount:.3g}')))


levels = {int(row['等级|nLevel']): row for row in read('exp')[1] if row['职业'] == '0'}
monsters = {row['编号']: row for row in read('monster')[1]}
highest = max(levels)


def needed(level):
    return int(levels[min(level, highest - 1)]['升级所需经验|i64NeedExp'])  # the highest level needs no experience


def brings(monster):
    return int(monsters[monster]['Experience'])


def write_monsters():
    """Writes what those monsters bring that are hunted from LONG_LEVELS on."""
    for level, row in levels.items():
        if level >= LONG_LEVELS:  # the last level that hunts a monster needs the most
            monsters[row['推荐挂机点']]['Experience'] = rounded(needed(level) / (60 * HOURS_A_LEVEL * KILLS_A_MINUTE))
    write('monster', read('monster')[0], monsters.values())


def gold(level):
    """Returns what a minute of hunting leaves."""
    return KILLS_A_MINUTE * GOLD * min(level, LAST_PRICES)


write_monsters()
minute, minute_a_day = {0: 0}, {}
for level in range(1, highest + 1):
    hunted = KILLS_A_MINUTE * brings(levels[level]['推荐挂机点'])
    minute[level] = max(minute[level - 1], min(hunted, needed(level) / 10))
    minute_a_day[level] = max(minute[level], needed(level) / 40)


def write_levels():
    seconds_per_gain, tree_units = 5, 800_000
    fill('exp', '等级|nLevel', {
        '每日任务经验奖励|DailyExp': lambda level: rounded(DAILY_TASK * minute_a_day[level]),
        '剧情副本经验': lambda level: rounded(STORY_STAGE * minute_a_day[level]),
        '泡点经验': lambda level: rounded(HOUR_OF_STANDING * minute[level] / (3600 / seconds_per_gain)),
        18: lambda level: f'{minute[level] / tree_units:.3g}',  # the factors on the spirit tree's yield and on its capacity
        19: lambda level: f'{minute[level] / tree_units:.3g}',
    })


def write_bead_and_dungeon():
    units_of_all_waves = 380_000
    fill('ball', '编号', {
        '经验上限': lambda level: rounded(FULL_BEAD * minute[level]),
        '每日副本额外数值': lambda level: float(f'{EXPERIENCE_DUNGEON * minute_a_day[level] / units_of_all_waves:.3g}'),
    })


def write_hours_away():
    """The hero hunts at the best place where an hour brings him no more than a tenth of a level, even with the highest bonuses."""
    constants = {row['编号']: row['值(必填)|value'] for row in read('quanju')[1]}
    seconds = int(constants['278'])
    bonus = 1
    for name, column in ('vipconfig', '离线挂机加成系数'), ('lixianguajixishu', '系数'):
        bonus *= 1 + max(int(row[column]) for row in read(name)[1]) / 10_000
    places = sorted({row['推荐挂机点'] for row in levels.values()}, key=brings)
    maps = {row['MapID']: row['MapName'] for row in read('mapinfo')[1]}

    def most(level):
        return max(1, int(needed(level) / 10 / bonus * seconds / 3600))

    def hunted(level):
        best = places.index(levels[level]['推荐挂机点'])
        return next((place for place in reversed(places[:best + 1]) if brings(place) <= most(level)), places[0])

    fill('lixianguaji', '编号', {
        '对应地图': lambda level: maps[monsters[hunted(level)]['MapID']],
        '可遭遇怪物及经验值': hunted,
        '获取经验间隔时间': lambda level: seconds,
        '获取经验': lambda level: min(brings(hunted(level)), most(level)),
        '获取金币间隔时间': lambda level: seconds,
        '获取金币': lambda level: rounded(GOLD_OF_AN_HOUR_AWAY * gold(level) * seconds / 3600),
    })


def write_tower():
    fill('zhenyaota', '进入等级', {'经验奖励': lambda level: rounded(TOWER_FLOOR * minute_a_day[level])})


def write_rings(name, first_level, levels_a_row):
    """Fills a table of rings. Each row pays what the highest of its levels is worth, and asks for about as much money to double it. A
    new row repeats the fourth before it, so that the NPCs alternate."""
    header, rows = read(name)
    for place, level in enumerate(range(first_level, highest, levels_a_row)):
        if place == len(rows):
            rows.append(dict(rows[-4], **{header[0]: place + 1}))
        last = min(level + levels_a_row, highest) - 1
        rows[place]['经验奖励'] = rounded(RING * minute_a_day[last])
        if '双倍消耗金币' in header:
            ingots = 5 * rounded(RING * gold(last) / 5000)
            rows[place]['双倍消耗金币'], rows[place]['三倍消耗元宝'] = 1000 * ingots, ingots
    write(name, header, rows)


if __name__ == '__main__':
    write_levels()
    write_bead_and_dungeon()
    write_hours_away()
    write_tower()
    write_rings('huanshirenwu', 0, 5)
    write_rings('kuafu_huanshirenwu', 70, 10)

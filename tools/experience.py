#!/usr/bin/env python3
"""What a reward of experience is worth, by the hero's level: writes it into the tables. Run it when monsters or levels have changed.

A reward is measured in minutes of hunting. What a minute brings is what 14 monsters at the place that `exp` recommends bring. It never
brings more than a tenth of a level; and what can be had but so often a day never less than a fortieth.
"""
import csv, io, os

tables = os.path.join(os.path.dirname(__file__), '../res/tables')

def read(name):
    with open(f'{tables}/{name}.csv', encoding='utf-8', newline='') as file: text = file.read()
    return list(csv.reader(io.StringIO(text)))

def write(name, rows):
    out = io.StringIO()
    csv.writer(out, lineterminator='\n').writerows(rows)
    with open(f'{tables}/{name}.csv', 'w', encoding='utf-8', newline='') as file: file.write(out.getvalue())

def rounded(amount):  # to three digits
    amount = max(1, amount)
    unit = 10 ** max(0, len(str(int(amount))) - 3)
    return int(round(amount / unit) * unit)

exp, monsters = read('exp'), read('monster')
column = {name: place for place, name in enumerate(exp[0])}
killed = {row[0]: int(row[11]) for row in monsters[1:]}
top = 300
hunted, day = [0] * (top + 1), [0] * (top + 1)
for row in exp[1:top + 1]:
    level = int(row[1])
    needed = int(row[3]) or int(exp[level - 1][3])
    hunted[level] = max(hunted[level - 1], min(14 * killed[row[column['推荐挂机点']]], needed / 10))
    day[level] = max(hunted[level], needed / 40)

def set_columns(name, changes, key=lambda row: int(row[0])):
    rows = read(name)
    for row in rows[1:]:
        for header, amount in changes.items(): row[rows[0].index(header)] = str(amount(key(row)))
    write(name, rows)

if __name__ == '__main__':
    # An hour of standing about brings a minute's worth, and so does one away from the game.
    set_columns('exp', {'每日任务经验奖励|DailyExp': lambda level: rounded(day[level]),
                        '剧情副本经验': lambda level: rounded(day[level] * .75),
                        '泡点经验': lambda level: rounded(hunted[level] / 720)}, key=lambda row: int(row[1]))
    seconds = lambda level: 10 if hunted[level] > 3600 else 600  # a beginner's minute is worth too little to be cut small
    set_columns('lixianguaji', {'获取经验间隔时间': seconds, '获取经验': lambda level: rounded(hunted[level] * seconds(level) / 3600)})
    # The waves of the experience dungeon bring 380,000 of these in all: six minutes' worth.
    set_columns('ball', {'经验上限': lambda level: rounded(hunted[level] * 2),
                         '每日副本额外数值': lambda level: float(f'{day[level] * 6 / 380_000:.3g}')})
    # The spirit tree's units, by the columns 18 and 19, which have no names.
    rows = read('exp')
    for row in rows:
        del row[15:]
        share = '' if row is rows[0] else f'{hunted[int(row[1])] / 800_000:.3g}'
        row += ['', '', share, share]
    write('exp', rows)
    # Floors go by the level at which they open, and take twenty seconds.
    rows = read('zhenyaota')
    place = rows[0].index('经验奖励')
    for row in rows[1:]: row[place] = str(rounded(day[int(row[1])] / 3))
    write('zhenyaota', rows)
    # Rings: a row for every ten levels.
    for name, first, last in (('huanshirenwu', 0, 29), ('kuafu_huanshirenwu', 7, 29)):
        rows = read(name)
        place = rows[0].index('经验奖励')
        made = [rows[0]]
        for tens in range(first, last + 1):
            row = list(rows[1 + tens % 2 if name == 'huanshirenwu' else min(len(made), 4)])  # two NPCs, in turns
            row[0], row[place] = str(len(made)), str(rounded(day[tens * 10 + 5]))
            made.append(row)
        write(name, made)

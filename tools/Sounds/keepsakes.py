"""Sounds of the objects that give a hero an advantage, one for each tale. All contain the same three notes, so that players recognize them."""
from effects import ACTION, drum, note, sound
from studio.noise import GLASS, METAL, WOOD, breath, layers, pitch, ring, rustle, sweep, thump, wet


def given(*own):
    motif = [(0.3 + 0.09 * i, -7 - i, note("celesta", name, 0.2, 84, 0.8)) for i, name in enumerate(("D5", "F#5", "A5"))]
    return wet(layers(*own, *motif), 0.2)


@sound(ACTION)
def keepsake_1():
    """A pie: its crust breaks."""
    return given((0, 0, rustle(0.3, 40, 700, 3600)), (0.04, -3, thump(240, 110, 0.12)), (0.2, -6, ring(pitch("D6"), METAL, 0.35)), (0.26, -9, ring(pitch("A6"), METAL, 0.3)))


@sound(ACTION)
def keepsake_2():
    """A bath plug: it pops, and water flows."""
    return given((0, 0, thump(900, 180, 0.1, 0.012)), (0.05, -5, sweep(400, 2800, 0.7, 0.9, 0.3)), *[(0.12 + 0.07 * i, -6, thump(500 + 90 * i, 900 + 120 * i, 0.06, 0.02)) for i in range(5)])


@sound(ACTION)
def keepsake_3():
    """An alarm clock."""
    return given(*[(0.05 * i, -i * 0.3, ring(pitch(("A6", "B6")[i % 2]), METAL, 0.22)) for i in range(14)])


@sound(ACTION)
def keepsake_4():
    """A hot meal, eaten at once."""
    return given((0, 0, sweep(700, 2600, 0.42, 0.35, 0.7)), (0.4, -2, thump(420, 160, 0.09)), (0.5, -3, ring(pitch("D5"), WOOD, 0.12)), (0.56, -5, ring(pitch("F#5"), WOOD, 0.12)))


@sound(ACTION)
def keepsake_5():
    """A ticket dispenser and its bell."""
    return given(*[(0.035 * i, -4, ring(pitch("A4"), WOOD, 0.05)) for i in range(8)], (0.3, 0, note("bells", "A5", 0.4, 90, 1.0)), (0.28, -9, rustle(0.12, 14)))


@sound(ACTION)
def keepsake_6():
    """A basket of dumplings, one of which giggles."""
    return given(*[(0.08 * i, -1, thump(330 + 40 * i, 210 + 40 * i, 0.08)) for i in range(3)], *[(0.34 + 0.08 * i, -5, thump(700 + 160 * (i % 2), 1000, 0.07, 0.03)) for i in range(4)])


@sound(ACTION)
def keepsake_7():
    """A lunch box with two latches."""
    return given((0, 0, ring(pitch("D5"), METAL, 0.1)), (0.09, -1, ring(pitch("E5"), METAL, 0.1)), (0.18, -3, thump(260, 130, 0.14)), (0.24, -8, rustle(0.25, 24)))


@sound(ACTION)
def keepsake_8():
    """A dish cover that is lifted."""
    return given((0, 0, ring(pitch("D6"), GLASS, 1.3)), (0.02, -6, ring(pitch("A5"), METAL, 0.9)), (0.5, -8, ring(pitch("D5"), METAL, 0.5)))


@sound(ACTION)
def keepsake_9():
    """A music box."""
    return wet(layers(*[(0.13 * i, -i * 0.4, note("musicbox", name, 0.3, 88, 0.8)) for i, name in enumerate(("A4", "F#5", "E5", "D5", "F#5", "A5"))]), 0.26, 0.9)


@sound(ACTION)
def keepsake_10():
    """A night lamp that is switched on."""
    return given((0, 0, ring(pitch("A5"), WOOD, 0.05)), *[(0.08 + 0.07 * i, -4, ring(pitch(name), GLASS, 0.9)) for i, name in enumerate(("D6", "E6", "F#6", "A6", "D7"))])


@sound(ACTION)
def keepsake_11():
    """A pen that writes a few words."""
    return given(*[(at, -2, breath(1800, 5200, long, 0.2)) for at, long in ((0, 0.12), (0.15, 0.09), (0.27, 0.2))], (0.48, -4, thump(520, 300, 0.07)))


@sound(ACTION)
def keepsake_12():
    """An egg that cracks and hums."""
    return given((0, 0, rustle(0.16, 12, 1500, 6000)), (0.1, -2, ring(pitch("F#5"), WOOD, 0.08)), (0.16, -5, note("choir", "D5", 0.7, 80, 0.6)))


@sound(ACTION)
def keepsake_13():
    """A message in a bottle: the cork, and paper."""
    return given((0, 0, thump(1100, 260, 0.09, 0.01)), (0.08, -9, sweep(900, 300, 0.3, 0.4, 0.2)), (0.24, -5, rustle(0.34, 30)))


@sound(ACTION)
def keepsake_14():
    """A toaster."""
    return given((0, 0, ring(pitch("D4"), METAL, 0.16)), (0.01, -2, thump(180, 420, 0.12, 0.05)), (0.1, -8, sweep(500, 2200, 0.25, 0.4, 0.5)), (0.42, -3, ring(pitch("A5"), GLASS, 0.6)))


@sound(ACTION)
def keepsake_15():
    """A folding chair that is set up."""
    return given((0, 0, ring(pitch("D4"), WOOD, 0.12)), (0.1, -1, ring(pitch("F#4"), WOOD, 0.12)), (0.2, 0, drum("D3")), (0.24, -7, breath(300, 1200, 0.5, 0.2)))

/*
 * Holds the room's pieces as plain data: where each stands, which boxes make it solid, what shades
 * it casts and what lamp it carries. HomeLamps walks s_all and builds shades and glow for the
 * pieces that have a lamp, so a lamp added here needs no code there. HomeModels goes by the same
 * names when it adds books to "shelf", leaves to "pot" and the rainbow to "frames": a piece
 * renamed only here would no longer match them. MakePlant serves both pots, which differ only in
 * place and turn.
 */
namespace Brelun.House;

/// <summary>All that stands and hangs in the room but its table. Whoever changes a place here moves the whole piece.</summary>
internal static class HomeFurniture
{
    /// <summary>
    /// Must stay above s_all, which takes it in: static fields are set from top to bottom, so below
    /// the list it would still be null there. The front looks towards -Z. A board with its middle
    /// at 0.46 and 0.026 thick has its top at 0.473, where HomeModels.AddBooks stands its first row
    /// from x -0.46 to 0.46; the box for that row, 0.92 wide, begins at the same height, 0.588 -
    /// 0.115. Boards, rows of books and their boxes have to change together.
    /// </summary>
    internal static readonly Furniture s_shelf = new("shelf", new(2.72f, 0, 3.72f))
    {
        // Its boards have room for toys, before and above what stands on them. Behind it nobody can put anything.
        Solids =
        [
            (new(0.03f, 1.86f, 0.41f), new(0.485f, 0.93f, -0.025f)), (new(0.03f, 1.86f, 0.41f), new(-0.485f, 0.93f, -0.025f)),
            (new(0.96f, 1.8f, 0.04f), new(0, 0.95f, 0.16f)),
            (new(0.96f, 0.073f, 0.37f), new(0, 0.0365f, -0.04f)), (new(0.96f, 0.026f, 0.37f), new(0, 0.46f, -0.04f)), (new(0.96f, 0.026f, 0.37f), new(0, 0.86f, -0.04f)),
            (new(0.96f, 0.026f, 0.37f), new(0, 1.24f, -0.04f)), (new(0.96f, 0.026f, 0.37f), new(0, 1.6f, -0.04f)), (new(0.96f, 0.026f, 0.37f), new(0, 1.845f, -0.04f)),
            (new(0.92f, 0.23f, 0.12f), new(0, 0.588f, 0.08f)), (new(0.59f, 0.23f, 0.12f), new(-0.165f, 0.988f, 0.08f)),
            (new(0.63f, 0.23f, 0.12f), new(0.145f, 1.368f, 0.08f)),
            (new(0.17f, 0.18f, 0.17f), new(0.24f, 0.964f, 0)), (new(0.17f, 0.16f, 0.17f), new(-0.28f, 1.334f, 0)),
            (new(0.3f, 0.14f, 0.255f), new(-0.28f, 0.145f, 0)), (new(0.3f, 0.14f, 0.255f), new(0.2f, 0.145f, 0)),
        ],
        ShadeOnFloor = new(new(0.48f, 0.2f), 0.08f),
        ShadesOnWall = [(new(0, 0.93f), new(new(0.5f, 0.92f), 0.12f, 0.7f))],
    };

    /// <summary>
    /// Shades on a wall count to the right as seen from within the room, so their sign depends on
    /// the wall: the print at z 0.22 has its shade at -0.22, the pegs' box at x 0.14 has it at
    /// -0.14, but the frames keep theirs. Pieces with such shades and none on the floor count as
    /// hanging (HangsOnWall); a floor shade given to the prints would end that. The sideboard's
    /// lamp, its box and the shade below it share z -0.62 and must move as one.
    /// </summary>
    internal static readonly Furniture[] s_all =
    [
        new("sofa", new(0.93f, 0, 3.36f))
        {
            // Each box is its size, then its middle: the seat's top is at 0.285 + 0.19 = 0.475.
            // Boxes overlap so that no gap is left between them: the seat reaches back to z 0.38,
            // while the back begins at 0.17.
            Solids =
            [
                (new(1.8f, 0.38f, 0.8f), new(0, 0.285f, -0.02f)), (new(2.02f, 0.77f, 0.3f), new(0, 0.385f, 0.32f)),
                (new(1.9f, 0.84f, 0.2f), new(0, 0.42f, 0.27f)),
                (new(0.17f, 0.59f, 0.86f), new(0.955f, 0.295f, 0)), (new(0.17f, 0.59f, 0.86f), new(-0.955f, 0.295f, 0)),
            ],
            Cushions =
            [
                (new(0.42f, 0.4f, 0.13f), new(-0.62f, 0.64f, 0.09f), new(16, 12, 4)), (new(0.38f, 0.36f, 0.12f), new(0.66f, 0.62f, 0.09f), new(18, -14, -6)),
                (new(0.86f, 0.42f, 0.2f), new(-0.435f, 0.63f, 0.27f), new(10, 0, 0)), (new(0.86f, 0.42f, 0.2f), new(0.435f, 0.63f, 0.27f), new(10, 0, 0)),
            ],
            ShadeOnFloor = new(new(0.96f, 0.4f), 0.12f),
            ShadesOnWall = [(new(0, 0.4f), new(new(0.98f, 0.36f), 0.16f))],
            DarkFloor = (new(1, 0.42f), 0.45f),
        },
        s_shelf,
        MakePlant(new(-2.32f, 0, 3.5f), 0),
        new("door", new(2.25f, 0, -2.9f)) { Solids = [(new(1.06f, 2.17f, 0.05f), new(0, 1.085f, 0.025f))] },
        new("sideboard", new(3.07f, 0, -0.55f))
        {
            Solids = [(new(0.44f, 0.50f, 1.70f), new(0, 0.45f, 0)), (new(0.13f, 0.42f, 0.13f), new(0, 0.91f, -0.62f))],
            ShadeOnFloor = new(new(0.2f, 0.83f), 0.1f),
            ShadesOnTop = [(new(0, 0.7f, -0.62f), new(new(0.045f), 0.07f, 0.8f)), (new(-0.02f, 0.7f, 0.3f), new(new(0.08f, 0.125f), 0.05f, 0.8f))],
            Lamp = new(new(0, 0, -0.62f), 1.08f, [(0.15f, 0.93f, 0), (0.13f, 1.03f, 1), (0.108f, 1.12f, 0)]),
        },
        new("armchair", new(-2, 0, -2.2f), 38)
        {
            Solids =
            [
                (new(0.78f, 0.34f, 0.74f), new(0, 0.31f, 0)), (new(0.14f, 0.48f, 0.76f), new(0.33f, 0.35f, 0)),
                (new(0.14f, 0.48f, 0.76f), new(-0.33f, 0.35f, 0)), (new(0.66f, 0.62f, 0.2f), new(0, 0.59f, -0.32f)),
            ],
            ShadeOnFloor = new(new(0.42f), 0.12f),
        },
        new("lamp", new(-1.28f, 0, -2.62f))
        {
            Solids = [(new(0.26f, 0.022f, 0.26f), new(0, 0.011f, 0)), (new(0.024f, 1.5f, 0.024f), new(0, 0.77f, 0)), (new(0.32f, 0.26f, 0.32f), new(0, 1.49f, 0))],
            ShadeOnFloor = new(new(0.1f), 0.07f, 0.8f),
            Lamp = new(default, 1.52f, [(0.205f, 1.36f, 0), (0.18f, 1.49f, 1), (0.15f, 1.62f, 0)]),
        },
        new("paper lamp", new(0.3f, 0, -1.3f)) { HasShapes = false, Lamp = new(default, 2.28f, HomeLamps.Ball(0.2f, 2.28f, HomeShell.s_max.Y)) },
        new("stool", new(-1.2f, 0, -1.98f), 20)
        {
            Solids = [(new(0.36f, 0.03f, 0.36f), new(0, 0.457f, 0)), (new(0.2f, 0.44f, 0.2f), new(0, 0.22f, 0))],
            ShadeOnFloor = new(new(0.12f), 0.12f, 0.6f),
            ShadesOnTop = [(new(0.03f, 0.47f, 0.06f), new(new(0.022f), 0.045f, 0.8f))],
        },
        new("prints", new(3.285f, 0, -0.5f))
        {
            Solids = [(new(0.03f, 0.48f, 0.64f), new(0, 1.58f, 0.22f)), (new(0.03f, 0.48f, 0.37f), new(0, 1.58f, -0.42f))],
            ShadesOnWall = [(new(-0.22f, 1.57f), new(new(0.32f, 0.24f), 0.03f, 0.45f)), (new(0.42f, 1.57f), new(new(0.185f, 0.24f), 0.03f, 0.45f))],
        },
        new("pegs", new(0.42f, 0, -2.9f))
        {
            Solids =
            [
                (new(1.04f, 0.075f, 0.08f), new(0, 1.46f, 0.04f)), (new(0.34f, 0.34f, 0.1f), new(-0.41f, 1.36f, 0.05f)),
                (new(0.29f, 0.26f, 0.1f), new(0.14f, 1.14f, 0.05f)),
            ],
            ShadesOnWall = [(new(0, 1.45f), new(new(0.52f, 0.037f), 0.03f, 0.45f)), (new(-0.14f, 1.12f), new(new(0.14f, 0.12f), 0.03f, 0.45f))],
        },
        MakePlant(new(-2.32f, 0, 1.3f), 130),
        new("frames", new(0, 0, 3.885f))
        {
            // As far from the wall as what is painted in them: other pictures hang before it.
            Solids =
            [
                (new(0.46f, 0.58f, 0.041f), new(0.42f, 1.52f, 0)), (new(0.36f, 0.46f, 0.041f), new(0.98f, 1.46f, 0)),
                (new(0.4f, 0.52f, 0.041f), new(1.5f, 1.52f, 0)),
            ],
            ShadesOnWall =
            [
                (new(0.42f, 1.51f), new(new(0.23f, 0.29f), 0.03f, 0.45f)), (new(0.98f, 1.45f), new(new(0.18f, 0.23f), 0.03f, 0.45f)),
                (new(1.5f, 1.51f), new(new(0.2f, 0.26f), 0.03f, 0.45f)),
            ],
        },
    ];

    /// <summary>
    /// Pot and stem overlap by a centimetre, 0.25 against 0.24, so nothing fits between them. The
    /// leaves' box spans heights from 0.42 to 0.82 and reaches 0.35 to each side, far beyond the
    /// pot's 0.165: leave that room when moving a plant.
    /// </summary>
    private static Furniture MakePlant(Vector3 place, float turn) => new("pot", place, turn)
    {
        // Its stem is solid, too: else things would be put on the earth in the pot. The leaves give way, but hide what hangs behind them.
        Solids = [(new(0.33f, 0.25f, 0.33f), new(0, 0.125f, 0)), (new(0.16f, 0.3f, 0.16f), new(0, 0.39f, 0))],
        Leaves = (new(0.7f, 0.4f, 0.7f), new(0, 0.62f, 0)),
        ShadeOnFloor = new(new(0.07f), 0.12f),
    };
}

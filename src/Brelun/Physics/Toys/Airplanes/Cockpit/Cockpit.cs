/*
 * Builds the inside of a cockpit in one pass of AddTo: a shelf, a board with three dials and a
 * horizon, and a stick, a throttle and two pedals. The needles and the horizon then look for an
 * Aircraft above them, so the cockpit must lie below the airplane's object. The levers are not
 * told of changes: each asks an InputController from ReadFrom, which reads a public field of the
 * controls by name.
 */
using static Brelun.Physics.InputController;

namespace Brelun.Physics;

/// <summary>A small board with dials and levers, seen from the pilot's place.</summary>
internal static class Cockpit
{
    private const string k_board = "box indigo .030 .010 .002 0 0 0\nbox bark .031 .0018 .004 0 .0056 0";
    private const float k_boardSize = 0.86f;

    /// <summary>Shapes of the board for the levers: some airplanes are lower there, others are open.</summary>
    private const string k_shelf = "box bark .0262 .0012 .0115 0 -.0006 0";

    /// <summary>
    /// Height at which the levers stand. The shelf's box is .0012 high and sits .0006 lower, so
    /// that its top comes to just here.
    /// </summary>
    private const float k_shelfTop = -0.0128f;

    private const float k_dialFront = -0.001f;

    /// <summary>Degrees from a dial's middle to its ends.</summary>
    private const float k_dialTurn = 130;

    /// <summary>Value at the end of a dial: at full power the needle still has room.</summary>
    private const float k_dialEnd = 1.07f;

    internal static void AddTo(AirplaneBuilder builder, SceneObject cockpit, AirplaneController controls)
    {
        builder.MakePart(cockpit, new Vector3(0, k_shelfTop, 0.0203f), k_shelf);
        SceneObject board = builder.MakePart(cockpit, new Vector3(0, -0.0101f, 0.026f), k_board);
        AddDial(builder, board, -0.0105f, NeedleInstrument.InstrumentSource.AirspeedKnots, 0, 8);
        AddDial(builder, board, -0.0035f, NeedleInstrument.InstrumentSource.RateOfClimbFPM, -200, 200);
        // With a MaxRPM of 2800 the dial ends at 2996, and 2800 turns the needle to about -113
        // degrees, short of -130. Without an engine the range is 0 to 1.07, which still has a
        // width to divide by.
        AddDial(builder, board, 0.0105f, NeedleInstrument.InstrumentSource.EngineRPM, 0, k_dialEnd * (builder.Model.GetBelow<Engine>()?.MaxRPM ?? 1));
        AddHorizon(builder, board, 0.0035f);

        builder.MakePart(cockpit, new Vector3(0, k_shelfTop, 0.0175f), "rod night .0005 0 0 0 0 .0034 0\nball coral .0009 .0011 .0009 0 .0038 0").Add<Yoke>(yoke =>
        {
            yoke.PitchController = ReadFrom(controls, nameof(AirplaneController.m_pitchInput));
            yoke.RollController = ReadFrom(controls, nameof(AirplaneController.m_rollInput));
        });
        builder.MakePart(cockpit, new Vector3(-0.0095f, k_shelfTop, 0.018f), "rod steel .0005 0 0 0 0 .003 0\nball gold .0009 .0009 .0009 0 .0033 0")
            .Add<ThrottleStick>(stick =>
            stick.Controller = ReadFrom(controls, nameof(AirplaneController.m_throttleInput)));
        // The sign of the side makes the pedals move against each other: a yaw input of 0.5 shifts
        // one by 0.0006 and the other by -0.0006.
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            builder.MakePart(cockpit, new Vector3(side * 0.004f, k_shelfTop + 0.0007f, 0.0232f), "box steel .0026 .0014 .0006 0 0 0").Add<RudderPedal>(pedal =>
                (pedal.Controller, pedal.DeflectionMeters) = (ReadFrom(controls, nameof(AirplaneController.m_yawInput)), side * 0.0012f));
        board.Transform.LocalScale = new Vector3(k_boardSize);
    }

    private static void AddDial(AirplaneBuilder builder, SceneObject board, float x, NeedleInstrument.InstrumentSource source, float least, float most)
    {
        builder.MakePart(board, new Vector3(x, 0, k_dialFront), "drum cream .003 .0006 z 0 0 0\nring gold .0031 .0006 z 0 0 -.0002\n" + MakeMarks());
        // The needle is drawn pointing up, which is turn 0, the middle of the range: on the climb
        // dial, from -200 to 200, it stands upright at 0.
        builder.MakePart(board, new Vector3(x, 0, -0.0018f), "box coral .0005 .0026 .0003 0 .0007 0\ndrum night .0005 .0005 z 0 0 0").Add<NeedleInstrument>(needle =>
        {
            (needle.Source, needle.MinValue, needle.MaxValue) = (source, least, most);
            (needle.MinAngleDegrees, needle.MaxAngleDegrees) = (k_dialTurn, -k_dialTurn);
        });
    }

    /// <summary>Makes the marks all around a dial but below, each second one longer.</summary>
    private static string MakeMarks()
    {
        const int marks = 8;
        return string.Join('\n', Enumerable.Range(0, marks + 1).Select(i =>
        {
            // Eight steps give nine marks, 32.5 degrees apart: 130, 97.5 and so on to -130.
            float turn = k_dialTurn * (1 - 2f * i / marks), length = i % 2 == 0 ? 0.0007f : 0.0004f;
            // Taking off half the length lines up the outer ends at 0.0024, for long and short
            // marks alike.
            Vector3 place = Rotation.FromEuler(0, 0, turn).Rotate(new Vector3(0, 0.0024f - length / 2, -0.0003f));
            return AirplaneBuilder.Text($"box indigo .0002 {length} .0001 {place.X} {place.Y} {place.Z} 0 0 {turn}");
        }));
    }

    /// <summary>Adds a ball, half sky and half earth, of which a ring shows the front. The airplane's own wings stand before it.</summary>
    private static void AddHorizon(AirplaneBuilder builder, SceneObject board, float x)
    {
        // A part of its own, so that it stays while the ball turns. The ball's front comes to
        // 0.001 - 0.0034 = -0.0024, and the wings, at -0.001 - 0.0016 = -0.0026, just clear it.
        builder.MakePart(board, new Vector3(x, 0, k_dialFront),
            "ring gold .0031 .0006 z 0 0 -.0002\n2 box gold .0010 .0003 .0002 .0012 0 -.0016\nball gold .0002 .0002 .0002 0 0 -.0016");
        builder.MakePart(board, new Vector3(x, 0, 0.001f), MakeHalf("sky", 1) + MakeHalf("bark", -1) + "ring cream .0034 .0001 y 0 0 0").Add<AttitudeIndicator>();

        static string MakeHalf(string colour, int side)
        {
            const float radius = 0.0034f;
            // Seven rows, 15 degrees apart, each a radius and a height. The sky runs from 0 to 90
            // degrees and the earth from -90 to 0, so both meet at the full radius.
            const int steps = 6;
            // From below upwards.
            IEnumerable<string> rows = Enumerable.Range(0, steps + 1).Select(i => (side > 0 ? i : i - steps) * MathF.PI / 2 / steps)
                .Select(angle => AirplaneBuilder.Text($"{radius * MathF.Cos(angle)} {radius * MathF.Sin(angle)}"));
            // The line break at the end is needed, as the caller strings the shapes together
            // without one.
            return $"lathe {colour} 0 0 0, {string.Join(", ", rows)}\n";
        }
    }

    /// <summary>
    /// The field must be a public float of the instance: for anything else FieldReader answers 0,
    /// and the lever stands still without an error.
    /// </summary>
    private static InputController ReadFrom(AirplaneController controls, string field) =>
        new() { Source = InputSource.Reflected, ReflectedComponent = controls, ReflectedFieldName = field };
}

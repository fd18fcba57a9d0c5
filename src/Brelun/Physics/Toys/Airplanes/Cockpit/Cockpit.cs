using static Brelun.Physics.InputController;

namespace Brelun.Physics;

/// <summary>A small board with dials and levers, seen from the pilot's place.</summary>
internal static class Cockpit
{
    private const string k_board = "box indigo .030 .010 .002 0 0 0\nbox bark .031 .0018 .004 0 .0056 0";
    private const float k_boardSize = 0.86f;

    /// <summary>For the levers: some airplanes are lower there, others are open.</summary>
    private const string k_shelf = "box bark .0262 .0012 .0115 0 -.0006 0";

    private const float k_shelfTop = -0.0128f;

    /// <summary>At full power the needle still has room.</summary>
    private const float k_dialEnd = 1.07f;

    internal static void AddTo(AirplaneBuilder builder, SceneObject cockpit, AirplaneController controls)
    {
        builder.MakePart(cockpit, new Vector3(0, k_shelfTop, 0.0203f), k_shelf);
        SceneObject board = builder.MakePart(cockpit, new Vector3(0, -0.0101f, 0.026f), k_board);
        AddDial(builder, board, -0.0105f, NeedleInstrument.InstrumentSource.AirspeedKnots, 0, 8);
        AddDial(builder, board, -0.0035f, NeedleInstrument.InstrumentSource.RateOfClimbFPM, -200, 200);
        AddDial(builder, board, 0.0105f, NeedleInstrument.InstrumentSource.EngineRPM, 0, k_dialEnd * (builder.Model.GetBelow<Engine>()?.MaxRPM ?? 1));
        builder.MakePart(board, new Vector3(0.0035f, 0, -0.001f), "ring gold .0031 .0007 z 0 0 0");
        builder.MakePart(board, new Vector3(0.0035f, 0, -0.002f),
            "box sky .0044 .0022 .0004 0 .0011 0\nbox bark .0044 .0022 .0004 0 -.0011 0\nbox cream .0056 .0004 .0006 0 0 0").Add<AttitudeIndicator>();

        builder.MakePart(cockpit, new Vector3(0, k_shelfTop, 0.0175f), "rod night .0005 0 0 0 0 .0034 0\nball coral .0009 .0011 .0009 0 .0038 0").Add<Yoke>(yoke =>
        {
            yoke.PitchController = ReadFrom(controls, nameof(AirplaneController.m_pitchInput));
            yoke.RollController = ReadFrom(controls, nameof(AirplaneController.m_rollInput));
        });
        builder.MakePart(cockpit, new Vector3(-0.0095f, k_shelfTop, 0.018f), "rod steel .0005 0 0 0 0 .003 0\nball gold .0009 .0009 .0009 0 .0033 0")
            .Add<ThrottleStick>(stick =>
            stick.Controller = ReadFrom(controls, nameof(AirplaneController.m_throttleInput)));
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            builder.MakePart(cockpit, new Vector3(side * 0.004f, k_shelfTop + 0.0007f, 0.0232f), "box steel .0026 .0014 .0006 0 0 0").Add<RudderPedal>(pedal =>
                (pedal.Controller, pedal.DeflectionMeters) = (ReadFrom(controls, nameof(AirplaneController.m_yawInput)), side * 0.0012f));
        board.Transform.LocalScale = new Vector3(k_boardSize);
    }

    private static void AddDial(AirplaneBuilder builder, SceneObject board, float x, NeedleInstrument.InstrumentSource source, float least, float most)
    {
        builder.MakePart(board, new Vector3(x, 0, -0.001f), "drum cream .003 .0006 z 0 0 0\nring gold .0031 .0006 z 0 0 -.0002");
        builder.MakePart(board, new Vector3(x, 0, -0.0018f), "box coral .0006 .0028 .0003 0 .0011 0").Add<NeedleInstrument>(needle =>
        {
            (needle.Source, needle.MinValue, needle.MaxValue) = (source, least, most);
            (needle.MinAngleDegrees, needle.MaxAngleDegrees) = (130, -130);
        });
    }

    private static InputController ReadFrom(AirplaneController controls, string field) =>
        new() { Source = InputSource.Reflected, ReflectedComponent = controls, ReflectedFieldName = field };
}

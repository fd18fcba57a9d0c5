using static Brelun.Physics.InputController;

namespace Brelun.Physics;

/// <summary>A small board with dials and levers, seen from the pilot's place.</summary>
internal static class Cockpit
{
    private const string k_board = "box indigo .030 .010 .002 0 0 0\nbox bark .031 .0018 .004 0 .0056 0";

    internal static void AddTo(AirplaneBuilder builder, SceneObject cockpit, AirplaneController controls)
    {
        SceneObject board = builder.MakePart(cockpit, new Vector3(0, -0.0115f, 0.026f), k_board);
        AddDial(builder, board, -0.0105f, NeedleInstrument.InstrumentSource.AirspeedKnots, 0, 8);
        AddDial(builder, board, -0.0035f, NeedleInstrument.InstrumentSource.RateOfClimbFPM, -200, 200);
        AddDial(builder, board, 0.0105f, NeedleInstrument.InstrumentSource.EngineRPM, 0, 3000);
        builder.MakePart(board, new Vector3(0.0035f, 0, -0.001f), "ring gold .0031 .0007 z 0 0 0");
        builder.MakePart(board, new Vector3(0.0035f, 0, -0.002f), "box sky .0044 .0022 .0004 0 .0011 0\nbox bark .0044 .0022 .0004 0 -.0011 0\nbox cream .0056 .0004 .0006 0 0 0").Add<AttitudeIndicator>();

        builder.MakePart(cockpit, new Vector3(0, -0.022f, 0.017f), "rod night .0007 0 0 0 0 .008 0\nball coral .0013 .0016 .0013 0 .0085 0").Add<Yoke>(yoke =>
        {
            yoke.PitchController = ReadFrom(controls, nameof(AirplaneController.m_pitchInput));
            yoke.RollController = ReadFrom(controls, nameof(AirplaneController.m_rollInput));
        });
        builder.MakePart(cockpit, new Vector3(-0.012f, -0.02f, 0.018f), "rod steel .0006 0 0 0 0 .006 0\nball gold .0012 .0012 .0012 0 .0064 0").Add<ThrottleStick>(stick =>
            stick.Controller = ReadFrom(controls, nameof(AirplaneController.m_throttleInput)));
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            builder.MakePart(cockpit, new Vector3(side * 0.006f, -0.024f, 0.024f), "box steel .003 .004 .0008 0 0 0").Add<RudderPedal>(pedal =>
                (pedal.Controller, pedal.DeflectionMeters) = (ReadFrom(controls, nameof(AirplaneController.m_yawInput)), side * 0.002f));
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

using System.Runtime.CompilerServices;

namespace Platform.Physics;

/// <summary>
/// What comes in from outside. One broken or boundless number would spoil the solver for everything in it, so it is
/// refused with a line in the log.
/// </summary>
internal static class Intake
{
    /// <summary>Metres from the origin, and the largest size. Single precision is of little use beyond.</summary>
    internal const float k_reach = 10_000;

    /// <summary>Objects have units of their own, from thousandths of a millimetre on: measures and scales may be so much beyond it.</summary>
    private const float k_units = 1_000_000;

    internal static bool IsInReach(this Vector3 v) => Vector3.LessThanAll(Vector3.Abs(v), new Vector3(k_reach));

    /// <summary>Whether a measure in an object's own units, or its scale, is one that the solver can work with.</summary>
    internal static bool IsMeasure(this Vector3 v) => (v / k_units).IsInReach();

    internal static bool Accepts(this Component asked, Vector3 value, [CallerMemberName] string what = "") => value.IsFinite() || asked.Refuses(what);

    internal static bool Accepts(this Component asked, float value, [CallerMemberName] string what = "") => float.IsFinite(value) || asked.Refuses(what);

    internal static bool AcceptsPlace(this Component asked, Vector3 place, [CallerMemberName] string what = "") => place.IsInReach() || asked.Refuses(what);

    /// <summary>Logs that a component was given nonsense. Always false, so that a test can end with it.</summary>
    internal static bool Refuses(this Component asked, string what)
    {
        Log.Warning($"{asked} was given a broken number: {what}");
        return false;
    }
}

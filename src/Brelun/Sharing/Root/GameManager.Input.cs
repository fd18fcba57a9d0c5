/*
 * Turns the local player's stick and trigger into a motion vector: first the dead zone, then the
 * response curve. The controller is cached in m_localInput, looked up again when a local player
 * spawns and dropped when it despawns.
 */
using static Brelun.Xr.AbstractInputController;

namespace Brelun.Sharing;

public sealed partial class GameManager
{
    private AbstractInputController? m_localInput;

    /// <summary>
    /// The curve starts at 0, so the sign is taken off and put back: -0.5 gives -0.28.
    /// </summary>
    public float ApplyExpo(float input) => MathF.Sign(input) * m_manipulatorExpo.At(MathF.Abs(input));

    /// <summary>
    /// Rescales what lies beyond the dead zone so that output starts at 0 and full stick stays 1:
    /// 0.6 with 0.2 gives 0.5. The dead zone must be below 1.
    /// </summary>
    public static float ApplyDeadzone(float input, float deadzone) =>
        MathF.Abs(input) < deadzone ? 0 : (MathF.Abs(input) - deadzone) * MathF.Sign(input) / (1 - deadzone);

    /// <param name="useAxialDeadzone">Each axis by itself; else x and z together, by their length.</param>
    public static Vector3 ApplyDeadzoneToInput(Vector3 input, float deadzone, bool useAxialDeadzone, bool applyToY)
    {
        if (useAxialDeadzone)
        {
            float y = applyToY ? ApplyDeadzone(input.Y, deadzone) : input.Y;
            return new Vector3(ApplyDeadzone(input.X, deadzone), y, ApplyDeadzone(input.Z, deadzone));
        }
        if (applyToY)
            Log.Error("we aren't allowing Y deadzone for radial mode");
        var stick = new Vector2(input.X, input.Z);
        // Keeps the direction and shapes the length: (0.3, 0.4) with 0.2 has length 0.5, which
        // becomes 0.375, giving (0.225, 0.3).
        stick = stick.NormalisedOrZero() * ApplyDeadzone(stick.Length(), deadzone);
        return new Vector3(stick.X, input.Y, stick.Y);
    }

    /// <summary>The left stick, shaped, with the trigger as y. Zero until the local player is there.</summary>
    public Vector3 GetLocalInputMotionVector(float deadzone, bool useAxialDeadzone)
    {
        // A controller found here serves from the next call on.
        if (m_localInput.OrNull() is not { } controller)
        {
            GetLocalInput();
            return Vector3.Zero;
        }
        var input = new Vector3(controller.GetAxis(InputCodeAxis.L_HORIZ), controller.GetAxis(InputCodeAxis.TRIGGER), -controller.GetAxis(InputCodeAxis.L_VERT));
        input = ApplyDeadzoneToInput(input, deadzone, useAxialDeadzone, applyToY: false);
        return new Vector3(ApplyExpo(input.X), input.Y, ApplyExpo(input.Z));
    }

    public AbstractInputController? GetLocalInput()
    {
        if (PlayerManager.Instance.OrNull()?.GetLocalPlayer()?.m_inputPlug is { } plug)
            m_localInput = plug.m_localInput;
        return m_localInput;
    }

    [Notice]
    private void OnLocalPlayerSpawned(Player newPlayer)
    {
        // Cleared first, because GetLocalInput keeps the old controller when it finds no input
        // plug.
        m_localInput = null;
        GetLocalInput();
    }

    [Notice]
    private void OnLocalPlayerDespawned()
    {
        m_localInput = null;
        HideConsoles();
    }
}

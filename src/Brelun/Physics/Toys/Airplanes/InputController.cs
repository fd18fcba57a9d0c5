using Platform.Input;

namespace Brelun.Physics;

/// <summary>Where a part of an airplane has its input from.</summary>
public sealed class InputController
{
    public enum InputSource { InputManager = 0, Reflected = 1, Manual = 2 }

    private Func<Component, float>? m_readNumber;
    private Func<Component, bool>? m_readTruth;
    private bool m_wasPressed;
    private InputSource m_source = InputSource.Manual;

    public InputSource Source { get => m_source; init => m_source = value; }

    /// <summary>The input counts the other way round, or while the button is not pressed.</summary>
    public bool Invert { get; init; }

    /// <summary>Name of the game controller's axis.</summary>
    public string AxisName { get; init; } = "";

    public string ButtonName { get; init; } = "";

    /// <summary>Its public field of this name is the input: a number, a part of a vector, or a truth.</summary>
    public Component? ReflectedComponent { get; init; }

    public string ReflectedFieldName { get; init; } = "";

    /// <summary>Which part of a vector counts, from 0.</summary>
    public int ReflectedFieldVector2Axis { get; init; }

    public int ReflectedFieldVector3Axis { get; init; }

    /// <summary>The input while the source is <see cref="InputSource.Manual"/>.</summary>
    public float ManualInput { get; private set; }

    public bool ManualButtonPressed { get; private set; }

    [Agreed]
    public void SetInputSource(InputSource source) => m_source = source;

    public void SetManualInputMinusOneToOne(float input)
    {
        if (Source != InputSource.Manual)
            Log.Warning("InputController - Setting manual input when not in manual input mode.");
        ManualInput = input;
    }

    public void SetManualInputButtonPressed(bool isPressed) => ManualButtonPressed = isPressed;

    public float GetAxisInput()
    {
        float input = Source switch
        {
            InputSource.Manual => ManualInput,
            InputSource.InputManager => World.Current.Input.Axis(NamedInputs.FindAxis(AxisName)),
            _ => ReflectedComponent.OrNull() is { } component ? (m_readNumber ??= FindNumber(component.GetType()))(component) : 0,
        };
        return Invert ? -input : input;
    }

    public bool GetButton() => Invert != Source switch
    {
        InputSource.Manual => ManualButtonPressed,
        InputSource.InputManager => World.Current.Input.IsHeld(NamedInputs.FindButton(ButtonName)),
        _ => ReflectedComponent.OrNull() is { } component && (m_readTruth ??= FieldReader<bool>.Find(component.GetType(), ReflectedFieldName))(component),
    };

    /// <summary>Whether the button was pressed: true once for each press, if one asks in each frame.</summary>
    public bool GetButtonPressed()
    {
        bool wasPressed = m_wasPressed;
        m_wasPressed = GetButton();
        return m_wasPressed && !wasPressed;
    }

    private Func<Component, float> FindNumber(Type owner) =>
        FieldReader<float>.Find(owner, ReflectedFieldName, ReflectedFieldVector2Axis, ReflectedFieldVector3Axis);
}

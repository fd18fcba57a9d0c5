namespace Brelun.Manipulation;

/// <summary>A page whose button does what the hand's menu key does.</summary>
[Agreed]
public sealed class HandUIPageDefault : HandUIPage
{
    [Agreed]
    public void MenuButtonPressed() => GetBodyPart()?.SimulateAction(BPAction.Menu);
}

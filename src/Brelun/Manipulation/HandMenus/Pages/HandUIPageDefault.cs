namespace Brelun.Manipulation;

/// <summary>A page whose button does what the hand's menu key does.</summary>
public sealed class HandUIPageDefault : HandUIPage
{
    public void MenuButtonPressed() => GetBodyPart()?.SimulateAction(BPAction.Menu);
}

using Brelun.Physics;
using Platform.Input;

namespace Brelun.Controls;

/// <summary>Gives the keys to whoever begins to drive a toy, and takes them back when it ends.</summary>
/// <param name="pad">For toys without keys of their own, and for who wants the keys to be a game controller.</param>
internal sealed class ToyControls(DeskKeys keys, KeyGroup pad)
{
    private double m_keyTime;

    /// <summary>The keys of the toy that is driven, or the pad's.</summary>
    internal KeyGroup? Keys { get; private set; }

    internal bool IsDriven { get; private set; }

    /// <summary>Keys stand for a game controller: on a toy, and for whoever wants it so.</summary>
    internal bool HasKeys { get; set; }

    internal void NoteKey(Clock clock) => m_keyTime = clock.Time;

    /// <summary>Whether a toy may not have seen a key yet: toys look at them in each physics step, and a short tap may fall between two of these.</summary>
    internal bool IsUnseen(Key key, Clock clock) =>
        HasKeys && clock.Time - m_keyTime < clock.StepTime && Keys?.Uses.Any(use => use.Keys.Contains(key)) == true;

    internal void Follow()
    {
        SceneObject? toy = GameManager.Instance.m_localConnectedToy.OrNull();
        if (toy is not null != IsDriven)
            HasKeys = IsDriven = toy is not null;
        KeyGroup own = toy?.Get<I_KeyDriven>()?.Keys ?? pad;
        if (own == Keys)
            return;
        if (Keys is not null)
            keys.Remove(Keys);
        keys.Add(Keys = own);
    }

    internal void Leave()
    {
        if (IsDriven)
            PlayerManager.Instance.GetLocalPlayer()?.DisconnectFromBeacon();
        HasKeys = false;
    }

    internal static void PutBack()
    {
        if (GameManager.Instance.m_localConnectedToy.OrNull() is not { } toy)
            return;
        if (!BackOnTable.Put(toy))
        {
            Log.Warning("There is no room on the table");
            return;
        }
        toy.Get<I_KeyDriven>()?.Repair();
        AutoFollowCamera.Instance.OrNull()?.GoToToy();
    }
}

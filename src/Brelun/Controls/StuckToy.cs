using Platform.Input;

namespace Brelun.Controls;

/// <summary>Tells whoever drives a toy ahead in vain, as against a picture on the table, which key frees it.</summary>
internal sealed class StuckToy(DeskInput input, KeyUse putBack)
{
    /// <summary>Seconds in which the slowest toy has gone twice as far as one that only shakes between others, and that in metres.</summary>
    private const float k_patience = 2, k_noWay = 0.12f;

    private Vector3 m_from;
    private float m_timeInVain;

    private string Words => $"Something is in its way.<br>{KeyNames.Of(putBack.Keys[0], input)}: {putBack.Effect}";

    /// <param name="keys">Of the toy that is driven.</param>
    internal void Follow(KeyGroup? keys, float delta)
    {
        SceneObject? toy = GameManager.Instance.m_localConnectedToy.OrNull();
        Vector3 place = toy?.Transform.Position ?? default;
        bool goesAhead = toy is not null && input.IsHeld(Key.W) && keys is not null && Array.Exists(keys.Uses, static use => use.Keys.Contains(Key.W));
        if (!goesAhead || Vector3.Distance(place, m_from) > k_noWay * toy!.Transform.WorldScale.X)
        {
            (m_from, m_timeInVain) = (place, 0);
            return;
        }
        bool isTold = m_timeInVain > k_patience;
        m_timeInVain += delta;
        if (!isTold && m_timeInVain > k_patience)
            FloatingTextManager.Instance.Display(Words);
    }

    /// <summary>Puts the toy back on the table, where nothing is in its way any more.</summary>
    internal void PutBack()
    {
        ToyControls.PutBack();
        m_timeInVain = 0;
        FloatingTextManager.Instance.Withdraw(Words);
    }
}

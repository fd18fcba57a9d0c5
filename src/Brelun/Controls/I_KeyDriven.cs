namespace Brelun.Controls;

/// <summary>A toy with keys of its own, see <see cref="ToyKeys"/>.</summary>
public interface I_KeyDriven
{
    /// <summary>May be another group in each mode; the card then shows it for a moment.</summary>
    KeyGroup Keys { get; }

    /// <summary>On its driver's peer, when it was put back on the table: ends what went on before.</summary>
    void Repair() { }
}

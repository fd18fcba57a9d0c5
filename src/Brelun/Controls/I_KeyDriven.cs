namespace Brelun.Controls;

/// <summary>A toy with keys of its own, see <see cref="ToyKeys"/>.</summary>
public interface I_KeyDriven
{
    /// <summary>The toy's keys. They may be another group in each mode; the card then shows it for a moment.</summary>
    KeyGroup Keys { get; }

    /// <summary>Whether it falls where it comes to an edge, and so wants a free way before it.</summary>
    bool FallsFromEdges => true;

    /// <summary>Ends what went on before the toy was put back on the table. Called on its driver's peer.</summary>
    void Repair() { }
}

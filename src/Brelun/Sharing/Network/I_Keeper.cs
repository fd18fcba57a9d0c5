namespace Brelun.Sharing;

/// <summary>Knows whether somebody has its thing in hand or drives it: then nobody else hangs it elsewhere.</summary>
internal interface I_Keeper
{
    bool IsKeptFrom(int player);

    /// <summary>Tells the others where the thing is, though somebody else has just taken it over.</summary>
    void InsistOnPlace();
}

namespace Brelun.Sharing;

/// <summary>Knows whether somebody has its thing in hand or drives it: then nobody else hangs it elsewhere.</summary>
internal interface I_Keeper
{
    bool IsKeptFrom(int player);
}

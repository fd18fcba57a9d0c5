namespace Brelun.Core;

/// <summary>Kinds of catalogue items.</summary>
public enum ItemType
{
    Toys = 0,
    Props = 1,
    Tools = 2,
    Internal = 3,
}

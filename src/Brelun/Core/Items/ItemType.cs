/*
 * Sorts items into four kinds, each with its own list in VIDItemListsV32.
 */
namespace Brelun.Core;

public enum ItemType
{
    Toys = 0,
    Props = 1,
    Tools = 2,
    Internal = 3,
}

/*
 * Declares a sealed class without members, marked as pending.
 */
namespace Brelun.Manipulation;

[Pending]
public sealed class Clipboard;

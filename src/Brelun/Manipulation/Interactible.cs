namespace Brelun.Manipulation;

[Pending]
public sealed class Interactible : Component;

namespace Brelun.Physics;

[Pending]
public sealed class FlatGravity : ForceField
{
    public override ForceField_Type GetFieldType() => ForceField_Type.FLAT;

    protected override int FindColliders(Span<Collider?> results, int mask) => 0;

    protected override bool Reaches(Vector3 position, out Vector3 pull)
    {
        pull = default;
        return false;
    }
}

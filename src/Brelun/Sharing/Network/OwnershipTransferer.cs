namespace Brelun.Sharing;

/// <summary>Gives its object to the owner of the nearest actor, so that whoever touches a thing also moves it without delay.</summary>
[Agreed]
public sealed class OwnershipTransferer : Component
{
    private readonly Collider?[] m_found = new Collider?[32];
    private NetView m_myNet = null!;

    /// <summary>Layers of the objects that count as actors.</summary>
    [Authored] public int m_actorLayers;

    /// <summary>Layers of the colliders by which they are found.</summary>
    [Authored] public int m_beaconLayers;

    [Authored] public float m_querySphereRadius = 0.3f;

    protected override void OnCreated()
    {
        m_myNet = Get<NetView>()!;
        if (!m_myNet.TransferOwnershipAllowed())
            Log.Error("ERROR ownership needs to be takeover");
    }

    protected override void OnFrame()
    {
        if (!m_myNet.IsMine || FindNearestActor() is not { } actor)
            return;
        if (actor.Get<NetView>() is not { } view)
        {
            Log.Error("No network!");
            return;
        }
        if (view.Owner is not { } owner || owner == m_myNet.Owner || !m_myNet.TransferOwnershipAllowed())
            return;
        Log.Info($"trans from {m_myNet.Owner!.Number} to {owner.Number}");
        m_myNet.TransferOwnershipRequest(owner.Number, transferAllChildren: false);
    }

    private SceneObject? FindNearestActor()
    {
        Vector3 place = Transform.Position;
        int count = World.Physics.OverlapSphere(place, m_querySphereRadius, m_found, m_beaconLayers);
        SceneObject? nearest = null;
        float least = float.MaxValue;
        foreach (Collider? collider in m_found.AsSpan(0, count))
        {
            if (collider!.SceneObject.Parent is not { } actor || (m_actorLayers & 1 << actor.Layer) == 0)
                continue;
            float distance = Vector3.DistanceSquared(actor.Transform.Position, place);
            if (distance >= least)
                continue;
            nearest = actor;
            least = distance;
        }
        return nearest;
    }
}

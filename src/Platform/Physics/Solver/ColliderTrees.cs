/*
 * Keeps collider proxies in up to 32 trees, one for each layer, and answers box, ray and sweep
 * questions from them. A tree is made when its layer gets its first proxy. Add notes the layer in
 * the proxy, and Remove and Update rely on that note to find the right tree. Questions walk the
 * set bits of a mask and pass over layers without a tree.
 */
using Jitter2.Collision;
using Jitter2.DataStructures;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>
/// All colliders by their places. Each layer has a tree of its own, because most questions concern few of them: a shadow that
/// looks for the floor passes no toys.
/// </summary>
internal sealed class ColliderTrees
{
    private readonly DynamicTree?[] m_trees = new DynamicTree?[32];

    internal void Add(ColliderProxy proxy)
    {
        // Kept because the object's layer may change while the proxy still sits in the old tree.
        proxy.Layer = proxy.Collider.SceneObject.Layer;
        (m_trees[proxy.Layer] ??= new DynamicTree(static (_, _) => false)).AddProxy(proxy, false);
    }

    internal void Remove(ColliderProxy proxy) => m_trees[proxy.Layer]!.RemoveProxy(proxy);

    /// <summary>Puts a collider to its place in the trees after its box or layer has changed.</summary>
    internal void Update(ColliderProxy proxy)
    {
        if (proxy.Layer == proxy.Collider.SceneObject.Layer)
        {
            m_trees[proxy.Layer]!.Update(proxy);
            return;
        }
        // Remove must come first: Add overwrites the layer that tells which tree to leave.
        Remove(proxy);
        Add(proxy);
    }

    internal void Query<T>(ref T sink, in JBoundingBox box, int mask) where T : ISink<IDynamicTreeProxy>
    {
        // Each round clears the lowest set bit: 0b1010 asks layer 1, then layer 3. A mask of -1
        // asks all 32.
        for (; mask != 0; mask &= mask - 1)
            TreeOf(mask)?.Query(ref sink, box);
    }

    internal bool RayCast(in JVector origin, in JVector direction, float length, int mask, DynamicTree.RayCastFilterPre filter,
        out DynamicTree.RayCastResult nearest)
    {
        // The best distance so far limits the next tree: with length 10 and a hit at 4, later
        // layers are searched only up to 4. Without a hit, Entity stays null.
        nearest = new DynamicTree.RayCastResult { Lambda = length };
        for (; mask != 0; mask &= mask - 1)
            if (TreeOf(mask) is { } tree
                && tree.RayCast(origin, direction, nearest.Lambda, filter, null, out IDynamicTreeProxy? hit, out JVector normal, out float distance))
                nearest = new DynamicTree.RayCastResult { Entity = hit!, Normal = normal, Lambda = distance };
        return nearest.Entity is not null;
    }

    internal bool SweepCast<T>(in T body, in JQuaternion turn, in JVector origin, in JVector direction, float length, int mask,
        DynamicTree.SweepCastFilterPre filter, out DynamicTree.SweepCastResult nearest) where T : ISupportMappable
    {
        nearest = new DynamicTree.SweepCastResult { Lambda = length };
        for (; mask != 0; mask &= mask - 1)
            if (TreeOf(mask) is { } tree
                && tree.SweepCast(body, turn, origin, direction, nearest.Lambda, filter, null,
                    out IDynamicTreeProxy? hit, out _, out JVector point, out JVector normal, out float distance))
                nearest = new DynamicTree.SweepCastResult { Entity = hit!, PointB = point, Normal = normal, Lambda = distance };
        return nearest.Entity is not null;
    }

    /// <summary>
    /// Takes the lowest set bit. The mask must not be 0, which would give index 32, past the end.
    /// </summary>
    private DynamicTree? TreeOf(int mask) => m_trees[BitOperations.TrailingZeroCount(mask)];
}

using Brelun.VoxelEngine;

namespace Brelun.Tests.Previews;

public sealed class PoolManagerTests : RoomTest
{
    [Fact]
    public void Thumbnails_go_round_and_come_back_as_new()
    {
        World world = Start();
        using World.Visit visit = world.Enter();
        PoolManager pool = PoolManager.Instance;
        SceneObject first = pool.GetVoxelPreviewInstance();
        first.SetParent(null);
        first.SetActive(true);
        first.Transform.LocalScale = new Vector3(3);
        first.Transform.Position = Vector3.One;
        first.Get<VoxelPreviewController>()!.SetIsSpinning(false);
        first.Get<VoxelVolume>()!.ChangeMeshingMode(MeshingMode.Smooth, applyNow: false);
        first.Get<VoxelPreviewController>()!.m_finalScale = new Vector3(2);
        pool.ReturnVoxelPreviewToPool(first.Get<VoxelPreviewController>()!);
        Assert.False(first.IsActiveInHierarchy);

        List<SceneObject> lent = [.. Enumerable.Range(0, 70).Select(_ => pool.GetVoxelPreviewInstance())];

        Assert.Equal(first, lent[^1]);
        Assert.Equal((Vector3.Zero, Vector3.One), (first.Transform.LocalPosition, first.Transform.LocalScale));
        Assert.Equal((true, MeshingMode.Greedy), (first.Get<VoxelPreviewController>()!.GetIsSpinning(), first.Get<VoxelVolume>()!.GetMeshingMode()));
        Assert.Equal(Vector3.One, first.Get<VoxelPreviewController>()!.m_finalScale);
        Assert.DoesNotContain(pool.GetVoxelPreviewInstance(), lent);
        Assert.True(Log.Has("we ran out of voxel previews!"));
    }
}

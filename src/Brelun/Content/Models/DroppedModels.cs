using System.Security.Cryptography;
using Brelun.Content.Cloud;
using Platform.Storage;

namespace Brelun.Content;

/// <summary>
/// Models that somebody brought as a file. They are known by its content, in every room alike, and the services hand the file
/// to whoever sees the model.
/// </summary>
internal static class DroppedModels
{
    /// <summary>Steeper surfaces are walls.</summary>
    private const float k_flat = 0.7f;

    private const float k_deepest = 3;

    /// <summary>Metres above the ground at which a model appears: from there the ground is found again once its size is known.</summary>
    private const float k_aboveGround = 0.005f;

    internal static bool IsId(string uid) => uid.Length == 2 * SHA256.HashSizeInBytes && uid.All(char.IsAsciiHexDigitUpper);

    /// <summary>Where the services keep it.</summary>
    internal static string AddressOf(string uid) => $"{ContentFiles.k_address}{uid}.glb";

    /// <param name="point">A place on a surface.</param>
    internal static void Bring(Component owner, byte[] file, string title, Vector3 point, Vector3 normal)
    {
        World world = owner.World;
        PersistentFileCache cache = PersistentFileCacheManager.Instance.GetSketchfabCache();
        world.Background.Run(owner, () => Keep(cache, world.Data.Files, file), uid =>
        {
            if (uid is null)
            {
                DroppedFiles.Instance.Refuse("There is no GLB<br>or glTF model in it");
                return;
            }
            SharedFiles.Instance.Share(AddressOf(uid), file);
            DroppedFiles.Instance.PlaceWhenThereIsRoom(() => Place(world, uid, title, point, normal));
        }, DroppedFiles.TellWhyNot);
    }

    /// <summary>Puts a model among its user's imports once others can have it: there one finds only what can be shown.</summary>
    private static void Remember(string uid, string title) => SharedFiles.Instance.Offer(AddressOf(uid), isThere =>
    {
        if (isThere)
            CloudManager.Instance.AddImport(new BrelunImport { type = BrelunImport.ImportType.SKETCHFAB, title = title, data = uid });
    });

    /// <summary>Puts a model's file into the cache and answers with its id; null when it holds no model.</summary>
    [AnyThread]
    internal static string? Keep(PersistentFileCache cache, I_FileLayer files, byte[] file)
    {
        string uid = Convert.ToHexString(SHA256.HashData(file));
        if (cache.IsInPersistentModels(uid, SketchfabNetworkObject.k_expectedFile, SketchfabNetworkObject.k_otherFiles, out _))
            return uid;
        string folder = cache.GetUniqueTemporaryStoragePath();
        try
        {
            if (ModelArchive.Unpack(files, file, folder) is null)
                return null;
            return cache.MoveToPersistentModels(folder, uid) ? uid : throw new IOException("It can't be kept");
        }
        finally
        {
            if (files.FolderExists(folder))
                files.DeleteFolder(folder);
        }
    }

    /// <summary>
    /// The ground below the middle of a thing on which this place lies: a model finds room beside that once its size is
    /// known. Null for a place on the room itself.
    /// </summary>
    private static Vector3? FindBelowThing(World world, Vector3 place, Vector3 normal)
    {
        const float near = 0.01f;
        return world.Physics.Raycast(new Ray(place + normal * near, -normal), 2 * near, out RayHit hit, Layers.k_solid, triggers: false)
            && hit.SceneObject.GetAbove<NetworkObject>()?.SceneObject.ColliderWorldBounds() is { } thing
            && world.Physics.Raycast(new Ray(thing.Center, -Vector3.UnitY), k_deepest, out RayHit ground, Layers.k_room, triggers: false) ? ground.Point : null;
    }

    /// <summary>The ground below a place before a wall; on a table that would hide it there.</summary>
    private static Vector3 FindGround(World world, Vector3 place, float half)
    {
        if (!world.Physics.Raycast(new Ray(place, -Vector3.UnitY), k_deepest, out RayHit ground, Layers.k_surfaces, triggers: false))
            return place;
        Vector3 eye = GameCamera.main.Transform.Position, way = ground.Point + Vector3.UnitY * half - eye;
        if (!world.Physics.Raycast(new Ray(eye, Vector3.Normalize(way)), way.Length() - half, out RayHit before, Layers.k_surfaces, triggers: false))
            return ground.Point;
        return before.Normal.Y >= k_flat ? before.Point : place;
    }

    /// <summary>Puts a model there, upright and looking at the user.</summary>
    private static void Place(World world, string uid, string title, Vector3 point, Vector3 normal)
    {
        float half = GameManager.Instance.GetDefault3DModelSize() / 2;
        bool isOnGround = normal.Y >= k_flat;
        if (FindBelowThing(world, point, normal) is { } below)
            (point, isOnGround) = (below, false);
        else if (!isOnGround)
            point = FindGround(world, point + normal * half, half);
        Vector3 toUser = -GameCamera.main.Transform.Forward with { Y = 0 };
        SceneObject? spawned = ItemManager.Instance.Spawn(GameManager.m_sketchfabItemId, ItemType.Internal,
            GameUtils.WorldToStagePoint(point + Vector3.UnitY * k_aboveGround), GameUtils.WorldToStageRotation(Rotation.LookRotation(toUser)), 0);
        if (spawned?.Get<SketchfabNetworkObject>() is not { } model)
            return;
        model.InitializeWith(uid);
        model.LocalSetCollisionMode(BrelunModel.CollisionMode.BasicBox);
        model.LocalPlayAnimation(true);
        model.FirstShown = size =>
        {
            PlaceInSight.Seek(model, size, point, isOnGround);
            Remember(uid, title);
        };
    }
}

using Brelun.Content;
using Brelun.Manipulation;
using Brelun.VoxelEngine;
using Brelun.Xr;
using Platform.Maths;

namespace Brelun.Tests.Sharing;

/// <summary>People are busy with something in a room, and leave it in every way there is.</summary>
public abstract class LeavingTest : HandTest
{
    public enum Way { GoesOffline, Closes, IsKilled, LosesLine }

    /// <param name="Make">The thing, at a place on the stage.</param>
    /// <param name="SeenAs">What others read who want it, too.</param>
    protected sealed record Deed(string Name, Func<Vector3, NetworkObject> Make, Action<NetworkObject> Begin, Func<NetworkObject, bool> IsBusy, string? SeenAs)
    {
        /// <summary>A moment later.</summary>
        internal Action Then { get; init; } = () => { };
    }

    /// <summary>Long frames: there are many people, and little to see.</summary>
    protected void Wait(float seconds) => Step((int)(seconds * 20), 0.05f);

    protected World[] Join(int count)
    {
        World[] people = [.. Enumerable.Range(0, count).Select(_ => StartWithThings())];
        foreach (World world in people)
            EnterDen(world);
        Wait(3);
        return people;
    }

    protected void Leave(World world, Way way)
    {
        switch (way)
        {
            case Way.GoesOffline:
                GoHome(world);
                break;
            case Way.Closes:
                In(world, () => KeptScenes.Instance.KeepForNextTime());
                In(world, world.Room.Disconnect);
                Asleep.Add(world);
                break;
            case Way.IsKilled:
                Asleep.Add(world);
                Relay.Cut(world.Room);
                break;
            case Way.LosesLine:
                Relay.Deaden(world.Room);
                break;
        }
    }

    protected static Vector3 PlaceOf(int index) => HomeRoom.TableTop + new Vector3(-0.6f + 0.4f * (index % 4), 0.06f, index < 4 ? 0.2f : -0.15f);

    protected static BeaconTrackerEdit RightHand => (BeaconTrackerEdit)BeaconTrackerManager.Instance.GetBeaconTracker(BPNode.RightHand)!;

    protected static void Take(NetworkObject thing) => RightHand.BeginManualGrab(thing.Get<Interactible>()!.GetBeacon(), isGrabToggle: true, 0);

    protected static NetworkObject MakeCube(Vector3 place) => Cube.Spawn(place + Vector3.UnitY / 2).Get<NetworkObject>()!;

    protected static NetworkObject Make(InternalItems item, Vector3 place) =>
        ItemManager.Instance.Spawn((int)item, ItemType.Internal, place + Vector3.UnitY / 2, Quaternion.Identity, 0)!.Get<NetworkObject>()!;

    protected static NetworkObject MakeText(Vector3 place)
    {
        var text = (TextNetworkObject)Make(InternalItems.TextLabel, place);
        text.SetText("Hi");
        return text;
    }

    protected static NetworkObject MakeFigure(Vector3 place)
    {
        var figure = (VoxelVolumeController)Make(InternalItems.VoxelVolume, place);
        VoxelVolume volume = figure.GetVoxelVolume();
        volume.UpdateCurrentFrameSize(8, 8, 8, clearData: true);
        volume.AddFrame(0);
        volume.CreateChunks(onlyAllocate: true);
        volume.SetVoxelAtArrayPosition(4, 4, 4, Voxel.Solid(new Colour32(214, 90, 74)));
        volume.UpdateChunks(immediate: true);
        return figure;
    }

    protected static NetworkObject MakeGroup(Vector3 place)
    {
        NetworkObject group = Make(InternalItems.EmptyGroup, place);
        group.AdoptChild(MakeCube(place), Vector3.Zero, Quaternion.Identity, Vector3.Zero);
        return group;
    }
}

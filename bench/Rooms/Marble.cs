/*
 * Gives RelayLoad an object to stream: Options registers it as a template under Path, and each
 * world instantiates it by that path. Write and Read must keep the same fields in the same order.
 */
using Platform.Rooms;

namespace Bench.Rooms;

/// <summary>An object that streams a pose and a velocity.</summary>
internal sealed class Marble : RoomView, I_StateStream
{
    internal const string Path = "Bench/Marble";

    internal static WorldOptions Options
    {
        get
        {
            var templates = new TemplateCatalogue();
            templates.Add(Path, scope => scope.Add<Marble>());
            return new WorldOptions { Templates = templates };
        }
    }

    protected override void OnCreated() => Observed.Add(this);

    public void Write(StateWriter writer)
    {
        writer.Write(Transform.LocalPosition);
        writer.Write(Transform.LocalRotation);
        writer.Write(Vector3.UnitX);
    }

    public void Read(StateReader reader)
    {
        Transform.SetLocalPose(reader.ReadVector3(), reader.ReadQuaternion());
        // The velocity is dropped, but has to be read to move past it.
        reader.ReadVector3();
    }
}

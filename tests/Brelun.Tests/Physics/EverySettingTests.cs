using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.PhysicsEditor;
using Brelun.VoxelEngine;
using Platform.Maths;
using Platform.Physics;
using static Brelun.Services.ServiceManager;

namespace Brelun.Tests.Physics;

/// <summary>What was set on a thing is the same for its maker, a friend, a latecomer, and for whoever finds it again.</summary>
public sealed class EverySettingTests : VoxelTest
{
    private const float k_untilWritten = 30;

    [Theory]
    [InlineData(0.25f)]
    [InlineData(1)]
    [InlineData(4)]
    public void Each_setting_is_the_same_for_everybody_and_afterwards(float size)
    {
        World a = StartOnline(), b = StartOnline();
        VoxelVolumeController figure = SpawnModel(a), painting = SpawnModel(a, setUp: volume => volume.UpdateCurrentFrameSize(12, 12, 1, clearData: true));
        var plane = SpawnToy<AirplaneController>(a, ToysItems.Biplane, new Vector3(0, 1, -1));
        In(a, () =>
        {
            painting.SetIs2DVoxel(true);
            foreach (VoxelVolumeController model in (VoxelVolumeController[])[figure, painting])
                Edit(model, queue => queue.SetVoxel(new Colour(1, 0, 0), new VoxelPoint(3, 4, 0)));
            foreach (NetworkObject thing in (NetworkObject[])[figure, painting, plane])
                thing.Get<Interactible>()!.LocalScaleTo(size);
        });
        Run(1);
        Choose(a, figure, gravity: 0);
        Choose(a, painting, gravity: 0.5f);
        In(a, () =>
        {
            plane.Get<PhysicsComponent>()!.SetIsFrozen(true);
            Paint(figure, MeshingMode.Smooth, CollisionMode.BasicBox, material: 2);
            Paint(painting, MeshingMode.Greedy, CollisionMode.BasicSphere, material: 3);
        });
        Run(1);

        string[] made = Describe(a);
        Assert.Equal(3, made.Length);
        Assert.Equal(made, Describe(b));
        Assert.Equal(made, Describe(StartOnline()));

        In(a, () =>
        {
            foreach (NetworkObject thing in (NetworkObject[])[figure, painting, plane])
            {
                a.Service<RemovedThings>().Add(RemovedThings.Describe(thing.SceneObject)!);
                NetManager.Instance.DestroyNetworkObject(thing.SceneObject);
            }
        });
        Run(1);
        Assert.Empty(Describe(a));
        for (int i = 0; i < 3; i++)
            In(a, a.Service<RemovedThings>().BringBackLatest);
        Run(2);
        Assert.Equal(made, Describe(a));
        Assert.Equal(made, Describe(b));

        GoHome(a);
        Run(2);
        Drive(b, "save all\nclear\nwait 1\nload all\nwait 3");
        Assert.Equal(made, Describe(b));

        GoHome(b);
        Run(2);
        Drive(b, "load all\nwait 3");
        Run(k_untilWritten);
        Asleep.Add(b);
        Relay.Cut(b.Room);
        World next = Start(data: b.Data);
        Run(4);
        Drive(next, "load kept/latest/scene\nwait 3");
        Assert.Equal(made, Describe(next));
    }

    /// <summary>All that the panel can change, each to a value that no thing begins with.</summary>
    private void Choose(World world, NetworkObject thing, float gravity)
    {
        In(world, () =>
        {
            thing.AttachComponent(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT);
            ServiceManager.Instance.StartEditingItem(thing.SceneObject, isNewItem: false, (int)SERVICE_IDS.PHYSICS_EDIT);
        });
        Run(0.5f);
        In(world, () =>
        {
            var editor = (PhysicsEditorService)ServiceManager.Instance.GetServiceById(SERVICE_IDS.PHYSICS_EDIT)!;
            editor.SetIsFrozen(true);
            editor.SetMassAtCurrentScale(2.5f);
            editor.SetGravityMultiplier(gravity);
            editor.SetUnscaledDrag(0.3f);
            editor.SetUnscaledAngularDrag(0.4f);
            editor.SetCollisionDetectionMode(CollisionQuality.ContinuousDynamic);
            editor.SetPinConstraints(true, true, false, true);
            editor.SetMaterialBouncyness(0.7f);
            editor.SetMaterialStaticFriction(0.2f);
            editor.SetMaterialDynamicFriction(0.1f);
            editor.SetMaterialBounceCombine(2);
            editor.SetMaterialFrictionCombine(3);
            var physics = thing.Get<PhysicsComponent>()!;
            physics.SetCenterOfMass(new Vector3(0.01f, 0.02f, 0.03f));
            physics.SetGravitationalFieldType(ForceField_Type.FLAT);
            physics.SetGravitationalFieldForceType(ForceField_Force_Type.CONSTANT);
            physics.SetGravitationalOrientation(ForceField_Orientation.LEFT);
            physics.SetGravitationReach(0.5f);
            physics.SetGravitationStrength(0.6f);
            physics.SetGravitationDrag(0.7f);
            physics.SetGravitationAngularDrag(0.8f);
            physics.SetIsAntigravityField(true);
            editor.QuitServiceRequest();
        });
        Run(0.5f);
    }

    private static void Paint(VoxelVolumeController model, MeshingMode style, CollisionMode collider, int material)
    {
        model.StartedEditing();
        model.GetVoxelVolume().ChangeMeshingMode(style, applyNow: true);
        model.GetVoxelVolume().ChangeSelfShadingIntensity(0.35f, applyNow: true);
        model.GetVoxelVolume().ChangeCollisionMode(collider, evaluateImmediately: true);
        model.ChangeMaterial(material);
        model.FinishedEditing();
    }

    private static string[] Describe(World world) => In(world, () =>
        world.FindAll<PhysicsComponent>().Where(physics => physics.Get<Interactible>() is not null).Select(Describe).Order().ToArray());

    private static string Describe(PhysicsComponent physics)
    {
        bool isPinned = physics.GetPinConstraints(out bool x, out bool y, out bool z);
        RigidBody body = physics.GetRigidBody();
        List<object?> values =
        [
            physics.Get<Interactible>()!.m_currentScale, physics.GetIsFrozen(), physics.GetMassAtCurrentScale(), body.Mass, physics.GetGravityIntensity(),
            physics.GetUnscaledDrag(), body.Drag, physics.GetUnscaledAngularDrag(), body.AngularDrag, physics.GetCollisionDetectionMode(), isPinned, x, y, z,
            body.CenterOfMass.X, body.CenterOfMass.Y, body.CenterOfMass.Z,
            physics.GetGravitationalFieldType(), physics.GetGravitationalFieldForceType(), physics.GetGravitationalOrientation(), physics.GetGravitationReach(),
            physics.GetGravitationStrength(), physics.GetGravitationDrag(), physics.GetGravitationAngularDrag(), physics.GetIsAntigravityField(),
        ];
        if (physics.Get<PhysicMaterialComponent>() is { } surface)
            values.AddRange([surface.GetBouncyness(), surface.GetStaticFriction(), surface.GetDynamicFriction(), surface.GetBounceCombine(),
                surface.GetFrictionCombine()]);
        if (physics.Get<VoxelVolumeController>() is { } model)
        {
            VoxelVolume volume = model.GetVoxelVolume();
            values.AddRange([volume.GetMeshingMode(), volume.GetSelfShadingIntensity(), volume.m_collisionMode, volume.Is2DVoxel(), volume.VoxelSize, volume.Size,
                model.GetMaterialIndex(), model.GetMaxChunkSize(), volume.Material == GameManager.Instance.GetVoxelMaterialByIndex(model.GetMaterialIndex())]);
        }
        return string.Join(' ', values.Select(value => value is float number ? FormattableString.Invariant($"{number:0.0000}") : $"{value}"));
    }
}

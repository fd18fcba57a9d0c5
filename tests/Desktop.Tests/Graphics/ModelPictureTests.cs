/*
 * Draws the sample models side by side and compares the result with the stored models.png. Load
 * takes each sample from bytes to a file in the world's data, then to a plan and to a finished
 * object with its clips. The objects share one World, which the test steps on before the view
 * draws it.
 */
using System.Numerics;
using Desktop.Graphics;
using Desktop.Window;
using Platform.Animation;
using Platform.Graphics;
using Platform.Maths;
using Platform.Models;
using Platform.Models.Gltf;
using Tests.Models;

namespace Desktop.Tests.Graphics;

[Collection(WindowCollection.k_name)]
public sealed class ModelPictureTests : WorldTest
{
    private const int k_columns = 7;

    private readonly GameView m_view = new(new WindowOptions { IsHeadless = true, Width = 840, Height = 480 });

    /// <summary>Every way in which a file may tell of a model, one beside the other.</summary>
    [Fact]
    public void Models_of_all_kinds_look_as_they_did()
    {
        SceneObject eye = World.CreateObject("Eye");
        eye.Transform.LocalPosition = new Vector3(0, 0, 10);
        eye.Transform.LocalRotation = Rotation.FromEuler(0, 180, 0);
        eye.Add<Camera>(camera => camera.FieldOfView = 24);
        World.Service<Lighting>().AirDensity = 0;
        int place = 0;
        foreach (string name in SampleModels.s_all.Keys)
        {
            SceneObject model = Load(SampleModels.Write(name));
            // Seven to a row, both parts counted in whole steps: the ninth model has place 8 and
            // stands at x = 3 - 1 = 2, y = 1.5 - 1 = 0.5. The eye looks back along Z, so x = 3 is
            // on the left.
            model.Transform.LocalPosition = new Vector3(3 - place % k_columns, 1.5f - place / k_columns, 0);
            place++;
        }
        // Single fails as soon as a second sample brings an AnimationPlayer.
        AnimationPlayer player = World.FindAll<AnimationPlayer>().Single();
        player.Play("Motion");
        Step(36);

        m_view.AssertLooksLike(World, "models.png");
    }

    public override void Dispose()
    {
        m_view.Dispose();
        base.Dispose();
    }

    private SceneObject Load(byte[] file)
    {
        World.Data.Write("model.glb", file);
        ModelPlan plan = GltfReader.Read(World.Data.Files, World.Data.PathOf("model.glb"));
        var assembly = new ModelAssembly(plan, World, null);
        Assert.True(assembly.Continue(int.MaxValue / 2));
        foreach (AnimationClip clip in plan.Clips)
            assembly.Model.Get<AnimationPlayer>()!.AddClip(clip);
        return assembly.Model;
    }
}

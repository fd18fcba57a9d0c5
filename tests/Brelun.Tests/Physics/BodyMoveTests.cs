using Brelun.Physics;
using Platform.Physics;

namespace Brelun.Tests.Physics;

public class BodyMoveTests : WorldTest
{
    private const float k_step = 0.02f;

    [Fact]
    public void A_move_is_approached_in_the_next_frame_and_then_reached_exactly()
    {
        SceneObject wall = World.CreateObject("wall");
        TempRigidbody mover = wall.Add<TempRigidbody>();
        RigidBody body = wall.Get<RigidBody>()!;
        Step(1, k_step);
        mover.MovePosition(new Vector3(1, 0, 0));
        Step(1, k_step * 2);
        Assert.Equal(0.91f, body.Position.X, 1e-4f);
        Step(1, k_step);
        Assert.Equal(1, body.Position.X, 1e-5f);
        mover.DestroyYourself();
        Assert.Null(wall.Get<RigidBody>());
        Assert.Equal(1, wall.Transform.Position.X, 1e-5f);
    }

    [Fact]
    public void A_lent_body_pushes_with_all_colliders_below_it()
    {
        World.Physics.SetLayersCollide(0, 0);
        SceneObject door = World.CreateObject("door"), panel = World.CreateObject("panel", door), toy = World.CreateObject("toy");
        panel.Transform.LocalScale = new Vector3(0.1f, 2, 2);
        panel.Add<BoxCollider>();
        toy.Transform.Position = new Vector3(0.3f, 0, 0);
        toy.Add<BoxCollider>(box => box.Size = new Vector3(0.1f));
        toy.Add<RigidBody>(body => body.UsesGravity = false);
        TempRigidbody mover = door.Add<TempRigidbody>();
        for (int i = 1; i <= 50; i++)
        {
            mover.MovePosition(new Vector3(i * 0.01f, 0, 0));
            Step(1, k_step);
        }
        Assert.True(toy.Transform.Position.X > 0.57f);
        Assert.InRange(toy.Get<RigidBody>()!.Velocity.X, 0.4f, 0.8f);
    }

    [Fact]
    public void An_object_with_a_body_of_its_own_gets_no_second_one()
    {
        Log.Expect("pre-existing Rigidbody");
        SceneObject toy = World.CreateObject("toy");
        RigidBody own = toy.Add<RigidBody>();
        using (World.Enter())
            toy.Add<TempRigidbody>();
        Assert.Null(toy.Get<TempRigidbody>());
        Step();
        Assert.Same(own, toy.Get<RigidBody>());
    }
}

using Brelun.UI;

namespace Brelun.Tests.UI;

public sealed class SpinningModelTests : WorldTest
{
    [Fact]
    public void It_rests_with_its_face_ahead_once_it_was_seen_from_all_sides_and_spins_when_shown_again()
    {
        SpinningModel model = World.CreateObject("Model").Add<SpinningModel>();
        Step(72 * 5);
        Assert.False(IsAhead());
        Step(72 * 60);
        Assert.True(IsAhead());
        Step(72 * 5);
        Assert.True(IsAhead());

        model.SceneObject.SetActive(false);
        model.SceneObject.SetActive(true);
        Step(72 * 5);
        Assert.False(IsAhead());

        bool IsAhead() => model.Transform.Forward.Z > 0.99f;
    }
}

using System.Numerics;
using Platform.Input;

namespace Platform.Tests.Scene;

/// <summary>The pointer as the scene sees it while a picture takes several frames.</summary>
public sealed class DeskPointerTests
{
    [Fact]
    public void While_the_mouse_rests_the_pointer_does_not_stir()
    {
        var goal = new Vector2(0.859375f, 0.9305556f);
        var input = new DeskInput();
        input.Take(new DeskEvent(DeskEventKind.Move) { Position = goal });
        input.MovePointer();
        for (int left = 12; left > 0; left--)
        {
            input.FramesToPicture = left;
            input.MovePointer();
            Assert.Equal(goal, input.Position);
        }
    }
}

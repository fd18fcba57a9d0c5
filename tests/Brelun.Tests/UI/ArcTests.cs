using Brelun.UI;
using Platform.Maths;

namespace Brelun.Tests.UI;

public sealed class ArcTests : WorldTest
{
    [Theory]
    [InlineData(2, 36, 76)]
    [InlineData(20, 60, 16)]
    [InlineData(7, 42, 28)]
    [InlineData(1, 36, 148)]
    [InlineData(25, 36, 8)]
    public void Segments_decide_the_parts(int segments, int parts, int vertices)
    {
        using World.Visit visit = World.Enter();
        ArcModelGenerator arc = World.CreateObject("Arc").Add<ArcModelGenerator>(a => a.segments = segments);
        Step();
        Assert.Equal((parts, vertices), (arc.parts, arc.mesh.Vertices.Length));
        float end = 360f * (parts / segments) / parts;
        Vector3 last = arc.mesh.Vertices[^1];
        Assert.Equal(0, MathF.IEEERemainder(MathF.Atan2(last.Y, last.X) * Scalar.k_radToDeg - end, 360), 0.01);
    }

    [Fact]
    public void What_changes_before_it_is_seen_holds_when_it_is()
    {
        using World.Visit visit = World.Enter();
        SceneObject menu = World.CreateObject("Menu");
        menu.SetActive(false);
        ArcModelGenerator arc = World.CreateObject("Arc", menu).Add<ArcModelGenerator>();
        arc.outerRadius = 0.2f;
        arc.UpdateData();
        menu.SetActive(true);
        Step();
        Assert.Equal(0.2f, arc.mesh.Vertices.Max(vertex => vertex.X), 0.001f);
    }

    [Fact]
    public void The_middle_of_a_piece_turns_with_it()
    {
        using World.Visit visit = World.Enter();
        UIButton3DModelArc arc = World.CreateObject("Piece").Add<UIButton3DModelArc>(a => (a.segments, a.width, a.angle) = (4, 0.01f, -90));
        Step();
        Vector3 middle = arc.GetCenterWorldPosition();
        Assert.Equal(-45, MathF.Atan2(middle.Y, middle.X) * Scalar.k_radToDeg, 0.01);
        Assert.Equal((0.07, -0.005), (Math.Round(new Vector2(middle.X, middle.Y).Length(), 5), Math.Round(middle.Z, 5)));
    }
}

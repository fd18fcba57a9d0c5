/*
 * Checks that FewBoxes.Around covers all pieces with few boxes without filling the space between
 * them.
 */
using System.Numerics;
using Platform.Maths;

namespace Platform.Tests.Maths;

public class FewBoxesTests
{
    [Fact]
    public void Boxes_around_a_table_leave_out_the_room_below_it()
    {
        var leg = new Vector3(0.1f, 0.9f, 0.1f);
        // The top reaches from 0.9 to 1 in height, the four legs stand below its corners, 0.45
        // from the middle.
        List<Bounds> pieces =
        [
            Bounds.FromSize(new Vector3(0, 0.95f, 0), new Vector3(1, 0.1f, 1)),
            .. Enumerable.Range(0, 4).Select(i => Bounds.FromSize(new Vector3(i % 2 * 0.9f - 0.45f, 0.45f, i / 2 * 0.9f - 0.45f), leg)),
        ];
        List<Bounds> boxes = FewBoxes.Around(pieces, 8);

        Assert.InRange(boxes.Count, 5, 8);
        // Boxes are grown a little, since a corner on their very surface may be rounded to the
        // outside.
        Assert.All(pieces.SelectMany(static piece => Enumerable.Range(0, 8).Select(piece.Corner)),
            corner => Assert.Contains(boxes, box => box.Grown(1e-4f).Contains(corner)));
        // One point is under the middle of the top, the other between two legs.
        Assert.DoesNotContain(boxes, static box => box.Contains(new Vector3(0, 0.7f, 0)) || box.Contains(new Vector3(0.45f, 0.3f, 0)));
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 1)]
    public void What_fills_its_box_has_one(int pieces, int boxes) =>
        Assert.Equal(boxes, FewBoxes.Around([.. Enumerable.Repeat(new Bounds(default, Vector3.One), pieces)], 8).Count);
}

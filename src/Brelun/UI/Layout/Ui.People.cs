/*
 * Builds the group that shows who is in the room: a line of words above a row of heads. All heads
 * are made at once and handed to the UIPeople with the words. The layout callback places only the
 * row, so the heads themselves all start at its origin.
 */
namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>Shows who is in the room.</summary>
    public void People() => Group<UIPeople>("People", people =>
    {
        const float head = 0.012f;
        people.m_words = Detail("", lines: 1);
        SceneObject row = Child("Heads");
        // Only the number of colours counts here: every head starts out cream.
        people.m_heads = [.. PersonColours.s_flat.Select(_ => AddHead(row, head))];
        // The row's origin is the middle of a head at the left edge: in a width of 0.1 around 0 it
        // is -0.044, and that head reaches from -0.05 to -0.038.
        Add(new UiLeaf(UiKind.Text, head, head, (middle, size) =>
            row.Transform.LocalPosition = new Vector3(middle.X - (size.X - head) / 2, middle.Y, -UiStyle.k_grooveHeight)));
    });

    private MeshRenderer AddHead(SceneObject row, float side)
    {
        const float faceWidth = 0.009f, faceHeight = 0.0082f, eyeWidth = 0.0013f, eyeHeight = 0.0023f, eyeAt = 0.0017f;
        SceneObject head = Child("Head", row);
        Cover(head, Round(side, side), m_assets.Flat(UiStyle.s_cream));
        AddPart("Face", faceWidth, faceHeight, 0, 1, PersonColours.s_face);
        AddPart("Left eye", eyeWidth, eyeHeight, -eyeAt, 2, PersonColours.s_eyes);
        AddPart("Right eye", eyeWidth, eyeHeight, eyeAt, 2, PersonColours.s_eyes);
        return head.Get<MeshRenderer>()!;

        void AddPart(string name, float width, float height, float x, int layer, Colour colour)
        {
            SceneObject part = Child(name, head);
            // Face and eyes stand one and two hairs before the head, as flat shapes at one depth
            // would flicker.
            part.Transform.LocalPosition = new Vector3(x, 0, -layer * UiStyle.k_hair);
            Cover(part, Round(width, height), m_assets.Flat(colour));
        }

        static Slab Round(float width, float height) =>
            new(width, height, MathF.Min(width, height) / 2) { Thickness = 0, Bevel = 0, Shadow = 0, Fade = 0 };
    }
}

/*
 * Sets the weight, either typed or stepped along a 1, 2, 5 series, and passes it to m_owner in
 * kilograms.
 */
namespace Brelun.PhysicsEditor;

public sealed partial class PhysicsEditorServiceEditPanel
{
    /// <summary>Kilograms of the lightest thing.</summary>
    private const float k_leastMass = 0.1f;

    /// <summary>
    /// The buttons step up to the first limit; typing reaches to the second.
    /// </summary>
    private const float k_mostSteppedMass = 1000, k_mostMass = 1_000_000;

    /// <summary>
    /// Text that isn't a number gives 1, 0 gives 0.1 and -5 gives 5, each with a complaint. Only
    /// then is the field rewritten; a valid entry stays as it was typed.
    /// </summary>
    private void MassInputChanged()
    {
        (float mass, string? complaint) = m_massInputField.GetNumericValue(out float typed) switch
        {
            false => (1, "Invalid mass"),
            true when typed == 0 => (k_leastMass, "Mass can't be 0"),
            true when typed < 0 => (-typed, "Mass can't be negative"),
            _ => (typed, null),
        };
        if (complaint is not null)
        {
            FloatingTextManager.Instance.OrNull()?.Display(complaint, m_massInputField.Transform.Position);
            m_massInputField.SetNumericValue(mass);
        }
        m_owner.SetMassAtCurrentScale(mass);
    }

    /// <summary>Goes to the next mass: 0.1, 0.2, 0.5, 1, 2, 5 and so on.</summary>
    private void StepMass(int direction)
    {
        // Starts from the far end, and each candidate nearer to the mass replaces it. Up from 2, 5
        // replaces 1000 and 10 is no longer smaller; down from 2, 0.2, 0.5 and 1 follow each other
        // and 1 stays. The margin of one percent keeps a rounded 2 from counting as its own
        // neighbour.
        float mass = m_owner.GetMassAtCurrentScale(), next = direction > 0 ? k_mostSteppedMass : k_leastMass;
        for (float decade = k_leastMass; decade < k_mostSteppedMass; decade *= 10)
            foreach (float candidate in (ReadOnlySpan<float>)[decade, 2 * decade, 5 * decade])
                if (direction > 0 ? candidate > mass * 1.01f && candidate < next : candidate < mass * 0.99f && candidate > next)
                    next = candidate;
        m_massInputField.SetNumericValue(next);
        m_owner.SetMassAtCurrentScale(next);
    }
}

namespace Brelun.Manipulation;

/// <summary>The beam from a hand to what it holds from afar. It leaves along the hand and bends towards the thing.</summary>
public sealed partial class TractorBeam : Component
{
    private const int k_points = 20;

    /// <summary>How far the curve reaches out at either end, as a part of its length.</summary>
    private const float k_beamDirectionStrength = 0.25f;
    private const float k_maxSoundVolume = 0.5f;
    private const float k_dopplerLevel = 2;

    private readonly Vector3[] m_path = new Vector3[k_points];
    private AudioSource m_beamSound = null!;
    private Material m_ringMaterial = null!;
    private bool m_usingDefaultColor = true;

    [Authored] private Colour m_defaultColor = Colour.White;
    [Authored] private Colour m_alternateColor = new(1, 0, 1);
    [Authored] private LineRenderer m_lineRenderer = null!;
    [Authored] private LineRenderer m_halo = null!;
    [Authored] private SceneObject m_endGlow = null!;
    [Authored] private Renderer m_ringRenderer = null!;
    [Authored] private AudioClip m_beamAudioClip = null!;

    private bool m_shouldPlaySound;

    public bool IsOperating() => SceneObject.IsActive;

    /// <summary>Draws the beam from the hand to a place in the world.</summary>
    public void UpdatePoints(Vector3 worldEnd)
    {
        SceneObject.SetActive(true);
        Vector3 end = Transform.ToLocalPoint(worldEnd);
        float length = end.Length();
        if (length == 0)
            return;
        Vector3 leaving = Vector3.UnitZ * length * k_beamDirectionStrength, arriving = end * (1 - k_beamDirectionStrength);
        for (int i = 0; i < k_points; i++)
            m_path[i] = Curve(leaving, arriving, end, (float)i / (k_points - 1));
        m_endGlow.Transform.LocalPosition = end;
    }

    /// <summary>Switches the hum on or off: the beam hums while it moves, turns or scales the thing.</summary>
    public void ShouldPlaySound(bool shouldPlay) => m_shouldPlaySound = shouldPlay;

    public void Stop()
    {
        m_shouldPlaySound = false;
        SceneObject.SetActive(false);
    }

    public void UseDefaultColor(bool useDefault)
    {
        if (useDefault == m_usingDefaultColor)
            return;
        m_usingDefaultColor = useDefault;
        ApplyColors();
    }

    protected override void OnCreated()
    {
        m_beamSound = DeviceManager.Instance.BuildAudioSourceFor(Transform, m_beamAudioClip, loop: true, k_dopplerLevel);
        m_beamSound.Volume = 0;
        m_ringMaterial = m_ringRenderer.Material!.Clone();
        m_ringRenderer.Material = m_ringMaterial;
        m_lineRenderer.Points = m_halo.Points = m_path;
        ApplyColors();
    }

    protected override void OnFrame()
    {
        float delta = World.Clock.Delta;
        if (m_shouldPlaySound)
        {
            m_beamSound.Volume = Scalar.Lerp(m_beamSound.Volume, k_maxSoundVolume, 15 * delta);
            if (!m_beamSound.IsPlaying)
                m_beamSound.Play();
            return;
        }
        m_beamSound.Volume = Scalar.Lerp(m_beamSound.Volume, 0, 10 * delta);
        if (m_beamSound.Volume <= 0.01f)
            m_beamSound.Stop();
    }

    private void ApplyColors()
    {
        Colour colour = m_usingDefaultColor ? m_defaultColor : m_alternateColor;
        m_lineRenderer.StartColour = m_lineRenderer.EndColour = colour;
        m_halo.StartColour = m_halo.EndColour = colour.WithAlpha(m_halo.EndColour.A);
        (m_ringMaterial.Colour, m_ringMaterial.Accent) = (colour, colour * 0.6f);
    }

    /// <summary>A point of a cubic curve that begins at the origin, for t from 0 to 1.</summary>
    private static Vector3 Curve(Vector3 leaving, Vector3 arriving, Vector3 end, float t)
    {
        float u = 1 - t;
        return 3 * u * u * t * leaving + 3 * u * t * t * arriving + t * t * t * end;
    }
}

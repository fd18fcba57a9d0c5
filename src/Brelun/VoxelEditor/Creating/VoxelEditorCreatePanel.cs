/*
 * Reads voxel size, width, height and length from the sliders of the window for a new model or
 * painting, and shows what they come to in metres. SetOwner links the controller, and
 * ConfigureValues then picks the kind, the limits and the default size. Every change of size made
 * here ends in OnSizeChanged, which first tells the owner and then rewrites the metres. The scale
 * used for them is the last one passed to SetModelScaleText.
 */
using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>The size of a new model or painting, in voxels and in metres.</summary>
public sealed partial class VoxelEditorCreatePanel : UIWindow3D
{
    private VoxelCreatorController? m_owner;
    private bool m_is3DModel = true;
    /// <summary>
    /// Below any real scale, so the first scale of 0 or more passes the check in SetModelScaleText.
    /// Until then ShowDimensions counts it as 0.
    /// </summary>
    private float m_lastModelScale = -1;

    public bool Is3DModel() => m_is3DModel;

    public void SetOwner(VoxelCreatorController owner)
    {
        m_owner = owner;
        m_arrow.SceneObject.SetActive(true);
    }

    /// <summary>Metres of a voxel's side.</summary>
    public float GetVoxelSize() => m_voxelSize.GetValue() / 100;

    /// <summary>Width in voxels, as the height and the length.</summary>
    public int GetWidth() => Whole(m_width);
    public int GetHeight() => Whole(m_height);
    /// <summary>
    /// A painting is one voxel deep, whatever the hidden length slider holds.
    /// </summary>
    public int GetLength() => m_is3DModel ? Whole(m_length) : 1;

    public VoxelGrid GetSize() => new(GetWidth(), GetHeight(), GetLength());

    public void ConfigureValues(float default3DVoxelSize, float default2DVoxelSize, bool is2D)
    {
        // Set before ShowSize runs below, because GetLength depends on it.
        m_is3DModel = !is2D;
        m_titleText.SetText(is2D ? "New painting" : "New model");
        m_tooltip.SetText(is2D ? "Use a custom brush for a better painting experience" : "You can only draw within this space");
        m_lengthLine.SetActive(!is2D);
        m_pasteSize.SetActive(!is2D);
        // The slider holds centimetres: 0.05 m is shown as 5, and GetVoxelSize divides by 100
        // again.
        m_voxelSize.SetValueVisual(100 * (is2D ? default2DVoxelSize : default3DVoxelSize));
        // The new limits go to the sliders before the default size does, so that the size meets
        // the range of its own kind.
        VoxelGrid most = is2D ? VoxelCreatorController.s_max2DSize : VoxelCreatorController.s_max3DSize;
        (m_width.m_maxXValue, m_height.m_maxXValue) = (most.X, most.Y);
        m_width.On3DModelChanged();
        m_height.On3DModelChanged();
        ShowSize(is2D ? VoxelCreatorController.s_default2DSize : VoxelCreatorController.s_default3DSize);
        m_owner.OrNull()?.SetModelScaleText();
    }

    public void SetModelScaleText(float scale)
    {
        if (Scalar.Approximately(scale, m_lastModelScale))
            return;
        m_lastModelScale = scale;
        m_sizeCaption.SetText(FormattableString.Invariant($"Dimensions at scale {scale:0.##} (in metres)"));
        ShowDimensions();
    }

    /// <summary>Switches the button off that makes the model: once is enough.</summary>
    public void SetIsCreating() => m_create.SetInteractionEnabled(false);

    protected override void OnFrame()
    {
        if (m_owner.IsAlive())
            m_arrow.PointAt(m_owner.Transform.Position);
    }

    private void OnSizeChanged()
    {
        m_owner.OrNull()?.ConfigChanged();
        ShowDimensions();
    }

    private void OnPasteCustomBrushSizePressed()
    {
        if (m_owner.OrNull()?.GetCustomBrushSize() is not { } size)
            return;
        VoxelGrid most = VoxelCreatorController.s_max3DSize;
        // A brush may be larger than a model is allowed to be, or have an empty side: 0 becomes 1.
        ShowSize(new VoxelGrid(Math.Clamp(size.X, 1, most.X), Math.Clamp(size.Y, 1, most.Y), Math.Clamp(size.Z, 1, most.Z)));
    }

    private void ShowSize(VoxelGrid size)
    {
        m_width.SetValueVisual(size.X);
        m_height.SetValueVisual(size.Y);
        m_length.SetValueVisual(size.Z);
        // Called once after all three sliders are set, so the owner is not told of a half-changed
        // size.
        OnSizeChanged();
    }

    private void ShowDimensions()
    {
        // For example, 20 voxels of 0.05 m at scale 0.5 give 0.5 m.
        Vector3 metres = GetSize().ToVector() * (GetVoxelSize() * MathF.Max(m_lastModelScale, 0));
        m_widthText.SetText(FormattableString.Invariant($"{metres.X:0.##}"));
        m_heightText.SetText(FormattableString.Invariant($"{metres.Y:0.##}"));
        m_lengthText.SetText(FormattableString.Invariant($"{metres.Z:0.##}"));
    }

    /// <summary>Halves go to the even neighbour.</summary>
    private static int Whole(UISlider3D slider) => (int)MathF.Round(slider.GetValue());
}

using Brelun.VoxelEngine;

namespace Brelun.Content;

/// <summary>
/// The loaded model of a content object: what it is called and made of, its colliders, and its animation, which
/// stops while a copy in voxels is made of it. It hangs below its owner.
/// </summary>
public partial class BrelunModel : Component, I_ScannedModel
{
    private int m_triangleCount;
    private int m_licenseMask;
    private string m_title = "";
    private string m_description = "";

    public int GetTriangleCount() => m_triangleCount;
    public void SetTriangleCount(int triangleCount) => m_triangleCount = triangleCount;

    /// <summary>Bits of <see cref="NetworkObject.Model_License"/>.</summary>
    public int GetLicenseMask() => m_licenseMask;

    public void SetLicenseMask(int licenseMask) => m_licenseMask = licenseMask;
    public string GetTitle() => m_title;
    public void SetTitle(string title) => m_title = title;
    public string GetDescription() => m_description;
    public void SetDescription(string description) => m_description = description;

    /// <summary>It is not for everybody's age.</summary>
    internal bool IsRestricted { get; set; }

    /// <summary>Bytes that it takes of the memory.</summary>
    public virtual long GetMemoryUse() => 0;

    public virtual void InitializeWith(int triangleCount) => m_triangleCount = triangleCount;
    public virtual void ResetToInitialAnimationState() => StopAnimation();
    [Agreed]
    public virtual bool HasAnimation() => false;
    public virtual bool IsPlayingAnimation() => false;
    public virtual void StopAnimation() { }
    public virtual void PlayAnimation() { }

    /// <summary>Called before a voxel copy is taken.</summary>
    public virtual void PrepareForScan() { }

    public virtual void ScanComplete() { }

    /// <summary>Frees meshes, materials and textures that were made for this model.</summary>
    public virtual void ReleaseResources() { }

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (BrelunModel)source;
        m_triangleCount = original.m_triangleCount;
        m_licenseMask = original.m_licenseMask;
        m_title = original.m_title;
        m_description = original.m_description;
        IsRestricted = original.IsRestricted;
        CloneColliders(original, copies);
    }
}

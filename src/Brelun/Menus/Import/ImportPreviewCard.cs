using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>A small picture of an importable item, for grids.</summary>
[Pending]
public class ImportPreviewCard : UIButton3D, I_GridDisplayItem
{
    public virtual void InitializeWith(BrelunImport anImport) { }
    public void SetGridToCallback(UIGridDisplay? grid) { }
}

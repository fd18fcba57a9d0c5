using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>Shows one importable item beside the page that lists it.</summary>
[Pending]
public sealed class ImportWindow : UIAttachment
{
    public I_ImportWindowReceiver? m_attachedToReceiver;

    public void AttachToWindowReceiver(I_ImportWindowReceiver aReceiver) => m_attachedToReceiver = aReceiver;
    public void DetachFromWindowReceiver() => m_attachedToReceiver = null;
    public void DisplayImport(BrelunImport importToDisplay) { }
}

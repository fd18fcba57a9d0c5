namespace Brelun.Manipulation;

/// <summary>The round menu on a hand.</summary>
[Pending]
public class HandUIWindow : UIWindow3D
{
    public void SetControllingBodyPart(BPNode node) { }
}

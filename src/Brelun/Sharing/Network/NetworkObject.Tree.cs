namespace Brelun.Sharing;

public partial class NetworkObject
{
    /// <summary>Most objects on a way down from the stage. Files hold little more.</summary>
    private const int k_maxDepth = 30;

    private readonly List<NetworkObject> m_children = [];
    private NetworkObject? m_myParent;

    public NetworkObject? GetParent() => m_myParent;

    /// <summary>The direct children, as a copy in the order of their adoption.</summary>
    public NetworkObject[] GetChildren() => [.. LiveChildren];

    internal bool HasChildren => m_children.Count > 0;

    public int GetChildrenCount() => LiveChildren.Count();
    public bool ContainsChild(NetworkObject child) => m_children.Contains(child);

    /// <summary>The children that count: a destroyed one leaves the list only at the end of the frame.</summary>
    private IEnumerable<NetworkObject> LiveChildren => m_children.Where(child => child.IsAlive());

    /// <summary>All descendants.</summary>
    [Agreed]
    public virtual int GetTotalChildCount() => LiveChildren.Sum(child => 1 + child.GetTotalChildCount());

    public virtual void TotalChildCountChanged() => m_myParent.OrNull()?.TotalChildCountChanged();

    /// <summary>Whether this object and everything below it is ready.</summary>
    public virtual bool AllChildrenReady() => IsReady && LiveChildren.All(child => child.AllChildrenReady());

    /// <summary>Triangles of this object and its direct children.</summary>
    public int GetTriangleCoundWithChildren() => GetTriangleCount() + LiveChildren.Sum(child => child.GetTriangleCount());

    public bool UsesExternalDataProvidersWithChildren => UsesExternalDataProviders || LiveChildren.Any(child => child.UsesExternalDataProviders);

    /// <summary>Whether this object or anything below it is not for everybody's age.</summary>
    public bool GetIsRestrictedWithChildren() => GetIsRestricted() || LiveChildren.Any(static child => child.GetIsRestrictedWithChildren());

    /// <summary>Takes an object over from wherever it hangs. A scale of zero leaves its own.</summary>
    public virtual void AdoptChild(NetworkObject? myChild, Vector3 localPos, Quaternion localRot, Vector3 remoteLocalScale)
    {
        if (!MayAdopt(myChild))
            return;
        myChild.m_myParent.OrNull()?.RemoveChild(myChild, isBeingDestroyed: false);
        Interactible? interactible = myChild.Get<Interactible>();
        interactible?.OnBeforeNewParent();
        myChild.SceneObject.SetParent(SceneObject);
        myChild.Place(localPos, localRot, remoteLocalScale);
        interactible?.OnAfterNewParent();
        m_children.Add(myChild);
        myChild.SetParent(this);
        TotalChildCountChanged();
    }

    public virtual void RemoveChild(NetworkObject? myChild, bool isBeingDestroyed)
    {
        if (myChild is null)
        {
            Log.Error("Attempted to remove a null child");
            return;
        }
        if (!m_children.Remove(myChild))
        {
            Log.Error("Cannot remove a child that is not mine!!");
            return;
        }
        if (!isBeingDestroyed)
        {
            myChild.SceneObject.SetParent(null);
            myChild.m_myParent = null;
        }
        TotalChildCountChanged();
    }

    /// <summary>Called when the object is about to be removed from all peers. Everything below goes with it.</summary>
    public virtual void OnBeforeNetworkDestroy()
    {
        foreach (NetworkObject child in GetChildren())
        {
            // Those of others that hang below one's own object stay there, and end with it.
            if (child.m_networkView.OrNull() is { } view && !view.IsMasterOfView())
                continue;
            m_children.Remove(child);
            child.m_myParent = null;
            child.SceneObject.SetParent(null);
            NetManager.Instance.DestroyNetworkObject(child.SceneObject);
        }
    }

    private int Depth => m_myParent.OrNull() is { } parent ? 1 + parent.Depth : 0;

    /// <summary>Levels of objects from this one down.</summary>
    private int Height => 1 + m_children.Select(child => child.Height).DefaultIfEmpty().Max();

    private bool MayAdopt([NotNullWhen(true)] NetworkObject? child)
    {
        string? refusal = null;
        if (child is null)
            refusal = "Attempted to add a null child";
        else if (child == this || FindLinkTo(child) is not null)
            refusal = "Attempted to add a child that would cause a circular reference";
        else if (child.m_myParent == this)
            refusal = this is Stage ? "" : $"Attempted to add a child that was already mine!  I'm {SceneObject.Name} he is {child.SceneObject.Name}";
        else if (child is Stage)
            refusal = "Attempted to add a stage as a child!, something went very wrong. aborting";
        else if (IsPartOfPerson || (child.IsPartOfPerson && this is not Stage))
            refusal = $"Attempted to hang {child.SceneObject.Name} below {SceneObject.Name}";
        else if (Depth + child.Height > k_maxDepth)
            refusal = $"Attempted to hang {child.SceneObject.Name} too deep";
        if (refusal is null)
            return true;
        if (refusal.Length > 0)
            Log.Error(refusal);
        return false;
    }

    /// <summary>This object or the one above it that hangs right below another; null when none does.</summary>
    private NetworkObject? FindLinkTo(NetworkObject top)
    {
        NetworkObject? link = this;
        while (link is not null && link.m_myParent != top)
            link = link.m_myParent;
        return link;
    }

    private void Place(Vector3 localPosition, Quaternion localRotation, Vector3 localScale)
    {
        Transform.SetLocalPose(localPosition, localRotation);
        if (localScale != Vector3.Zero)
            Transform.LocalScale = localScale;
    }

    private void SetParent(NetworkObject parent)
    {
        if (m_myParent.IsAlive())
            Log.Error("Setting new parent but I already had one!");
        m_myParent = parent;
        if (!m_isFollowingOthers)
            AnnounceParent(parent, newcomer: null);
    }
}

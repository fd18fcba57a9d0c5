namespace Brelun.Sharing;

/// <summary>Which type of component stands behind each <see cref="NETWORK_COMPONENT_ID"/>.</summary>
public sealed class NetworkComponentSpecList : Singleton<NetworkComponentSpecList>
{
    /// <summary>The types of components in the order of their ids.</summary>
    [Authored] internal Type[] m_networkComponents = null!;

    public Type GetComponentSystemType(int componentId)
    {
        if (IsKnown(componentId))
            return m_networkComponents[componentId];
        Log.Error($"Invalid component id {componentId}");
        throw new NotImplementedException($"Component id {componentId}");
    }

    /// <summary>Whether objects may gain and lose components of this kind while they live.</summary>
    public bool IsAttachable(int componentId) =>
        IsKnown(componentId) && m_networkComponents[componentId].IsAssignableTo(typeof(I_NetworkComponent));

    private bool IsKnown(int componentId) => componentId >= 0 && componentId < m_networkComponents.Length;
}

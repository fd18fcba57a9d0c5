namespace Brelun.Manipulation;

public sealed partial class Beacon
{
    private int m_operationsMask;

    /// <summary>What may be done with an object. The numbers are bits of the beacon's mask.</summary>
    public enum SUPPORTED_OPERATIONS
    {
        /// <summary>Never set; as a tracker's filter it lets everything pass.</summary>
        NONE = 0,
        EDIT_PLUGGABLE = 1,
        EDIT_TRANSLATE = 2,
        EDIT_ROTATE = 3,
        EDIT_SCALE = 4,
        EDIT_SCALE_XYZ = 5,
        EDIT_VOXEL = 6,
        PERSIST_DATA = 7,
        EDIT_GROUP = 8,

        /// <summary>No menu offers anything for it.</summary>
        CONTEXT_DISABLED = 9,
        SCANNABLE_OBJECT = 10,
        EDIT_LABEL = 11,
        EDIT_3D_MODEL = 12,
        EDIT_PHYSICS = 13,
    }

    /// <summary>Allows one more operation. They are added and never taken back.</summary>
    public void AddOperationSupport(SUPPORTED_OPERATIONS operation) => m_operationsMask |= 1 << (int)operation;

    public bool SupportsOperation(SUPPORTED_OPERATIONS operation) => (m_operationsMask & 1 << (int)operation) != 0;

    /// <summary>All operations that the object supports. Edit services tell from it whether it is one for them.</summary>
    public int GetSupportedOperationsMask() => m_operationsMask;
}

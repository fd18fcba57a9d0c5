namespace Brelun.Sharing;

/// <summary>Ids of property-set components. They are stored in files and sent to peers.</summary>
public enum NETWORK_COMPONENT_ID
{
    PHYSICS_COMPONENT = 0,
    VOXEL_VOLUME_COMPONENT = 1,
    MESHING_MANAGER_COMPONENT = 2,
    PHYSICS_MANAGER_COMPONENT = 3,
    STAGE_COMPONENT = 4,
    PHYSIC_MATERIAL_COMPONENT = 5,
    PLAYER_BODYPART_MODEL = 6,
    TEXTLABEL_COMPONENT = 7,
    SKETCHFAB_MODEL = 8,
    IMAGE_MODEL = 9,
    YOUTUBE_MODEL = 10,
    COMPONENT_COUNT = 11,
}

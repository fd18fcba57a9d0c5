using System.Runtime.InteropServices;

namespace Brelun.VoxelEngine;

public enum VoxelState : byte
{
    Inactive = 0,
    Active = 1,

    /// <summary>It is there, but neither solid nor visible. Nothing makes it, stored models may hold it.</summary>
    Hidden = 2,
}

/// <summary>One cell of a voxel model. All zero is an empty cell.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public readonly partial record struct Voxel(VoxelState State, Colour32 Color)
{
    public bool Active => State == VoxelState.Active;

    public static Voxel Solid(Colour32 colour) => new(VoxelState.Active, colour);
}

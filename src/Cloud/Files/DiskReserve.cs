using Microsoft.AspNetCore.Http;

namespace Cloud.Files;

/// <summary>What strangers can't fill of a disk.</summary>
internal sealed class DiskReserve(string folder)
{
    private const long k_bytes = 2L * 1024 * 1024 * 1024;

    /// <exception cref="BadHttpRequestException">So much more would touch it.</exception>
    internal void Spare(long size)
    {
        if (new DriveInfo(folder).AvailableFreeSpace - size < k_bytes)
            throw new BadHttpRequestException("The server's disk is full", StatusCodes.Status507InsufficientStorage);
    }
}

using System.Buffers;
using Microsoft.AspNetCore.Http;
using Platform.Storage;

namespace Cloud.Files;

/// <summary>Takes in what people send, onto the disk, and gives up whatever would be in everybody's way.</summary>
internal sealed class Uploads(DataFolder folder, DiskReserve? reserve)
{
    /// <summary>Bytes that one file may have.</summary>
    internal const long k_largestFile = 256 * 1024 * 1024;

    /// <summary>Bytes that all files may have that are under way at the same time.</summary>
    private const long k_mostBytes = 16 * k_largestFile;

    private const int k_piece = 128 * 1024;

    /// <summary>A line that brings less than this in <see cref="s_patience"/> counts as lost.</summary>
    private const int k_leastBytes = 20 * 1024;

    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(10);

    private readonly FairShares m_underWay = new(k_mostBytes);

    /// <inheritdoc cref="Receive(Stream, string, CancellationToken, long)"/>
    internal Task<Upload> Receive(HttpContext context, long largest = k_largestFile) =>
        Receive(context.Request.Body, context.Machine(), context.RequestAborted, largest);

    /// <exception cref="BadHttpRequestException">It is refused, in words for the sender.</exception>
    internal async Task<Upload> Receive(Stream body, string machine, CancellationToken cancel, long largest = k_largestFile)
    {
        var upload = new Upload(folder.Receive());
        byte[] piece = ArrayPool<byte>.Shared.Rent(k_piece);
        using var pace = CancellationTokenSource.CreateLinkedTokenSource(cancel);
        long admitted = 0;
        try
        {
            pace.CancelAfter(s_patience);
            long last = 0;
            for (int read; (read = await body.ReadAsync(piece, pace.Token)) > 0;)
            {
                if (upload.Length + read > largest)
                    throw new BadHttpRequestException("This file is too large", StatusCodes.Status413PayloadTooLarge);
                Admit(machine, read);
                admitted += read;
                upload.Add(piece.AsSpan(0, read));
                if (upload.Length - last < k_leastBytes)
                    continue;
                last = upload.Length;
                pace.CancelAfter(s_patience);
            }
            return upload;
        }
        catch (Exception e)
        {
            upload.Dispose();
            if (e is OperationCanceledException && !cancel.IsCancellationRequested)
                throw new BadHttpRequestException("This file came too slowly", StatusCodes.Status408RequestTimeout);
            throw;
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(piece);
            m_underWay.GiveBack(machine, admitted);
        }
    }

    private void Admit(string machine, int size)
    {
        reserve?.Spare(size);
        if (!m_underWay.TryTake(machine, size))
            throw new BadHttpRequestException("Too many files are coming at once. Try again soon", StatusCodes.Status503ServiceUnavailable);
    }
}

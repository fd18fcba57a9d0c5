using System.Net;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.AspNetCore.Server.Kestrel.Transport.Sockets;

namespace Cloud;

/// <summary>
/// How many may ask at once, and how much each may send before it is wanted: connections cost strangers nothing. A house full of
/// people behind one address still fits, as does everybody behind a proxy.
/// </summary>
internal sealed class Crowd
{
    private const int k_mostConnections = 5000;
    private const int k_readAhead = 16 * 1024;

    private readonly FairShares m_connections = new(k_mostConnections), m_requests = new(k_mostConnections);

    internal static void Limit(KestrelServerLimits all) => all.MaxConcurrentConnections = k_mostConnections;

    internal static void Limit(SocketTransportOptions each) => each.MaxReadBufferSize = k_readAhead;

    internal void Watch(ListenOptions door) => door.Use(next => connection => LetIn(connection, next));

    /// <summary>
    /// Lets a connection in unless its machine has too many. A proxy on this machine brings everybody: they are told apart by their requests.
    /// </summary>
    private async Task LetIn(ConnectionContext connection, ConnectionDelegate next)
    {
        if (connection.RemoteEndPoint is not IPEndPoint { Address: var address } || IPAddress.IsLoopback(address))
        {
            await next(connection);
            return;
        }
        string machine = Origin.Of(address);
        if (!m_connections.TryTake(machine))
            return;
        try
        {
            await next(connection);
        }
        finally
        {
            m_connections.GiveBack(machine);
        }
    }

    internal async Task LetIn(HttpContext context, RequestDelegate next)
    {
        string machine = context.Machine();
        if (!m_requests.TryTake(machine))
        {
            context.Refuse(503);
            return;
        }
        try
        {
            await next(context);
        }
        finally
        {
            m_requests.GiveBack(machine);
        }
    }
}

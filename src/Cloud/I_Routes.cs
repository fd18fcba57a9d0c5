using Microsoft.AspNetCore.Routing;

namespace Cloud;

/// <summary>Some addresses that belong together, and what they answer.</summary>
internal interface I_Routes
{
    void Map(IEndpointRouteBuilder routes);
}

/*
 * Puts the local player into a toy by connecting the right hand to the toy's beacon, then yields
 * each frame until GameManager names that toy as the connected one. "off" only disconnects and
 * doesn't wait.
 */
using Platform.Driver;

namespace Brelun.Startup;

internal static class ToyCommands
{
    private const float k_longestWait = 3;

    /// <summary>Gets into a toy, or out.</summary>
    [DriverCommand("ride", "PATH | off")]
    private static IEnumerable<float> Ride(DriverCall call)
    {
        string path = call.Word("path");
        Player player = PlayerManager.Instance.GetLocalPlayer() ?? throw new DriverException("nobody is here");
        if (path == "off")
        {
            player.DisconnectFromBeacon();
            yield break;
        }
        SceneObject toy = call.World.FindObject(path) ?? throw new DriverException($"nothing at {path}");
        player.ConnectToBeacon(toy.Get<Interactible>()?.GetBeacon(), BPNode.RightHand);
        // Connecting shows its result later, so success is read from m_localConnectedToy; after 3
        // without it the command fails.
        for (float waited = 0; GameManager.Instance.m_localConnectedToy != toy; waited += call.World.Clock.FrameDelta)
        {
            if (waited > k_longestWait)
                throw new DriverException($"can't drive {path}");
            yield return 0;
        }
    }
}

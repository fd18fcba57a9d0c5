namespace Brelun.Manipulation;

/// <summary>Hears when a thing is taken off its place by hand, and when it is let go.</summary>
public interface I_InteractibleDeployableCallbacks
{
    void DeploymentBegin(InteractibleDeployable deployable);
    void DeploymentComplete(InteractibleDeployable deployable);

    /// <summary>The thing went away while it was held.</summary>
    void DeploymentCancelled(InteractibleDeployable deployable);
}

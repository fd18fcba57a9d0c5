namespace Platform.Jobs;

/// <summary>Work for another thread. It touches nothing of the scene.</summary>
public interface I_Job
{
    void Execute();
}

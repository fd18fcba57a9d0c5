/*
 * Times saving a stage of 500 balls and bringing it back. SetUp starts the product in a world,
 * spawns the balls and writes a first save, so that Load has data even when Save was not run.
 * Before each timed Load, ClearAndRead reads that save and empties the stage, which keeps the disk
 * and the clearing out of Load's time.
 */
using BenchmarkDotNet.Attributes;
using Brelun.Core;
using Brelun.Sharing;
using Brelun.Startup;

namespace Bench;

/// <summary>How long a scene of 500 objects holds the main thread when it is saved and when it comes back.</summary>
[SimpleJob(launchCount: 1, warmupCount: 5, iterationCount: 15, invocationCount: 1), MemoryDiagnoser]
public class SavingBench
{
    private const int k_objects = 500;

    private World m_world = null!;
    private Stage m_stage = null!;
    private DataSave m_saved = null!;

    [GlobalSetup]
    public void SetUp()
    {
        TemplateCatalogue templates = Product.FindTemplates();
        m_world = new World(new WorldOptions { Templates = templates });
        m_world.Enter();
        Product.Start(m_world);
        // Two seconds of frames for the start-up, as the stage is asked for right after.
        Step(144);
        m_stage = GameManager.Instance.GetStage()!;
        // Rows of 25, one unit apart: the last ball, i = 499, stands at (24, 1, 19).
        for (int i = 0; i < k_objects; i++)
            ItemManager.Instance.Spawn((int)ToysItems.SoccerBall, ItemType.Toys, new Vector3(i % 25, 1, i / 25), Quaternion.Identity, 0);
        Step(4);
        PersistenceManager.Instance.SaveToDisk("scene", m_stage.SceneObject, null);
    }

    [Benchmark]
    public bool Save() => PersistenceManager.Instance.SaveToDisk("scene", m_stage.SceneObject, null);

    /// <summary>
    /// Runs once per iteration, and an iteration is a single invocation, so each Load meets an
    /// emptied stage.
    /// </summary>
    [IterationSetup(Target = nameof(Load))]
    public void ClearAndRead()
    {
        m_saved = PersistenceManager.Instance.LoadDataFromDisk("scene")!;
        m_stage.ClearStage();
        Step(4);
    }

    /// <summary>With the first frame of everything that came, but without a physics step.</summary>
    [Benchmark]
    public void Load()
    {
        m_stage.ParseChildrenPersistentData(m_saved.persistentData.childPersistentData, m_saved.binaryDataRepository);
        m_world.Step(0);
    }

    private void Step(int frames)
    {
        for (int i = 0; i < frames; i++)
            m_world.Step(1 / 72f);
    }
}

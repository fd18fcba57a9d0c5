using Brelun.Content;

namespace Brelun.Tests.Content;

public sealed class ModelLoadDirectorTests : WorldTest
{
    private readonly ModelLoadDirector m_director;

    public ModelLoadDirectorTests()
    {
        using (World.Enter())
            m_director = World.CreateObject("director").Add<ModelLoadDirector>();
    }

    private sealed class Loader(World world, string key = "cat") : I_DirectableModelLoader
    {
        private SceneObject? m_model;

        public List<string> Told { get; } = [];

        public void Finish() => m_model = world.CreateObject("model");
        public void ProceedWithModelLoad() => Told.Add("load");
        public void ReleaseAssets() => Told.Add("release");
        public void SetAsNewMasterModel(SceneObject? oldMasterModel) => Told.Add("lead");
        public string? GetModelKey() => key;
        public ModelLoadDirector.DirectableModelTypes GetModelType() => ModelLoadDirector.DirectableModelTypes.IMAGE;
        public SceneObject? GetModel() => m_model;

        public void CloneFromModel(SceneObject model)
        {
            Told.Add("copy");
            Finish();
            world.Find<ModelLoadDirector>()!.ModelLoadComplete(this);
        }
    }

    private Loader Register(string key = "cat")
    {
        var loader = new Loader(World, key);
        m_director.RegisterDirectableModelLoader(loader);
        return loader;
    }

    [Fact]
    public void One_loads_the_others_copy_and_the_last_one_frees()
    {
        using IDisposable _ = World.Enter();
        Loader first = Register(), second = Register(), third = Register(), dog = Register("dog");
        Assert.Empty(second.Told);
        first.Finish();
        m_director.ModelLoadComplete(first);
        Loader fourth = Register();
        foreach (Loader loader in (Loader[])[third, first, second, fourth])
            m_director.DeregisterDirectableModelLoader(loader);
        Loader fifth = Register();

        Assert.Equal(["load", "copy lead", "copy", "copy lead release", "load", "load"],
            new[] { first, second, third, fourth, fifth, dog }.Select(loader => string.Join(' ', loader.Told)));
    }

    [Fact]
    public void When_the_one_that_loads_goes_another_begins_anew()
    {
        using IDisposable _ = World.Enter();
        Loader first = Register(), second = Register(), third = Register();
        m_director.DeregisterDirectableModelLoader(first);
        Assert.Equal(["load"], first.Told);
        Assert.Equal(["load"], second.Told);
        second.Finish();
        m_director.ModelLoadComplete(second);
        Assert.Equal(["copy"], third.Told);
        Assert.False(m_director.IsModelLoaderRegistered(first));
        Assert.True(m_director.IsModelLoaderRegistered(third));

        Log.Expect("Invalid model key!");
        Register("");
    }
}

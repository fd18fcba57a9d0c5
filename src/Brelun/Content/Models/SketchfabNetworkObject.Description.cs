/*
 * Holds the triangle count, licence bits, title and description of a model, and moves them between
 * three places. TakeDescription fills them from the library's answer, SaveDataEvent and
 * LoadDataEvent carry them through a saved scene, and ShareDescription evens them out with the
 * Brelun3DModel. Zero and the empty string stand for "not known" throughout, which is how
 * ShareDescription decides which side has something to give.
 */
using Brelun.Content.Cloud;
using Brelun.Sketchfab;

namespace Brelun.Content;

/// <summary>What the library says about the model. It is saved with the scene, so that nobody has to ask again.</summary>
public sealed partial class SketchfabNetworkObject
{
    /// <summary>
    /// Saving and loading share these keys. With a changed key, values in scenes that were saved
    /// before would no longer be found.
    /// </summary>
    private const string k_triangleKey = "S_TC", k_licenceKey = "S_LM", k_titleKey = "S_MT", k_descriptionKey = "S_MD";
    private const int k_longestDescription = 160;

    /// <summary>
    /// Names as they stand between the hyphens of a licence label; MaskOf compares whole parts with
    /// them, ignoring case.
    /// </summary>
    private static readonly (string Part, Model_License Bit)[] s_licences =
    [
        ("CC Attribution", Model_License.ATTRIBUTION),
        ("NonCommercial", Model_License.NON_COMMERCIAL),
        ("NoDerivs", Model_License.NO_DERIVS),
        ("ShareAlike", Model_License.SHARE_ALIKE),
        ("CC0 Public Domain", Model_License.PUBLIC_DOMAIN),
    ];

    private int m_triangleCount;
    private int m_licenseMask;
    private string m_modelTitle = "";
    private string m_modelDescription = "";

    public override int GetTriangleCount() => m_triangleCount;
    public override int GetLicenseMask() => m_licenseMask;
    public override string GetTitle() => m_modelTitle;
    public override string GetDescription() => m_modelDescription;

    public override void SaveDataEvent(Persistence myPersistence, BinarySaveDataRepository binaryDataRepository)
    {
        base.SaveDataEvent(myPersistence, binaryDataRepository);
        myPersistence.SaveData(k_triangleKey, m_triangleCount);
        myPersistence.SaveData(k_licenceKey, m_licenseMask);
        myPersistence.SaveData(k_titleKey, m_modelTitle);
        myPersistence.SaveData(k_descriptionKey, m_modelDescription);
    }

    public override void LoadDataEvent(Persistence myPersistence, BinarySaveDataRepository binaryDataRepository)
    {
        base.LoadDataEvent(myPersistence, binaryDataRepository);
        // A value that is missing or of another type gives null here, and the field keeps what it
        // had. The same holds for the three below.
        m_triangleCount = myPersistence.LoadData(k_triangleKey) as int? ?? m_triangleCount;
        m_licenseMask = myPersistence.LoadData(k_licenceKey) as int? ?? m_licenseMask;
        m_modelTitle = myPersistence.LoadData(k_titleKey) as string ?? m_modelTitle;
        m_modelDescription = myPersistence.LoadData(k_descriptionKey) as string ?? m_modelDescription;
    }

    private void TakeDescription(SketchfabModel source)
    {
        m_modelTitle = source.name ?? "";
        m_loadingWidget.OrNull()?.SetName(m_modelTitle);
        m_modelDescription = SketchfabManager.SplitPeriodsAsNewLines(source.description);
        // A text of 200 characters ends up with 163: the first 160 and the dots. One of exactly
        // 160 stays whole.
        if (m_modelDescription.Length > k_longestDescription)
            m_modelDescription = m_modelDescription[..k_longestDescription] + "...";
        m_triangleCount = source.faceCount;
        m_licenseMask = MaskOf(source.licenseJson?["label"].Text);
        // Whoever brought it may know what one's own services don't.
        if (source.restricted || IsNetworkViewMine)
            SetIsRestricted(source.restricted);
    }

    /// <summary>
    /// Splits a label at its hyphens and joins the bits of the parts it knows. "CC
    /// Attribution-NonCommercial-ShareAlike" gives ATTRIBUTION, NON_COMMERCIAL and SHARE_ALIKE
    /// together. Unknown parts add nothing, and null gives 0.
    /// </summary>
    internal static int MaskOf(string? licence)
    {
        int mask = 0;
        foreach (string part in (licence ?? "").Split('-'))
            foreach ((string name, Model_License bit) in s_licences)
                if (part.Equals(name, StringComparison.OrdinalIgnoreCase))
                    mask |= (int)bit;
        return mask;
    }

    /// <summary>Completes what object and model say of the model: each may know what the other doesn't.</summary>
    private void ShareDescription(Brelun3DModel model)
    {
        // Only gaps in the model are filled; what it already says wins, and is copied back into
        // the fields at the end.
        if (model.GetTriangleCount() == 0)
            model.SetTriangleCount(m_triangleCount);
        if (model.GetLicenseMask() == 0)
            model.SetLicenseMask(m_licenseMask);
        if (model.GetTitle().Length == 0)
            model.SetTitle(m_modelTitle);
        if (model.GetDescription().Length == 0)
            model.SetDescription(m_modelDescription);
        // A restriction known to either side holds for both, so it is joined into the model first
        // and then written back here.
        model.IsRestricted |= GetIsRestricted();
        SetIsRestricted(model.IsRestricted);
        (m_triangleCount, m_licenseMask) = (model.GetTriangleCount(), model.GetLicenseMask());
        (m_modelTitle, m_modelDescription) = (model.GetTitle(), model.GetDescription());
    }
}

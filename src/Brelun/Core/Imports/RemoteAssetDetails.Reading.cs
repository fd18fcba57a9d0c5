/*
 * Fills the details of a published asset from the JSON answer of the cloud. LoadFromJSON goes down
 * the nodes in order, type, then meta, then content, and stops at the first that is missing or
 * unusable. The outcome is left in status, which callers should look at before they use the links;
 * fields read before a stop keep their values.
 */
using Platform.Web;

namespace Brelun.Core;

public sealed partial class RemoteAssetDetails
{
    /// <summary>
    /// The status starts as INVALID, so each early way out leaves it there without setting it
    /// again. Only ReadMeta raises it to OK.
    /// </summary>
    internal void LoadFromJSON(string id, string text)
    {
        (assetId, status) = (id, RemoteAssetCodeStatus.INVALID);
        // Deeper nodes are asked for before it is known whether the outer ones exist; the checks
        // below then name the outermost that is missing.
        Json data = Json.Parse(text)["data"], item = data["item"], meta = item["meta"];
        if (!data.Exists)
            Log.Warning("could not find data node");
        else if (!item.Exists)
            Log.Warning("could not find item node");
        else
        {
            assetType = ReadType(item["type"]);
            if (!meta.Exists)
                Log.Warning("could not find meta node");
            else if (ReadMeta(meta))
                ReadContent(item);
        }
    }

    /// <summary>
    /// Whatever can't be read as a known type counts as a MODEL. COUNT is refused too, so only 0
    /// and 1 pass.
    /// </summary>
    private static RemoteAssetType ReadType(Json type)
    {
        if (!type.Exists || type.Text is not { } text)
            return RemoteAssetType.MODEL;
        if (!int.TryParse(text, out int number))
            Log.Warning($"assetType was not a number {text}");
        else if (number is < 0 or >= (int)RemoteAssetType.COUNT)
            Log.Warning($"Unknown asset type {number}");
        else
            return (RemoteAssetType)number;
        return RemoteAssetType.MODEL;
    }

    /// <summary>
    /// Returns whether the content is worth reading. Title and description are set before the
    /// version is checked, so an asset that is too new can still be shown by its name.
    /// </summary>
    private bool ReadMeta(Json meta)
    {
        string? itsTitle = meta["title"].Text, itsDescription = meta["description"].Text;
        (title, description) = (GameUtils.OneLine(itsTitle), itsDescription ?? "");
        // An asset without a version is accepted, one with an unreadable version stays INVALID.
        // With the program at 1.2.0, an asset of 1.3.0 is outdated, while one of 1.2 passes, as it
        // counts as older.
        if (meta["version"].Text is { } version)
        {
            if (!Version.TryParse(version, out Version? published))
                return false;
            if (published > AppVersion.Number)
            {
                status = RemoteAssetCodeStatus.OUTDATED_VERSION;
                return false;
            }
        }
        if (itsTitle is null || itsDescription is null)
        {
            Log.Warning($"title or description were null:{itsTitle} d {itsDescription}");
            return false;
        }
        // OK for now: ReadContent can still replace it by what the publish status or the links
        // say.
        status = RemoteAssetCodeStatus.OK;
        return true;
    }

    private void ReadContent(Json item)
    {
        switch (item["status"].Text)
        {
            case "PUBLISHED":
                ReadLinks(item["links"]);
                break;
            case "INIT":
                status = RemoteAssetCodeStatus.NOT_PUBLISHED;
                break;
            case "BLOCKED":
                status = RemoteAssetCodeStatus.BLOCKED;
                break;
            case null:
                status = RemoteAssetCodeStatus.INVALID;
                break;
            case var other:
                Log.Warning($"Unknown publish status: {other}");
                break;
        }
        // Read whatever the publish status is, so a blocked or unpublished asset has its owner's
        // name too.
        ownerName = item["owner"]["nickname"].Text is { } name ? GameUtils.OneLine(name) : null;
    }

    private void ReadLinks(Json links)
    {
        if (!links.Exists)
        {
            Log.Warning("there was no linksNode");
            status = RemoteAssetCodeStatus.INVALID;
        }
        foreach (Json link in links.Items)
        {
            string? type = link["type"].Text;
            if (type == "prev")
                data1 = link["url"].Text;
            else if (type == "dat")
                data2 = link["url"].Text;
            else
            {
                // One link of an unknown kind makes the whole asset INVALID and ends the reading;
                // addresses taken from links before it remain.
                Log.Warning($"{(type is null ? "there was no link type for" : "Unknown link type")} {link}");
                status = RemoteAssetCodeStatus.INVALID;
                break;
            }
        }
    }
}

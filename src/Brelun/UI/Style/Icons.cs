/*
 * Names the characters that stand for icons, so that callers pass a constant instead of a code
 * point. They are plain strings: whatever draws them needs a font with a glyph for that code
 * point, or nothing useful appears. The code points lie in a private use plane of Unicode, where
 * no standard gives them a meaning, so text shown in another font or copied elsewhere loses the
 * picture. The constants are grouped by where they are used, not by number; search for a code
 * point before adding it under a second name.
 */
namespace Brelun.UI;

/// <summary>Icons are characters: any 3D text shows them, also among letters.</summary>
public static class Icons
{
    // General
    public const string Back = "\U000F004D";
    /// <summary>
    /// Beyond the first 65536 code points an escape needs the capital U and eight digits. In memory
    /// each such icon is a surrogate pair, so its Length is 2: cutting a string by single chars can
    /// split an icon in half.
    /// </summary>
    public const string Confirm = "\U000F012C";
    public const string Close = "\U000F0156";
    public const string Connect = "\U000F06A5";
    public const string Home = "\U000F02DC";
    public const string Load = "\U000F0770";
    public const string Save = "\U000F0193";
    public const string Tools = "\U000F1323";
    public const string New = "\U000F0416";
    public const string Settings = "\U000F0493";
    /// <summary>
    /// Has the same value as Logout. Comparing strings can't tell the two apart, and a switch with
    /// both as cases doesn't compile.
    /// </summary>
    public const string Quit = "\U000F0206";
    public const string Delete = "\U000F01B4";
    public const string Network = "\U000F0317";
    /// <summary>
    /// Up, Down, Previous and Next are other characters than the four Arrow constants, so swapping
    /// one set for the other changes what is shown.
    /// </summary>
    public const string Up = "\U000F0143";
    public const string Down = "\U000F0140";
    public const string Previous = "\U000F0141";
    public const string Next = "\U000F0142";
    /// <summary>
    /// Follows Back by reference: a new character there changes this one too, while ArrowRight has
    /// to be changed by hand.
    /// </summary>
    public const string ArrowLeft = Back;
    public const string ArrowRight = "\U000F0054";
    public const string ArrowUp = "\U000F005D";
    public const string ArrowDown = "\U000F0045";
    public const string Plus = "\U000F0415";
    public const string Minus = "\U000F0374";
    public const string Refresh = "\U000F0450";
    public const string History = "\U000F02DA";
    public const string Help = "\U000F0625";
    public const string Info = "\U000F02FD";
    public const string Error = "\U000F0028";
    public const string Recording = "\U000F0EC2";
    public const string Link = "\U000F03CC";
    public const string Play = "\U000F040A";
    public const string Pause = "\U000F03E4";
    public const string Stop = "\U000F04DB";
    public const string Replay = "\U000F0459";

    // Menus
    public const string Inventory = "\U000F0E10";
    public const string Discover = "\U000F018B";
    public const string Import = "\U000F01DA";
    public const string Mode = "\U000F0297";
    public const string Multiplayer = "\U000F0849";
    public const string Computer = "\U000F0379";
    public const string Tutorials = "\U000F0474";
    public const string QrCode = "\U000F0433";
    public const string Web = "\U000F01E7";
    public const string Featured = "\U000F04CE";
    public const string Clear = "\U000F00E2";
    public const string Centre = "\U000F01A4";
    public const string Publish = "\U000F0167";
    public const string Physics = "\U000F0768";
    public const string Walls = "\U000F07FE";
    public const string List = "\U000F0279";
    public const string Master = "\U000F01A5";
    public const string Account = "\U000F0004";
    public const string Mail = "\U000F01F0";
    public const string Code = "\U000F0306";
    /// <summary>
    /// Written out and not tied to Quit, so a change to one leaves the other as it was.
    /// </summary>
    public const string Logout = "\U000F0206";
    public const string Legal = "\U000F05D1";
    public const string Reset = "\U000F099B";
    public const string Gif = "\U000F0D78";
    public const string Posts = "\U000F028C";
    public const string Png = "\U000F0E2D";
    public const string Jpg = "\U000F0225";

    // Objects
    public const string Lock = "\U000F033E";
    public const string Unlock = "\U000F0FC6";
    public const string Placement = "\U000F0D49";
    public const string Move = "\U000F0041";
    public const string Size = "\U000F004C";
    public const string Options = "\U000F01D8";
    public const string Share = "\U000F0497";
    public const string Voxelize = "\U000F0B84";
    public const string Unequip = "\U000F01EA";
    public const string Cube = "\U000F01A7";
    public const string Painting = "\U000F1813";
    public const string Label = "\U000F0284";
    public const string Group = "\U000F02C3";
    public const string Airplane = "\U000F001D";
    public const string Car = "\U000F010B";
    public const string Drone = "\U000F0434";
    public const string Fire = "\U000F0238";
    public const string Horse = "\U000F15C1";
    public const string Wind = "\U000F059D";

    // Voxel editor
    public const string Sculpt = "\U000F0710";
    public const string Carve = "\U000F08B7";
    public const string Paint = "\U000F00E3";
    public const string Grab = "\U000F0E47";
    public const string Point = "\U000F15FC";
    public const string Line = "\U000F055E";
    public const string Sphere = "\U000F0766";
    public const string Undo = "\U000F054C";
    public const string Redo = "\U000F044E";
    public const string Copy = "\U000F018F";
    public const string Paste = "\U000F0192";
    public const string Adjust = "\U000F062E";
    public const string Grid = "\U000F02C1";
    public const string Snap = "\U000F0347";
    public const string Scan = "\U000F0437";
    public const string DynamicSize = "\U000F0A68";
    public const string Stamp = "\U000F0D39";
    public const string PickColour = "\U000F020A";

    // Keyboard
    public const string Shift = "\U000F0636";
    /// <summary>
    /// Not the same character as Back, which belongs to the general icons.
    /// </summary>
    public const string BackSpace = "\U000F0B5C";
    public const string Enter = "\U000F0311";
    /// <summary>
    /// Clear, among the menus, has a character of its own; the two don't follow each other.
    /// </summary>
    public const string ClearText = "\U000F015A";
    public const string Keyboard = "\U000F030C";
    /// <summary>
    /// Separate from Close as well: changing that one doesn't reach the keyboard.
    /// </summary>
    public const string CloseKeyboard = "\U000F030F";
}

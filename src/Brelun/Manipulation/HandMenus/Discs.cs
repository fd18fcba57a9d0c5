namespace Brelun.Manipulation;

/// <summary>The faces of hand menus' pages.</summary>
internal static class Discs
{
    extension(Ui ui)
    {
        /// <summary>A button, with an icon in its middle.</summary>
        internal CHUIButtonMain Disc(HandUIPage page, string caption, string icon, Action onClick)
        {
            CHUIButtonMain disc = ui.Disc<CHUIButtonMain>(page, caption, page.SceneObject);
            disc.m_myHandUIPage = page;
            Ui.AddIcon(page.World.CreateObject("Glyph", disc.m_iconContainer), icon, UiStyle.k_largeIcon);
            disc.AddOnClickListener(onClick);
            return disc;
        }

        /// <summary>Adds the name of a disc above its icon; below the icon lies its key.</summary>
        internal UIText3D DiscName(HandUIPage page, CHUIButtonMain disc, string text)
        {
            UIText3D letters = ui.Letters(disc.SceneObject, text, UiStyle.k_smallText, new Vector2(0, page.m_cursorDiskRadius * 0.55f));
            letters.Transform.LocalPosition -= new Vector3(0, 0, page.m_cursorDiskHeight);
            return letters;
        }

        /// <summary>Adds a disc without icon and caption.</summary>
        internal T Disc<T>(HandUIPage page, string name, SceneObject parent) where T : UICaptionedElement3D, new() =>
            ui.Disc<T>(name, parent, page.m_cursorDiskRadius, page.GetPetalStartDistance(), page.m_cursorDiskHeight);
    }
}

/*
 * Writes the HTML of the import pages: asking for an address, asking for the code, confirming an
 * offered login, and the list itself. Show picks among the first, second and last by the login
 * cookie and the e-mail in the note; Enter picks the offer when the browser doesn't bring exactly
 * one login. Nothing here changes data: each form posts to a route from Map, whose handler leaves
 * a PageNote and redirects to k_here, where the next GET draws the result. Field names and paths
 * must therefore match what those handlers read.
 */
using System.Text;
using Cloud.Accounts;
using Cloud.Things;
using Microsoft.AspNetCore.Http;
using Platform.Storage;

namespace Cloud.Pages;

internal sealed partial class ImportPages
{
    /// <summary>
    /// Comes up when there is neither a login nor an e-mail in the note. That includes a refused
    /// address, because AskForCode then returns a note with nothing but the error.
    /// </summary>
    private Task ShowLogin(HttpContext context, PageNote note) => context.ShowPage("My imports", $"""
        <div class=card>
          <h1>My imports</h1>
          <p>Collect pictures, 3D models and links here. In Brelun XR they wait under Import, Web imports.</p>
          {Complaint(note)}
          <form method=post action="{k_here}/login">
            <label for=email>E-mail</label><input id=email name=email type=email required autocomplete=email placeholder="you@example.org">
            {Page.MainButton(Page.k_mail, options.CodePlace == CodePlace.Mail ? "Send me a code" : "Make a code")}
          </form>
          <p class=soft>No password: you get a code. Use the address with which you log in to the program. Without one, come here from there:
          the program opens this page under Import, Web imports.</p>
        </div>
        """);

    /// <summary>
    /// The address travels along in a hidden field because LogIn checks the code against it. After
    /// a wrong code LogIn puts it back into the note, and so this page appears again instead of the
    /// first one. The link to another address is a GET that StartAnew answers by leaving an empty
    /// note.
    /// </summary>
    private Task ShowVerify(HttpContext context, PageNote note) => context.ShowPage("My imports", $"""
        <div class=card>
          <h1>My imports</h1>
          <p>{WhereCodeIs}<br><strong>{Page.Text(note.Email)}</strong></p>
          {Complaint(note)}
          <form method=post action="{k_here}/verify">
            <input type=hidden name=email value="{Page.Text(note.Email)}">
            <label for=code>Access code</label><input id=code name=code required autofocus autocomplete=one-time-code autocapitalize=characters>
            {Page.MainButton(Page.k_confirm, "Log in")}
          </form>
          <p class=soft>It holds for 5 minutes. <a href="{k_here}/login">Another address</a></p>
        </div>
        """);

    /// <summary>
    /// Each text ends in a colon, since ShowVerify puts the address right below it. Any place other
    /// than the two named counts as mail.
    /// </summary>
    private string WhereCodeIs => options.CodePlace switch
    {
        CodePlace.Program => "Brelun XR shows you the access code for:",
        CodePlace.Terminal => "This server sends no mail. Ask whoever runs it: its terminal shows the access code for:",
        _ => "An access code has been sent to:",
    };

    /// <summary>
    /// The form must post to k_offer: the cookie of an offered login has that path, so browsers
    /// don't send it to k_here. TakeOffer reads it there and writes it anew for k_here. Whoever
    /// follows the other link keeps the login they had.
    /// </summary>
    private static Task ShowOffer(HttpContext context) => context.ShowPage("Whose imports?", $"""
        <div class=card>
          <h1>Whose imports?</h1>
          <p>This link may lead to somebody else's imports. If they have sent it to you, they see all that you add there.</p>
          <form method=post action="{k_offer}">{Page.MainButton(Page.k_confirm, "Open them")}</form>
          <p class=soft>Go on if your own program has opened this page, else <a href="{k_here}">stay with yours</a>.</p>
        </div>
        """);

    private Task ShowImports(HttpContext context, string user, PageNote note)
    {
        // Filled before the page is put together, because a length of zero decides there between
        // the hint and the list.
        var list = new StringBuilder();
        // Each import has a form of its own, so that its button sends just its own uid to Delete.
        foreach (Import import in imports.Of(user))
            list.Append($"""
                <li>{PictureOf(import)}
                <form method=post action="{k_here}/delete"><span title="{Page.Text(import.Name)}">{Page.Text(import.Name)}</span>
                <input type=hidden name=uid value="{import.Uid}">
                <button class=small title=Delete aria-label="Delete {Page.Text(import.Name)}">{Page.Sign(Page.k_remove)}</button></form></li>
                """);
        // The form is multipart because Add reads it part by part. The accepted endings only guide
        // the file dialog; Add judges by the first bytes of each file. After an error the link
        // comes back from the note, but files must be chosen again.
        return context.ShowPage("My imports", $"""
            <div class="pair list">
              <div class=card>
                <h1>My imports</h1>
                {(options.IsForOne ? "" : TellOwner(user))}
                {Complaint(note)}
                <form method=post action="{k_here}/add" enctype="multipart/form-data">
                  <div class=drop>
                    <label for=files>{Page.Sign(Page.k_bring)}Drop pictures or 3D models here</label>
                    <input id=files name=files type=file multiple accept=".png,.jpg,.jpeg,.gif,.glb,.zip">
                  </div>
                  <p class=soft>PNG, JPG or GIF; GLB, or a zip with a glTF</p>
                  <label for=link>Or paste a link or code</label><input id=link name=link placeholder="https://" value="{Page.Text(note.Link)}">
                  {Page.MainButton(Page.k_plus, "Add")}
                </form>
              </div>
              <div class=card>
                <h2>In the program under Web imports</h2>
                {(list.Length == 0 ? "<p class=soft>Nothing yet. What you add waits here until you take it into your room.</p>" : $"<ul>{list}</ul>")}
              </div>
            </div>
            """, atTop: $"<form method=post action=\"{k_here}/logout\"><button class=small>Log out</button></form>");
    }

    /// <summary>Says whose imports they are: whoever came here by a link may have it from somebody else. Guests of a program come no other way.</summary>
    private string TellOwner(string user) => users.EmailOf(user) is { Length: > 0 } email
        ? $"<p class=soft>These are the imports of <strong>{Page.Text(email)}</strong>.</p>"
        : """
            <p><strong>Whose imports are these?</strong> Yours, if your own program has opened this page. If somebody has sent you the link, log out:
            they see all that you add.</p>
            """;

    /// <summary>The picture beside an import, if it lies here: other sites shall not hear who has collected theirs.</summary>
    private string PictureOf(Import import)
    {
        // What Data holds depends on the type: for a picture an address, for a model or film the
        // bare id, for a thing the whole code, such as BRL:A:abc. A model whose PictureWidth is 0
        // counts as having no picture.
        string? picture = import.Type switch
        {
            ImportLinks.k_picture => AddressOf(ContentFiles.NameIn(import.Data)),
            ImportLinks.k_model => AddressOf(catalogue.FindModel(import.Data) is { PictureWidth: > 0 } model ? model.Picture : null),
            ImportLinks.k_film => AddressOf(catalogue.FindFilm(import.Data)?.Picture),
            _ => SharePages.PictureOf(import.Data),
        };
        // Without a picture the icon stands in. The class photo lets the style crop pictures and
        // films to fill their frame, while models and things are shown whole.
        return picture is null
            ? $"<img class=sign src=\"{PageParts.k_icon}\" alt=\"\">"
            : Page.Picture(picture, import.Type is ImportLinks.k_picture or ImportLinks.k_film ? "class=photo loading=lazy" : "loading=lazy");

        // Passes null on, so that a film the catalogue doesn't find, or a model without a picture,
        // ends at the icon.
        static string? AddressOf(string? file) => file is null ? null : ContentFiles.k_address + file;
    }

    /// <summary>
    /// No error gives no element at all, else an empty red box would show. The text is encoded
    /// because it can hold names of sent files, as in the refusals of Add.
    /// </summary>
    private static string Complaint(PageNote note) => note.Error.Length == 0 ? "" : $"<p class=error role=alert>{Page.Text(note.Error)}</p>";
}

/*
 * Adds two commands to a script driver, one to save a picture and one to resize the window, both
 * working on the view that the given function returns when they run.
 */
using Desktop.Graphics;
using Platform.Driver;

namespace App;

internal static class Pictures
{
    /// <summary>Lets scripts take pictures. The view is asked for only then.</summary>
    internal static void AddPictures(this ScriptDriver driver, Func<GameView> view)
    {
        driver.Commands.Add("shot", "FILE.png", call =>
        {
            string file = call.Word("file");
            view().Screenshot(call.World, file);
            return file;
        });
        driver.Commands.Add("size", "WIDTH HEIGHT", call =>
        {
            view().Window.Resize((int)call.Number("width"), (int)call.Number("height"));
            // Draws at the new size within the command itself.
            view().Draw(call.World);
            return "";
        });
    }
}

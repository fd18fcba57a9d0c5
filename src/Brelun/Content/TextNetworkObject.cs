/*
 * Declares the component by which the text editor recognises a text.
 */
namespace Brelun.Content;

[Pending]
public sealed class TextNetworkObject : NetworkObject;

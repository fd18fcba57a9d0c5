/*
 * Mouse buttons by name, where the default value is None.
 */
namespace Platform.Input;

public enum MouseButton { None, Left, Middle, Right }

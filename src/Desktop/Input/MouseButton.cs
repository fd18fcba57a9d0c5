namespace Desktop.Input;

/// <summary>By the numbers that events carry.</summary>
internal enum MouseButton { Left = 1, Middle = 2, Right = 3 }

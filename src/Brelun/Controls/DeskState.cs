namespace Brelun.Controls;

/// <summary>What a person at the desk does. The first that applies decides what a key means.</summary>
public enum DeskState { Always, Typing, Answering, Driving, Dragging, Holding, Drawing, Walking }

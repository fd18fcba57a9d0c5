namespace Cloud;

/// <summary>Where people find the access codes that a service gives out.</summary>
public enum CodePlace { Mail, Terminal, Program }

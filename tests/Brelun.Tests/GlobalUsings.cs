global using PropertyTable = System.Collections.Generic.Dictionary<string, object?>;

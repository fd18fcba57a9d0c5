namespace Brelun.Content;

[Pending]
public class BrelunModel : Component;
